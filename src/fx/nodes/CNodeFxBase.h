#pragma once

// Base of effects that are scene nodes themselves.

#include "render/CNode.h"

class CNodeFxBase : public CKClass<CNodeFxBase, CNode, 11, 20>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    f32 m_fTimeStep = 0.0f; // seconds by which the effect goes on in this picture
    bool m_bFog = false;    // it disappears in fog, like the world around it
};
