#pragma once

// The parts of the night ride's level.

#include "contests/CKHkVarnithGameChar.h"

class Workshop;

constexpr CKVector3 k_vRideStart = {0, 1.0f, 0};

void AddRideTrack(Workshop& a_rShop, CKHkVarnithGameChar& a_rRace);   // with ten things on it
void AddRideCarts(Workshop& a_rShop, CKHkVarnithGameChar& a_rRace);   // with four ponies each
void AddRidePrompts(Workshop& a_rShop, CKHkVarnithGameChar& a_rRace); // what flies about
void AddRideEffects(Workshop& a_rShop, CKHkVarnithGameChar& a_rRace);
