#include "hero/CKGrpHeroBase.h"

void CKGrpHeroBase::SwitchControl(u8 a_ui8From, u8 a_ui8To, const CKHeroSwitch& a_rSwitch) {}
bool CKGrpHeroBase::CanSelectHero(u32 a_ui32Slot) const
{
    return false;
}
bool CKGrpHeroBase::CanSwitchToHero(u32 a_ui32Slot) const
{
    return false;
}
u8 CKGrpHeroBase::FindNextHero(u8 a_ui8Start) const
{
    return 0;
}
u8 CKGrpHeroBase::FindNextSwitchableHero() const
{
    return 0;
}
void CKGrpHeroBase::UpdateSwitching() {}
void CKGrpHeroBase::UpdateAutoFocus() {}
bool CKGrpHeroBase::IsAnyHeroOnNoSwitchGround() const
{
    return false;
}
