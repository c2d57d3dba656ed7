// How the cart gets out of its cut.

#include "game/CKQ4GameManager.h"
#include "mechanisms/push/CKHkPushObstacle.h"
#include "sample/props/HayBales.h"
#include "tests/sample/hill/HillStation.h"
#include "tests/support/Hands.h"

namespace
{
class HillCart : public HillStation
{
protected:
    const CKHkPushObstacle& BuildWagonCut()
    {
        Build(
            [](Workshop& a_rShop)
            {
                HayBales bales(a_rShop);
                AddWagonCut(a_rShop, bales);
                AddFallingLedges(a_rShop); // with the store beside it
            });
        return Get<CKHkPushObstacle>();
    }
};
} // namespace

TEST_F(HillCart, TheWagonStaysWhereItWasPushed)
{
    constexpr CKVector3 k_vAhead = {1, 0, 0};
    const CKHkPushObstacle& rWagon = BuildWagonCut();
    const CKVector3 vStart = rWagon.m_pNode->GetWorldPosition();
    Begin(vStart + CKVector3{-2.3f, 0, 1.0f}, k_vAhead);
    GetHero(1).PlaceAt(vStart + CKVector3{-2.6f, 0, -1.2f}, k_vAhead);
    GetHero(1).SetFollowerHold(false);
    PressKey(Key::F);
    Go(k_vStay, 2.0f);
    Go(k_vAhead, 7.0f);
    EXPECT_EQ(rWagon.GetCellX(), 5);
    ReleaseKey(Key::F);
    Go(k_vStay, 0.5f);
    Go({0.2f, 0, 1}, 1.0f); // and now there is room to get past it
    Go(k_vAhead, 1.5f);
    EXPECT_GT(GetPlace().x, rWagon.m_pNode->GetWorldPosition().x + 1.0f);
    CKQ4GameManager::Get()->RestartLevel();
    Go(k_vStay, 1.0f);
    EXPECT_EQ(rWagon.GetCellX(), 5);
    EXPECT_NEAR(rWagon.m_pNode->GetWorldPosition().x, vStart.x + 5.0f, 0.01f);
}

TEST_F(HillCart, TwoPlayersWithPadsPushTheWagonOut)
{
    constexpr CKVector3 k_vAhead = {1, 0, 0};
    const CKHkPushObstacle& rWagon = BuildWagonCut();
    std::array<VirtualPad, 2> aPads;
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Go(k_vStay, 0.3f);
    const CKVector3 vStart = rWagon.m_pNode->GetWorldPosition();
    Begin(vStart + CKVector3{-2.3f, 0, 1.0f}, k_vAhead);
    GetHero(1).PlaceAt(vStart + CKVector3{-2.6f, 0, -1.2f}, k_vAhead);
    for (VirtualPad& rPad : aPads)
        rPad.Press(platform::PadButton::West);
    Go(k_vStay, 2.0f);
    for (const i32 cells : {0, 5}) // one of them, and both
    {
        aPads[cells > 0].Move(platform::PadAxis::LeftY, -1.0f);
        Go(k_vStay, cells > 0 ? 7.0f : 1.5f);
        EXPECT_EQ(rWagon.GetCellX(), cells);
    }
    EXPECT_FALSE(GetHero(0).GetOwner() || GetHero(1).GetOwner()) << "it needs no more";
}

TEST_F(HillCart, WhoStillHoldsTheWagonWhenTheOtherLetsGoNeedntPressAgain)
{
    constexpr CKVector3 k_vAhead = {1, 0, 0};
    const CKHkPushObstacle& rWagon = BuildWagonCut();
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Go(k_vStay, 0.3f);
    const CKVector3 vStart = rWagon.m_pNode->GetWorldPosition();
    Begin(vStart + CKVector3{-2.3f, 0, 1.0f}, k_vAhead);
    GetHero(1).PlaceAt(vStart + CKVector3{-2.6f, 0, -1.2f}, k_vAhead);
    PressKey(Key::RightShift);
    PressKey(Key::F);
    Go(k_vStay, 2.0f);
    ReleaseKey(Key::F);
    Go(k_vStay, 0.5f);
    EXPECT_FALSE(GetHero(0).GetOwner());
    EXPECT_EQ(GetHero(1).GetOwner(), &rWagon);
    PressKey(Key::F);
    Go(k_vStay, 1.0f);
    EXPECT_EQ(GetHero(0).GetOwner(), &rWagon);
    ReleaseKey(Key::F);
    ReleaseKey(Key::RightShift);
    Go(k_vStay, 0.5f);
    EXPECT_FALSE(GetHero(0).GetOwner() || GetHero(1).GetOwner());
}
