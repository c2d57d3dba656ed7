#pragma once

// A piece of music.

#include "audio/CKStreamObject.h"
#include "audio/CKStreamWave.h"

class CKMusicTrack : public CKClass<CKMusicTrack, CKBaseObject, 12, 244>
{
public:
    CKMusicTrack();
    void TransferBody(CKBodyIo& a_rIo) override;
    void ReleaseLinks() override { m_Stream.Stop(false); }

    void Play(bool a_bFade, bool a_bLoop);
    void Stop(bool a_bFade) { m_Stream.Stop(a_bFade); }
    bool HasEnded() const { return m_Stream.IsStopped(); }
    bool IsAboutToEnd() const; // time for the next one to fade in
    f32 GetPlayTime() const;   // seconds heard; 0 when it doesn't play

    f32 m_fVolume = 1.0f;
    CKStreamWave m_Wave;

private:
    CKStreamObject m_Stream;
};
