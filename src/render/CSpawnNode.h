#pragma once

// One of the many copies of a spawn pool that are scattered over a level: a tuft of grass, a bush.

#include "render/CNode.h"
#include "render/CSpawnBinding.h"

class CSpawnNode : public CKClass<CSpawnNode, CNode, 11, 35>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void QueueForRender(const CRenderView& a_rView) override;

    CSpawnBinding m_Binding;
};
