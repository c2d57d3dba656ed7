#pragma once

// The sound output and its overall settings.

#include "platform/audio/Output.h"

class CKAudioDevice
{
public:
    // With a loopback, sound is rendered frame by frame, as game time passes, and can be read. For the next Open.
    static void SetKind(audio::Output::Kind a_eKind) { s_eKind = a_eKind; }

    bool Open();
    void Close() { m_Output.Close(); }
    void Update(f32 a_fRealTime);
    const std::vector<f32>& GetRendered() const { return m_afRendered; } // left and right of the last frame

    f32 GetMasterVolume() const { return m_fMasterVolume; }
    void SetMasterVolume(f32 a_fVolume);

    static constexpr u32 k_ui32SpeakerModeCount = 6; // audio::Output::Layout
    static constexpr u32 k_ui32DefaultSpeakerMode = 0;
    u32 GetSpeakerMode() const { return m_ui32SpeakerMode; }
    void SetSpeakerMode(u32 a_ui32Mode); // the default for one that doesn't exist

    // A preset that colours everything, like a cave; 0 is none. Kept for whoever asks; no preset has a sound yet.
    u32 GetOutputEffect() const { return m_ui32OutputEffect; }
    void SelectOutputEffect(u32 a_ui32Preset) { m_ui32OutputEffect = a_ui32Preset; }

    audio::Output m_Output;

private:
    static inline audio::Output::Kind s_eKind = audio::Output::Kind::Speakers;

    std::vector<f32> m_afRendered;
    f32 m_fMasterVolume = 1.0f;
    f64 m_fPendingFrames = 0.0; // of the loopback
    u32 m_ui32SpeakerMode = k_ui32DefaultSpeakerMode;
    u32 m_ui32OutputEffect = 0;
};
