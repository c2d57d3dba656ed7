#pragma once

// What grows, and the rocks between. Each stands on the origin. What stands in the woods by the hundred has fewer and
// larger leaves.

#include "authoring/stage/Model.h"

constexpr Tint k_aSummerLeaves[] = {Rgb(0x6CA83C), Rgb(0x8CB840), Rgb(0x54983C), Rgb(0x78B04C), Rgb(0xA8B83C)};
constexpr Tint k_Blossom = Rgb(0xF8BCDC);
constexpr Tint k_Lemon = Rgb(0xD8CC48);
constexpr Tint k_Amber = Rgb(0xECA038);

Model MakeOak(const Tint& a_rLeaves, Dice& a_rDice, bool a_bOfWoods = false); // about 8 m tall, like the next three
Model MakePoplar(Dice& a_rDice);
Model MakeFir(Dice& a_rDice);
Model MakeFarTree(Dice& a_rDice); // of few triangles
Model MakeBush(const Tint& a_rLeaves, Dice& a_rDice, bool a_bOfWoods = false);

Model MakeTuft(const Finish& a_rFinish, f32 a_fWidth, f32 a_fHeight); // of grass, corn or flowers
Model MakeBoulder(Dice& a_rDice);                                     // about 2 m across
