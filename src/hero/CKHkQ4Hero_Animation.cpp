#include "hero/CKHkQ4Hero.h"

#include "enemies/CKHkQ4Enemy.h"

// How his fights look. Whom he holds plays along.

namespace
{
constexpr f32 k_fQuickFade = 0.04f;
constexpr f32 k_fFade = 0.12f;
constexpr f32 k_fSlowFade = 0.2f;

constexpr i32 k_i32FirstActClip = 29; // for the act 0, if it had one here
} // namespace

void CKHkQ4Hero::AnimateAct(CKStatePhase a_ePhase)
{
    const i32 clip = k_i32FirstActClip + static_cast<i32>(m_eAct);
    if (a_ePhase == CKStatePhase::Update && m_Flags.Has(HeroFight::ChoosesSweepSide))
        PlayClip(clip, 0.0f, k_fQuickFade); // anew, at the next enemy
    else if (a_ePhase == CKStatePhase::Update)
        KeepClip(clip, k_fQuickFade);
}

bool CKHkQ4Hero::IsKnockedDown()
{
    return m_Flags.Has(HeroFightState::KnockedOut);
}

void CKHkQ4Hero::AnimateKnockedDown(CKStatePhase a_ePhase)
{
    const bool bStands = m_fSpeed <= m_Tuning.m_fStopSpeedThreshold;
    if (a_ePhase == CKStatePhase::Enter)
        PlayClip(bStands ? 93 : 31, 0.0f, k_fQuickFade);
    if (a_ePhase != CKStatePhase::Update)
        return;
    if (bStands && m_i16CurrentClip == 31)
        PlayClip(93, 0.0f, k_fFade);
    else if (ClipEnds() && m_i16CurrentClip == 31)
        HoldClipEnd();
    else
        KeepClip(ClipEnds() ? 94 : m_i16CurrentClip, k_fFade);
}

void CKHkQ4Hero::AnimateCatch(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        PlayClip(51, 0.0f, k_fQuickFade);
    if (a_ePhase == CKStatePhase::Update)
        KeepClip(m_eAct == HeroAct::CatchFall && m_i16CurrentClip == 51 && ClipEnds() ? 52 : m_i16CurrentClip,
                 k_fQuickFade);
}

void CKHkQ4Hero::AnimatePoweredCombo(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter || (a_ePhase == CKStatePhase::Update && ClipEnds()))
        PlayClip(53, 0.0f, k_fQuickFade);
    else if (a_ePhase == CKStatePhase::Update)
        AdvanceClip(GetFrameTime());
}

bool CKHkQ4Hero::IsSpinning()
{
    return !m_Flags.Has(HeroState::InAir) && (m_eAct == HeroAct::Spin || m_Flags.Has(HeroFight::CounterBegan));
}

void CKHkQ4Hero::AnimateSpin(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        PlayClip(70, 0.0f, k_fQuickFade);
    if (a_ePhase != CKStatePhase::Update)
        return;
    if (ClipEnds() && (m_i16CurrentClip == 70 || m_i16CurrentClip == 72))
        PlayClip(71, 0.0f, k_fQuickFade);
    else if (m_Flags.Has(HeroFight::CounterBegan))
        PlayClip(72, 0.0f, k_fQuickFade);
    else
        AdvanceClip(GetFrameTime());
}

// --- With an enemy in his hands

CKHkQ4Enemy* CKHkQ4Hero::GetHeldEnemy() const
{
    return CastTo<CKHkQ4Enemy>(m_pActionTarget);
}

void CKHkQ4Hero::AnimateJumpSlam(CKStatePhase a_ePhase)
{
    i32 clip = m_i16CurrentClip;
    if (a_ePhase == CKStatePhase::Enter)
        clip = 67;
    else if (a_ePhase != CKStatePhase::Update)
        return;
    else if (m_Flags.Has(HeroState::Landed))
        clip = 69;
    else if (clip == 67 && ClipEnds())
        clip = 68;

    if (a_ePhase == CKStatePhase::Update && clip == m_i16CurrentClip)
    {
        AdvanceClip(GetFrameTime());
        return AdvanceHeldEnemyClip(GetFrameTime());
    }
    PlayClip(clip, 0.0f, k_fQuickFade);
    if (clip != 69)
        PlayHeldEnemyClip(clip, 0.0f, k_fQuickFade);
}

i32 CKHkQ4Hero::GetGrabClip() const
{
    switch (m_eAct)
    {
    case HeroAct::Hold:
        return m_fSpeed != 0.0f || FacesElsewhere() ? 58 : 57;
    case HeroAct::Beat:
        return 60;
    case HeroAct::Throw:
        return 59;
    case HeroAct::Lift:
        return 61;
    default:
        return 56;
    }
}

void CKHkQ4Hero::AnimateGrab(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        PlayClip(56, 0.0f, k_fQuickFade);
        PlayHeldEnemyClip(56, 0.0f, k_fQuickFade);
    }
    if (a_ePhase != CKStatePhase::Update)
        return;

    const i32 clip = GetGrabClip();
    if (clip == m_i16CurrentClip)
    {
        const f32 step = clip == 58 ? LocomotionStep(m_ui8SpeedLevel, HeroSlope::Flat) : GetFrameTime();
        AdvanceClip(step);
        return AdvanceHeldEnemyClip(step);
    }
    const CKHkQ4Enemy* pEnemy = GetHeldEnemy();
    const bool bInStep = m_eHeroKind == HeroKind::Second && (clip == 57 || clip == 58) && pEnemy;
    const f32 start = bInStep ? pEnemy->GetAnimationTime() : 0.0f;
    const f32 fade = clip == 57 ? k_fSlowFade : clip == 59 ? k_fQuickFade : k_fFade;
    PlayClip(clip, start, fade);
    PlayHeldEnemyClip(clip, start, fade);
}

i32 CKHkQ4Hero::GetCarryClip() const
{
    if (m_eAct == HeroAct::Swing)
        return 66;
    if (m_Flags.Has(HeroState::InAir))
        return 65;
    return m_fSpeed != 0.0f || FacesElsewhere() ? 63 : 62;
}

void CKHkQ4Hero::AnimateCarrying(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        PlayClip(62, 0.0f, k_fQuickFade);
        PlayHeldEnemyClip(62, 0.0f, 0.0f);
    }
    if (a_ePhase != CKStatePhase::Update)
        return;

    const auto isPlainCarrying = [](i32 a_i32Clip) { return a_i32Clip == 62 || a_i32Clip == 63 || a_i32Clip == 65; };
    const i32 clip = GetCarryClip();
    if (clip == m_i16CurrentClip)
    {
        AdvanceClip(GetFrameTime());
        AdvanceHeldEnemyClip(GetFrameTime());
    }
    else if (isPlainCarrying(clip) && isPlainCarrying(m_i16CurrentClip))
        PlayClip(clip, ClipStartInPhase(clip) + GetFrameTime(), k_fFade);
    else
    {
        const f32 fade = m_i16CurrentClip == 66 ? 0.0f : clip == 62 ? k_fSlowFade : k_fQuickFade;
        PlayClip(clip, 0.0f, fade);
        PlayHeldEnemyClip(clip, 0.0f, fade);
    }
}

void CKHkQ4Hero::PlayHeldEnemyClip(i32 a_i32Clip, f32 a_fStartTime, f32 a_fBlendTime)
{
    CKHkQ4Enemy* pEnemy = GetHeldEnemy();
    const bool bFirst = m_eHeroKind == HeroKind::First;
    i32 number = -1;
    if (a_i32Clip >= 56 && a_i32Clip <= 61)
        number = a_i32Clip == 58 && !bFirst ? 13 : a_i32Clip - (bFirst ? 51 : 44);
    else if (a_i32Clip == 62 || a_i32Clip == 63 || a_i32Clip == 65)
        number = bFirst ? 11 : 18;
    else if (a_i32Clip >= 66 && a_i32Clip <= 68)
        number = 90 - a_i32Clip;
    if (!pEnemy || number < 0)
        return;

    const u8 index = pEnemy->GetAnimationIndex(static_cast<u32>(number));
    if (index == CKHkQ4Enemy::k_ui8NoAnimation || index == m_ui8LastHeldEnemyAnim)
        return;
    pEnemy->PlayListAnimation(index, 1, a_fBlendTime, a_fStartTime);
    m_ui8LastHeldEnemyAnim = index;
}

void CKHkQ4Hero::AdvanceHeldEnemyClip(f32 a_fStep)
{
    if (CKHkQ4Enemy* pEnemy = GetHeldEnemy())
        pEnemy->AdvanceHeldAnimation(a_fStep);
}

// The arm that holds the companion up has a channel of its own, which plays the same clips.
void CKHkQ4Hero::PostAnimationLayer()
{
    constexpr u32 k_ui32ArmChannel = 2;
    if (m_eHeroKind != HeroKind::Second || m_aAnimChannels.size() <= k_ui32ArmChannel)
        return;
    CAnimChannel& rArm = m_aAnimChannels[k_ui32ArmChannel];
    if (!m_Flags.Has(HeroFight::CarriesCompanion))
    {
        if (rArm.GetClip() != CAnimChannel::k_i32NoClip)
            rArm.FadeOut(m_fClipBlendTime);
    }
    else if (m_Flags.Has(HeroState::ClipStarted))
        PlayOnChannel(k_ui32ArmChannel, m_i16CurrentClip, m_fClipStartTime, m_fClipBlendTime);
    else
        rArm.Advance(m_fClipStep);
}
