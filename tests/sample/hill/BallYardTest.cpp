// The ball yard with its target, and the hungry pumpkin in the door.

#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/guides/CKHkTrackerManager.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "mechanisms/CKHkHeroBall.h"
#include "mechanisms/CKHkHeroBallSpawner.h"
#include "mechanisms/push/CKHkPushStackType2.h"
#include "sample/props/HayBales.h"
#include "tests/sample/hill/HillStation.h"

namespace
{
class HillBallYard : public HillStation
{
protected:
    void SetUp() override
    {
        Build(
            [](Workshop& a_rShop)
            {
                HayBales bales(a_rShop);
                AddHillBallYard(a_rShop.m_rWorld, a_rShop, bales);
            });
    }
};
} // namespace

TEST_F(HillBallYard, WhoeverFacesTheTargetHitsItAndNoFriend)
{
    struct Case
    {
        f32 m_fAway, m_fAside;
    };
    SendMessage(Get<CKHkTrackerManager>(), k_MsgSwitchOff); // which keeps friends out of the way
    auto& rTarget = Get<CKHkEnemyTarget>();
    auto& rBall = Get<CKHkHeroBall>();
    const CKVector3 vFoot = FlattenXZ(rTarget.m_pNode->GetWorldPosition()) + k_vWorldUp * Hill::k_fYards;
    const CKVector3 vFront = CrossVector3(rTarget.m_pNode->GetWorldMatrix().right, k_vWorldUp);
    const CKVector3 vAside = CrossVector3(k_vWorldUp, vFront);
    for (const auto& [away, aside] : {Case{1.8f, 0.0f}, {2.5f, -0.6f}, {2.5f, 0.6f}, {4.0f, 0.6f}, {8.0f, -0.4f}})
    {
        SendMessage(rTarget, k_MsgSetDamage, i32(0));
        const CKVector3 vPlace = vFoot + vFront * away;
        const CKVector3 vWay = GetUnit(vAside * aside - vFront);
        Begin(vPlace, vWay);
        GetHero(1).PlaceAt(vPlace + vWay * std::max(0.65f * away, 1.7f), vFront);
        const CKVector3 vAtFoot = vPlace + vWay * 0.95f + k_vWorldUp * 0.45f;
        rBall.Respawn(&vAtFoot);
        Go({}, 0.5f);
        CKAimRequest aim = {.m_ui8Index = 0, .m_vPoint = {}, .m_pAsker = &rBall};
        SendRecord(rTarget, k_MsgGetAimPoint, aim);
        EXPECT_NEAR(DotVector3(aim.m_vPoint - rTarget.m_pNode->GetWorldPosition(), vFront), 1.5f, 0.1f)
            << "there the sign lies";
        TapKey(Key::F);
        Go({}, 1.5f);
        CKDamageRequest damage;
        SendRecord(rTarget, k_MsgGetDamage, damage);
        EXPECT_EQ(damage.m_ui32Damage, 1u) << away << ", " << aside;
    }
}

TEST_F(HillBallYard, FromWhereTheKickIsOfferedNoPostIsInItsWay)
{
    auto& rTarget = Get<CKHkEnemyTarget>();
    auto& rBall = Get<CKHkHeroBall>();
    const CKVector3 vFoot = FlattenXZ(rTarget.m_pNode->GetWorldPosition()) + k_vWorldUp * Hill::k_fYards;
    u32 ui32Offered = 0;
    for (const auto& [x, z] : {std::pair(30.5f, -0.5f), {32.0f, 1.0f}, {35.0f, 1.0f}, {33.5f, 2.5f}, {42.5f, -2.0f}})
    {
        SendMessage(rTarget, k_MsgSetDamage, i32(0));
        const CKVector3 vPlace = {x, Hill::k_fYards, z}, vWay = GetUnit(vFoot - vPlace);
        Begin(vPlace, vWay);
        const CKVector3 vAtFoot = vPlace + vWay * 0.95f + k_vWorldUp * 0.45f;
        rBall.Respawn(&vAtFoot);
        Go({}, 0.5f);
        const bool bOffered = rBall.m_ui32Flags & CKHkHeroBall::k_Aimed;
        ui32Offered += bOffered;
        TapKey(Key::F);
        Go({}, 1.5f);
        CKDamageRequest damage;
        SendRecord(rTarget, k_MsgGetDamage, damage);
        EXPECT_TRUE(damage.m_ui32Damage == 1u || !bOffered) << x << ", " << z;
    }
    EXPECT_GE(ui32Offered, 4u) << "to whoever comes from the machine";
}

TEST_F(HillBallYard, HasABallAgainSoonAfterAllWereTakenAway)
{
    const auto& rMachine = Get<CKHkHeroBallSpawner>();
    SetFrameRate(15.0f);
    f32 x = 28.3f;
    for (CKHkHeroBall* pBall : rMachine.m_pCpnt->m_ppBalls)
    {
        const CKVector3 vSpot = {x += 2.2f, Hill::k_fYards + 0.45f, -8.5f}; // before the yard
        Begin(vSpot + CKVector3{0, -0.45f, 1.0f}, {0, 0, -1});
        pBall->SetCarried(false);
        pBall->Respawn(&vSpot);
        Go({}, 0.4f);
        EXPECT_TRUE(pBall->GetController());
    }
    Begin({33.0f, Hill::k_fYards, -2.2f}, {-1, 0, 0});
    Go({}, rMachine.m_fBallLife + 5.0f);
    EXPECT_TRUE(rMachine.IsReady());
}

TEST_F(HillBallYard, TheHungryPumpkinLetsNobodyThroughTheDoor)
{
    constexpr f32 k_fX = 34.5f, k_fDoor = 3.6f;
    constexpr CKVector3 k_vAhead = {0, 0, 1};
    const auto& rPumpkin = Get<CKHkPushStackType2>();
    ASSERT_TRUE(rPumpkin.IsOpen());
    const auto isOfferedAt = [&](f32 a_fX)
    {
        Begin({a_fX, Hill::k_fYards, k_fDoor - 1.0f}, k_vAhead);
        Go(k_vAhead, 0.6f);
        return CKQ4GameManager::Get()->GetHeroClaim(0).m_pObject == &rPumpkin;
    };
    EXPECT_FALSE(isOfferedAt(k_fX)) << "through the closed door";
    SendMessage(Get<CKHkDoor>(), CKHkDoor::k_MsgOpenNow);
    for (const f32 x : {k_fX, k_fX - 0.6f})
    {
        Begin({x, Hill::k_fYards, k_fDoor - 1.5f}, k_vAhead);
        TapKey(Key::Space);
        Go(k_vAhead, 0.25f);
        TapKey(Key::Space);
        Go(k_vAhead, 2.0f);
        EXPECT_LT(GetPlace().z, k_fDoor + 0.8f) << x;
    }
    Begin({k_fX - 2.0f, Hill::k_fYards, -2.5f}, k_vAhead);
    const CKVector3 vBeforeIt = {k_fX, Hill::k_fYards + 0.45f, k_fDoor - 1.2f};
    const CKVector3 vAtFoot = {k_fX - 2.0f, Hill::k_fYards + 0.45f, -1.5f};
    auto& rBall = Get<CKHkHeroBall>();
    rBall.Respawn(&vBeforeIt);
    Go({}, 1.0f);
    EXPECT_FALSE(rPumpkin.IsEating()) << "nobody has fed it";
    rBall.Respawn(&vAtFoot);
    Go({}, 0.5f);
    EXPECT_TRUE(rBall.m_ui32Flags & CKHkHeroBall::k_Aimed);
    TapKey(Key::F);
    for (u32 i = 0; i < 60 && rPumpkin.IsOpen(); ++i)
        Go({}, 0.1f);
    EXPECT_FALSE(rPumpkin.IsOpen()) << "a kick feeds it";
    for (const f32 x : {-0.9f, -0.6f, 0.0f, 0.4f, 0.9f})
        EXPECT_TRUE(isOfferedAt(k_fX + x)) << x;
    for (const CKHkHeroBall* pBall : Get<CKHkHeroBallSpawner>().m_pCpnt->m_ppBalls)
        EXPECT_FALSE(pBall->IsInPlay()) << "nobody needs them any more";

    // Once it is out of the door, there is room beside it.
    Begin({k_fX, Hill::k_fYards, k_fDoor - 0.5f}, k_vAhead);
    Go(k_vAhead, 0.3f);
    PressKey(Key::F);
    Go({}, 0.8f);
    ASSERT_TRUE(rPumpkin.IsHeld());
    Go(k_vAhead, 4.0f);
    ReleaseKey(Key::F);
    Go({}, 0.5f);
    Go({1, 0, 0}, 0.5f);
    Go(k_vAhead, 1.0f);
    EXPECT_GT(GetPlace().z, rPumpkin.GetFoot().z + 1.0f);

    // Then nothing stops whoever runs through the door, also beside its middle.
    for (const f32 way : {1.0f, -1.0f})
        for (const f32 x : {-0.9f, -0.5f, 0.5f, 0.9f})
        {
            Begin({k_fX + x, Hill::k_fYards, k_fDoor + (way > 0.0f ? -1.5f : 2.4f)}, k_vAhead * way);
            Go(k_vAhead * way, 2.0f);
            EXPECT_GT((GetPlace().z - k_fDoor) * way, 0.5f) << x << " going " << way;
        }
}

TEST_F(HillBallYard, OneBallIsEnoughForASlowPairToGetThePumpkinOutOfTheDoor)
{
    constexpr CKVector3 k_vAhead = {0, 0, 1};
    const auto& rPumpkin = Get<CKHkPushStackType2>();
    const CKVector3 vHome = rPumpkin.GetFoot();
    SendMessage(Get<CKHkEnemyTarget>(), k_MsgSwitchOff);
    SendMessage(Get<CKHkDoor>(), CKHkDoor::k_MsgOpenNow);
    CKQ4GameManager::Get()->SetPlayerCount(2);
    auto& rBall = Get<CKHkHeroBall>();
    for (const CKVector3& vFrom : {CKVector3{1.5f, 0, -3.5f}, {-2.0f, 0, -3.5f}, {-3.5f, 0, -5.5f}})
    {
        CKVector3 vWay = -vFrom;
        NormalizeVector3(vWay);
        Begin(vHome + vFrom - vWay, vWay);
        const CKVector3 vBall = vHome + vFrom + k_vWorldUp * 0.45f;
        rBall.Respawn(&vBall);
        Go({}, 0.5f);
        EXPECT_TRUE(rBall.m_ui32Flags & CKHkHeroBall::k_Aimed) << vFrom.x << ", " << vFrom.z;
    }
    TapKey(Key::F);
    Go({}, 5.0f);
    ASSERT_FALSE(rPumpkin.IsOpen());

    // In turn, a cell each, with a long rest.
    for (u32 cell = 0; cell < 2; ++cell)
    {
        const Key eHold = cell % 2 == 0 ? Key::F : Key::RightShift;
        GetHero((cell + 1) % 2).PlaceAt(vHome - k_vAhead * 4.0f, k_vAhead);
        GetHero(cell % 2).PlaceAt(rPumpkin.GetFoot() - k_vAhead * 0.9f, k_vAhead);
        Go({}, cell == 1 ? 13.0f : 1.0f);
        PressKey(eHold);
        Go({}, 0.8f);
        ASSERT_TRUE(rPumpkin.IsHeld()) << cell;
        if (cell % 2 == 0)
            Go(k_vAhead, 0.4f);
        else
        {
            PressKey(Key::Up);
            Go({}, 0.4f);
            ReleaseKey(Key::Up);
        }
        ReleaseKey(eHold);
        Go({}, 2.5f);
    }
    Begin(vHome - k_vAhead * 1.5f, k_vAhead);
    Go(k_vAhead, 0.5f);
    Go(GetUnit({1, 0, 1}), 2.0f);
    EXPECT_GT(GetPlace().z, vHome.z + 2.5f);
    EXPECT_FALSE(rPumpkin.IsOpen());

    // It is hungry again when they begin anew, and out of the way.
    for (const auto& pLevel : CKQ4GameManager::Get()->m_pGameStructure->m_Levels)
        for (const auto& pTask : pLevel->m_Modules)
            if (pTask->m_sName == "castle hill pumpkin")
                pTask->SetDone(true);
    CKQ4GameManager::Get()->RestartLevel();
    Go({}, 1.0f);
    EXPECT_GT(DistanceXZ(rPumpkin.GetFoot(), vHome), 2.5f);
}
