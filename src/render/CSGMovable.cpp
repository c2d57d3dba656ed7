#include "render/CSGMovable.h"

#include "core/CKClass.h"
#include "engine/CKSavingManager.h"
#include "platform/gfx/Enclose.h"
#include "render/CRenderer.h"

static const CKClassDescriptor<CSGMovable> s_Descriptor;

void CSGMovable::Unload()
{
    CRenderLock lock;
    while (m_Frame.m_pFirstChild)
        m_Frame.m_pFirstChild->Unlink();
    m_Frame.Unlink();
}

void CSGMovable::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_Frame.m_Modelling);
    if (a_rIo.IsReading())
        m_Frame.MarkDirty();
}

void CSGMovable::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level)
        Pages().m_pSavingManager->AddObject(this);
}

void CSGMovable::UpdateWorldMatrix()
{
    m_Frame.UpdateHierarchy();
}

void CSGMovable::SetPosition(const CKVector3& a_vPosition)
{
    SetMatrixPosition(m_Frame.m_Modelling, a_vPosition);
    m_Frame.MarkDirty();
}

void CSGMovable::SetModellingMatrix(const CKMatrix& a_rMatrix)
{
    m_Frame.m_Modelling = a_rMatrix;
    m_Frame.MarkDirty();
}

void CSGMovable::SetModellingFromWorld(const CKMatrix& a_rInverseParent)
{
    MultiplyMatrices(m_Frame.m_Modelling, m_Frame.m_World, a_rInverseParent);
    m_Frame.MarkDirty();
}

void CSGMovable::ResetMatrix()
{
    SetModellingMatrix(CKMatrix());
}

void CSGMovable::SetRotation(const CKVector3& a_vAxis, f32 a_fDegrees)
{
    CKMatrix rotation;
    SetMatrixRotation(rotation, a_vAxis, a_fDegrees);
    SetMatrixPosition(rotation, GetPosition());
    SetModellingMatrix(rotation);
}

void CSGMovable::RotateInPlace(const CKVector3& a_vAxis, f32 a_fDegrees)
{
    RotateMatrixInPlace(m_Frame.m_Modelling, a_vAxis, a_fDegrees);
    m_Frame.MarkDirty();
}

void CSGMovable::SetScale(f32 a_fX, f32 a_fY, f32 a_fZ)
{
    CKMatrix scale;
    scale.flags = CKMatrix::k_ui32PerpendicularAxes;
    scale.right.x = a_fX;
    scale.up.y = a_fY;
    scale.at.z = a_fZ;
    scale.position = GetPosition();
    SetModellingMatrix(scale);
}

void CSGMovable::SetUniformScale(f32 a_fScale)
{
    SetScale(a_fScale, a_fScale, a_fScale);
}

void CSGMovable::ScaleLocal(const CKVector3& a_vScale)
{
    ScaleLocalXYZ(a_vScale.x, a_vScale.y, a_vScale.z);
}

void CSGMovable::ScaleLocalXYZ(f32 a_fX, f32 a_fY, f32 a_fZ)
{
    ScaleMatrixAxesXYZ(m_Frame.m_Modelling, a_fX, a_fY, a_fZ);
    m_Frame.MarkDirty();
}

void CSGMovable::RotateAboutPoint(const CKVector3& a_vAxis, f32 a_fDegrees, const CKVector3& a_vPoint)
{
    RotateMatrixAboutPoint(m_Frame.m_Modelling, a_vPoint, a_vAxis, a_fDegrees);
    m_Frame.MarkDirty();
}

void CSGMovable::LookAt(const CKVector3& a_vTarget, const CKVector3& a_vUp)
{
    constexpr f32 k_fNoDistance = 1e-10f;
    constexpr f32 k_fParallel = 0.0175f;
    CKVector3 vAt = a_vTarget - GetPosition();
    if (LengthSquaredVector3(vAt) < k_fNoDistance)
        return;
    NormalizeVector3(vAt);
    CKVector3 vRight = CrossVector3(a_vUp, vAt);
    if (LengthSquaredVector3(vRight) < k_fParallel)
        return;
    NormalizeVector3(vRight);
    CKVector3 vUp = CrossVector3(vAt, vRight);

    // The directions are the world's, as far as the scene's root doesn't turn and the parent is its only other turn.
    const gfx::Frame* pParent = m_Frame.m_pParent;
    if (pParent && pParent != m_Frame.m_pRoot)
        for (CKVector3* pAxis : {&vRight, &vUp, &vAt})
            *pAxis = InverseRotateVector(pParent->m_Modelling, *pAxis);

    CKMatrix& rMatrix = m_Frame.m_Modelling;
    rMatrix.right = vRight;
    rMatrix.up = vUp;
    rMatrix.at = vAt;
    rMatrix.flags = CKMatrix::k_ui32Orthonormal;
    m_Frame.MarkDirty();
}

using FrameBuilder = bool (*)(CKMatrix&, CKVector3, CKVector3);
static bool Align(gfx::Frame& a_rFrame, FrameBuilder a_pBuild, const CKVector3& a_vAxis, const CKVector3& a_vHint)
{
    if (!a_pBuild(a_rFrame.m_Modelling, a_vAxis, a_vHint))
        return false;
    a_rFrame.MarkDirty();
    return true;
}

bool CSGMovable::AlignRightAxis(const CKVector3& a_vRight, const CKVector3& a_vUpHint)
{
    return Align(m_Frame, MakeFrameFromRight, a_vRight, a_vUpHint);
}

bool CSGMovable::AlignUpAxisWithAt(const CKVector3& a_vUp, const CKVector3& a_vRightHint)
{
    return Align(m_Frame, MakeFrameFromUp, a_vUp, a_vRightHint);
}

bool CSGMovable::AlignUpAxisWithRight(const CKVector3& a_vUp, const CKVector3& a_vAtHint)
{
    return Align(m_Frame, MakeFrameFromUpByRight, a_vUp, a_vAtHint);
}

bool CSGMovable::AlignAtAxisWithUp(const CKVector3& a_vAt, const CKVector3& a_vRightHint)
{
    return Align(m_Frame, MakeFrameFromAtByUp, a_vAt, a_vRightHint);
}

bool CSGMovable::AlignAtAxisWithRight(const CKVector3& a_vAt, const CKVector3& a_vUpHint)
{
    return Align(m_Frame, MakeFrameFromAt, a_vAt, a_vUpHint);
}

CKSphere CSGMovable::TransformSphere(const CKSphere& a_rLocal) const
{
    const CKMatrix& rWorld = m_Frame.m_World;
    if (rWorld.flags & CKMatrix::k_ui32Identity)
        return a_rLocal;
    CKSphere world = {TransformPoint(rWorld, a_rLocal.centre), a_rLocal.radius};
    if (!(rWorld.flags & CKMatrix::k_ui32UnitAxes))
        world.radius *= gfx::GetLargestScale(rWorld);
    return world;
}
