#pragma once

// One of the spheres that the collision service lends to whatever flies.

#include "render/CKDynamicBoundingSphere.h"

class CKDynBSphereProjectile : public CKClass<CKDynBSphereProjectile, CKDynamicBoundingSphere, 11, 6>
{
public:
    bool IsPooledVolume() const override { return true; }
};
