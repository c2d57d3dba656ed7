#pragma once

// The wicker cages that larks are kept in. Each holds one, and stands on the origin.

#include "sample/props/Palette.h"

// Hangs from a crook, below the end of its rope. The crook's pole is behind the cage.
Model MakeHangingCage();
constexpr f32 k_fHangingCageHeight = 1.0f, k_fHangingPerch = 0.34f;
Model MakeCageCrook();
constexpr CKVector3 k_vCrookCage = {0.0f, 0.9f, 0.0f};

// Baskets that stand on each other, the lowest one on a stool.
Model MakeBasketCage();
constexpr f32 k_fBasketHeight = 0.55f, k_fBasketPerch = 0.17f;
Model MakeCageStool();
constexpr CKVector3 k_vStoolCage = {0.0f, 0.4f, 0.0f};
