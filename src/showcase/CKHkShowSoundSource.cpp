#include "showcase/CKHkShowSoundSource.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "engine/CKMessages.h"
#include "render/CNode.h"

#include <cmath>

static const CKClassDescriptor<CKHkShowSoundSource> s_Descriptor;

void CKHkShowSoundSource::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pSounds, m_fShortestPause, m_fLongestPause, m_bWaits);
}

i32 CKHkShowSoundSource::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    m_bSings = true;
    return k_Handled;
}

void CKHkShowSoundSource::Update(const CKTimer& a_rTimer)
{
    if (!m_bSings || !m_pNode || !m_pSounds || m_pSounds->m_apSounds.empty() || (m_pSound && m_pSound->IsPlaying()))
        return;
    m_fPauseLeft -= a_rTimer.FrameTime();
    if (m_fPauseLeft > 0.0f)
        return;
    BeginPause(); // counts from the end of the sound
    m_pSound = GetListItem(m_pSounds, u32(RandInt()) % m_pSounds->m_apSounds.size());
    if (!m_pSound)
        return;
    m_pNode->UpdateWorldMatrix();
    m_pSound->AttachToNode(m_pNode);
    m_pSound->Play();
}

void CKHkShowSoundSource::BeginPause()
{
    m_fPauseLeft = std::lerp(m_fShortestPause, m_fLongestPause, RandFraction());
}

void CKHkShowSoundSource::FallSilent()
{
    if (!m_pSound)
        return;
    m_pSound->AttachToNode(nullptr);
    m_pSound->Stop(false);
    m_pSound = nullptr;
}
