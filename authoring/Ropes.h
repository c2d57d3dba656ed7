#pragma once

// A bar on a rope, for heroes to pull down.

#include "authoring/stage/Stage.h"

class CAnimationDictionary;
class CKHkBar;
class CKSoundList;

struct RopeDraft
{
    Model m_Rope;                                     // a metre of it, along y
    Model m_Bar;                                      // lies along x
    std::vector<CAnimationDictionary*> m_apHeroClips; // by slot; CKHkBar::HeroClip
    CKSoundList* m_pSounds = nullptr;                 // CKHkBar::Sound
};

// Over the place, as high as a jump. Who hangs there looks along its z, or back.
CKHkBar& AddRope(Stage& a_rStage, const Place& a_rFloor, const RopeDraft& a_rDraft);
constexpr f32 k_fRopeAnchor = 4.0f; // above the floor
