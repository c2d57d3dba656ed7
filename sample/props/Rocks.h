#pragma once

// Rock that breaks in layers. It clothes what is climbed: walls and tops stay as straight as they are.

#include "authoring/stage/Model.h"

constexpr Finish k_Turf = {Stuff::Foliage, Rgb(0x84B848)};

enum class RockEdge : u8
{
    Broken,
    Marked, // with the stripes of what can be caught
};

// Below an upper edge, whose ends are left and right as seen from the front. Stones and turf lie along the edge.
void AddRockFace(Model& a_rModel, const CKVector3& a_vLeft, const CKVector3& a_vRight, f32 a_fHeight, RockEdge a_eEdge,
                 const Tint& a_rTurf, Dice& a_rDice);

// With turf on its top, on which one stands.
Model MakeCrag(const CKVector3& a_vFoot, const CKVector3& a_vSize, Dice& a_rDice);

// On a slope one sees much of a rock's foot: no view goes through it.
void DeepenSolids(Model& a_rRock, f32 a_fDepth);
