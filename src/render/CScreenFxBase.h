#pragma once

// An effect on the whole picture of the world. A level has one of each kind: whoever wants it finds it through
// CKCoreManager::FindFileObject, hands it a record and switches it on.

#include "render/CGraphicSubManagerBase.h"

class CScreenFxBase : public CKClass<CScreenFxBase, CGraphicSubManagerBase, 13, 43>
{
public:
    static constexpr u32 k_ui32On = 1 << 8; // in m_ui32RenderFlags

    bool IsActive() override;
};
