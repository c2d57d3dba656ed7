#pragma once

// A scene node that hangs from another one.

#include "render/CSGMovable.h"

class CSGLeaf : public CKClass<CSGLeaf, CSGMovable, 11, 8>
{
public:
    u8 IsFileOwned() const override { return 2; }
};
