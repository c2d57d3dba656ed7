#pragma once

// A box along the axes of the world.

#include "render/CKBoxVolumeBase.h"

class CKAABB : public CKClass<CKAABB, CKBoxVolumeBase, 11, 17>
{
public:
    Shape GetVolumeKind() const override { return Shape::Box; }
};
