#include "hero/CKGrpHeroBase.h"

#include "engine/CKLocText.h"
#include "hero/CKHkHeroBase.h"

// Whoever speaks moves his head, whatever the rest of him does.
void CKGrpHeroBase::UpdateSpeechChannels()
{
    constexpr f32 k_fFade = 0.12f;
    for (CKHkHeroBase* pHero : m_apHeroes)
    {
        const u8 channel = pHero ? GetSpeechChannel(pHero->m_ui8HeroIndex) : k_ui8NoSlot;
        if (channel == k_ui8NoSlot || !pHero->m_pSpeaker || channel >= pHero->m_aAnimChannels.size())
            continue;
        CAnimChannel& rChannel = pHero->m_aAnimChannels[channel];
        const bool bMoves = rChannel.GetClip() != CAnimChannel::k_i32NoClip;
        if (!pHero->m_pSpeaker->IsSpeaking())
        {
            if (bMoves)
                rChannel.FadeOut(k_fFade);
        }
        else if (bMoves)
            rChannel.Advance(CKHkHeroBase::GetFrameTime());
        else
            rChannel.Play(GetTalkClip(), 0.0f, k_fFade);
        rChannel.UpdateFade(CKHkHeroBase::GetFrameTime());
    }
}
