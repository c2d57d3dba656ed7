#pragma once

// A board that hangs from a beam on ropes, and goes to and fro below it. It rests at its second end, carries over
// whoever has stepped on, and fetches whoever waits. Its bars and those before it are down only while it halts there:
// nobody runs off the edge, nor steps on as it leaves.

#include "authoring/stage/Stage.h"

class CKHkPlatform;

// Its ends, as seen from the place. The beam's posts stand on the place's own level, beyond the ends and on one side of
// whoever leaves the first one: nobody has to pass between them.
CKHkPlatform& AddFerry(Stage& a_rStage, const Place& a_rPlace, const CKVector3& a_vFrom, const CKVector3& a_vTo,
                       f32 a_fSize, bool a_bPostsOnLeft = false);
