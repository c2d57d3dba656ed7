#pragma once

// What explosions are put together from, large ones and the small ones of a fight.
//
//     BlastMaker blow(rLevel, variant, 8);
//     blow.AddCloud(pDust, MakeBurst(12, 2.0f, 0.2f, 0.6f, 0.5f));
//     blow.Add(CKExplosionEmitter::Kind::Sparks, pSparks);

#include "authoring/World.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKShockWaveFx.h"
#include "fx/effects/CKSparkFx.h"

class CKVibrationData;

// Variants share their players, so each kind of blast has its own.
enum class BlastVariant : u8
{
    Explosion,
    Blow,
    Hurt,
    Glance,
    Slam,
    Crash,
    Staves,
    Confetti,
};
enum class SparkVariant : u8
{
    Jet,
    Blast,
    Blow,
};

class BlastMaker
{
public:
    BlastMaker(SampleLevel& a_rLevel, BlastVariant a_eVariant, u32 a_ui32Players);

    void AddCloud(CKSrvFxParticlesAccessor* a_pSource, const CKParticleSettings& a_rBurst);
    void Add(CKExplosionEmitter::Kind a_eKind, CKFxDataBase* a_pData);
    void Shake(f32 a_fSeconds, f32 a_fStrength); // the view

    CKExplosionFxData& m_rData;

private:
    SampleLevel& m_rLevel;
    std::vector<CKExplosionNodeFx*> m_apPlayers;
};

// Particles that blasts throw up; many kinds of blast can share them.
struct Cloud
{
    gfx::Ref<gfx::Texture> m_pTexture = {};
    CDrawMode m_eDrawMode = CDrawMode::Blended;
    f32 m_fLife = 1.0f;
    f32 m_fLifeVariation = 0.0f;
    CKColourF m_StartColour;
    CKColourF m_EndColour;
    u32 m_ui32Particles = 60;
};
CKSrvFxParticlesAccessor* AddCloudSource(SampleLevel& a_rLevel, const Cloud& a_rCloud);

// Up and to all sides.
CKParticleSettings MakeBurst(i32 a_i32Count, f32 a_fSpeed, f32 a_fStartSize, f32 a_fEndSize, f32 a_fRise);
CKSparkFxData* AddSparks(SampleLevel& a_rLevel, SparkVariant a_eVariant, u32 a_ui32Players, u32 a_ui32Sparks);
CKShockWaveFxData* AddRing(SampleLevel& a_rLevel, f32 a_fRadius); // over the ground
// A dish without a bottom, 1 m wide to either side: it glows at its rim, and thins out.
gfx::Ref<gfx::Mesh> MakeRing();
CKVibrationData* AddRumble(SampleLevel& a_rLevel, f32 a_fSeconds, u8 a_ui8Strong, u8 a_ui8Weak); // in all pads
