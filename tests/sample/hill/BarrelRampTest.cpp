// The lane on which barrels roll down.

#include "authoring/Scripts.h"
#include "core/CKShapes.h"
#include "game/CKQ4GameManager.h"
#include "levelobjects/CKHkRollingBarrel.h"
#include "tests/sample/hill/HillStation.h"

namespace
{
class HillBarrels : public HillStation
{
protected:
    void SetUp() override
    {
        Build([](Workshop& a_rShop) { AddBarrelRamp(a_rShop, Scripts(a_rShop.m_rLevel).AddDomain()); });
    }
};
} // namespace

TEST_F(HillBarrels, FriendsFollowPastTheBarrels)
{
    constexpr f32 k_fNear = 4.0f;
    Begin(Land(GetLieOfHill).Drop(GetHillWay(64.0f)).m_vPoint, {1, 0, 0});
    GetHero(1).PlaceAt(GetHero().GetPosition() - CKVector3{1.5f, 0, 0}, {1, 0, 0});
    GetHero(1).SetFollowerHold(false);
    GetHero().PlaceAt({34.0f, Hill::k_fYards, -Hill::k_fWay}, {1, 0, 0});
    Go(k_vStay, 4.0f);
    EXPECT_LT(DistanceXZ(GetHero(1).GetPosition(), GetHero().GetPosition()), k_fNear);
}

TEST_F(HillBarrels, BarrelsRollOnWhileOneOfTwoStillWaitsInABay)
{
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Go(k_vStay, 0.3f);
    const CKVector3 vAbove = {34.0f, Hill::k_fYards, -Hill::k_fWay}, vBay = GetBarrelBays(Land(GetLieOfHill))[6];
    for (const bool bWaits : {true, false})
    {
        Begin(bWaits ? vBay : vAbove, {1, 0, 0});
        GetHero(1).PlaceAt(vAbove + CKVector3{1.5f, 0, 0}, {1, 0, 0});
        Go(k_vStay, 10.0f);
        EXPECT_EQ(Get<CKHkRollingBarrel>().GetRollingCount() + Get<CKHkRollingBarrel>(1).GetRollingCount() > 0, bWaits);
    }
}

TEST_F(HillBarrels, NoBarrelFollowsWhoeverStepsAsideAtTheLanesFoot)
{
    const u8 ui8Before = CKQ4GameManager::Get()->GetHealth();
    for (const CKVector3& v : {CKVector3{13.0f, 0, -32.6f}, {12.3f, 0, -34.9f}})
    {
        Begin(Land(GetLieOfHill).Drop(v), {1, 0, 0});
        Go(k_vStay, 10.0f);
        EXPECT_EQ(CKQ4GameManager::Get()->GetHealth(), ui8Before) << v.x;
    }
}
