#pragma once

// A light in the scene. It doesn't shine by itself: light sets gather the lights that reach into their boxes.

#include "render/CSGLeaf.h"

#include <vector>

class CLightComponent;
class CLightSet;

class CSGLight : public CKClass<CSGLight, CSGLeaf, 11, 32>
{
public:
    static constexpr u32 k_ui32PriorityCount = 10;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    void QueueForRender(const CRenderView& a_rView) override;

    std::vector<CLightComponent*> m_apComponents;
    u32 m_ui32SetSlot = 0; // which lights of a set it feeds: 0 the first three, 1 the last two
    std::vector<CLightSet*> m_LightSets;
    u32 m_ui32Priority = 0; // higher ones hide lower ones
    CKBox m_LocalBox;       // around its place
    CKBox m_WorldBox;
};
