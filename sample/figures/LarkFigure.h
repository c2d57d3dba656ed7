#pragma once

// Larks that perch, peck and fly. They are lit like other figures.

#include "authoring/World.h"
#include "render/CAnimatedNode.h"

class CAnimationDictionary;

// It stands on its node, as tall as a hand is long, faces along `at`, and is hidden. Somebody else moves its clip on.
CAnimatedNode* AddLarkFigure(SampleLevel& a_rLevel);
CAnimationDictionary* AddLarkClips(SampleLevel& a_rLevel); // perched, in flight
