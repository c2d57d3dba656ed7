#pragma once

// Heaps of hay that lie on something. Blows scatter them, and a whirlwind carries them off at once.

#include "authoring/stage/Stage.h"

class CKExplosionFxData;
class CKHkCrumblyZone;
class CKSoundList;

// The effect is seen when it goes.
CKHkCrumblyZone& AddHayHeap(Stage& a_rStage, const Place& a_rPlace, CKExplosionFxData* a_pBurstFx,
                            CKSoundList* a_pSounds);
constexpr f32 k_fHayHeapRadius = 1.3f;
