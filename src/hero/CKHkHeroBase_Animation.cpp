#include "hero/CKHkHeroBase.h"

#include "core/CKApproach.h"
#include "core/CKUtils.h"
#include "hero/CKGrpHeroBase.h"
#include "platform/gfx/Clip.h"

#include <algorithm>

// The layer that shows what the others have decided, and the rows in which he is on his feet.

namespace
{
constexpr f32 k_fQuickFade = 0.04f; // into what surprises
constexpr f32 k_fFade = 0.12f;
constexpr f32 k_fSlowFade = 0.2f;
} // namespace

void CKHkHeroBase::RunAnimationLayer()
{
    if (m_Flags.Has(HeroMode::OwnerAnimates))
    {
        if (m_AnimationLayer.GetRow())
        {
            m_AnimationLayer.Stop(*this);
            StopOtherChannels();
        }
        if (m_Flags.Has(HeroSystem::OwnerClip) && !m_aAnimChannels.empty())
            m_aAnimChannels.front().UpdateFade(GetFrameTime());
        return;
    }

    const CKHeroStateRow* pRow = m_AnimationLayer.FindRow(*this);
    m_Flags.Clear(HeroState::ClipStarted);
    m_AnimationLayer.SwitchTo(*this, pRow);
    m_AnimationLayer.Update(*this);
    PostAnimationLayer();

    const u32 speech = m_pHeroGroup->GetSpeechChannel(m_ui8HeroIndex);
    for (u32 i = 0; i < m_aAnimChannels.size(); ++i)
        if (i != speech)
            m_aAnimChannels[i].UpdateFade(GetFrameTime());
}

// --- Clips

void CKHkHeroBase::PlayClip(i32 a_i32Clip, f32 a_fStartTime, f32 a_fBlendTime)
{
    if (!m_aAnimChannels.empty())
    {
        const bool bAtOnce = m_Flags.HasAny(HeroState::Restarted, HeroAction::CutsClips);
        m_aAnimChannels.front().Play(a_i32Clip, a_fStartTime, bAtOnce ? 0.0f : a_fBlendTime);
    }
    m_fClipBlendTime = a_fBlendTime;
    m_fClipStartTime = a_fStartTime;
    m_i16CurrentClip = static_cast<i16>(a_i32Clip);
    m_Flags.Set(HeroState::ClipStarted);
    m_Flags.Clear(HeroState::ClipEnds);
}

void CKHkHeroBase::AdvanceClip(f32 a_fStep)
{
    if (!m_aAnimChannels.empty())
        m_aAnimChannels.front().Advance(a_fStep);
    m_fClipStep = a_fStep;
}

void CKHkHeroBase::HoldClipEnd()
{
    constexpr f32 k_fBeforeEnd = 0.01f;
    if (!m_aAnimChannels.empty())
        AdvanceClip(m_aAnimChannels.front().GetDuration() - k_fBeforeEnd - m_aAnimChannels.front().GetTime());
}

void CKHkHeroBase::KeepClip(i32 a_i32Clip, f32 a_fBlendTime)
{
    if (a_i32Clip != m_i16CurrentClip)
        PlayClip(a_i32Clip, 0.0f, a_fBlendTime);
    else
        AdvanceClip(GetFrameTime());
}

f32 CKHkHeroBase::ClipStartInPhase(i32 a_i32Clip) const
{
    if (m_aAnimChannels.empty())
        return 0.0f;
    const CAnimChannel& rChannel = m_aAnimChannels.front();
    const gfx::Clip* pClip = rChannel.FindClip(a_i32Clip);
    const f32 duration = rChannel.GetDuration();
    return pClip && duration > 0.0f ? pClip->m_fDuration / duration * rChannel.GetTime() : 0.0f;
}

// A clip is made for the speed of its row. His feet keep pace with what he really makes, within reason.
f32 CKHkHeroBase::LocomotionStep(u32 a_ui32SpeedRow, HeroSlope a_eSlope) const
{
    const f32 tolerance = m_Tuning.m_ui8ClipRateTolerance * 0.01f;
    const f32 madeFor =
        a_ui32SpeedRow < m_aSpeedRows.size() ? m_aSpeedRows[a_ui32SpeedRow].m_afSpeeds[std::size_t(a_eSlope)] : 0.0f;
    const f32 rate = madeFor > 0.0f ? m_fSpeed / madeFor : 1.0f;
    return GetFrameTime() * Confine(rate, 1.0f - tolerance, 1.0f + tolerance);
}

void CKHkHeroBase::PlayOnChannel(u32 a_ui32Channel, i32 a_i32Clip, f32 a_fStartTime, f32 a_fBlendTime)
{
    if (a_ui32Channel < m_aAnimChannels.size())
        m_aAnimChannels[a_ui32Channel].Play(a_i32Clip, a_fStartTime, a_fBlendTime);
}

void CKHkHeroBase::StopOtherChannels()
{
    const u32 speech = m_pHeroGroup->GetSpeechChannel(m_ui8HeroIndex);
    for (u32 i = 1; i < m_aAnimChannels.size(); ++i)
        if (i != speech)
            m_aAnimChannels[i].m_Driver.StopFade();
}

// --- On his feet

bool CKHkHeroBase::IsRowAnimated(i32 a_i32Clip) const
{
    return m_AnimationLayer.GetRow() && m_AnimationLayer.GetRow()->m_ui16Clip == a_i32Clip;
}

void CKHkHeroBase::AnimateClip(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        PlayClip(m_AnimationLayer.GetRow()->m_ui16Clip, 0.0f, m_AnimationLayer.GetRow()->m_fFadeTime);
    else if (a_ePhase == CKStatePhase::Update)
        AdvanceClip(GetFrameTime());
}

void CKHkHeroBase::AnimateStanding(CKStatePhase a_ePhase)
{
    AnimateClip(a_ePhase);
    if (a_ePhase == CKStatePhase::Leave)
        m_fLastIdleCheckTime = k_fNoTime;
}

// Now and then he does something, out of boredom.
bool CKHkHeroBase::WantsIdleVariant()
{
    if (!m_Options.m_bIdleVariants || m_Flags.Has(HeroState::NoIdleVariants))
        return false;
    if (IsRowAnimated(0) && !ClipEnds())
        return true;
    if (GetNow() - m_fLastIdleCheckTime <= m_Tuning.m_fIdleVariantInterval)
        return false;
    if (m_Tuning.m_ui8IdleVariantCount != 0 && RandFraction() * 100.0f < m_Tuning.m_ui8IdleVariantChance)
        return true;
    m_fLastIdleCheckTime = GetNow();
    return false;
}

void CKHkHeroBase::AnimateIdleVariant(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        const i32 count = m_Tuning.m_ui8IdleVariantCount;
        PlayClip(std::min(i32(RandFraction() * f32(count)), count - 1), 0.0f, k_fSlowFade);
    }
    else if (a_ePhase == CKStatePhase::Update)
        AdvanceClip(GetFrameTime());
    else
        m_fLastIdleCheckTime = GetNow();
}

bool CKHkHeroBase::AreEnemiesAlert()
{
    return m_pHeroGroup->m_ui32HeroFlags & CKGrpHeroBase::k_EnemiesAlert;
}

bool CKHkHeroBase::IsRelaxing()
{
    return m_Flags.Has(HeroAction::AttackEnded) || (IsRowAnimated(38) && !ClipEnds());
}

bool CKHkHeroBase::FacesElsewhere() const
{
    constexpr f32 k_fSame = 0.02f;
    const CKVector3 vDifference = m_vWantedDirection - m_vDirection;
    return std::max({std::abs(vDifference.x), std::abs(vDifference.y), std::abs(vDifference.z)}) > k_fSame;
}

bool CKHkHeroBase::IsTurningOnSpot()
{
    return m_Options.m_bUseWantedMove && !IgnoresSteering() && FacesElsewhere();
}

// --- Walking and running

bool CKHkHeroBase::IsWalking()
{
    return m_Options.m_bUseWantedMove && (m_fSpeed != 0.0f || m_Flags.Has(HeroMode::NodeOffset));
}

// Whoever speeds up is shown at the gait that he is about to reach. Only three have clips.
u32 CKHkHeroBase::GetWalkLevel() const
{
    constexpr f32 k_fAhead = 1.1f;
    constexpr f32 k_fAsFastAsItGets = 1000.0f;
    const u32 level = SpeedLevelFor(m_fSpeed == 0.0f ? k_fAsFastAsItGets : m_fSpeed * k_fAhead);
    return std::clamp(level, 1u, 3u);
}

i32 CKHkHeroBase::GetWalkClip() const
{
    return static_cast<i32>(7 + 3 * (GetWalkLevel() - 1) + static_cast<u32>(m_eSlope));
}

void CKHkHeroBase::AnimateWalking(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        PlayClip(GetWalkClip(), 0.0f, k_fFade);
        m_Flags.Set(HeroState::WalkClip);
        break;
    case CKStatePhase::Update:
        if (const i32 clip = GetWalkClip(); clip != m_i16CurrentClip)
            PlayClip(clip, ClipStartInPhase(clip), k_fFade);
        AdvanceClip(LocomotionStep(GetWalkLevel(), m_eSlope));
        break;
    case CKStatePhase::Leave:
        m_Flags.Clear(HeroState::WalkClip);
        break;
    }
}

// From the top speed only.
bool CKHkHeroBase::IsBraking()
{
    if (!IsControlled() || m_Flags.Has(HeroAction::NoBraking) || m_Move.m_fWantedSpeed != 0.0f)
        return false;
    return m_Flags.Has(HeroAction::Braking) ? !ClipEnds() : SpeedLevelFor(1000.0f) == m_ui8PreviousSpeedLevel;
}

void CKHkHeroBase::AnimateBraking(CKStatePhase a_ePhase)
{
    AnimateClip(a_ePhase);
    if (a_ePhase != CKStatePhase::Update)
        m_Flags.Set(HeroAction::Braking, a_ePhase == CKStatePhase::Enter);
}

bool CKHkHeroBase::IsTeetering()
{
    return m_Flags.HasAny(HeroSystem::EdgeStop, HeroSystem::EdgeRecoil) ||
           (m_fSpeed == 0.0f && m_i16CurrentClip == 30 && !ClipEnds());
}

void CKHkHeroBase::AnimateTeetering(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        PlayClip(29, 0.0f, k_fFade);
    if (a_ePhase != CKStatePhase::Update)
        return;
    if (m_Flags.Has(HeroSystem::EdgeRecoil) && m_i16CurrentClip == 29)
        PlayClip(30, 0.0f, k_fQuickFade);
    else if (m_i16CurrentClip == 29 && ClipEnds())
        HoldClipEnd();
    else
        AdvanceClip(GetFrameTime());
}

// --- What happens to him, and the strikes that all heroes have

void CKHkHeroBase::AnimateCombo(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Update)
        KeepClip(34 + m_i8ComboStep, k_fQuickFade);
}

void CKHkHeroBase::AnimateDive(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        PlayClip(39, 0.0f, k_fQuickFade);
    if (a_ePhase != CKStatePhase::Update)
        return;
    const bool bLands = !m_Flags.HasAny(HeroState::InAir, HeroAction::DiveBegan);
    KeepClip(bLands ? 40 : m_i16CurrentClip, k_fQuickFade);
}

bool CKHkHeroBase::IsSliding()
{
    return m_Flags.Has(HeroMode::Sliding);
}

void CKHkHeroBase::AnimateSliding(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        PlayClip(27, 0.0f, k_fQuickFade);
    if (a_ePhase == CKStatePhase::Update)
        KeepClip(m_i16CurrentClip == 27 && ClipEnds() ? 28 : m_i16CurrentClip, k_fFade);
}

bool CKHkHeroBase::IsThrownBack()
{
    return m_Flags.Has(HeroState::KnockedBack);
}

// He flies, and gets up as soon as he lies.
void CKHkHeroBase::AnimateThrownBack(CKStatePhase a_ePhase)
{
    const bool bLies = m_fSpeed <= m_Tuning.m_fStopSpeedThreshold;
    if (a_ePhase == CKStatePhase::Enter)
        PlayClip(bLies ? 32 : 31, 0.0f, k_fQuickFade);
    if (a_ePhase != CKStatePhase::Update)
        return;
    if (bLies && m_i16CurrentClip == 31)
        PlayClip(32, 0.0f, k_fFade);
    else if (ClipEnds() && m_i16CurrentClip != 31)
        HoldClipEnd();
    else
        AdvanceClip(GetFrameTime());
}
