#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkPressionStone.h"
#include "mechanisms/push/CKPushColumn.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "world/CDynamicGround.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cmath>

// Where a block stands, and on what.

// --- The grid

CKVector3 CKHkPushStack::GetAxis(u32 a_ui32Side)
{
    constexpr CKVector3 k_avAxes[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    return k_avAxes[a_ui32Side & 3];
}

f32 CKHkPushStack::GetHeight() const
{
    return m_fBlockHeight * (m_ui32Flags & k_ThreeHigh ? 3.0f : m_ui32Flags & k_TwoHigh ? 2.0f : 1.0f);
}

f32 CKHkPushStack::GetTolerance() const
{
    return m_ui32Flags & k_ExactGround ? 0.01f : 0.15f * m_fBlockHeight;
}

// Into the middle of a cell, or where four of them meet if it is an even number of cells wide.
CKVector3 CKHkPushStack::Snap(const CKVector3& a_vPoint) const
{
    const f32 size = CKPFCellGrid::GetCellSize(), offset = m_pGroup->m_ui8Width % 2 != 0 ? 0.5f * size : 0.0f;
    const auto snap = [&](f32 a_f) { return std::nearbyint((a_f + offset) / size) * size - offset; };
    return {snap(a_vPoint.x), a_vPoint.y, snap(a_vPoint.z)};
}

CKVector3 CKHkPushStack::GetTop() const
{
    CKVector3 vTop = GetFoot() + k_vWorldUp * GetHeight();
    if (const auto* pSpot = CastTo<CSGHotSpot>(GetLinkedObject()); pSpot && pSpot->GetWorldPosition(vTop))
        vTop = {GetFoot().x, vTop.y, GetFoot().z}; // it may rock
    return vTop;
}

// --- What is around it

bool CKHkPushStack::FindGround(CKVector3& a_rvPoint, f32 a_fAbove, CKGroundHit& a_rHit) const
{
    const ColumnGone gone(*this);
    const CKVector3 vStart = a_rvPoint + k_vWorldUp * a_fAbove;
    Pages().m_pSrvCollision->FindGroundBelowPoints({}, &a_rHit, &vStart, 1);
    if (a_rHit.m_ui32Status == CKGroundHit::k_None)
        return false;
    CKVector3 vGround;
    a_rHit.GetWorldPoint(vGround);
    a_rvPoint.y = vGround.y;
    return true;
}

bool CKHkPushStack::FindGround(CKVector3& a_rvPoint, CKGroundHit& a_rHit) const
{
    constexpr f32 k_fHigher = 0.5f;
    return FindGround(a_rvPoint, GetHeight() + k_fHigher, a_rHit);
}

bool CKHkPushStack::IsWayFree(const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fHeight) const
{
    constexpr f32 k_fRadius = 0.2f;
    const ColumnGone gone(*this);
    const CKVector3 vFrom = a_vFrom + k_vWorldUp * a_fHeight, vTo = {a_vTo.x, vFrom.y, a_vTo.z};
    MoveStepResult result;
    return Pages().m_pSrvCollision->MoveSegmentWithSlide(result, k_fRadius, vFrom, vTo) == MoveStepResult::k_Free;
}

bool CKHkPushStack::IsCellFree(const CKVector3& a_vGround) const
{
    constexpr f32 k_fIntoRoom = 0.1f;
    constexpr CKPFPassability k_Anybody = {.m_ui32Flags = CKPFPassability::k_Kinds | CKPFPassability::k_Moves |
                                                          CKPFPassability::k_AvoidsBlocked};
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    CKPFPosition place = {a_vGround + k_vWorldUp * k_fIntoRoom};
    return rGraph.LocateNode(place) && rGraph.IsWalkable(place, k_Anybody);
}

bool CKHkPushStack::IsRoomAt(CKVector3 a_vPlace) const
{
    constexpr f32 k_fStep = 0.85f;
    CKGroundHit hit;
    return FindGround(a_vPlace, m_fBlockHeight, hit) && std::abs(a_vPlace.y - GetFoot().y) < k_fStep * m_fBlockHeight &&
           IsCellFree(a_vPlace);
}

bool CKHkPushStack::IsHeroAt(const CKVector3& a_vGround) const
{
    const f32 half = 0.5f * CKPFCellGrid::GetCellSize();
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    return pTeam && std::ranges::any_of(pTeam->GetControlledHeroes(),
                                        [&](const CKHeroAccess* a_pHero)
                                        {
                                            const CKVector3 vOffset = Snap(a_pHero->GetPosition()) - a_vGround;
                                            return a_pHero != m_pHero && std::abs(vOffset.x) < half &&
                                                   std::abs(vOffset.z) < half && vOffset.y < GetHeight() &&
                                                   vOffset.y > -a_pHero->GetHeight();
                                        });
}

CKHkPressionStone* CKHkPushStack::FindStone(const CKVector3& a_vGround) const
{
    constexpr f32 k_fHalf = 0.5f;
    if (const CKGrpMecaBase* pMecas = CKGrpMecaBase::Get())
        for (CKHkMecaBase* pMeca : pMecas->m_apActiveMecas)
            if (auto* pStone = CastTo<CKHkPressionStone>(pMeca);
                pStone && pStone->m_pNode && IsWithinDistance(pStone->m_pNode->GetWorldPosition(), a_vGround, k_fHalf))
                return pStone;
    return nullptr;
}

CKHkPressionStone* CKHkPushStack::FindStone(const CKVector3& a_vGround, const CKGroundHit& a_rHit) const
{
    CKHkPressionStone* pStone = FindStone(a_vGround);
    return pStone && pStone->GetKeyAt(0) == a_rHit.m_pMesh ? pStone : nullptr;
}

bool CKHkPushStack::IsPressedByOther(const CKHkPressionStone& a_rStone) const
{
    return std::ranges::any_of(m_pGroup->GetStacks(), [&](const CKHkPushStack* a_pStack)
                               { return a_pStack != this && a_pStack->m_pStone == &a_rStone; });
}

// --- Path cells. Whoever finds his way goes round them.

bool CKHkPushStack::HoldsCell(const CKVector3& a_vPoint) const
{
    const f32 half = 0.5f * CKPFCellGrid::GetCellSize();
    return std::any_of(m_aHeldCells.begin(), m_aHeldCells.begin() + m_ui8HeldCells,
                       [&](const CKPFPosition& a_rCell)
                       {
                           const CKVector3 vOffset = a_rCell.m_vPoint - a_vPoint;
                           return std::abs(vOffset.x) < half && std::abs(vOffset.z) < half &&
                                  std::abs(vOffset.y) < m_fBlockHeight;
                       });
}

void CKHkPushStack::HoldCells(std::initializer_list<CKVector3> a_avPoints)
{
    constexpr f32 k_fIntoRoom = 0.1f;
    CKSrvPathFinding* pGraph = Pages().m_pSrvPathFinding;
    if (!pGraph || !m_pGroup || (a_avPoints.size() == 0 && m_ui8HeldCells == 0))
        return;
    const auto aBefore = m_aHeldCells;
    const u8 before = std::exchange(m_ui8HeldCells, u8{0});
    for (const CKVector3& vPoint : a_avPoints)
        if (m_ui8HeldCells < m_aHeldCells.size())
            m_aHeldCells[m_ui8HeldCells++] = {vPoint + k_vWorldUp * k_fIntoRoom};
    for (u8 i = 0; i < before; ++i) // a cell is closed or not, however many hold it
    {
        CKPFPosition cell = aBefore[i];
        if (std::ranges::none_of(m_pGroup->GetStacks(),
                                 [&](const CKHkPushStack* a_pStack) { return a_pStack->HoldsCell(cell.m_vPoint); }))
            pGraph->BlockCellAt(cell, false);
    }
    for (u8 i = 0; i < m_ui8HeldCells; ++i)
        pGraph->BlockCellAt(m_aHeldCells[i], true);
}

// --- Its place

void CKHkPushStack::PlaceNode(const CKMatrix& a_rPlace)
{
    m_pNode->SetModellingMatrix(a_rPlace);
    m_pNode->UpdateWorldMatrix();
    m_v3CurrentPosition = a_rPlace.position;
    if (m_pCollisionMesh)
        m_pCollisionMesh->UpdateFromNode();
    if (!m_pAbove || !m_pAbove->m_pNode)
        return;
    CKMatrix above = m_pAbove->m_pNode->m_Frame.m_Modelling;
    SetMatrixPosition(above, GetTop());
    m_pAbove->PlaceNode(above);
}

void CKHkPushStack::PlaceUpright(const CKVector3& a_vFoot)
{
    CKMatrix place;
    MakeFrameFromUpByRight(place, k_vWorldUp, SnapWay(m_pNode->m_Frame.m_Modelling.at));
    SetMatrixPosition(place, Snap(a_vFoot));
    PlaceNode(place);
}

void CKHkPushStack::PlaceAtStart()
{
    const bool bDone = std::exchange(m_bBegins, false) && m_bDone;
    const bool bLeft = !std::exchange(m_bAtHome, false) && !bDone; // where somebody has left it
    if (!bLeft)
    {
        m_v3CurrentPosition = bDone ? m_v3SolvedPosition : m_v3HomePosition;
        StandOn(bDone ? nullptr : m_pInitialBelow);
        MakeFrameFromUp(m_pNode->m_Frame.m_Modelling, k_vWorldUp, m_v3RightHint);
    }
    CKVector3 vFoot = Snap(m_v3CurrentPosition);
    m_pStone = nullptr;
    const bool bGround = !m_pBelow && FindGround(vFoot, m_Support);
    if (bLeft && !m_pBelow && (!bGround || m_Support.m_pMesh->m_ui16StateFlags & CCollisionMeshBase::k_Bottomless))
    {
        m_bAtHome = true;
        return PlaceAtStart();
    }
    if (bGround)
    {
        StandOn(m_pGroup->FindByMesh(m_Support.m_pMesh));
        m_pStone = m_pBelow ? nullptr : FindStone(vFoot, m_Support);
    }
    if (m_pBelow || m_pStone)
        vFoot.y = m_pBelow ? m_pBelow->GetTop().y : m_pStone->m_pNode->GetWorldPosition().y;
    PlaceUpright(vFoot);
    m_StateSwitch.SwitchTo(k_Idle);
}

// --- What it stands on

// On top of the column, if there is one already.
void CKHkPushStack::StandOn(CKHkPushStack* a_pBelow)
{
    if (m_pBelow && m_pBelow->m_pAbove == this)
        m_pBelow->m_pAbove = nullptr;
    m_pBelow = nullptr;
    for (const CKHkPushStack* p = this; p; p = p->m_pAbove)
        if (p == a_pBelow)
            return; // that one stands on this
    while (a_pBelow && a_pBelow->m_pAbove)
        a_pBelow = a_pBelow->m_pAbove;
    m_pBelow = a_pBelow;
    if (m_pBelow)
        m_pBelow->m_pAbove = this;
}

void CKHkPushStack::Rest(const CKVector3& a_vGround, const CKGroundHit& a_rHit)
{
    m_Support = a_rHit;
    StandOn(m_pGroup->FindByMesh(a_rHit.m_pMesh));
    m_pStone = m_pBelow ? nullptr : FindStone(a_vGround);
    PlaceUpright({a_vGround.x, m_pStone ? m_pStone->m_pNode->GetWorldPosition().y : a_vGround.y, a_vGround.z});
}

bool CKHkPushStack::Settle()
{
    constexpr f32 k_fAlmost = 0.15f;
    CKGroundHit hit;
    CKVector3 vGround = GetFoot();
    if (!FindGround(vGround, GetTolerance(), hit) || vGround.y < GetFoot().y - k_fAlmost * m_fBlockHeight ||
        hit.m_pMesh->m_ui16StateFlags & CCollisionMeshBase::k_Bottomless)
        return false;
    Rest(vGround, hit);
    return true;
}

void CKHkPushStack::LoseSupport()
{
    StandOn(nullptr);
    if (!IsDormant() && m_pNode)
        m_StateSwitch.SwitchTo(k_Fall);
}

// It rocks along the way.
void CKHkPushStack::DropLoad()
{
    if (!m_pAbove)
        return;
    m_pAbove->m_Move.m_vWay = m_Move.m_vWay;
    m_pAbove->LoseSupport();
}

// A floor has given way, or a lift has gone down.
bool CKHkPushStack::HasLostGround() const
{
    constexpr f32 k_fLower = 0.1f, k_fAway = 0.3f;
    const CCollisionMeshBase* pGround = m_Support.m_pMesh;
    if (m_pBelow || !pGround)
        return false;
    if (!(pGround->m_ui16Flags & CCollisionMeshBase::k_Enabled))
        return true;
    if (m_pStone || !IsA<CDynamicGround>(pGround))
        return false;
    CKVector3 vGround;
    m_Support.GetWorldPoint(vGround);
    return vGround.y < GetFoot().y - k_fLower || !IsWithinDistanceXZ(vGround, GetFoot(), k_fAway);
}

bool CKHkPushStack::IsAwaited() const
{
    return std::ranges::any_of(m_pGroup->GetStacks(),
                               [this](const CKHkPushStack* a_pStack) { return a_pStack->m_Move.m_pOnto == this; });
}

// --- Heroes in its way

void CKHkPushStack::PutHeroesAside()
{
    constexpr f32 k_fSole = 0.15f; // whoever stands on it isn't inside
    if (!m_pNode || !m_pGroup)
        return;
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const f32 half = 0.5f * f32(m_pGroup->m_ui8Width) * CKPFCellGrid::GetCellSize();
    for (CKHeroAccess* pHero : pTeam ? pTeam->GetAllHeroes() : std::span<CKHeroAccess* const>())
    {
        const CKVector3 vOffset = pHero->GetPosition() - GetFoot();
        if (pHero == m_pHero || std::abs(vOffset.x) >= half || std::abs(vOffset.z) >= half ||
            vOffset.y >= GetHeight() - k_fSole || vOffset.y <= -pHero->GetHeight() || pHero->IsSuspended())
            continue;
        if (CKBaseObject* pOwner = pHero->GetOwner())
            SendMessage(*pOwner, k_MsgHeroRelease, pHero);
        if (pHero->GetOwner())
            continue; // who places him knows better
        CKVector3 vAside = GetTop();
        f32 nearest = std::numeric_limits<f32>::max();
        for (u32 side = 0; side < 4; ++side)
        {
            CKGroundHit hit;
            CKVector3 vCell = Snap(GetFoot()) - GetAxis(side) * (half + 0.5f * CKPFCellGrid::GetCellSize());
            vCell.y = std::min(GetFoot().y, pHero->GetPosition().y + k_fSole);
            const f32 distance = DistanceXZ(vCell, pHero->GetPosition());
            if (distance < nearest && FindGround(vCell, m_fBlockHeight, hit) &&
                std::abs(vCell.y - pHero->GetPosition().y) < 2.0f * m_fBlockHeight && IsCellFree(vCell))
            {
                nearest = distance;
                vAside = vCell;
            }
        }
        pHero->PlaceAt(vAside, pHero->GetDirection());
    }
}
