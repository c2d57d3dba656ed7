#include "showcase/CKHkShowWalker.h"

#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "render/CNode.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowWalker> s_Descriptor;

constexpr f32 k_fArrivalRadius = 0.3f;
constexpr f32 k_fReach = 0.6f;
constexpr f32 k_fCrowdWeight = 3.0f; // against 1 for the way to the goal
constexpr f32 k_fAgility = 10.0f;    // how fast the velocity follows the will, per second
constexpr f32 k_fTurnRate = 7.0f;
constexpr f32 k_fJumpTime = 0.7f;
constexpr f32 k_fJumpHeight = 0.8f;

CKHkShowWalker::CKHkShowWalker()
{
    m_PathFinding.m_fReachSq = k_fReach * k_fReach;
    m_PathFinding.m_Passability.m_ui32Flags |= CKPFPassability::k_AvoidsBlocked;
    m_PathFinding.m_Passability.m_fWidth = 0.45f;
    m_Avoider.m_fRadius = 0.6f;
}

void CKHkShowWalker::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_avGoals);
    a_rIo.Fields(m_fSpeed, m_fRestTime, m_PathFinding, m_Avoider);
}

void CKHkShowWalker::Activate()
{
    m_Avoider.m_pNode = m_pNode;
    Pages().m_pSrvAvoidance->AddAvoider(&m_Avoider);
}

void CKHkShowWalker::Deactivate()
{
    Pages().m_pSrvAvoidance->RemoveAvoider(&m_Avoider);
}

void CKHkShowWalker::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || m_avGoals.empty())
        return;
    const f32 frameTime = a_rTimer.FrameTime();
    const CKVector3 vWanted = IsJumping() ? CKVector3{} : FollowPath(frameTime);
    if (IsJumping())
        Jump(frameTime);
    else
        Walk(vWanted + GiveWay(vWanted), frameTime);
    FaceForward(frameTime);
}

CKVector3 CKHkShowWalker::FollowPath(f32 a_fFrameTime)
{
    if (m_fRestLeft > 0.0f)
    {
        m_fRestLeft -= a_fFrameTime;
        return {};
    }
    const CKVector3& vPosition = m_pNode->GetPosition();
    m_PathFinding.SetDestination(m_avGoals[m_ui32GoalsPassed % m_avGoals.size()]);
    const u32 result = m_PathFinding.Update(vPosition);
    CKVector3 vWay = FlattenXZ(m_PathFinding.m_Waypoint.m_vPoint - vPosition);
    const f32 distance = NormalizeVector3(vWay);

    // Where others stand on the goal, beside them is near enough.
    const f32 nearEnough = k_fArrivalRadius + f32(m_Avoider.m_ui32PushCount) * m_Avoider.m_fRadius;
    if ((result & CKPathFindingCpnt::k_NoRoute) ||
        ((result & CKPathFindingCpnt::k_AtLastWaypoint) && distance < nearEnough))
    {
        ++m_ui32GoalsPassed;
        m_fRestLeft = m_fRestTime;
        return {};
    }
    if (!CKPFPassability::IsPlain(m_PathFinding.ClassifyNextMove()))
    {
        m_vTakeOff = vPosition;
        m_fJumpTimeLeft = k_fJumpTime;
    }
    return vWay;
}

// Pushed from the front, it steps aside as well: two who meet head-on would otherwise stand for ever.
CKVector3 CKHkShowWalker::GiveWay(const CKVector3& a_vWanted) const
{
    const f32 against = std::max(0.0f, -DotVector3(m_Avoider.m_vPush, a_vWanted));
    return (m_Avoider.m_vPush + CrossVector3(a_vWanted, k_vWorldUp) * against) * k_fCrowdWeight;
}

void CKHkShowWalker::Walk(const CKVector3& a_vDirection, f32 a_fFrameTime)
{
    const CKVector3 vWanted = a_vDirection * (m_fSpeed / std::max(1.0f, LengthVector3(a_vDirection)));
    m_vVelocity += (vWanted - m_vVelocity) * std::min(1.0f, k_fAgility * a_fFrameTime);

    const CKSrvPathFinding& graph = *Pages().m_pSrvPathFinding;
    CKPFPosition from = {m_pNode->GetPosition(), m_PathFinding.m_Position.m_ui16Node};
    CKPFPosition to = {from.m_vPoint + m_vVelocity * a_fFrameTime};
    if (graph.LocateNode(from))
    {
        to.m_ui16Node = from.m_ui16Node;
        if (!MayEnter(to))
            to.m_ui16Node = from.m_ui16Node;
        // It slides along what is in its way, and is shoved off a cell that is blocked under it.
        graph.GetNode(to.m_ui16Node)->m_Area.MoveToWalkable(to.m_vPoint, m_PathFinding.m_Passability);
    }
    m_pNode->SetPosition(graph.PutOnGround(to).m_vPoint);
}

// Locates a position that was in a node before its step.
bool CKHkShowWalker::MayEnter(CKPFPosition& a_rPosition) const
{
    const CKSrvPathFinding& graph = *Pages().m_pSrvPathFinding;
    const CKPFPassability& agent = m_PathFinding.m_Passability;
    const u16 before = a_rPosition.m_ui16Node;
    if (!graph.LocateNode(a_rPosition))
        return false;
    if (a_rPosition.m_ui16Node == before)
        return true;
    const CKPFGraphTransition* pTransition = graph.FindTransition(before, a_rPosition.m_ui16Node);
    return pTransition && pTransition->IsOpen() && pTransition->Accepts(agent) &&
           CKPFPassability::IsPlain(pTransition->GetMove(agent)) &&
           graph.GetNode(a_rPosition.m_ui16Node)->m_Area.m_Grid.IsOpen(graph.GetPlace(a_rPosition).m_Cell, agent);
}

void CKHkShowWalker::Jump(f32 a_fFrameTime)
{
    m_fJumpTimeLeft = std::max(0.0f, m_fJumpTimeLeft - a_fFrameTime);
    const CKVector3& vLanding = m_PathFinding.m_Waypoint.m_vPoint;
    const CKVector3 vPeak = k_vWorldUp * (std::max(m_vTakeOff.y, vLanding.y) + k_fJumpHeight);
    CKVector3 vPosition;
    CubicBezierPoint(vPosition, vLanding, FlattenXZ(vLanding) + vPeak, FlattenXZ(m_vTakeOff) + vPeak, m_vTakeOff,
                     m_fJumpTimeLeft / k_fJumpTime);
    m_pNode->SetPosition(vPosition);
    m_vVelocity = FlattenXZ(vLanding - m_vTakeOff) * (1.0f / k_fJumpTime);
}

void CKHkShowWalker::FaceForward(f32 a_fFrameTime)
{
    constexpr f32 k_fStanding = 0.2f;
    if (LengthVector3(m_vVelocity) < k_fStanding)
        return;
    CKApproach heading = {HeadingAngleFromZ(m_vVelocity), k_fTurnRate,
                          HeadingAngleFromZ(m_pNode->m_Frame.m_Modelling.at)};
    m_pNode->SetRotation(k_vWorldUp, ApproachAngle(heading, a_fFrameTime) * k_fRadiansToDegrees);
}
