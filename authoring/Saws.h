#pragma once

// A blade that crosses the way of heroes, to and fro:
//
//     CKHkPushKillObject& rSaw = AddSaw(rStage, place, {.m_Blade = MakeBlade()});
//     scripts.AddTrigger(rDomain).When(rLever.m_TakenEvents).Send(rSaw, k_MsgSwitchOff);

#include "authoring/stage/Stage.h"

class CKHkPushKillObject;
class CKParticlesEffectFxData;
class CKSoundList;
class CKSparkFxData;

struct SawDraft
{
    Model m_Blade; // round the origin, in its x and y; the same after a quarter turn
    f32 m_fRadius = 1.0f;
    f32 m_fWay = 2.4f;                  // along its x, with the place in the middle
    f32 m_fSeconds = 1.2f;              // for that
    f32 m_fRest = 0.4f;                 // at either end
    f32 m_fSinks = 1.5f;                // so deep it is drawn in when it is switched off
    CKSoundList* m_pSounds = nullptr;   // CKHkPushKillObject::Sound
    CKSparkFxData* m_pSparks = nullptr; // fly along the x of where they play
    CKParticlesEffectFxData* m_pDust = nullptr;
    CKParticlesEffectFxData* m_pShreds = nullptr; // of whoever it has struck
};
// The place is that of the blade's middle.
CKHkPushKillObject& AddSaw(Stage& a_rStage, const Place& a_rPlace, SawDraft a_Draft);
