#include "script/cinematics/CKPathFindingCinematicBloc.h"

#include "camera/CKCameraPose.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "events/CKSrvDetect.h"
#include "render/CNode.h"
#include "world/CKGroundProbe.h"
#include "world/CKPFCellGrid.h"
#include "world/CKSrvBeacon.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKPathFindingCinematicBloc> s_Descriptor;

void CKPathFindingCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fWalkSpeed, m_fTurnSpeed, m_fArrivalDistance);
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_i32Animation, m_ui8Options, m_Beacon, m_PathFinding);
    if (!a_rIo.IsReading())
        return;
    for (f32* pfValue : {&m_fWalkSpeed, &m_fTurnSpeed, &m_fArrivalDistance})
        *pfValue = std::isfinite(*pfValue) ? std::max(*pfValue, 0.0f) : 0.0f;
    SetUpAgent();
}

// Whatever the file says, he walks, and around others.
void CKPathFindingCinematicBloc::SetUpAgent()
{
    constexpr u32 k_ui32Kind = 1;
    constexpr f32 k_fWidth = 0.1f;
    constexpr f32 k_fReach = 0.1f;
    CKPFPassability& rAgent = m_PathFinding.m_Passability;
    rAgent.SetMoves(rAgent.GetMoves() | CKPFPassability::k_Walk);
    rAgent.m_ui32Flags =
        (rAgent.m_ui32Flags & ~CKPFPassability::k_Kinds) | k_ui32Kind | CKPFPassability::k_AvoidsBlocked;
    rAgent.m_fWidth = k_fWidth;
    const f32 reach = std::min(k_fReach, CKPFCellGrid::GetHalfCellSize());
    m_PathFinding.m_fReachSq = reach * reach;
}

void CKPathFindingCinematicBloc::BeginActing(CNode& a_rActor)
{
    const std::optional<CKSrvBeacon::Place> goal = Pages().m_pSrvBeacon->FindPlace(m_Beacon);
    if (!goal)
        return Finish();
    m_vGoal = goal->m_vPosition;
    m_fGoalHeading = HeadingAngleFromZ(goal->m_vDirection);
    m_bArrived = false;
    m_fStuckTime = 0.0f;

    const CKMatrix& rPlace = a_rActor.m_Frame.m_Modelling;
    m_vUp = rPlace.up;
    NormalizeVector3(m_vUp);
    const f32 heading = HeadingAngleFromZ(rPlace.at);
    m_Heading = {heading, m_fTurnSpeed, heading};
    PlayActorAnim(m_i32Animation);
    m_PathFinding.SetPosition(rPlace.position);
    m_PathFinding.SetDestination(m_vGoal);
}

void CKPathFindingCinematicBloc::Act(CNode& a_rActor, const CKTimer& a_rTimer)
{
    constexpr f32 k_fPatience = 3.0f; // the player waits meanwhile
    const f32 frameTime = a_rTimer.FrameTime();
    const bool bGetsOn = m_bArrived ? TurnTo(a_rActor, m_fGoalHeading, frameTime) : Walk(a_rActor, frameTime);
    m_fStuckTime = bGetsOn ? 0.0f : m_fStuckTime + frameTime;
    if (m_fStuckTime >= k_fPatience)
        PutOnGoal(a_rActor);

    const CKGroundHit ground = FindGround(a_rActor.GetPosition());
    a_rActor.SetPosition(GetGroundHitPoint(ground, a_rActor.GetPosition()));
    ShowShadow(a_rActor.GetPosition(), m_ui8Options & k_ShadowOnGround ? ground : CKGroundHit());
    if (IsAtEnd())
        Finish();
    else
        AdvanceActorAnim(frameTime);
}

bool CKPathFindingCinematicBloc::Walk(CNode& a_rActor, f32 a_fFrameTime)
{
    constexpr f32 k_fThere = 0.05f; // nobody gets nearer for certain
    const CKVector3 vPosition = a_rActor.GetPosition();
    const u32 result = m_PathFinding.Update(vPosition);
    if (!(result & CKPathFindingCpnt::k_HasWaypoint))
        return false;
    CKVector3 vWay = FlattenXZ(m_PathFinding.m_Waypoint.m_vPoint - vPosition);
    const f32 distance = NormalizeVector3(vWay);
    m_bArrived = result & CKPathFindingCpnt::k_AtLastWaypoint && distance < std::max(m_fArrivalDistance, k_fThere);
    if (m_bArrived || distance == 0.0f)
        return m_bArrived;

    const bool bTurns = TurnTo(a_rActor, HeadingAngleFromZ(vWay), a_fFrameTime);
    const f32 step = GetStep(vWay, distance, a_fFrameTime);
    a_rActor.SetPosition(vPosition + GetHeadingVector(m_Heading.current) * step);
    return bTurns || step > 0.0f;
}

// The less he looks there, the slower he goes, and never so fast that he would walk round the point in a circle.
f32 CKPathFindingCinematicBloc::GetStep(const CKVector3& a_vWay, f32 a_fDistance, f32 a_fFrameTime) const
{
    constexpr f32 k_fStraight = 0.001f;
    const CKVector3 vAhead = GetHeadingVector(m_Heading.current);
    const f32 aside = LengthVector3(CrossVector3(a_vWay, vAhead));
    const f32 longest =
        aside > k_fStraight ? std::min(1.0f, 0.5f * m_fTurnSpeed * a_fFrameTime / aside) * a_fDistance : a_fDistance;
    return Confine(m_fWalkSpeed * a_fFrameTime * DotVector3(a_vWay, vAhead), 0.0f, longest);
}

bool CKPathFindingCinematicBloc::TurnTo(CNode& a_rActor, f32 a_fHeading, f32 a_fFrameTime)
{
    const f32 before = m_Heading.current;
    m_Heading.target = a_fHeading;
    ApproachAngle(m_Heading, a_fFrameTime);
    ShowHeading(a_rActor);
    return m_Heading.current != before;
}

void CKPathFindingCinematicBloc::ShowHeading(CNode& a_rActor) const
{
    CKMatrix facing;
    if (MakeFrameFromUpByRight(facing, m_vUp, GetHeadingVector(m_Heading.current)))
        TurnActor(a_rActor, facing);
}

void CKPathFindingCinematicBloc::PutOnGoal(CNode& a_rActor)
{
    m_bArrived = true;
    a_rActor.SetPosition(m_vGoal);
    Pages().m_pSrvDetect->NotePlaced(a_rActor);
    m_Heading.current = m_fGoalHeading;
    ShowHeading(a_rActor);
}

bool CKPathFindingCinematicBloc::IsAtEnd() const
{
    return m_bArrived && (!(m_ui8Options & k_TurnsAtEnd) || m_Heading.current == m_fGoalHeading);
}
