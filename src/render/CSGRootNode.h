#pragma once

// The root of a scene.

#include "render/CSGBranch.h"

class CSGRootNode : public CKClass<CSGRootNode, CSGBranch, 11, 1>
{
public:
    static constexpr u8 k_ui8FileOwned = 1;

    void RegisterForSave(CKLoadContext a_eSave) override;
    i32 GetSectorNumber() const override { return 0; }
};
