#pragma once

// A change that the game's progress makes to an object of a level, handed to its ApplyState.

#include "core/CKTypes.h"

class CKStateRecord
{
public:
    u32 m_ui32Kind = 0; // the object's class gives it its meaning
    u32 m_ui32Value = 0;
};
