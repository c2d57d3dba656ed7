#pragma once

// The bird cages of a level.

#include "levelobjects/CKGrpQ4CollectibleBase.h"

class CKGrpQ4BirdCage : public CKClass<CKGrpQ4BirdCage, CKGrpQ4CollectibleBase, 4, 34>
{
public:
    void ApplyFreedCages(u32 a_ui32Cluster); // its birds are all free
};
