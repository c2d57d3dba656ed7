#pragma once

// A stretch of a film, with a jump in it and something to do at its end: the intro and the loop behind a menu.

#include "core/CKBaseObject.h"

class CKVideoPlayerBase;

class CKVideoSegment : public CKClass<CKVideoSegment, CKBaseObject, 13, 54>
{
public:
    enum EndMode : u32
    {
        k_PauseAtEnd,
        k_StopAtEnd,
        k_Loop,
        k_DefaultEndMode,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void Reset();

    i32 Play(EndMode a_eMode = k_DefaultEndMode); // 1, or 0: it plays already, or its film can't be played
    void MarkIdle() { m_bIdle = true; }

    // For its player, at each frame.
    bool IsAtJump() const; // this frame isn't shown
    bool Step();           // true: the player is to stop

    u32 GetJumpFrame() const { return m_ui32JumpFrame; }
    u32 GetLoopFrame() const { return m_ui32LoopFrame; }
    u32 GetLastFrame() const { return m_ui32EndFrame; }

    u32 m_ui32StartFrame = 1;
    u32 m_ui32JumpFrame = 1; // from here to the loop frame, unless they are the same
    u32 m_ui32LoopFrame = 1;
    u32 m_ui32EndFrame = 1;
    EndMode m_eEndMode = k_PauseAtEnd;
    EndMode m_eDefaultEndMode = k_PauseAtEnd;
    bool m_bIdle = true;
    CKVideoPlayerBase* m_pPlayer = nullptr;
};
