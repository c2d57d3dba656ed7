// Agents on their way: walkers that follow paths and keep out of each other's way.

#include "authoring/GroundMap.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "render/CNode.h"
#include "showcase/CKHkShowWalker.h"
#include "tests/world/PathBox.h"
#include "world/CKSrvCollision.h"

#include <gtest/gtest.h>

namespace
{
using Agent = CKPathFindingCpnt;

class Agents : public testing::TestWithParam<u32>, public PathBox
{
protected:
    ~Agents() override
    {
        Pages().m_pSrvAvoidance->OnSectorUnloaded(0);
        Pages().m_pSrvCollision->SetMeshes(m_Ground, {});
    }

    CKHkShowWalker& AddWalker(const CKVector3& a_vFrom, const CKVector3& a_vGoal)
    {
        CKHkShowWalker& rWalker = *m_apWalkers.emplace_back(m_Level.New<CKHkShowWalker>());
        rWalker.m_pNode = m_Level.New<CNode>();
        rWalker.m_pNode->SetPosition(a_vFrom);
        rWalker.m_avGoals = {a_vGoal};
        rWalker.m_fSpeed = 3.0f;
        rWalker.m_fRestTime = 1000.0f;
        rWalker.Activate();
        return rWalker;
    }

    // Until all have come to their goals; nobody may give up, or stand where he mustn't.
    void Run(
        f32 a_fMostSeconds, const std::function<void()>& a_EveryFrame = [] {})
    {
        CKTimer timer;
        timer.m_afFrameTime[CKTimer::k_GameTime] = 1.0f / f32(GetParam());
        for (f32 time = 0.0f; std::ranges::count(m_apWalkers, 0u, &CKHkShowWalker::m_ui32GoalsPassed) != 0;
             time += timer.FrameTime())
        {
            ASSERT_LT(time, a_fMostSeconds);
            a_EveryFrame();
            for (CKHkShowWalker* pWalker : m_apWalkers)
                pWalker->m_pNode->UpdateWorldMatrix();
            Pages().m_pSrvAvoidance->Update(timer);
            for (CKHkShowWalker* pWalker : m_apWalkers)
            {
                pWalker->Update(timer);
                const CKVector3& vPlace = pWalker->m_pNode->GetPosition();
                ASSERT_FALSE(pWalker->m_PathFinding.m_ui32Result & Agent::k_NoRoute);
                ASSERT_TRUE(pWalker->IsJumping() || m_rGraph.IsWalkable(Locate(vPlace), k_Agent))
                    << vPlace.x << ", " << vPlace.y << ", " << vPlace.z;
            }
        }
    }

    f32 GetSmallestGap() const
    {
        f32 gap = CKBox::k_fLargest;
        for (const CKHkShowWalker* pA : m_apWalkers)
            for (const CKHkShowWalker* pB : m_apWalkers)
                if (pA != pB)
                    gap = std::min(gap, DistanceXZ(pA->m_pNode->GetPosition(), pB->m_pNode->GetPosition()));
        return gap;
    }

    std::vector<CKHkShowWalker*> m_apWalkers;
    CCollisionMeshBase m_Ground;
};
INSTANTIATE_TEST_SUITE_P(FrameRates, Agents, testing::Values(15, 30, 60));

TEST_P(Agents, WalkUpARampAndJumpAGap)
{
    GroundMap ground(24, 8);
    ground.SetRamp({6, 0, 4, 8}, 0.0f, 1.0f);
    ground.SetBlock({10, 0, 6, 8}, 1.0f);
    ground.SetKind({16, 0, 2, 8}, GroundMap::Cell::Open);
    ground.SetBlock({18, 0, 6, 8}, 2.0f);
    ground.Build(m_Ground);
    CCollisionMeshBase* pGround = &m_Ground;
    Pages().m_pSrvCollision->SetMeshes(m_Ground, {&pGround, 1});
    m_Map.AddArea({0, 0, 0}, {8, 4, 8});
    m_Map.AddArea({8, 0.5f, 0}, {16, 4, 8});
    m_Map.AddArea({18, 2, 0}, {24, 5, 8});
    m_Map.Join(0, 1);
    m_Map.Join(1, 2, CKPFPassability::k_Jump);
    m_Map.AddBlock({4.5f, 0, 3}, 1, 6);
    m_Map.AddBlock({12.5f, 0, 5}, 1, 6);

    const CKVector3 vLow = {1, 0, 1}, vHigh = {22.9f, 2, 7.1f};
    const CKHkShowWalker &up = AddWalker(vLow, vHigh), &down = AddWalker(vHigh, vLow);
    Run(16.0f);
    EXPECT_LT(DistanceVector3(up.m_pNode->GetPosition(), vHigh), 0.4f);
    EXPECT_LT(DistanceVector3(down.m_pNode->GetPosition(), vLow), 0.4f);
}

TEST_P(Agents, GoRoundCellsThatCloseOnTheWay)
{
    m_Map.AddArea({0, 0, 0}, {10, 3, 10});
    m_Map.AddArea({10, 0, 0}, {20, 3, 10});
    m_Map.Join(0, 1);
    const CKHkShowWalker& walker = AddWalker({1.5f, 0, 1.5f}, {18.5f, 0, 1.5f});
    const CKVector3& vPlace = walker.m_pNode->GetPosition();
    Run(15.0f,
        [&]
        {
            if (vPlace.x > 4.0f) // a wall ahead
                m_rGraph.MarkCellsInRectangle(0, {6, 0, 0}, {7, 0, 8}, true);
            if (walker.m_PathFinding.m_ui32Result & Agent::k_Crossing) // and one in the door, the goal under a crate
            {
                m_rGraph.MarkCellsInRectangle(1, {10, 0, 0}, {11, 0, 9}, true);
                m_rGraph.MarkCellsInRectangle(1, {18, 0, 0}, {20, 0, 4}, true);
            }
        });
    EXPECT_LT(DistanceVector3(vPlace, {17.5f, 0, 1.5f}), 0.4f);
}

TEST_P(Agents, PassEachOtherInAGateWithoutPilingUp)
{
    m_Map.AddArea({-10, 0, -6}, {0, 3, 6});
    m_Map.AddArea({0, 0, -6}, {10, 3, 6});
    m_Map.Join(0, 1);
    m_Map.AddBlock({0, 0, -4}, 2, 4);
    m_Map.AddBlock({0, 0, 3.5f}, 2, 5);
    for (f32 z = -3.5f; z < 4.0f; z += 1.5f)
    {
        AddWalker({-8, 0, z}, {8, 0, -z});
        AddWalker({8, 0, z}, {-6, 0, 0}); // all to one spot
    }
    f32 gap = CKBox::k_fLargest;
    Run(25.0f, [&] { gap = std::min(gap, GetSmallestGap()); });
    EXPECT_GT(gap, 0.35f);
    EXPECT_GT(GetSmallestGap(), 0.6f);
}

TEST_P(Agents, GetThroughAnyMaze)
{
    for (u16 i = 0; i < 4; ++i)
        m_Map.AddArea({f32(i % 2) * 8, 0, f32(i / 2) * 8}, {f32(i % 2) * 8 + 8, 3, f32(i / 2) * 8 + 8});
    for (const auto& [a, b] : {std::pair<u16, u16>{0, 1}, {0, 2}, {1, 3}, {2, 3}})
        m_Map.Join(a, b);
    SeedRand(GetParam());
    const auto pick = [] { return CKVector3{f32(RandInt() % 160) * 0.1f, 0, f32(RandInt() % 160) * 0.1f}; };
    for (u32 round = 0; round < 40; ++round)
    {
        for (CKPFGraphNode* pNode : m_rGraph.m_apNodes)
            pNode->m_Area.m_Grid.Resize(8, 8);
        m_Map.CloseWhere([](const CKVector3&) { return RandInt() % 4 == 0; });
        CKPFPosition from = m_rGraph.GetPathEnd(Locate(pick()), k_Agent), to = {pick()};
        if (!m_rGraph.CanReach(from, to, k_Agent))
            continue;
        CKHkShowWalker& rWalker = AddWalker(from.m_vPoint, to.m_vPoint);
        ASSERT_NO_FATAL_FAILURE(Run(30.0f)) << "round " << round;
        rWalker.Deactivate();
        m_apWalkers.clear();
    }
}

class Guide : public testing::Test, public PathBox
{
protected:
    Guide()
    {
        m_Map.AddArea({0, 0, 0}, {4, 3, 1});
        m_Map.AddArea({6, 1, 0}, {10, 3, 1});
        m_pJump = m_Map.Join(0, 1, CKPFPassability::k_DoubleJump | CKPFPassability::k_TripleJump);
        m_Agent.m_Passability = k_Agent;
        m_Agent.SetDestination({9.2f, 1, 0.5f});
    }

    static constexpr u32 k_ui32Crossing = Agent::k_HasWaypoint | Agent::k_Crossing;
    static constexpr CKVector3 k_vTakeOff = {3.5f, 0, 0.5f};
    CKPFGraphTransition* m_pJump = nullptr;
    Agent m_Agent;
};

TEST_F(Guide, KeepsToAJumpUntilItHasLanded)
{
    EXPECT_EQ(m_Agent.SetPosition({-3, 0, 0.5f}), Agent::k_i32OutsideGraph);
    EXPECT_EQ(m_Agent.Update({-3, 0, 0.5f}), Agent::k_HasWaypoint);
    EXPECT_NEAR(m_Agent.m_Waypoint.m_vPoint.x, 0.01f, 0.001f);
    EXPECT_EQ(m_Agent.Update({1, 0, 0.5f}), Agent::k_HasWaypoint);
    EXPECT_EQ(m_Agent.m_Waypoint.m_vPoint, k_vTakeOff);
    EXPECT_EQ(m_Agent.Update(k_vTakeOff), k_ui32Crossing);

    m_Agent.m_Passability.SetMoves(CKPFPassability::k_Walk); // its jumps are used up
    EXPECT_TRUE(m_Agent.SetDestination({20, 1, 0.5f}));
    for (const CKVector3& vPlace : {CKVector3{5, 2, 0.5f}, {6.1f, 0.7f, 0.5f}})
    {
        EXPECT_EQ(m_Agent.Update(vPlace), k_ui32Crossing);
        EXPECT_EQ(m_Agent.ClassifyNextMove(), CKPFPassability::k_DoubleJump);
        EXPECT_EQ(m_Agent.m_Waypoint.m_vPoint, (CKVector3{6.5f, 1, 0.5f}));
    }
    EXPECT_EQ(m_Agent.Update({6.3f, 1, 0.5f}), Agent::k_HasWaypoint | Agent::k_AtLastWaypoint);
    EXPECT_NEAR(m_Agent.m_Waypoint.m_vPoint.x, 9.99f, 0.001f);
    EXPECT_EQ(m_Agent.ClassifyNextMove(), CKPFPassability::k_Walk);
}

TEST_F(Guide, LosesAWayThatShutsAndTriesAgainLater)
{
    EXPECT_EQ(m_Agent.Update(k_vTakeOff), k_ui32Crossing);
    m_pJump->m_ui32Flags |= CKPFGraphElement::k_Closed;
    EXPECT_EQ(m_Agent.Update(k_vTakeOff), Agent::k_NoRoute | Agent::k_PathLost);
    m_pJump->m_ui32Flags &= ~CKPFGraphElement::k_Closed;
    for (u32 i = 1; i < 16; ++i)
    {
        m_Agent.SetDestination({9.2f, 1, 0.5f});
        EXPECT_EQ(m_Agent.Update(k_vTakeOff), Agent::k_NoRoute);
    }
    EXPECT_EQ(m_Agent.Update(k_vTakeOff), k_ui32Crossing);
}

// Who turns a frame late gets nearer to corners than he would go.
TEST(Guides, LeadOnWhoGrazesACorner)
{
    constexpr f32 k_fStep = 5.5f / 20.0f;
    constexpr CKVector3 k_vEnd = {1.25f, 0, 7.25f};
    PathBox box;
    box.m_Map.AddArea({0, 0, 0}, {10, 3, 10});
    box.m_Map.AddBlock({0.5f, 0, 7.5f}, 1, 1);
    box.m_Map.AddBlock({2.5f, 0, 7.5f}, 1, 1);
    Agent agent;
    agent.m_Passability = PathBox::k_Agent;
    CKVector3 vPlace = {5.25f, 0, 7.75f}, vWay;
    agent.SetPosition(vPlace);
    agent.SetDestination(k_vEnd);
    for (u32 i = 0; i < 60 && DistanceXZ(vPlace, k_vEnd) > k_fStep; ++i)
    {
        agent.Update(vPlace);
        CKVector3 vNext = FlattenXZ(agent.m_Waypoint.m_vPoint - vPlace);
        NormalizeVector3(vNext);
        vPlace += std::exchange(vWay, vNext) * k_fStep;
    }
    EXPECT_LE(DistanceXZ(vPlace, k_vEnd), k_fStep);
}

TEST(Avoidance, TheLighterOneGivesWayMore)
{
    CKSrvAvoidance service;
    CSGMovable nodes[2];
    nodes[1].SetPosition({0, 5, 1.5f});
    nodes[1].UpdateWorldMatrix();
    CKAvoider light = {1.0f, 1.0f, &nodes[0]}, heavy = {1.0f, 3.0f, &nodes[1]}, nowhere = {9.0f};
    for (CKAvoider* pAvoider : {&light, &heavy, &light, &nowhere})
        service.AddAvoider(pAvoider);
    service.Update({});
    EXPECT_EQ(light.m_vPush, (CKVector3{0, 0, -0.375f}));
    EXPECT_EQ(heavy.m_vPush, (CKVector3{0, 0, 0.125f}));
    EXPECT_EQ(light.m_ui32PushCount, 1u);

    heavy.m_pNode = &nodes[0];
    service.Update({});
    EXPECT_EQ(light.m_vPush, (CKVector3{1, 0, 0}));
    service.RemoveAvoider(&heavy);
    service.Update({});
    EXPECT_EQ(light.m_ui32PushCount, 0u);
}
} // namespace
