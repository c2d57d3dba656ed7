#include "core/CKUtils.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"

#include <algorithm>

// What is heard of his fights, beside the strikes and steps that all heroes have.

namespace
{
// The sounds that begin with a clip.
struct ClipSound
{
    i16 m_i16Clip;
    u8 m_ui8Sound;
};
constexpr ClipSound k_aClipSounds[] = {{61, 24}, {66, 30}, {41, 26}, {45, 28}, {48, 28}, {47, 29}, {50, 29}, {44, 8}};

constexpr i16 k_ai16Blows[] = {34, 35, 36, 37, 39, 40, 41, 43, 44, 45, 47, 48, 50,
                               51, 53, 57, 58, 59, 60, 62, 63, 65, 66, 68, 69};
} // namespace

void CKHkQ4Hero::UpdateHeroSounds()
{
    const i16 clip = m_i16CurrentClip;
    const bool bStarts = m_Flags.Has(HeroState::ClipStarted);
    const auto play = [this](bool a_bDue, u32 a_ui32Sound)
    {
        if (a_bDue)
            PlaySound(a_ui32Sound);
    };
    if (const auto* pSound = std::ranges::find(k_aClipSounds, clip, &ClipSound::m_i16Clip);
        bStarts && pSound != std::end(k_aClipSounds))
        PlaySound(pSound->m_ui8Sound);
    play(m_Flags.Has(HeroFight::CounterBegan), 16);
    play(bStarts && clip == 56 && m_pActionTarget, 23);
    play((m_Flags.Has(HeroAction::RowChanged) && m_eAct == HeroAct::Carry) ||
             (ClipEnds() && (clip == 62 || clip == 63 || clip == 65)),
         25);
    play(m_Flags.Has(HeroFight::Rebounds), 27);
    play(m_Flags.Has(HeroState::Bumped) && !m_pHeroGroup->IsEventMode() && m_ui8HeroIndex == 0 && IsPotionActive() &&
             std::ranges::find(k_ai16Blows, clip) != std::end(k_ai16Blows),
         31);
    play(clip == 60 && (bStarts || ClipEnds() || HasClipPassed(50)), 12 + (RandInt() & 1));

    play(m_Flags.Has(HeroFightState::AssistFoundTarget), 32);
    play(m_Flags.Has(HeroFightState::AssistFoundNone), 33);
    play(m_Flags.Has(HeroFightState::AssistLanded), 34);
    play(m_Flags.Has(HeroFightState::AssistFailed), 35);
}
