#pragma once

// Draws the many copies of small scenery together.

#include "render/CGraphicSubManagerBase.h"

class CCloneManager : public CKClass<CCloneManager, CGraphicSubManagerBase, 13, 3>
{
public:
    u8 IsFileOwned() const override { return 0; }
    bool IsActive() override;
};
