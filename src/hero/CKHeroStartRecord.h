#pragma once

// How a hero enters a level: where, and under whose control.

#include "core/CKMath.h"

struct CKHeroStartRecord
{
    CKVector3 m_vPosition;
    CKVector3 m_vDirection = {0.0f, 0.0f, 1.0f};
    u8 m_ui8ControlledIndex = 0;   // the slot of the driven hero whom he belongs to; his own: he is driven
    u8 m_ui8Player = 0;            // who drives him
    bool m_bHoldsPosition = false; // doesn't follow the leader
    bool m_bSuspended = false;     // sleeps until somebody wakes him
};
