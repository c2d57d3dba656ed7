#include "audio/CKMusicTrack.h"

#include "audio/CKSoundManager.h"
#include "core/CKClass.h"

#include <algorithm>

static const CKClassDescriptor<CKMusicTrack> s_Descriptor;

static constexpr f32 k_fCrossFadeTime = 1.0f; // seconds

CKMusicTrack::CKMusicTrack()
{
    m_Stream.m_pWave = &m_Wave;
    m_Stream.m_fFadeInTime = k_fCrossFadeTime;
    m_Stream.m_fFadeOutTime = k_fCrossFadeTime;
}

void CKMusicTrack::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_Wave.m_sFileName, m_fVolume);
}

void CKMusicTrack::Play(bool a_bFade, bool a_bLoop)
{
    m_Stream.m_fVolume = m_fVolume;
    m_Stream.m_bLoop = a_bLoop;
    m_Stream.Play(*Pages().m_pSoundManager->m_StreamManager.FindGroup("Musics"), a_bFade);
}

bool CKMusicTrack::IsAboutToEnd() const
{
    return m_Stream.GetTimeLeft() <= std::min(k_fCrossFadeTime, GetPlayTime()); // a short one gets half of its time
}

f32 CKMusicTrack::GetPlayTime() const
{
    u32 ui32Clip = 0;
    f32 fTime = 0.0f;
    m_Stream.GetPlayPosition(ui32Clip, fTime);
    return fTime;
}
