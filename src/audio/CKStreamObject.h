#pragma once

// Plays the clips of a stream file, in a channel of a group.

#include "audio/CKVolumeFade.h"
#include "core/CKBaseObject.h"

class CKStreamGroup;
class CKStreamWave;
struct CKStreamChannel;

class CKStreamObject : public CKClass<CKStreamObject, CKBaseObject, 12, 361>
{
public:
    ~CKStreamObject() override { Stop(false); }

    void Reset(); // stops, no fades, full volume

    // The sound manager's next update opens the file: a start position given until then counts.
    void Play(CKStreamGroup& a_rGroup, bool a_bFade);
    void SetStartPosition(u32 a_ui32Clip, f32 a_fTime);
    void Stop(bool a_bFade);
    void Pause() { m_bPaused = true; }
    void Resume() { m_bPaused = false; }
    void FadeVolumeTo(f32 a_fVolume, f32 a_fTime, bool a_bAtOnce);

    // What is heard now. -1 without a channel and 0 while the file is opened: both leave the arguments as they are.
    i32 GetPlayPosition(u32& a_rui32Clip, f32& a_rfTime) const;
    f32 GetTimeLeft() const; // seconds; endless until the end is two seconds away
    bool IsStopped() const;  // also by the end of the clip, unless it is paused

    // For the group
    void Update(f32 a_fSeconds, f32 a_fGroupVolume, bool a_bSuspended);
    void Freeze(bool a_bFrozen) { m_bFrozen = a_bFrozen; }

    CKStreamWave* m_pWave = nullptr;
    CKStreamChannel* m_pChannel = nullptr; // null: doesn't play
    f32 m_fVolume = 1.0f;
    f32 m_fFadeInTime = 0.0f;
    f32 m_fFadeOutTime = 0.0f;
    bool m_bLoop = false;

private:
    u32 m_ui32Clip = 0;
    f32 m_fStartTime = 0.0f;
    CKVolumeFade m_Fade{1.0f};
    bool m_bFadingOut = false;
    bool m_bPaused = false;
    bool m_bFrozen = false;
};
