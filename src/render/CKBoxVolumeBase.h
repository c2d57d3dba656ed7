#pragma once

// A box around the node's position.

#include "render/CKBoundingVolumeBase.h"

class CKBoxVolumeBase : public CKClass<CKBoxVolumeBase, CKBoundingVolumeBase, 11, 16>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    CKVector3 m_vHalfExtents;
};
