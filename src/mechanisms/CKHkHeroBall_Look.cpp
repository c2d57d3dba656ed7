#include "mechanisms/CKHkHeroBall.h"

#include "core/CKYellowPages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/shadow/CKSrvShadow.h"
#include "platform/gfx/Emitter.h"
#include "render/CNode.h"

#include <algorithm>

void CKHkHeroBall::PlaceNode()
{
    constexpr f32 k_fSlowest = 0.06f;
    CKMatrix place = m_pNode->m_Frame.m_Modelling;
    OrthonormalizeMatrix(place);
    if (Is(k_Bursting))
    {
        MakeFrameFromAt(place, -m_v3Direction, place.up);
        const f32 width = (m_fTimer / m_fBurstTime + 0.0001f) * m_fEndRadius;
        ScaleMatrixAxesXYZ(place, width, width, m_fEndRadius);
    }
    else
        ScaleMatrixAxes(place, m_fRadius);
    place.position = m_v3Position;
    m_pNode->SetModellingMatrix(place);

    if (m_pShellFx)
    {
        const f32 size = 2.0f * m_fShellSizeFactor * m_fRadius;
        m_pShellFx->SetParticleSize({size, size});
        if (gfx::Emitter* pEmitter = m_pShellFx->GetEmitter())
            pEmitter->m_fEmissionGap = 1.0f / std::max(m_fSpeed, k_fSlowest);
    }
    if (m_pTrailFx && m_pTrailFx->IsRecording(0))
        PlaceTrail();
}

// On the ground it turns by the way that it has come.
void CKHkHeroBall::Roll(const CKVector3& a_vWay, f32 a_fSeconds)
{
    if (a_fSeconds <= 0.0f)
        return;
    if (Is(k_Bursting))
        return m_pNode->RotateInPlace(m_pNode->GetWorldMatrix().at, 360.0f * a_fSeconds);
    if (Is(k_OnGround))
    {
        m_v3SpinAxis = CrossVector3(a_vWay, k_vWorldUp);
        m_fSpinRate = -NormalizeVector3(m_v3SpinAxis) / (m_fRadius * a_fSeconds);
    }
    else
        m_fSpinRate *= std::exp(-m_fAirDrag * a_fSeconds);
    if (m_fSpinRate != 0.0f && m_v3SpinAxis != CKVector3())
        m_pNode->RotateInPlace(m_v3SpinAxis, m_fSpinRate * a_fSeconds * k_fRadiansToDegrees);
}

void CKHkHeroBall::SetTrail(bool a_bOn)
{
    if (!m_pTrailFx || (!a_bOn && !m_pTrailFx->IsRecording(0)))
        return;
    m_pTrailFx->SetRecording(0, false);
    if (!a_bOn)
        return;
    PlaceTrail();
    m_pTrailFx->SetRecording(0, true);
}

void CKHkHeroBall::PlaceTrail()
{
    constexpr f32 k_fSlow = 2.0f;
    if (m_fSpeed < k_fSlow && !Is(k_Kicked))
        return SetTrail(false);
    CKVector3 vAside = {-m_v3Direction.z, 0.0f, m_v3Direction.x};
    NormalizeVector3(vAside);
    vAside *= m_fRadius * m_fTrailWidth;
    m_pTrailFx->SetPoints(0, m_v3Position + vAside, m_v3Position - vAside);
}

void CKHkHeroBall::CastShadow(bool a_bOn, f32 a_fHeight)
{
    CKSrvShadow* pShadows = Pages().m_pSrvShadow;
    if (!m_pShadow || !pShadows)
        return;
    if (!a_bOn)
        return pShadows->RemoveCaster(m_ShadowRecord);
    m_ShadowRecord.m_vPoint = m_vGroundPoint;
    m_ShadowRecord.m_vNormal = m_vGroundNormal;
    m_ShadowRecord.m_fHeight = std::max(a_fHeight, 0.0f);
    const f32 size = std::lerp(m_fShadowNear, m_fShadowFar, std::clamp(a_fHeight / m_fRadius, 0.0f, 1.0f)) * m_fRadius;
    m_pShadow->m_fWidth = m_pShadow->m_fLength = size;
    pShadows->AddCaster(m_pShadow, m_pNode, m_ShadowRecord);
}
