#include "hero/CKHkHeroBase.h"

void CKHkHeroBase::ContactStep() {}
void CKHkHeroBase::UpdateGroundHazards() {}
void CKHkHeroBase::HurtByGround(u8 a_ui8Damage, u8 a_ui8Count) {}
bool CKHkHeroBase::ReturnToTakeOff()
{
    return false;
}
void CKHkHeroBase::SwitchAwayAfterHurt() {}
void CKHkHeroBase::ApplyKnockBack(const CKHeroMotion& a_rImpulse, const CKVector3& a_vOrigin, u8 a_ui8Facing,
                                  bool a_bRecordTakeOff)
{
}
void CKHkHeroBase::TakeHit(CKBaseObject* a_pAttacker, const CKVector3& a_vPoint, const CKBoundingVolumeBase* a_pVolume,
                           bool a_bLethal)
{
}
void CKHkHeroBase::UpdateBodyVolume() {}
void CKHkHeroBase::MoveCollisionVolumesBy(const CKVector3& a_vOffset) {}
void CKHkHeroBase::AttachVolumeToAnchor(CKBoundingVolumeBase& a_rVolume, i8 a_i8Anchor, f32 a_fRadius) {}
void CKHkHeroBase::SetTargetVolumeEnabled(CKBoundingVolumeBase* a_pVolume, bool a_bOn) {}
