#include "hero/CKHkHeroBase.h"

void CKHkHeroBase::PostUpdate() {}
void CKHkHeroBase::UpdateFootEffects() {}
void CKHkHeroBase::UpdateMovementSounds() {}
void CKHkHeroBase::UpdateShadowAndWater() {}
void CKHkHeroBase::UpdateGrip() {}
void CKHkHeroBase::SetShadowRegistered(bool a_bOn) {}
void CKHkHeroBase::UpdateShadowRecord() {}
void CKHkHeroBase::ReleaseHeldEffects() {}
void CKHkHeroBase::PlaySound(u32 a_ui32Index, f32 a_fVolume, bool a_bVaried) {}
