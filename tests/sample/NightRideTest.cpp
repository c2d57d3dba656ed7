// The night ride as the sample world has it: what its view costs while two computers fight it out, its end, and where
// that leads.

#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameChar.h"
#include "engine/CKGameSpawnPoint.h"
#include "game/menus/events/CKQ4MenuCharacter.h"
#include "game/menus/events/CKQ4MenuPauseVarnith.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "script/CKSrvCinematic.h"
#include "tests/sample/PageRoad.h"
#include "tests/support/DrawCount.h"
#include "tests/support/Hands.h"
#include "tests/support/Speaking.h"

namespace
{
using Race = CKHkVarnithGameChar;

class NightRide : public PageRoad
{
protected:
    NightRide() : PageRoad({11, 1, 3, 0}) {}

    void BeforeFrame() override { Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene; }
    static Race& GetRace() { return static_cast<Race&>(*Game().m_Contests.m_apEvents[Race::k_Chariots]); }
};
} // namespace

TEST_F(NightRide, IsCheapToTheEnd)
{
    constexpr f64 k_fFrame = 1.0 / 20.0;
    constexpr u32 k_ui32Every = 12; // of its frames is drawn
    constexpr u32 k_ui32MostDraws = 200, k_ui32MostTriangles = 100'000;
    ASSERT_TRUE(WalkUntil({{Screen::k_Explanation, 0}}, [] { return !GetRace().IsOver(); }));
    GetRace().m_apChariots[0]->SetDriven(true);
    DrawCount most;
    for (u32 i = 0; i < 2400 && Game().m_EventWay.IsPlaying(); ++i)
    {
        if (i % k_ui32Every != 0)
            Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
        const DrawCount before = DrawCount::Get();
        m_Engine->StepFrame(k_fFrame);
        const DrawCount after = DrawCount::Get();
        most = {std::max(most.m_ui32Draws, after.m_ui32Draws - before.m_ui32Draws),
                std::max(most.m_ui32Triangles, after.m_ui32Triangles - before.m_ui32Triangles)};
    }
    EXPECT_LE(most.m_ui32Draws, k_ui32MostDraws);
    EXPECT_LE(most.m_ui32Triangles, k_ui32MostTriangles);
    EXPECT_FALSE(Game().m_EventWay.IsPlaying());
    const f32 first = GetRace().GetResult(0, Race::k_Health), second = GetRace().GetResult(1, Race::k_Health);
    EXPECT_EQ(Game().m_EventWay.GetWinner(), first >= second ? 0 : 1);
}

TEST_F(NightRide, WhoLosesTriesAgainAndMayChooseAnotherHero)
{
    const auto isRiding = [] { return Game().m_EventWay.IsPlaying() && !GetRace().IsOver(); };
    ASSERT_TRUE(WalkUntil({{Screen::k_Explanation, 0}}, isRiding));
    Game().ShowEventWinner(1);
    EXPECT_TRUE(WalkUntil({{Screen::k_Character, CKQ4MenuCharacter::k_Orla}, {Screen::k_Explanation, 0}}, isRiding));
    EXPECT_EQ(Game().GetHeroGroup()->GetLeader()->GetHeroIndex(), 11);
}

TEST_F(NightRide, WhoeverCannotLeapHearsWhy)
{
    CKHkChar &rOwn = *GetRace().m_apChariots[0], &rOther = *GetRace().m_apChariots[1];
    ASSERT_TRUE(WalkUntil({{Screen::k_Explanation, 0}}, [&] { return rOwn.IsDriving(); }));
    rOther.SetDriven(false); // it stays where it is
    const auto hold = [&](platform::Key a_eKey, auto a_IsOver)
    {
        PressKey(a_eKey);
        for (u32 i = 0; i < 90 && !a_IsOver(); ++i)
            m_Engine->StepFrame(1.0 / 30.0);
        ReleaseKey(a_eKey);
        return a_IsOver();
    };
    ASSERT_TRUE(hold(platform::Key::D, [&] { return rOwn.IsDriving() && !rOwn.HasRoomToJump(); }));
    EXPECT_TRUE(hold(platform::Key::G, [] { return IsSaid(u"Too close"); }));
}

TEST_F(NightRide, TwoFriendsWinItTogether)
{
    Game().SetPlayerCount(2);
    GetRace().m_fRaceTime = 1.0f;
    ASSERT_TRUE(WalkUntil({{Screen::k_Explanation, 0}}, [] { return GetRace().m_apChariots[1]->IsDriving(); }));
    GetRace().m_apChariots[1]->Damage(CKHkChar::k_ByMissile);
    const auto isRead = []
    { return Game().GetScreen() == Screen::k_RecordInfo && HearsKeys(*Game().GetMenu(Screen::k_RecordInfo)); };
    ASSERT_TRUE(WalkUntil({}, isRead));
    EXPECT_EQ(Game().m_EventWay.GetWinner(), 0);
    EXPECT_EQ(Game().GetMenuDriver(), 1u);
    PressKey(platform::Key::Space);
    EXPECT_TRUE(WalkUntil({}, [] { return Game().GetScreen() != Screen::k_RecordInfo; }))
        << "each has driven half of it";
    ReleaseKey(platform::Key::Space);
}

TEST_F(NightRide, WhoLeavesIsBackInTheCourt)
{
    const auto isRiding = [] { return Game().m_EventWay.IsPlaying() && !GetRace().IsOver(); };
    ASSERT_TRUE(WalkUntil({{Screen::k_Explanation, 0}}, isRiding));
    const auto isInCourt = [] { return Game().GetCurrentLevelNumber() == 10 && Game().IsInPlay(); };
    ASSERT_TRUE(WalkUntil({{Screen::k_InPlay, 0}, {Screen::k_PauseVarnith, CKQ4MenuPauseVarnith::k_Leave}}, isInCourt));
    EXPECT_EQ(Game().GetCurrentSpawnPoint()->m_sName, "hill ride");
}

TEST_F(NightRide, ItsWinnerIsCarriedRoundTheFountainOnce)
{
    ASSERT_TRUE(WalkUntil({{Screen::k_Explanation, 0}}, [] { return !GetRace().IsOver(); }));
    Game().m_Contests.m_aGameEventLists[CKContestData::k_ContestOver].Send(&Game());
    const auto isCarried = [] { return Game().GetCurrentLevelNumber() == 1 && Pages().m_pSrvCinematic->HidesHud(); };
    ASSERT_TRUE(WalkUntil({}, isCarried));
    EXPECT_EQ(Game().GetCurrentSpawnPoint()->m_sName, "evening") << "there he begins again";
    EXPECT_TRUE(WalkUntil({}, [&] { return !isCarried(); }));
}
