#pragma once

// Water wherever the land is low enough, with the sun's glitter on it.

#include "authoring/stage/Land.h"

class SampleLevel;

void AddLake(SampleLevel& a_rLevel, const Land& a_rLand);
