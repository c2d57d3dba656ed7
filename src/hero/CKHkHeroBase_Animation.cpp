#include "hero/CKHkHeroBase.h"

void CKHkHeroBase::RunAnimationLayer() {}
void CKHkHeroBase::AnimateStanding(CKStatePhase a_ePhase) {}
void CKHkHeroBase::PlayClip(i32 a_i32Clip, f32 a_fStartTime, f32 a_fBlendTime) {}
void CKHkHeroBase::AdvanceClip(f32 a_fStep) {}
void CKHkHeroBase::HoldClipEnd() {}
f32 CKHkHeroBase::ClipStartInPhase(i32 a_i32Clip) const
{
    return 0.0f;
}
f32 CKHkHeroBase::LocomotionStep(u32 a_ui32SpeedRow, HeroSlope a_eSlope) const
{
    return 0.0f;
}
void CKHkHeroBase::PlayOnChannel(u32 a_ui32Channel, i32 a_i32Clip, f32 a_fStartTime, f32 a_fBlendTime) {}
void CKHkHeroBase::StopOtherChannels() {}
