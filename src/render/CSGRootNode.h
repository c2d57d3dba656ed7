#pragma once

// The root of a scene.

#include "render/CSGBranch.h"

class CSGRootNode : public CKClass<CSGRootNode, CSGBranch, 11, 1>
{
public:
    void RegisterForSave(CKLoadContext a_eSave) override;
    u8 IsFileOwned() const override { return 1; }
    i32 GetSectorNumber() const override { return 0; }
};
