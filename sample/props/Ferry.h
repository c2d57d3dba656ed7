#pragma once

// A board that hangs from a beam on ropes, and goes to and fro below it. It carries whoever stands on it. Its bars and
// those before it sink where it halts: until then, nobody runs off the edge.

#include "authoring/stage/Stage.h"

class CKHkPlatform;

// Its ends, as seen from the place. The beam's posts stand on the place's own level, beyond the ends and to the right
// of whoever leaves the first one: nobody has to pass between them.
CKHkPlatform& AddFerry(Stage& a_rStage, const Place& a_rPlace, const CKVector3& a_vFrom, const CKVector3& a_vTo,
                       f32 a_fSize);
