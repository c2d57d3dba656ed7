#pragma once

// What volumes are, and what they do to others: the numbers in CKBoundingVolumeBase.

#include "core/CKTypes.h"

namespace VolumeKind
{
enum Id : u8
{
    k_Thing = 1,
    k_Enemy = 2,
    k_Hero = 3,
    k_Other = 5,
};
}

namespace VolumeMask
{
enum Bit : u16
{
    k_BreaksBarrels = 1 << 0,
    k_Strikes = 1 << 1,
    k_Presses = 1 << 2,
    k_Touches = 1 << 3,
    k_PushesEnemies = 1 << 4,
    k_Attacks = 1 << 5,
    k_Shoves = 1 << 6,
    k_Solid = 1 << 8,
    k_HurtsHeroes = 1 << 9,
    k_Firm = 1 << 13, // only things push it
};
}
