#pragma once

// What flies in a level. It has only those kinds that somebody asks for.
//
//     LetThrow(rTuning, rShop.m_Shots.GetTurnips());

#include "authoring/Projectiles.h"
#include "sample/sound/Sounds.h"

class CParticlesNodeFx;

class Shots
{
public:
    Shots(SampleLevel& a_rLevel, Sounds& a_rSounds) : m_rLevel(a_rLevel), m_rSounds(a_rSounds) {}

    CKProjectileTypeBallisticPFX& GetTurnips(); // of the Chaff: they hurt heroes

private:
    CParticlesNodeFx* AddBurst(const CKVector3& a_vColour, f32 a_fSize, f32 a_fSpeed, u8 a_ui8Count);

    SampleLevel& m_rLevel;
    Sounds& m_rSounds;
    CKProjectileTypeBallisticPFX* m_pTurnips = nullptr;
};
