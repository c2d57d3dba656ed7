#include "audio/CKStreamObject.h"

#include "audio/CKSoundManager.h"
#include "audio/CKStreamWave.h"
#include "core/CKClass.h"

#include <limits>
#include <utility>

static const CKClassDescriptor<CKStreamObject> s_Descriptor;

void CKStreamObject::Reset()
{
    Stop(false);
    m_fVolume = 1.0f;
    m_fFadeInTime = 0.0f;
    m_fFadeOutTime = 0.0f;
    SetStartPosition(0, 0.0f);
}

void CKStreamObject::Play(CKStreamGroup& a_rGroup, bool a_bFade)
{
    Stop(false);
    m_pChannel = &a_rGroup.TakeChannel();
    m_pChannel->m_pStream = this;
    m_Fade.Set(a_bFade ? 0.0f : m_fVolume);
    m_Fade.GoTo(m_fVolume, m_fFadeInTime);
}

void CKStreamObject::SetStartPosition(u32 a_ui32Clip, f32 a_fTime)
{
    m_ui32Clip = a_ui32Clip;
    m_fStartTime = a_fTime;
}

void CKStreamObject::Stop(bool a_bFade)
{
    m_bPaused = false;
    if (!m_pChannel)
        return;
    if (a_bFade && m_fFadeOutTime > 0.0f && m_pChannel->m_Id != 0)
    {
        if (!std::exchange(m_bFadingOut, true))
            m_Fade.GoTo(0.0f, m_fFadeOutTime);
        return;
    }
    GetSoundOutput().CloseStream(m_pChannel->m_Id);
    m_pChannel->m_Id = 0;
    m_pChannel->m_pStream = nullptr;
    m_pChannel = nullptr;
    m_bFadingOut = false;
    m_bFrozen = false;
}

void CKStreamObject::FadeVolumeTo(f32 a_fVolume, f32 a_fTime, bool a_bAtOnce)
{
    m_fVolume = a_fVolume;
    if (!m_bFadingOut)
        m_Fade.GoTo(a_fVolume, a_bAtOnce ? 0.0f : a_fTime);
}

i32 CKStreamObject::GetPlayPosition(u32& a_rui32Clip, f32& a_rfTime) const
{
    if (!m_pChannel)
        return -1;
    if (m_pChannel->m_Id == 0)
        return 0;
    a_rui32Clip = m_ui32Clip;
    a_rfTime = f32(GetSoundOutput().GetStreamPosition(m_pChannel->m_Id));
    return 1;
}

f32 CKStreamObject::GetTimeLeft() const
{
    if (!m_pChannel)
        return 0.0f;
    return m_pChannel->m_Id == 0 ? std::numeric_limits<f32>::infinity()
                                 : f32(GetSoundOutput().GetStreamTimeLeft(m_pChannel->m_Id));
}

bool CKStreamObject::IsStopped() const
{
    return !m_pChannel || (m_pChannel->m_Id != 0 && !m_bPaused && GetSoundOutput().HasStreamEnded(m_pChannel->m_Id));
}

void CKStreamObject::Update(f32 a_fSeconds, f32 a_fGroupVolume, bool a_bSuspended)
{
    if (m_Fade.Update(a_fSeconds) == 0.0f && m_bFadingOut)
    {
        Stop(false);
        return;
    }
    const bool bPaused = m_bPaused || m_bFrozen || a_bSuspended;
    const f32 volume = m_Fade.Get() * a_fGroupVolume;
    audio::StreamId& rId = m_pChannel->m_Id;
    if (rId == 0 && !bPaused)
        rId = GetSoundOutput().OpenStream(m_pWave ? m_pWave->FindFile() : nullptr, m_ui32Clip, m_fStartTime, m_bLoop,
                                          volume);
    GetSoundOutput().SetStreamVolume(rId, volume);
    GetSoundOutput().PauseStream(rId, bPaused);
}
