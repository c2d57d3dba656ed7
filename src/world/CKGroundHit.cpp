#include "world/CKGroundHit.h"

#include "world/CDynamicGround.h"

void CKGroundHit::GetWorldPoint(CKVector3& a_rvPoint) const
{
    a_rvPoint = IsA<CDynamicGround>(m_pMesh) ? TransformPoint(m_pMesh->m_CurrentMatrix, m_vPoint) : m_vPoint;
}

void CKGroundHit::GetWorldNormal(CKVector3& a_rvNormal) const
{
    a_rvNormal = m_vNormal;
    if (!IsA<CDynamicGround>(m_pMesh))
        return;
    a_rvNormal = TransformVector(m_pMesh->m_CurrentMatrix, m_vNormal);
    NormalizeVector3(a_rvNormal); // the node may be scaled
}
