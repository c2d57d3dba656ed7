#include "sample/props/BlastParts.h"

#include "authoring/Cameras.h"
#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "input/CKVibrationData.h"

static CKExplosionFxData& AddBlast(SampleLevel& a_rLevel, BlastVariant a_eVariant)
{
    auto& rBlast = *a_rLevel.New<CKExplosionFxData>();
    rBlast.m_ui8Variant = static_cast<u8>(a_eVariant);
    return rBlast;
}

BlastMaker::BlastMaker(SampleLevel& a_rLevel, BlastVariant a_eVariant, u32 a_ui32Players)
    : m_rData(AddBlast(a_rLevel, a_eVariant))
    , m_rLevel(a_rLevel)
    , m_apPlayers(AddFxPool<CKExplosionNodeFx>(a_rLevel, m_rData, a_ui32Players))
{
}

void BlastMaker::AddCloud(CKSrvFxParticlesAccessor* a_pSource, const CKParticleSettings& a_rBurst)
{
    for (CKExplosionNodeFx* pPlayer : m_apPlayers)
        pPlayer->m_aSlots.push_back({CKExplosionEmitter::Kind::Particles, a_pSource});
    m_rData.m_aEmitters.emplace_back().m_Particles = a_rBurst;
}

void BlastMaker::Add(CKExplosionEmitter::Kind a_eKind, CKFxDataBase* a_pData)
{
    for (CKExplosionNodeFx* pPlayer : m_apPlayers)
        pPlayer->m_aSlots.push_back({a_eKind});
    CKExplosionEmitter& rEmitter = m_rData.m_aEmitters.emplace_back();
    rEmitter.m_eKind = a_eKind;
    rEmitter.m_pFxData = a_pData;
}

void BlastMaker::Shake(f32 a_fSeconds, f32 a_fStrength)
{
    CKQuakeCameraLauncher* pJolt = MakeJolt(m_rLevel, a_fSeconds, a_fStrength);
    for (CKExplosionNodeFx* pPlayer : m_apPlayers)
        pPlayer->m_pQuakeLauncher = pJolt;
}

CKSrvFxParticlesAccessor* AddCloudSource(SampleLevel& a_rLevel, const Cloud& a_rCloud)
{
    auto pEmitter = std::make_unique<gfx::Emitter>(a_rCloud.m_ui32Particles);
    pEmitter->m_fLife = a_rCloud.m_fLife;
    pEmitter->m_fLifeVariation = a_rCloud.m_fLifeVariation;
    pEmitter->m_StartColour = a_rCloud.m_StartColour;
    pEmitter->m_EndColour = a_rCloud.m_EndColour;
    pEmitter->m_Sizes.emplace(); // each burst has its own
    return AddBurstSource(a_rLevel, std::move(pEmitter), a_rCloud.m_pTexture, a_rCloud.m_eDrawMode);
}

CKParticleSettings MakeBurst(i32 a_i32Count, f32 a_fSpeed, f32 a_fStartSize, f32 a_fEndSize, f32 a_fRise)
{
    CKParticleSettings burst;
    burst.m_i32PerEmission = a_i32Count;
    burst.m_i32PerEmissionVariation = 0;
    burst.m_fSpeed = a_fSpeed;
    burst.m_fSpeedVariation = 0.5f * a_fSpeed;
    burst.m_vDirection = {0.0f, 0.8f, 0.0f};
    burst.m_vDirectionVariation = {1.0f, 0.7f, 1.0f};
    burst.m_vStartSize = {a_fStartSize, a_fStartSize};
    burst.m_vEndSize = {a_fEndSize, a_fEndSize};
    burst.m_vStartSizeVariation = burst.m_vEndSizeVariation = burst.m_vEndSize * 0.25f;
    burst.m_vForce = {0.0f, a_fRise, 0.0f};
    return burst;
}

CKSparkFxData* AddSparks(SampleLevel& a_rLevel, SparkVariant a_eVariant, u32 a_ui32Players, u32 a_ui32Sparks)
{
    auto* pData = a_rLevel.New<CKSparkFxData>();
    pData->m_ui8Variant = static_cast<u8>(a_eVariant);
    pData->m_pTexture = a_rLevel.AddTexture("streak", PaintStreak());
    pData->m_eDrawMode = CDrawMode::Blended; // by day, added light would take the colour of the grass
    pData->m_vStartSize = {0.5f, 0.11f};
    pData->m_vEndSize = {0.25f, 0.05f};
    constexpr std::size_t k_Enough = 24; // of a variant: nobody sees more at once
    if (GetFxPool(a_rLevel, *pData).size() >= k_Enough)
        return pData;
    for (auto* pPlayer : AddFxPool<CKSparkNodeFx>(a_rLevel, *pData, a_ui32Players, {.m_ui32Particles = a_ui32Sparks}))
        pPlayer->m_ui32Capacity = a_ui32Sparks;
    return pData;
}

gfx::Ref<gfx::Mesh> MakeRing()
{
    constexpr u32 k_ui32Sides = 32;
    constexpr struct
    {
        f32 m_fRadius;
        f32 m_fHeight;
        u8 m_ui8Alpha;
    } k_aRings[] = {{0.5f, 0.03f, 0}, {0.85f, 0.06f, 90}, {0.95f, 0.12f, 170}, {1.0f, 0.34f, 0}};
    gfx::Ref<gfx::Mesh> pMesh = gfx::Mesh::Create();
    pMesh->m_ui32Flags = gfx::Mesh::k_Prelit | gfx::Mesh::k_ModulateColour;
    gfx::Mesh::Part& rPart = pMesh->m_aParts.emplace_back();
    rPart.m_pMaterial = gfx::Material::Create();
    for (const auto& rRing : k_aRings)
        for (u32 side = 0; side <= k_ui32Sides; ++side)
        {
            const f32 angle = k_fTwoPi * f32(side) / f32(k_ui32Sides);
            const u16 vertex = u16(pMesh->m_aPositions.size());
            pMesh->m_aPositions.push_back(
                {rRing.m_fRadius * std::sin(angle), rRing.m_fHeight, rRing.m_fRadius * std::cos(angle)});
            pMesh->m_aColours.push_back({255, 246, 226, rRing.m_ui8Alpha});
            constexpr u16 k_ui16Row = k_ui32Sides + 1;
            if (vertex >= k_ui16Row && side > 0)
                for (int back : {k_ui16Row + 1, k_ui16Row + 0, 1, 1, k_ui16Row + 0, 0, // seen from both sides
                                 1, k_ui16Row + 0, k_ui16Row + 1, 0, k_ui16Row + 0, 1})
                    rPart.m_aIndices.push_back(u16(vertex - back));
        }
    return pMesh;
}

CKShockWaveFxData* AddRing(SampleLevel& a_rLevel, f32 a_fRadius)
{
    auto* pWave = a_rLevel.New<CKShockWaveFxData>();
    pWave->m_fDuration = 0.55f;
    pWave->m_Width.m_aKeys = {{0.0f, 0.07f * a_fRadius}, {0.4f, 0.68f * a_fRadius}, {1.0f, a_fRadius}};
    pWave->m_Height.m_aKeys = {{0.0f, 0.5f * a_fRadius}, {1.0f, 0.11f * a_fRadius}};
    pWave->m_Alpha.m_aKeys = {{0.0f, 255.0f}, {0.4f, 190.0f}, {1.0f, 0.0f}};
    pWave->m_fMaxRadius = 0.9f * a_fRadius;
    pWave->m_fRadiusGrowth = 6.0f;
    if (GetFxPool(a_rLevel, *pWave).empty()) // rings of all sizes share it
        AddFxPool<CKShockWaveNodeFx>(a_rLevel, *pWave, 6, {.m_pMesh = MakeRing(), .m_eDrawMode = CDrawMode::Blended});
    return pWave;
}

CKVibrationData* AddRumble(SampleLevel& a_rLevel, f32 a_fSeconds, u8 a_ui8Strong, u8 a_ui8Weak)
{
    auto* pRumble = a_rLevel.New<CKVibrationData>();
    pRumble->m_ui8Pad = CKVibrationData::k_ui8AllPads;
    pRumble->m_eMode = CKVibrationData::k_Timed;
    pRumble->m_fDuration = a_fSeconds;
    pRumble->m_ui8StrongMotor = a_ui8Strong;
    pRumble->m_ui8WeakMotor = a_ui8Weak;
    return pRumble;
}
