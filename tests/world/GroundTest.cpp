#include "authoring/GroundMap.h"
#include "render/CSGMovable.h"
#include "tests/support/ObjectFile.h"
#include "world/CDynamicGround.h"
#include "world/CKSrvCollision.h"

#include <gtest/gtest.h>

#include <cmath>
#include <string>

namespace
{
using Area = GroundMap::Area;

CKGroundHit FindGround(const CKSrvCollision& a_rService, const CKCollisionFilter& a_rFilter, const CKVector3& a_vPoint)
{
    CKGroundHit hit;
    a_rService.FindGroundBelowPoints(a_rFilter, &hit, &a_vPoint, 1);
    return hit;
}

// A floor at 0 with a block of height 1, under a bridge at 6.
class GroundTest : public testing::Test
{
protected:
    GroundTest()
    {
        GroundMap map(8, 8);
        map.SetBlock({4, 0, 2, 8}, 1.0f);
        map.Build(m_Floor);
        GroundMap(8, 1, 1.0f, {0.0f, 6.0f, 0.0f}).Build(m_Bridge);
        Show({&m_Floor, &m_Bridge});
    }
    void Show(std::vector<CCollisionMeshBase*> a_apMeshes) { m_Service.SetMeshes(m_Floor, a_apMeshes); }

    CKSrvCollision m_Service;
    CCollisionMeshBase m_Floor;
    CCollisionMeshBase m_Bridge;
};

TEST_F(GroundTest, StatusFollowsTheTolerances)
{
    struct Case
    {
        const char* m_szWho;
        CKCollisionFilter m_Filter;
        CKVector3 m_vPoint;
        u32 m_ui32Status;
        f32 m_fHeight;
    };
    const Case cases[] = {
        {"hero on the floor", {0.35f, 1.8f, 1, 0}, {2.0f, 0.0f, 4.0f}, CKGroundHit::k_Below, 0.0f},
        {"hero a little in the floor", {0.35f, 1.8f, 1, 0}, {2.0f, -0.1f, 4.0f}, CKGroundHit::k_AboveWithin1, 0.0f},
        {"hero before a block", {0.35f, 1.8f, 1, 0}, {4.5f, 0.0f, 4.0f}, CKGroundHit::k_AboveWithin2, 1.0f},
        {"hero falling into a block", {1.35f, 2.8f, 1, 0}, {4.5f, 0.0f, 4.0f}, CKGroundHit::k_AboveWithin1, 1.0f},
        {"hanging hands above the block", {0.1f, 0.101f, 1, 8}, {4.5f, 1.05f, 4.0f}, CKGroundHit::k_Below, 1.0f},
        {"hanging hands far under the top", {0.1f, 0.101f, 1, 8}, {4.5f, 0.5f, 4.0f}, CKGroundHit::k_None, 0.0f},
        {"no tolerance, on the ground but for a rounding",
         {0.0f, 0.0f, 1, 8},
         {2.0f, -0.00005f, 4.0f},
         CKGroundHit::k_Below,
         0.0f},
        {"no tolerance, under the ground", {0.0f, 0.0f, 1, 8}, {2.0f, -0.001f, 4.0f}, CKGroundHit::k_None, 0.0f},
        {"a second tolerance below 0", {1.0f, -2.0f, 1, 8}, {2.0f, -0.5f, 4.0f}, CKGroundHit::k_AboveWithin1, 0.0f},
        {"from high above", {0.2f, 2.0f, 1, 8}, {2.0f, 1000.0f, 4.0f}, CKGroundHit::k_Below, 0.0f},
        {"thrown enemy under a bridge", {100.0f, 2.0f, 1, 8}, {2.0f, -1.0f, 0.5f}, CKGroundHit::k_AboveWithin1, 0.0f},
        {"on the floor's border", {0.2f, 2.0f, 1, 8}, {0.0f, 0.0f, 4.0f}, CKGroundHit::k_Below, 0.0f},
        {"outside", {0.2f, 2.0f, 1, 8}, {-0.01f, 0.0f, 4.0f}, CKGroundHit::k_None, 0.0f},
    };
    for (const Case& c : cases)
    {
        const CKGroundHit hit = FindGround(m_Service, c.m_Filter, c.m_vPoint);
        EXPECT_EQ(hit.m_ui32Status, c.m_ui32Status) << c.m_szWho;
        EXPECT_EQ(hit.m_pMesh != nullptr, c.m_ui32Status != CKGroundHit::k_None) << c.m_szWho;
        if (hit.m_pMesh)
        {
            EXPECT_FLOAT_EQ(hit.m_vPoint.y, c.m_fHeight) << c.m_szWho;
            EXPECT_NEAR(hit.m_fDistance, std::abs(c.m_vPoint.y - c.m_fHeight), 1e-6f) << c.m_szWho;
            EXPECT_EQ(hit.m_vNormal, (CKVector3{0.0f, 1.0f, 0.0f})) << c.m_szWho;
        }
    }
    Show({&m_Bridge});
    EXPECT_FLOAT_EQ(FindGround(m_Service, {100.0f, 2.0f, 1, 8}, {2.0f, -1.0f, 0.5f}).m_vPoint.y, 6.0f);
}

TEST_F(GroundTest, MeshesAreSeenByTheirFlags)
{
    const CKVector3 vPoint = {4.5f, 7.0f, 0.5f};
    const auto find = [&](u32 a_ui32Exclude) {
        return FindGround(m_Service, {0.2f, 2.0f, 1, a_ui32Exclude}, vPoint).m_pMesh;
    };
    EXPECT_EQ(find(8), &m_Bridge);
    m_Bridge.SetEnabled(false);
    EXPECT_EQ(find(8), &m_Floor);
    m_Bridge.SetEnabled(true);
    m_Bridge.m_ui16Flags |= CCollisionMeshBase::k_Ceiling;
    EXPECT_EQ(find(8), &m_Floor);
    EXPECT_EQ(find(0), &m_Bridge);
    Show({});
    EXPECT_EQ(find(0), nullptr);
}

TEST_F(GroundTest, HitsOnMovingGroundMoveWithIt)
{
    // Flat ground, tilted by 30 degrees about the z axis, then turned and lifted.
    CDynamicGround ground;
    GroundMap(4, 4, 1.0f, {-2.0f, 0.0f, -2.0f}).Build(ground);
    CSGMovable node;
    const auto place = [&](f32 a_fTurn, const CKVector3& a_vPosition)
    {
        CKMatrix tilt;
        CKMatrix turn;
        SetMatrixRotation(tilt, {0.0f, 0.0f, 1.0f}, 30.0f);
        SetMatrixRotation(turn, {0.0f, 1.0f, 0.0f}, a_fTurn);
        MultiplyMatrices(tilt, tilt, turn);
        SetMatrixPosition(tilt, a_vPosition);
        node.SetModellingMatrix(tilt);
        ground.Follow(&node);
    };
    const auto expectNear = [](const CKVector3& a_vA, const CKVector3& a_vB)
    { EXPECT_LT(DistanceVector3(a_vA, a_vB), 1e-5f) << a_vA.x << ' ' << a_vA.y << ' ' << a_vA.z; };
    Show({&ground});
    place(0.0f, {10.0f, 2.0f, 10.0f});
    const CKGroundHit hit = FindGround(m_Service, {0.2f, 2.0f, 1, 8}, {11.0f, 5.0f, 10.5f});
    const f32 rise = std::tan(30.0f * k_fDegreesToRadians);
    CKVector3 vWorld;
    hit.GetWorldPoint(vWorld);
    expectNear(vWorld, {11.0f, 2.0f + rise, 10.5f});
    hit.GetWorldNormal(vWorld);
    expectNear(vWorld, {-0.5f, std::sqrt(0.75f), 0.0f});
    expectNear(hit.m_vNormal, {0.0f, 1.0f, 0.0f});

    place(180.0f, {0.0f, 3.0f, 0.0f});
    hit.GetWorldPoint(vWorld);
    expectNear(vWorld, {-1.0f, 3.0f + rise, -0.5f});
}

TEST_F(GroundTest, FilesKeepMeshesAndRefuseDamagedOnes)
{
    struct Case
    {
        const char* m_szFault; // null: sound
        void (*m_pSpoil)(CCollisionMeshBase&);
    };
    const Case cases[] = {
        {nullptr, [](CCollisionMeshBase&) {}},
        {"triangle 3 has a corner that doesn't exist",
         [](CCollisionMeshBase& a_rMesh) { a_rMesh.m_aTriangles[3][1] = 999; }},
        {"triangle 5 has no area",
         [](CCollisionMeshBase& a_rMesh) { a_rMesh.m_aTriangles[5][1] = a_rMesh.m_aTriangles[5][0]; }},
        {"vertex 2 is not a number", [](CCollisionMeshBase& a_rMesh) { a_rMesh.m_aVertices[2].y = NAN; }},
        {"edge 1 has an end that doesn't exist",
         [](CCollisionMeshBase& a_rMesh) { a_rMesh.m_aEdges[1].m_ui16B = 999; }},
        {"edge 0 has no length",
         [](CCollisionMeshBase& a_rMesh) { a_rMesh.m_aEdges[0].m_ui16B = a_rMesh.m_aEdges[0].m_ui16A; }},
        {"edge 0 has a wall whose height is not a number",
         [](CCollisionMeshBase& a_rMesh) { a_rMesh.m_aEdges[0].m_fExtentA = INFINITY; }},
    };
    for (const Case& c : cases)
    {
        CCollisionMeshBase mesh;
        GroundMap(4, 4).Build(mesh);
        mesh.m_ui16StateFlags = CCollisionMeshBase::k_Deadly;
        c.m_pSpoil(mesh);
        ObjectFile file({&mesh});
        testing::internal::CaptureStderr();
        EXPECT_TRUE(file.Read());
        const std::string said = testing::internal::GetCapturedStderr();
        CCollisionMeshBase& copy = file.GetCopy(mesh);
        Show({&copy});
        const CKGroundHit hit = FindGround(m_Service, {0.2f, 2.0f, 1, 8}, {2.2f, 1.0f, 2.9f});
        if (c.m_szFault)
        {
            EXPECT_NE(said.find("collision mesh at byte 4 of sector 0 is left out: " + std::string(c.m_szFault)),
                      std::string::npos)
                << said;
            EXPECT_EQ(hit.m_pMesh, nullptr);
        }
        else
        {
            EXPECT_EQ(said, "");
            EXPECT_EQ(hit.m_pMesh, &copy);
            EXPECT_EQ(copy.m_ui16StateFlags, CCollisionMeshBase::k_Deadly);
            EXPECT_EQ(copy.m_aEdges.size(), mesh.m_aEdges.size());
        }
    }
}
} // namespace
