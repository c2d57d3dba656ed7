#include "hero/CKHkHeroBase.h"

#include <algorithm>

// How he looks where he isn't on his feet: in the air, and at a ledge.

namespace
{
constexpr f32 k_fQuickFade = 0.04f; // into what surprises
constexpr f32 k_fFade = 0.12f;
constexpr f32 k_fSlowFade = 0.2f;

// Each jump row has its own five clips.
constexpr i32 k_i32FirstJumpClip = 17;
enum JumpPhase : i32
{
    k_TakesOff,
    k_BeginsToFall,
    k_Falls,
    k_LandsStanding,
    k_LandsRunning,
    k_JumpPhaseCount
};

// Of a pair, the left one comes first.
constexpr i32 k_i32FirstHangClip = 73;
enum HangClip : i32
{
    k_TakesHold,
    k_HangsStill,
    k_Shuffles,
    k_EndsShuffle = 4,
    k_StepsAside = 6,
    k_StepsOn = 8,
    k_TurnsOuterCorner = 10,
    k_TurnsInnerCorner = 12,
    k_ReachesUp = 14,
    k_HopsUp,
    k_ClimbsUp,
    k_ClimbsDown,
};
constexpr bool IsOneOf(i32 a_i32Clip, HangClip a_ePair)
{
    return a_i32Clip == a_ePair || a_i32Clip == a_ePair + 1;
}
} // namespace

// --- Jumps

bool CKHkHeroBase::IsJumping()
{
    const bool bLandingPlays = !ClipEnds() && ((m_Flags.Has(HeroState::LandsStanding) && m_fSpeed == 0.0f) ||
                                               m_Flags.Has(HeroState::LandsRunning));
    return m_Options.m_bCanJump &&
           (m_Flags.HasAny(HeroState::InAir, HeroState::Landed, HeroBehaviour::ActionLanded) || bLandingPlays);
}

void CKHkHeroBase::PlayJumpClip(i32 a_i32Clip, f32 a_fStartTime, f32 a_fBlendTime)
{
    PlayClip(a_i32Clip, a_fStartTime, a_fBlendTime);
    m_Flags.Clear(HeroState::LandsStanding, HeroState::LandsRunning, HeroState::WalkClip);
}

void CKHkHeroBase::BeginJumpClip()
{
    if (m_Flags.Has(HeroState::JumpStarted))
        return;
    if (m_Flags.Has(HeroSystem::LetGo))
        PlayClip(k_i32FirstJumpClip + k_Falls, 0.0f, 0.4f);
    else
        PlayClip(k_i32FirstJumpClip + k_BeginsToFall, 0.0f, k_fSlowFade);
}

void CKHkHeroBase::AnimateJump(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        return BeginJumpClip();
    if (a_ePhase == CKStatePhase::Leave)
        return m_Flags.Clear(HeroState::LandsStanding, HeroState::LandsRunning, HeroState::WalkClip);

    const i32 phase = (m_i16CurrentClip - k_i32FirstJumpClip) % k_JumpPhaseCount;
    if (m_Flags.Has(HeroState::JumpStarted))
        PlayJumpClip(k_i32FirstJumpClip + k_JumpPhaseCount * m_ui8JumpRow, 0.0f, k_fQuickFade);
    else if (m_Flags.Has(HeroState::InAir) && m_Flags.HasAny(HeroState::LandsStanding, HeroState::LandsRunning))
        PlayJumpClip(k_i32FirstJumpClip + k_BeginsToFall, 0.0f, k_fSlowFade);
    else if (m_Flags.HasAny(HeroState::Landed, HeroBehaviour::ActionLanded))
        LandClip(phase);
    else if ((phase == k_BeginsToFall || phase == k_Falls) && m_fVerticalSpeed > 0.0f)
        PlayJumpClip(k_i32FirstJumpClip, 0.0f, k_fQuickFade);
    else if (m_Flags.Has(HeroState::LandsRunning) && m_fSpeed == 0.0f)
        PlayJumpClip(m_i16CurrentClip - 1, ClipStartInPhase(m_i16CurrentClip - 1), k_fSlowFade);
    else if (!ClipEnds() && (m_fVerticalSpeed > 0.0f || phase != k_TakesOff))
        AdvanceClip(GetFrameTime());
    else
        NextJumpClip(phase);
}

void CKHkHeroBase::LandClip(i32 a_i32Phase)
{
    const i32 rows = static_cast<i32>(m_aJumpRows.size());
    const i32 row = (m_i16CurrentClip - a_i32Phase - k_i32FirstJumpClip) / k_JumpPhaseCount;
    const i32 first = m_Flags.Has(HeroState::Landed)
                          ? k_i32FirstJumpClip + k_JumpPhaseCount * std::clamp(row, 0, std::max(rows - 1, 0))
                          : k_i32FirstJumpClip;
    const bool bStands = m_fSpeed == 0.0f;
    PlayClip(first + (bStands ? k_LandsStanding : k_LandsRunning), 0.0f, k_fQuickFade);
    m_Flags.Set(bStands ? HeroState::LandsStanding : HeroState::LandsRunning);
    m_Flags.Set(HeroState::WalkClip, !bStands);
}

void CKHkHeroBase::NextJumpClip(i32 a_i32Phase)
{
    if (a_i32Phase == k_TakesOff && m_fVerticalSpeed <= 0.0f)
        PlayClip(m_i16CurrentClip + 1, 0.0f, k_fSlowFade);
    else if (a_i32Phase == k_BeginsToFall)
        PlayClip(k_i32FirstJumpClip + k_Falls, 0.0f, k_fSlowFade);
    else if (a_i32Phase == k_Falls)
    {
        const i32 row = (m_i16CurrentClip - k_i32FirstJumpClip - k_Falls) / k_JumpPhaseCount;
        const u8 next = NextJumpRow(static_cast<u8>(row));
        if (next != k_ui8NoJump)
            PlayClip(k_i32FirstJumpClip + k_JumpPhaseCount * next + k_Falls, 0.0f, k_fFade);
        else
            AdvanceClip(GetFrameTime());
    }
}

// --- Ledges

bool CKHkHeroBase::Hangs()
{
    return m_eHang != HeroHang::None;
}

void CKHkHeroBase::AnimateHanging(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        if (m_eHang == HeroHang::ClimbDown)
            PlayClip(k_i32FirstHangClip + k_ClimbsDown, 0.0f, k_fSlowFade);
        else
            PlayClip(k_i32FirstHangClip, 0.0f, k_fQuickFade);
    }
    if (a_ePhase != CKStatePhase::Update)
        return;

    const i32 clip = m_i16CurrentClip - k_i32FirstHangClip;
    const i32 next = GetHangClip(clip);
    if (next != clip)
    {
        // These carry the model away from where he is.
        const bool bAtOnce = clip == k_HopsUp || clip == k_ClimbsDown || next == k_ClimbsUp;
        const bool bFarIntoShuffle = IsOneOf(clip, k_Shuffles) && IsOneOf(next, k_EndsShuffle) &&
                                     !m_aAnimChannels.empty() &&
                                     m_aAnimChannels.front().GetTime() >= m_Tuning.m_fHangPhaseThreshold;
        PlayClip(k_i32FirstHangClip + next, bFarIntoShuffle ? m_Tuning.m_fHangPhaseStart : 0.0f,
                 bAtOnce ? 0.0f : k_fSlowFade);
    }
    else if (clip == k_ClimbsUp && ClipEnds())
        HoldClipEnd();
    else
        AdvanceClip(GetFrameTime());
}

i32 CKHkHeroBase::GetHangClip(i32 a_i32Clip) const
{
    const i32 side = m_Flags.Has(HeroBehaviour::HangsToRight);
    const auto keepPair = [&](HangClip a_ePair) { return IsOneOf(a_i32Clip, a_ePair) ? a_i32Clip : a_ePair + side; };
    switch (m_eHang)
    {
    case HeroHang::TakeHold:
        if (a_i32Clip == k_TakesHold && ClipEnds())
            return k_HangsStill;
        return a_i32Clip == k_ReachesUp || a_i32Clip == k_HopsUp || a_i32Clip == k_ClimbsDown ? k_TakesHold : a_i32Clip;
    case HeroHang::Still:
        return GetStillHangClip(a_i32Clip);
    case HeroHang::Shuffle:
        if (IsOneOf(a_i32Clip, k_StepsAside))
            return k_StepsOn + side;
        if (IsOneOf(a_i32Clip, k_StepsOn) && !ClipEnds())
            return a_i32Clip;
        return m_Flags.Has(HeroBehaviour::HandsCorrected) ? GetStillHangClip(a_i32Clip) : k_Shuffles + side;
    case HeroHang::SideStep:
    case HeroHang::SideStepOff:
        return keepPair(k_StepsAside);
    case HeroHang::OuterCorner:
        return keepPair(k_TurnsOuterCorner);
    case HeroHang::InnerCorner:
        return keepPair(k_TurnsInnerCorner);
    case HeroHang::ReachUp:
        return k_ReachesUp;
    case HeroHang::HopUp:
        return k_HopsUp;
    case HeroHang::ClimbUp:
        return k_ClimbsUp;
    case HeroHang::ClimbDown:
        return k_ClimbsDown;
    case HeroHang::None:
        break;
    }
    return a_i32Clip;
}

i32 CKHkHeroBase::GetStillHangClip(i32 a_i32Clip) const
{
    if (a_i32Clip == k_TakesHold || IsOneOf(a_i32Clip, k_EndsShuffle))
        return ClipEnds() ? i32{k_HangsStill} : a_i32Clip;
    if (IsOneOf(a_i32Clip, k_StepsOn) || IsOneOf(a_i32Clip, k_TurnsInnerCorner))
        return k_HangsStill;
    if (a_i32Clip == k_HangsStill || a_i32Clip >= k_ReachesUp)
        return a_i32Clip;
    return k_EndsShuffle + m_Flags.Has(HeroBehaviour::HangsToRight);
}
