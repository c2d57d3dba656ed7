#pragma once

// An upright cylinder around the node's position.

#include "render/CKBoundingVolumeBase.h"

class CKAACylinder : public CKClass<CKAACylinder, CKBoundingVolumeBase, 11, 24>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    Shape GetVolumeKind() const override { return Shape::Cylinder; }

    f32 m_fCylinderRadius = 0.0f;
    f32 m_fHalfHeight = 0.0f;
};
