#include "camera/CKCameraTrackBase.h"

#include "camera/CKSrvCamera.h"
#include "core/CKBodyIo.h"

void CKCameraTrackBase::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui32Flags, m_fBlendTime, m_Lens.m_fFieldOfView, m_Lens.m_fFarPlane, m_Lens.m_Fog);
}

CKCameraPose CKCameraTrackBase::MakePose(const CKVector3& a_vEye, const CKVector3& a_vTargetPoint) const
{
    CKCameraPose pose;
    pose.m_vEye = a_vEye;
    pose.m_vTargetPoint = pose.m_vSubject = pose.m_vSecond = a_vTargetPoint;
    pose.m_Lens = m_Lens;
    return pose;
}

CKCameraPose CKCameraTrackBase::MakeWatchingPose(const CKVector3& a_vEye, const CKVector3& a_vSubject) const
{
    CKCameraPose pose = MakePose(a_vEye, a_vSubject);
    pose.m_bWatching = pose.m_bKeepsSubject = true;
    return pose;
}

CKVector3 CKCameraTrackBase::GetSubject(const CKSrvCamera& a_rService)
{
    return a_rService.GetTargetPosition() + k_vWorldUp * k_fLookHeight;
}
