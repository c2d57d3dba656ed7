#include "hero/CKHkHeroBase.h"

void CKHkHeroBase::RunControlLayer() {}
void CKHkHeroBase::ControlNone(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::IsPlayerDriven()
{
    return false;
}
void CKHkHeroBase::ControlPlayer(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::ShouldRejoin()
{
    return false;
}
void CKHkHeroBase::ControlRejoin(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::IsFollower()
{
    return false;
}
void CKHkHeroBase::ControlFollow(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::HasPendingOrder()
{
    return false;
}
void CKHkHeroBase::ControlOrder(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::IsHolding()
{
    return false;
}
void CKHkHeroBase::ControlHold(CKStatePhase a_ePhase) {}
