#pragma once

// What lies beyond the land: ranges of mountains in the haze, and a sky with clouds.

#include "authoring/stage/Daylight.h"

class CNode;
class SampleLevel;

// For all sectors that the level has so far.
CNode* AddSky(SampleLevel& a_rLevel, const Hour& a_rHour, i32 a_i32PixelsPerDegree);
// Hidden, and in front of the other one.
CNode* AddEveningSky(SampleLevel& a_rLevel, const Hour& a_rHour);
