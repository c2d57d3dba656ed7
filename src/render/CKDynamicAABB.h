#pragma once

// A box along the axes of the world, for things that move.

#include "render/CKAABB.h"

class CKDynamicAABB : public CKClass<CKDynamicAABB, CKAABB, 11, 7>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    Shape GetVolumeKind() const override { return m_ui8VolumeFlags & k_Swept ? Shape::MovingBox : Shape::Box; }

    CKVector3 m_vExtra; // kept for the file
};
