#include "audio/CKSoundManager.h"

#include "audio/CKSound.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"

#include <algorithm>

static const CKClassDescriptor<CKSoundManager> s_Descriptor;

audio::Output& GetSoundOutput()
{
    return Pages().m_pSoundManager->m_AudioDevice.m_Output;
}

i32 CKSoundManager::Init(CKAppConfig&)
{
    return m_AudioDevice.Open();
}

void CKSoundManager::Shutdown()
{
    StopAll();
    m_AudioDevice.Close();
}

void CKSoundManager::Update(const CKTimer& a_rTimer)
{
    const f32 fRealTime = a_rTimer.m_afFrameTime[CKTimer::k_RealTime];
    m_AudioDevice.m_Output.SetListener(m_Listener.GetPose());
    for (CKSound* pSound : m_apPlaying)
        pSound->Update(fRealTime);
    m_StreamManager.Update(fRealTime);
    m_AudioDevice.Update(fRealTime);
}

void CKSoundManager::PostUpdate(const CKTimer&)
{
    std::erase_if(m_apPlaying, [](CKSound* a_pSound) { return a_pSound->DropFinishedVoices(); });
}

void CKSoundManager::Freeze()
{
    for (CKSound* pSound : m_apPlaying)
        pSound->Freeze();
    m_StreamManager.Freeze();
}

void CKSoundManager::Unfreeze()
{
    for (CKSound* pSound : m_apPlaying)
        pSound->Unfreeze();
    m_StreamManager.Unfreeze();
}

void CKSoundManager::OnLevelStop()
{
    StopAll();
}

void CKSoundManager::StopAll()
{
    for (CKSound* pSound : std::exchange(m_apPlaying, {}))
        pSound->ReleaseLinks();
    m_StreamManager.StopAll();
    m_Listener.SetFollowedObject(nullptr);
    m_AudioDevice.m_Output.ReleaseWaves();
}

void CKSoundManager::SetVolumes(f32 a_fMaster, f32 a_fMusic, f32 a_fSpeech, f32 a_fEffects)
{
    m_AudioDevice.SetMasterVolume(a_fMaster);
    m_StreamManager.FindGroup("Musics")->SetVolume(a_fMusic);
    m_StreamManager.FindGroup("Speech")->SetVolume(a_fSpeech);
    if (m_bMutedByVideo)
        m_fSavedEffectsVolume = std::clamp(a_fEffects, 0.0f, 1.0f);
    else
        SetEffectsVolume(a_fEffects);
}

void CKSoundManager::SetEffectsVolume(f32 a_fVolume)
{
    m_fEffectsVolume = std::clamp(a_fVolume, 0.0f, 1.0f);
    for (CKSound* pSound : m_apPlaying)
        pSound->Update(0.0f);
}

void CKSoundManager::StopStreamsAndWait()
{
    m_StreamManager.m_bSuspended = true;
    m_StreamManager.Update(0.0f);
}

void CKSoundManager::AddPlaying(CKSound& a_rSound)
{
    m_apPlaying.reserve(4 * audio::Output::k_ui32VoiceCount); // once a level; loops out of earshot have no voice
    if (std::find(m_apPlaying.begin(), m_apPlaying.end(), &a_rSound) == m_apPlaying.end())
        m_apPlaying.push_back(&a_rSound);
}

void CKSoundManager::RemovePlaying(CKSound& a_rSound)
{
    std::erase(m_apPlaying, &a_rSound);
}
