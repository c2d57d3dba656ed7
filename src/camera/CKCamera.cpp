#include "camera/CKCamera.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"

#include <algorithm>

static const CKClassDescriptor<CKCamera> s_Descriptor;

void CKCamera::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_v3Eye, m_v3TargetPoint, m_fRoll);
}

void CKCamera::Enter(CKSrvCamera& a_rService, const CKCameraTrackBase*)
{
    m_Eye.Follow(m_v3Eye, false, 0.0f);
    m_Target.Follow(GetWantedTarget(a_rService), false, 0.0f);
}

void CKCamera::Advance(CKSrvCamera& a_rService, const CKTimer& a_rTimer)
{
    const f32 seconds = a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime];
    m_Eye.Follow(m_v3Eye, m_ui32Flags & k_SmoothEye, seconds);
    m_Target.Follow(GetWantedTarget(a_rService), m_ui32Flags & k_SmoothTarget, seconds);
}

CKCameraPose CKCamera::GetPose(const CKSrvCamera& a_rService) const
{
    CKCameraPose pose = m_ui32Flags & k_WatchesTarget ? MakeWatchingPose(m_Eye.m_vShown, m_Target.m_vGoal)
                                                      : MakePose(m_Eye.m_vShown, m_Target.m_vGoal);
    pose.m_vTargetPoint = m_Target.m_vShown;
    if (m_ui32Flags & k_KeepsTarget)
    {
        pose.m_vSubject = GetSubject(a_rService);
        pose.m_bKeepsSubject = true;
    }
    pose.m_fRoll = std::clamp(m_fRoll, -k_fMostRoll, k_fMostRoll);
    return pose;
}

bool CKCamera::CanShow(const CKVector3& a_vTarget) const
{
    return !IsWithinDistance(m_v3Eye, a_vTarget, k_fLeastDistance);
}

CKVector3 CKCamera::GetWantedTarget(const CKSrvCamera& a_rService) const
{
    return m_ui32Flags & k_WatchesTarget ? GetSubject(a_rService) : m_v3TargetPoint;
}

// The goal counts as having moved evenly during the frame, so that the lag is the same at every frame rate.
void CKCamera::Follower::Follow(const CKVector3& a_vGoal, bool a_bSmooth, f32 a_fSeconds)
{
    constexpr f32 k_fRate = 5.0f;
    if (!a_bSmooth)
        m_vShown = a_vGoal;
    else if (a_fSeconds > 0.0f)
    {
        const f32 closed = GetClosedShare(k_fRate, a_fSeconds);
        const CKVector3 vOldLag = (m_vGoal - m_vShown) * (1.0f - closed);
        const CKVector3 vNewLag = (a_vGoal - m_vGoal) * (closed / (k_fRate * a_fSeconds));
        m_vShown = a_vGoal - vOldLag - vNewLag;
    }
    m_vGoal = a_vGoal;
}
