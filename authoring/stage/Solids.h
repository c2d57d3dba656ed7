#pragma once

// What is in the way, for whoever walks and for the camera.

#include "authoring/stage/Ground.h"

// The land as it is drawn, a low wall around where one may walk, and the solid things.
void AddCollision(SampleLevel& a_rLevel, const Land& a_rLand, const Ground& a_rGround,
                  std::span<const Model::Solid> a_aSolids);
// Walkers find their way within the box.
void AddWalkways(SampleLevel& a_rLevel, const CKBox& a_rBox, std::span<const Model::Solid> a_aSolids);
