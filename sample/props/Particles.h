#pragma once

// Things that give off particles. Each stands on a node of its own, with its foot at the given place. The
// fountain and the fire are made of the textures of stage/Stuff.h.

#include "authoring/World.h"

// A stone basin with a jet that falls into a bowl and over its rim. It stays where it is built.
CNode* AddFountain(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace);
constexpr f32 k_fFountainRadius = 2.3f;

// It drifts in the wind.
void AddChimneySmoke(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace);
constexpr f32 k_fSmokeHeight = 5.0f; // up to where it can be seen

// They tumble down from a level square of this size, for about four metres.
void AddPetals(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fSize);

// Dust that floats in a beam of light, in a box around the place.
void AddMotes(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace, const CKVector3& a_vSize);

// Logs in a ring of stones, with flames, sparks and smoke.
CNode* AddFire(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace);
