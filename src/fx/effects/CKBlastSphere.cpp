#include "fx/effects/CKBlastSphere.h"

#include "core/CKYellowPages.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CSGSectorRoot.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

constexpr f32 k_fLeastRadius = 0.001f;

void CKBlastSphere::Start(const CKVector3& a_vCentre, f32 a_fRadius, u32 a_ui32Attack)
{
    m_fRadius = a_fRadius;
    if (!m_pOwner || !Pages().m_pGlobalSectorRoot)
        return;
    if (!m_pSphere)
        m_pSphere = Pages().m_pSrvCollision->TakeProjectileSphere();
    if (!m_pSphere)
        return;
    Pages().m_pGlobalSectorRoot->AddChild(*m_pSphere);
    m_pSphere->SetPosition(a_vCentre);
    m_pSphere->UpdateWorldMatrix();
    m_pSphere->ResetMotion();
    m_pSphere->m_fRadius = m_fRadius;
    m_pSphere->m_ui8VolumeFlags |= CKBoundingVolumeBase::k_Target;
    m_pSphere->m_pOwner = m_pOwner;
    m_pSphere->m_ui8VolumeKind = m_ui8Kind;
    m_pSphere->m_ui16VolumeMask = m_ui16Mask;
    m_pSphere->m_ui32Runtime = a_ui32Attack;
}

void CKBlastSphere::Grow(const CKVector3& a_vCentre, f32 a_fMaxRadius, f32 a_fShare)
{
    if (!m_pSphere)
        return;
    m_fRadius = std::min(m_fRadius + (a_fMaxRadius - m_fRadius) * a_fShare, a_fMaxRadius);
    m_pSphere->m_fRadius = std::max(m_fRadius, k_fLeastRadius);
    m_pSphere->SetPosition(a_vCentre);
}

void CKBlastSphere::StopStriking()
{
    if (m_pSphere)
        m_pSphere->m_ui8VolumeFlags &= u8(~CKBoundingVolumeBase::k_Target);
}

void CKBlastSphere::Release()
{
    if (m_pSphere)
    {
        if (m_pSphere->m_pParent)
            m_pSphere->m_pParent->RemoveChild(*m_pSphere);
        Pages().m_pSrvCollision->ReleaseProjectileSphere(m_pSphere);
    }
    *this = {};
}
