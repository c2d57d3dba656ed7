#include "world/CKSrvPathFinding.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <unordered_set>

static const CKClassDescriptor<CKSrvPathFinding> s_Descriptor;

constexpr u32 k_ui32SlotFrames = 60;

CKSrvPathFinding::CKSrvPathFinding()
{
    Pages().m_pSrvPathFinding = this;
}

CKSrvPathFinding::~CKSrvPathFinding()
{
    Pages().m_pSrvPathFinding = nullptr;
}

void CKSrvPathFinding::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apNodes);
    a_rIo.Counted<u32>(m_apTransitions);
    a_rIo.Fields(m_fCellSize);
    if (!a_rIo.IsReading())
        return;
    std::unordered_set<const CKPFGraphNode*> listed; // a search makes room for the cells of every entry
    for (CKPFGraphNode*& rpNode : m_apNodes)
        if (!listed.insert(rpNode).second)
            rpNode = nullptr;
    if (!std::isnormal(m_fCellSize) || m_fCellSize < 0.0f)
    {
        a_rIo.MarkDamaged("has cells without a size");
        m_fCellSize = 1.0f;
    }
    CKPFCellGrid::SetCellSize(m_fCellSize);
}

void CKSrvPathFinding::Unload()
{
    m_apNodes.clear();
    m_apTransitions.clear();
    m_aSlots = {};
}

void CKSrvPathFinding::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    for (Slot& rSlot : m_aSlots)
        if (rSlot.m_ui32FramesLeft != 0)
            --rSlot.m_ui32FramesLeft;
}

u16 CKSrvPathFinding::GetNodeCount() const
{
    return static_cast<u16>(std::min<std::size_t>(m_apNodes.size(), CKPFPosition::k_ui16NoNode));
}

CKPFGraphNode* CKSrvPathFinding::GetNode(u16 a_ui16Node) const
{
    CKPFGraphNode* pNode = a_ui16Node < GetNodeCount() ? m_apNodes[a_ui16Node] : nullptr;
    return pNode && pNode->IsPresent() && pNode->m_Area.m_Grid.GetCellCount() != 0 ? pNode : nullptr;
}

const CKPFGraphNode* CKSrvPathFinding::GetPassableNode(u16 a_ui16Node) const
{
    const CKPFGraphNode* pNode = GetNode(a_ui16Node);
    return pNode && pNode->IsPassable() ? pNode : nullptr;
}

CKPFGraphTransition* CKSrvPathFinding::FindTransition(u16 a_ui16From, u16 a_ui16To) const
{
    if (a_ui16To == CKPFPosition::k_ui16NoNode)
        return nullptr;
    // Two nodes may have several doors between them: an open one counts first.
    CKPFGraphTransition* pFound = nullptr;
    for (CKPFGraphTransition* pTransition : m_apTransitions)
        if (pTransition && pTransition->IsPresent() && pTransition->GetOtherNode(a_ui16From) == a_ui16To &&
            (!pFound || (!pFound->IsOpen() && pTransition->IsOpen())))
            pFound = pTransition;
    return pFound;
}

bool CKSrvPathFinding::LocateNode(CKPFPosition& a_rPosition) const
{
    if (IsInCachedNode(a_rPosition))
        return true;
    a_rPosition.m_ui16Node = CKPFPosition::k_ui16NoNode;
    f32 highest = -CKBox::k_fLargest;
    for (u16 i = 0; i < GetNodeCount(); ++i)
    {
        const CKPFGraphNode* pNode = GetNode(i);
        if (pNode && pNode->Contains(a_rPosition.m_vPoint) && pNode->m_Box.minimum.y > highest)
        {
            highest = pNode->m_Box.minimum.y;
            a_rPosition.m_ui16Node = i;
        }
    }
    return a_rPosition.IsLocated();
}

bool CKSrvPathFinding::IsInCachedNode(const CKPFPosition& a_rPosition) const
{
    const CKPFGraphNode* pNode = GetNode(a_rPosition.m_ui16Node);
    return pNode && pNode->Contains(a_rPosition.m_vPoint);
}

void CKSrvPathFinding::NearestPointInGraph(CKPFPosition& a_rNearest, const CKVector3& a_vPoint) const
{
    constexpr CKVector3 k_vInside = {0.01f, 0.01f, 0.01f};
    CKPFPosition best = {a_vPoint};
    f32 shortest = CKBox::k_fLargest;
    for (u16 i = 0; i < GetNodeCount(); ++i)
    {
        const CKPFGraphNode* pNode = GetNode(i);
        if (!pNode)
            continue;
        CKVector3 vPoint;
        ClampPointToBox({pNode->m_Box.maximum - k_vInside, pNode->m_Box.minimum + k_vInside}, a_vPoint, vPoint);
        if (const f32 distance = DistanceVector3(vPoint, a_vPoint); distance < shortest)
        {
            shortest = distance;
            best.Assign(vPoint, i);
        }
    }
    a_rNearest = best;
}

bool CKSrvPathFinding::SnapToGround(CKPFPosition& a_rPosition) const
{
    const bool bLocated = LocateNode(a_rPosition);
    const u16 node = a_rPosition.m_ui16Node;
    CKVector3 vProbe = a_rPosition.m_vPoint;
    if (bLocated)
        vProbe.y = GetNode(node)->m_Box.maximum.y;

    CKGroundHit hit;
    Pages().m_pSrvCollision->FindGroundBelowPoints({}, &hit, &vProbe, 1);
    if (!hit.m_pMesh)
        return false;
    hit.GetWorldPoint(a_rPosition.m_vPoint);
    return LocateNode(a_rPosition) && (!bLocated || a_rPosition.m_ui16Node == node);
}

CKPFPosition CKSrvPathFinding::PutOnGround(const CKPFPosition& a_rPosition) const
{
    CKPFPosition snapped = a_rPosition;
    return SnapToGround(snapped) ? snapped : a_rPosition;
}

CKPFPlace CKSrvPathFinding::GetPlace(const CKPFPosition& a_rPosition) const
{
    const CKPFGraphNode* pNode = GetNode(a_rPosition.m_ui16Node);
    return pNode ? CKPFPlace{a_rPosition.m_ui16Node, pNode->m_Area.GetNearestCell(a_rPosition.m_vPoint)} : CKPFPlace{};
}

CKPFPosition CKSrvPathFinding::GetCentre(const CKPFPlace& a_rPlace) const
{
    const CKPFGraphNode* pNode = GetNode(a_rPlace.m_ui16Node);
    return pNode ? CKPFPosition{pNode->GetCellCentre(a_rPlace.m_Cell), a_rPlace.m_ui16Node} : CKPFPosition{};
}

bool CKSrvPathFinding::GetCellOffset(const CKPFPosition& a_rPosition, CKPFCell& a_rCell, CKVector2& a_rvOffset) const
{
    const CKPFGraphNode* pNode = GetNode(a_rPosition.m_ui16Node);
    if (!pNode)
        return false;
    a_rCell = pNode->m_Area.GetNearestCell(a_rPosition.m_vPoint);
    const f32 half = CKPFCellGrid::GetHalfCellSize();
    const CKVector3 vFromCentre = a_rPosition.m_vPoint - pNode->GetCellCentre(a_rCell);
    a_rvOffset = {half + std::clamp(vFromCentre.x, -half, half), half + std::clamp(vFromCentre.z, -half, half)};
    return true;
}

bool CKSrvPathFinding::IsWalkable(const CKPFPosition& a_rPosition, const CKPFPassability& a_rAgent) const
{
    CKPFGraphNode* pNode = GetNode(a_rPosition.m_ui16Node);
    if (!pNode || !pNode->IsPassable())
        return false;
    SetPathAgentKind(a_rAgent.GetKinds());
    pNode->m_Area.m_Grid.SetIgnoreBlocked(!a_rAgent.AvoidsBlocked());
    return pNode->m_Area.IsWalkable(a_rPosition.m_vPoint, a_rAgent);
}

void CKSrvPathFinding::BlockCellAt(CKPFPosition& a_rPosition, bool a_bOn)
{
    if (LocateNode(a_rPosition))
        GetNode(a_rPosition.m_ui16Node)->m_Area.m_Grid.SetCellBlocked(GetPlace(a_rPosition).m_Cell, a_bOn);
}

void CKSrvPathFinding::BlockPathAreaAt(const CKVector3& a_vPoint, f32 a_fHalfSize, bool a_bOn)
{
    CKPFPosition position = {a_vPoint};
    const CKVector3 vReach = {a_fHalfSize, 0.0f, a_fHalfSize};
    if (LocateNode(position))
        GetNode(position.m_ui16Node)->m_Area.MarkCellsInRectangle(a_vPoint - vReach, a_vPoint + vReach, a_bOn);
}

void CKSrvPathFinding::MarkCellsInRectangle(u16 a_ui16Node, const CKVector3& a_vA, const CKVector3& a_vB, bool a_bOn)
{
    for (u16 i = 0; i < GetNodeCount(); ++i)
        if (CKPFGraphNode* pNode = GetNode(i);
            pNode && (i == a_ui16Node || pNode->Contains(a_vA) || pNode->Contains(a_vB)))
            pNode->m_Area.MarkCellsInRectangle(a_vA, a_vB, a_bOn);
}

bool CKSrvPathFinding::FindPath(const CKPFPosition& a_rFrom, const CKPFPosition& a_rTo, const CKPFPassability& a_rAgent,
                                CKPFPath& a_rPath)
{
    return m_Search.Find(a_rFrom, a_rTo, a_rAgent, a_rPath);
}

CKPFPosition CKSrvPathFinding::GetPathEnd(const CKPFPosition& a_rTo, const CKPFPassability& a_rAgent) const
{
    const CKPFGraphNode* pNode = GetNode(a_rTo.m_ui16Node);
    const auto cell = pNode ? pNode->m_Area.FindNearestOpenCell(a_rTo.m_vPoint, a_rAgent) : std::nullopt;
    if (!cell)
        return {a_rTo.m_vPoint};
    if (*cell == pNode->m_Area.GetNearestCell(a_rTo.m_vPoint))
        return a_rTo;
    return {pNode->m_Area.GetCellCentre(*cell, a_rTo.m_vPoint.y), a_rTo.m_ui16Node};
}

bool CKSrvPathFinding::CanReach(CKPFPosition& a_rFrom, CKPFPosition& a_rTo, const CKPFPassability& a_rAgent)
{
    LocateNode(a_rFrom);
    LocateNode(a_rTo);
    return FindPath(a_rFrom, a_rTo, a_rAgent, m_Path);
}

u8 CKSrvPathFinding::StartSearch(CKPFPosition a_From, CKPFPosition a_To, const CKPFPassability& a_rAgent)
{
    const auto it = std::ranges::find(m_aSlots, 0u, &Slot::m_ui32FramesLeft);
    if (it == m_aSlots.end())
        return k_ui8NoSlot;
    it->m_ui32FramesLeft = k_ui32SlotFrames;
    it->m_aWaypoints.clear();
    if (CanReach(a_From, a_To, a_rAgent))
    {
        it->m_aWaypoints.push_back(GetPathEnd(a_To, a_rAgent));
        for (std::size_t i = m_Path.size() - 1; i-- > 0;)
            if (m_Path[i] != GetPlace(a_From))
                it->m_aWaypoints.push_back(GetCentre(m_Path[i]));
    }
    return static_cast<u8>(it - m_aSlots.begin());
}

CKSrvPathFinding::WaypointCode CKSrvPathFinding::NextWaypoint(u8 a_ui8Slot, CKVector3& a_rvWaypoint,
                                                              const CKVector3& a_vPosition)
{
    if (a_ui8Slot >= k_ui8SlotCount || m_aSlots[a_ui8Slot].m_ui32FramesLeft == 0)
        return k_End;
    auto& [raWaypoints, rFramesLeft] = m_aSlots[a_ui8Slot];
    while (!raWaypoints.empty() &&
           IsWithinDistanceXZ(raWaypoints.back().m_vPoint, a_vPosition, CKPFCellGrid::GetHalfCellSize()))
        raWaypoints.pop_back();
    if (raWaypoints.empty() || !GetNode(raWaypoints.back().m_ui16Node))
    {
        rFramesLeft = 0;
        return k_End;
    }
    rFramesLeft = k_ui32SlotFrames;
    a_rvWaypoint = PutOnGround(raWaypoints.back()).m_vPoint;
    return raWaypoints.size() == 1 ? k_LastWaypoint : k_Waypoint;
}
