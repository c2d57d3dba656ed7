#pragma once

// The top of a scene.

#include "render/CSGBranch.h"

class CSGRootNode : public CKClass<CSGRootNode, CSGBranch, 11, 1>
{
public:
    u8 IsFileOwned() const override { return 1; }
};
