#include "authoring/GroundMap.h"
#include "camera/CKCameraPose.h"
#include "render/CSGMovable.h"
#include "world/CKSrvCollision.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace
{
using Code = MoveStepResult::Code;

// A room of 10 x 10. A block of 1 stands free at 4 to 6, a kerb of 0.2 along x from 8 on.
class WallTest : public testing::Test
{
protected:
    WallTest()
    {
        GroundMap map(10, 10);
        map.SetBlock({4, 4, 2, 2}, 1.0f);
        map.SetBlock({8, 0, 2, 10}, 0.2f);
        map.Build(m_Room);
        CCollisionMeshBase* pMesh = &m_Room;
        m_Service.SetMeshes(m_Room, {&pMesh, 1});
    }

    void AddPost(const CKVector3& a_vPoint)
    {
        constexpr u16 k_ui16Corners = 5;
        const auto first = u16(m_Room.m_aVertices.size());
        for (u16 i = 0; i < k_ui16Corners; ++i)
        {
            m_Room.m_aVertices.push_back(a_vPoint + GetHeadingVector(k_fTwoPi * f32(i) / k_ui16Corners) * 0.15f);
            m_Room.m_aEdges.push_back({u16(first + (i + 1) % k_ui16Corners), u16(first + i), 2.0f, 2.0f});
        }
        m_Room.BuildIndex();
    }

    CKSrvCollision m_Service;
    CCollisionMeshBase m_Room;
};

TEST_F(WallTest, MovesEndAtWallsOrSlideAlongThem)
{
    struct Case
    {
        const char* m_szWhat;
        CKVector3 m_vFrom;
        CKVector3 m_vTo;
        Code m_eCode;
        CKVector3 m_vEnd;
        CKVector3 m_vNormal = {};
        u32 m_ui32Flags = 0;
        f32 m_fStepHeight = 0.0f;
    };
    constexpr f32 k_fRadius = 0.5f;
    constexpr u32 k_ui32Step = MoveStepResult::k_Step;
    constexpr u32 k_ui32Cornered = MoveStepResult::k_Cornered;
    const Case cases[] = {
        {"free", {2, 0, 2}, {3, 0, 2.5f}, Code::k_Free, {3, 0, 2.5f}},
        {"standing still", {2, 0, 2}, {2, 0, 2}, Code::k_Free, {2, 0, 2}},
        {"head-on", {2, 0, 5}, {4, 0, 5}, Code::k_OneWall, {3.5f, 0, 5}, {-1, 0, 0}, k_ui32Step, 1.0f},
        {"away from a wall it touches", {3.5f, 0, 5}, {3, 0, 5}, Code::k_Free, {3, 0, 5}},
        {"along a wall it touches", {3.499f, 0, 4.6f}, {3.499f, 0, 5.4f}, Code::k_Free, {3.499f, 0, 5.4f}},
        {"oblique", {2, 0, 4.2f}, {4, 0, 5.2f}, Code::k_OneWall, {3.5f, 0, 5.2f}, {-1, 0, 0}, k_ui32Step, 1.0f},
        {"into the room's corner",
         {1, 0, 1},
         {-1, 0, 0},
         Code::k_Corner,
         {0.5f, 0, 0.5f},
         {1, 0, 0},
         k_ui32Cornered,
         4.0f},
        {"round the block's corner",
         {3.2f, 0, 3.8f},
         {4.0f, 0, 3.8f},
         Code::k_Corner,
         {3.614f, 0, 3.632f},
         {-0.92f, 0, -0.4f},
         k_ui32Step,
         1.0f},
        {"in a wall from the start",
         {3.55f, 0, 5},
         {3.55f, 0, 5},
         Code::k_Corner,
         {3.5f, 0, 5},
         {-1, 0, 0},
         k_ui32Step,
         1.0f},
        {"deep in a wall", {3.7f, 0, 5}, {3.7f, 0, 5}, Code::k_Corner, {3.6f, 0, 5}, {-1, 0, 0}, k_ui32Step, 1.0f},
        {"on the block", {5, 1, 5}, {7, 1, 5}, Code::k_Free, {7, 1, 5}},
        {"feet on the floor at a kerb",
         {7, 0, 5},
         {9, 0, 5},
         Code::k_OneWall,
         {7.5f, 0, 5},
         {-1, 0, 0},
         k_ui32Step,
         0.2f},
        {"feet lifted over the kerb", {7, 0.3f, 5}, {9, 0.3f, 5}, Code::k_Free, {9, 0.3f, 5}},
        {"out of a wall that it has passed", {4.5f, 0, 5}, {3, 0, 5}, Code::k_Free, {3, 0, 5}},
    };
    for (const Case& c : cases)
    {
        SCOPED_TRACE(c.m_szWhat);
        MoveStepResult result;
        EXPECT_EQ(m_Service.MoveCircleWithSlide(result, k_fRadius, 1.5f, c.m_vFrom, c.m_vTo), c.m_eCode);
        EXPECT_LT(DistanceVector3(result.m_vPosition, c.m_vEnd), 0.01f)
            << result.m_vPosition.x << ' ' << result.m_vPosition.z;
        EXPECT_LT(DistanceVector3(c.m_vTo + result.m_vPush, result.m_vPosition), 1e-5f);
        if (c.m_eCode == Code::k_Free)
            continue;
        EXPECT_LT(DistanceVector3(result.m_vNormal, c.m_vNormal), 0.02f)
            << result.m_vNormal.x << ' ' << result.m_vNormal.z;
        EXPECT_EQ(result.m_ui32Flags, c.m_ui32Flags);
        EXPECT_NEAR(result.m_fStepHeight, c.m_fStepHeight, 1e-4f);
    }

    MoveStepResult result;
    EXPECT_EQ(m_Service.MoveSegmentWithSlide(result, 0.1f, {7, 0, 5}, {9, 0, 5}), Code::k_OneWall);
    EXPECT_EQ(m_Service.MoveSegmentWithSlide(result, 0.1f, {7, 0, 5}, {9, 0, 5}, 0.3f), Code::k_Free);
    EXPECT_NEAR(m_Service.SweepCircleAgainstEdges(k_fRadius, 1.5f, {2, 0, 5}, {6, 0, 5}), 0.375f, 0.001f);
    EXPECT_EQ(m_Service.SweepCircleAgainstEdges(k_fRadius, 1.5f, {2, 0, 5}, {3, 0, 5}), 1.0f);
}

TEST_F(WallTest, AWallIsOneWallHoweverItIsTurned)
{
    CSGMovable node;
    node.SetPosition({100, 0, 100});
    for (f32 degrees = 0.0f; degrees < 360.0f; degrees += 7.0f)
    {
        node.SetRotation({0, 1, 0}, degrees);
        m_Room.Follow(&node);
        const auto place = [&](const CKVector3& a_v) { return TransformPoint(m_Room.m_CurrentMatrix, a_v); };
        for (f32 aside : {0.0f, 0.0005f, 3.0f})
        {
            MoveStepResult result;
            EXPECT_EQ(
                m_Service.MoveCircleWithSlide(result, 0.5f, 1.5f, place({1, 0, 2.3f}), place({0, 0, 2.3f + aside})),
                Code::k_OneWall)
                << degrees << ' ' << aside;
        }
    }
}

TEST_F(WallTest, WhoeverRunsIntoAPostGoesRoundIt)
{
    constexpr CKVector3 k_vPost = {2, 0, 7.5f};
    AddPost(k_vPost);
    constexpr f32 k_fRun = 3.0f;
    for (const f32 step : {0.04f, 0.37f}) // at 144 frames a second, and at 15
        for (f32 degrees = 0.0f; degrees < 360.0f; degrees += 9.0f)
            for (const f32 aside : {-0.05f, 0.0f, 0.05f})
            {
                const CKVector3 vWay = GetHeadingVector(degrees * k_fDegreesToRadians);
                CKVector3 vPosition = k_vPost - vWay + CrossVector3(k_vWorldUp, vWay) * aside;
                for (f32 run = 0.0f; run < k_fRun; run += step)
                {
                    MoveStepResult result;
                    m_Service.MoveCircleWithSlide(result, 0.4f, 1.5f, vPosition, vPosition + vWay * step);
                    vPosition = result.m_vPosition;
                }
                EXPECT_GT(DotVector3(vPosition - k_vPost, vWay), 0.5f) << step << ' ' << degrees << ' ' << aside;
            }
}

TEST_F(WallTest, WhoeverPushesIntoACornerDoesNotTremble)
{
    AddPost({0.25f, 0, 5});
    AddPost({5, 0, 9.75f});
    for (const f32 step : {0.04f, 0.37f})
        for (f32 degrees = 0.0f; degrees < 360.0f; degrees += 10.0f)
            for (CKVector3 vPosition : {CKVector3{1, 0, 5.8f}, {1, 0, 4.2f}, {4.2f, 0, 9}, {5.8f, 0, 9}})
            {
                const CKVector3 vWay = GetHeadingVector(degrees * k_fDegreesToRadians) * step;
                for (u32 i = 0; i < 60; ++i)
                {
                    MoveStepResult result;
                    m_Service.MoveCircleWithSlide(result, 0.4f, 1.5f, vPosition, vPosition + vWay);
                    EXPECT_GT(DotVector3(result.m_vPosition - vPosition, vWay), -0.02f * step * step) << degrees;
                    vPosition = result.m_vPosition;
                }
            }
}

TEST_F(WallTest, SegmentsCrossEdgesAtTheirHeight)
{
    struct Case
    {
        const char* m_szWhat;
        CKVector3 m_vStart;
        CKVector3 m_vMotion;
        f32 m_fRadius;
        f32 m_fTolerance;
        f32 m_fFraction; // 2: none
    };
    const Case cases[] = {
        {"against the block's side", {2, 0.5f, 5}, {4, 0, 0}, 0.0f, 0.0f, 0.5f},
        {"earlier with a radius", {2, 0.5f, 5}, {4, 0, 0}, 0.4f, 0.0f, 0.4f},
        {"over the block", {2, 1.1f, 5}, {4, 0, 0}, 0.0f, 0.0f, 2.0f},
        {"hardly over the block", {2, 1.1f, 5}, {4, 0, 0}, 0.0f, 0.2f, 0.5f},
        {"off the block's top", {5, 0.8f, 5}, {0, 0, 2}, 0.0f, 0.0f, 0.5f},
        {"away from a wall within the radius", {3.8f, 0.5f, 5}, {-2, 0, 0}, 0.4f, 0.0f, 2.0f},
        {"too short", {2, 0.5f, 5}, {1.9f, 0, 0}, 0.0f, 0.0f, 2.0f},
        {"out of the room, past a joint", {1, 2, 1}, {-2, 0, 0}, 0.0f, 0.0f, 0.5f},
    };
    for (const Case& c : cases)
    {
        SCOPED_TRACE(c.m_szWhat);
        CKEdgeHit hit;
        EXPECT_EQ(m_Service.CastSegmentAgainstEdges(c.m_vStart, c.m_vMotion, c.m_fRadius, c.m_fTolerance, hit),
                  c.m_fFraction <= 1.0f);
        EXPECT_FLOAT_EQ(hit.m_fFraction, c.m_fFraction);
        EXPECT_EQ(hit.m_pMesh, c.m_fFraction <= 1.0f ? &m_Room : nullptr);
    }
}

TEST_F(WallTest, AFenceStopsBodiesAndNobodysView)
{
    m_Room.m_ui16Flags = CCollisionMeshBase::k_Fence;
    constexpr CKVector3 k_vFrom = {2, 0.5f, 5}, k_vTo = {5, 0.5f, 5};
    MoveStepResult result;
    CKEdgeHit hit;
    EXPECT_EQ(m_Service.MoveCircleWithSlide(result, 0.5f, 2.0f, k_vFrom, k_vTo), Code::k_OneWall);
    EXPECT_FALSE(m_Service.CastSegmentAgainstEdges(k_vFrom, k_vTo - k_vFrom, 0.0f, 1.0f, hit));
}

TEST_F(WallTest, RaysHitTheNearestGround)
{
    CKRayHit hit;
    EXPECT_TRUE(m_Service.RayCast({5, 3, 5}, {0, -4, 0}, hit));
    EXPECT_FLOAT_EQ(hit.m_fDistance, 0.5f);
    EXPECT_EQ(hit.m_pMesh, &m_Room);
    EXPECT_TRUE(m_Service.RayCast({5, -1, 5}, {0, 4, 0}, hit)) << "from below";
    EXPECT_FLOAT_EQ(hit.m_fDistance, 0.5f);
    EXPECT_FALSE(m_Service.RayCast({5, 3, 5}, {0, -1.9f, 0}, hit));
    EXPECT_EQ(hit.m_fDistance, std::numeric_limits<f32>::max());
    EXPECT_FALSE(m_Service.RayCast({5, 3, 5}, {0, -4, 0}, hit, 1, 1));

    // None slips through where triangles meet.
    const CKVector3 vSlant = {1.3f, 7.1f, -0.9f};
    for (const CKVector3& vCorner : m_Room.m_aVertices)
        EXPECT_TRUE(m_Service.RayCast(vCorner + vSlant, vSlant * -2.0f, hit)) << vCorner.x << ' ' << vCorner.z;
}
} // namespace
