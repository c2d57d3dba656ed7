#pragma once

// A saw that crosses a lane in a slot between two beams. It hurts who gets into its way, and whoever comes after it is
// through.

#include "authoring/stage/Place.h"

class CKHkPushKillObject;
class Workshop;

constexpr f32 k_fSawLane = 3.0f; // wide, along its x
// It rests at either end: whoever sees it pass has time to go.
CKHkPushKillObject& AddSlotSaw(Workshop& a_rShop, const Place& a_rMiddle, f32 a_fRest = 1.0f);
