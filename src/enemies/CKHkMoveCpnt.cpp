#include "enemies/CKHkMoveCpnt.h"

#include "core/CKAngles.h"
#include "core/CKApproach.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "world/CKPathFindingCpnt.h"
#include "world/CKSrvAvoidance.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkMoveCpnt> s_Descriptor;

void CKHkMoveCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fRadius, m_fAvoidRadius, m_fSlowAnimSpeed, m_fFastAnimSpeed, m_fTurnAnimSpeed);
    a_rIo.Fields(m_fRunSpeed, m_fJogSpeed, m_fWalkSpeed, m_fRunAccel, m_fJogAccel, m_fWalkAccel);
    a_rIo.Fields(m_fRunTurnRate, m_fJogTurnRate, m_fWalkTurnRate, m_fStandThreshold, m_fJogThreshold);
    a_rIo.Fields(m_fFastTurnLimit, m_fSlowTurnLimit, m_fArrivalRadius, m_fRunDistance, m_fRepathDistance);
    a_rIo.Fields(m_fGridWeight, m_fCrowdWeight, m_fGoalWeight);
    a_rIo.Fields(m_fJumpPrepareTime, m_fJumpLandTime, m_fJumpTimePerMetre, m_fJumpHeight, m_fJumpFlightFraction);
}

// --- A step

static CKVector3 GetHeadingWay(f32 a_fHeading)
{
    return {std::sin(a_fHeading), 0.0f, std::cos(a_fHeading)};
}

static bool CrossesByJump(const CKPathFindingCpnt& a_rAgent)
{
    return a_rAgent.m_ui32Result & CKPathFindingCpnt::k_Crossing &&
           !CKPFPassability::IsPlain(a_rAgent.ClassifyNextMove());
}

static bool FollowsPath(const CKPathFindingCpnt& a_rAgent)
{
    constexpr u32 k_ui32Any =
        CKPathFindingCpnt::k_HasWaypoint | CKPathFindingCpnt::k_NoRoute | CKPathFindingCpnt::k_AtLastWaypoint;
    return (a_rAgent.m_ui32Result & k_ui32Any) == CKPathFindingCpnt::k_HasWaypoint;
}

void CKHkMoveCpnt::Step(const CKMoveSubject& a_rWho, CKMoveState& a_rState, const CKMoveOrder& a_rOrder,
                        f32 a_fFrameTime) const
{
    if (a_rState.m_ui8JumpPhase == CKMoveState::k_OnGround)
        FindWay(a_rWho, a_rOrder);
    if (a_rOrder.m_bMayJump && (a_rState.m_ui8JumpPhase != CKMoveState::k_OnGround || CrossesByJump(a_rWho.m_rAgent)))
        StepJump(a_rWho, a_rState, a_fFrameTime);
    else
        Walk(a_rWho, a_rState, a_rOrder, a_fFrameTime);
}

// As long as nothing stands between him and his goal, he just goes there.
void CKHkMoveCpnt::FindWay(const CKMoveSubject& a_rWho, const CKMoveOrder& a_rOrder)
{
    CKPathFindingCpnt& rAgent = a_rWho.m_rAgent;
    rAgent.SetDestination(a_rOrder.m_vGoal);
    const bool bStraightOn = rAgent.m_ui32Result & CKPathFindingCpnt::k_AtLastWaypoint;
    if (!bStraightOn || rAgent.m_ui32Result & CKPathFindingCpnt::k_Crossing || a_rOrder.m_bSearchesAnew)
        rAgent.Update(a_rWho.m_rvPosition);
}

void CKHkMoveCpnt::Walk(const CKMoveSubject& a_rWho, CKMoveState& a_rState, const CKMoveOrder& a_rOrder,
                        f32 a_fFrameTime) const
{
    constexpr f32 k_fHardlyMoves = 0.5f;
    CKPathFindingCpnt& rAgent = a_rWho.m_rAgent;
    const bool bFollows = FollowsPath(rAgent);
    const CKVector3 vGridPush = ComputeGridPush(a_rWho.m_rvPosition, rAgent);
    const CKVector3& vEnd = rAgent.m_Destination.IsLocated() ? rAgent.m_Destination.m_vPoint : a_rOrder.m_vGoal;
    const CKVector3 vWay = FlattenXZ((bFollows ? rAgent.m_Waypoint.m_vPoint : vEnd) - a_rWho.m_rvPosition);
    const f32 distance = LengthVector3(vWay);
    const bool bArrives = !bFollows && distance <= m_fArrivalRadius;
    const CKVector3 vPull = vWay * (bArrives ? 1.0f / m_fArrivalRadius : 1.0f / std::max(distance, k_fHardlyMoves));

    CKVector3 vWish = vGridPush * m_fGridWeight + vPull * m_fGoalWeight;
    if (!bFollows || distance >= m_fArrivalRadius)
        vWish += GiveWay(a_rWho.m_rAvoider, vPull) * m_fCrowdWeight;
    f32 wish = LengthVector3(vWish);
    if (wish > 1.0f)
        vWish *= 1.0f / std::exchange(wish, 1.0f);
    if (wish < k_fHardlyMoves && vGridPush != CKVector3() && distance > m_fRepathDistance)
        rAgent.Update(a_rWho.m_rvPosition);
    if (bArrives && DotVector3(vWish, GetHeadingWay(a_rWho.m_rfHeading)) <= 0.0f)
        wish = 0.0f; // near enough, and it lies behind him
    const bool bFaces = bArrives || wish <= m_fStandThreshold;
    Move(a_rWho, a_rState,
         {.m_vWish = vWish,
          .m_fWish = wish,
          .m_fDistance = distance,
          .m_fHeading = HeadingAngleFromZ(bFaces ? a_rOrder.m_vFacing : vWish),
          .m_ui32Gait = a_rOrder.m_ui32Gait,
          .m_fFrameTime = a_fFrameTime});
}

// Pushed from the front, he steps aside as well: two who meet head-on would otherwise stand for ever.
CKVector3 CKHkMoveCpnt::GiveWay(const CKAvoider& a_rAvoider, const CKVector3& a_vWanted)
{
    const CKVector3 vPush = FlattenXZ(a_rAvoider.m_vPush);
    const f32 against = std::max(0.0f, -DotVector3(vPush, a_vWanted));
    return vPush + CrossVector3(a_vWanted, k_vWorldUp) * against;
}

// --- Speeds

// Whoever has to turn far goes slowly until he has.
CKHkMoveCpnt::Pace CKHkMoveCpnt::GetPace(const Wish& a_rWish, f32 a_fSpeed, f32 a_fTurn) const
{
    constexpr f32 k_fAbout = 0.05f;
    const Pace walk = {m_fWalkSpeed, m_fWalkAccel, m_fWalkTurnRate};
    const Pace jog = {m_fJogSpeed, m_fJogAccel, m_fJogTurnRate};
    const Pace run = {m_fRunSpeed, m_fRunAccel, m_fRunTurnRate};
    const bool bSlow = a_fSpeed <= m_fWalkSpeed + k_fAbout;
    Pace pace = walk;
    f32 fastest = m_fWalkSpeed;
    if (a_rWish.m_ui32Gait == CKMoveOrder::k_Jog)
    {
        pace = bSlow ? walk : jog;
        fastest = m_fJogSpeed;
    }
    else if (a_rWish.m_ui32Gait == CKMoveOrder::k_Run)
    {
        pace = !bSlow && a_fSpeed <= m_fJogSpeed + k_fAbout ? jog : run;
        fastest = a_rWish.m_fDistance > m_fRunDistance ? m_fRunSpeed : m_fJogSpeed;
    }
    const bool bHurries = a_rWish.m_fWish > m_fJogThreshold && a_fTurn <= (bSlow ? m_fSlowTurnLimit : m_fFastTurnLimit);
    pace.m_fSpeed = a_rWish.m_fWish <= m_fStandThreshold ? 0.0f : bHurries ? fastest : m_fWalkSpeed;
    return pace;
}

u8 CKHkMoveCpnt::ClassifyTurn(f32 a_fTurn)
{
    constexpr f32 k_fEighth = k_fPi / 4.0f;
    const f32 turn = std::abs(a_fTurn);
    if (turn < k_fEighth)
        return CKMoveState::k_TurnsALittle;
    if (turn > 3.0f * k_fEighth)
        return CKMoveState::k_TurnsAbout;
    return a_fTurn > 0.0f ? CKMoveState::k_TurnsLeft : CKMoveState::k_TurnsRight;
}

void CKHkMoveCpnt::Move(const CKMoveSubject& a_rWho, CKMoveState& a_rState, const Wish& a_rWish) const
{
    constexpr f32 k_fThere = 0.01f; // radians
    const f32 turn = WrapAngleSigned(a_rWish.m_fHeading - a_rWho.m_rfHeading);
    const Pace pace = GetPace(a_rWish, a_rState.m_fSpeed, std::abs(turn));
    const f32 step = std::min(std::abs(turn), pace.m_fTurnRate * a_rWish.m_fFrameTime);
    a_rWho.m_rfHeading = WrapAnglePositive(a_rWho.m_rfHeading + std::copysign(step, turn));

    const CKVector3 vAhead = GetHeadingWay(a_rWho.m_rfHeading);
    const bool bMoves = a_rWish.m_fWish > 0.0f && DotVector3(vAhead, a_rWish.m_vWish) > 0.0f;
    const f32 before = a_rState.m_fSpeed;
    a_rState.m_fSpeed = bMoves ? MoveTowards(before, pace.m_fSpeed, pace.m_fAccel * a_rWish.m_fFrameTime) : 0.0f;
    a_rWho.m_rvVelocity = vAhead * a_rState.m_fSpeed;
    a_rWho.m_rvPosition += vAhead * (0.5f * (before + a_rState.m_fSpeed) * a_rWish.m_fFrameTime);

    if (a_rState.m_fSpeed > 0.0f && before == 0.0f)
    {
        a_rState.m_ui8Code = CKMoveState::k_SetsOff;
        a_rState.m_fClipSpeed = 1.0f;
    }
    else if (a_rState.m_fSpeed > 0.0f)
    {
        const bool bRuns = a_rState.m_fSpeed > m_fJogSpeed;
        a_rState.m_ui8Code = bRuns ? CKMoveState::k_Runs : CKMoveState::k_Walks;
        a_rState.m_fClipSpeed = a_rState.m_fSpeed / (bRuns ? m_fFastAnimSpeed : m_fSlowAnimSpeed);
    }
    else
    {
        const bool bTurns = std::abs(turn) > k_fThere;
        a_rState.m_ui8Code = bTurns ? ClassifyTurn(turn) : u8(CKMoveState::k_Stands);
        a_rState.m_fClipSpeed = bTurns ? pace.m_fTurnRate / m_fTurnAnimSpeed : 1.0f;
    }
}
