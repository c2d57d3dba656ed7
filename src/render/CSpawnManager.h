#pragma once

// Lends skeletons and reactions to the copies of moving scenery.

#include "render/CGraphicSubManagerBase.h"

class CSpawnManager : public CKClass<CSpawnManager, CGraphicSubManagerBase, 13, 46>
{
public:
    u8 IsFileOwned() const override { return 0; }
    bool IsActive() override;

    void OnLevelStop() {}
    void OnSectorLoadedEarly(u32 a_ui32Sector) {}
};
