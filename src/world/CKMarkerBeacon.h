#pragma once

// A place with a direction, for objects and scripts that refer to it.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CKMarkerBeacon : public CKClass<CKMarkerBeacon, CKBaseObject, 12, 214>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    CKMatrix GetMatrix() const;

    CKVector3 m_vPosition;
    CKQuaternion m_qRotation;
};
