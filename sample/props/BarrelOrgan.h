#pragma once

// A barrel organ with four large pipes, and a plate in the ground for each. Pipes and plates have the colours of the
// notes that a display shows.

#include "sample/levels/Workshop.h"

class CKHkShowOrgan;

// It faces whoever plays it. Its tune, and what comes of it, are the level's.
CKHkShowOrgan& AddBarrelOrgan(Workshop& a_rShop, const Place& a_rPlace);
// For those who don't play: beside it, and out of everybody's way.
Place GetGrindersPlace(const Place& a_rOrgan);
