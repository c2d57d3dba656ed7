#pragma once

// A copy of a spawn pool that is animated. When it is first seen, it borrows one of the pool's few skeletons.

#include "render/CAnimatedNode.h"
#include "render/CSpawnBinding.h"

class CSpawnAnimatedNode : public CKClass<CSpawnAnimatedNode, CAnimatedNode, 11, 36>
{
public:
    static constexpr i32 k_i32NoInstance = -1;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void QueueForRender(const CRenderView& a_rView) override;
    void ReleaseInstance();

    CSpawnBinding m_Binding;
    i32 m_i32AnimSlot = k_i32NoInstance; // the pool's instance
};
