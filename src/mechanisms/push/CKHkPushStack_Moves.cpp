#include "core/CKShapes.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkPressionStone.h"
#include "mechanisms/push/CKPushColumn.h"
#include "render/CNode.h"

#include <algorithm>
#include <cmath>

// What a push comes to.

CKVector3 CKHkPushStack::SnapWay(const CKVector3& a_vWay)
{
    return std::abs(a_vWay.z) <= std::abs(a_vWay.x) ? CKVector3{std::copysign(1.0f, a_vWay.x), 0, 0}
                                                    : CKVector3{0, 0, std::copysign(1.0f, a_vWay.z)};
}

CKVector3 CKHkPushStack::ChooseWay() const
{
    const bool bSteers = HearsStick() && m_pHero->GetInputStickAmount() >= m_ui8StickThreshold &&
                         m_pHero->GetInputDirection() != CKVector3();
    return bSteers ? SnapWay(m_pHero->GetInputDirection()) : CKVector3();
}

// By heights of the block: it goes over kerbs and edges, but isn't pushed down a little.
CKHkPushStack::Footing CKHkPushStack::JudgeAhead(f32 a_fRise, const CKGroundHit& a_rGround) const
{
    constexpr f32 k_fWall = 0.85f, k_fKerb = 0.15f, k_fEdge = 0.5f, k_fGentle = 0.94f;
    if (a_fRise >= k_fWall * m_fBlockHeight)
        return Footing::Closed;
    if (a_fRise >= GetTolerance())
        return Footing::Step;
    if (a_fRise >= -k_fKerb * m_fBlockHeight)
        return Footing::Free;
    if (a_fRise >= -k_fEdge * m_fBlockHeight)
        return Footing::Drop;
    CKVector3 vNormal;
    a_rGround.GetWorldNormal(vNormal);
    return vNormal.y > k_fGentle ? Footing::Edge : Footing::Closed;
}

u8 CKHkPushStack::PlanMove(const CKVector3& a_vWay)
{
    const f32 ahead = DotVector3(a_vWay, m_RigPlace.at), aside = DotVector3(a_vWay, m_RigPlace.right);
    m_Move = {.m_vWay = a_vWay};
    m_Move.m_eSide =
        std::abs(ahead) >= std::abs(aside) ? (ahead >= 0.0f ? k_Ahead : k_Back) : (aside >= 0.0f ? k_ToX : k_FromX);
    m_Move.m_bHeaves = m_pAbove || (m_pBelow && m_Move.m_eSide == k_Ahead);
    m_Move.m_bLetsGo = m_pBelow || (m_pAbove && m_Move.m_eSide != k_Back);
    m_Move.m_vGoal = Snap(GetFoot() + a_vWay * CKPFCellGrid::GetCellSize());
    if (StandsFast())
        return k_Blocked;
    for (const CKHkPushStack* p = m_pAbove; p; p = p->m_pAbove)
        if (p->IsHeld() || p->GetState() == k_Wobble)
            return k_Blocked;
    const u8 next = m_Move.m_eSide == k_Back ? PlanPull() : PlanPush();
    return next == k_Strain && m_ui32Flags & k_ExactGround ? u8(k_Ready) : next;
}

u8 CKHkPushStack::PlanPush()
{
    CKGroundHit hit;
    CKVector3& rvGoal = m_Move.m_vGoal;
    if (!FindGround(rvGoal, hit))
        return k_Blocked;
    const Footing eFooting = JudgeAhead(rvGoal.y - GetFoot().y, hit);
    if (eFooting >= Footing::Drop)
        return eFooting == Footing::Step ? k_Strain : k_Blocked;
    const bool bBottomless = hit.m_pMesh->m_ui16StateFlags & CCollisionMeshBase::k_Bottomless;
    m_Move.m_bFalls = eFooting == Footing::Edge || bBottomless;
    CKHkPushStack* pOnto = m_pGroup->FindByMesh(hit.m_pMesh);
    m_Move.m_pStone = pOnto ? nullptr : FindStone(rvGoal, hit);
    const bool bFree = pOnto ? CanStandOn(*pOnto) : bBottomless || m_Move.m_pStone || IsCellFree(rvGoal);
    if (!bFree || (m_Move.m_pStone && IsPressedByOther(*m_Move.m_pStone)) || IsHeroAt(rvGoal) || !HasRoomForColumn())
        return k_Blocked;
    m_Move.m_pOnto = m_Move.m_bFalls ? nullptr : pOnto;
    if (m_Move.m_eSide == k_Ahead)
        return k_Slide;

    // He steps along beside it, if he can.
    const CKVector3 vHero = Snap(m_RigPlace.position - m_RigPlace.at * CKPFCellGrid::GetCellSize());
    m_Move.m_vStep = vHero + m_Move.m_vWay * CKPFCellGrid::GetCellSize();
    const bool bGround = FindGround(m_Move.m_vStep, m_fBlockHeight, hit);
    const f32 up = m_Move.m_vStep.y - m_pHero->GetPosition().y;
    m_Move.m_bHeroStays = !bGround || std::abs(up) > 0.85f * m_fBlockHeight ||
                          !(IsCellFree(m_Move.m_vStep) || FindStone(m_Move.m_vStep)) ||
                          !IsWayFree(vHero, m_Move.m_vStep, 0.5f * m_fBlockHeight + std::max(up, 0.0f));
    return k_Slide;
}

// It goes where he stands, and he a cell back.
u8 CKHkPushStack::PlanPull()
{
    CKGroundHit goal, hit;
    CKVector3& rvGoal = m_Move.m_vGoal;
    CKVector3& rvStep = m_Move.m_vStep;
    rvStep = rvGoal + m_Move.m_vWay * CKPFCellGrid::GetCellSize();
    if (!FindGround(rvGoal, m_fBlockHeight, goal) || std::abs(rvGoal.y - GetFoot().y) > GetTolerance() ||
        !FindGround(rvStep, m_fBlockHeight, hit) || m_pGroup->FindByMesh(hit.m_pMesh))
        return k_Blocked;
    const Footing eFooting = JudgeAhead(rvStep.y - GetFoot().y, hit);
    if (eFooting == Footing::Closed || (eFooting == Footing::Step && !CanPullOffStep()))
        return eFooting == Footing::Step ? k_Strain : k_Blocked;
    m_Move.m_bLetsGo = m_Move.m_bLetsGo || eFooting == Footing::Edge;
    m_Move.m_pStone = FindStone(rvGoal, goal);
    const bool bBottomless = hit.m_pMesh->m_ui16StateFlags & CCollisionMeshBase::k_Bottomless;
    const bool bFree = bBottomless || IsCellFree(rvStep) || FindStone(rvStep);
    return bFree && !IsHeroAt(rvStep) && HasRoomForColumn() && IsWayFree(rvGoal, rvStep, 0.5f * m_fBlockHeight)
               ? k_Slide
               : k_Blocked;
}

bool CKHkPushStack::CanStandOn(const CKHkPushStack& a_rStack) const
{
    const State eState = a_rStack.GetState();
    const bool bRests = eState <= k_Ready || eState == k_Blocked || eState == k_Strain;
    return bRests && !a_rStack.m_pAbove && !a_rStack.IsAwaited();
}

bool CKHkPushStack::HasRoomForColumn() const
{
    const CKVector3 vWay = m_Move.m_vGoal - GetFoot();
    for (const CKHkPushStack* p = this; p; p = p->m_pAbove)
        if (!IsWayFree(p->GetFoot(), p->GetFoot() + vWay, 0.5f * m_fBlockHeight))
            return false;
    return true;
}

// --- From cell to cell

void CKHkPushStack::BeginSlide(f32 a_fTime)
{
    using Group = CKGrpPushStack;
    const u32 side = m_Move.m_eSide, aside = side >= k_ToX ? side - k_ToX : 0;
    u32 rig = Group::k_MoveRig + side, hero = Group::k_MoveClip + side;
    if (m_Move.m_bFalls)
    {
        rig = side >= k_ToX ? Group::k_AsideOverRig + aside : u32(Group::k_PushOverRig);
        hero = Group::k_HeaveClip + side;
    }
    else if (m_Move.m_bHeaves)
    {
        rig = Group::k_HeaveRig + side;
        hero = Group::k_HeaveClip + side;
    }
    else if (m_Move.m_bHeroStays)
    {
        rig = Group::k_AsideAloneRig + aside;
        hero = Group::k_AsideAloneClip + aside;
    }
    const CKVector3 vHero = m_RigPlace.position - m_RigPlace.at * CKPFCellGrid::GetCellSize();
    const bool bSteps = side != k_Ahead && !m_Move.m_bHeroStays;
    HoldCells({m_RigPlace.position, m_Move.m_vGoal, vHero, bSteps ? m_Move.m_vStep : vHero});
    SetRig(rig, a_fTime);
    if (const gfx::Clip* pClip = m_pGroup->GetHeroClip(*m_pHero, hero); m_pHero->GetAnimation() != pClip)
        PlayHeroClip(hero);
}

// The next cell is decided in the same frame, or it would stutter.
u8 CKHkPushStack::EndSlide(const CKTimer& a_rTimer, f32 a_fTimeLeft)
{
    m_fRigTime = GetRigDuration();
    MoveWithRig();
    const Move move = m_Move;
    m_Move = {.m_vWay = move.m_vWay, .m_eSide = move.m_eSide};
    StandOn(move.m_pOnto);
    m_pStone = move.m_pStone;
    if (move.m_bFalls)
    {
        ReleaseHero();
        m_aEvents[k_MovedEvent].Send(this);
        return k_Fall;
    }
    CKVector3 vFoot = move.m_vGoal;
    FindGround(vFoot, 0.5f * m_fBlockHeight, m_Support);
    vFoot.y = m_pBelow ? m_pBelow->GetTop().y : m_pStone ? m_pStone->m_pNode->GetWorldPosition().y : vFoot.y;
    PlaceUpright(vFoot);
    DropLoad();
    if (move.m_bLetsGo)
    {
        ReleaseHero();
        m_aEvents[k_MovedEvent].Send(this);
        return k_Idle;
    }
    if (move.m_bHeroStays || m_pStone || move.m_bHeaves) // the next push begins anew, once its load is there
    {
        for (u8 side = 0; side < 4 && move.m_bHeroStays; ++side)
            m_ui8Side = GetAxis(side) == move.m_vWay ? side : m_ui8Side;
        SetMatrixPosition(m_RigPlace, GetFoot());
        m_aEvents[k_MovedEvent].Send(this);
        return move.m_bHeroStays ? k_Grab : k_Ready;
    }
    SetMatrixPosition(m_RigPlace, GetFoot());
    SetRig(CKGrpPushStack::k_RestRig, 0.0f);
    const u8 next = StateReady(&a_rTimer, CKStatePhase::Update, k_Slide);
    if (next != k_Slide)
    {
        m_aEvents[k_MovedEvent].Send(this);
        return next;
    }
    if (m_Move.m_vWay != move.m_vWay)
        m_Profile.current = 0.0f;
    BeginSlide(a_fTimeLeft);
    MoveWithRig();
    return k_Slide;
}

void CKHkPushStack::EndMove()
{
    m_Move = {.m_vWay = m_Move.m_vWay};
    if (m_pBelow || IsHidden() || IsDormant())
        HoldCells({});
    else
        HoldCells({GetFoot()});
}
