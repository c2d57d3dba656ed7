#include "hero/CKHkHeroBase.h"

CKLocomotionRequest CKHkHeroBase::BuildLocomotionRequest() const
{
    return {};
}
void CKHkHeroBase::IntegrateLocomotion(const CKLocomotionRequest& a_rRequest, CKVector3& a_rvDisplacement) {}
CKVector3 CKHkHeroBase::ProjectOnPlane(const CKVector3& a_vDirection, const CKVector3& a_vNormal, f32 a_fLength)
{
    return {};
}
u8 CKHkHeroBase::SpeedLevelFor(f32 a_fSpeed) const
{
    return 0;
}
void CKHkHeroBase::BlockSpeedRowsExcept(u32 a_ui32RowA, u32 a_ui32RowB) {}
void CKHkHeroBase::UnblockSpeedRows() {}
void CKHkHeroBase::UpdateSpeedColumn() {}
void CKHkHeroBase::SetSlopeTilt(bool a_bOn) {}
u8 CKHkHeroBase::NextJumpRow(u8 a_ui8Row) const
{
    return 0;
}
void CKHkHeroBase::StartJump(bool a_bForced) {}
void CKHkHeroBase::Land() {}
void CKHkHeroBase::SetAirborne(bool a_bInAir) {}
void CKHkHeroBase::SetLanded(bool a_bLanded) {}
void CKHkHeroBase::SetJumpImpulse(bool a_bOn) {}
void CKHkHeroBase::TellCameraAirborne(bool a_bInAir) {}
