// Somebody of average skill plays a whole game of each fight against the computer, by the keys, and two computers play
// each other at different frame rates. Each ends in time, with a winner who fits the points, and no view of it is dear.

#include "contests/CKHkVarnithGameArena.h"
#include "contests/CKHkVarnithGameChar.h"
#include "contests/CKHkVarnithGameFrog.h"
#include "contests/CKHkVarnithGameMusicalFight.h"
#include "core/CKClock.h"
#include "tests/sample/PageRoad.h"
#include "tests/support/DrawCount.h"
#include "tools/soak/ContestPlay.h"

namespace
{
struct Game
{
    const char* m_szName;
    u32 m_ui32Event;
    u32 m_ui32Level;
};

class ContestGames : public PageRoad, public testing::WithParamInterface<Game>
{
protected:
    ContestGames() : PageRoad({GetParam().m_ui32Level, 1, 3, 0}) {}
};

struct Duel
{
    const char* m_szName;
    u32 m_ui32Event;
    u32 m_ui32Level;
    u32 m_ui32FrameRate;
};

class ContestDuels : public PageRoad, public testing::WithParamInterface<Duel>
{
protected:
    ContestDuels() : PageRoad({GetParam().m_ui32Level, 1, 3, 0}) {}

    static void MakeShort()
    {
        constexpr f32 k_fSeconds = 30.0f;
        CKHkVarnithGameBase* pContest = Game().m_pCurrentEvent;
        if (auto* pFrogs = CastTo<CKHkVarnithGameFrog>(pContest))
            pFrogs->m_fTimeLimit = k_fSeconds;
        if (auto* pArena = CastTo<CKHkVarnithGameArena>(pContest))
            pArena->m_fTimeLimit = k_fSeconds;
        if (auto* pTune = CastTo<CKHkVarnithGameMusicalFight>(pContest))
            pTune->m_fTimeLimit = k_fSeconds;
        if (auto* pRide = CastTo<CKHkVarnithGameChar>(pContest))
            pRide->m_fRaceTime = k_fSeconds;
    }
};
} // namespace

TEST_P(ContestGames, AreCheapAndEndWithAFittingWinner)
{
    constexpr u32 k_ui32MostDraws = 200, k_ui32MostTriangles = 100'000;
    constexpr u32 k_ui32FrameRate = 30, k_ui32Longest = 300; // seconds
    const u32 event = GetParam().m_ui32Event;
    ContestPlay player(1, 0, ContestPlay::k_aSkills[1], event, event);
    DrawCount most;
    for (u32 i = 0; i < k_ui32Longest * k_ui32FrameRate && !player.IsOver(); ++i)
    {
        Pages().m_pManager2d->m_pMessageBox = &m_Box; // a level brings its own
        const DrawCount before = DrawCount::Get();
        m_Engine->StepFrame(1.0 / k_ui32FrameRate);
        const DrawCount after = DrawCount::Get();
        if (Game().m_EventWay.IsPlaying())
            most = {std::max(most.m_ui32Draws, after.m_ui32Draws - before.m_ui32Draws),
                    std::max(most.m_ui32Triangles, after.m_ui32Triangles - before.m_ui32Triangles)};
        const char* szFault = player.Act(1.0f / k_ui32FrameRate);
        ASSERT_EQ(szFault, nullptr) << szFault;
    }
    EXPECT_TRUE(player.IsOver());
    EXPECT_LE(most.m_ui32Draws, k_ui32MostDraws);
    EXPECT_LE(most.m_ui32Triangles, k_ui32MostTriangles);
    EXPECT_EQ(Pages().m_pClock->m_fTimeScale, 1.0f);
}

INSTANTIATE_TEST_SUITE_P(Sample, ContestGames,
                         testing::Values(Game{"Frogs", 3, 5}, Game{"Arena", 4, 7}, Game{"Tune", 7, 12}),
                         [](const auto& a_rInfo) { return a_rInfo.param.m_szName; });

TEST_P(ContestDuels, EndInTimeWithEverythingStillThere)
{
    constexpr u32 k_ui32Longest = 90; // seconds
    const auto& [szName, event, level, rate] = GetParam();
    ContestPlay players(1, 1, ContestPlay::k_aSkills[1], event, event, ContestPlay::Sides::Equals);
    for (u32 i = 0; i < k_ui32Longest * rate && !players.IsOver(); ++i)
    {
        Pages().m_pManager2d->m_pMessageBox = &m_Box; // a level brings its own
        MakeShort();
        m_Engine->StepFrame(1.0 / rate);
        const char* szFault = players.Act(1.0f / f32(rate));
        ASSERT_EQ(szFault, nullptr) << szFault;
    }
    EXPECT_TRUE(players.IsOver());
    EXPECT_EQ(Pages().m_pClock->m_fTimeScale, 1.0f);
}

INSTANTIATE_TEST_SUITE_P(Sample, ContestDuels,
                         testing::Values(Duel{"Frogs30", 3, 5, 30}, Duel{"Frogs100", 3, 5, 100},
                                         Duel{"Arena30", 4, 7, 30}, Duel{"Arena100", 4, 7, 100},
                                         Duel{"Tune30", 7, 12, 30}, Duel{"Tune100", 7, 12, 100},
                                         Duel{"Ride30", 8, 11, 30}, Duel{"Ride100", 8, 11, 100}),
                         [](const auto& a_rInfo) { return a_rInfo.param.m_szName; });
