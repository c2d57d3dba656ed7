#include "mechanisms/RopeNode.h"

#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CNode.h"

void PlaceInWorld(CNode& a_rNode, CKMatrix a_Place)
{
    if (a_rNode.m_pParent)
    {
        CKMatrix toParent;
        a_rNode.m_pParent->UpdateWorldMatrix();
        InvertMatrix(toParent, a_rNode.m_pParent->GetWorldMatrix());
        ConcatMatrixAfter(a_Place, toParent);
    }
    a_rNode.SetModellingMatrix(a_Place);
    a_rNode.UpdateWorldMatrix();
}

void StretchRope(CNode& a_rRope, const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    CKVector3 vWay = a_vTo - a_vFrom;
    const f32 length = NormalizeVector3(vWay);
    CKMatrix rope;
    if (length > 0.0f && !MakeFrameFromUp(rope, vWay, {1.0f, 0.0f, 0.0f}))
        MakeFrameFromUp(rope, vWay, {0.0f, 0.0f, 1.0f});
    ScaleMatrixAxesXYZ(rope, 1.0f, length, 1.0f);
    SetMatrixPosition(rope, a_vFrom);
    PlaceInWorld(a_rRope, rope);
    for (CGeometry* pGeometry = a_rRope.m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
        if (CKMatrix* pUv = pGeometry->m_pMaterial ? pGeometry->m_pMaterial->GetUVTransformMatrix() : nullptr)
            SetMatrixUp(*pUv, {0.0f, length, 0.0f});
}
