#include "platform/audio/OutputDevice.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace audio
{

void Output::SetListener(const CKMatrix& a_rPose)
{
    std::lock_guard lock(m_Mutex);
    m_Listener = a_rPose;
    for (const Voice& voice : m_aVoices)
    {
        if (voice.m_Id != 0 && voice.m_Settings.m_bPlaced)
            ApplySettings(voice);
    }
}

VoiceId Output::PlayVoice(std::shared_ptr<const Wave> a_pWave, const VoiceSettings& a_rSettings, f32 a_fStart)
{
    std::lock_guard lock(m_Mutex);
    return StartVoice(std::move(a_pWave), a_rSettings, a_fStart, std::numeric_limits<f32>::infinity());
}

VoiceId Output::PlayVoiceIfHeard(std::shared_ptr<const Wave> a_pWave, const VoiceSettings& a_rSettings)
{
    std::lock_guard lock(m_Mutex);
    const f32 loudness = GetLoudness(a_rSettings);
    return loudness > 0.0f ? StartVoice(std::move(a_pWave), a_rSettings, 0.0f, loudness) : 0;
}

// Voices of that loudness and above don't give way.
VoiceId Output::StartVoice(std::shared_ptr<const Wave> a_pWave, const VoiceSettings& a_rSettings, f32 a_fStart,
                           f32 a_fLoudness)
{
    if (!m_pDevice || !a_pWave || a_pWave->m_aSamples.size() < a_pWave->m_ui32Channels)
        return 0;
    const u32 frames = u32(a_pWave->m_aSamples.size() / a_pWave->m_ui32Channels);
    f64 start = std::max(f64(a_fStart) * a_pWave->m_ui32Rate, 0.0);
    if (a_rSettings.m_bLoop)
        start = std::fmod(start, f64(frames));
    Voice* pVoice = start < frames ? ChooseVoice(*a_pWave, a_rSettings.m_ui8Priority, a_fLoudness) : nullptr;
    if (!pVoice)
        return 0;

    alSourceStop(pVoice->m_ui32Source);
    if (pVoice->m_pWave != a_pWave)
    {
        pVoice->m_pWave = std::move(a_pWave);
        LoadWave(*pVoice);
    }
    pVoice->m_Id = ++m_ui32LastId;
    pVoice->m_Settings = a_rSettings;
    pVoice->m_bPaused = false;
    pVoice->m_TurnedDownAt.reset();
    ApplySettings(*pVoice);
    alSourcei(pVoice->m_ui32Source, AL_SAMPLE_OFFSET, ALint(start));
    alSourcePlay(pVoice->m_ui32Source);
    return pVoice->m_Id;
}

void Output::ChangeVoice(VoiceId a_Voice, const VoiceSettings& a_rSettings)
{
    std::lock_guard lock(m_Mutex);
    if (Voice* pVoice = FindVoice(a_Voice))
    {
        pVoice->m_Settings = a_rSettings;
        ApplySettings(*pVoice);
    }
}

void Output::PauseVoice(VoiceId a_Voice, bool a_bPaused)
{
    std::lock_guard lock(m_Mutex);
    Voice* pVoice = FindVoice(a_Voice);
    if (!pVoice || std::exchange(pVoice->m_bPaused, a_bPaused) == a_bPaused)
        return;
    if (a_bPaused)
        return TurnDown(*pVoice);
    pVoice->m_TurnedDownAt.reset();
    ApplySettings(*pVoice);
    if (GetSourceState(pVoice->m_ui32Source) == AL_PAUSED)
        alSourcePlay(pVoice->m_ui32Source);
}

void Output::StopVoice(VoiceId a_Voice)
{
    std::lock_guard lock(m_Mutex);
    if (Voice* pVoice = FindVoice(a_Voice))
    {
        TurnDown(*pVoice);
        pVoice->m_Id = 0;
    }
}

void Output::TurnDown(Voice& a_rVoice)
{
    alSourcef(a_rVoice.m_ui32Source, AL_GAIN, 0.0f);
    a_rVoice.m_TurnedDownAt = m_pDevice->GetMixedTime();
}

void Output::HaltVoices(i64 a_i64Before)
{
    for (Voice& voice : m_aVoices)
    {
        if (voice.m_TurnedDownAt.value_or(a_i64Before) >= a_i64Before)
            continue;
        voice.m_TurnedDownAt.reset();
        if (voice.m_Id != 0)
            alSourcePause(voice.m_ui32Source);
        else
            alSourceStop(voice.m_ui32Source);
        if (!voice.m_pWave)
            LoadWave(voice);
    }
}

bool Output::IsVoicePlaying(VoiceId a_Voice) const
{
    std::lock_guard lock(m_Mutex);
    const Voice* pVoice = FindVoice(a_Voice);
    return pVoice && GetSourceState(pVoice->m_ui32Source) != AL_STOPPED;
}

void Output::ReleaseWaves()
{
    std::lock_guard lock(m_Mutex);
    for (Voice& voice : m_aVoices)
    {
        if (!voice.m_pWave || (voice.m_Id != 0 && GetSourceState(voice.m_ui32Source) != AL_STOPPED))
            continue;
        voice.m_Id = 0;
        voice.m_pWave.reset();
        if (!voice.m_TurnedDownAt) // else when it is halted
            LoadWave(voice);
    }
}

const Output::Voice* Output::FindVoice(VoiceId a_Voice) const
{
    const auto found = std::find_if(m_aVoices.begin(), m_aVoices.end(),
                                    [&](const Voice& a_rVoice) { return a_rVoice.m_Id == a_Voice; });
    return a_Voice != 0 && m_pDevice && found != m_aVoices.end() ? &*found : nullptr;
}

Output::Voice* Output::FindVoice(VoiceId a_Voice)
{
    return const_cast<Voice*>(std::as_const(*this).FindVoice(a_Voice));
}

// A silent voice, if possible one that holds the wave already; else the quietest one that has to give way.
Output::Voice* Output::ChooseVoice(const Wave& a_rWave, u8 a_ui8Priority, f32 a_fLoudness)
{
    constexpr f32 k_fDyingAway = -1.0f; // quieter than any that plays
    Voice* pFree = nullptr;
    Voice* pQuietest = nullptr;
    f32 quietest = a_fLoudness;
    for (Voice& voice : m_aVoices)
    {
        if (voice.m_Id == 0 ? !voice.m_TurnedDownAt : GetSourceState(voice.m_ui32Source) == AL_STOPPED)
        {
            if (!pFree || voice.m_pWave.get() == &a_rWave)
                pFree = &voice;
        }
        else if (voice.m_Id == 0 || voice.m_Settings.m_ui8Priority <= a_ui8Priority)
        {
            const f32 loudness = voice.m_Id == 0 ? k_fDyingAway : GetLoudness(voice.m_Settings);
            if (loudness < quietest)
            {
                pQuietest = &voice;
                quietest = loudness;
            }
        }
    }
    return pFree ? pFree : pQuietest;
}

f32 Output::GetLoudness(const VoiceSettings& a_rSettings) const
{
    if (!a_rSettings.m_bPlaced)
        return a_rSettings.m_fVolume;
    const CKVector3 way = a_rSettings.m_vPosition - m_Listener.position;
    const f32 distance = LengthVector3(way);
    if (distance >= a_rSettings.m_fMaxDistance)
        return 0.0f;
    return a_rSettings.m_fVolume *
           (distance <= a_rSettings.m_fMinDistance ? 1.0f : a_rSettings.m_fMinDistance / distance);
}

// The library is given directions only, seen from the listener: x to the right, y up, z to the back.
void Output::ApplySettings(const Voice& a_rVoice)
{
    const VoiceSettings& settings = a_rVoice.m_Settings;
    CKVector3 direction = {settings.m_fPan, 0.0f, -std::sqrt(std::max(1.0f - settings.m_fPan * settings.m_fPan, 0.0f))};
    if (settings.m_bPlaced)
    {
        const CKVector3 way = settings.m_vPosition - m_Listener.position;
        direction = {-DotVector3(way, m_Listener.right), DotVector3(way, m_Listener.up),
                     -DotVector3(way, m_Listener.at)};
    }
    const bool bAsRecorded = !settings.m_bPlaced && settings.m_fPan == 0.0f && a_rVoice.m_pWave->m_ui32Channels == 2;
    const f32 rate = f32(a_rVoice.m_pWave->m_ui32Rate);

    const ALuint source = a_rVoice.m_ui32Source;
    alSource3f(source, AL_POSITION, direction.x, direction.y, direction.z);
    alSourcei(source, AL_SOURCE_SPATIALIZE_SOFT, bAsRecorded ? AL_FALSE : AL_TRUE);
    alSourcei(source, AL_DIRECT_CHANNELS_SOFT, bAsRecorded ? AL_TRUE : AL_FALSE);
    alSourcef(source, AL_GAIN, a_rVoice.m_bPaused ? 0.0f : GetLoudness(settings));
    alSourcef(source, AL_PITCH,
              std::clamp(rate * settings.m_fRateFactor, f32(k_ui32LowestRate), f32(k_ui32HighestRate)) / rate);
    alSourcei(source, AL_LOOPING, settings.m_bLoop ? AL_TRUE : AL_FALSE);
}

void Output::LoadWave(Voice& a_rVoice)
{
    alSourcei(a_rVoice.m_ui32Source, AL_BUFFER, 0);
    if (!a_rVoice.m_pWave)
    {
        alBufferData(a_rVoice.m_ui32Buffer, AL_FORMAT_MONO16, nullptr, 0, ALsizei(k_ui32LoopbackRate));
        return;
    }
    const Wave& wave = *a_rVoice.m_pWave;
    alBufferData(a_rVoice.m_ui32Buffer, wave.m_ui32Channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                 wave.m_aSamples.data(), ALsizei(wave.m_aSamples.size() * sizeof(i16)), ALsizei(wave.m_ui32Rate));
    alSourcei(a_rVoice.m_ui32Source, AL_BUFFER, ALint(a_rVoice.m_ui32Buffer));
}

void Output::NotePlace(Voice& a_rVoice)
{
    alGetSourcei(a_rVoice.m_ui32Source, AL_SOURCE_STATE, &a_rVoice.m_i32State);
    alGetSourcei(a_rVoice.m_ui32Source, AL_SAMPLE_OFFSET, &a_rVoice.m_i32Offset);
    if (a_rVoice.m_i32State == AL_STOPPED && a_rVoice.m_Settings.m_bLoop && m_pDevice->IsLost())
        a_rVoice.m_i32State = AL_PLAYING;
}

void Output::CreateSource(Voice& a_rVoice)
{
    a_rVoice.m_ui32Source = NewSource();
    alGenBuffers(1, &a_rVoice.m_ui32Buffer);
    const bool bSounds = a_rVoice.m_i32State == AL_PLAYING || a_rVoice.m_i32State == AL_PAUSED;
    if (a_rVoice.m_Id == 0 || !bSounds)
    {
        a_rVoice.m_Id = 0;
        a_rVoice.m_pWave.reset();
        return;
    }
    LoadWave(a_rVoice);
    ApplySettings(a_rVoice);
    alSourcei(a_rVoice.m_ui32Source, AL_SAMPLE_OFFSET, a_rVoice.m_i32Offset);
    alSourcePlay(a_rVoice.m_ui32Source);
    if (a_rVoice.m_bPaused)
        alSourcePause(a_rVoice.m_ui32Source);
}

} // namespace audio
