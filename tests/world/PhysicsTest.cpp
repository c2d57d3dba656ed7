#include "authoring/GroundMap.h"
#include "core/CKTimer.h"
#include "render/CNode.h"
#include "tests/support/ObjectFile.h"
#include "world/CDynamicGround.h"
#include "world/CKPxBody.h"
#include "world/CKPxJoint.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPhysics.h"

#include <gtest/gtest.h>

#include <functional>

namespace
{
// A room of 6 x 6 and a ball of radius 0.5 above its floor.
class PhysicsTest : public testing::Test
{
protected:
    PhysicsTest()
    {
        GroundMap(6, 6).Build(m_Room);
        Show({&m_Room});
        m_Timer.m_i32Mode = CKTimer::k_Running;
        m_Timer.m_afFrameTime[CKTimer::k_GameTime] = 1.0f / 30.0f;
        m_Node.SetPosition({3.0f, 3.0f, 3.0f});
        m_Node.SetUniformScale(2.0f);
        m_Ball.m_pNode = &m_Node;
    }
    void Show(std::vector<CCollisionMeshBase*> a_apMeshes) { m_Collision.SetMeshes(m_Room, a_apMeshes); }
    void Run(
        f32 a_fSeconds, std::function<void()> a_EachFrame = [] {})
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += m_Timer.FrameTime())
        {
            a_EachFrame();
            m_Physics.Update(m_Timer);
        }
    }

    CKSrvCollision m_Collision;
    CKSrvPhysics m_Physics;
    CCollisionMeshBase m_Room;
    CKTimer m_Timer;
    CNode m_Node;
    CKPxBody m_Ball;
};

TEST_F(PhysicsTest, BodiesFallAndComeToRest)
{
    m_Physics.AddBody(m_Ball);
    Run(0.5f);
    EXPECT_NEAR(m_Ball.m_vVelocity.y, -5.0f, 0.4f);
    EXPECT_TRUE(m_Ball.m_aContacts.empty());
    Run(1.0f);
    ASSERT_FALSE(m_Ball.m_aContacts.empty());
    EXPECT_EQ(m_Ball.m_aContacts[0].m_pOther, nullptr);
    Run(4.0f);
    EXPECT_FALSE(m_Ball.m_ui32Flags & CKPxBody::k_Active);
    EXPECT_NEAR(m_Node.GetPosition().y, 0.5f, 0.05f);
    EXPECT_NEAR(LengthVector3(m_Node.m_Frame.m_Modelling.right), 2.0f, 0.001f) << "the node keeps its scale";

    m_Room.SetEnabled(false);
    Run(0.5f);
    EXPECT_LT(m_Node.GetPosition().y, 0.0f);
    m_Physics.OnLevelRestart();
    EXPECT_FLOAT_EQ(m_Node.GetPosition().y, 3.0f);
}

TEST_F(PhysicsTest, SmallFastBodiesBounceOffTheGround)
{
    m_Ball.m_vHalfSizes.x = 0.05f;
    m_Ball.m_fRestitution = 0.5f;
    m_Node.SetPosition({3.3f, 20.0f, 3.4f});
    m_Physics.AddBody(m_Ball);
    f32 rise = 0.0f;
    Run(3.0f, [&] { rise = std::max(rise, m_Ball.m_vVelocity.y); });
    EXPECT_GT(rise, 2.0f);
    EXPECT_GT(m_Node.GetPosition().y, 0.0f);
}

TEST_F(PhysicsTest, DamagedBodiesAndJointsAreLeftOut)
{
    CKPxBody broken;
    broken.m_pNode = &m_Node;
    broken.m_fMass = NAN;
    CKPxJoint hinge;
    hinge.m_eType = CKPxJoint::Type::Hinge;
    hinge.m_pBodyA = &m_Ball;
    hinge.m_vHingeAxis = {};
    m_Physics.AddBody(m_Ball);
    m_Physics.AddBody(broken);
    m_Physics.AddJoint(hinge);
    Run(2.0f);
    EXPECT_NEAR(m_Node.GetPosition().y, 0.5f, 0.05f);
}

TEST_F(PhysicsTest, WallsHoldBodies)
{
    m_Ball.m_fRestitution = 0.8f;
    m_Physics.AddBody(m_Ball);
    CDynamicGround block; // drives the ball against the wall and back
    GroundMap(1, 1, 3.0f, {-1.5f, 2.0f, -1.5f}, GroundMap::Cell::Open).Build(block);
    for (CCollisionMeshBase::Edge& edge : block.m_aEdges)
        edge.m_fExtentA = edge.m_fExtentB = -2.0f;
    CNode node;
    f32 time = 0.0f;
    Show({&m_Room, &block});
    Run(6.0f,
        [&]
        {
            time += m_Timer.FrameTime();
            node.SetPosition({-2.0f + 3.0f * std::sin(time), 0.0f, 3.0f});
            block.Follow(&node);
            const CKVector3& v = m_Ball.m_Matrix.position;
            EXPECT_TRUE(v.x > 0.4f && v.x < 5.6f && v.z > 0.4f && v.z < 5.6f && v.y > 0.4f)
                << v.x << ' ' << v.y << ' ' << v.z;
        });
    EXPECT_GT(m_Ball.m_Matrix.position.x, 2.9f);
}

TEST_F(PhysicsTest, JointsTieBodies)
{
    // The ball hangs from a place beside it and swings.
    CKPxJoint joint;
    joint.m_pBodyA = &m_Ball;
    joint.m_vPointOnA = {1.5f, 0.0f, 0.0f};
    joint.m_vPointOnB = {4.5f, 3.0f, 3.0f};
    ObjectFile file({&m_Node, &m_Ball, &joint});
    ASSERT_TRUE(file.Read());
    CKPxBody& rBall = file.GetCopy(m_Ball);
    m_Physics.AddBody(rBall);
    m_Physics.AddJoint(file.GetCopy(joint));
    f32 lowest = 3.0f;
    Run(2.0f,
        [&]
        {
            lowest = std::min(lowest, rBall.m_Matrix.position.y);
            EXPECT_NEAR(DistanceVector3(rBall.m_Matrix.position, joint.m_vPointOnB), 1.5f, 0.05f);
        });
    EXPECT_NEAR(lowest, 1.5f, 0.1f);
    ASSERT_EQ(rBall.m_aLinks.size(), 1u);
    EXPECT_LT(DistanceVector3(rBall.m_Matrix.position + rBall.m_aLinks[0].m_vPoint, joint.m_vPointOnB), 0.05f);
    m_Physics.RemoveBody(rBall);
}
} // namespace
