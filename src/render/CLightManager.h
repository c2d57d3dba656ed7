#pragma once

// Lights what is drawn.

#include "render/CGraphicSubManagerBase.h"

class CSGLight;

class CLightManager : public CKClass<CLightManager, CGraphicSubManagerBase, 13, 36>
{
public:
    u8 IsFileOwned() const override { return 0; }
    bool IsActive() override;

    // A light that the scene shows in this frame; its light sets gather it.
    void AddLight(CSGLight& a_rLight) {}

    // Lights the geometries that are drawn from now on. Null: not at all.
    void SelectLightSet(CLightSet* a_pSet, bool a_bFlat);

    CLightSet* m_pCurrentSet = nullptr;
    bool m_bCurrentFlat = false; // with one even colour
};
