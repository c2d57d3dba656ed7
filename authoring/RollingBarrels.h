#pragma once

// Barrels that roll down a slope.

#include "authoring/stage/Stage.h"

class CKHkRollingBarrel;
class CKRollingBarrelPool;

struct BarrelDraft
{
    Model m_Barrel = {}; // around the origin; it rolls about its x
    f32 m_fRadius = 0.45f;
    std::vector<CKSoundList*> m_apSounds = {}; // CKRollingBarrelPool::Sound: one for each barrel that there is
};
CKRollingBarrelPool& AddBarrels(Stage& a_rStage, const BarrelDraft& a_rDraft);

// They roll over these points, pushed all along, and are gone at the last one: once somebody starts them, at these
// seconds of each period.
CKHkRollingBarrel& AddBarrelTrack(CKLevelDraft& a_rLevel, CKRollingBarrelPool& a_rBarrels,
                                  std::span<const CKVector3> a_avTrack, std::vector<f32> a_afTimes, f32 a_fPeriod);
