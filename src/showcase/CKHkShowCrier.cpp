#include "showcase/CKHkShowCrier.h"

#include "audio/CKSoundManager.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CNode.h"

#include <cmath>
#include <utility>

static const CKClassDescriptor<CKHkShowCrier> s_Descriptor;

static CKStreamGroup& GetGroup(const char* a_szName)
{
    return *Pages().m_pSoundManager->m_StreamManager.FindGroup(a_szName);
}

void CKHkShowCrier::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_Line.m_sFileName, m_fFirstPause, m_fPause, m_fMusicShare);
    a_rIo.Counted<u32>(m_aui8Openings);
}

void CKHkShowCrier::Update(const CKTimer& a_rTimer)
{
    MoveMouth();
    if (!m_bSpeaking)
    {
        m_fPauseLeft -= a_rTimer.FrameTime();
        if (m_fPauseLeft <= 0.0f)
            Speak();
    }
    else if (m_Stream.IsStopped())
        FallSilent();
}

// The group's own duck level lies above the usual volume of the music, and wouldn't be heard.
void CKHkShowCrier::Speak()
{
    m_bSpeaking = true;
    m_Stream.m_pWave = &m_Line;
    m_Stream.Play(GetGroup("Speech"), false);
    CKStreamGroup& rMusic = GetGroup("Musics");
    rMusic.m_fDuckLevel = m_fMusicShare * rMusic.GetVolume();
    rMusic.Duck(false);
}

void CKHkShowCrier::FallSilent()
{
    if (!std::exchange(m_bSpeaking, false))
        return;
    m_fPauseLeft = m_fPause;
    m_Stream.Stop(false);
    CKStreamGroup& rMusic = GetGroup("Musics");
    rMusic.m_fDuckLevel = CKStreamGroup::k_fUsualDuckLevel;
    rMusic.Unduck();
}

void CKHkShowCrier::MoveMouth()
{
    constexpr f32 k_fShut = 0.1f;
    u32 clip = 0;
    f32 time = 0.0f;
    const bool bHeard = m_Stream.GetPlayPosition(clip, time) > 0;
    const std::size_t step = std::size_t(time / k_fOpeningStep);
    const u8 opening = bHeard && step < m_aui8Openings.size() ? m_aui8Openings[step] : 0;
    if (m_pNode)
        m_pNode->SetScale(1.0f, std::lerp(k_fShut, 1.0f, f32(opening) / 255.0f), 1.0f);
}
