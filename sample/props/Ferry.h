#pragma once

// A board that hangs from a beam on ropes, and swings to and fro below it. It carries whoever stands on it.

#include "authoring/stage/Stage.h"

// Its ends, as seen from the place; the beam's posts stand on the place's own level, beyond the ends.
void AddFerry(Stage& a_rStage, const Place& a_rPlace, const CKVector3& a_vFrom, const CKVector3& a_vTo);
