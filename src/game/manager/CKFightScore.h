#pragma once

// What a player's hero has earned by fighting since the level began.

#include "core/CKTypes.h"

struct CKFightScore
{
    f32 m_fGauge = 0.0f;
    bool m_bHolding = false; // an enemy: the gauge runs down

    u32 m_ui32Combo = 0;     // knock-outs in a row
    f32 m_fComboAge = 0.0f;  // seconds
    f32 m_fComboTime = 0.0f; // left for the next one
    u32 m_ui32Cheered = 0;   // the last combo that the crowd has cheered
};
