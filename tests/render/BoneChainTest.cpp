#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CAnimatedNode.h"
#include "render/CKAnimatedChain.h"
#include "render/CKIKChain.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

namespace
{
// A root and three bones of a metre each, one above the other.
class BoneChainTest : public testing::Test
{
protected:
    BoneChainTest()
    {
        m_Node.CreateSkeleton(std::vector<gfx::Hierarchy::Node>(4));
        Straighten();
        m_Timer.m_i32Mode = CKTimer::k_Running;
        m_Timer.m_afFrameTime[CKTimer::k_GameTime] = 0.5f;
    }
    void Straighten()
    {
        for (u32 i = 0; i < 4; ++i)
            m_Node.m_pHierarchy->m_Own.m_aPose[i] = {{}, {0, f32(i != 0), 0}};
        m_Node.m_pHierarchy->UpdateMatrices();
    }
    const CKQuaternion& GetRotation(u32 a_ui32Bone) { return m_Node.m_pHierarchy->m_Own.m_aPose[a_ui32Bone].rotation; }

    CAnimatedNode m_Node;
    CKTimer m_Timer;
};

CKIKChain& Prepare(CKIKChain& a_rChain, CAnimatedNode& a_rNode, f32 a_fLimit)
{
    a_rChain.m_pNode = &a_rNode;
    a_rChain.m_apJoints = {{1, {}}, {2, {}}, {3, {}}};
    CKIKLimits limits;
    limits.m_aRanges.fill({-a_fLimit, a_fLimit});
    limits.m_abLimited.fill(a_fLimit > 0.0f);
    a_rChain.m_apSets.resize(1);
    a_rChain.m_apSets[0].m_aLimits.assign(3, limits);
    a_rChain.m_apSets[0].m_ui8LastJoint = 2;
    a_rChain.m_apSets[0].m_fEffectorLength = 1.0f;
    a_rChain.m_ui8MaxIterations = 60;
    a_rChain.m_fTolerance = 0.01f;
    a_rChain.m_bActive = true;
    return a_rChain;
}
} // namespace

TEST_F(BoneChainTest, ReachesForThings)
{
    struct Case
    {
        const char* m_szWhat;
        u32 m_ui32Kind;
        u32 m_ui32SubMode;
        CKVector3 m_vTarget;
        f32 m_fLimit;    // 0: none
        f32 m_fDistance; // that is left, at most
        f32 m_fResult;
    };
    const u32 way = CKIKChain::k_ui32OtherWay;
    const Case aCases[] = {
        {"budget", CKIKChain::k_Smoothed, way, {1.5f, 2, 1}, 0, 0.05f, 1},
        {"tolerance", CKIKChain::k_Tolerance, 0, {1.5f, 2, 1}, 0, 0.1f, 1},
        {"persistent", CKIKChain::k_Tolerance, way, {1.5f, 2, 1}, 0, 0.1f, 1},
        {"too far", CKIKChain::k_Tolerance, 0, {9, 1, 0}, 0, 6.1f, 0},
        {"limited", CKIKChain::k_Tolerance, 0, {1.5f, 0, 0}, 20, 3.5f, 0},
    };
    for (const Case& rCase : aCases)
    {
        Straighten();
        CKIKChain chain;
        Prepare(chain, m_Node, rCase.m_fLimit);
        chain.m_ui32Kind = rCase.m_ui32Kind;
        chain.m_ui32SubMode = rCase.m_ui32SubMode;
        chain.m_vTarget = rCase.m_vTarget;
        chain.Update(m_Timer);
        EXPECT_LT(DistanceVector3(chain.m_vEffector, rCase.m_vTarget), rCase.m_fDistance) << rCase.m_szWhat;
        EXPECT_EQ(chain.m_fResult, rCase.m_fResult) << rCase.m_szWhat;
        const CKMatrix& rHand = *m_Node.GetBoneMatrix(3);
        EXPECT_LT(DistanceVector3(chain.m_vEffector, TransformPoint(rHand, {0, 1, 0})), 1e-3f) << rCase.m_szWhat;
        for (u32 i = 1; i < 4 && rCase.m_fLimit > 0.0f; ++i)
        {
            CKVector3 vDegrees;
            QuatToEulerDegrees(GetRotation(i), vDegrees);
            for (f32 degrees : {vDegrees.x, vDegrees.y, vDegrees.z})
                EXPECT_LE(std::abs(degrees), rCase.m_fLimit + 0.01f) << rCase.m_szWhat << " " << i;
        }
    }
}

TEST_F(BoneChainTest, JointsOutsideTheSetFollowTheClip)
{
    CKIKChain chain;
    Prepare(chain, m_Node, 0.0f).m_apSets[0].m_ui8FirstJoint = 1;
    chain.m_ui32Kind = CKIKChain::k_Tolerance;
    chain.m_ui32SubMode = CKIKChain::k_ui32OtherWay;
    chain.m_vTarget = {1, 3, 0};
    chain.Update(m_Timer);
    const CKQuaternion turned = {0, 1, 0, 0};
    m_Node.m_pHierarchy->m_Own.m_aPose[1].rotation = turned;
    chain.Update(m_Timer);
    EXPECT_EQ(GetRotation(1), turned);
}

TEST_F(BoneChainTest, MovesWithItsSpeed)
{
    CKIKChain chain;
    Prepare(chain, m_Node, 0);
    chain.m_vTarget = {1.5f, 2, 0};
    chain.m_fSpeed = 0.5f;
    CKVector3 vBefore = {0, 4, 0};
    f32 distance = DistanceVector3(vBefore, chain.m_vTarget);
    for (u32 i = 0; i < 12; ++i)
    {
        Straighten(); // the clip's pose
        chain.Update(m_Timer);
        EXPECT_LT(DistanceVector3(vBefore, chain.m_vEffector), 0.35f) << i;
        vBefore = chain.m_vEffector;
    }
    EXPECT_LT(DistanceVector3(vBefore, chain.m_vTarget), 0.1f * distance);
}

TEST_F(BoneChainTest, LooksAtThings)
{
    m_Node.SetRotation({0, 1, 0}, 90); // its z is the world's x
    m_Node.SetPosition({0, 5, 0});
    m_Node.UpdateWorldMatrix();
    struct Case
    {
        CKVector3 m_vTarget; // from the joint, in the world
        f32 m_fLimit;
        CKVector3 m_vAt; // where it looks
    };
    const f32 half = std::sqrt(0.5f);
    const Case aCases[] = {{{1, 0, 0}, 0, {1, 0, 0}},
                           {{1, 0, 1}, 0, {half, 0, half}},
                           {{2, 2, 0}, 0, {half, half, 0}},
                           {{1, 1, 1}, 0, {0.57735f, 0.57735f, 0.57735f}},
                           {{0, 0, 1}, 45, {half, 0, half}}};
    for (const Case& rCase : aCases)
    {
        Straighten();
        CKIKChain chain;
        Prepare(chain, m_Node, rCase.m_fLimit);
        chain.m_ui32Kind = CKIKChain::k_LookAt;
        chain.m_fSpeed = 100;
        chain.m_vTarget = rCase.m_vTarget + CKVector3{0, 6, 0};
        chain.Update(m_Timer);
        const CKVector3 vAt = TransformVector(m_Node.GetWorldMatrix(), m_Node.GetBoneMatrix(1)->at);
        EXPECT_LT(DistanceVector3(vAt, rCase.m_vAt), 1e-3f) << vAt.x << " " << vAt.y << " " << vAt.z;
    }
}

TEST_F(BoneChainTest, AimsBetweenGivenDirections)
{
    CKAnimatedChain chain;
    chain.m_pNode = &m_Node;
    chain.m_aBones = {2};
    chain.m_afYawBreakpoints = {-60, 0, 60};
    chain.m_afPitchBreakpoints = {-30, 0, 30};
    CKAimState::Grid grid;
    for (f32 pitch : chain.m_afPitchBreakpoints)
        for (f32 yaw : chain.m_afYawBreakpoints)
            QuatFromEulerDegrees(grid.emplace_back(), {-pitch, -yaw, 0});
    chain.m_apGrid = {grid};
    struct Case
    {
        const char* m_szWhat;
        CKVector3 m_vTarget; // from the bone
        CKVector3 m_vDegrees;
        bool m_bReached;
    };
    const Case aCases[] = {{"ahead", {0, 0, 1}, {0, 0, 0}, true},
                           {"right", {-0.57735f, 0, 1}, {0, -30, 0}, true},
                           {"up", {0, 0.26795f, 1}, {-15, 0, 0}, true},
                           {"too far left", {1, 0, 0}, {0, 60, 0}, false},
                           {"too far down", {0, -1, 1}, {30, 0, 0}, false}};
    chain.m_ui16Flags = CKAimState::k_Active;
    for (const Case& rCase : aCases)
    {
        Straighten();
        chain.m_vTarget = rCase.m_vTarget + CKVector3{0, 2, 0};
        chain.Update(m_Timer);
        CKVector3 vDegrees;
        QuatToEulerDegrees(GetRotation(2), vDegrees);
        EXPECT_LT(DistanceVector3(vDegrees, rCase.m_vDegrees), 0.05f)
            << rCase.m_szWhat << " " << vDegrees.x << " " << vDegrees.y << " " << vDegrees.z;
        EXPECT_EQ(bool(chain.m_ui16Flags & CKAimState::k_Reached), rCase.m_bReached) << rCase.m_szWhat;
    }

    // Half a radian a frame at most: a quarter of a turn takes four.
    chain.m_ui16Flags = CKAimState::k_Active | CKAimState::k_Smooth | CKAimState::k_AnglesGiven;
    chain.m_fSpeed = chain.m_fBaseSpeed = 1.0f;
    chain.m_fCurrentYaw = -45;
    chain.m_fCurrentPitch = chain.m_fPitch = 0;
    u32 frames = 0;
    for (; !(chain.m_ui16Flags & CKAimState::k_Reached) && frames < 10; ++frames)
    {
        chain.m_fYaw = 45;
        chain.Update(m_Timer);
    }
    EXPECT_EQ(frames, 4u);

    chain.m_ui16Flags = CKAimState::k_Releasing;
    chain.m_fYaw = 0;
    for (frames = 0; (chain.m_ui16Flags & CKAimState::k_Releasing) && frames < 10; ++frames)
    {
        Straighten();
        chain.Update(m_Timer);
    }
    EXPECT_EQ(frames, 2u);
    EXPECT_NEAR(GetRotation(2).w, 1.0f, 1e-5f);
}

TEST_F(BoneChainTest, Bodies)
{
    CKIKChain chain;
    Prepare(chain, m_Node, 30);
    chain.m_apSets[0].m_aLimits[1].m_aRanges[2] = {-5, 7};
    chain.m_apSets[0].m_ui8FirstJoint = 1;
    CKAnimatedChain aim;
    aim.m_pNode = &m_Node;
    aim.m_aBones = {2, 3};
    aim.m_afYawBreakpoints = {-60, 60};
    aim.m_afPitchBreakpoints = {-30, 30};
    ObjectFile file({&m_Node, &chain, &aim});
    ASSERT_TRUE(file.Read());
    const CKIKChain& rChain = file.GetCopy(chain);
    EXPECT_EQ(rChain.m_pNode, &file.GetCopy(m_Node));
    EXPECT_EQ(rChain.GetJointNode(2), 3u);
    EXPECT_EQ(rChain.m_apSets[0].m_aLimits[1].m_aRanges[2].m_fMaximum, 7);
    EXPECT_EQ(rChain.m_apSets[0].m_ui8FirstJoint, 1);
    EXPECT_EQ(rChain.m_ui8MaxIterations, 60);
    EXPECT_FALSE(rChain.m_bActive);
    EXPECT_EQ(file.GetCopy(aim).GetJointNode(1), 3u);
    EXPECT_EQ(file.GetCopy(aim).m_afPitchBreakpoints[1], 30);

    chain.m_apSets[0].m_ui8LastJoint = 3;
    EXPECT_FALSE(ObjectFile({&chain}).Read());
}
