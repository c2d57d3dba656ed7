#pragma once

#include "authoring/Words.h"
#include "core/CKTypes.h"

// What heroes can do, as two pages show it.
struct Move
{
    Words m_aName;
    Words m_aHint;       // #$n# is the key of an action
    u32 m_ui32Price = 0; // at the stall
};
const Move& GetMove(u32 a_ui32Move); // in the order of the page of moves
