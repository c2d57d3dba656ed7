#pragma once

// Puts things up on the land.

#include "authoring/stage/Stage.h"

#include <span>

// To the view of whoever is behind it: beside fixed views, where people fight, and at a narrow road's bends.
Model GiveWay(Model a_Model);
// From corner to corner over the land.
void PutFence(Stage& a_rStage, std::span<const CKVector3> a_avCorners);
// Where nobody can go on, as seen from the middle, in turns of 10 degrees; none where that is out of reach.
void PutBorderFence(Stage& a_rStage, const Place& a_rMiddle, f32 a_fFromTurn, f32 a_fToTurn, f32 a_fReach);
// Worn into the grass.
void PutFootpath(Stage& a_rStage, const CKVector3& a_vFrom, const CKVector3& a_vTo);
// Answer where its hook is.
CKVector3 PutLampPost(Stage& a_rStage, const Place& a_rPlace);
CKVector3 PutLamp(Stage& a_rStage, const Place& a_rPlace); // the same with a lantern
// It goes round the place, for ever.
void AddCircler(Stage& a_rStage, Model a_Model, const Place& a_rMiddle, f32 a_fRadius, f32 a_fSpeed);
void AddCircler(Stage& a_rStage, CNode& a_rNode, const Place& a_rMiddle, f32 a_fRadius, f32 a_fSpeed);
