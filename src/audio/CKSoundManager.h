#pragma once

// The manager of everything that is heard.

#include "audio/CKAudioDevice.h"
#include "audio/CKSoundListener.h"
#include "audio/CKStreamManager.h"
#include "core/CKBaseObject.h"

class CKSound;

class CKSoundManager : public CKClass<CKSoundManager, CKManagerBase, 0, 3>
{
public:
    i32 Init(CKAppConfig& a_rConfig) override; // also without speakers
    void Shutdown() override;
    void Update(const CKTimer& a_rTimer) override;
    void PostUpdate(const CKTimer& a_rTimer) override;

    void Freeze() override; // what plays now, except sounds in pan mode, waits for Unfreeze
    void Unfreeze() override;
    void OnLevelStop() override;

    // The player's options, 0 to 1 each.
    void SetVolumes(f32 a_fMaster, f32 a_fMusic, f32 a_fSpeech, f32 a_fEffects);
    void SetEffectsVolume(f32 a_fVolume);

    // Music and speech are silent until the stream manager's m_bSuspended is cleared, and go on from there.
    void StopStreamsAndWait();

    void AddPlaying(CKSound& a_rSound);
    void RemovePlaying(CKSound& a_rSound);

    CKAudioDevice m_AudioDevice;
    CKSoundListener m_Listener;
    CKStreamManager m_StreamManager;
    f32 m_fSpeechVolume = 1.0f; // of the line being spoken
    f32 m_fEffectsVolume = 0.5f;
    f32 m_fSavedEffectsVolume = 0.5f; // while a film has muted the effects
    bool m_bMutedByVideo = false;

private:
    void StopAll();

    std::vector<CKSound*> m_apPlaying;
};

audio::Output& GetSoundOutput();
