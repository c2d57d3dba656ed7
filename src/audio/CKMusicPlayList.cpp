#include "audio/CKMusicPlayList.h"

#include "audio/CKMusicTrack.h"
#include "core/CKClass.h"
#include "core/CKUtils.h"

static const CKClassDescriptor<CKMusicPlayList> s_Descriptor;

void CKMusicPlayList::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_ui8Priority, m_bLoop);
    a_rIo.Counted<u8>(m_apTracks);
}

CKMusicTrack* CKMusicPlayList::GetCurrentTrack() const
{
    return GetListItem(m_apTracks, m_ui8CurrentTrack);
}

void CKMusicPlayList::Play(bool a_bFade)
{
    PlayTrack(0, a_bFade);
}

void CKMusicPlayList::Stop(bool a_bFade)
{
    if (CKMusicTrack* pTrack = GetCurrentTrack())
        pTrack->Stop(a_bFade);
    m_ui8CurrentTrack = k_ui8NoTrack;
}

void CKMusicPlayList::Update()
{
    CKMusicTrack* pTrack = GetCurrentTrack();
    if (!pTrack)
        return;
    const u8 next = m_bLoop && m_ui8CurrentTrack + 1u == m_apTracks.size() ? 0 : u8(m_ui8CurrentTrack + 1);
    const CKMusicTrack* pNext = GetListItem(m_apTracks, next);
    if (pTrack->HasEnded())
        PlayTrack(next, false);
    else if (pNext && pNext != pTrack && pTrack->IsAboutToEnd())
    {
        pTrack->Stop(true);
        PlayTrack(next, true);
    }
}

void CKMusicPlayList::PlayTrack(u8 a_ui8Track, bool a_bFade)
{
    CKMusicTrack* pTrack = GetListItem(m_apTracks, a_ui8Track);
    m_ui8CurrentTrack = pTrack ? a_ui8Track : k_ui8NoTrack;
    if (pTrack)
        pTrack->Play(a_bFade, m_bLoop && m_apTracks.size() == 1); // a single one has no gap
}
