#include "sample/props/Blasts.h"

#include "authoring/Cameras.h"
#include "authoring/Effects.h"
#include "authoring/Ribbons.h"
#include "authoring/Sprites.h"
#include "authoring/World.h"
#include "fx/effects/CKElectricArcFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKShockWaveFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "input/CKVibrationData.h"
#include "render/CSGHotSpot.h"

namespace
{

enum SparkVariant : u8
{
    k_JetSparks,
    k_BlastSparks,
};

CKSparkFxData* AddSparks(SampleLevel& a_rLevel, SparkVariant a_eVariant, u32 a_ui32Players, u32 a_ui32Sparks)
{
    auto* pData = a_rLevel.New<CKSparkFxData>();
    pData->m_ui8Variant = a_eVariant;
    pData->m_pTexture = a_rLevel.AddTexture("streak", PaintStreak());
    pData->m_eDrawMode = CDrawMode::Blended; // by day, added light would take the colour of the grass
    pData->m_vStartSize = {0.5f, 0.11f};
    pData->m_vEndSize = {0.25f, 0.05f};
    for (auto* pPlayer : AddFxPool<CKSparkNodeFx>(a_rLevel, *pData, a_ui32Players, {.m_ui32Particles = a_ui32Sparks}))
        pPlayer->m_ui32Capacity = a_ui32Sparks;
    return pData;
}

// What a blast throws into the air.
struct Cloud
{
    CKParticleSettings m_Burst;
    gfx::Ref<gfx::Texture> m_pTexture;
    CDrawMode m_eDrawMode = CDrawMode::Blended;
    f32 m_fLife = 1.0f;
    f32 m_fLifeVariation = 0.0f;
    CKColourF m_StartColour;
    CKColourF m_EndColour;
};

CKSrvFxParticlesAccessor* AddSource(SampleLevel& a_rLevel, const Cloud& a_rCloud, u32 a_ui32Blasts)
{
    auto pEmitter = std::make_unique<gfx::Emitter>(u32(a_rCloud.m_Burst.m_i32PerEmission) * a_ui32Blasts);
    pEmitter->m_fLife = a_rCloud.m_fLife;
    pEmitter->m_fLifeVariation = a_rCloud.m_fLifeVariation;
    pEmitter->m_StartColour = a_rCloud.m_StartColour;
    pEmitter->m_EndColour = a_rCloud.m_EndColour;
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

std::vector<Cloud> MakeClouds(SampleLevel& a_rLevel)
{
    const gfx::Ref<gfx::Texture> pPuff = a_rLevel.AddTexture("puff", PaintPuff());
    const gfx::Ref<gfx::Texture> pBlob = a_rLevel.AddTexture("blob", PaintBlob());
    const gfx::Ref<gfx::Texture> pDrop = a_rLevel.AddTexture("drop", PaintDrop());
    using enum CDrawMode;
    // Smoke, earth, flames with their bright hearts, and a flash: each is drawn over those before it.
    return {{MakeBurst(20, 2.0f, 1.3f, 3.6f, 0.7f),
             pPuff,
             Blended,
             1.6f,
             0.5f,
             {0.24f, 0.2f, 0.18f, 0.95f},
             {0.55f, 0.5f, 0.46f, 0.0f}},
            {MakeBurst(34, 7.5f, 0.17f, 0.09f, -14.0f),
             pDrop,
             Blended,
             0.95f,
             0.3f,
             {0.3f, 0.2f, 0.12f, 1.0f},
             {0.3f, 0.2f, 0.12f, 0.7f}},
            {MakeBurst(26, 4.0f, 1.0f, 2.5f, 1.0f),
             pPuff,
             Blended,
             0.5f,
             0.15f,
             {1.0f, 0.52f, 0.08f, 1.0f},
             {0.6f, 0.1f, 0.02f, 0.0f}},
            {MakeBurst(14, 3.0f, 0.9f, 1.8f, 1.0f),
             pPuff,
             Additive,
             0.3f,
             0.08f,
             {1.0f, 0.75f, 0.3f, 1.0f},
             {0.9f, 0.2f, 0.0f, 0.0f}},
            {MakeBurst(1, 0.0f, 3.2f, 6.0f, 0.0f),
             pBlob,
             Additive,
             0.14f,
             0.0f,
             {1.0f, 0.88f, 0.62f, 1.0f},
             {1.0f, 0.5f, 0.15f, 0.0f}}};
}

// A dish without a bottom: it glows at its rim, and thins out to both sides.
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

CKShockWaveFxData* AddRing(SampleLevel& a_rLevel)
{
    auto* pWave = a_rLevel.New<CKShockWaveFxData>();
    pWave->m_fDuration = 0.55f;
    pWave->m_Width.m_aKeys = {{0.0f, 0.3f}, {0.4f, 3.0f}, {1.0f, 4.4f}};
    pWave->m_Height.m_aKeys = {{0.0f, 2.2f}, {1.0f, 0.5f}};
    pWave->m_Alpha.m_aKeys = {{0.0f, 255.0f}, {0.4f, 190.0f}, {1.0f, 0.0f}};
    pWave->m_fMaxRadius = 4.0f;
    pWave->m_fRadiusGrowth = 6.0f;
    AddFxPool<CKShockWaveNodeFx>(a_rLevel, *pWave, 6, {.m_pMesh = MakeRing(), .m_eDrawMode = CDrawMode::Blended});
    return pWave;
}

CKVibrationData* AddRumble(SampleLevel& a_rLevel)
{
    auto* pRumble = a_rLevel.New<CKVibrationData>();
    pRumble->m_ui8Pad = CKVibrationData::k_ui8AllPads;
    pRumble->m_eMode = CKVibrationData::k_Timed;
    pRumble->m_fDuration = 0.35f;
    pRumble->m_ui8StrongMotor = 200;
    pRumble->m_ui8WeakMotor = 120;
    return pRumble;
}

} // namespace

CKSparkFxData* AddSparkJet(SampleLevel& a_rLevel, f32 a_fSeconds)
{
    CKSparkFxData* pJet = AddSparks(a_rLevel, k_JetSparks, 4, 96);
    pJet->m_fDuration = a_fSeconds;
    pJet->m_ui16SparkFlags = CKSparkFxData::k_RandomColours;
    pJet->m_fInterval = 0.03f;
    pJet->m_fIntervalSpread = 0.02f;
    pJet->m_ui8BurstCount = 7;
    pJet->m_vDirection = {0.0f, 0.0f, 1.0f};
    pJet->m_vDirectionSpread = {0.22f, 0.22f, 0.0f};
    pJet->m_aStartColours = {{{255, 250, 200, 255}, {255, 210, 90, 255}}};
    pJet->m_aEndColours = {{{255, 120, 20, 150}, {240, 60, 0, 150}}};
    return pJet;
}

CKExplosionFxData* AddExplosion(SampleLevel& a_rLevel, CKSoundList* a_pBang)
{
    constexpr u32 k_ui32Explosions = 3;
    auto* pBlast = a_rLevel.New<CKExplosionFxData>();
    pBlast->m_pSoundList = a_pBang;
    pBlast->m_pVibration = AddRumble(a_rLevel);
    CKQuakeCameraLauncher* pJolt = MakeJolt(a_rLevel, 0.7f, 1.4f);
    const auto apPlayers = AddFxPool<CKExplosionNodeFx>(a_rLevel, *pBlast, k_ui32Explosions);
    for (auto* pPlayer : apPlayers)
        pPlayer->m_pQuakeLauncher = pJolt;

    const auto add = [&](CKExplosionEmitter::Kind a_eKind, CKSrvFxParticlesAccessor* a_pSource)
    {
        for (auto* pPlayer : apPlayers)
            pPlayer->m_aSlots.push_back({a_eKind, a_pSource});
        CKExplosionEmitter& rEmitter = pBlast->m_aEmitters.emplace_back();
        rEmitter.m_eKind = a_eKind;
        return &rEmitter;
    };
    for (const Cloud& rCloud : MakeClouds(a_rLevel))
        add(CKExplosionEmitter::Kind::Particles, AddSource(a_rLevel, rCloud, k_ui32Explosions))->m_Particles =
            rCloud.m_Burst;
    add(CKExplosionEmitter::Kind::ShockWave, nullptr)->m_pFxData = AddRing(a_rLevel);

    CKSparkFxData* pSparks = AddSparks(a_rLevel, k_BlastSparks, 8, 64);
    pSparks->m_vDirection = {0.0f, 0.7f, 0.0f};
    pSparks->m_fSpeed = 9.0f;
    pSparks->m_fSpeedSpread = 4.0f;
    pSparks->m_ui8BurstCount = 40;
    pSparks->m_vStartSize = {0.8f, 0.13f};
    add(CKExplosionEmitter::Kind::Sparks, nullptr)->m_pFxData = pSparks;
    return pBlast;
}

CKElectricArcFxData* AddElectricArc(SampleLevel& a_rLevel)
{
    constexpr u32 k_ui32Segments = 12;
    constexpr u32 k_ui32BranchSegments = 5;
    auto* pArc = a_rLevel.New<CKElectricArcFxData>();
    pArc->m_ui8ArcFlags = CKElectricArcFxData::k_WanderingBranch;
    pArc->m_fHalfWidth = 0.13f;
    pArc->m_fAmplitude = 0.26f;
    pArc->m_fBranchLength = 1.1f;
    pArc->m_fBranchSpread = 0.12f;
    const FxLook look = {
        .m_pMesh = MakeRibbons(std::array{k_ui32Segments + 1, k_ui32BranchSegments + 1}, RibbonOrder::PairByPair),
        .m_pTexture = a_rLevel.AddTexture("bolt", PaintBolt())};
    for (auto* pPlayer : AddFxPool<CKElectricArcNodeFx>(a_rLevel, *pArc, 6, look))
    {
        pPlayer->m_ui8NumSegments = k_ui32Segments;
        pPlayer->m_ui8NumBranchSegments = k_ui32BranchSegments;
    }
    return pArc;
}

CTrailNodeFx* AddTrail(SampleLevel& a_rLevel, CNode& a_rNode, const CKVector3& a_vInner, const CKVector3& a_vOuter,
                       CKColour a_Colour)
{
    constexpr u32 k_ui32Pairs = 24;
    const FxLook look = {.m_pMesh = MakeRibbons(std::array{k_ui32Pairs}, RibbonOrder::EdgeByEdge),
                         .m_pTexture = a_rLevel.AddTexture("ribbon", PaintRibbon()),
                         .m_eDrawMode = CDrawMode::Blended};
    auto* pNode = a_rLevel.New<CTrailNodeFx>();
    pNode->m_pFirstGeometry = AddFxGeometry(a_rLevel, look);
    a_rLevel.m_pLevel->GetSector(0)->m_pSceneRoot->AddChild(*pNode);
    pNode->SetFlags(CTrailNodeFx::k_HotSpots, true);
    CTrailNodeFx::Trail& rTrail = pNode->m_aTrails.emplace_back();
    rTrail.m_Colour = a_Colour;
    rTrail.m_ui32HistoryLength = 16;
    rTrail.m_ui32VertexCount = 2 * k_ui32Pairs;
    for (u32 i = 0; i < 2; ++i)
    {
        CSGHotSpot* pSpot = rTrail.m_apHotSpots[i] = a_rLevel.New<CSGHotSpot>();
        pSpot->m_pOwner = &a_rNode;
        pSpot->m_vPosition = i == 0 ? a_vInner : a_vOuter;
    }
    return pNode;
}
