#pragma once

// What hides the hammer's ribbon: a wagon before the stage by the lake, and the organ that moves it.

#include "sample/levels/Workshop.h"

Place GetLakeStage(); // it faces the road
CKSphere GetStageGrounds(const Land& a_rLand);
void AddStageWagon(Workshop& a_rShop); // once the heroes are there
// Once there are paths: no blow would get at whoever stands in it. Friends do without that strip later on.
void KeepBandOutOfWagon(Workshop& a_rShop);
