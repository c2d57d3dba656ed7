#include "showcase/CKHkShowCurveRider.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CKSplineBase.h"
#include "render/CNode.h"

static const CKClassDescriptor<CKHkShowCurveRider> s_Descriptor;

void CKHkShowCurveRider::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pCurve, m_fSpeed, m_bShuttles, m_fHalt);
}

void CKHkShowCurveRider::Update(const CKTimer& a_rTimer)
{
    MoveTo(m_fDistance + m_fSpeed * a_rTimer.FrameTime());
}

void CKHkShowCurveRider::MoveTo(f32 a_fDistance)
{
    if (!m_pNode || !m_pCurve || !(m_pCurve->GetLength() > 0.0f))
        return;
    const f32 length = m_pCurve->GetLength();
    if (m_bShuttles)
    {
        const f32 leg = length + m_fHalt * m_fSpeed;
        m_fDistance = std::fmod(a_fDistance, 2.0f * leg);
        const bool bBack = m_fDistance >= leg;
        const f32 gone = std::min((m_fDistance - (bBack ? leg : 0.0f)) / length, 1.0f);
        const f32 share = 0.5f - 0.5f * std::cos(k_fPi * gone);
        return m_pNode->SetPosition(m_pCurve->GetPointAt(length * (bBack ? 1.0f - share : share)));
    }
    m_fDistance = std::fmod(a_fDistance, length);
    CKVector3 vTangent;
    m_pNode->SetPosition(m_pCurve->GetPointAt(m_fDistance, &vTangent));
    m_pNode->AlignAtAxisWithRight(vTangent, k_vWorldUp);
}
