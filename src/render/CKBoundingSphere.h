#pragma once

// Around the node's position, with the radius that every volume has.

#include "render/CKBoundingVolumeBase.h"

class CKBoundingSphere : public CKClass<CKBoundingSphere, CKBoundingVolumeBase, 11, 14>
{
public:
    Shape GetVolumeKind() const override { return Shape::Sphere; }
};
