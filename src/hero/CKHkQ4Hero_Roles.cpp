#include "hero/CKHkQ4Hero.h"

void CKHkQ4Hero::SuspendAndHide(bool a_bSuspended) {}
bool CKHkQ4Hero::CanAttachTo(const CKBaseObject& a_rOwner, u8 a_ui8Mode) const
{
    return false;
}
void CKHkQ4Hero::TakeAttachRequest() {}
void CKHkQ4Hero::OnAttached() {}
void CKHkQ4Hero::OnDetached() {}
void CKHkQ4Hero::OnControlRoleChanged() {}
bool CKHkQ4Hero::CanBecomeControlledImpl() const
{
    return false;
}
bool CKHkQ4Hero::IsSpecialPressed() const
{
    return false;
}
bool CKHkQ4Hero::IsInLastJump() const
{
    return false;
}
void CKHkQ4Hero::CheckDeadlyGround() {}
