#include "enemies/CKGrpQ4Enemy.h"
#include "engine/CKGrpStorage.h"
#include "engine/CKLevel.h"
#include "levelobjects/projectiles/CKSrvProjectiles.h"
#include "render/CSGMovable.h"
#include "tests/levelobjects/Range.h"
#include "world/CDynamicGround.h"
#include "world/CKMeshKluster.h"

namespace
{
using Ballistic = CKProjectileTypeBallisticPFX;

constexpr f64 k_aRates[] = {15.0, 30.0, 60.0, 144.0};

struct Throw
{
    const char* m_szWhat;
    std::function<void(Ballistic&)> m_SetUp;
    CKProjectileLaunch m_Launch;
    f32 m_fTime;
    CKVector3 m_vEnd;
    std::vector<u16> m_aHeard;
};
} // namespace

// All end where they should, and when, at every frame rate.
TEST(ProjectileTest, FliesTheSameWayAtEveryFrameRate)
{
    using Type = CKProjectileTypeBase;
    const CKProjectileLaunch ahead = {.m_vStart = {-10, 1.2f, 5}, .m_vDirection = {1, 0, 0}, .m_fSpeed = 14.0f};
    const CKProjectileLaunch down = {.m_vStart = {0, 9, 5}, .m_vDirection = {0, -1, 0}, .m_fSpeed = 10.0f};
    const CKProjectileLaunch outwards = {.m_vStart = {15, 1.5f, 5}, .m_vDirection = {1, 0, 0}, .m_fSpeed = 14.0f};
    const Throw k_aThrows[] = {
        {"lands", [](Ballistic& r) { r.m_fGravity = 6.0f; }, ahead, 0.6f, {-1.6f, 0.1f, 5}, {Type::k_MsgEnded}},
        {"falls", [](Ballistic& r) { r.m_fGravity = 0.0f; }, down, 0.89f, {0, 0.1f, 5}, {Type::k_MsgEnded}},
        {"grows old",
         [](Ballistic& r)
         {
             r.m_fGravity = 0.0f;
             r.m_fLifetime = 0.5f;
             r.m_ui32Flags = Ballistic::k_EndsWithAge;
         },
         ahead,
         0.5f,
         {-3, 1.2f, 5},
         {Type::k_MsgEnded}},
        {"sticks for a while",
         [](Ballistic& r)
         {
             r.m_fGravity = 6.0f;
             r.m_fLifetime = 2.0f;
             r.m_ui32Flags = Ballistic::k_Sticks | Ballistic::k_EndsWithAge;
         },
         ahead,
         2.0f,
         {-1.6f, 0.1f, 5},
         {Type::k_MsgStuck, Type::k_MsgEnded}},
        {"meets the wall at the border",
         [](Ballistic& r) { r.m_fGravity = 1.0f; },
         outwards,
         0.36f,
         {19.9f, 1.4f, 5},
         {Type::k_MsgEnded}},
    };
    for (const Throw& rThrow : k_aThrows)
    {
        Range range;
        rThrow.m_SetUp(AddProjectiles<Ballistic>(range.m_Draft, range.MakeNodes(2)));
        range.Start();
        auto& rType = range.GetType<Ballistic>();
        for (const f64 rate : k_aRates)
        {
            SCOPED_TRACE(std::string(rThrow.m_szWhat) + " at " + std::to_string(rate));
            range.m_Thrower.m_aHeard.clear();
            CKProjectileLaunch launch = rThrow.m_Launch;
            launch.m_pOwner = &range.m_Thrower;
            ASSERT_TRUE(rType.Launch(launch));
            const f32 frame = 1.0f / f32(rate);
            EXPECT_NEAR(range.PlayOut(rType, rate), rThrow.m_fTime, 1.1f * frame + 0.02f);
            EXPECT_EQ(range.m_Thrower.m_aHeard, rThrow.m_aHeard);
            // What ends in the ground goes back by a frame.
            EXPECT_LT(DistanceVector3(range.m_Thrower.m_vPlace, rThrow.m_vEnd), 14.5f * frame + 0.1f);
        }
    }
}

TEST(ProjectileTest, AimedOnesFallOnTheirTarget)
{
    struct Aim
    {
        CKVector3 m_vStart;
        CKVector3 m_vTarget;
        f32 m_fSpeed;
    };
    Range range;
    Ballistic& rDraft = AddProjectiles<Ballistic>(range.m_Draft, range.MakeNodes(1));
    rDraft.m_ui32Flags = Ballistic::k_Sticks | Ballistic::k_EndsWithAge;
    rDraft.m_fGroundOffset = 0.0f;
    range.Start();
    auto& rType = range.GetType<Ballistic>();
    for (const f64 rate : k_aRates)
        for (const Aim& rAim : {Aim{{-8, 2, 0}, {6, 0, 5}, 9.0f}, {{3, 9, 3}, {3, 0, 3}, 4.0f}})
        {
            ASSERT_TRUE(rType.LaunchWith({.m_vStart = rAim.m_vStart,
                                          .m_vDirection = {},
                                          .m_fSpeed = rAim.m_fSpeed,
                                          .m_pOwner = &range.m_Thrower},
                                         rAim.m_vTarget));
            range.PlayOut(rType, rate);
            EXPECT_LT(DistanceXZ(range.m_Thrower.m_vPlace, rAim.m_vTarget), 0.1f + rAim.m_fSpeed / f32(rate));
        }
}

TEST(ProjectileTest, BouncesOffGroundAndWalls)
{
    Range range;
    Ballistic& rDraft = AddProjectiles<Ballistic>(range.m_Draft, range.MakeNodes(1));
    rDraft.m_ui32Flags = Ballistic::k_Bounces | Ballistic::k_EndsWithAge;
    rDraft.m_fLifetime = 3.0f;
    range.Start();
    auto& rType = range.GetType<Ballistic>();
    for (const f64 rate : k_aRates)
    {
        range.m_Thrower.m_aHeard.clear();
        ASSERT_TRUE(rType.Launch(
            {.m_vStart = {17, 2, 0}, .m_vDirection = {1, 0, 0}, .m_fSpeed = 14.0f, .m_pOwner = &range.m_Thrower}));
        EXPECT_NEAR(range.PlayOut(rType, rate), 3.0f, 0.1f);
        EXPECT_GE(range.m_Thrower.m_aHeard.size(), 3u);
        EXPECT_LT(range.m_Thrower.m_vPlace.x, 19.5f) << "it has come back from the wall";
        EXPECT_NEAR(range.m_Thrower.m_vPlace.y, 0.1f, 0.15f);
    }
}

// He loses what the attack says, once, though the shot ends before he looks, and also when its thrower has gone.
TEST(ProjectileTest, HitsWhoStandsInItsWayOnce)
{
    Range range;
    AddTurnips(range.m_Draft, range.MakeNodes(2));
    auto& rEnemies = *range.m_Draft.NewGroup<CKGrpQ4Enemy>();
    rEnemies.m_aHitDefinitions = {{3.0f, 4.0f, 1.0f, 2}};
    range.m_rManager.m_pEnemyGroup = &rEnemies;
    range.Start();
    auto& rTurnips = range.GetType<Ballistic>();
    CKGrpStorage thrower;
    thrower.m_ui32Sector = 1;
    for (const f64 rate : k_aRates)
    {
        SCOPED_TRACE(rate);
        range.GetHero().PlaceAt({5, 0, 5}, {-1, 0, 0});
        range.Play(2.0);
        const u8 ui8Before = CKQ4GameManager::Get()->GetHealth(0);
        ASSERT_TRUE(rTurnips.Launch(
            {.m_vStart = {0, 1.3f, 5}, .m_vDirection = {1, 0, 0}, .m_fSpeed = 14.0f, .m_pOwner = &thrower}));
        range.StepFrame(1.0 / rate);
        Pages().m_pSrvProjectiles->OnSectorUnloaded(1);
        EXPECT_LT(range.PlayOut(rTurnips, rate), 0.55f) << "it ends at him";
        range.Play(0.5, 1.0 / rate);
        EXPECT_EQ(CKQ4GameManager::Get()->GetHealth(0), ui8Before - 2);
    }
}

TEST(ProjectileTest, EndsAtTheTargetsThatItsFlagsName)
{
    struct Case
    {
        u8 m_ui8Kind;
        u32 m_ui32Flag;
        bool m_bEnds;
    };
    for (const Case& c : {Case{VolumeKind::k_Thing, Ballistic::k_EndsAtThing, true},
                          {VolumeKind::k_Enemy, Ballistic::k_EndsAtEnemy, true},
                          {VolumeKind::k_Hero, Ballistic::k_EndsAtHero, true},
                          {VolumeKind::k_Enemy, Ballistic::k_EndsAtHero, false},
                          {VolumeKind::k_Thing, Ballistic::k_EndsAtThing | Ballistic::k_IgnoresTargets, false}})
    {
        Range range;
        Ballistic& rDraft = AddProjectiles<Ballistic>(range.m_Draft, range.MakeNodes(1));
        rDraft.m_fGravity = 0.0f;
        rDraft.m_ui32Flags = c.m_ui32Flag;
        range.AddTarget({0, 1.3f, 5}, c.m_ui8Kind);
        range.Start();
        range.GetType<Ballistic>().Launch(
            {.m_vStart = {-5, 1.3f, 5}, .m_vDirection = {1, 0, 0}, .m_fSpeed = 14.0f, .m_pOwner = &range.m_Thrower});
        range.PlayOut(range.GetType<Ballistic>(), 30.0);
        EXPECT_EQ(range.m_Thrower.m_vPlace.x < 5.0f, c.m_bEnds) << int(c.m_ui8Kind);
    }
}

// All fly until they end, the next one waits, and a restart calls them back. An owner who throws again when one has
// ended doesn't keep the level from stopping.
TEST(ProjectileTest, TheRoomIsLimitedAndComesBack)
{
    Range range;
    AddTurnips(range.m_Draft, range.MakeNodes(3));
    range.Start();
    auto& rTurnips = range.GetType<Ballistic>();
    const CKProjectileLaunch up = {
        .m_vStart = {0, 1, 5}, .m_vDirection = {0, 1, 0}, .m_fSpeed = 9.0f, .m_pOwner = &range.m_Thrower};
    for (u32 i = 0; i < 4; ++i)
        EXPECT_EQ(rTurnips.Launch(up), i < 3);
    u32 throws = 0;
    range.m_Thrower.m_OnMessage = [&](u16) { throws += rTurnips.Launch(up); };
    range.Play(4.1);
    EXPECT_EQ(throws, 3u);
    EXPECT_EQ(rTurnips.GetLiveCount(), 3u);
    range.Loop().OnLevelRestart();
    EXPECT_EQ(rTurnips.GetLiveCount(), 0u);
    EXPECT_EQ(throws, 3u);
    range.m_Thrower.m_OnMessage = nullptr;

    // Off the land: nothing falls for ever.
    ASSERT_TRUE(rTurnips.Launch({.m_vStart = {500, 1, 5}, .m_vDirection = {1, 0, 0}, .m_fSpeed = 9.0f}));
    range.PlayOut(rTurnips, 30.0);
    EXPECT_EQ(rTurnips.GetLiveCount(), 0u);
}

TEST(ProjectileTest, ThinWallsAndMovingGroundAreMet)
{
    constexpr f32 k_fDeck = 2.0f, k_fDecksSpeed = 5.0f;
    Range range;
    Ballistic& rDraft = AddProjectiles<Ballistic>(range.m_Draft, range.MakeNodes(1));
    rDraft.m_fGravity = 0.0f;
    auto& rapMeshes = range.m_Draft.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes;
    auto& rWall = *range.m_Draft.New<CCollisionMeshBase>();
    rWall.m_aVertices = {{4, -1, 0}, {4, -1, 10}};
    rWall.m_aEdges = {{0, 1, 5, 5}, {1, 0, 5, 5}};
    rWall.BuildIndex();
    auto& rDeck = *range.m_Draft.New<CDynamicGround>();
    GroundMap(4, 4, 1.0f, {-2, 0, -2}, GroundMap::Cell::Open).Build(rDeck);
    rDeck.m_pReferenceNode = range.MakeNodes(1).front();
    rapMeshes.insert(rapMeshes.end(), {&rWall, &rDeck});
    range.Start();
    auto& rType = range.GetType<Ballistic>();
    CSGMovable& rNode = *static_cast<CDynamicGround&>(*Pages().m_pLoadingManager->GetObjectsOfFile(
                                                          CDynamicGround::k_FullClassId, CKLevelFile::Level)[0])
                             .m_pReferenceNode;
    rNode.SetPosition({0, -50, 0});
    for (const f64 rate : k_aRates)
    {
        SCOPED_TRACE(rate);
        CKProjectileLaunch launch = {.m_vStart = {-6, 1.2f, 5}, .m_vDirection = {1, 0, 0}, .m_fSpeed = 14.0f};
        launch.m_pOwner = &range.m_Thrower;
        ASSERT_TRUE(rType.Launch(launch));
        range.PlayOut(rType, rate);
        EXPECT_LT(range.m_Thrower.m_vPlace.x, 4.0f);
        EXPECT_GT(range.m_Thrower.m_vPlace.x, 3.8f - 14.0f / f32(rate));

        launch.m_vStart = {-6, 9, -8};
        launch.m_vDirection = {0, -1, 0};
        ASSERT_TRUE(rType.Launch(launch));
        for (f32 x = -8.0f; rType.GetLiveCount() != 0 && x < 5.0f;)
        {
            rNode.SetPosition({x, k_fDeck, -8});
            range.StepFrame(1.0 / rate);
            x += k_fDecksSpeed * Pages().m_pClock->GetTimer().FrameTime();
        }
        EXPECT_GT(range.m_Thrower.m_vPlace.y, k_fDeck);
        EXPECT_LT(range.m_Thrower.m_vPlace.y, k_fDeck + 0.2f + 14.0f / f32(rate));
        rNode.SetPosition({0, -50, 0});
    }
}
