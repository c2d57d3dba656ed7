#pragma once

// A rigid body that moves a scene node.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <vector>

class CSGLeaf;

class CKPxBody : public CKClass<CKPxBody, CKBaseObject, 12, 602>
{
public:
    enum Flag : u32
    {
        k_Active = 1u << 27, // it moves; otherwise it rests until something touches it
    };
    enum class Shape : u8
    {
        Ball, // its radius is the first half size
        Box,
    };
    // Points are offsets from the body's position, in the world's directions.
    struct Link
    {
        CKVector3 m_vPoint;
        CKPxBody* m_pOther = nullptr; // null: the world
        CKVector3 m_vOtherPoint;
    };
    struct Contact
    {
        CKVector3 m_vPoint;           // in the body's frame
        CKPxBody* m_pOther = nullptr; // null: ground
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    bool IsSound() const; // its numbers can be calculated with

    u32 m_ui32Flags = k_Active;
    Shape m_eShape = Shape::Ball;
    CKVector3 m_vHalfSizes = {0.5f, 0.5f, 0.5f};
    f32 m_fMass = 1.0f; // 0: nothing moves it
    f32 m_fFriction = 0.5f;
    f32 m_fRestitution = 0.0f;
    CSGLeaf* m_pNode = nullptr;

    // As of this frame.
    CKMatrix m_Matrix;
    CKVector3 m_vVelocity;
    CKVector3 m_vAngularVelocity; // radians per second
    std::vector<Link> m_aLinks;
    std::vector<Contact> m_aContacts;
};
