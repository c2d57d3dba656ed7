#pragma once

// What water does around somebody who is in it.

#include "authoring/World.h"

class CKWaterSplashFxData;
class CKWaterWaveFxData;

// A ring, a crown and drops. The size is 1 for somebody who jumps into deep water.
CKWaterSplashFxData* AddSplash(SampleLevel& a_rLevel, f32 a_fSize = 1.0f);
// Rings behind somebody who swims or wades. At the top speed they run into each other.
CKWaterWaveFxData* AddWake(SampleLevel& a_rLevel, f32 a_fTopSpeed = 2.0f);
