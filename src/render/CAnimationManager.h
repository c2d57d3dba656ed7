#pragma once

// The level's dictionaries of animations.

#include "core/CKBaseObject.h"

class CAnimationManager : public CKClass<CAnimationManager, CKBaseObject, 13, 8>
{
public:
    u8 IsFileOwned() const override { return 0; }
};
