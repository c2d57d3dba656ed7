#pragma once

// The scene node of a model with a skeleton.

#include "render/CNode.h"

class CAnimBlendDriver;

class CAnimatedNode : public CKClass<CAnimatedNode, CNode, 11, 21>
{
public:
    // Null when a single controller plays the animations.
    CAnimBlendDriver* GetBlendDriver() { return nullptr; }
};
