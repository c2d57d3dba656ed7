#include "core/CKAngles.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "render/CViewManager.h"
#include "tests/hero/FightRing.h"

// Whom he strikes, and what is seen of it.

namespace
{
using platform::Key;

TEST(HeroStrikesTest, OfThoseInLineHeStrikesTheFirst)
{
    struct Case
    {
        CKVector3 m_vNear; // from him, like the other one, who stands right ahead
        u32 m_ui32Chosen;
    };
    FightRing ring;
    CKHkQ4Hero& rHero = ring.GetHero();
    ring.FaceFoe(3.0f);
    ring.GetHero(1).PlaceOnGround({-6.0f, 0.0f, -6.0f}, k_vAhead); // out of their way
    const CKVector3 vHere = rHero.GetPosition();
    ring.GetFoe(1).Bring(vHere + k_vAhead * 4.0f);
    for (const Case& rCase : {Case{{0.05f, 0.0f, 2.0f}, 0}, {{2.0f, 0.0f, 0.1f}, 1}})
    {
        ring.GetFoe(0).Bring(vHere + rCase.m_vNear);
        ring.Play(0.1);
        EXPECT_EQ(rHero.FindTarget(6.0f, 180), &ring.GetFoe(rCase.m_ui32Chosen));
    }
}

class InAndOutOfFights : public testing::TestWithParam<bool>
{
};

// A step off, and not quite towards him.
TEST_P(InAndOutOfFights, OfThoseSideBySideOnlyWhomHeFacesIsStruck)
{
    constexpr f32 k_fApart = 1.6f;
    const f32 away = GetParam() ? 1.6f : 1.4f; // in a fight he lunges twice as fast
    FightRing ring(0.0f, 3, GetParam());
    for (const u32 follower : {1, 2})
        ring.GetHero(follower).SetFollowerHold(true);
    CKHkQ4Hero& rHero = ring.GetHero();
    ring.GetHero(1).PlaceOnGround({-12.0f, 0.0f, -12.0f}, k_vAhead);
    for (const f32 aside : {-0.5f, 0.0f, 0.5f})
        for (const f32 past : {-0.3f, 0.3f})
        {
            SCOPED_TRACE(testing::Message() << aside << ", " << past);
            for (u32 i = 0; i < 3; ++i)
                ring.GetFoe(i).Bring({k_fApart * (f32(i) - 1.0f), 0.0f, 5.0f});
            const CKVector3 vHere = {aside, 0.0f, 5.0f - away};
            const CKVector3 vLooks = GetLevelWay(vHere, {past, 0.0f, 5.0f});
            rHero.PlaceOnGround(vHere, vLooks);
            rHero.m_vWantedDirection = vLooks;
            ring.Play(0.1);
            for (u32 i = 0; i < 3; ++i)
                ring.GetFoe(i).m_ui32BlowsTaken = 0;
            ring.Press(Key::F, 0.6);
            for (u32 i = 0; i < 3; ++i)
                EXPECT_EQ(ring.GetFoe(i).m_ui32BlowsTaken, i == 1 ? 1u : 0u) << i;
        }
}

TEST_P(InAndOutOfFights, ABlowReachesWhomHeTurnsTo)
{
    FightRing ring(0.0f, 1, GetParam());
    for (const u32 follower : {1, 2})
        ring.GetHero(follower).SetFollowerHold(true);
    CKHkQ4Hero& rHero = ring.GetHero();
    ring.GetHero(1).PlaceOnGround({-12.0f, 0.0f, -12.0f}, k_vAhead);
    const f32 farthest = GetParam() ? 2.3f : 1.5f;
    for (f32 distance = 0.8f; distance < farthest; distance += 0.6f)
        for (const auto& [bearing, rate] : {std::pair(60.0f, 15.0), {135.0f, 144.0}, {180.0f, 15.0}, {225.0f, 60.0}})
        {
            SCOPED_TRACE(testing::Message() << distance << " m, " << bearing);
            ring.BringFoe(0);
            CKVector3 vOut = k_vAhead;
            RotateAboutY(vOut, bearing * k_fDegreesToRadians);
            rHero.PlaceOnGround(ring.GetFoe().m_vPosition + vOut * distance, -vOut);
            ring.Play(0.5); // until the picture shows both
            rHero.m_vWantedDirection = -vOut;
            EXPECT_EQ(rHero.GetStrikeTarget(), &ring.GetFoe());
            ring.GetFoe().m_ui32BlowsTaken = 0;
            TapKey(Key::F);
            ring.Play(0.7, 1.0 / rate);
            EXPECT_GT(ring.GetFoe().m_ui32BlowsTaken, 0u);
        }
}

INSTANTIATE_TEST_SUITE_P(HeroStrikesTest, InAndOutOfFights, testing::Bool());

TEST(HeroStrikesTest, TheCursorMarksWhomItPointsAt)
{
    FightRing ring;
    CKGrpQ4Hero& rGroup = ring.GetGroup();
    CKProjectileTypeBase launcher;
    rGroup.m_pVolleyLauncher = &launcher;
    ring.FillStock(5);
    ring.FaceFoe(4.0f);
    rGroup.HoldVolley(true);
    for (const u32 i : {1, 0})
    {
        CKVector2 vPlace;
        ASSERT_TRUE(Pages().m_pViewManager->ProjectToScreen(ring.GetFoe(i).m_vPosition + k_vWorldUp, vPlace, false));
        rGroup.CollectVolleyTargets(ring.GetHero(), {vPlace.x, 1.0f - vPlace.y}, 0.02f);
        ASSERT_FALSE(rGroup.m_aVolleyTargets.empty());
        EXPECT_EQ(rGroup.m_aVolleyTargets.back().m_pEnemy, &ring.GetFoe(i));
    }
    EXPECT_EQ(rGroup.m_aVolleyTargets.size(), 2u);
    rGroup.HoldVolley(false);
}

TEST(HeroStrikesTest, ShotsFollowEachOtherAsFastAtEveryFrameRate)
{
    for (const f64 rate : {30.0, 100.0})
    {
        FightRing ring;
        CKGrpQ4Hero& rGroup = ring.GetGroup();
        ring.FillStock(9);
        rGroup.HoldVolley(true);
        rGroup.CollectVolleyTargets(ring.GetHero(), {0.5f, 0.5f}, 2.0f);
        rGroup.StartVolley(true);
        ring.Play(4.6 * rGroup.m_fVolleyInterval, 1.0 / rate);
        EXPECT_EQ(CKQ4GameManager::Get()->m_ui8StockCount, 9 - 5) << rate;
    }
}

// He looks at him all the while.
TEST(HeroStrikesTest, FromWhomHeSlamsIntoHeBouncesBack)
{
    FightRing ring;
    CKHkQ4Hero& rHero = ring.GetHero();
    ring.FaceFoe(1.4f);
    const f32 before = rHero.GetPosition().z;
    ring.Press(Key::Space, 0.4);
    while (rHero.GetAct() != HeroAct::AirSlamRebound)
        ring.Press(Key::R, 0.1);
    ring.Play(0.3);
    EXPECT_LT(rHero.GetPosition().z, before);
    EXPECT_GT(rHero.GetDirection().z, 0.9f);
}

TEST(HeroStrikesTest, TheCompanionsNextLeapTakesAsLong)
{
    FightRing ring;
    CKHkQ4Hero& rCompanion = ring.GetHero(2);
    CKQ4GameManager::Get()->SetPlayerCount(2);
    rCompanion.SetFollowerHold(false);
    std::vector<u32> aui32Frames;
    for (u32 i = 0; i < 2; ++i)
    {
        ring.FaceFoe(2.0f, 1);
        TapKey(Key::M);
        u32& rui32Leap = aui32Frames.emplace_back(0);
        for (u32 frame = 0; frame < 500; ++frame)
        {
            ring.StepFrame();
            rui32Leap += rCompanion.GetAct() == HeroAct::AssistLeap;
        }
    }
    EXPECT_GT(aui32Frames[0], 10u);
    EXPECT_EQ(aui32Frames[0], aui32Frames[1]);
}

TEST(HeroStrikesTest, SparksFlyWhereTheBlowFell)
{
    FightRing ring(FightRing::k_fOnce);
    CKHkQ4Hero& rHero = ring.GetHero();
    rHero.m_pHitSparkFx = rHero.m_apExplosionFx[0];
    while (!rHero.m_Flags.Has(HeroState::Hit))
        ring.StepFrame();
    const CKVector3 vBlow = rHero.m_vLastHitPoint;
    EXPECT_LT(DistanceXZ(vBlow, rHero.GetPosition()), 1.0f);
    EXPECT_GT(vBlow.y, 0.3f);
    EXPECT_EQ(ring.GetEffects(), (std::vector<u32>{1}));
}

TEST(HeroStrikesTest, ARibbonEndsWithItsBlow)
{
    FightRing ring;
    CKHkQ4Hero& rHero = ring.GetHero();
    CTrailNodeFx ribbon;
    ribbon.m_aTrails.resize(1);
    rHero.m_apTrailHolders = {nullptr, &ribbon};
    EXPECT_FALSE(ribbon.IsRecording(0));
    TapKey(Key::F);
    ring.Play(0.1);
    EXPECT_TRUE(ribbon.IsRecording(0));
    ring.Play(1.0);
    EXPECT_FALSE(ribbon.IsRecording(0));
    rHero.m_apTrailHolders.clear();
}
} // namespace
