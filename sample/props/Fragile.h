#pragma once

// What doesn't hold for long, and what gives back, with its look and its sounds.

#include "authoring/stage/Place.h"

class CKHkCrumblyZone;
class CKHkLedge;
class Workshop;

CKHkCrumblyZone& AddCrackedWall(Workshop& a_rShop, const Place& a_rFoot, const CKVector3& a_vSize);
// Their top is at the place, so wide and, along its z, so long. They fall a moment after the first step, and come back:
// leave room for somebody who stands below.
void AddFallingPlanks(Workshop& a_rShop, const Place& a_rTop, const CKVector2& a_vSize, f32 a_fHolds = 0.8f);
// Whoever hangs from it has a moment to hop on. The place is the middle of its upper edge, which faces along z.
CKHkLedge& AddFallingShelf(Workshop& a_rShop, const Place& a_rEdge, f32 a_fWidth);
// It lies on the land.
void AddMossCushion(Workshop& a_rShop, const Place& a_rPlace, Dice& a_rDice);
