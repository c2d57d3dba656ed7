#pragma once

// The shape of a zone. A crossing has a direction: things pass through it along one axis of the world.

#include "render/CMultiGeometryBasic.h"

class CMultiGeometry : public CKClass<CMultiGeometry, CMultiGeometryBasic, 12, 158>
{
public:
    // Of a crossing. Its half sizes are those along the two other axes, in the order x, y, z.
    enum Direction : u8
    {
        k_ToMinusX,
        k_ToPlusX,
        k_ToMinusY,
        k_ToPlusY,
        k_ToMinusZ,
        k_ToPlusZ,
    };

    // Whoever goes from one place to the other passes through it, in its direction. He counts as soon as he has
    // reached it, but not when he has started on it.
    bool IsCrossedBy(const CKVector3& a_vFrom, const CKVector3& a_vTo) const;
};
