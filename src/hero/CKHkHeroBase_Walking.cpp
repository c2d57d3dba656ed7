#include "hero/CKHkHeroBase.h"

void CKHkHeroBase::FollowLeader() {}
void CKHkHeroBase::FollowTarget(const CKVector3& a_vTarget, const CKVector3& a_vFacing,
                                const CKVector3& a_vLeaderDirection, f32 a_fLeaderSpeed)
{
}
bool CKHkHeroBase::MoveToTarget(const CKVector3& a_vTarget, const CKVector3& a_vFacing, bool a_bNudge, bool a_bFinal)
{
    return false;
}
bool CKHkHeroBase::PathStep(const CKVector3& a_vDestination, CKVector3& a_rvWaypoint)
{
    return false;
}
bool CKHkHeroBase::SteerFollower(const CKVector3& a_vWaypoint, const CKVector3& a_vFacing, f32 a_fLeaderSpeed,
                                 bool a_bFinal)
{
    return false;
}
bool CKHkHeroBase::SteerToTarget(const CKVector3& a_vWaypoint, const CKVector3& a_vFacing, bool a_bFinal,
                                 bool a_bForced)
{
    return false;
}
bool CKHkHeroBase::SteerToPoint(const CKVector3& a_vPoint, f32 a_fSpeed)
{
    return false;
}
void CKHkHeroBase::PushAwayFromTarget() {}
void CKHkHeroBase::NudgeToPath(bool a_bForced) {}
bool CKHkHeroBase::RecoverLostFollower(bool a_bReleaseFromOwner, bool a_bKeepMovementRow)
{
    return false;
}
