#pragma once

// Lamps with a bench, where the game is saved.

#include "authoring/stage/Stage.h"
#include "platform/gfx/Clip.h"

class CAnimationDictionary;
class CKHkSavePoint;
class CKSoundList;

struct SavePointDraft
{
    std::vector<Model> m_aLamp = {};          // it stands on the ground; all but the first part are moved by clips
    std::vector<gfx::Clip> m_aLampClips = {}; // CKHkSavePoint::LampClip
    Model m_Glow = {};                        // what is seen while it is open
    // Two sit on its platform, on either side of the lamp, and look along the place's z. That is where they come from.
    CKVector2 m_vHalfSize = {1.3f, 0.8f};
    f32 m_fTop = 0.15f;
    std::vector<CAnimationDictionary*> m_apSitClips = {}; // by hero
    CKSoundList* m_pSounds = nullptr;                     // CKHkSavePoint::Sound
};
// It saves nothing before it has its m_pSpawnPoint, which lies off the platform.
CKHkSavePoint& AddSavePoint(Stage& a_rStage, const Place& a_rPlace, SavePointDraft a_Draft);

// Seats on the platform, and where one steps up to them. The lamp has its node already.
void AddSeats(CKLevelDraft& a_rLevel, CKHkSavePoint& a_rLamp, const CKVector2& a_vHalfSize, f32 a_fTop);
