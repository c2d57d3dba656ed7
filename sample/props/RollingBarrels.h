#pragma once

// Barrels that somebody lets roll down a slope. They burst where their track ends.

#include "authoring/RollingBarrels.h"

class Workshop;

// So many that roll at the same time, on all tracks that share them.
CKRollingBarrelPool& AddRollingBarrels(Workshop& a_rShop, u32 a_ui32Count);
// Two beams down which they come. Its foot is where the track begins.
Model MakeBarrelChute();
