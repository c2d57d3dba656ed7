#include "enemies/CKHkMoveCpnt.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "world/CKPathFindingCpnt.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cmath>

// Cells that nobody can stand on, and jumps across what can't be walked.

static constexpr f32 k_fLeastTime = 0.001f;

// --- Closed cells

static constexpr f32 k_fLeastRoom = 0.01f;

static bool IsOpenCell(const CKPathFindingCpnt& a_rAgent, const CKPFPlace& a_rPlace, CKPFCell a_Cell)
{
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    const CKPFGraphNode& rNode = *rGraph.GetNode(a_rPlace.m_ui16Node);
    if (rNode.m_Area.m_Grid.Contains(a_Cell))
        return rNode.m_Area.m_Grid.IsOpen(a_Cell, a_rAgent.m_Passability);
    // Beyond the node, where a transition leads on.
    CKPFPosition beyond = {rNode.GetCellCentre(a_Cell)};
    if (!rGraph.LocateNode(beyond) || beyond.m_ui16Node == a_rPlace.m_ui16Node)
        return false;
    const CKPFGraphTransition* pTransition = rGraph.FindTransition(a_rPlace.m_ui16Node, beyond.m_ui16Node);
    return pTransition && pTransition->IsOpen() && pTransition->Accepts(a_rAgent.m_Passability) &&
           pTransition->Covers(beyond.m_vPoint);
}

// His own cell and the three others at the corner that he is nearest to.
CKVector3 CKHkMoveCpnt::ComputeGridPush(const CKVector3& a_vPosition, const CKPathFindingCpnt& a_rAgent)
{
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    CKPFPosition here = {a_vPosition, a_rAgent.m_Position.m_ui16Node};
    CKPFPlace place;
    CKVector2 vOffset;
    if (!rGraph.LocateNode(here) || !rGraph.GetCellOffset(here, place.m_Cell, vOffset))
        return {};
    place.m_ui16Node = here.m_ui16Node;
    const f32 half = CKPFCellGrid::GetHalfCellSize();
    const i32 stepX = vOffset.x < half ? -1 : 1;
    const i32 stepZ = vOffset.y < half ? -1 : 1;
    const auto isClosed = [&](i32 a_i32X, i32 a_i32Z) {
        return !IsOpenCell(a_rAgent, place, {place.m_Cell.m_i32Column + a_i32X, place.m_Cell.m_i32Row + a_i32Z});
    };
    const bool bHere = isClosed(0, 0), bX = isClosed(stepX, 0), bZ = isClosed(0, stepZ),
               bCorner = isClosed(stepX, stepZ);
    if (!bHere && !bX && !bZ && !bCorner)
        return {};

    const CKVector3 vX = {f32(stepX), 0.0f, 0.0f};
    const CKVector3 vZ = {0.0f, 0.0f, f32(stepZ)};
    if (bHere) // out, over the nearest border
    {
        CKVector3 vOut =
            !bX || !bZ ? (bX ? CKVector3() : vX) + (bZ ? CKVector3() : vZ) : (bCorner ? CKVector3() : vX + vZ);
        NormalizeVector3(vOut);
        return vOut;
    }
    const f32 toX = std::abs(half - std::abs(vOffset.x - half)); // from the borders
    const f32 toZ = std::abs(half - std::abs(vOffset.y - half));
    const f32 radius = a_rAgent.m_Passability.m_fWidth;
    const auto getStrength = [&](f32 a_fDistance)
    { return std::clamp((half - a_fDistance) / std::max(half - radius, k_fLeastRoom), 0.0f, 1.0f); };
    if (!bX && !bZ)
    {
        CKVector3 vFromCorner = vX * -toX + vZ * -toZ;
        const f32 distance = NormalizeVector3(vFromCorner);
        return vFromCorner * getStrength(distance);
    }
    CKVector3 vPush;
    if (bX)
        vPush -= vX * getStrength(toX);
    if (bZ)
        vPush -= vZ * getStrength(toZ);
    if (LengthSquaredVector3(vPush) > 1.0f)
        NormalizeVector3(vPush);
    return vPush;
}

// --- Jumps

void CKHkMoveCpnt::BeginJump(const CKMoveSubject& a_rWho, CKMoveState& a_rState) const
{
    a_rState.m_vTakeOff = a_rWho.m_rvPosition;
    a_rState.m_vLanding = a_rWho.m_rAgent.m_Waypoint.m_vPoint; // which lies on the ground
    a_rState.m_fJumpLength = DistanceXZ(a_rState.m_vTakeOff, a_rState.m_vLanding) +
                             std::abs(a_rState.m_vTakeOff.y - a_rState.m_vLanding.y) + 2.0f * m_fJumpHeight;
    a_rState.m_fJumpTime = 0.0f;
    a_rState.m_ui8JumpPhase = CKMoveState::k_Preparing;
}

void CKHkMoveCpnt::StepJump(const CKMoveSubject& a_rWho, CKMoveState& a_rState, f32 a_fFrameTime) const
{
    if (a_rState.m_ui8JumpPhase == CKMoveState::k_OnGround)
        BeginJump(a_rWho, a_rState);
    const f32 flight = std::max(m_fJumpTimePerMetre * a_rState.m_fJumpLength, k_fLeastTime);
    a_rWho.m_rvVelocity = {};
    a_rState.m_fSpeed = 0.0f;
    a_rState.m_fJumpTime += a_fFrameTime;

    if (a_rState.m_ui8JumpPhase == CKMoveState::k_Preparing)
    {
        TurnToLanding(a_rWho, a_rState, a_fFrameTime);
        a_rState.m_ui8Code = CKMoveState::k_Crouches;
        a_rState.m_fClipSpeed = 1.0f / std::max(m_fJumpPrepareTime, k_fLeastTime);
        if (a_rState.m_fJumpTime < m_fJumpPrepareTime)
            return;
        a_rState.m_fJumpTime -= std::max(m_fJumpPrepareTime, 0.0f);
        a_rState.m_ui8JumpPhase = CKMoveState::k_Rising;
    }
    if (a_rState.IsInAir())
    {
        const f32 share = std::min(a_rState.m_fJumpTime / flight, 1.0f);
        Fly(a_rWho, a_rState, share);
        a_rState.m_fClipSpeed = a_rState.m_ui8Code == CKMoveState::k_Flies
                                    ? 1.0f / std::max(m_fJumpFlightFraction * flight, k_fLeastTime)
                                    : 1.0f;
        if (share < 1.0f)
            return;
        a_rWho.m_rAgent.Update(a_rWho.m_rvPosition); // or he would begin the same jump again
        a_rState.m_fJumpTime -= flight;
        a_rState.m_ui8JumpPhase = CKMoveState::k_Landing;
    }
    const bool bOver = a_rState.m_fJumpTime >= m_fJumpLandTime;
    a_rState.m_ui8Code = bOver ? CKMoveState::k_Stands : CKMoveState::k_Lands;
    a_rState.m_fClipSpeed = bOver ? 1.0f : 1.0f / m_fJumpLandTime;
    if (bOver)
        a_rState.EndJump();
}

void CKHkMoveCpnt::Fly(const CKMoveSubject& a_rWho, CKMoveState& a_rState, f32 a_fShare) const
{
    const CKVector3 vPeak = k_vWorldUp * (std::max(a_rState.m_vTakeOff.y, a_rState.m_vLanding.y) + m_fJumpHeight);
    CubicBezierPoint(a_rWho.m_rvPosition, a_rState.m_vTakeOff, FlattenXZ(a_rState.m_vTakeOff) + vPeak,
                     FlattenXZ(a_rState.m_vLanding) + vPeak, a_rState.m_vLanding, a_fShare);
    const bool bRises = a_fShare < m_fJumpFlightFraction;
    a_rState.m_ui8JumpPhase = bRises ? CKMoveState::k_Rising : CKMoveState::k_Falling;
    a_rState.m_ui8Code = bRises ? CKMoveState::k_Flies : CKMoveState::k_ComesDown;
}

void CKHkMoveCpnt::TurnToLanding(const CKMoveSubject& a_rWho, const CKMoveState& a_rState, f32 a_fFrameTime) const
{
    const CKVector3 vWay = a_rState.m_vLanding - a_rState.m_vTakeOff;
    if (FlattenXZ(vWay) == CKVector3())
        return;
    const f32 turn = WrapAngleSigned(HeadingAngleFromZ(vWay) - a_rWho.m_rfHeading);
    const f32 step = std::min(std::abs(turn), 2.0f * m_fRunTurnRate * a_fFrameTime);
    a_rWho.m_rfHeading = WrapAnglePositive(a_rWho.m_rfHeading + std::copysign(step, turn));
}
