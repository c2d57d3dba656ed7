#pragma once

// A gate that goes up as long as somebody hangs on a rope, so that another one can walk through.

#include "authoring/stage/Place.h"

class CKHkBar;
class CKHkDoor;
class CKTriggerDomain;
class Workshop;

CKHkBar& AddPullRope(Workshop& a_rShop, const Place& a_rFloor); // from gallows across the place's x
CKHkDoor& AddPortcullis(Workshop& a_rShop, const Place& a_rPlace, const CKVector2& a_vSize);
// As long as the domain is active.
void HoldUp(Workshop& a_rShop, CKTriggerDomain& a_rDomain, CKHkBar& a_rRope, CKHkDoor& a_rGate);
