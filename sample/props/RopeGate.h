#pragma once

// A gate that goes up as long as somebody hangs on a rope, so that another one can walk through.

#include "authoring/Scripts.h"
#include "authoring/stage/Place.h"

class CKHkBar;
class CKHkDoor;
class Workshop;

CKHkBar& AddPullRope(Workshop& a_rShop, const Place& a_rFloor); // from gallows across the place's x
CKHkDoor& AddPortcullis(Workshop& a_rShop, const Place& a_rPlace, const CKVector2& a_vSize);
// Answers what lets it sink again.
ScriptTrigger HoldUp(Workshop& a_rShop, CKHkBar& a_rRope, CKHkDoor& a_rGate);
