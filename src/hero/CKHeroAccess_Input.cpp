#include "hero/CKHeroAccess.h"

CKVector3 CKHeroAccess::GetInputDirection() const
{
    return {};
}
i16 CKHeroAccess::GetInputStickX() const
{
    return 0;
}
i16 CKHeroAccess::GetInputStickY() const
{
    return 0;
}
u8 CKHeroAccess::GetInputStickAmount() const
{
    return 0;
}
u8 CKHeroAccess::GetInputSpeedLevel() const
{
    return 0;
}
bool CKHeroAccess::IsUpPressed() const
{
    return false;
}
bool CKHeroAccess::IsJumpPressed() const
{
    return false;
}
bool CKHeroAccess::IsHitPressed() const
{
    return false;
}
f32 CKHeroAccess::GetHitHeldTime() const
{
    return 0.0f;
}
void CKHeroAccess::ConsumeHit() {}
void CKHeroAccess::SetHitBlocked(bool a_bBlocked) {}
