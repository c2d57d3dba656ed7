#pragma once

// A shape that stands in the world and tells what is inside.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CMultiGeometryBasic : public CKClass<CMultiGeometryBasic, CKBaseObject, 12, 197>
{
public:
    enum Shape : u8
    {
        k_Box,
        k_Sphere,
        k_Crossing, // a rectangle without an inside: things pass through it
        k_None,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    bool Contains(const CKVector3& a_vPoint) const; // the border counts

    u8 m_ui8ShapeVariant = k_None; // Shape
    CKBox m_Box;
    CKSphere m_Sphere;
    CKVector3 m_vCrossingCentre;
    CKVector2 m_vCrossingHalfSizes;
    u8 m_ui8CrossingDirection = 0;
};
