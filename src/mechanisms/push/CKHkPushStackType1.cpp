#include "mechanisms/push/CKHkPushStackType1.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKAngles.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkPressionStone.h"
#include "mechanisms/push/CKPushColumn.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkPushStackType1> s_Descriptor;

namespace
{
enum Clip : u32
{
    k_Runs = 3, // on, back, to either side
    k_Stops = 7,
    k_Dazed = 11,
};
constexpr u32 k_ui32ChaseClip = CKGrpPushStack::k_ChaseClip + 1; // of the hero
constexpr u32 k_ui32ChaseLine = 6, k_ui32OwnLine = 8;
} // namespace

void CKHkPushStackType1::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fFleeDistance, m_fFleeSpeed, m_fFleeAcceleration, m_fRestDuration, m_pFleeEffects);
}

void CKHkPushStackType1::Activate()
{
    Super::Activate();
    m_bCornered = false;
    m_fRestTime = 0.0f;
}

void CKHkPushStackType1::Deactivate()
{
    Super::Deactivate();
    StopListSound(m_pSounds, k_RestlessSound);
}

void CKHkPushStackType1::SetCornered(bool a_bCornered)
{
    m_fRestTime = 0.0f;
    if (std::exchange(m_bCornered, a_bCornered) && !a_bCornered)
        PlayListSound(m_pSounds, k_WakesSound);
}

// --- On the watch

u8 CKHkPushStackType1::StateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Leave)
        StopListSound(m_pSounds, k_RestlessSound);
    if (a_ePhase != CKStatePhase::Update || m_fStateTimer > 0.0f || m_pCarrier)
        return Super::StateIdle(a_pTimer, a_ePhase, a_ui8Other);
    if (m_bCornered && ((m_fRestTime += a_pTimer->FrameTime()) > m_fRestDuration || IsAway()))
        SetCornered(false);
    const bool bStays = m_bCornered || IsAway();
    bStays ? StopListSound(m_pSounds, k_RestlessSound) : LoopListSound(m_pSounds, k_RestlessSound);
    if (bStays || m_pBelow || m_pAbove || IsAwaited() || HasLostGround())
        return Super::StateIdle(a_pTimer, a_ePhase, a_ui8Other);
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Idle);
    return ChooseFlight() ? k_Slide : k_Idle;
}

// Away from the nearest hero: straight on, or else to the side that is free.
bool CKHkPushStackType1::ChooseFlight()
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const CKHeroAccess* pNear = nullptr;
    for (const CKHeroAccess* pHero : pTeam ? pTeam->GetControlledHeroes() : std::span<CKHeroAccess* const>())
        if (const f32 distance = DistanceVector3(pHero->GetPosition(), GetFoot());
            distance <= m_fFleeDistance && (!pNear || distance < DistanceVector3(pNear->GetPosition(), GetFoot())))
            pNear = pHero;
    if (!pNear)
        return false;
    const CKVector3 vAway = GetFoot() - pNear->GetPosition();
    const CKVector3 vX = {std::copysign(1.0f, vAway.x), 0, 0}, vZ = {0, 0, std::copysign(1.0f, vAway.z)};
    const bool bAlongX = std::abs(vAway.x) > std::abs(vAway.z);
    const CKVector3 vFirst = bAlongX ? vX : vZ, vSecond = bAlongX ? vZ : vX;
    for (const CKVector3& vWay : {vFirst, vSecond, -vSecond})
        if (CanRun(vWay))
            return true;
    SetCornered(true);
    EndMove();
    return false;
}

bool CKHkPushStackType1::CanRun(const CKVector3& a_vWay)
{
    m_Move = {.m_vWay = a_vWay};
    m_Move.m_vGoal = Snap(GetFoot() + a_vWay * CKPFCellGrid::GetCellSize());
    return PlanPush() == k_Slide;
}

// --- On the run

u8 CKHkPushStackType1::StateReady(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    const bool bHasRun = m_pHero && m_pHero->GetAnimation() == m_pGroup->GetHeroClip(*m_pHero, k_ui32ChaseClip);
    if (a_ePhase == CKStatePhase::Enter)
        SetCornered(false);
    const u8 next = Super::StateReady(a_pTimer, a_ePhase, a_ui8Other);
    if (a_ePhase == CKStatePhase::Enter && bHasRun)
        PlayHeroClip(CKGrpPushStack::k_RecoverClip);
    if (a_ePhase == CKStatePhase::Update && next == k_Ready && m_pHero->IsAnimationEnding(a_pTimer->FrameTime()) &&
        m_pHero->GetAnimation() == m_pGroup->GetHeroClip(*m_pHero, CKGrpPushStack::k_RecoverClip))
        PlayHeroClip(GetGrabClip());
    return next;
}

// With a load it is pushed like any other, and so it is when he pulls it.
u8 CKHkPushStackType1::StateSlide(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (m_pHero && (m_Move.m_eSide == k_Back || m_Move.m_bHeaves))
        return Super::StateSlide(a_pTimer, a_ePhase, a_ui8Other);
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Slide);
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        BeginRun();
        return k_Slide;
    case CKStatePhase::Leave:
        StopListSound(m_pSounds, k_ScrapeSound);
        return k_Slide;
    default:
        return Run(a_pTimer->FrameTime());
    }
}

// Whoever holds on to it from the side swings round behind it.
void CKHkPushStackType1::BeginRun()
{
    m_Profile = {m_fFleeSpeed, m_fFleeAcceleration, 0.0f};
    const f32 turn = WrapAngleSigned(HeadingAngle(m_Move.m_vWay) - HeadingAngle(m_pNode->m_Frame.m_Modelling.at));
    const u32 quarter = u32(std::lround(std::abs(turn) / (0.5f * k_fPi)));
    FadeToClip(k_Runs + (quarter == 0 ? 0 : quarter == 2 ? 1 : turn < 0.0f ? 2 : 3), false);
    HoldCells({GetFoot(), m_Move.m_vGoal});
    if (!m_pHero)
        return;
    m_aEvents[k_MoveEvent].Send(this);
    Speak(*m_pHero, k_ui32ChaseLine);
    for (u8 side = 0; side < 4; ++side)
        if (GetAxis(side) == m_Move.m_vWay)
            m_ui8Side = side;
    m_Move.m_eSide = k_Ahead;
    SetUpRig();
    m_Reach.Start(*m_pHero);
    PlayHeroClip(k_ui32ChaseClip);
}

u8 CKHkPushStackType1::Run(f32 a_fSeconds)
{
    const f32 before = m_Profile.current;
    f32 left = 0.5f * (before + ApproachValue(m_Profile, a_fSeconds)) * a_fSeconds;
    Scrape(m_fFleeSpeed > 0.0f ? m_Profile.current / m_fFleeSpeed : 0.0f);
    CKMatrix place = m_pNode->m_Frame.m_Modelling;
    while (left > 0.0f)
    {
        const CKVector3 vGoal = {m_Move.m_vGoal.x, GetFoot().y, m_Move.m_vGoal.z};
        const f32 distance = DistanceVector3(vGoal, GetFoot());
        const f32 step = std::min(left, distance);
        left -= step;
        SetMatrixPosition(place, step < distance ? GetFoot() + m_Move.m_vWay * step : vGoal);
        PlaceNode(place);
        if (step < distance)
            break;
        if (m_Move.m_bFalls || m_Move.m_pOnto || m_Move.m_pStone || !CanRun(m_Move.m_vWay))
            return EndRun();
        HoldCells({GetFoot(), m_Move.m_vGoal});
    }
    if (m_pHero)
    {
        SetMatrixPosition(m_RigPlace, GetFoot());
        SetRig(CKGrpPushStack::k_RestRig, 0.0f);
        m_pHero->AdvanceOwnerAnimationTime(a_fSeconds);
        m_Reach.Advance(*m_pHero, GetHeroPlace(), a_fSeconds);
    }
    return k_Slide;
}

u8 CKHkPushStackType1::EndRun()
{
    const Move move = m_Move;
    const bool bArrived = DistanceXZ(move.m_vGoal, GetFoot()) < 0.1f; // else it couldn't go on
    m_Move = {.m_vWay = move.m_vWay};
    StandOn(bArrived ? move.m_pOnto : nullptr);
    m_pStone = bArrived ? move.m_pStone : nullptr;
    SetCornered(true);
    if (m_pHero)
        m_aEvents[k_MovedEvent].Send(this);
    if (bArrived && move.m_bFalls)
    {
        ReleaseHero();
        return k_Fall;
    }
    CKVector3 vFoot = GetFoot();
    FindGround(vFoot, 0.5f * m_fBlockHeight, m_Support);
    PlaceUpright(m_pStone ? CKVector3{vFoot.x, m_pStone->m_pNode->GetWorldPosition().y, vFoot.z} : vFoot);
    PlayListSound(m_pSounds, k_ThudSound);
    if (m_pImpactFx)
        m_pImpactFx->StartBurst(GetFoot());
    FadeToClip(k_Stops, false);
    if (!m_pHero)
        return k_Idle;
    SetMatrixPosition(m_RigPlace, GetFoot());
    return k_Ready;
}

u8 CKHkPushStackType1::StateTeamPush(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Leave)
        SetCornered(true);
    return Super::StateTeamPush(a_pTimer, a_ePhase, a_ui8Other);
}

u8 CKHkPushStackType1::StateFall(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Leave)
        SetCornered(true);
    return Super::StateFall(a_pTimer, a_ePhase, a_ui8Other);
}

// --- Its looks

bool CKHkPushStackType1::IsAnimationBusy() const
{
    return Super::IsAnimationBusy() && !PlaysClip(k_Dazed);
}

// It pants, until it runs again.
void CKHkPushStackType1::AnimateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase)
{
    constexpr f32 k_fPants = 1.2f;
    if (!m_bCornered || a_ePhase != CKStatePhase::Update)
        return Super::AnimateIdle(a_pTimer, a_ePhase);
    GetNearestHeroDistanceSq(a_pTimer->FrameTime(), k_Dazed);
    const CKAnmKeyFrameController* pPlayer = m_AnimBlend.GetActiveController();
    if (!pPlayer || PlaysClip(k_ui32StoodOnClip) || (PlaysClip(k_Stops) && !pPlayer->IsEnding(a_pTimer->FrameTime())))
        return;
    const u32 clip = m_pAbove ? 0 : u32(k_Dazed);
    if (!PlaysClip(clip))
    {
        m_fDazedTime = 0.0f;
        return FadeToClip(clip, false);
    }
    const f32 before = std::exchange(m_fDazedTime, std::fmod(pPlayer->m_fTime, std::max(pPlayer->GetDuration(), 0.1f)));
    if (clip != k_Dazed || before >= k_fPants || m_fDazedTime < k_fPants)
        return;
    PlayListSound(m_pSounds, k_DazedSound);
    if (m_pFleeEffects)
        m_pFleeEffects->StartBurst(GetFoot());
    if (m_pSekensLauncher && m_pSekensLauncher->IsSekensIdle(k_ui32OwnLine))
        m_pSekensLauncher->PlaySekens(k_ui32OwnLine);
}
