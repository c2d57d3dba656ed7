#include "hero/CKHeroAccess.h"

bool CKHeroAccess::AttachToOwner(CKBaseObject& a_rOwner, u8 a_ui8Mode)
{
    return false;
}
void CKHeroAccess::DetachFromOwner() {}
CKBaseObject* CKHeroAccess::GetOwner() const
{
    return nullptr;
}
void CKHeroAccess::SetMovementOwnerDriven(bool a_bOn) {}
bool CKHeroAccess::IsMovementOwnerDriven() const
{
    return false;
}
void CKHeroAccess::SetPlacementOwnerDriven(bool a_bOn, const CKVector3* a_pPosition, const CKVector3* a_pDirection) {}
void CKHeroAccess::SetAnimationOwnerDriven(bool a_bOn) {}
bool CKHeroAccess::IsAnimationOwnerDriven() const
{
    return false;
}
void CKHeroAccess::SetOwnerActionsAllowed(bool a_bAllowed) {}
void CKHeroAccess::SetTurningLocked(bool a_bLocked) {}
bool CKHeroAccess::IsTurningLocked() const
{
    return false;
}
void CKHeroAccess::SetJumpsLocked(bool a_bLocked) {}
bool CKHeroAccess::AreJumpsLocked() const
{
    return false;
}
void CKHeroAccess::SetContactStepDisabled(bool a_bDisabled) {}
void CKHeroAccess::SetStandsFirm(bool a_bFirm) {}
void CKHeroAccess::SetWallsIgnored(bool a_bIgnored) {}
void CKHeroAccess::SetCollisionVolumesRemoved(bool a_bRemoved) {}
void CKHeroAccess::SetSparedByKillingGround(bool a_bSpared) {}
void CKHeroAccess::SetSparedBySwallowingGround(bool a_bSpared) {}
void CKHeroAccess::SetShadowHidden(bool a_bHidden) {}
void CKHeroAccess::SetInAirOwnerDriven(bool a_bInAir) {}
void CKHeroAccess::StartOwnerPathMove(const CKVector3& a_vPoint, const CKVector3& a_vDirection, f32 a_fTimeLimit,
                                      bool a_bArriveFacing)
{
}
bool CKHeroAccess::UpdateOwnerPathMove(bool* a_pbStuck)
{
    return false;
}
void CKHeroAccess::StartOwnerDirectMove(const CKVector3& a_vPoint, const CKVector3& a_vDirection, f32 a_fTimeLimit,
                                        bool a_bArriveFacing)
{
}
bool CKHeroAccess::UpdateOwnerDirectMove()
{
    return false;
}
void CKHeroAccess::StartOwnerMoveToPoint(const CKVector3& a_vPoint, f32 a_fSpeed, bool a_bNoCollision) {}
bool CKHeroAccess::UpdateOwnerMoveToPoint()
{
    return false;
}
void CKHeroAccess::StartOwnerTrajectory(const CKHeroTrajectory& a_rTrajectory) {}
bool CKHeroAccess::IsOwnerTrajectoryRunning() const
{
    return false;
}
f32 CKHeroAccess::GetOwnerTrajectoryValue() const
{
    return 0.0f;
}
void CKHeroAccess::SetOwnerSpeed(f32 a_fSpeed) {}
void CKHeroAccess::SetWantedSpeed(f32 a_fSpeed) {}
void CKHeroAccess::SetWantedDirection(const CKVector3& a_vDirection) {}
void CKHeroAccess::OwnerJump() {}
void CKHeroAccess::CancelJump() {}
void CKHeroAccess::SetNoMoreJumps(bool a_bNone) {}
void CKHeroAccess::SetOwnerAnimationNow(const gfx::Clip* a_pClip, f32 a_fStartTime) {}
u32 CKHeroAccess::PlayOwnerAnimation(const gfx::Clip* a_pClip, u32 a_ui32Mode, f32 a_fFadeTime, f32 a_fStartTime)
{
    return 0;
}
void CKHeroAccess::SetOwnerBlendedAnimations(const gfx::Clip* a_pClipA, const gfx::Clip* a_pClipB, f32 a_fTimeA,
                                             f32 a_fTimeB, f32 a_fWeight)
{
}
void CKHeroAccess::SetOwnerAnimationTime(f32 a_fTime) {}
void CKHeroAccess::AdvanceOwnerAnimationTime(f32 a_fStep) {}
bool CKHeroAccess::IsAnimationEnding(f32 a_fWithin) const
{
    return false;
}
f32 CKHeroAccess::GetAnimationLocalTime() const
{
    return 0.0f;
}
f32 CKHeroAccess::GetAnimationDuration() const
{
    return 0.0f;
}
const gfx::Clip* CKHeroAccess::GetAnimation() const
{
    return nullptr;
}
const gfx::Clip* CKHeroAccess::GetEvaluatedAnimation() const
{
    return nullptr;
}
void CKHeroAccess::CutNextClip() {}
