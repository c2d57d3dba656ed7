#pragma once

// Water wherever the land is low enough, with the sun's glitter on it.

#include "authoring/stage/Land.h"

class SampleLevel;

// The shore's z leads out to the water.
void AddLake(SampleLevel& a_rLevel, const Land& a_rLand, const Place& a_rShore, const CKVector3& a_vToSun);
