#include "showcase/CShowSun.h"

#include "core/CKClass.h"
#include "render/CLensFlareFx.h"
#include "render/CSGMovable.h"
#include "render/CViewManager.h"
#include "world/CKSrvCollision.h"

static const CKClassDescriptor<CShowSun> s_Descriptor;

void CShowSun::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pEffect, m_pFlare, m_vToSun);
}

void CShowSun::QueueForRender(const CRenderView&, f32)
{
    constexpr f32 k_fShareOfSight = 0.9f;
    if (!m_pEffect || !m_pEffect->IsVisible() || m_pEffect->m_pData != m_pFlare || !m_pFlare)
        return;
    const CViewManager& rView = *Pages().m_pViewManager;
    const CKVector3 vEye = rView.m_pCameraNode->GetWorldPosition();
    const f32 distance = k_fShareOfSight * rView.m_fFarClip;
    CKRayHit hit;
    const bool bHidden = Pages().m_pSrvCollision->RayCast(vEye, m_vToSun * distance, hit);
    const CKVector3 vBehind = -rView.m_pCameraNode->GetWorldMatrix().at;
    m_pFlare->m_vPosition = vEye + (bHidden ? vBehind : m_vToSun) * distance;
}
