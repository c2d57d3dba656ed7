#include "enemies/CKHkEnemyBase.h"

#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpFightZone.h"
#include "world/CDynamicGround.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cmath>
#include <utility>

// Where he may stand: in his zone, on the path graph, on the ground.

static constexpr f32 k_fWallDistance = 0.1f;

bool CKHkEnemyBase::CommitPosition()
{
    const bool bPlacedAnew = std::exchange(m_bPlacedAnew, false);
    if (bPlacedAnew)
        m_vPreviousPosition = m_vPosition; // there is none to go back to
    m_ui32Flags &= ~k_Fell;
    RideGround();
    if (!m_bOnMovingGround && !bPlacedAnew && m_vPosition == m_vPreviousPosition)
        return true;
    return StayInZone() && StayOnGraph() && StandOnGround(bPlacedAnew);
}

bool CKHkEnemyBase::GoBack()
{
    m_vPosition = m_vPreviousPosition;
    return false;
}

bool CKHkEnemyBase::LosePlace(const char* a_szWhy)
{
    m_ui32Flags |= k_OutOfPlay;
    m_szWhyLost = a_szWhy;
    return false;
}

// Moving ground takes him along.
void CKHkEnemyBase::RideGround()
{
    constexpr f32 k_fLift = 0.1f;
    const auto* pGround = CastTo<CDynamicGround>(m_GroundHit.m_pMesh);
    m_bOnMovingGround = m_bOnMovingGround && pGround;
    if (!m_bOnMovingGround)
        return;
    CKMatrix back;
    InvertMatrix(back, m_GroundMatrix);
    m_GroundMatrix = pGround->m_CurrentMatrix;
    m_vPosition = TransformPoint(m_GroundMatrix, TransformPoint(back, m_vPosition)) + k_vWorldUp * k_fLift;
}

bool CKHkEnemyBase::StayInZone()
{
    const CKGrpFightZone* pZone = GetZone();
    if (!pZone || IsPointInBox(pZone->m_ZoneBox, m_vPosition))
        return true;
    return IsPointInBox(pZone->m_ZoneBox, m_vPreviousPosition) ? GoBack() : LosePlace("left his zone");
}

bool CKHkEnemyBase::StayOnGraph()
{
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    CKPFPassability& rAgent = m_PathFinding.m_Passability;
    const bool bCrosses = m_PathFinding.m_ui32Result & CKPathFindingCpnt::k_Crossing;
    if (bCrosses && !CKPFPassability::IsPlain(m_PathFinding.ClassifyNextMove()))
        return true;

    const u16 node = m_PathFinding.m_Position.m_ui16Node;
    CKPFPosition before = {m_vPreviousPosition, node};
    CKPFPosition here = {m_vPosition, node};
    if (!rGraph.LocateNode(here))
        return rGraph.LocateNode(before) ? GoBack() : LosePlace("has left the path graph");
    if (here.m_ui16Node != node && node != CKPFPosition::k_ui16NoNode && !bCrosses)
    {
        const CKPFGraphTransition* pTransition = rGraph.FindTransition(node, here.m_ui16Node);
        if (!pTransition || !pTransition->IsOpen() || !pTransition->Accepts(rAgent))
            return GoBack();
    }
    if (!(m_ui32Flags & k_OffGraph) && !rGraph.IsWalkable(here, rAgent))
    {
        if (m_vPreviousPosition != m_vPosition && rGraph.LocateNode(before) && rGraph.IsWalkable(before, rAgent))
            return GoBack();
        // Somebody has closed the cell under him, or shoved him to its border: he may walk off it.
        rAgent.m_fWidth = 0.0f;
        const bool bStands = rGraph.IsWalkable(here, rAgent);
        ResetClearance();
        if (!bStands)
            return LosePlace("stands where nobody can walk");
    }
    if (!bCrosses)
        m_PathFinding.m_Position.m_ui16Node = here.m_ui16Node;
    return true;
}

bool CKHkEnemyBase::FindGround(const CKVector3& a_vPoint)
{
    Pages().m_pSrvCollision->FindGroundBelowPoints(m_GroundFilter, &m_GroundHit, &a_vPoint, 1);
    return m_GroundHit.m_ui32Status != CKGroundHit::k_None;
}

bool CKHkEnemyBase::StandOnGround(bool a_bPlacedAnew)
{
    constexpr f32 k_fAbove = 0.2f, k_fFarAbove = 2.0f, k_fStepHeight = 0.5f;
    const f32 drop = a_bPlacedAnew ? 0.0f : std::max(0.0f, m_vPreviousPosition.y - m_vPosition.y);
    m_GroundFilter.m_fTolerance1 = drop + k_fAbove;
    m_GroundFilter.m_fTolerance2 = drop + k_fFarAbove;
    FindGround(m_vPosition);
    const auto* pMoving = CastTo<CDynamicGround>(m_GroundHit.m_pMesh);
    m_bOnMovingGround = pMoving;
    if (pMoving)
        m_GroundMatrix = pMoving->m_CurrentMatrix;

    CKVector3 vGround = m_vPosition;
    m_GroundHit.GetWorldPoint(vGround);
    switch (m_GroundHit.m_ui32Status)
    {
    case CKGroundHit::k_Below:
        if (!pMoving && m_vPosition.y - vGround.y >= k_fStepHeight)
            m_ui32Flags |= k_Fell;
        m_vPosition = vGround;
        return true;
    case CKGroundHit::k_AboveWithin1:
        m_vPosition = vGround;
        return true;
    case CKGroundHit::k_AboveWithin2:
        if (pMoving)
            return StepAside(*pMoving);
        if (a_bPlacedAnew)
            m_vPosition = vGround;
        break;
    default:
        break;
    }
    return a_bPlacedAnew || SlideAlongWalls(m_vPosition, vGround);
}

// Over the edge of what he stands on, or against something high.
bool CKHkEnemyBase::SlideAlongWalls(const CKVector3& a_vWanted, const CKVector3& a_vGround)
{
    MoveStepResult result;
    const bool bGround = m_GroundHit.m_ui32Status != CKGroundHit::k_None;
    switch (Pages().m_pSrvCollision->MoveSegmentWithSlide(result, k_fWallDistance, m_vPreviousPosition, a_vWanted))
    {
    case MoveStepResult::k_Free:
        if (!bGround)
            return GoBack();
        m_vPosition = a_vGround;
        return true;
    case MoveStepResult::k_Blocked:
        return GoBack();
    default:
        m_vPosition = {result.m_vPosition.x, m_vPreviousPosition.y, result.m_vPosition.z};
        return true;
    }
}

// Something comes down on him, or rises where he stands: he gives way, from its middle to beyond its corners.
bool CKHkEnemyBase::StepAside(const CDynamicGround& a_rGround)
{
    CKBox box;
    for (std::size_t i = 0; i < a_rGround.m_aVertices.size(); ++i)
    {
        const CKVector3 vCorner = a_rGround.GetWorldVertex(static_cast<u16>(i));
        GrowBoxByPoints(box, &vCorner, 1);
    }
    const CKVector3 vMiddle = (box.minimum + box.maximum) * 0.5f;
    CKVector3 vAway = FlattenXZ(m_vPosition - vMiddle);
    if (NormalizeVector3(vAway) == 0.0f)
        vAway = {1.0f, 0.0f, 0.0f};
    const f32 radius = 0.5f * LengthVector3(FlattenXZ(box.maximum - box.minimum));
    CKVector3 vGoal = vMiddle + vAway * radius;
    vGoal.y = m_vPreviousPosition.y;
    CKVector3 vGround = m_vPosition;
    m_GroundHit.GetWorldPoint(vGround);
    const bool bMoved = SlideAlongWalls(vGoal, vGround);
    if (!bMoved || m_vPosition != vGround)
        m_GroundHit.Reset();
    return true;
}
