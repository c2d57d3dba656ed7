#include "world/CKPFSearch.h"

#include "core/CKShapes.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <numbers>

constexpr f32 k_fDiagonal = std::numbers::sqrt2_v<f32>;
// Every cell of a leap's box tries every cell on the other side. After so many, a search goes on without leaps.
constexpr std::size_t k_MostLandings = 4'000'000;

// The length of the way over cells where nothing is in the way.
static f32 Estimate(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    const f32 x = std::abs(a_vTo.x - a_vFrom.x);
    const f32 z = std::abs(a_vTo.z - a_vFrom.z);
    return std::max(x, z) + (k_fDiagonal - 1.0f) * std::min(x, z);
}

bool CKPFSearch::Find(const CKPFPosition& a_rFrom, const CKPFPosition& a_rTo, const CKPFPassability& a_rAgent,
                      CKPFPath& a_rPath)
{
    a_rPath.clear();
    m_Agent = a_rAgent;
    const std::optional<CKPFPlace> start = FindEnd(a_rFrom);
    const std::optional<CKPFPlace> goal = FindEnd(a_rTo);
    if (!start || !goal)
        return false;

    Begin();
    m_vGoal = m_rGraph.GetCentre(*goal).m_vPoint;
    Reach({*start}, k_ui32None, 0.0f);
    while (!m_aCandidates.empty())
    {
        std::pop_heap(m_aCandidates.begin(), m_aCandidates.end());
        const u32 visit = m_aCandidates.back().m_ui32Visit;
        m_aCandidates.pop_back();
        const CKPFPlace place = m_aVisits[visit].m_Step;
        if (place == *goal)
        {
            for (u32 i = visit; i != k_ui32None; i = m_aVisits[i].m_ui32From)
                a_rPath.push_back(m_aVisits[i].m_Step);
            std::ranges::reverse(a_rPath);
            return true;
        }
        if (GetBestVisit(place) != visit)
            continue;
        VisitNeighbours(visit);
        for (const CKPFGraphTransition* pTransition : m_apTransitions)
            Cross(visit, *pTransition);
    }
    return false;
}

std::optional<CKPFPlace> CKPFSearch::FindEnd(const CKPFPosition& a_rPosition) const
{
    const CKPFGraphNode* pNode = m_rGraph.GetPassableNode(a_rPosition.m_ui16Node);
    if (!pNode)
        return std::nullopt;
    const std::optional<CKPFCell> cell = pNode->m_Area.FindNearestOpenCell(a_rPosition.m_vPoint, m_Agent);
    return cell ? std::optional(CKPFPlace{a_rPosition.m_ui16Node, *cell}) : std::nullopt;
}

void CKPFSearch::Begin()
{
    constexpr std::size_t k_UsualVisits = 4096; // so that hardly any search allocates
    m_LandingsTried = 0;
    m_aVisits.reserve(k_UsualVisits);
    m_aCandidates.reserve(k_UsualVisits);
    m_aVisits.clear();
    m_aCandidates.clear();
    m_aui32FirstCells.clear();
    u32 cellCount = 0;
    for (u16 i = 0; i < m_rGraph.GetNodeCount(); ++i)
    {
        const CKPFGraphNode* pNode = m_rGraph.GetPassableNode(i);
        m_aui32FirstCells.push_back(pNode ? cellCount : k_ui32None);
        cellCount += pNode ? pNode->m_Area.m_Grid.GetCellCount() : 0;
    }
    m_aui32BestVisits.assign(cellCount, k_ui32None);

    const auto takesPart = [&](u16 a_ui16Node)
    { return a_ui16Node < m_aui32FirstCells.size() && m_aui32FirstCells[a_ui16Node] != k_ui32None; };
    m_apTransitions.clear();
    for (const CKPFGraphTransition* pTransition : m_rGraph.m_apTransitions)
        if (pTransition && pTransition->IsOpen() && pTransition->Accepts(m_Agent) &&
            takesPart(pTransition->m_ui16NodeA) && takesPart(pTransition->m_ui16NodeB))
            m_apTransitions.push_back(pTransition);
}

u32& CKPFSearch::GetBestVisit(const CKPFPlace& a_rPlace)
{
    const CKPFCellGrid& grid = m_rGraph.m_apNodes[a_rPlace.m_ui16Node]->m_Area.m_Grid;
    return m_aui32BestVisits[m_aui32FirstCells[a_rPlace.m_ui16Node] + grid.GetIndex(a_rPlace.m_Cell)];
}

void CKPFSearch::Reach(const CKPFStep& a_rStep, u32 a_ui32From, f32 a_fLength)
{
    constexpr f32 k_fWorthIt = 0.001f; // ways of one length differ by rounding
    const f32 cost = a_fLength + (a_ui32From == k_ui32None ? 0.0f : m_aVisits[a_ui32From].m_fCost);
    u32& rBest = GetBestVisit(a_rStep);
    if (rBest != k_ui32None && !(cost + k_fWorthIt < m_aVisits[rBest].m_fCost))
        return;
    rBest = static_cast<u32>(m_aVisits.size());
    m_aVisits.push_back({a_rStep, a_ui32From, cost});
    m_aCandidates.push_back({cost + Estimate(m_rGraph.GetCentre(a_rStep).m_vPoint, m_vGoal), rBest});
    std::push_heap(m_aCandidates.begin(), m_aCandidates.end());
}

void CKPFSearch::VisitNeighbours(u32 a_ui32Visit)
{
    const CKPFPlace from = m_aVisits[a_ui32Visit].m_Step;
    const CKPFCellGrid& grid = m_rGraph.m_apNodes[from.m_ui16Node]->m_Area.m_Grid;
    for (i32 z = -1; z <= 1; ++z)
        for (i32 x = -1; x <= 1; ++x)
        {
            const CKPFCell to = {from.m_Cell.m_i32Column + x, from.m_Cell.m_i32Row + z};
            if (to != from.m_Cell && grid.CanStep(from.m_Cell, to, m_Agent))
                Reach({{from.m_ui16Node, to}}, a_ui32Visit,
                      CKPFCellGrid::GetCellSize() * (x != 0 && z != 0 ? k_fDiagonal : 1.0f));
        }
}

// To the nearest open cell of the other node. For a walk, the two must share an edge.
void CKPFSearch::Cross(u32 a_ui32Visit, const CKPFGraphTransition& a_rTransition)
{
    const CKPFPlace from = m_aVisits[a_ui32Visit].m_Step;
    const u16 farNode = a_rTransition.GetOtherNode(from.m_ui16Node);
    if (farNode == CKPFPosition::k_ui16NoNode)
        return;
    const CKVector3 vFrom = m_rGraph.GetCentre(from).m_vPoint;
    if (!a_rTransition.Covers(vFrom))
        return;

    const CKPFArea& area = m_rGraph.m_apNodes[farNode]->m_Area;
    const bool bPlain = CKPFPassability::IsPlain(a_rTransition.GetMove(m_Agent));
    const f32 besideIt = CKPFCellGrid::GetCellSize() * (1.0f + k_fDiagonal) * 0.5f; // short of a diagonal neighbour
    if (!bPlain && m_LandingsTried > k_MostLandings)
        return;
    CKBox region = a_rTransition.m_Box;
    if (bPlain)
        SetBoxFromCentre(region, vFrom, {besideIt, 0.0f, besideIt});

    std::optional<CKPFCell> nearest;
    f32 shortest = bPlain ? besideIt : CKBox::k_fLargest;
    area.ForCells(region,
                  [&](CKPFCell a_Cell)
                  {
                      m_LandingsTried += !bPlain;
                      const CKVector3 vTo = area.GetCellCentre(a_Cell);
                      const f32 length = DistanceXZ(vFrom, vTo);
                      if (length < shortest && a_rTransition.Covers(vTo) && area.m_Grid.IsOpen(a_Cell, m_Agent))
                      {
                          shortest = length;
                          nearest = a_Cell;
                      }
                  });
    constexpr f32 k_fLeapCost = 1.01f; // of two ways of one length, the one with the shorter leap wins
    if (nearest)
        Reach({{farNode, *nearest}, &a_rTransition}, a_ui32Visit, bPlain ? shortest : shortest * k_fLeapCost);
}
