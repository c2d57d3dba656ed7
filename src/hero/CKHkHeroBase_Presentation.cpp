#include "hero/CKHkHeroBase.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKWaterSplashFx.h"
#include "fx/effects/CKWaterWaveFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/shadow/CKSrvShadow.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKGroundProbe.h"

// What is seen and heard of a frame, once it is over: steps, hands, splashes, and his shadow.

namespace
{
// As the group counts them.
enum class HeroSound : u32
{
    Step,
    Landing,
    Jump,
    Hurt,
    SwimStroke,
    Dipping,
    TakingControl,
    Teetering,
    TakingHold,
    Shuffle,
    SideStep,
    Strike,
    Shout,
    HitLanded,
    Dive,
    DiveLanding,
};
enum class FootEffect : u32
{
    Dust,
    HandDust,
    TakingHold,
};
} // namespace

void CKHkHeroBase::PostUpdate()
{
    const CCollisionMeshBase* pGround = m_GroundHit.m_pMesh;
    const bool bWasInWater = m_Flags.Has(HeroMode::InWater);
    const bool bInWater =
        pGround && pGround->m_ui16Flags & CCollisionMeshBase::k_Water && pGround->m_fSurfaceHeight >= m_vPosition.y;
    m_Flags.Set(HeroMode::InWater, bInWater);
    m_Flags.Set(HeroMode::EnteredWater, bInWater && !bWasInWater);
    m_Flags.Set(HeroBehaviour::LeftWater, !bInWater && bWasInWater);
    m_ui8SurfaceSet = bInWater;
    NoticeSteps();
    PlaceView();

    UpdateFootEffects();
    UpdateHeroEffects();
    UpdateHeroTrails();
    UpdateMovementSounds();
    UpdateHeroSounds();
    UpdateShadowAndWater();
    UpdateHeroPresentation();
}

bool CKHkHeroBase::HasClipPassed(u8 a_ui8Phase) const
{
    const f32 duration = GetClipDuration();
    if (duration <= 0.0f)
        return false;
    const f32 now = m_aAnimChannels.front().GetTime();
    const f32 phase = a_ui8Phase * 0.01f * duration;
    return std::max(0.0f, now - m_fClipStep) <= phase && phase < now;
}

void CKHkHeroBase::NoticeSteps()
{
    const bool bWalks = m_Flags.Has(HeroState::WalkClip);
    m_Flags.Set(HeroState::LeftStep, bWalks && HasClipPassed(m_Tuning.m_ui8StepPhaseA));
    m_Flags.Set(HeroState::RightStep,
                bWalks && (HasClipPassed(m_Tuning.m_ui8StepPhaseB) || m_Flags.Has(HeroMode::StartedMoving)));
    const bool bShuffles = m_Flags.Has(HeroBehaviour::Hanging) && m_eHang == HeroHang::Shuffle;
    m_Flags.Set(HeroSystem::LeftHandStep, bShuffles && HasClipPassed(m_Tuning.m_ui8HandPhaseA));
    m_Flags.Set(HeroSystem::RightHandStep, bShuffles && HasClipPassed(m_Tuning.m_ui8HandPhaseB));
}

// --- Dust

void CKHkHeroBase::UpdateFootEffects()
{
    if (m_ui8SurfaceSet != 0) // water raises none
        return;
    const auto burst = [this](FootEffect a_eEffect, const CKVector3& a_vPoint)
    {
        const u8 index = m_pHeroGroup->GetEffectIndex(m_ui8HeroIndex, static_cast<u32>(a_eEffect));
        if (index < m_apEffectObjects.size() && m_apEffectObjects[index])
            m_apEffectObjects[index]->StartBurst(a_vPoint);
    };
    const auto burstAt = [&](bool a_bDue, FootEffect a_eEffect, HeroAnchor a_eAnchor)
    {
        const CSGHotSpot* pAnchor = a_bDue ? FindAnchor(a_eAnchor) : nullptr;
        CKVector3 vPoint;
        if (pAnchor && pAnchor->GetWorldPosition(vPoint))
            burst(a_eEffect, vPoint);
    };
    burstAt(m_Flags.Has(HeroState::LeftStep), FootEffect::Dust, HeroAnchor::LeftFoot);
    burstAt(m_Flags.Has(HeroState::RightStep), FootEffect::Dust, HeroAnchor::RightFoot);
    burstAt(m_Flags.Has(HeroSystem::LeftHandStep), FootEffect::HandDust, HeroAnchor::LeftHand);
    burstAt(m_Flags.Has(HeroSystem::RightHandStep), FootEffect::HandDust, HeroAnchor::RightHand);
    if (m_Flags.Has(HeroSystem::TakesHold))
        burst(FootEffect::TakingHold, m_vHangPoint);
}

// --- Sounds

void CKHkHeroBase::PlaySound(u32 a_ui32Index, f32 a_fVolume, bool a_bVaried)
{
    constexpr f32 k_fVariation = 0.08f;
    CKSound* pSound = GetListItem(m_pSoundList, a_ui32Index);
    if (!pSound)
        return;
    pSound->AttachToNode(m_pNode);
    if (a_fVolume != k_fOwnVolume)
        pSound->SetVolume(a_fVolume);
    if (a_bVaried)
        pSound->m_fPitchVariation = std::max(pSound->m_fPitchVariation, k_fVariation);
    pSound->Play();
}

void CKHkHeroBase::UpdateMovementSounds()
{
    const f32 volume = IsControlled() ? m_Tuning.m_fPlayerStepVolume : m_Tuning.m_fFollowerStepVolume;
    const auto play = [this](bool a_bDue, HeroSound a_eSound, u32 a_ui32Offset = 0, f32 a_fVolume = k_fOwnVolume,
                             bool a_bVaried = false)
    {
        const u8 index = m_pHeroGroup->GetSoundIndex(static_cast<u32>(a_eSound));
        if (a_bDue && index != CKGrpHeroBase::k_ui8NoSlot)
            PlaySound(index + a_ui32Offset, a_fVolume, a_bVaried);
    };
    const bool bLands = m_Flags.Has(HeroState::Landed);
    const bool bDips = m_Flags.Has(HeroMode::EnteredWater);
    const bool bClipStarts = m_Flags.Has(HeroState::ClipStarted);
    play(m_Flags.HasAny(HeroState::LeftStep, HeroState::RightStep), HeroSound::Step, m_ui8SurfaceSet, volume, true);
    play((bLands && !m_Flags.Has(HeroMode::InWater)) || bDips, HeroSound::Landing, m_ui8SurfaceSet, volume);
    play(m_Flags.Has(HeroState::JumpStarted) && !IsClimbing(), HeroSound::Jump, m_ui8JumpRow, volume);
    play(m_Flags.Has(HeroState::Hit), HeroSound::Hurt);
    play(m_Flags.Has(HeroBehaviour::Swimming) && (bClipStarts || ClipEnds()) &&
             m_ui8SpeedLevel != m_pHeroGroup->GetSwimSpeedRow(m_ui8HeroIndex),
         HeroSound::SwimStroke);
    play(bDips, HeroSound::Dipping);
    play((m_Flags.Has(HeroMode::RoleChanged) && IsControlled() &&
          !m_Flags.HasAny(HeroState::Restarted, HeroAction::QuietSwitch)) ||
             m_Flags.Has(HeroAction::LeadTaken),
         HeroSound::TakingControl);
    play(m_Flags.Has(HeroSystem::AtEdge), HeroSound::Teetering);
    play(m_Flags.Has(HeroSystem::TakesHold), HeroSound::TakingHold);

    const bool bShuffles = m_i16CurrentClip == 75 || m_i16CurrentClip == 76;
    const bool bStepsAside = m_i16CurrentClip == 79 || m_i16CurrentClip == 80;
    const bool bWraps = !m_aAnimChannels.empty() && m_aAnimChannels.front().GetTime() < m_fClipStep;
    play(IsClimbing() && bShuffles && bWraps && !bClipStarts, HeroSound::Shuffle, 0, k_fOwnVolume, true);
    play(IsClimbing() && bStepsAside && bClipStarts, HeroSound::SideStep, 0, k_fOwnVolume, true);

    const bool bStrikes = bClipStarts && m_i8ComboStep >= 0;
    play(bStrikes, HeroSound::Strike, static_cast<u32>(std::max<i32>(m_i8ComboStep, 0)));
    play(bStrikes && RandFraction() * 100.0f < m_Tuning.m_ui8VoiceChance, HeroSound::Shout, RandInt() & 1);
    play(m_Flags.Has(HeroAction::Struck), HeroSound::HitLanded, RandInt() & 1);
    play(m_Flags.Has(HeroAction::DiveBegan), HeroSound::Dive);
    play(m_eAct == HeroAct::Dive && bLands && !m_Flags.Has(HeroSystem::GroundSwallows), HeroSound::DiveLanding);
}

// --- Shadow and water

void CKHkHeroBase::UpdateShadowAndWater()
{
    const bool bHidden =
        m_Flags.HasAny(HeroMode::GroundHidesShadow, HeroAction::SingleShadowOff, HeroBehaviour::ShadowHidden);
    SetShadowRegistered(!bHidden);
    if (!bHidden)
        UpdateShadowRecord();
    UpdateWater();
    UpdateGrip();
}

void CKHkHeroBase::SetShadowRegistered(bool a_bOn)
{
    CKSrvShadow* pService = Pages().m_pSrvShadow;
    if (!pService || a_bOn == m_ShadowRecord.m_bRegistered)
        return;
    if (a_bOn)
        pService->AddCaster(m_pShadowObject, m_pNode, m_ShadowRecord);
    else
        pService->RemoveCaster(m_ShadowRecord);
}

void CKHkHeroBase::UpdateShadowRecord()
{
    const CSGHotSpot* pRoot = FindAnchor(HeroAnchor::Root);
    CKVector3 vPoint;
    if ((IsOwnerClipPlaying() || m_Flags.Has(HeroAction::DivesInAir)) && pRoot && pRoot->GetWorldPosition(vPoint))
    {
        // The model isn't where he is.
        CKGroundHit hit;
        if (!ProbeGround(hit, vPoint, m_GroundFilter))
            return;
        m_ShadowRecord.m_vPoint = vPoint;
        hit.GetWorldNormal(m_ShadowRecord.m_vNormal);
        m_ShadowRecord.m_fHeight = hit.m_fDistance;
        const bool bNone = hit.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_NoShadow;
        m_ShadowRecord.m_ui8Flags = bNone ? CKShadowCasterInfo::k_NoShadow : 0;
    }
    else if (m_GroundHit.m_ui32Status <= CKGroundHit::k_AboveWithin1)
    {
        m_ShadowRecord.m_vPoint = m_vGroundPosition;
        m_ShadowRecord.m_vNormal = m_vGroundNormal;
        const CNode* pView = IsClimbing() ? m_pHeroGroup->GetHeroNode(m_ui8HeroIndex) : nullptr;
        const f32 carried = pView ? std::abs(pView->GetPosition().y) : 0.0f; // see PlaceView
        m_ShadowRecord.m_fHeight = m_GroundHit.m_fDistance + carried;
        m_ShadowRecord.m_ui8Flags = 0;
    }
}

void CKHkHeroBase::UpdateWater()
{
    CKVector3 vSurface = m_vPosition;
    if (m_GroundHit.m_pMesh && m_GroundHit.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_Water)
        vSurface.y = m_GroundHit.m_pMesh->m_fSurfaceHeight;

    CKSrvFx* pEffects = Pages().m_pSrvFx;
    const bool bLeapsOut = m_Flags.Has(HeroBehaviour::LeftWater) && m_Flags.Has(HeroState::InAir);
    if (pEffects && (m_Flags.Has(HeroMode::EnteredWater) || bLeapsOut))
        if (auto* pSplash = pEffects->Take<CKWaterSplashNodeFx>(m_pSplashData, this))
        {
            pSplash->Splash(vSurface, this);
            pSplash->Release(this);
        }

    const bool bRipples =
        m_Flags.Has(HeroBehaviour::Swimming) ? m_Flags.Has(HeroBehaviour::AtSurface) : m_Flags.Has(HeroMode::InWater);
    if (!bRipples)
        return StopRipples();
    if (!m_pRipples && pEffects)
        m_pRipples = pEffects->Take<CKWaterWaveNodeFx>(m_pWaveData, this);
    if (m_pRipples)
        m_pRipples->MoveTo(vSurface, this);
}

void CKHkHeroBase::StopRipples()
{
    if (!m_pRipples)
        return;
    m_pRipples->StopEmitting(this);
    m_pRipples->Release(this);
    m_pRipples = nullptr;
}

// --- How long he can hang

void CKHkHeroBase::UpdateGrip()
{
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const f32 limit = m_fHangTimeLimit;
    if (limit == 0.0f || m_fHangStart == k_fNoTime || !pGame)
        return;
    if (!m_Flags.HasAny(HeroState::InAir, HeroMode::Attached))
        m_Flags.Set(HeroAction::GripRecovers);
    if (m_Flags.Has(HeroAction::GripPaused))
        m_fHangStart += GetFrameTime();

    f32 left = std::max(0.0f, limit - (GetNow() - m_fHangStart));
    if (m_Flags.Has(HeroAction::GripRecovers))
    {
        const f32 refill = m_Tuning.m_fHangRefillTime;
        left = refill > 0.0f ? std::min(limit, left + GetFrameTime() * (1.0f + limit / refill)) : limit;
        m_fHangStart = GetNow() - (limit - left);
        if (left >= limit)
        {
            pGame->HideSpecialGauge(m_ui8HeroIndex);
            m_fHangStart = k_fNoTime;
            m_Flags.Clear(HeroAction::GripRecovers);
            return;
        }
    }
    pGame->ShowSpecialGauge(m_ui8HeroIndex);
    pGame->SetSpecialGaugeValue(m_ui8HeroIndex, left);
}

void CKHkHeroBase::ReleaseHeldEffects()
{
    StopRipples();
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get(); pGame && m_fHangStart != k_fNoTime)
        pGame->HideSpecialGauge(m_ui8HeroIndex);
    ResetHeroPresentation();
}
