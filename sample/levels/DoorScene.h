#pragma once

// The view turns to a door that opens somewhere aside.

#include "authoring/stage/Place.h"

class CKCinematicScene;
class CKHkDoor;
class Workshop;

// It is seen from so far beside and before it. However the scene ends, the door is open.
CKCinematicScene& AddDoorScene(Workshop& a_rShop, CKHkDoor& a_rDoor, const Place& a_rDoorway, const CKVector2& a_vEye);
