#include "hero/CKHkHeroBase.h"

#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "render/CNode.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>

// Heroes who walk somewhere by themselves: after their leader, as ordered, or for an owner. The move record has the
// next point of the path and the ground where it ends.

static bool IsSameDirection(const CKVector3& a_vA, const CKVector3& a_vB)
{
    constexpr f32 k_fNearly = 0.02f;
    return std::abs(a_vA.x - a_vB.x) <= k_fNearly && std::abs(a_vA.z - a_vB.z) <= k_fNearly;
}

void CKHkHeroBase::FollowLeader()
{
    const CKHkHeroBase* pLeader = GetControllingHero();
    if (!pLeader)
        return StandStill(m_vDirection);
    const f32 distance = DistanceXZ(pLeader->m_vPosition, m_vPosition);
    const f32 angle = std::abs(WrapAngleSigned(m_fHeadingAngle - pLeader->m_fHeadingAngle)) * k_fRadiansToDegrees;
    const bool bMayStay = (!m_Flags.Has(HeroMode::OffPath) || m_Flags.Has(HeroMode::RoleChanged)) &&
                          !m_Flags.HasAny(HeroState::TouchesHero, HeroAction::KeepsFollowing);
    if (bMayStay && !IsMoving() && distance < m_Tuning.m_fFollowNear &&
        (distance > m_Tuning.m_fFollowFar || angle > m_pHeroGroup->m_ui16FormationAngle * 0.5f))
        return StandStill(m_vDirection);

    const CKFormationPoint* pPoint = m_pHeroGroup->m_Formation.AssignPoint(*this);
    FollowTarget(pPoint ? pPoint->m_vPosition : m_vPosition, m_vDirection, pLeader->m_vDirection,
                 pPoint ? pLeader->m_fSpeed : 0.0f);
}

void CKHkHeroBase::StandStill(const CKVector3& a_vFacing)
{
    m_Move = {m_vPosition, m_vPosition, 0.0f};
    m_vWantedDirection = a_vFacing;
    m_ui32MoveStatus = 0;
}

void CKHkHeroBase::FollowTarget(const CKVector3& a_vTarget, const CKVector3& a_vFacing,
                                const CKVector3& a_vLeaderDirection, f32 a_fLeaderSpeed)
{
    CKVector3 vWaypoint;
    PathStep(a_vTarget, vWaypoint);
    NudgeToPath(false);
    const bool bHasWay = m_ui32MoveStatus & CKPathFindingCpnt::k_HasWaypoint;
    SteerFollower(vWaypoint, bHasWay ? a_vFacing : a_vLeaderDirection, a_fLeaderSpeed);
}

bool CKHkHeroBase::MoveToTarget(const CKVector3& a_vTarget, const CKVector3& a_vFacing, bool a_bNudge, bool a_bFinal)
{
    CKVector3 vWaypoint;
    const bool bLastWaypoint = PathStep(a_vTarget, vWaypoint);
    if (a_bNudge)
        NudgeToPath(false);
    return SteerToTarget(vWaypoint, a_vFacing, a_bFinal && bLastWaypoint) && bLastWaypoint;
}

// --- The path

// True: the waypoint is where the path ends.
bool CKHkHeroBase::PathStep(const CKVector3& a_vDestination, CKVector3& a_rvWaypoint)
{
    AllowMoves();
    const u32 before = m_ui32MoveStatus;
    m_PathFinding.SetDestination(a_vDestination);
    m_ui32MoveStatus = m_PathFinding.Update(m_vPosition);
    const bool bCrossed = before & CKPathFindingCpnt::k_Crossing;
    const bool bCrosses = m_ui32MoveStatus & CKPathFindingCpnt::k_Crossing;
    if (bCrosses && !bCrossed)
        m_fPathArriveTime = GetNow();

    if (bCrossed && m_ui32MoveStatus & CKPathFindingCpnt::k_PathLost)
        NudgeToPath(true); // to where he was crossing to
    HeadForWaypoint(a_vDestination);
    if (bCrosses)
        CrossTransition();
    else if (!m_Flags.HasAny(HeroMode::OwnerMoves, HeroAux::ActionLeads) && IsPlaceTaken(m_Move.m_vTarget))
        m_Move.m_vTarget = m_Move.m_vTargetGround = m_vPosition;
    a_rvWaypoint = m_Move.m_vTarget;
    return m_ui32MoveStatus & CKPathFindingCpnt::k_AtLastWaypoint;
}

void CKHkHeroBase::AllowMoves()
{
    m_PathFinding.m_Passability = m_PathAgent;
    if (!m_Flags.Has(HeroState::InAir))
        return;
    u8 moves = m_PathAgent.GetMoves();
    u8 row = m_ui8JumpRow;
    for (const u8 move : {CKPFPassability::k_Jump, CKPFPassability::k_DoubleJump, CKPFPassability::k_TripleJump})
    {
        row = row == k_ui8NoJump && move != CKPFPassability::k_Jump ? row : NextJumpRow(row);
        if (row == k_ui8NoJump)
            moves &= ~move;
    }
    m_PathFinding.m_Passability.SetMoves(moves);
}

void CKHkHeroBase::HeadForWaypoint(const CKVector3& a_vDestination)
{
    m_Move.m_vTarget = m_Move.m_vTargetGround = m_vPosition;
    if (!(m_ui32MoveStatus & CKPathFindingCpnt::k_HasWaypoint))
        return;
    m_Move.m_vTarget = m_PathFinding.m_Waypoint.m_vPoint;
    const CKPFPosition& rEnd = m_PathFinding.m_Destination;
    m_Move.m_vTargetGround = rEnd.m_vPoint;
    if (rEnd.m_vPoint != a_vDestination)
        GroundPointBelow(rEnd, m_Move.m_vTargetGround);
    if (m_ui32MoveStatus & CKPathFindingCpnt::k_AtLastWaypoint)
        m_Move.m_vTarget = m_Move.m_vTargetGround;
}

// Over a gap he jumps. A step that he can't climb, or a crossing that takes too long, he takes at once.
void CKHkHeroBase::CrossTransition()
{
    const u8 move = m_PathFinding.ClassifyNextMove();
    const bool bInAir = m_Flags.Has(HeroState::InAir);
    switch (move)
    {
    case CKPFPassability::k_Jump:
    case CKPFPassability::k_DoubleJump:
    case CKPFPassability::k_TripleJump:
        if (!bInAir || (m_fVerticalSpeed < 0.0f && move != CKPFPassability::k_Jump))
            StartJump(true);
        break;
    default:
        break;
    }

    CKVector3 vGround = m_Move.m_vTarget;
    if (!GroundPointBelow(m_PathFinding.m_Waypoint, vGround) || !IsStuckAtCrossing(vGround))
        return;
    if (!PlaceOnGround(m_PathFinding.m_Waypoint.m_vPoint, m_vDirection, false, true))
        m_fPathArriveTime = GetNow();
}

bool CKHkHeroBase::IsStuckAtCrossing(const CKVector3& a_vGround) const
{
    if (GetNow() - m_fPathArriveTime > m_Tuning.m_fStuckTime)
        return true;
    const u8 move = m_PathFinding.ClassifyNextMove();
    if (move != CKPFPassability::k_Walk && move != CKPFPassability::k_Drop && move != CKPFPassability::k_Step)
        return false;
    if (a_vGround.y - m_vPosition.y > m_Tuning.m_fPathJumpHeight)
        return true;
    CKVector3 vWay = FlattenXZ(a_vGround - m_vPosition);
    NormalizeVector3(vWay);
    return !IsControlled() && !m_Flags.Has(HeroState::InAir) && m_Flags.Has(HeroBehaviour::AgainstWall) &&
           !IsSameDirection(vWay, m_vDirection);
}

// Somebody else is going there, or a player's hero stands there. From afar that doesn't matter yet.
bool CKHkHeroBase::IsPlaceTaken(const CKVector3& a_vPlace) const
{
    if (!IsWithinDistanceXZ(a_vPlace, m_vPosition, m_Tuning.m_fFollowFar))
        return false;
    return std::ranges::any_of(m_pHeroGroup->GetAllHeroes(),
                               [&](const CKHeroAccess* pAccess)
                               {
                                   const CKHkHeroBase& rOther = pAccess->Self();
                                   if (&rOther == this || rOther.IsSuspended())
                                       return false;
                                   if (rOther.IsControlled())
                                       return IsWithinDistanceXZ(rOther.m_vPosition, a_vPlace,
                                                                 rOther.m_fCollisionRadiusNow +
                                                                     m_Tuning.m_fCollisionRadius);
                                   const CKVector3 vApart = rOther.m_Move.m_vTarget - a_vPlace;
                                   return std::max(std::abs(vApart.x), std::abs(vApart.z)) < m_Tuning.m_fCrowdRadius;
                               });
}

// --- The way there

// The speed at which he catches up.
f32 CKHkHeroBase::GetHurrySpeed(bool a_bUnseenOnly) const
{
    constexpr f32 k_fFastest = 1000.0f;
    const CKHeroSpeedRow& rRow = m_aSpeedRows[SpeedLevelFor(k_fFastest)];
    return a_bUnseenOnly && IsSeen() ? rRow.m_afSpeeds.front() : rRow.m_fTopSpeed;
}

bool CKHkHeroBase::StandsFacing(const CKVector3& a_vFacing) const
{
    return !IsMoving() && IsSameDirection(m_vDirection, a_vFacing);
}

// With his leader's speed, and faster the farther he is behind.
void CKHkHeroBase::SteerFollower(const CKVector3& a_vWaypoint, const CKVector3& a_vFacing, f32 a_fLeaderSpeed)
{
    const f32 distance = DistanceXZ(m_Move.m_vTargetGround, m_vPosition);
    const bool bInAir = m_Flags.Has(HeroState::InAir);
    const bool bCrosses = (m_ui32MoveStatus & (CKPathFindingCpnt::k_Crossing | CKPathFindingCpnt::k_NoRoute)) ==
                          CKPathFindingCpnt::k_Crossing;
    const f32 top = GetHurrySpeed(!bCrosses);
    const f32 base = bInAir ? top : a_fLeaderSpeed;
    CKVector3 vWay = FlattenXZ(a_vWaypoint - m_vPosition);
    if (NormalizeVector3(vWay) == 0.0f)
        vWay = m_vDirection;
    if (distance >= m_Tuning.m_fCatchUpDistance)
    {
        const f32 range = m_Tuning.m_fCatchUpRange / (base + 1.0f);
        const f32 share = distance < range ? distance / range : 1.0f;
        m_Move.m_fWantedSpeed = std::min(base + std::max(top - base, 0.0f) * share, top);
        m_vWantedDirection = vWay;
    }
    else if (bInAir || (base != 0.0f && m_fSpeed != 0.0f))
    {
        const bool bPassed = DotVector3(vWay, m_vDirection) < 0.0f;
        const bool bNear = distance < m_Tuning.m_fCatchUpDistance * 0.5f;
        const f32 time = GetFrameTime();
        const f32 slower = bPassed && time > 0.0f ? distance / time : m_Tuning.m_fFollowSlowDown;
        m_Move.m_fWantedSpeed = bPassed || bNear ? std::max(m_Tuning.m_fFollowMinSpeed, base - slower) : base;
        m_vWantedDirection = bPassed || bNear ? m_vDirection : vWay;
    }
    else
    {
        m_Move.m_fWantedSpeed = 0.0f;
        m_vWantedDirection = IsMoving() ? m_vDirection : a_vFacing;
    }
    PushAwayFromTarget();
}

bool CKHkHeroBase::SteerToTarget(const CKVector3& a_vWaypoint, const CKVector3& a_vFacing, bool a_bFinal)
{
    constexpr f32 k_fThere = 0.01f;
    const CKVector3 vRest = FlattenXZ(m_Move.m_vTargetGround - m_vPosition);
    const f32 distance = LengthVector3(vRest);
    if (distance <= m_Tuning.m_fArriveRadius)
    {
        m_Move.m_fWantedSpeed = 0.0f;
        m_vPushB = MoveTowards({}, vRest, GetFrameTime() * m_Tuning.m_fCorrectionSpeed);
        m_vWantedDirection = IsMoving() ? m_vDirection : a_vFacing;
    }
    else
    {
        const bool bSlow = a_bFinal && distance <= m_Tuning.m_fArriveSlowRadius;
        m_Move.m_fWantedSpeed = bSlow ? m_Tuning.m_fFollowMinSpeed : GetHurrySpeed(a_bFinal);
        m_vWantedDirection = FlattenXZ(a_vWaypoint - m_vPosition);
        if (NormalizeVector3(m_vWantedDirection) == 0.0f)
            m_vWantedDirection = m_vDirection;
    }
    return a_bFinal && distance < k_fThere && StandsFacing(a_vFacing);
}

bool CKHkHeroBase::SteerToPoint(const CKVector3& a_vPoint, f32 a_fSpeed)
{
    CKVector3 vWay = FlattenXZ(a_vPoint - m_vPosition);
    const f32 distance = NormalizeVector3(vWay);
    if (distance > 0.0f)
    {
        m_vDirection = m_vWantedDirection = vWay;
        m_fHeadingAngle = HeadingAngle(vWay);
    }
    m_fSpeed = m_Move.m_fWantedSpeed = a_fSpeed;
    const f32 step = a_fSpeed * GetFrameTime();
    if (distance <= step)
    {
        if (!PlaceOnGround(a_vPoint, m_vDirection, false, true))
            PlaceOnGround(a_vPoint, m_vDirection);
        m_Move.m_fWantedSpeed = 0.0f;
        return true;
    }
    if (m_Flags.Has(HeroBehaviour::NoCollision))
        m_vPushB.y = (a_vPoint.y - m_vPosition.y) * step / distance;
    return false;
}

// He steps aside for the hero who runs into him.
void CKHkHeroBase::PushAwayFromTarget()
{
    const auto* pOther = CastTo<CKHkHeroBase>(m_pContactObject);
    if (!pOther || !m_Flags.Has(HeroState::TouchesHero))
        return;
    const CKVector3 vOthers = FlattenXZ(pOther->m_vDisplacement);
    const CKVector3 vOwn = FlattenXZ(m_vDisplacement);
    const bool bOtherMoves = vOthers != CKVector3();
    const bool bBlocked = m_Flags.HasAny(HeroState::TouchesWall, HeroMode::PutOnPath);
    const f32 length =
        std::min(LengthVector3(bOtherMoves ? vOthers : vOwn), GetFrameTime() * m_Tuning.m_fCorrectionSpeed);
    CKVector3 vAside = bOtherMoves ? vOthers : bBlocked ? vOwn : m_vDirection;
    RotateAboutY(vAside, k_fPi * 0.5f);
    if (DotVector3(vAside, pOther->m_vPosition - m_vPosition) > 0.0f)
        vAside = -vAside;
    m_vPushB = vAside * length;
}

// --- Back again

// Something pushes him back from his path, or he has lost it in the midst of a crossing (forced): he is put onto it,
// and his model follows. Far over a crossing it hops.
void CKHkHeroBase::NudgeToPath(bool a_bForced)
{
    constexpr f32 k_fBackwards = -0.70710678f;
    const auto leadsBack = [this](const CKVector3& a_vMove)
    {
        CKVector3 vMove = FlattenXZ(a_vMove);
        NormalizeVector3(vMove);
        return DotVector3(vMove, m_vDirection) <= k_fBackwards;
    };
    if (!a_bForced && (m_Flags.HasAny(HeroMode::RoleChanged, HeroMode::NodeOffset) ||
                       !m_Flags.HasAny(HeroState::TouchesThing, HeroState::TouchesHero) ||
                       !(m_ui32MoveStatus & CKPathFindingCpnt::k_HasWaypoint) ||
                       !(leadsBack(m_vDisplacement) || leadsBack(m_vPushA))))
        return;

    CKPFPosition place = {m_Move.m_vTarget, m_PathFinding.m_Position.m_ui16Node};
    CKVector3 vGround;
    if (!LocateWalkable(place, m_PathAgent, false) || !GroundPointBelow(place, vGround))
        return;
    CKVector3 vWay = FlattenXZ(vGround - m_vPosition);
    const f32 distance = NormalizeVector3(vWay);
    if (distance == 0.0f)
        return;
    const CKVector3 vSeen = m_pNode ? m_pNode->GetWorldPosition() : vGround;
    PlaceOnGround(vGround, vWay);
    if (m_Flags.Has(HeroMode::OwnerPlaces) || !m_pNode || (!a_bForced && m_Flags.Has(HeroMode::OwnerMoves)))
        return; // whoever leads him wants him there
    m_vNodeOffset = vSeen - m_vPosition;
    m_Flags.Set(HeroMode::NodeOffset);
    if (a_bForced && LengthVector3(m_vNodeOffset) > m_Tuning.m_fNudgeJumpDistance)
        StartJump(true);
}

// Paths lead through gates, and one may have closed between him and his leader: he runs against it for ever. Or there
// is no way to where his leader has gone.
void CKHkHeroBase::NoticeClosedWay()
{
    constexpr f32 k_fPatience = 5.0f, k_fHeadway = 1.0f, k_fLeftBehind = 16.0f;
    const CKHkHeroBase* pLeader = GetControllingHero();
    const bool bRests = m_Move.m_fWantedSpeed == 0.0f &&
                        (!pLeader || IsWithinDistanceXZ(pLeader->m_vPosition, m_vPosition, k_fLeftBehind));
    const bool bGetsOn = bRests || DistanceXZ(m_vPosition, m_vHeadway) > k_fHeadway;
    if (bGetsOn || m_fHeadwayTime == k_fNoTime)
    {
        m_vHeadway = m_vPosition;
        m_fHeadwayTime = GetNow();
    }
    else if (GetNow() - m_fHeadwayTime > k_fPatience)
        m_Flags.Set(HeroBehaviour::Lost);
}

// Who has fallen off the world comes back behind the camera, once nobody sees him. If nobody gets from there to his
// leader, as through a closed door, he comes to him.
bool CKHkHeroBase::RecoverLostFollower(bool a_bReleaseFromOwner, bool a_bKeepMovementRow)
{
    if (m_eControl == HeroControl::Follow && m_Flags.Has(HeroBehaviour::NoGround) && !m_Flags.Has(HeroMode::Attached))
        m_Flags.Set(HeroBehaviour::Lost);
    if (!m_Flags.Has(HeroBehaviour::Lost) || IsSeen())
        return false;
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    const CKHeroAccess* pLeader = m_pHeroGroup->GetLeader();
    CKPFPosition behind = {rCamera.m_vEye - rCamera.m_vAt}, there = {pLeader ? pLeader->GetPosition() : m_vPosition};
    CKVector3 vPlace = behind.m_vPoint;
    if (pLeader && pLeader != this && LocateWalkable(there, m_PathAgent, false) &&
        !(LocateWalkable(behind, m_PathAgent, false) &&
          Pages().m_pSrvPathFinding->CanReach(behind, there, m_PathAgent)))
        vPlace = there.m_vPoint;
    const bool bPlaced = PlaceOnGround(vPlace, m_vDirection, a_bReleaseFromOwner, true, a_bKeepMovementRow);
    m_Flags.Set(HeroBehaviour::Lost, !bPlaced);
    return bPlaced;
}
