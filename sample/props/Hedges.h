#pragma once

// Clipped hedges, and the ways through them.

#include "sample/props/Palette.h"

constexpr f32 k_fHedgeHeight = 3.0f, k_fHedgeWidth = 0.8f;

// One piece of a hedge, from foot to foot; the next one goes on without a seam. About 4 m are a good length.
Model MakeHedge(const CKVector3& a_vFrom, const CKVector3& a_vTo, Dice& a_rDice);
// An arch of roses. It stands on the origin, and the way leads through it along z.
Model MakeRoseArch(f32 a_fPassage, const Tint& a_rRoses, Dice& a_rDice);
// A low wall from foot to foot, with climbing roses on a trellis, too high to leap over.
Model MakeRoseWall(const CKVector3& a_vFrom, const CKVector3& a_vTo, Dice& a_rDice);
