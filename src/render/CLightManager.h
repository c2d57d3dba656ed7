#pragma once

// Lights what is drawn. In every frame its light sets gather the lights that the scene shows; the render lists then
// choose a set for each item.

#include "render/CGraphicSubManagerBase.h"

#include <vector>

class CSGLight;

class CLightManager : public CKClass<CLightManager, CGraphicSubManagerBase, 13, 36>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    bool IsActive() override;
    void Update(const CKTimer& a_rTimer) override; // before the walk through the scene
    void AddLight(const CSGLight& a_rLight);
    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override; // after it

    // Lights the geometries that are drawn from now on. Null: not at all. A set of another sector changes nothing.
    void SelectLightSet(CLightSet* a_pSet, bool a_bFlat);

    std::vector<CLightSet*> m_LightSets;
    CLightSet* m_pCurrentSet = nullptr;
    bool m_bCurrentFlat = false; // with one even colour
};
