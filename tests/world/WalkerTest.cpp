#include "tests/world/GroundWalker.h"

#include "authoring/GroundMap.h"
#include "core/CKUtils.h"
#include "render/CSGMovable.h"
#include "world/CDynamicGround.h"

#include <gtest/gtest.h>

#include <cmath>

namespace
{
using Cell = GroundMap::Cell;

// Everything is shown at a slow, a common and a fast frame rate.
class WalkerTest : public testing::TestWithParam<u32>
{
protected:
    void Show(const GroundMap& a_rMap)
    {
        a_rMap.Build(m_Mesh);
        CCollisionMeshBase* pMesh = &m_Mesh;
        m_Service.SetMeshes(m_Mesh, {&pMesh, 1});
    }

    void Walk(GroundWalker& a_rWalker, const CKVector3& a_vVelocity, f32 a_fSeconds) const
    {
        for (f32 left = a_fSeconds; left > m_fFrame * 0.5f; left -= m_fFrame)
            a_rWalker.Step(a_vVelocity, m_fFrame);
    }

    const f32 m_fFrame = 1.0f / f32(GetParam());
    CKSrvCollision m_Service;
    CCollisionMeshBase m_Mesh;
};
INSTANTIATE_TEST_SUITE_P(FrameRates, WalkerTest, testing::Values(15, 30, 60));

constexpr f32 k_fSpeed = 5.0f;
constexpr f32 k_fNear = 0.02f;

TEST_P(WalkerTest, GoesOverStepsAndRampsAndStopsAtWalls)
{
    // Up a kerb and a ramp to 2.25, down another one, and against a block of 1.
    GroundMap map(24, 4);
    map.SetBlock({3, 0, 3, 4}, 0.25f);
    map.SetRamp({6, 0, 4, 4}, 0.25f, 2.25f);
    map.SetBlock({10, 0, 2, 4}, 2.25f);
    map.SetRamp({12, 0, 4, 4}, 2.25f, 0.0f);
    map.SetBlock({20, 0, 2, 4}, 1.0f);
    Show(map);
    GroundWalker walker(m_Service, {1.0f, 0.0f, 2.1f});
    Walk(walker, {}, 1.0f);
    EXPECT_EQ(walker.m_vPosition, (CKVector3{1.0f, 0.0f, 2.1f}));

    f32 highest = 0.0f;
    for (f32 time = 0.0f; time < 6.0f; time += m_fFrame)
    {
        walker.Step({k_fSpeed, 0.0f, 0.0f}, m_fFrame);
        EXPECT_FALSE(walker.m_bInAir) << "at " << walker.m_vPosition.x;
        highest = std::max(highest, walker.m_vPosition.y);
    }
    EXPECT_NEAR(highest, 2.25f, k_fNear);
    EXPECT_NEAR(walker.m_vPosition.x, 20.0f - GroundWalker::k_fRadius, k_fNear);
    EXPECT_NEAR(walker.m_vPosition.y, 0.0f, k_fNear);
    EXPECT_EQ(walker.m_eWalls, MoveStepResult::k_OneWall);
    EXPECT_FLOAT_EQ(walker.m_Walls.m_vNormal.x, -1.0f);
}

TEST_P(WalkerTest, SlidesAlongWallsIntoTheCorner)
{
    Show(GroundMap(10, 10));
    GroundWalker walker(m_Service, {5.0f, 0.0f, 5.0f});
    Walk(walker, {-k_fSpeed, 0.0f, k_fSpeed * 0.5f}, 1.5f);
    EXPECT_NEAR(walker.m_vPosition.x, GroundWalker::k_fRadius, k_fNear);
    EXPECT_NEAR(walker.m_vPosition.z, 5.0f + 1.5f * k_fSpeed * 0.5f, 0.1f);
    EXPECT_EQ(walker.m_eWalls, MoveStepResult::k_OneWall);
    Walk(walker, {-k_fSpeed, 0.0f, k_fSpeed * 0.5f}, 2.0f);
    EXPECT_NEAR(walker.m_vPosition.x, GroundWalker::k_fRadius, k_fNear);
    EXPECT_NEAR(walker.m_vPosition.z, 10.0f - GroundWalker::k_fRadius, k_fNear);
    EXPECT_TRUE(walker.m_Walls.m_ui32Flags & MoveStepResult::k_Cornered);
}

TEST_P(WalkerTest, FallsOffEdgesOntoBlocks)
{
    GroundMap map(12, 4);
    map.SetBlock({0, 0, 4, 4}, 3.0f);
    map.SetBlock({4, 0, 3, 4}, 1.0f);
    Show(map);
    GroundWalker walker(m_Service, {1.0f, 3.0f, 2.0f});
    Walk(walker, {k_fSpeed, 0.0f, 0.0f}, 0.8f);
    EXPECT_TRUE(walker.m_bInAir);
    Walk(walker, {k_fSpeed * 0.2f, 0.0f, 0.0f}, 1.0f);
    EXPECT_FALSE(walker.m_bInAir);
    EXPECT_FLOAT_EQ(walker.m_vPosition.y, 1.0f);
    EXPECT_EQ(walker.m_Hit.m_pMesh, &m_Mesh);
}

// A block of 3 x 1 x 3 that follows a node.
class MovingBlock
{
public:
    explicit MovingBlock(const CKVector3& a_vPosition) : m_vPosition(a_vPosition)
    {
        GroundMap(3, 3, 1.0f, {-1.5f, 1.0f, -1.5f}, Cell::Open).Build(m_Mesh);
        for (CCollisionMeshBase::Edge& edge : m_Mesh.m_aEdges)
            edge.m_fExtentA = edge.m_fExtentB = -1.0f;
        m_Mesh.m_pReferenceNode = &m_Node;
        Move({}, 0.0f);
    }
    void Move(const CKVector3& a_vBy, f32 a_fDegrees)
    {
        m_vPosition += a_vBy;
        m_fDegrees += a_fDegrees;
        CKMatrix place;
        SetMatrixRotation(place, {0.0f, 1.0f, 0.0f}, m_fDegrees);
        SetMatrixPosition(place, m_vPosition);
        m_Node.SetModellingMatrix(place);
        m_Mesh.UpdateFromNode();
    }

    CDynamicGround m_Mesh;
    CSGMovable m_Node;
    CKVector3 m_vPosition;
    f32 m_fDegrees = 0.0f;
};

TEST_P(WalkerTest, RidesPlatforms)
{
    Show(GroundMap(20, 20));
    MovingBlock block({5.0f, 0.0f, 5.0f});
    CCollisionMeshBase* pMesh = &block.m_Mesh;
    m_Service.SetMeshes(block.m_Mesh, {&pMesh, 1});
    const CKVector3 vPlace = {0.8f, 1.0f, -0.3f};
    GroundWalker walker(m_Service, block.m_vPosition + vPlace);
    for (f32 time = 0.0f; time < 4.0f; time += m_fFrame)
    {
        block.Move({2.0f * m_fFrame, std::sin(time) * m_fFrame, 1.0f * m_fFrame}, 30.0f * m_fFrame);
        walker.Step({}, m_fFrame);
        ASSERT_LT(DistanceVector3(walker.m_vPosition, TransformPoint(block.m_Mesh.m_CurrentMatrix, vPlace)), k_fNear)
            << "after " << time;
    }
}

TEST_P(WalkerTest, IsPushedByMovingWalls)
{
    Show(GroundMap(20, 20));
    MovingBlock block({5.0f, 0.0f, 5.0f});
    CCollisionMeshBase* pMesh = &block.m_Mesh;
    m_Service.SetMeshes(block.m_Mesh, {&pMesh, 1});
    GroundWalker walker(m_Service, {8.0f, 0.0f, 5.2f});
    for (f32 time = 0.0f; time < 5.0f; time += m_fFrame)
    {
        block.Move({1.4f * m_fFrame, 0.0f, 0.0f}, 0.0f);
        walker.Step({}, m_fFrame);
    }
    EXPECT_NEAR(walker.m_vPosition.x, block.m_vPosition.x + 1.5f + GroundWalker::k_fRadius, k_fNear);
    EXPECT_FLOAT_EQ(walker.m_vPosition.y, 0.0f);
    for (f32 time = 0.0f; time < 6.0f; time += m_fFrame)
    {
        block.Move({1.4f * m_fFrame, 0.0f, 0.0f}, 0.0f);
        walker.Step({}, m_fFrame);
        ASSERT_LT(walker.m_vPosition.x, 20.0f) << "pressed through the wall behind him";
    }
    EXPECT_FLOAT_EQ(walker.m_vPosition.y, 1.0f) << "the block has run under him";
}

TEST_P(WalkerTest, NeverPassesAWall)
{
    // Pillars, kerbs, blocks and ramps at random. Whoever got through a wall would stand where no ground is, or would
    // have risen by more than a step.
    SeedRand(GetParam());
    const auto random = [](u32 a_ui32Below) { return u32(RandInt()) * a_ui32Below / (k_i32RandMax + 1); };
    constexpr u32 k_ui32Size = 40;
    GroundMap map(k_ui32Size, k_ui32Size);
    std::vector<GroundMap::Area> solids;
    for (u32 i = 0; i < 130; ++i)
    {
        const GroundMap::Area area = {random(k_ui32Size - 5), random(k_ui32Size - 5), 1 + random(4), 1 + random(4)};
        switch (i % 5)
        {
        case 0:
        case 1:
            map.SetKind(area, Cell::Solid);
            break;
        case 2:
            map.SetBlock(area, 0.2f);
            break;
        case 3:
            map.SetBlock(area, 1.0f + f32(random(3)));
            break;
        case 4:
            map.SetRamp(area, 0.0f, 1.0f);
            break;
        }
    }
    map.SetBlock({0, 0, 3, 3}, 0.0f);
    Show(map);

    GroundWalker walker(m_Service, {1.5f, 0.0f, 1.5f});
    f32 heading = 0.0f;
    u32 walls = 0;
    for (u32 i = 0; i < 60000; ++i)
    {
        if (random(20) == 0)
            heading = f32(random(1000)) * k_fTwoPi / 1000.0f;
        const CKVector3 vBefore = walker.m_vPosition;
        walker.Step({k_fSpeed * std::cos(heading), 0.0f, k_fSpeed * std::sin(heading)}, m_fFrame);
        walls += walker.m_eWalls != MoveStepResult::k_Free;

        CKGroundHit under;
        m_Service.FindGroundBelowPoints({0.001f, 0.001f, 1, 0}, &under, &walker.m_vPosition, 1);
        ASSERT_EQ(under.m_ui32Status <= CKGroundHit::k_AboveWithin1, true)
            << "step " << i << " from " << vBefore.x << ' ' << vBefore.y << ' ' << vBefore.z << " to "
            << walker.m_vPosition.x << ' ' << walker.m_vPosition.y << ' ' << walker.m_vPosition.z;
        const f32 highest = GroundWalker::k_fWallProbeBase + 0.01f + k_fSpeed * m_fFrame;
        ASSERT_LE(walker.m_vPosition.y, vBefore.y + highest)
            << "step " << i << " from " << vBefore.x << ' ' << vBefore.y << ' ' << vBefore.z;
    }
    EXPECT_GT(walls, 5000u);
}
} // namespace
