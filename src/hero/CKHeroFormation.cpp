#include "hero/CKHeroFormation.h"

#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHkHeroBase.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>

void CKHeroFormation::Init(u32 a_ui32HeroSlots, u32 a_ui32PointsPerHero)
{
    for (std::vector<CKFormationPoint>& points : m_aPoints)
        points.assign(a_ui32PointsPerHero, {});
    m_aui8PointOfHero.assign(a_ui32HeroSlots, k_ui8NoPoint);
    m_aBlocked.reserve(1 + 2 * a_ui32PointsPerHero);
}

void CKHeroFormation::Reset()
{
    std::fill(m_aui8PointOfHero.begin(), m_aui8PointOfHero.end(), k_ui8NoPoint);
    m_vLastCameraForward = {};
}

void CKHeroFormation::PlaceFollowers(const CKGrpHeroBase& a_rGroup)
{
    constexpr f32 k_fStill = 0.02f; // a camera that moves less leaves the points where they are
    const CKVector3& vForward = Pages().m_pSrvCamera->GetCameraDirection();
    const CKVector3 vTurned = vForward - m_vLastCameraForward;
    if (std::max({std::abs(vTurned.x), std::abs(vTurned.y), std::abs(vTurned.z)}) > k_fStill)
        m_vLastCameraForward = vForward;

    for (const CKHeroAccess* pLeader : a_rGroup.GetControlledHeroes())
        if (pLeader->Self().m_ui8PlayerSlot < k_PlayerCount)
            PlacePoints(a_rGroup, pLeader->Self(), m_aPoints[pLeader->Self().m_ui8PlayerSlot]);
}

static bool WantsPoint(const CKHkHeroBase& a_rHero, const CKHkHeroBase& a_rLeader)
{
    return a_rHero.m_ui8ControlledIndex == a_rLeader.m_ui8HeroIndex && a_rHero.IsFollowerFree() &&
           !a_rHero.m_Flags.HasAny(HeroAction::OutOfFormation, HeroMode::OwnerPlaces, HeroMode::OwnerMoves,
                                   HeroAux::ActionLeads);
}

// The best ones first.
static bool IsBetter(const CKFormationPoint& a_rA, const CKFormationPoint& a_rB)
{
    return a_rA.m_bUsable != a_rB.m_bUsable ? a_rA.m_bUsable : a_rA.m_fScore < a_rB.m_fScore;
}

// Not behind a closed door. Who leads may stand off the graph: then nobody asks.
static bool IsWithinReach(u16 a_ui16Node, u16 a_ui16LeadersNode, const CKPFPassability& a_rAgent)
{
    if (a_ui16Node == a_ui16LeadersNode || a_ui16LeadersNode == CKPFPosition::k_ui16NoNode)
        return true;
    const CKPFGraphTransition* pWay = Pages().m_pSrvPathFinding->FindTransition(a_ui16LeadersNode, a_ui16Node);
    return pWay && pWay->IsOpen() && pWay->Accepts(a_rAgent);
}

void CKHeroFormation::PlacePoints(const CKGrpHeroBase& a_rGroup, const CKHkHeroBase& a_rLeader,
                                  std::span<CKFormationPoint> a_aPoints)
{
    CKPFPassability agent;
    u32 ui32Missing = 0;
    for (const CKHeroAccess* pHero : a_rGroup.GetOtherHeroes())
        if (WantsPoint(pHero->Self(), a_rLeader))
        {
            if (ui32Missing++ == 0 || pHero->GetPathAgent().m_fWidth > agent.m_fWidth)
                agent = pHero->GetPathAgent();
        }

    SpreadPoints(a_rGroup, a_rLeader, a_aPoints, ui32Missing != 0);
    std::ranges::sort(a_aPoints, IsBetter);
    const u16 node = a_rLeader.GetPathCell().m_ui16Node;
    for (CKFormationPoint& rPoint : a_aPoints)
    {
        CKPFPosition place = {rPoint.m_vPosition, node};
        rPoint.m_bUsable = rPoint.m_bUsable && a_rLeader.SnapToGroundAt(rPoint.m_GroundHit, place, agent, false) &&
                           IsWithinReach(place.m_ui16Node, node, agent) &&
                           std::abs(a_rLeader.m_vPosition.y - place.m_vPoint.y) <= a_rGroup.m_fMaxPointHeightDiff;
        if (!rPoint.m_bUsable)
            continue;
        rPoint.m_vPosition = place.m_vPoint;
        if (ui32Missing != 0)
            --ui32Missing;
    }
    std::ranges::sort(a_aPoints, IsBetter);
    const auto itUnusable = std::ranges::find(a_aPoints, false, &CKFormationPoint::m_bUsable);
    SearchAround(a_rGroup, a_rLeader, {itUnusable, a_aPoints.end()}, ui32Missing, agent);
}

// On narrow ground: the nearest open cells, but for those where nobody is wanted.
void CKHeroFormation::SearchAround(const CKGrpHeroBase& a_rGroup, const CKHkHeroBase& a_rLeader,
                                   std::span<CKFormationPoint> a_aUnusable, u32 a_ui32Missing,
                                   const CKPFPassability& a_rAgent)
{
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    CKPFPosition start = {a_rLeader.m_vPosition};
    if (a_ui32Missing == 0)
        return;
    const bool bOnGraph = rGraph.LocateNode(start);
    if (!bOnGraph)
        rGraph.NearestPointInGraph(start, a_rLeader.m_vPosition);
    const u16 node = start.m_ui16Node;
    CKPFGraphNode* pNode = rGraph.GetNode(node);
    if (!pNode)
        return;
    CKPFArea& rArea = pNode->m_Area;
    m_aBlocked.clear();
    const auto block = [&](CKPFCell a_Cell)
    {
        if (!rArea.m_Grid.IsOpen(a_Cell, a_rAgent))
            return;
        rArea.m_Grid.SetCellBlocked(a_Cell, true);
        m_aBlocked.push_back(a_Cell);
    };
    if (bOnGraph)
        block(rArea.GetNearestCell(a_rLeader.m_vPosition));
    for (const CKFormationPoint& rPoint : a_aUnusable)
        if (CKPFPosition place = {rPoint.m_vPosition}; rGraph.LocateNode(place) && place.m_ui16Node == node)
            block(rArea.GetNearestCell(rPoint.m_vPosition));
    for (CKFormationPoint& rPoint : a_aUnusable.first(std::min<std::size_t>(a_ui32Missing, a_aUnusable.size())))
    {
        const auto cell = rArea.FindNearestOpenCell(start.m_vPoint, a_rAgent);
        if (!cell)
            break;
        CKPFPosition place = {rArea.GetCellCentre(*cell, start.m_vPoint.y), node};
        if (!IsWithinDistanceXZ(place.m_vPoint, a_rLeader.m_vPosition, a_rGroup.m_fMaxPointDistance))
            break;
        rPoint = {};
        rPoint.m_bUsable = a_rLeader.SnapToGroundAt(rPoint.m_GroundHit, place, a_rAgent, false) &&
                           a_rLeader.m_vPosition.y - place.m_vPoint.y < a_rGroup.m_fMaxPointHeightDiff;
        rPoint.m_vPosition = place.m_vPoint;
        block(*cell); // for the next one
    }
    for (const CKPFCell cell : m_aBlocked)
        rArea.m_Grid.SetCellBlocked(cell, false);
}

// Beside him is best, then behind him. Nobody walks in front of him, nor between him and the camera if there is room
// elsewhere.
void CKHeroFormation::SpreadPoints(const CKGrpHeroBase& a_rGroup, const CKHkHeroBase& a_rLeader,
                                   std::span<CKFormationPoint> a_aPoints, bool a_bWanted) const
{
    constexpr f32 k_fShare = 0.33f;
    const f32 step = k_fTwoPi / static_cast<f32>(a_aPoints.size());
    const f32 half = a_rGroup.m_ui16FormationAngle * 0.5f * k_fDegreesToRadians;
    CKVector3 vWay = -m_vLastCameraForward;
    RotateAboutY(vWay, step * 0.5f);
    for (std::size_t i = 0; i < a_aPoints.size(); ++i, RotateAboutY(vWay, step))
    {
        CKFormationPoint& rPoint = a_aPoints[i];
        rPoint = {};
        rPoint.m_ui8Index = static_cast<u8>(i);
        rPoint.m_vPosition = a_rLeader.m_vPosition + vWay * a_rGroup.m_fFormationRadius;
        rPoint.m_vPosition.y = a_rLeader.m_vPosition.y;
        const f32 angle = WrapAngleSigned(a_rLeader.m_fHeadingAngle - HeadingAngle(vWay));
        rPoint.m_bUsable = a_bWanted && std::abs(angle) >= half;
        rPoint.m_fScore = rPoint.m_bUsable ? (std::abs(DotVector3(vWay, a_rLeader.m_vDirection)) -
                                              2.0f * std::min(DotVector3(vWay, m_vLastCameraForward), 0.0f)) *
                                                 k_fShare
                                           : 1.0f;
    }
}

const CKFormationPoint* CKHeroFormation::AssignPoint(const CKHkHeroBase& a_rHero)
{
    const CKHkHeroBase* pLeader = a_rHero.GetControllingHero();
    if (!pLeader || pLeader->m_ui8PlayerSlot >= k_PlayerCount)
        return nullptr;
    const CKGrpHeroBase& rGroup = *a_rHero.m_pHeroGroup;
    const std::span<CKFormationPoint> aPoints = m_aPoints[pLeader->m_ui8PlayerSlot];
    u8& rui8Held = m_aui8PointOfHero[a_rHero.m_ui8HeroIndex];
    const auto isHeld = [&](u8 a_ui8Point)
    {
        return std::ranges::any_of(rGroup.GetOtherHeroes(),
                                   [&](const CKHeroAccess* a_pOther)
                                   {
                                       const CKHkHeroBase& rOther = a_pOther->Self();
                                       return &rOther != &a_rHero && rOther.GetControllingHero() == pLeader &&
                                              m_aui8PointOfHero[rOther.m_ui8HeroIndex] == a_ui8Point;
                                   });
    };
    const auto isFree = [&](const CKFormationPoint& a_rPoint) {
        return a_rPoint.m_bUsable &&
               (a_rPoint.m_ui8Index == CKFormationPoint::k_ui8Extra || !isHeld(a_rPoint.m_ui8Index));
    };

    // Of points that are as good, the nearest: followers who changed sides would run into each other.
    constexpr f32 k_fAsGood = 0.01f;
    const auto itBest = std::ranges::find_if(aPoints, isFree);
    if (itBest == aPoints.end())
    {
        rui8Held = k_ui8NoPoint;
        return nullptr;
    }
    CKFormationPoint* pPoint = &*itBest;
    for (CKFormationPoint& rPoint : aPoints)
        if (isFree(rPoint) && std::abs(rPoint.m_fScore - itBest->m_fScore) <= k_fAsGood &&
            DistanceXZ(rPoint.m_vPosition, a_rHero.m_vPosition) < DistanceXZ(pPoint->m_vPosition, a_rHero.m_vPosition))
            pPoint = &rPoint;
    for (CKFormationPoint& rPoint : aPoints)
        if (rui8Held != k_ui8NoPoint && rPoint.m_ui8Index == rui8Held && isFree(rPoint) &&
            rGroup.m_fSlotKeepBias + pPoint->m_fScore > rPoint.m_fScore)
        {
            pPoint = &rPoint;
            break;
        }
    rui8Held = pPoint->m_ui8Index;
    pPoint->m_bUsable = false;
    return pPoint;
}
