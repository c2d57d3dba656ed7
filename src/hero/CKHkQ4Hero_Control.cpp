#include "hero/CKHkQ4Hero.h"

bool CKHkQ4Hero::ShouldFight()
{
    return false;
}
void CKHkQ4Hero::ControlFight(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::ChooseFightSpot(const CKVector3& a_vOrigin, const CKVector3& a_vDirection, bool a_bShallow,
                                 bool a_bOffset, CKVector3& a_rvSpot) const
{
    return false;
}
