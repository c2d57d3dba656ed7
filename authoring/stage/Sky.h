#pragma once

// What lies beyond the land: ranges of mountains in the haze, and a sky with clouds.

#include "core/CKTypes.h"

class SampleLevel;

// For all sectors that the level has so far.
void AddSky(SampleLevel& a_rLevel, i32 a_i32PixelsPerDegree);
