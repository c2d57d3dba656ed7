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
        a_rIo.Fields(m_pCurve, m_fSpeed);
}

void CKHkShowCurveRider::Update(const CKTimer& a_rTimer)
{
    MoveTo(m_fDistance + m_fSpeed * a_rTimer.FrameTime());
}

void CKHkShowCurveRider::MoveTo(f32 a_fDistance)
{
    if (!m_pNode || !m_pCurve || !(m_pCurve->GetLength() > 0.0f))
        return;
    m_fDistance = std::fmod(a_fDistance, m_pCurve->GetLength());
    CKVector3 vTangent;
    m_pNode->SetPosition(m_pCurve->GetPointAt(m_fDistance, &vTangent));
    m_pNode->AlignAtAxisWithRight(vTangent, k_vWorldUp);
}
