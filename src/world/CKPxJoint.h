#pragma once

// Ties a body to another one, or to a place in the world.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CKPxBody;

class CKPxJoint : public CKClass<CKPxJoint, CKBaseObject, 12, 603>
{
public:
    enum class Type : u8
    {
        Point,
        Hinge,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    bool IsSound() const; // it ties two different things, and its numbers can be calculated with

    Type m_eType = Type::Point;
    CKPxBody* m_pBodyA = nullptr;
    CKPxBody* m_pBodyB = nullptr; // null: the world
    CKVector3 m_vPointOnA;        // in the body's frame
    CKVector3 m_vPointOnB;
    CKVector3 m_vHingeAxis = {0.0f, 1.0f, 0.0f}; // in the frame of A
};
