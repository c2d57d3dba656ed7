#pragma once

#include "sample/levels/Workshop.h"

class CKCinematicScene;
class CKHkShowMover;

// The scene by the lake: a wagon rolls away from the stage, the organ plays its whole tune, and rockets rise from the
// water. The stage faces the road.
CKCinematicScene& AddFireworks(Workshop& a_rShop, CKHkShowMover& a_rWagon, CAnimatedNode& a_rGrinder,
                               const Place& a_rStage);
