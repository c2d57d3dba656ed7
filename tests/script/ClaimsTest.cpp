#include "tests/script/SceneBox.h"

#include "camera/CKSrvCamera.h"
#include "engine/CKCoreManager.h"
#include "game/manager/CKBirdRescue.h"
#include "game/progress/CKQ4GameBirdCluster.h"

namespace
{
// Two who live in a sector of their own want all there is to want.
class ClaimsTest : public SceneBox
{
protected:
    ClaimsTest()
    {
        m_rFirst.NewSector();
        m_rFirst.NewSector();
        for (u32 i = 0; i < 2; ++i)
            m_rFirst.AddActor<ToyGuard>()->m_ui32Sector = 1;
        m_rFirst.AddActor<ToyGuard>();
    }

    static void Claim(u32 a_ui32Owner, bool a_bOn)
    {
        CKBaseObject& rOwner = *Get<ToyGuard>(1 + a_ui32Owner);
        CKGrpQ4Hero& rHeroes = *GetGame().GetHeroGroup();
        Pages().m_pCoreManager->SetObjectHeld(rOwner, Get<ToyGuard>(), a_bOn);
        GetGame().SetHeroesInputLocked(&rOwner, a_bOn);
        GetGame().SetHeroesInvulnerable(&rOwner, a_bOn);
        rHeroes.SetHeroSwitchLocked(rOwner, a_bOn);
        rHeroes.GetHero(2)->SuspendAndHide(rOwner, a_bOn);
        Pages().m_pSrvCamera->m_Holders.Set(rOwner, a_bOn);
    }

    static std::string GetClaimed()
    {
        const CKGrpQ4Hero& rHeroes = *GetGame().GetHeroGroup();
        std::string sClaimed;
        for (const auto& [bClaimed, szWhat] : {std::pair{Get<ToyGuard>()->IsHeld(), "guard "},
                                               {rHeroes.IsInputLocked(), "input "},
                                               {rHeroes.IsHeroSwitchLocked(), "switch "},
                                               {GetGame().GetHeroesInvulnerableMask() == 7, "safe "},
                                               {rHeroes.GetHero(2)->IsSuspended(), "suspended "},
                                               {!rHeroes.GetHero(2)->Self().m_Hiders.IsEmpty(), "hidden "},
                                               {!Pages().m_pSrvCamera->m_Holders.IsEmpty(), "view "}})
            sClaimed += bClaimed ? szWhat : "";
        return sClaimed;
    }

    static void SetTwoPlayers(bool a_bTwo)
    {
        GetGame().SetPlayerCount(a_bTwo ? 2 : 1);
        GetGame().GetHeroGroup()->SetupPlayerControl();
    }
};
} // namespace

TEST_F(ClaimsTest, LastAsLongAsAnybodyWantsThem)
{
    const auto visit = [](i32 a_i32Sector) { Pages().m_pLevel->RequestSector(a_i32Sector, true); };
    struct End
    {
        const char* m_szName;
        std::function<void()> m_Do;
    };
    const End aEnds[] = {
        {"its own", [] { Claim(1, false); }},
        {"its own, after a friend has joined", [] { SetTwoPlayers(true), Claim(1, false); }},
        {"its own, after he has left", [] { SetTwoPlayers(false), Claim(1, false); }},
        {"a restart", [] { Game().RestartAtSector(CKLevel::k_i32NoSector); }},
        {"the sector goes", [&] { visit(2); }},
        {"another level",
         [&]
         {
             GoToSecondLevel();
             Game().RequestLevel(1);
             Run(3);
         }},
    };
    Start();
    for (const End& rEnd : aEnds)
    {
        SCOPED_TRACE(rEnd.m_szName);
        visit(1);
        Run(2);
        Claim(0, true);
        Claim(1, true);
        Claim(1, true); // saying so twice is no second claim
        Run(2);
        Claim(0, false);
        Run(2);
        EXPECT_EQ(GetClaimed(), "guard input switch safe suspended hidden view ");
        rEnd.m_Do();
        Run(3);
        EXPECT_EQ(GetClaimed(), "");
    }
}

// What scenes free goes back to what others want of it, not to the beginning.
TEST_F(ClaimsTest, SurviveAScene)
{
    SceneDraft scene(m_rFirst);
    scene.AddActor(*m_apHeroes[2]);
    scene.Begin({AddStep(scene, 'a', 0.2f)});
    scene.m_rScene.m_ui16Options = CKCinematicScene::k_HeroesAreSafe;
    Start();
    CKHeroAccess& rSleeper = *GetGame().GetHeroGroup()->GetHero(2);
    CKBaseObject& rOwner = *Get<ToyGuard>();
    rSleeper.SuspendAndHide(rOwner, true);
    CKQ4GameBirdCluster larks;
    CKBirdRescue rescue; // the last lark is freed, and a scene begins
    rescue.Begin(GetGame(), nullptr, &larks);
    GetScene().Start();
    Run(3);
    rescue.End(GetGame());
    EXPECT_EQ(GetGame().GetHeroesInvulnerableMask(), 7u);
    EXPECT_TRUE(RunUntil([] { return !GetScene().IsPlaying(); }));
    EXPECT_EQ(GetGame().GetHeroesInvulnerableMask(), 0u);
    EXPECT_TRUE(rSleeper.IsSuspended());
    rSleeper.SuspendAndHide(rOwner, false);
    EXPECT_FALSE(rSleeper.IsSuspended());
}

TEST_F(ClaimsTest, AHeroWhoIsPutSomewherePassesNothing)
{
    m_Scripts.AddZone(Scripts::Crossing{{0, 0, 5}, {4, 4}, CMultiGeometry::k_ToPlusZ});
    Start();
    Run(3);
    for (const f32 z : {8.0f, 2.0f})
    {
        GetHero().PlaceAt({0, 0, z}, {0, 0, 1});
        for (u32 i = 0; i < 3; ++i)
        {
            Run(1);
            EXPECT_FALSE(Get<CKDetectorEvent>()->m_ui32Flags & CKDetectorBase::k_Results) << z;
        }
    }
}
