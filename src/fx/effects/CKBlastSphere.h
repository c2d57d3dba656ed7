#pragma once

// With it an explosion or a shock wave strikes whoever it reaches. It is one of those that CKSrvCollision lends;
// without an owner, or when all are lent out, nobody is struck.

#include "core/CKMath.h"

class CKBaseObject;
class CKDynBSphereProjectile;

class CKBlastSphere
{
public:
    // The number is that by which those who are hit know the attack.
    void Start(const CKVector3& a_vCentre, f32 a_fRadius, u32 a_ui32Attack);
    // Comes nearer to the largest radius by a share of what is missing, and goes where the blast is.
    void Grow(const CKVector3& a_vCentre, f32 a_fMaxRadius, f32 a_fShare);
    void StopStriking();
    void Release(); // and forgets whose it was

    f32 GetRadius() const { return m_fRadius; }

    CKBaseObject* m_pOwner = nullptr; // whose attack it is
    u8 m_ui8Kind = 0;                 // CKBoundingVolumeBase::m_ui8VolumeKind
    u16 m_ui16Mask = 0;

private:
    CKDynBSphereProjectile* m_pSphere = nullptr;
    f32 m_fRadius = 0.0f;
};
