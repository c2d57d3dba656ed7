#include "sample/GroundMap.h"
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
        {"thrown enemy that only has the bridge",
         {100.0f, 2.0f, 1, 8},
         {2.0f, -1.0f, 0.5f},
         CKGroundHit::k_AboveWithin1,
         0.0f},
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
} // namespace
