#include "enemies/CKHkQ4Enemy.h"

#include "core/CKAngles.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpFightZone.h"
#include "engine/CKMessages.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKGroundProbe.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cmath>

// How he moves where he doesn't walk.

// --- Places

void CKHkQ4Enemy::PlaceNode(const CKVector3& a_vFacing)
{
    if (!m_pNode)
        return;
    CKMatrix place;
    CKVector3 vFacing = FlattenXZ(a_vFacing);
    if (NormalizeVector3(vFacing) != 0.0f)
        MakeFrameFromAt(place, vFacing, k_vWorldUp);
    SetMatrixPosition(place, m_vPosition);
    m_pNode->SetModellingMatrix(place);
}

void CKHkQ4Enemy::TakePlaceOfNode(const CKVector3& a_vPosition)
{
    m_vPosition = a_vPosition;
    m_PathFinding.SetPosition(m_vPosition);
    m_pNode->UpdateWorldMatrix();
    if (const CKVector3 vFacing = FlattenXZ(m_pNode->GetWorldMatrix().at); vFacing != CKVector3())
        m_fHeading = HeadingAngleFromZ(vFacing);
}

static CKVector3 GetNearestInZone(const CKGrpFightZone* a_pZone, CKVector3 a_vPoint)
{
    constexpr CKVector3 k_vInside = {0.5f, 0.0f, 0.5f};
    if (a_pZone)
        ClampPointToBox({a_pZone->m_ZoneBox.maximum - k_vInside, a_pZone->m_ZoneBox.minimum + k_vInside}, a_vPoint,
                        a_vPoint);
    return a_vPoint;
}

void CKHkQ4Enemy::MoveToOrder(const CKMoveOrder& a_rOrder, f32 a_fFrameTime)
{
    CKMoveOrder order = a_rOrder;
    order.m_vGoal = GetNearestInZone(GetZone(), order.m_vGoal); // or he would run against its border
    GetTuning().m_Move.Step({m_vPosition, m_fHeading, m_vVelocity, m_PathFinding, m_Avoider}, m_Run.m_Move, order,
                            a_fFrameTime);
}

// Slots may lie in a rock or beyond the zone, since formations follow heroes.
void CKHkQ4Enemy::StandOnGraph()
{
    m_vPosition = GetNearestInZone(GetZone(), m_vPosition);
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    CKPFPosition here = {m_vPosition};
    if (!rGraph.LocateNode(here))
        rGraph.NearestPointInGraph(here, m_vPosition);
    if (!here.IsLocated())
        return;
    rGraph.GetNode(here.m_ui16Node)->m_Area.MoveToWalkable(here.m_vPoint, m_PathFinding.m_Passability);
    m_vPosition = rGraph.PutOnGround(here).m_vPoint;
    m_PathFinding.SetPosition(m_vPosition);
}

bool CKHkQ4Enemy::CommitPosition()
{
    if (GetState() == k_Fall)
        return false;
    const bool bStands = Super::CommitPosition();
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    if (CKPFPosition here = {m_vPosition, m_PathFinding.m_Position.m_ui16Node};
        rGraph.LocateNode(here) && rGraph.IsWalkable(here, m_PathFinding.m_Passability))
        m_Run.m_fStuckTime = 0.0f;
    if (!bStands && m_ui32Flags & k_OutOfPlay)
        m_ui32Flags |= k_HasToGo;
    // Nobody is shoved off an edge.
    const bool bFarBelow =
        m_GroundHit.m_ui32Status == CKGroundHit::k_Below && m_GroundHit.m_fDistance >= GetTuning().m_fFallThreshold;
    if (bFarBelow && GetState() != k_Move && GetState() != k_ui8NoState)
        m_vPosition = m_vPreviousPosition;
    return bStands;
}

bool CKHkQ4Enemy::IsPathBlocked(const CKVector3& a_vFrom, const CKVector3& a_vTo) const
{
    constexpr f32 k_fStepShare = 0.3f, k_fThin = 0.05f;
    MoveStepResult result;
    return Pages().m_pSrvCollision->MoveSegmentWithSlide(
               result, k_fThin, a_vFrom, a_vTo, k_fStepShare * m_GroundFilter.m_fTolerance2) != MoveStepResult::k_Free;
}

bool CKHkQ4Enemy::CanReachFormationSlot()
{
    CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    CKPFPosition here = {m_vPosition};
    CKPFPosition slot = {m_Formation.m_vPosition};
    if (!rGraph.LocateNode(here))
        return false;
    if (!rGraph.LocateNode(slot))
        rGraph.NearestPointInGraph(slot, m_Formation.m_vPosition);
    if (!slot.IsLocated() || !rGraph.CanReach(here, slot, m_PathFinding.m_Passability))
        return false;
    m_PathFinding.m_Position.m_ui16Node = here.m_ui16Node;
    return true;
}

// --- Pushed

void CKHkQ4Enemy::SlideBack(f32 a_fFrameTime)
{
    if (StepBack(a_fFrameTime))
        CommitPosition();
}

bool CKHkQ4Enemy::StepBack(f32 a_fFrameTime)
{
    if (m_Run.m_fKnockbackSpeed <= 0.0f)
        return false;
    const f32 before = m_Run.m_fKnockbackSpeed;
    m_Run.m_fKnockbackSpeed = std::max(0.0f, before - m_Run.m_fKnockbackDecel * a_fFrameTime);
    m_vPosition += m_vKnockbackDir * (0.5f * (before + m_Run.m_fKnockbackSpeed) * a_fFrameTime);
    return true;
}

void CKHkQ4Enemy::Lunge(f32 a_fFrameTime)
{
    f32 speed = 0.0f;
    GetAttack()->m_Lunge.Evaluate(m_Run.m_fLungeTime, speed);
    m_Run.m_fLungeTime += a_fFrameTime;
    m_vVelocity = GetFacing() * speed;
    m_vPosition += m_vVelocity * a_fFrameTime;
}

// --- Knocked out: up and away, until nobody sees him any more

bool CKHkQ4Enemy::StepDeathFlight(f32 a_fFrameTime)
{
    constexpr f32 k_fGravity = 10.0f, k_fStraightUp = 0.99f;
    const f32 before = m_vVelocity.y;
    m_vVelocity.y -= k_fGravity * a_fFrameTime;
    if (!IsInPicture() || m_vVelocity.y < 0.0f)
        return true;
    m_vPosition += FlattenXZ(m_vVelocity) * a_fFrameTime;
    m_vPosition.y += 0.5f * (before + m_vVelocity.y) * a_fFrameTime;
    FindGround(m_vPosition);
    if (m_GroundHit.m_ui32Status != CKGroundHit::k_Below)
        return true;
    CKVector3 vWay = m_vVelocity;
    NormalizeVector3(vWay);
    const f32 side = m_Run.m_eReaction == EnemyReaction::FromBehind ? -1.0f : 1.0f;
    CKMatrix place;
    if (std::abs(vWay.y) < k_fStraightUp)
        MakeFrameFromUpByRight(place, vWay, k_vWorldUp * side);
    SetMatrixPosition(place, m_vPosition);
    m_pNode->SetModellingMatrix(place);
    return false;
}

// --- Thrown: straight on over the ground, or after somebody

// True: something has stopped him. On the ground, k_FlightLanded tells.
bool CKHkQ4Enemy::StepFlight(f32 a_fFrameTime)
{
    constexpr f32 k_fThere = 0.2f;
    const f32 step = a_fFrameTime * GetTuning().m_fFlightSpeed;
    if (const auto* pEnemy = CastTo<CKHkEnemyBase>(m_pThrowTarget); pEnemy && pEnemy->m_ui32Flags & k_OutOfPlay)
        m_pThrowTarget = nullptr;
    if (m_pThrowTarget)
    {
        const CKVector3 vAim = GetThrowAim();
        const CKVector3 vWay = GetLevelWay(m_Run.m_vFlightStart, vAim);
        m_Run.m_vFlightStart = MoveTowards(m_Run.m_vFlightStart, vAim, step);
        if (vWay != CKVector3())
            m_Run.m_vFlightDirection = vWay;
        if (IsWithinDistance(m_Run.m_vFlightStart, vAim, k_fThere))
        {
            if (IsA<CKHkEnemyTarget>(m_pThrowTarget))
                return true;
            m_pThrowTarget = nullptr;
        }
    }
    else
        m_Run.m_vFlightStart += m_Run.m_vFlightDirection * step;
    m_vPosition = m_Run.m_vFlightStart;
    Bounce(a_fFrameTime);
    const bool bStopped = ResolveFlightPosition();
    PlaceNode(m_Run.m_vFlightDirection);
    return bStopped;
}

CKVector3 CKHkQ4Enemy::GetThrowAim() const
{
    const auto* pTarget = CastTo<CKHkBase>(m_pThrowTarget);
    const CKVector3 vPlace = pTarget && pTarget->m_pNode ? pTarget->m_pNode->GetWorldPosition() : m_vPosition;
    CKAimRequest aim = {.m_vPoint = vPlace};
    // He is thrown at the feet of somebody like him: his body flies a metre above him.
    if (IsA<CKHkEnemyBase>(m_pThrowTarget) || SendRecord(*m_pThrowTarget, k_MsgGetTargetPoint, aim) != k_Handled)
        return vPlace;
    return aim.m_vPoint;
}

// Down from the height of who has thrown him in a jump.
void CKHkQ4Enemy::Bounce(f32 a_fFrameTime)
{
    if (!m_Run.m_bBounces || m_Run.m_fBounceProgress > 1.0f)
        return;
    const CKQ4EnemyCpnt::Bounce& rBounce = GetTuning().m_Bounce;
    const CKVector3 vEnd = m_vPosition + m_Run.m_vFlightDirection * rBounce.m_fDistance;
    const CKVector3 vMiddle = (m_Run.m_vBounceStart + vEnd) * 0.5f;
    CKVector3 vPoint;
    CubicBezierPoint(vPoint, m_Run.m_vBounceStart, vMiddle + k_vWorldUp * rBounce.m_fHeight, vMiddle, vEnd,
                     m_Run.m_fBounceProgress);
    m_vPosition.y = vPoint.y;
    m_Run.m_fBounceProgress += a_fFrameTime / std::max(rBounce.m_fDuration, k_fLeastTime);
}

bool CKHkQ4Enemy::ResolveFlightPosition()
{
    constexpr f32 k_fFarAbove = 100.0f;
    constexpr u32 k_ui32NoLanding = CCollisionMeshBase::k_Water | CCollisionMeshBase::k_Ceiling | 1 << 2;
    const CKGrpFightZone* pZone = GetZone();
    if (pZone && !IsPointInBox(pZone->m_ActivationBox, m_vPosition))
    {
        m_PathFinding.SetPosition(m_vPosition);
        return true;
    }
    if (IsPathBlocked(m_vPreviousPosition, m_vPosition))
    {
        m_vPosition = m_vPreviousPosition;
        if (FindGround(m_vPosition) && !(m_GroundHit.m_pMesh->m_ui16Flags & k_ui32NoLanding))
            m_ui32Flags |= k_FlightLanded;
        m_PathFinding.SetPosition(m_vPosition);
        return true;
    }
    m_GroundFilter.m_fTolerance1 = k_fFarAbove;
    FindGround(m_vPosition);
    if (m_GroundHit.m_ui32Status == CKGroundHit::k_AboveWithin1 ||
        m_GroundHit.m_ui32Status == CKGroundHit::k_AboveWithin2)
    {
        m_GroundHit.GetWorldPoint(m_vPosition);
        m_Run.m_vFlightStart = m_vPosition;
    }
    return false;
}

// --- Dropped: in an arc to a hero who may catch him

bool CKHkQ4Enemy::StepDropFlight(f32 a_fFrameTime)
{
    constexpr f32 k_fNear = 4.0f, k_fApexShare = 0.4f, k_fShortest = 1.0f, k_fAbove = 0.2f;
    const CKQ4EnemyCpnt::Drop& rDrop = GetTuning().m_Drop;
    if (!m_Run.m_bFlightEndFixed && !FindDropEnd())
    {
        m_vKnockbackDir = GetLevelWay(m_vPosition, m_Run.m_vFlightStart);
        LosePlace("was dropped where nobody can stand");
        return true;
    }
    const CKVector3 vWay = m_Run.m_vFlightEnd - m_Run.m_vFlightStart;
    const f32 length = LengthVector3(vWay);
    const f32 duration = std::max(k_fShortest, (length + rDrop.m_fExtension) / std::max(rDrop.m_fSpeed, k_fLeastTime));
    const f32 apex = k_fApexShare * duration;
    const f32 height = rDrop.m_fHeight * (length < k_fNear ? 1.0f + (k_fNear - length) / k_fNear : 1.0f);
    const f32 peak = m_Run.m_vFlightEnd.y + height;

    m_GroundFilter.m_fTolerance1 = std::abs(m_vPosition.y - m_vPreviousPosition.y) + k_fAbove;
    const bool bGround = FindGround(m_vPosition);
    m_GroundFilter.m_fTolerance1 = k_fAbove;
    if (!bGround)
    {
        LosePlace("was dropped where there is no ground");
        return true;
    }
    m_Run.m_fFlightProgress += a_fFrameTime * m_Run.m_fFlightRate;
    const f32 progress = m_Run.m_fFlightProgress;
    const bool bBlocked = progress > apex && m_GroundHit.m_ui32Status != CKGroundHit::k_Below;
    if (progress <= duration && !bBlocked)
    {
        m_vPosition = m_Run.m_vFlightStart + vWay * (progress / duration);
        const f32 end = progress > apex ? m_Run.m_vFlightEnd.y : m_Run.m_vFlightStart.y;
        const f32 share = progress > apex ? (progress - apex) / (duration - apex) : (apex - progress) / apex;
        m_vPosition.y = end + (peak - end) * (1.0f - share * share);
        PlaceNode(vWay);
        return false;
    }
    m_vPosition = GetGroundHitPoint(m_GroundHit, m_vPosition);
    PlaceNode(vWay);
    return true;
}

// He follows whoever is to catch him, until he is near. False: nobody can stand there.
bool CKHkQ4Enemy::FindDropEnd()
{
    constexpr f32 k_fNear = 4.0f;
    const auto* pTarget = CastTo<CKHkBase>(m_pThrowTarget);
    if (!pTarget || !pTarget->m_pNode)
        return m_Run.m_fFlightProgress > 0.0f;
    const CKVector3 vTarget = pTarget->m_pNode->GetWorldPosition();
    if (m_Run.m_fFlightProgress > 0.0f && DistanceXZ(vTarget, m_vPosition) <= k_fNear)
    {
        m_Run.m_bFlightEndFixed = true;
        return true;
    }
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    CKPFPosition end = {vTarget + GetLevelWay(m_Run.m_vFlightStart, vTarget) * GetTuning().m_Drop.m_fExtension};
    if (!rGraph.LocateNode(end))
        rGraph.NearestPointInGraph(end, end.m_vPoint);
    if (!end.IsLocated() ||
        !rGraph.GetNode(end.m_ui16Node)->m_Area.MoveToWalkable(end.m_vPoint, m_PathFinding.m_Passability))
        return false;
    m_Run.m_vFlightEnd = rGraph.PutOnGround(end).m_vPoint;
    return true;
}
