#include "hero/CKHkQ4Hero.h"

CKHkQ4Enemy* CKHkQ4Hero::FindEnemy(const TargetSearch& a_rSearch) const
{
    return nullptr;
}
CKBaseObject* CKHkQ4Hero::FindTarget(f32 a_fRadius, u16 a_ui16Angle) const
{
    return nullptr;
}
CKBaseObject* CKHkQ4Hero::FindThrowAimTarget() const
{
    return nullptr;
}
CKHkQ4Enemy* CKHkQ4Hero::FindPartnerThrownEnemy() const
{
    return nullptr;
}
void CKHkQ4Hero::TakeHoldOfTarget() {}
void CKHkQ4Hero::DetachHeldNode() {}
void CKHkQ4Hero::ReleaseHeldTarget() {}
void CKHkQ4Hero::ReleaseActionTarget(CKBaseObject* a_pTarget) {}
void CKHkQ4Hero::SetCarrySpeedRows(bool a_bCarries) {}
void CKHkQ4Hero::FaceTarget(const CKHeroMotion* a_pMotion, const CKBaseObject* a_pTarget) {}
void CKHkQ4Hero::UpdateSweep() {}
bool CKHkQ4Hero::IsFightMoveLearned(FightMove a_eMove) const
{
    return false;
}
bool CKHkQ4Hero::CanStartTwister(bool a_bWhileTwisting) const
{
    return false;
}
void CKHkQ4Hero::LatchFightInputs() {}
void CKHkQ4Hero::DescribeAttack(CKHitRecord& a_rRecord, HeroAttack a_eAttack) {}
void CKHkQ4Hero::ConfigureVolumes() {}
void CKHkQ4Hero::UpdateAttackVolumes() {}
void CKHkQ4Hero::SetAttackVolume(bool a_bOn, i8 a_i8Anchor, f32 a_fRadius) {}
bool CKHkQ4Hero::CanBeHitBy(const CKBoundingVolumeBase& a_rVolume)
{
    return false;
}
bool CKHkQ4Hero::KeepKnockedBack() const
{
    return false;
}
