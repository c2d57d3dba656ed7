#include "hero/CKHkHeroBase.h"

void CKHkHeroBase::RunActionLayer() {}
void CKHkHeroBase::ActionIdle(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::CanComboAttack()
{
    return false;
}
void CKHkHeroBase::ActionComboAttack(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::CanDiveAttack()
{
    return false;
}
void CKHkHeroBase::ActionDiveAttack(CKStatePhase a_ePhase) {}
bool CKHkHeroBase::IsKnockedBack()
{
    return false;
}
void CKHkHeroBase::ActionKnockedBack(CKStatePhase a_ePhase) {}
