#pragma once

// How a hero enters a level: where, and under whose control.

#include "core/CKMath.h"

struct CKHeroStartRecord
{
    CKVector3 m_vPosition;
    CKVector3 m_vDirection;
    u8 m_ui8Hero = 0;              // place in the hero group
    u8 m_ui8Player = 0;            // who controls him
    bool m_bHoldsPosition = false; // doesn't follow the leader
    bool m_bSuspended = false;     // sleeps until somebody wakes him
};
