#include "camera/CKCameraPath.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CKSplineBase.h"

#include <algorithm>

static const CKClassDescriptor<CKCameraPath> s_Descriptor;

void CKCameraPath::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pCurve, m_fSpeed, m_pTargetCurve);
}

void CKCameraPath::Advance(CKSrvCamera&, const CKTimer& a_rTimer)
{
    if (m_pCurve && m_pCurve->GetLength() > 0.0f && m_fSpeed > 0.0f)
        m_fProgress = std::min(1.0f, m_fProgress + m_fSpeed * a_rTimer.FrameTime() / m_pCurve->GetLength());
    else
        m_fProgress = 1.0f; // or a cinematic would wait for ever
}

CKCameraPose CKCameraPath::GetPose(const CKSrvCamera& a_rService) const
{
    const auto getPoint = [this](const CKSplineBase& a_rCurve)
    { return a_rCurve.GetPointAt(a_rCurve.GetLength() * m_fProgress); };
    const CKVector3 vEye = m_pCurve ? getPoint(*m_pCurve) : CKVector3();
    return m_pTargetCurve ? MakePose(vEye, getPoint(*m_pTargetCurve)) : MakeWatchingPose(vEye, GetSubject(a_rService));
}
