#include "audio/CKSound.h"

#include "audio/CKSoundDictionary.h"
#include "audio/CKSoundManager.h"
#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "render/CSGMovable.h"

#include <algorithm>

static const CKClassDescriptor<CKSound> s_Descriptor;

CKSound::~CKSound()
{
    StopVoices();
}

void CKSound::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_ui32Flags, m_fVolume, m_fPitch, m_fPitchVariation, m_fFadeOutTime, m_fMinDistance, m_fMaxDistance,
                 m_ui8Priority, m_pDictionary, m_ui32Wave);
    m_aVoices.reserve(audio::Output::k_ui32VoiceCount); // playing takes no memory, whoever lets it have many
}

void CKSound::ReleaseLinks()
{
    StopVoices();
    m_pNode = nullptr;
}

std::shared_ptr<const audio::Wave> CKSound::GetSampleData() const
{
    if (!m_pDictionary || m_ui32Wave >= m_pDictionary->m_apWaves.size())
        return nullptr;
    const auto& pWave = m_pDictionary->m_apWaves[m_ui32Wave];
    return pWave && !pWave->m_aSamples.empty() ? pWave : nullptr;
}

void CKSound::Play(f32 a_fStart)
{
    if (!(m_ui32Flags & k_MultiVoice))
        StopVoices();
    if (!Pages().m_pSoundManager || !GetSampleData())
        return;
    if (m_ui32Flags & k_Loop && m_aVoices.size() == audio::Output::k_ui32VoiceCount)
        return;
    if (m_pNode)
        m_vPosition = m_pNode->GetWorldPosition();
    Voice voice;
    voice.m_fPitchOffset = m_fPitchVariation * (2.0f * RandFraction() - 1.0f);
    voice.m_Id = GetSoundOutput().PlayVoice(GetSampleData(), GetSettings(voice), a_fStart);
    if (HasFinished(voice))
        return;
    m_aVoices.push_back(voice);
    Pages().m_pSoundManager->AddPlaying(*this);
}

void CKSound::Stop(bool a_bImmediate)
{
    if (a_bImmediate || m_fFadeOutTime <= 0.0f)
        StopVoices();
    for (Voice& voice : m_aVoices)
        if (!std::exchange(voice.m_bFadingOut, true))
            voice.m_Fade.GoTo(0.0f, m_fFadeOutTime);
}

bool CKSound::IsPlaying() const
{
    return !std::all_of(m_aVoices.begin(), m_aVoices.end(),
                        [this](const Voice& a_rVoice) { return HasFinished(a_rVoice); });
}

bool CKSound::HasFinished(const Voice& a_rVoice) const
{
    return !GoesOn(a_rVoice) && !GetSoundOutput().IsVoicePlaying(a_rVoice.m_Id);
}

// Also when others have taken the voice: a loop gets one again as soon as it can be heard.
bool CKSound::GoesOn(const Voice& a_rVoice) const
{
    return m_ui32Flags & k_Loop && !a_rVoice.m_bFadingOut;
}

void CKSound::StopVoices()
{
    if (m_aVoices.empty())
        return;
    for (const Voice& voice : m_aVoices)
        GetSoundOutput().StopVoice(voice.m_Id);
    m_aVoices.clear();
    Pages().m_pSoundManager->RemovePlaying(*this);
}

void CKSound::SetLoop(bool a_bOn)
{
    m_ui32Flags = a_bOn ? m_ui32Flags | k_Loop : m_ui32Flags & ~k_Loop;
    ApplyToVoices();
}

void CKSound::SetVolume(f32 a_fVolume)
{
    m_fVolume = std::clamp(a_fVolume, 0.0f, 1.0f);
    ApplyToVoices();
}

void CKSound::SetPitch(f32 a_fFactor)
{
    m_fPitch = a_fFactor;
    ApplyToVoices();
}

void CKSound::SetPosition(const CKVector3& a_rvPosition)
{
    if (m_ui32Flags & k_PanMode)
        return;
    m_vPosition = a_rvPosition;
    ApplyToVoices();
}

void CKSound::AttachToNode(CSGMovable* a_pNode)
{
    m_pNode = a_pNode;
}

void CKSound::SetMinDistance(f32 a_fDistance)
{
    m_fMinDistance = a_fDistance;
    ApplyToVoices();
}

void CKSound::SetMaxDistance(f32 a_fDistance)
{
    m_fMaxDistance = a_fDistance;
    ApplyToVoices();
}

void CKSound::SetPanMode(bool a_bOn)
{
    m_ui32Flags = a_bOn ? m_ui32Flags | k_PanMode : m_ui32Flags & ~k_PanMode;
    SetPan(0.0f);
}

void CKSound::SetPan(f32 a_fPan)
{
    m_fPan = std::clamp(a_fPan, -1.0f, 1.0f);
    ApplyToVoices();
}

audio::VoiceSettings CKSound::GetSettings(const Voice& a_rVoice) const
{
    return {.m_fVolume = m_fVolume * a_rVoice.m_Fade.Get() * Pages().m_pSoundManager->m_fEffectsVolume,
            .m_fRateFactor = m_fPitch + a_rVoice.m_fPitchOffset,
            .m_fPan = m_fPan,
            .m_bPlaced = !(m_ui32Flags & k_PanMode),
            .m_bLoop = (m_ui32Flags & k_Loop) != 0,
            .m_ui8Priority = m_ui8Priority,
            .m_vPosition = m_vPosition,
            .m_fMinDistance = m_fMinDistance,
            .m_fMaxDistance = m_fMaxDistance};
}

void CKSound::ApplyToVoices()
{
    for (const Voice& voice : m_aVoices)
        GetSoundOutput().ChangeVoice(voice.m_Id, GetSettings(voice));
}

void CKSound::Update(f32 a_fSeconds)
{
    if (m_pNode)
        m_vPosition = m_pNode->GetWorldPosition();
    for (Voice& voice : m_aVoices)
        if (voice.m_Fade.Update(a_fSeconds) == 0.0f && voice.m_bFadingOut)
            GetSoundOutput().StopVoice(voice.m_Id);
        else if (GoesOn(voice) && !voice.m_bFrozen && !GetSoundOutput().IsVoicePlaying(voice.m_Id))
            voice.m_Id = GetSoundOutput().PlayVoiceIfHeard(GetSampleData(), GetSettings(voice));
    ApplyToVoices();
}

bool CKSound::DropFinishedVoices()
{
    std::erase_if(m_aVoices, [this](const Voice& a_rVoice) { return HasFinished(a_rVoice); });
    return m_aVoices.empty();
}

void CKSound::Freeze()
{
    if (m_ui32Flags & k_PanMode)
        return;
    for (Voice& voice : m_aVoices)
    {
        voice.m_bFrozen = true;
        GetSoundOutput().PauseVoice(voice.m_Id, true);
    }
}

void CKSound::Unfreeze()
{
    for (Voice& voice : m_aVoices)
        if (std::exchange(voice.m_bFrozen, false))
            GetSoundOutput().PauseVoice(voice.m_Id, false);
}
