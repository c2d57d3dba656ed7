#pragma once

// What hides the hammer's ribbon: a wagon before the stage by the lake, and the organ that moves it.

#include "sample/levels/Workshop.h"

Place GetLakeStage();                  // it faces the road
void AddStageWagon(Workshop& a_rShop); // once the heroes are there
