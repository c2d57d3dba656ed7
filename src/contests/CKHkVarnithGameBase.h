#pragma once

// Base of the sports contests. The display of the contest tells it when to begin, and asks how it stands.

#include "mechanisms/CKHkMecaBase.h"

class CKHkVarnithGameBase : public CKClass<CKHkVarnithGameBase, CKHkMecaBase, 2, 148>
{
public:
    enum Message : u16
    {
        k_Begin = 0x952,
        k_TimeUp = 0x953,
        k_NextAttempt = 0x954,
        k_Prepare = 0x955, // the goal, a number; none outside the story
    };

    virtual f32 GetResult(u32 a_ui32Player, u32 a_ui32Category) const = 0;
    virtual bool GetResultMode() const { return false; } // it was the second player's turn
    virtual bool IsFinished() const { return true; }     // nobody speaks any more
};
