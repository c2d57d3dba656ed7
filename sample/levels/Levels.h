#pragma once

// One function a level, in a folder of its own. Levels.cpp lists them.

#include "authoring/World.h"

void FillLoft(World& a_rWorld, SampleLevel& a_rLevel);
void FillValleys(World& a_rWorld, SampleLevel& a_rLevel);
void FillProvingGrounds(World& a_rWorld, SampleLevel& a_rLevel);
