#pragma once

// Larks, and the wicker cages that they are kept in.

#include "sample/props/Palette.h"

Model MakeLark(); // stands on the origin, with folded wings
Model MakeLarkWings();

// A crook for one cage. Its pole is behind the cage.
Model MakeCageCrook();
constexpr CKVector3 k_vCageHook = {0.0f, 2.4f, 0.0f};
Model MakeCage(); // hangs from the origin, without its door
Model MakeCageDoor();
constexpr CKVector3 k_vCageHinge = {0.26f, -1.45f, 0.42f}, k_vCageFloor = {0.0f, -1.5f, 0.0f};
constexpr CKVector3 k_vCageMiddle = {0.0f, -1.1f, 0.0f};
