#pragma once

// Straw men on whom heroes practise, and what the Chaff, who have woken, leave about.

#include "sample/props/Palette.h"

constexpr Tint k_Plum = Rgb(0x84406C); // with straw, the sign of the Chaff

Model MakeStrawMan(const Tint& a_rMittens); // with a target on his chest
// Hangs from the origin, and is so wide along x. Rags and turnips weigh it down.
Model MakeNet(const CKVector2& a_vSize);
