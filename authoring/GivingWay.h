#pragma once

// Things that give way, one call for each: walls that break, floors that fall, ledges that don't hold. And moss, which
// gives back.

#include "authoring/stage/Stage.h"

class CKHkCrumblyZone;
class CKHkLedge;
class CKHkMoss;
class CKSoundList;

struct CrumblingDraft
{
    Model m_Whole;         // its solids are in the way, or carry
    Model m_Crumbled = {}; // likewise; none: nothing is left
    u16 m_ui16Blows = 3;   // of Joss, Orla, or a bomb, until it crumbles. 0: they only shake it
    Tint m_Dust = {0.9f, 0.85f, 0.75f};
    CKSoundList* m_pSounds = nullptr; // CKHkCrumblyZone::SoundIndex
};
// The place is dropped onto nothing: it is where it is put.
CKHkCrumblyZone& AddCrumblingZone(Stage& a_rStage, const Place& a_rPlace, const CrumblingDraft& a_rDraft);
// A floor that trembles under the first step, falls a moment later, and is there again after a while.
void LetFall(SampleLevel& a_rLevel, CKHkCrumblyZone& a_rFloor, f32 a_fHolds = 0.8f, f32 a_fAway = 5.0f);

// The model's first solid is what one hangs from; its surface says so (k_MarkedLedge).
CKHkLedge& AddFallingLedge(Stage& a_rStage, const Place& a_rPlace, const Model& a_rModel, CKSoundList* a_pSounds);

CKHkMoss& AddMoss(Stage& a_rStage, const Place& a_rPlace, const Model& a_rModel, CKSoundList* a_pSounds);
