#pragma once

// Ties a game object to a place in the scene: the object hears when that place is shown.

#include "render/CSGLeaf.h"

class CKHkBase;

class CSGAnchor : public CKClass<CSGAnchor, CSGLeaf, 11, 4>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void QueueForRender(const CRenderView& a_rView) override;

    CKHkBase* m_pAnchored = nullptr;
};
