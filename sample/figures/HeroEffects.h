#pragma once

// What is seen of heroes: ribbons behind their blows, blasts where they land, glowing hands, and splashes.

#include "fx/effects/CKExplosionFx.h"
#include "render/CDrawMode.h"

#include <span>

class CKGrpQ4Hero;
class CKHkQ4Hero;
class CKInputIconFxData;
class CKSoundList;
class CKSrvFxParticlesAccessor;
class CKTargetCursorFxData;
class CKWaterSplashFxData;
class CKWaterWaveFxData;
class CNode;
class CParticlesNodeFx;
class SampleLevel;
class Sounds;

// Once for each level.
class HeroEffects
{
public:
    HeroEffects(SampleLevel& a_rLevel, Sounds& a_rSounds);

    void GiveTo(CKGrpQ4Hero& a_rGroup);
    void GiveTo(CKHkQ4Hero& a_rHero); // who has his anchors

private:
    // Born where he is, again and again or all at once.
    struct Glow
    {
        CKVector3 m_vColour;
        f32 m_fSize = 0.1f;
        f32 m_fSpeed = 0.5f;
        f32 m_fLife = 0.4f;
        u8 m_ui8Count = 2;
    };
    CParticlesNodeFx* AddGlow(const Glow& a_rGlow);
    CKExplosionFxData* AddSlam(f32 a_fRadius);
    CKExplosionFxData* AddHurt();
    CKExplosionFxData* AddGlance();
    CNode* AddMarker();
    void AddTrails(CKHkQ4Hero& a_rHero);

    SampleLevel& m_rLevel;
    CKSoundList* const m_pBang;
    CKSrvFxParticlesAccessor* const m_pDust;
    CKSrvFxParticlesAccessor* const m_pClods;
    CKSrvFxParticlesAccessor* const m_pFlash;
    CParticlesNodeFx* const m_pSparkle;
    CParticlesNodeFx* const m_pPuff;
    std::array<CKExplosionFxData*, 6> m_apSlams;
    CKExplosionFxData* const m_pHurt;
    CKExplosionFxData* const m_pGlance;
    CKTargetCursorFxData* const m_pCursor;
    CKInputIconFxData* const m_pThrowIcon;
    CKWaterSplashFxData* const m_pSplash;
    CKWaterWaveFxData* const m_pWake;
};

// A blow that lands: a flash, and what it knocks off, in this colour. All of it in one frame, in the striker's pad too.
CKExplosionFxData* AddBlow(SampleLevel& a_rLevel, Sounds& a_rSounds, CKColour a_Chips);
// A plate goes down.
CKExplosionFxData* AddPress(SampleLevel& a_rLevel, Sounds& a_rSounds);
// A ripe puffball bursts.
CKExplosionFxData* AddSporeBurst(SampleLevel& a_rLevel, Sounds& a_rSounds);
// Somebody made of straw falls apart.
CKExplosionFxData* AddStrawBurst(SampleLevel& a_rLevel, Sounds& a_rSounds);
// Paper in all these colours flies up, and the sound is heard.
CKExplosionFxData* AddConfetti(SampleLevel& a_rLevel, std::span<const CKColour> a_aColours, CKSoundList* a_pSound);
