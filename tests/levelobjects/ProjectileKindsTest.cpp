#include "core/CKShapes.h"
#include "engine/CKMessages.h"
#include "levelobjects/projectiles/CKBomb.h"
#include "levelobjects/projectiles/CKProjectileTypeFromExplosion.h"
#include "levelobjects/projectiles/CKProjectileTypeScrap.h"
#include "levelobjects/projectiles/CKProjectileTypeSplineLock.h"
#include "levelobjects/projectiles/CKProjectileTypeTargetLock.h"
#include "levelobjects/projectiles/CKSandal.h"
#include "tests/levelobjects/Range.h"
#include "tests/support/AllocationCount.h"

namespace
{
constexpr f64 k_aRates[] = {15.0, 30.0, 60.0, 144.0};

// Outside of the level's file; its volume is in it.
class Runner : public CKClass<Runner, CKHkBase, 2, 1011>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload&) override
    {
        m_ui32Hits += a_ui16Message == k_MsgProjectileHits;
        return a_ui16Message == k_MsgCanBeTargeted && !m_bLost ? k_Handled : k_NotHandled;
    }

    u32 m_ui32Hits = 0;
    bool m_bLost = false;
};

class KindsTest : public testing::Test
{
protected:
    template <class Type>
    Type& Start(u32 a_ui32Count, Type& (*a_pAdd)(CKLevelDraft&, ProjectileNodes))
    {
        a_pAdd(m_Range.m_Draft, m_Range.MakeNodes(a_ui32Count));
        m_Range.Start();
        return Range::GetType<Type>();
    }

    Range m_Range;
};
} // namespace

TEST_F(KindsTest, HomingOnesReachWhoRuns)
{
    using Type = CKProjectileTypeBase;
    AddVolley(m_Range.m_Draft, m_Range.MakeNodes(1), nullptr);
    m_Range.AddTarget({}, VolumeKind::k_Enemy);
    m_Range.Start();
    auto& rShots = Range::GetType<CKProjectileTypeTargetLock>();
    CKBoundingSphere& rVolume = m_Range.GetTarget();
    Runner runner;
    rVolume.m_pOwner = &runner;
    CNode place;
    runner.m_pNode = &place;
    for (const f64 rate : k_aRates)
        for (const bool bLost : {false, true})
        {
            SCOPED_TRACE(rate);
            runner.m_bLost = false;
            runner.m_ui32Hits = 0;
            m_Range.m_Thrower.m_aHeard.clear();
            CKVector3 vPlace = {-8, 1, 5};
            const auto run = [&](f32 a_fSeconds)
            {
                vPlace.x += 4.0f * a_fSeconds;
                place.SetPosition(vPlace);
                place.UpdateWorldMatrix();
                rVolume.SetPosition(vPlace);
            };
            run(0.0f);
            CKProjectileLaunch launch = {.m_vStart = vPlace + k_vWorldUp * 8.0f, .m_vDirection = {}, .m_fSpeed = 14.0f};
            launch.m_pOwner = &m_Range.m_Thrower;
            launch.m_pTarget = &runner;
            ASSERT_TRUE(rShots.Launch(launch));
            f32 time = 0.0f;
            while (rShots.GetLiveCount() != 0 && time < 4.0f)
            {
                m_Range.StepFrame(1.0 / rate);
                const f32 frame = Pages().m_pClock->GetTimer().FrameTime();
                time += frame;
                run(frame);
                runner.m_bLost = bLost && time > 0.3f;
            }
            if (bLost)
            {
                EXPECT_EQ(runner.m_ui32Hits, 0u) << "it falls where he was";
                continue;
            }
            EXPECT_NEAR(time, 0.9f, 0.35f);
            EXPECT_GE(runner.m_ui32Hits, 1u);
            EXPECT_EQ(m_Range.m_Thrower.m_aHeard,
                      (std::vector<u16>{Type::k_MsgTargetReached, Type::k_MsgLockEnded, Type::k_MsgEnded}));
        }
    runner.m_pNode = nullptr;
    rVolume.m_pOwner = nullptr;
}

TEST_F(KindsTest, GuidedOnesArriveInTime)
{
    auto& rCoins = Start<CKProjectileTypeSplineLock>(3, AddCoins);
    rCoins.m_ui32Flags = 0;
    rCoins.m_fFlightTimeSpread = 0.0f;
    for (const f64 rate : k_aRates)
    {
        const CKProjectileLaunch launch = {
            .m_vStart = {0, 1, 5}, .m_vDirection = {0, 1, 0}, .m_fSpeed = 1.0f, .m_pOwner = &m_Range.m_Thrower};
        ASSERT_TRUE(rCoins.LaunchToPoint(launch, {6, 2, 9}));
        EXPECT_NEAR(m_Range.PlayOut(rCoins, rate), rCoins.m_fFlightTime, 1.1f / f32(rate));
        EXPECT_LT(DistanceVector3(m_Range.m_Thrower.m_vPlace, {6, 2, 9}), 0.01f);
    }
}

// None sinks into the ground, and all are gone when their time is over.
TEST_F(KindsTest, DebrisBouncesAtEveryFrameRate)
{
    auto& rDebris = Start<CKProjectileTypeScrap>(40, AddDebris);
    for (const f64 rate : k_aRates)
    {
        for (u32 i = 0; i < 40; ++i)
            ASSERT_TRUE(rDebris.Launch({.m_vStart = {f32(i % 8), 1.5f, f32(i / 8)},
                                        .m_vDirection = {0.6f, 0.8f, 0},
                                        .m_fSpeed = 3.0f + 0.1f * f32(i)}));
        f32 time = 0.0f, lowest = 1.0f;
        std::size_t halfway = 0;
        while (rDebris.GetLiveCount() != 0 && time < 5.0f)
        {
            m_Range.StepFrame(1.0 / rate);
            time += Pages().m_pClock->GetTimer().FrameTime();
            if (time < 0.8f)
                halfway = rDebris.GetLiveCount();
            for (const CKProjectile& rPiece : rDebris.GetProjectiles())
                if (!rPiece.m_pNode->IsHidden())
                    lowest = std::min(lowest, rPiece.m_pNode->GetPosition().y);
        }
        EXPECT_EQ(halfway, 40u) << rate;
        EXPECT_GT(lowest, -0.05f) << rate;
        EXPECT_LT(time, 1.75f) << rate;
    }
}

TEST_F(KindsTest, BombsComeToRestBurnAndCanBeKicked)
{
    AddBombs(m_Range.m_Draft, m_Range.MakeNodes(1), nullptr);
    m_Range.Start();
    auto& rBombs = Range::GetType<CKBomb>();
    rBombs.m_fFuseTime = 5.0f;
    const CNode& rNode = *rBombs.GetProjectiles().front().m_pNode;
    CKQ4GameManager::Get()->SetPlayerCount(2);
    u32 kicks = 0; // either player
    for (const f64 rate : k_aRates)
    {
        SCOPED_TRACE(rate);
        for (const u32 i : {0u, 1u})
            m_Range.GetHero(i).PlaceAt({-15.0f + f32(i), 0, -15}, {1, 0, 0});
        ASSERT_TRUE(rBombs.LaunchWith({.m_vStart = {0, 2, 5}, .m_vDirection = {}, .m_fSpeed = 4.0f}, {3, 0, 5}));
        m_Range.Play(2.5, 1.0 / rate);
        const CKVector3 vRest = rNode.GetPosition();
        EXPECT_NEAR(vRest.y, rBombs.m_fRadius, 0.02f);
        m_Range.Play(0.3, 1.0 / rate);
        EXPECT_LT(DistanceVector3(rNode.GetPosition(), vRest), 0.01f);
        m_Range.GetHero(kicks++ % 2).PlaceAt(vRest - CKVector3{0.3f, vRest.y, 0}, {1, 0, 0});
        m_Range.Play(0.4, 1.0 / rate);
        EXPECT_GT(DistanceXZ(rNode.GetPosition(), vRest), 1.0f) << "kicked";
        m_Range.PlayOut(rBombs, rate, 5.0f);
        EXPECT_EQ(rBombs.GetLiveCount(), 0u);
    }
}

TEST_F(KindsTest, StrawWhirlsRoundTheHeroAndHatsLieStill)
{
    AddStraw(m_Range.m_Draft, m_Range.MakeNodes(12));
    AddHats(m_Range.m_Draft, m_Range.MakeNodes(1));
    m_Range.Start();
    auto& rStraw = Range::GetType<CKProjectileTypeFromExplosion>(0);
    auto& rHats = Range::GetType<CKSandal>(1);
    for (const f64 rate : k_aRates)
    {
        m_Range.GetHero().PlaceAt({0, 0, 5}, {1, 0, 0});
        for (u32 i = 0; i < 12; ++i)
            ASSERT_TRUE(rStraw.Launch({.m_vStart = {-6, 1, 5}, .m_vDirection = {0, 1, 0}}));
        EXPECT_FALSE(rHats.Launch({.m_vStart = {1, 0, 5}, .m_vDirection = {1, 0, 0}})) << "nobody's";
        ASSERT_TRUE(rHats.Launch(
            {.m_vStart = {1, 0, 5}, .m_vDirection = {1, 0, 0}, .m_fSpeed = 0.0f, .m_pOwner = &m_Range.GetHero()}));
        m_Range.Play(1.4, 1.0 / rate);
        for (const CKProjectile& rPiece : rStraw.GetProjectiles())
            EXPECT_LT(DistanceVector3(rPiece.m_pNode->GetPosition(), {0, 0, 5}), 5.0f) << rate;
        EXPECT_LT(DistanceVector3(rHats.GetProjectiles().front().m_pNode->GetPosition(), {1, 0, 5}), 0.01f);
        EXPECT_LT(m_Range.PlayOut(rStraw, rate), 1.25f);
        const CKVector3 vPoint = {-9, 4, 12};
        ASSERT_TRUE(rStraw.LaunchToPoint({.m_vStart = {6, 1, 5}, .m_vDirection = {0, 1, 0}}, vPoint));
        f32 nearest = 100.0f;
        for (f32 time = 0.0f; time < 2.4f; time += f32(1.0 / rate))
        {
            m_Range.StepFrame(1.0 / rate);
            for (const CKProjectile& rPiece : rStraw.GetProjectiles())
                if (!rPiece.m_pNode->IsHidden())
                    nearest = std::min(nearest, DistanceVector3(rPiece.m_pNode->GetPosition(), vPoint));
        }
        EXPECT_LT(nearest, rStraw.m_fFarRadius + 0.1f) << rate;
        m_Range.PlayOut(rStraw, rate);
        m_Range.PlayOut(rHats, rate);
    }
    rHats.m_fLifetime = 50.0f;
    ASSERT_TRUE(rHats.Launch({.m_vStart = {1, 0, 5}, .m_vDirection = {1, 0, 0}, .m_pOwner = &m_Range.GetHero()}));
    for (u32 second = 0; second < 49; ++second)
        rHats.Update(1.0f);
    EXPECT_EQ(rHats.GetLiveCount(), 1u);
}

TEST_F(KindsTest, NothingIsAllocatedInFlight)
{
    auto& rDebris = Start<CKProjectileTypeScrap>(200, AddDebris);
    const auto throwAll = [&]
    {
        for (u32 i = 0; i < 200; ++i)
            rDebris.Launch({.m_vStart = {0, 3, 5}, .m_vDirection = {0, 1, 0}, .m_fSpeed = 4.0f});
        for (u32 i = 0; i < 120; ++i)
            rDebris.Update(1.0f / 60.0f);
    };
    throwAll();
    const AllocationCount count;
    throwAll();
    EXPECT_EQ(count.Get(), 0u);
    EXPECT_EQ(rDebris.GetLiveCount(), 0u);
}
