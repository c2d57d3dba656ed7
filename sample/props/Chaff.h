#pragma once

// Scarecrows: those on whom heroes practise, and the Chaff, who have woken. Each stands on the origin and faces along
// z.

#include "sample/props/Palette.h"

constexpr Tint k_Plum = Rgb(0x84406C); // with straw, the sign of the Chaff

Model MakeStrawMan(const Tint& a_rMittens); // with a target on his chest
Model MakeChaff(Dice& a_rDice);
Model MakeChaffHat();
Model MakeLooseStraw(Dice& a_rDice); // what is left of one
// Hangs from the origin, and is so wide along x. Rags and turnips weigh it down.
Model MakeNet(const CKVector2& a_vSize);
