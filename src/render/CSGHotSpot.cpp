#include "render/CSGHotSpot.h"

#include "core/CKClass.h"
#include "core/CKQuaternion.h"
#include "render/CSGBranch.h"

static const CKClassDescriptor<CSGHotSpot> s_Descriptor;

void CSGHotSpot::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pOwner, m_ui8Bone, m_vPosition, m_qRotation);
}

CKMatrix CSGHotSpot::GetPlace() const
{
    CKMatrix place;
    UnitQuatToMatrix(m_qRotation, place);
    SetMatrixPosition(place, m_vPosition);
    return place;
}

bool CSGHotSpot::AttachNode(CSGLeaf& a_rNode)
{
    if (!m_pOwner)
        return false;
    m_pOwner->AttachToBone(m_ui8Bone, a_rNode);
    a_rNode.SetModellingMatrix(GetPlace());
    return true;
}

bool CSGHotSpot::AttachNodeKeepWorld(CSGLeaf& a_rNode)
{
    if (m_pOwner)
        m_pOwner->AttachToBoneKeepWorld(m_ui8Bone, a_rNode);
    return m_pOwner;
}

bool CSGHotSpot::DetachNode(CSGLeaf& a_rNode)
{
    if (m_pOwner)
        m_pOwner->RemoveChild(a_rNode);
    return m_pOwner;
}

bool CSGHotSpot::GetWorldMatrix(CKMatrix& a_rMatrix) const
{
    if (!m_pOwner)
        return false;
    MultiplyMatrices(a_rMatrix, GetPlace(), m_pOwner->GetBoneWorldMatrix(m_ui8Bone));
    return true;
}

bool CSGHotSpot::GetWorldPosition(CKVector3& a_rvPosition) const
{
    CKMatrix matrix;
    if (!GetWorldMatrix(matrix))
        return false;
    a_rvPosition = matrix.position;
    return true;
}
