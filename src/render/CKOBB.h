#pragma once

// A box that turns with the node.

#include "render/CKBoxVolumeBase.h"

class CKOBB : public CKClass<CKOBB, CKBoxVolumeBase, 11, 18>
{
public:
    Shape GetVolumeKind() const override { return Shape::OrientedBox; }
};
