#include "hero/CKHkHeroBase.h"

void CKHkHeroBase::RunMovementLayer() {}
void CKHkHeroBase::MoveFree(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::IsForcedSlideDue()
{
    return false;
}
void CKHkHeroBase::MoveForcedSlide(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::IsDashRunning()
{
    return false;
}
void CKHkHeroBase::MoveDash(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::IsEdgeStopDue()
{
    return false;
}
void CKHkHeroBase::MoveEdgeStop(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::IsSlideDue()
{
    return false;
}
void CKHkHeroBase::MoveSlopeSlide(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::IsLaunched()
{
    return false;
}
void CKHkHeroBase::MoveLaunch(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::IsOwnerTrajectoryActive()
{
    return false;
}
void CKHkHeroBase::MoveOwnerTrajectory(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::IsInDeepWater()
{
    return false;
}
void CKHkHeroBase::MoveSwim(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::CanHang()
{
    return false;
}
void CKHkHeroBase::MoveHang(CKStatePhase a_ePhase) {}
