#include "hero/CKHkQ4Hero.h"

void CKHkQ4Hero::PostAnimationLayer() {}
void CKHkQ4Hero::PlayHeldEnemyClip(i32 a_i32Clip, f32 a_fStartTime, f32 a_fBlendTime) {}
void CKHkQ4Hero::AdvanceHeldEnemyClip(f32 a_fStep) {}
