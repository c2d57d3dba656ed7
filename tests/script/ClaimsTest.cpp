#include "tests/script/SceneBox.h"

#include "camera/CKSrvCamera.h"
#include "engine/CKCoreManager.h"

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
        GetGame().m_bTwoPlayers = a_bTwo;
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
