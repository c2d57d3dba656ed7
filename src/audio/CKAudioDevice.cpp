#include "audio/CKAudioDevice.h"

#include <algorithm>

bool CKAudioDevice::Open()
{
    m_afRendered.clear();
    m_fPendingFrames = 0.0;
    return m_Output.Open(s_eKind);
}

void CKAudioDevice::Update(f32 a_fRealTime)
{
    if (s_eKind != audio::Output::Kind::Loopback)
        return;
    m_fPendingFrames += f64(a_fRealTime) * audio::Output::k_ui32LoopbackRate;
    const std::size_t frames = std::size_t(m_fPendingFrames);
    m_fPendingFrames -= f64(frames);
    m_afRendered.resize(2 * frames);
    m_Output.Render(m_afRendered);
}

void CKAudioDevice::SetMasterVolume(f32 a_fVolume)
{
    m_fMasterVolume = std::clamp(a_fVolume, 0.0f, 1.0f);
    m_Output.SetMasterVolume(m_fMasterVolume);
}

void CKAudioDevice::SetSpeakerMode(u32 a_ui32Mode)
{
    m_ui32SpeakerMode = a_ui32Mode < k_ui32SpeakerModeCount ? a_ui32Mode : k_ui32DefaultSpeakerMode;
    m_Output.SetLayout(audio::Output::Layout(m_ui32SpeakerMode));
}
