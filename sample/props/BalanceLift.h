#pragma once

// Two blocks of a balance: two heroes who slam together in its light push one down, and the other one comes up.

#include "authoring/CableCars.h"

class Workshop;

constexpr f32 k_fBalancePan = 4.0f; // each way

// Both places are on level ground, on whole metres. The first block is up.
CKHkQ4StepPlatformAirlock& AddBalanceLift(Workshop& a_rShop, const Place& a_rUpper, const Place& a_rLower);
