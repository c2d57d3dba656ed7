#pragma once

// What hides the hammer's ribbon: a wagon before the stage by the lake, and the organ that moves it.

#include "sample/levels/Workshop.h"

class CKHkQ4SoundActivator;

Place GetLakeStage(); // it faces the road
CKSphere GetStageGrounds(const Land& a_rLand);
void AddStageWagon(Workshop& a_rShop); // once the heroes are there
CKHkQ4SoundActivator& GetStageOrgan(SampleLevel& a_rLevel);
// Once there are paths: no blow would get at a scarecrow who stands in it, and friends go round it, before the stage and
// where it rolls to. Onto the stage they leap.
void KeepOutOfWagon(Workshop& a_rShop);
