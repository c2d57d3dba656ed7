// The light of the chapel ruin.

#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "game/CKQ4GameManager.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkFixedMirror.h"
#include "mechanisms/CKHkLightRay.h"
#include "mechanisms/CKHkLightReceptacle.h"
#include "mechanisms/CKHkOrientableMirror.h"
#include "render/CNode.h"
#include "sample/props/HayBales.h"
#include "showcase/CShowObstacles.h"
#include "tests/sample/hill/HillStation.h"

namespace
{
class HillChapel : public HillStation
{
protected:
    u32 BuildChapelLight() // Answers the mirror before the door
    {
        WriteLonePlace(m_Data.m_Path, {Land(GetLieOfHill)},
                       [](Workshop& a_rShop)
                       {
                           AddFallingLedges(a_rShop);
                           HayBales bales(a_rShop);
                           AddChapelLight(a_rShop.m_rWorld, a_rShop, bales);
                           a_rShop.AddHeroes(GetHillWay(226.0f));
                           a_rShop.Finish();
                       });
        Start();
        m_fGround = 0.0f;
        m_bDraws = true;
        u32 first = 0;
        Go(k_vStay, 1.5f);
        while (!Get<CKHkOrientableMirror>(first).IsLit())
            ++first;
        return first;
    }
};
} // namespace

// Two mirrors that stand right lead the light of the lamp to the lock. The way stays open, and the lock lit.
TEST_F(HillChapel, TheLampOfTheChapelOpensTheWay)
{
    const u32 first = BuildChapelLight();
    const auto& rLock = Get<CKHkLightReceptacle>();
    const auto& rDoor = Get<CKHkDoor>();
    const auto turn = [](CKHkOrientableMirror& a_rMirror, f32 a_fPan, f32 a_fTilt)
    {
        a_rMirror.m_fEnabledPan = a_fPan;
        a_rMirror.m_fEnabledTilt = a_fTilt;
        a_rMirror.SetEnabled(true);
    };
    turn(Get<CKHkOrientableMirror>(first), 52.8f, 0.0f);
    Go(k_vStay, 3.0f);
    EXPECT_FALSE(Get<CKHkFixedMirror>().IsLit()) << "a stone stands in the light";
    Push(FindBale({-38.5f, 0, 12.5f}), {-1, 0, 0}, 2);
    const CKVector3 vFixed = Get<CKHkFixedMirror>().GetAimSpot();
    turn(Get<CKHkOrientableMirror>(first), 57.8f, 0.0f);
    Go(k_vStay, 1.0f);
    EXPECT_LT(DistanceVector3(Get<CKHkOrientableMirror>(first).m_pRay->m_v3BeamEnd, vFixed), 1.2f)
        << "light that misses it lands next to it";
    EXPECT_FALSE(Get<CKHkFixedMirror>().IsLit());
    turn(Get<CKHkOrientableMirror>(first), 52.8f, 0.0f);
    Go(k_vStay, 3.0f);
    EXPECT_TRUE(Get<CKHkFixedMirror>().IsLit());
    EXPECT_FALSE(rLock.IsLit());
    turn(Get<CKHkOrientableMirror>(1 - first), 19.1f, 12.0f);
    Go(k_vStay, 4.0f);
    EXPECT_TRUE(rLock.IsLit());
    EXPECT_TRUE(rDoor.IsOpenWanted());
    CKQ4GameManager::Get()->RestartLevel();
    Go(k_vStay, 0.2f);
    EXPECT_TRUE(rLock.IsLit());
    EXPECT_FALSE(rDoor.IsClosed());
}

TEST_F(HillChapel, FriendsKeepOffTheStepOfAMirror)
{
    const CKMatrix mirror = Get<CKHkOrientableMirror>(BuildChapelLight()).m_pNode->GetWorldMatrix();
    GetHero(1).PlaceAt(TransformPoint(mirror, {0, 0, -6}), mirror.at);
    Begin(TransformPoint(mirror, {0, 0, -5}), mirror.at);
    GetHero(1).SetFollowerHold(false);
    for (const CKVector3& vTo : {CKVector3{1, 0, -3}, {-1, 0, -3}, {-2, 0, -1.5f}, {1.5f, 0, -2}})
    {
        for (u32 i = 0; i < 14; ++i)
        {
            CKVector3 vWay = FlattenXZ(TransformPoint(mirror, vTo) - GetPlace());
            Go(NormalizeVector3(vWay) > 0.4f ? vWay : k_vStay, 0.1f);
        }
        Go(k_vStay, 1.5f);
        const CKVector3 vOrla = InverseTransformPoint(mirror, GetHero(1).GetPosition());
        EXPECT_FALSE(std::abs(vOrla.x) < 0.6f && vOrla.z < 0.0f && vOrla.z > -2.2f) << vOrla.x << ", " << vOrla.z;
    }
}

TEST_F(HillChapel, TheLockOverTheDoorHidesNobodyWhoHasJustGoneThrough)
{
    constexpr CKVector3 k_vOn = {0, 0, -1};
    BuildChapelLight();
    SendMessage(Get<CKHkDoor>(), CKHkDoor::k_MsgOpenNow);
    CKQ4GameManager::Get()->SetPlayerCount(2);
    const auto& rShown = static_cast<CShowObstacles&>(*Get<CKHkLightReceptacle>().m_pNode->m_pFirstGeometry);
    for (const auto& [z, bStays] : {std::pair(8.6f, true), {2.6f, false}})
    {
        GetHero(1).PlaceAt({-39.4f, Hill::k_fChapel, z}, k_vOn);
        Begin({-39.8f, Hill::k_fChapel, z + 2.0f}, k_vOn);
        Go(k_vStay, 1.0f);
        EXPECT_EQ(rShown.GetPieces().front().IsWhole(), bStays) << z;
    }
}
