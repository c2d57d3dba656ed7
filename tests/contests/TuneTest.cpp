// The musical fight: what notes are worth, and how it ends.

#include "contests/CKHkVarnithGameMusicalFight.h"
#include "core/CKShapes.h"
#include "tests/contests/ContestBox.h"

namespace
{
using Tune = CKHkVarnithGameMusicalFight;
enum Category : u32
{
    k_RoundsWon = 1,
    k_RightNotes,
    k_LongestRun,
    k_Time,
    k_WholeTunes,
};

class TuneBox : public ContestBox<Tune>
{
public:
    explicit TuneBox(u32 a_ui32Players = 1) : ContestBox(a_ui32Players)
    {
        constexpr std::array<u32, 6> k_aui32Weights = {0, 500, 10, 10, 1, 200};
        std::ranges::copy(k_aui32Weights, m_rManager.m_Contests.m_aui32Weights.begin() + 37);
        AddGround(GroundMap(20, 20, 1.0f, {-10, 0, -10}, GroundMap::Cell::Open));
        m_rDraft.m_vStage = {0, -1, 0};
        m_rDraft.m_fTimeLimit = 60.0f;
        m_rDraft.m_ui16MelodyPoints = 100;
        for (CKMusicOpponent::Row& rRow : m_rDraft.m_aRows)
            rRow.m_fParTime = 30.0f;
        for (CKHkQ4SoundActivator*& rpOrgan : m_rDraft.m_apOrgans)
        {
            rpOrgan = m_Draft.AddMeca<CKHkQ4SoundActivator>();
            rpOrgan->m_pNode = m_Draft.New<CNode>();
            m_Draft.m_pSceneRoot->AddChild(*rpOrgan->m_pNode);
            rpOrgan->m_aMelodies = {{{1, 5, 9, 13}, {0.1f, 0.1f, 0.1f, 0.1f}},
                                    {{13, 9, 5, 1}, {0.1f, 0.1f, 0.1f, 0.1f}}};
        }
    }
    void BeginGame()
    {
        ASSERT_NO_FATAL_FAILURE(Begin());
        SendMessage(Get(), Tune::k_Begin);
        Run(1.0);
    }
    void Strike(u32 a_ui32Player, bool a_bRight)
    {
        CKHkQ4SoundActivator& rOrgan = *Get().m_apOrgans[a_ui32Player];
        const u32 group = rOrgan.GetCurrentGroup();
        ASSERT_LT(group, 4u) << "it doesn't listen";
        rOrgan.OnNoteInput(a_bRight ? group : (group + 1) % 4, false, {}, &GetHero(a_ui32Player));
        Run(1.0); // his blow
    }
};
} // namespace

TEST(BrawlInTune, WhoeverPlaysItWholeHasWon)
{
    TuneBox box;
    ASSERT_NO_FATAL_FAILURE(box.BeginGame());
    Tune& rGame = box.Get();
    for (const u32 player : {0, 1})
        EXPECT_TRUE(box.GetHero(player).IsInvulnerable()) << player;
    for (const bool bRight : {true, true, false, true, true, true})
        box.Strike(0, bRight);
    EXPECT_EQ(rGame.GetResult(0, k_RightNotes), 5.0f);
    EXPECT_EQ(rGame.GetResult(0, k_WholeTunes), 1.0f);
    EXPECT_EQ(rGame.GetResult(0, k_Time), 100.0f) << "within the time for all points";
    box.Run(4.0); // it is heard once more
    EXPECT_EQ(box.Game().m_EventWay.GetWinner(), 0);
    EXPECT_EQ(rGame.GetResult(0, k_LongestRun), 3.0f);
    EXPECT_EQ(rGame.GetResult(0, k_RoundsWon), 1.0f);
}

// A scene takes them while it is heard once more.
TEST(BrawlInTune, StaysWonWithoutItsHeroes)
{
    TuneBox box;
    ASSERT_NO_FATAL_FAILURE(box.BeginGame());
    for (u32 i = 0; i < 4; ++i)
        box.Strike(0, true);
    EXPECT_FALSE(box.IsOver());
    box.TakeHero(0);
    EXPECT_EQ(box.Game().m_EventWay.GetWinner(), 0);
}

TEST(BrawlInTune, EachAttemptBeginsWhereTheLevelHasPutThem)
{
    TuneBox box;
    ASSERT_NO_FATAL_FAILURE(box.Start());
    box.Run(0.2);
    const std::array<CKVector3, 2> avMarks = {box.GetHero(0).GetPosition(), box.GetHero(1).GetPosition()};
    const i32 melody = box.Get().GetMelody();
    EXPECT_LT(melody, 2) << "scripts of the opening scene may ask for it";
    for (u32 attempt = 0; attempt < 2; ++attempt)
    {
        box.Prepare();
        box.Frame();
        EXPECT_EQ(box.Get().GetMelody(), melody);
        for (const u32 player : {0, 1})
        {
            EXPECT_LT(DistanceXZ(box.GetHero(player).GetPosition(), avMarks[player]), 0.1f) << player;
            box.GetHero(player).PlaceAt({3, 0, 3}, {0, 0, 1});
        }
    }
}

TEST(BrawlInTune, TimeAndFallsEndIt)
{
    {
        TuneBox box;
        ASSERT_NO_FATAL_FAILURE(box.BeginGame());
        for (const bool bRight : {true, true, false})
            box.Strike(0, bRight);
        for (u32 i = 0; i < 2; ++i)
            box.Strike(1, true);
        SendMessage(box.Get(), Tune::k_TimeUp);
        EXPECT_EQ(box.Game().m_EventWay.GetWinner(), 1) << "who is farther by now, as the displays show it";
        EXPECT_EQ(box.Get().GetResult(1, k_RoundsWon), 1.0f);
    }
    TuneBox box;
    ASSERT_NO_FATAL_FAILURE(box.BeginGame());
    box.Strike(0, true);
    box.GetHero(0).PlaceAt({0, -1.5f, 30}, {0, 0, 1});
    box.Run(0.1);
    EXPECT_EQ(box.Game().m_EventWay.GetWinner(), 1);
    EXPECT_EQ(box.Get().GetResult(0, k_RightNotes), 0.0f);
}

TEST(BrawlInTune, GivesEverythingBackWheneverItEnds)
{
    TuneBox box;
    box.ExpectGivesBackAt({0.0, 0.1, 2.0}, [&](f64 a_fMoment) { box.Run(a_fMoment, 1.0 / 30.0); });
    for (const CKHkQ4SoundActivator* pOrgan : box.Get().m_apOrgans)
        EXPECT_FALSE(pOrgan->IsRunning());
}
