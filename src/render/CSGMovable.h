#pragma once

// A thing with a place in the world.

#include "core/CKBaseObject.h"
#include "platform/gfx/Frame.h"

// After writing into a frame's modelling matrix.
inline void MarkFrameDirty(gfx::Frame& a_rFrame)
{
    a_rFrame.MarkDirty();
}

class CSGMovable : public CKClass<CSGMovable, CKBaseObject, 11, 5>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    void Unload() override; // leaves the scene
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    bool IsScenery() const override { return true; }

    // In the world, as of the last picture. Who moves things and needs their new place at once updates it first.
    const CKMatrix& GetWorldMatrix() const { return m_Frame.m_World; }
    const CKVector3& GetWorldPosition() const { return m_Frame.m_World.position; }
    virtual void UpdateWorldMatrix();

    // Relative to the parent, like all operations below.
    const CKVector3& GetPosition() const { return m_Frame.m_Modelling.position; }
    void SetPosition(const CKVector3& a_vPosition);
    void SetModellingMatrix(const CKMatrix& a_rMatrix);
    // Stays where it is in the world: takes the inverse of the new parent's world matrix.
    void SetModellingFromWorld(const CKMatrix& a_rInverseParent);
    void ResetMatrix();

    // Angles in degrees. These keep the position.
    void SetRotation(const CKVector3& a_vAxis, f32 a_fDegrees);
    void RotateInPlace(const CKVector3& a_vAxis, f32 a_fDegrees); // after the present rotation
    void SetScale(f32 a_fX, f32 a_fY, f32 a_fZ);                  // replaces the rotation as well
    void SetUniformScale(f32 a_fScale);
    void ScaleLocal(const CKVector3& a_vScale); // before the present rotation and scale
    void ScaleLocalXYZ(f32 a_fX, f32 a_fY, f32 a_fZ);
    void RotateAboutPoint(const CKVector3& a_vAxis, f32 a_fDegrees, const CKVector3& a_vPoint); // moves it as well

    // Turns `at` towards the target. Nothing happens when it stands there, or when `up` points there.
    void LookAt(const CKVector3& a_vTarget, const CKVector3& a_vUp);
    // Make an axis the given unit vector. The axis after "With" follows from the hint for the third one, which comes
    // out last. False when vector and hint are parallel: nothing changes.
    bool AlignRightAxis(const CKVector3& a_vRight, const CKVector3& a_vUpHint);
    bool AlignUpAxisWithAt(const CKVector3& a_vUp, const CKVector3& a_vRightHint);
    bool AlignUpAxisWithRight(const CKVector3& a_vUp, const CKVector3& a_vAtHint);
    bool AlignAtAxisWithUp(const CKVector3& a_vAt, const CKVector3& a_vRightHint);
    bool AlignAtAxisWithRight(const CKVector3& a_vAt, const CKVector3& a_vUpHint);

    CKSphere TransformSphere(const CKSphere& a_rLocal) const; // into the world

    gfx::Frame m_Frame;
};
