#pragma once

// Whoever and whatever a contest moves besides its players: a judge, a gong, a rope. Clips are known by number; one
// that is missing is over at once.

#include "core/CKMath.h"

class CAnimationDictionary;
class CNode;

class CKContestFigure
{
public:
    void Play(u32 a_ui32Clip, f32 a_fFade = 0.2f);
    bool Advance(f32 a_fSeconds, bool a_bStaysAtEnd = false); // true: half of the clip is over, or all
    bool IsClipOver() const { return m_fTime >= m_fLength; }

    CNode* m_pNode = nullptr; // from the level's file
    CAnimationDictionary* m_pClips = nullptr;

private:
    f32 m_fTime = 0.0f;
    f32 m_fLength = 0.0f;
};

// Lays something long, which is so long along its z, between two points of its parent.
void SpanNode(CNode* a_pNode, const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fLength);
