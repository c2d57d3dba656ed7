#pragma once

// The parts of the level, in the order in which they are laid out.

#include "sample/levels/Workshop.h"
#include "sample/levels/valleys/ValleyLand.h"

void AddVillage(Workshop& a_rShop);
void KeepVillagersOffTheRoad(Workshop& a_rShop); // when there are paths
void AddFields(Workshop& a_rShop);
void AddLakeside(Workshop& a_rShop);
void AddSavePlaces(World& a_rWorld, Workshop& a_rShop);
void AddWilds(Workshop& a_rShop); // fills what the others have left free
void AddTour(Workshop& a_rShop);

// While the runner is so near to this stretch of the road, a camera at the eye shows him.
CKCameraTrackBase* AddRoadCamera(Workshop& a_rShop, const CKVector3& a_vEye, f32 a_fAlong, f32 a_fRadius);
void PutRoadFence(Stage& a_rStage, f32 a_fFrom, f32 a_fTo, f32 a_fAside);
