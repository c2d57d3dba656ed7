#pragma once

// Pieces of music that play one after the other; each fades into the next.

#include "core/CKBaseObject.h"

#include <vector>

class CKMusicTrack;

class CKMusicPlayList : public CKClass<CKMusicPlayList, CKBaseObject, 12, 245>
{
public:
    static constexpr u8 k_ui8NoTrack = 0xFF;

    void TransferBody(CKBodyIo& a_rIo) override;
    void ReleaseLinks() override { m_apTracks.clear(); }

    CKMusicTrack* GetCurrentTrack() const; // null: the list has ended or doesn't play

    void Play(bool a_bFade); // from the first track
    void Stop(bool a_bFade);
    void Update(); // goes on to the next track

    u8 m_ui8Priority = 0; // the level at which CKSrvMusic keeps the list
    bool m_bLoop = false;
    std::vector<CKMusicTrack*> m_apTracks;
    u8 m_ui8CurrentTrack = k_ui8NoTrack;

private:
    void PlayTrack(u8 a_ui8Track, bool a_bFade);
};
