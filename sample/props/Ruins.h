#pragma once

// What is left of a castle: thick masonry with battlements, of which many have fallen.

#include "sample/props/Palette.h"

constexpr f32 k_fRampartHeight = 4.0f;

// Between two points of the ground; it climbs in steps from the one to the other.
Model MakeRampart(const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fHeight, Dice& a_rDice);
Model MakeWatchtower(f32 a_fHeight, Dice& a_rDice); // round, with nothing on it
// A square tower with its door along z, and an iron basket for a beacon on its roof.
Model MakeKeep(Dice& a_rDice); // one can stand on its roof
constexpr f32 k_fKeepHeight = 11.0f;
constexpr f32 k_fKeepSize = 7.0f; // each way
// Three walls with high windows, open along z.
Model MakeChapelRuin(const CKVector2& a_vSize, Dice& a_rDice);
