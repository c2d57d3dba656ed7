// Friends keep out of harm's way while somebody is where it is dangerous, and come after him as soon as he is past it.

#include "authoring/Scripts.h"
#include "core/CKShapes.h"
#include "game/CKQ4GameManager.h"
#include "sample/props/HayBales.h"
#include "tests/sample/hill/HillStation.h"

TEST_F(HillStation, FriendsWaitWhereHeSeesThemAndComeAgain)
{
    constexpr f32 k_fComing = 4.0f, k_fJoining = 7.0f, k_fNear = 7.0f;
    enum Event
    {
        k_Passes,
        k_TakesOver,
        k_Restarts,
        k_PlaysAsTwo,
        k_PullsLever,
    };
    struct Case
    {
        const char* m_szWhat;
        CKVector3 m_vBefore, m_vWithin, m_vBeyond;
        CKBox m_Danger;        // where none of them stands
        bool m_bLasts = false; // nor runs, when he has left it running
        Event m_eEvent = k_Passes;
    };
    constexpr CKVector3 k_vRamp = {6.0f, 0, -36.0f}, k_vLane = {20.0f, 0, -35.0f}, k_vFire = {34.0f, 0, -36.0f};
    constexpr CKBox k_Lane = {{27.0f, 20.0f, -32.0f}, {12.0f, 0, -37.4f}};
    constexpr CKVector3 k_vWall = {-16.0f, 0, 36.0f}, k_vLever = {-22.5f, 0, 35.0f}, k_vRoad = {-35.0f, 0, 27.0f};
    constexpr CKVector3 k_vAtLever = {-23.4f, 0, 33.7f}, k_vNearLever = {-30.0f, 0, 36.0f};
    constexpr CKBox k_Saw = {{-18.8f, 20.0f, 44.0f}, {-21.2f, 0, 28.0f}};
    constexpr CKVector3 k_vYard = {35.4f, 0, -9.5f}, k_vBall = {35.4f, 0, -2.5f};
    constexpr CKBox k_BehindWall = {{44.0f, 20.0f, -4.0f}, {28.0f, 0, -9.0f}};
    const Case aCases[] = {{"barrels", k_vRamp, k_vLane, k_vFire, k_Lane},
                           {"target", k_vYard, k_vBall, k_vYard, k_BehindWall},
                           {"saw", k_vWall, k_vLever, k_vRoad, k_Saw, true},
                           {"saw, taken over", k_vWall, k_vLever, k_vRoad, k_Saw, true, k_TakesOver},
                           {"saw, restarted", k_vWall, k_vLever, k_vRoad, k_Saw, true, k_Restarts},
                           {"saw, as two", k_vWall, k_vLever, k_vRoad, k_Saw, true, k_PlaysAsTwo},
                           {"saw, stopped", k_vWall, k_vAtLever, k_vNearLever, k_Saw, false, k_PullsLever}};
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddGap(a_rShop);
            AddHillBallYard(a_rShop.m_rWorld, a_rShop, bales);
            AddSawGate(a_rShop);
            AddBarrelRamp(a_rShop, Scripts(a_rShop.m_rLevel).AddDomain());
        });
    m_bDraws = false;
    SetFrameRate(15.0f); // where narrow ways are hardest to hit
    const Land land(GetLieOfHill);
    const CKGrpHeroBase& rTeam = *CKGrpHeroBase::Get();
    for (const auto& [szWhat, vBefore, vWithin, vBeyond, danger, bLasts, eEvent] : aCases)
    {
        SCOPED_TRACE(szWhat);
        const CKVector3 vAhead = GetUnit(vWithin - vBefore);
        for (const u32 i : {1u, 2u})
        {
            GetHero(i).PlaceAt(land.Drop(vBefore - vAhead * f32(i)), vAhead);
            GetHero(i).SetFollowerHold(false);
        }
        Begin(land.Drop(vBefore), vAhead);
        Begin(land.Drop(vWithin), vAhead);
        Go(k_vStay, k_fComing);
        for (const u32 i : {1u, 2u})
            EXPECT_FALSE(IsPointInBox(danger, GetHero(i).GetPosition())) << i << " at " << GetHero(i).GetPosition().x;

        if (eEvent == k_TakesOver)
            TapKey(Key::Tab);
        else if (eEvent == k_Restarts)
            CKQ4GameManager::Get()->RestartLevel();
        else if (eEvent == k_PlaysAsTwo)
            CKQ4GameManager::Get()->SetPlayerCount(2);
        else if (eEvent == k_PullsLever)
            TapKey(Key::F);
        Go(k_vStay, 0.5f);
        for (CKHeroAccess* pHero : rTeam.GetControlledHeroes())
            pHero->PlaceAt(land.Drop(vBeyond), vAhead);
        u32 inDanger = 0;
        for (f32 left = k_fJoining; left > 0.0f; left -= m_fFrame)
        {
            Go(k_vStay, m_fFrame);
            for (const u32 i : {0u, 1u, 2u})
                inDanger += bLasts && IsPointInBox(danger, GetHero(i).GetPosition());
        }
        EXPECT_EQ(inDanger, 0u);
        for (const u32 i : {0u, 1u, 2u})
            EXPECT_LT(DistanceXZ(GetHero(i).GetPosition(), vBeyond), k_fNear) << i;
    }
}
