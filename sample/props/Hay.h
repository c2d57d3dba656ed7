#pragma once

// Heaps of hay that lie on something. They can be blown away.

#include "authoring/stage/Stage.h"

class CKExplosionFxData;
class CKHkShowHay;

CKHkShowHay& AddHayHeap(Stage& a_rStage, const Place& a_rPlace, CKExplosionFxData* a_pBlowFx);
constexpr f32 k_fHayHeapRadius = 1.15f;
