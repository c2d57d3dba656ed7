#pragma once

// Plays the clips of one column of a dictionary, by their row, and fades from one to the next. Its owner moves the time
// on, since feet keep pace with the ground. A figure may have several, each for other bones.

#include "render/CAnimBlendDriver.h"

class CAnimationDictionary;

class CAnimChannel
{
public:
    static constexpr i32 k_i32NoClip = -1;

    void Init(CKBlenderController* a_pBlender, const CAnimationDictionary* a_pClips, u32 a_ui32Column);

    // Also the clip that plays: it begins anew. Without a fade time, at once.
    void Play(i32 a_i32Clip, f32 a_fStartTime, f32 a_fFadeTime);
    void FadeOut(f32 a_fFadeTime);
    void Advance(f32 a_fStep);
    void UpdateFade(f32 a_fFrameTime) { m_Driver.Update(a_fFrameTime); } // once a frame

    i32 GetClip() const { return m_i32Clip; }
    const gfx::Clip* FindClip(i32 a_i32Clip) const; // null when the dictionary has none
    f32 GetTime() const;                            // within the clip
    f32 GetDuration() const;
    // A clip that is missing has always come to its end: whoever waits for it would wait for ever.
    bool IsEnding(f32 a_fWithin) const;

    CAnimBlendDriver m_Driver;

private:
    const CAnimationDictionary* m_pClips = nullptr;
    u32 m_ui32Column = 0;
    i32 m_i32Clip = k_i32NoClip;
};
