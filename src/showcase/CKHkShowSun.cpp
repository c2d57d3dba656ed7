#include "showcase/CKHkShowSun.h"

#include "core/CKClass.h"
#include "render/CLensFlareFx.h"
#include "render/CSGMovable.h"
#include "render/CViewManager.h"
#include "world/CKSrvCollision.h"

static const CKClassDescriptor<CKHkShowSun> s_Descriptor;

void CKHkShowSun::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_vToSun, m_pLensFlare, m_pFlare);
}

void CKHkShowSun::OnDeath()
{
    if (m_pLensFlare)
        m_pLensFlare->SetVisible(false);
}

void CKHkShowSun::Update(const CKTimer&)
{
    constexpr f32 k_fShareOfSight = 0.9f; // nothing flares beyond the far plane
    if (!m_pLensFlare || !m_pFlare)
        return;
    const CViewManager& rView = *Pages().m_pViewManager;
    const CKVector3& vEye = rView.m_pCameraNode->GetWorldPosition();
    const CKVector3 vRay = m_vToSun * (rView.m_fFarClip * k_fShareOfSight);
    m_pFlare->m_vPosition = vEye + vRay;
    m_pLensFlare->m_pData = m_pFlare;
    CKRayHit hit;
    m_pLensFlare->SetVisible(!Pages().m_pSrvCollision->RayCast(vEye, vRay, hit));
}
