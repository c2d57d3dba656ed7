#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkPressionStone.h"
#include "mechanisms/push/CKPushColumn.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CNode.h"

#include <algorithm>
#include <cmath>

// What a block does, alone or with one hero.

u8 CKHkPushStack::StateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Idle);
    if (a_ePhase == CKStatePhase::Leave)
    {
        HideIcons();
        return k_Idle;
    }
    if (a_ePhase == CKStatePhase::Enter)
    {
        EndMove();
        if (!IsHidden() && !IsDormant())
            PutHeroesAside();
        return k_Idle;
    }
    if (m_pCarrier)
        return k_Carried;
    if (m_fStateTimer > 0.0f)
    {
        m_fStateTimer = std::max(m_fStateTimer - a_pTimer->FrameTime(), 0.0f);
        if (m_fStateTimer == 0.0f)
        {
            Show();
            EndMove();
            PutHeroesAside();
            if (m_pAppearFx)
                m_pAppearFx->StartBurst(GetFoot() + k_vWorldUp * (0.5f * m_fBlockHeight));
        }
        return k_Idle;
    }
    if (HasLostGround())
        return k_Fall;
    if (!m_pGrabRequest && !m_pGrabIcon && !m_pGroup->IsReached(*this))
        return k_Idle;
    if (IsAwaited() || (m_pAbove && m_pAbove->IsHeld()))
        return k_Idle;
    OfferToHeroes();
    return m_pGrabRequest ? TakeHero() : u8(k_Idle);
}

u8 CKHkPushStack::StateGrab(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Grab);
    if (a_ePhase == CKStatePhase::Leave || !m_pHero)
        return k_Idle;
    if (a_ePhase == CKStatePhase::Enter)
    {
        SetUpRig();
        HoldCells({GetFoot(), GetHeroPlace().position});
        m_Reach.Start(*m_pHero);
        PlayHeroClip(GetGrabClip());
        return k_Grab;
    }
    if (WantsToLetGo())
    {
        ReleaseHero();
        return k_Idle;
    }
    m_pHero->AdvanceOwnerAnimationTime(a_pTimer->FrameTime());
    return m_Reach.Advance(*m_pHero, GetHeroPlace(), a_pTimer->FrameTime()) ? k_Ready : k_Grab;
}

u8 CKHkPushStack::StateReady(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Ready);
    if (a_ePhase == CKStatePhase::Leave)
    {
        HideIcons();
        return k_Ready;
    }
    if (!m_pHero)
        return k_Idle;
    if (a_ePhase == CKStatePhase::Enter)
    {
        EndMove();
        SetRig(CKGrpPushStack::k_RestRig, 0.0f);
        HoldCells({GetFoot(), GetHeroPlace().position});
        PlayHeroClip(GetGrabClip());
        return k_Ready;
    }
    if (m_pCarrier)
        return k_Carried;
    if (WantsToLetGo())
    {
        ReleaseHero();
        return k_Idle;
    }
    if (a_ui8Other == k_Ready)
    {
        m_pHero->AdvanceOwnerAnimationTime(a_pTimer->FrameTime());
        MoveWithRig();
    }
    OfferLift();
    const bool bCalled = IsTeamCalled();
    m_bPressedAgain = false;
    if (bCalled)
    {
        if (CKVector3 vGoal; JudgeLift(ChooseLiftWay(), vGoal) != Lift::None)
            return k_GatherTeam;
        m_pGrabRequest = nullptr;
    }
    const CKVector3 vWay = ChooseWay();
    return vWay != CKVector3() ? PlanMove(vWay) : u8(k_Ready);
}

u8 CKHkPushStack::StateSlide(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Slide);
    if (a_ePhase == CKStatePhase::Leave)
    {
        StopListSound(m_pSounds, k_ScrapeSound);
        return k_Slide;
    }
    if (!m_pHero)
        return k_Idle;
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_Profile = {1.0f, m_fPushMoveRate, 0.0f};
        m_aEvents[k_MoveEvent].Send(this);
        Speak(*m_pHero, 0);
        BeginSlide(0.0f);
        return k_Slide;
    }
    const f32 duration = GetRigDuration();
    const f32 heroDuration = m_pHero->GetAnimationDuration();
    const f32 before = m_Profile.current;
    const f32 force = 0.5f * (before + ApproachValue(m_Profile, a_pTimer->FrameTime()));
    const f32 step = force * a_pTimer->FrameTime() * m_fRigAnimSpeed;
    m_fRigTime += heroDuration > 0.0f ? step * duration / heroDuration : step;
    m_pHero->AdvanceOwnerAnimationTime(step);
    Scrape(force);
    if (m_fRigTime >= duration)
        return EndSlide(*a_pTimer, m_fRigTime - duration);
    MoveWithRig();
    return k_Slide;
}

// It leaves a trail of dust, and grates the higher, the harder he pushes.
void CKHkPushStack::Scrape(f32 a_fForce)
{
    constexpr f32 k_fLeast = 0.7f;
    if (m_pMoveFx)
        m_pMoveFx->AddTrailParticle(GetFoot());
    if (CKSound* pSound = GetListItem(m_pSounds, k_ScrapeSound))
        pSound->SetPitch(std::lerp(k_fLeast, 1.0f, std::min(a_fForce, 1.0f)));
    LoopListSound(m_pSounds, k_ScrapeSound);
}

// --- When it doesn't move

u8 CKHkPushStack::StateBlocked(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Blocked);
    if (a_ePhase == CKStatePhase::Leave || !m_pHero)
        return k_Idle;
    if (a_ePhase == CKStatePhase::Enter)
    {
        PlayHeroClip(u32(m_pAbove ? CKGrpPushStack::k_BlockedHeaveClip : CKGrpPushStack::k_BlockedClip) +
                     m_Move.m_eSide);
        return k_Blocked;
    }
    if (m_pGroup->m_pDustFx)
        m_pGroup->m_pDustFx->AddTrailParticle(GetFoot());
    if (m_pHero->IsAnimationEnding(a_pTimer->FrameTime()) || ChooseWay() != m_Move.m_vWay || m_bPressedAgain ||
        WantsToLetGo())
        return k_Ready;
    m_pHero->AdvanceOwnerAnimationTime(a_pTimer->FrameTime());
    return k_Blocked;
}

u8 CKHkPushStack::StateStrain(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Strain);
    if (a_ePhase == CKStatePhase::Leave)
    {
        StopListSound(m_pSounds, k_ScrapeSound);
        return k_Strain;
    }
    if (!m_pHero)
        return k_Idle;
    if (a_ePhase == CKStatePhase::Enter)
    {
        SetRig(u32(CKGrpPushStack::k_StrainRig) + m_Move.m_eSide, 0.0f);
        PlayHeroClip(u32(CKGrpPushStack::k_StrainClip) + m_Move.m_eSide);
        return k_Strain;
    }
    const f32 duration = GetRigDuration();
    Scrape(duration > 0.0f ? 1.0f - std::abs(2.0f * m_fRigTime / duration - 1.0f) : 0.0f);
    const CKVector3 vWay = ChooseWay();
    if (m_pHero->IsAnimationEnding(a_pTimer->FrameTime()) || (vWay != CKVector3() && vWay != m_Move.m_vWay))
    {
        SetRig(CKGrpPushStack::k_RestRig, 0.0f);
        MoveWithRig();
        return k_Ready;
    }
    m_fRigTime = std::min(m_fRigTime + a_pTimer->FrameTime(), duration);
    m_pHero->AdvanceOwnerAnimationTime(a_pTimer->FrameTime());
    MoveWithRig();
    return k_Strain;
}

// He stands on another block, and gives up.
u8 CKHkPushStack::StateRefuse(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Refuse);
    if (a_ePhase == CKStatePhase::Leave || !m_pHero)
        return k_Idle;
    if (a_ePhase == CKStatePhase::Enter)
    {
        SetUpRig();
        m_Reach.Start(*m_pHero);
        PlayHeroClip(CKGrpPushStack::k_RefuseClip);
        return k_Refuse;
    }
    if (m_pHero->IsAnimationEnding(a_pTimer->FrameTime()))
    {
        ReleaseHero();
        return k_Idle;
    }
    m_pHero->AdvanceOwnerAnimationTime(a_pTimer->FrameTime());
    m_Reach.Advance(*m_pHero, GetHeroPlace(), a_pTimer->FrameTime());
    return k_Refuse;
}

// --- In the air

u8 CKHkPushStack::StateFall(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fStart = 3.3f, k_fRighting = 1.5f, k_fDeepest = 100.0f;
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Fall);
    if (a_ePhase == CKStatePhase::Leave)
    {
        m_bSlidesBack = false;
        return k_Fall;
    }
    if (a_ePhase == CKStatePhase::Enter)
    {
        ReleaseHero();
        StandOn(nullptr);
        m_pStone = nullptr;
        CKGroundHit hit;
        CKVector3 vGround = GetFoot();
        if (FindGround(vGround, GetTolerance(), hit))
            HoldCells({vGround});
        m_Profile = {m_fFallSpeed, m_fFallAcceleration, k_fStart};
        m_aEvents[k_FallEvent].Send(this);
        return k_Fall;
    }
    const f32 seconds = a_pTimer->FrameTime(), before = m_Profile.current;
    const f32 drop = 0.5f * (before + ApproachValue(m_Profile, seconds)) * seconds;
    CKMatrix place = m_pNode->m_Frame.m_Modelling;
    CKVector3 vUp = MoveTowards(place.up, k_vWorldUp, k_fRighting * seconds);
    NormalizeVector3(vUp);
    MakeFrameFromUpByRight(place, vUp, place.at);
    CKGroundHit hit;
    CKVector3 vGround = GetFoot();
    const bool bGround = FindGround(vGround, GetTolerance(), hit);
    if (bGround && vGround.y >= GetFoot().y - drop)
        return Land(vGround, hit);
    SetMatrixPosition(place, GetFoot() - k_vWorldUp * drop);
    PlaceNode(place);
    PutHeroesAside();
    return GetFoot().y < m_v3HomePosition.y - k_fDeepest ? Vanish() : u8(k_Fall);
}

u8 CKHkPushStack::Land(const CKVector3& a_vGround, const CKGroundHit& a_rHit)
{
    if (a_rHit.m_pMesh->m_ui16StateFlags & CCollisionMeshBase::k_Bottomless)
        return Vanish();
    Rest(a_vGround, a_rHit);
    PutHeroesAside();
    PlayListSound(m_pSounds, k_ThudSound);
    if (m_bSlidesBack)
        return k_Glide;
    return m_pAbove ? k_Idle : k_Wobble;
}

u8 CKHkPushStack::Vanish()
{
    constexpr f32 k_fShortest = 0.1f;
    m_aEvents[k_SwallowedEvent].Send(this);
    if (m_pAbove)
        m_pAbove->LoseSupport();
    Hide();
    m_fStateTimer = std::max(m_fRespawnDelay, k_fShortest);
    m_bToBePlaced = m_bAtHome = true;
    return k_Idle;
}

u8 CKHkPushStack::StateWobble(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fStill = 0.01f, k_fLiveliest = 0.9f;
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Wobble);
    if (a_ePhase == CKStatePhase::Leave)
    {
        PlaceUpright(GetFoot());
        return k_Wobble;
    }
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_Profile = {m_fWobbleAmplitude, m_fWobbleRate, 0.0f};
        if (m_pImpactFx && !IsHidden())
            m_pImpactFx->StartBurst(GetFoot());
        return k_Wobble;
    }
    if (m_pAnimationSet)
        return !PlaysClip(k_ui32StoodOnClip) || m_AnimBlend.GetActiveController()->IsEnding(a_pTimer->FrameTime())
                   ? k_Idle
                   : k_Wobble;
    ApproachValue(m_Profile, a_pTimer->FrameTime());
    if (std::abs(m_Profile.target) < k_fStill)
        return k_Idle;
    if (m_Profile.current == m_Profile.target)
        m_Profile.target *= -std::min(m_fWobbleBounce, k_fLiveliest);
    CKMatrix place = m_pNode->m_Frame.m_Modelling;
    CKVector3 vUp = {-m_Move.m_vWay.z * m_Profile.current, 1.0f, m_Move.m_vWay.x * m_Profile.current};
    NormalizeVector3(vUp);
    MakeFrameFromUpByRight(place, vUp, place.at);
    PlaceNode(place);
    return k_Wobble;
}

// --- Without a hero

// Somebody else has it.
u8 CKHkPushStack::StateCarried(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Carried);
    if (a_ePhase == CKStatePhase::Enter)
    {
        ReleaseHero();
        HoldCells({});
        if (m_pCarrier && SendMessage(*m_pCarrier, k_MsgCarried, this) != k_Handled)
            m_pCarrier = nullptr;
    }
    if (a_ePhase == CKStatePhase::Leave)
    {
        m_pNode->UpdateWorldMatrix();
        PlaceUpright(m_pNode->GetWorldPosition());
    }
    if (a_ePhase != CKStatePhase::Update || m_pCarrier)
        return k_Carried;
    m_v3CurrentPosition = m_pNode->GetWorldPosition();
    return Settle() ? k_Idle : k_Fall;
}

// Down from a kerb, and back to where it has been lifted from. It leans with the ground, and slows down.
u8 CKHkPushStack::StateGlide(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fThere = 0.1f;
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Glide);
    if (a_ePhase == CKStatePhase::Leave)
    {
        StopListSound(m_pSounds, k_ScrapeSound);
        return k_Glide;
    }
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_Profile = {m_fFallSpeed, m_fFallAcceleration, 0.0f};
        return k_Glide;
    }
    const CKVector3 vWay = FlattenXZ(m_Move.m_vGoal - GetFoot());
    const f32 share = std::min(ApproachValue(m_Profile, a_pTimer->FrameTime()) * a_pTimer->FrameTime(), 1.0f);
    const bool bThere = LengthVector3(vWay) <= k_fThere;
    CKVector3 vFoot = GetFoot() + vWay * (bThere ? 1.0f : share);
    if (!FindGround(vFoot, GetTolerance(), m_Support))
        return k_Fall;
    if (bThere)
    {
        Rest(vFoot, m_Support);
        return k_Idle;
    }
    CKMatrix place = m_pNode->m_Frame.m_Modelling;
    CKVector3 vUp;
    m_Support.GetWorldNormal(vUp);
    MakeFrameFromUpByRight(place, vUp, place.at);
    SetMatrixPosition(place, vFoot);
    PlaceNode(place);
    PutHeroesAside();
    Scrape(LengthVector3(vWay) * share);
    return k_Glide;
}
