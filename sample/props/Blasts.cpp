#include "sample/props/Blasts.h"

#include "authoring/Effects.h"
#include "authoring/Ribbons.h"
#include "authoring/Sprites.h"
#include "fx/effects/CKElectricArcFx.h"
#include "fx/effects/CKHedgeHopTrailFx.h"
#include "fx/effects/CKTrailShockWaveFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "render/CSGHotSpot.h"
#include "sample/props/BlastParts.h"

CKSparkFxData* AddSparkJet(SampleLevel& a_rLevel, f32 a_fSeconds)
{
    CKSparkFxData* pJet = AddSparks(a_rLevel, SparkVariant::Jet, 4, 96);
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

// Small at first, and as high as it is large from then on: the ground would cut it off in a hard line.
static CKParticleSettings MakeRisingBurst(i32 a_i32Count, f32 a_fSpeed, f32 a_fStartSize, f32 a_fEndSize)
{
    CKParticleSettings burst = MakeBurst(a_i32Count, a_fSpeed, a_fStartSize, a_fEndSize, 1.0f);
    burst.m_fSpeedVariation = 0.3f * a_fSpeed;
    burst.m_vDirection = {0.0f, 1.0f, 0.0f};
    burst.m_vDirectionVariation = {0.8f, 0.2f, 0.8f};
    burst.m_vStartSizeVariation = burst.m_vStartSize * 0.25f;
    return burst;
}

CKExplosionFxData* AddExplosion(SampleLevel& a_rLevel, CKSoundList* a_pBang, f32 a_fReach)
{
    BlastMaker blast(a_rLevel, BlastVariant::Explosion, 3);
    blast.m_rData.m_pSoundList = a_pBang;
    blast.m_rData.m_pVibration = AddRumble(a_rLevel, 0.35f, 200, 120);
    blast.Shake(0.7f, 1.4f);

    const gfx::Ref<gfx::Texture> pPuff = a_rLevel.AddTexture("puff", PaintPuff());
    const gfx::Ref<gfx::Texture> pBlob = a_rLevel.AddTexture("blob", PaintBlob());
    const gfx::Ref<gfx::Texture> pDrop = a_rLevel.AddTexture("drop", PaintDrop());
    const auto add = [&](const CKParticleSettings& a_rBurst, const Cloud& a_rCloud)
    { blast.AddCloud(AddCloudSource(a_rLevel, a_rCloud), a_rBurst); };
    CKParticleSettings flash = MakeRisingBurst(1, 12.0f, 1.6f, 5.5f);
    flash.m_vDirectionVariation = {};
    using enum CDrawMode;
    // Smoke, earth, flames with their bright hearts, and a flash: each is drawn over those before it.
    add(MakeRisingBurst(24, 2.4f, 0.7f, 3.2f),
        {pPuff, Blended, 1.6f, 0.5f, {0.24f, 0.2f, 0.18f, 0.95f}, {0.55f, 0.5f, 0.46f, 0.0f}});
    add(MakeBurst(34, 7.5f, 0.17f, 0.09f, -14.0f),
        {pDrop, Blended, 0.95f, 0.3f, {0.3f, 0.2f, 0.12f, 1.0f}, {0.3f, 0.2f, 0.12f, 0.7f}, 102});
    add(MakeRisingBurst(30, 4.2f, 0.6f, 2.3f),
        {pPuff, Blended, 0.5f, 0.15f, {1.0f, 0.52f, 0.08f, 1.0f}, {0.6f, 0.1f, 0.02f, 0.0f}, 78});
    add(MakeRisingBurst(16, 4.0f, 0.5f, 1.7f),
        {pPuff, Additive, 0.3f, 0.08f, {1.0f, 0.75f, 0.3f, 1.0f}, {0.9f, 0.2f, 0.0f, 0.0f}});
    add(flash, {pBlob, Additive, 0.14f, 0.0f, {1.0f, 0.88f, 0.62f, 1.0f}, {1.0f, 0.5f, 0.15f, 0.0f}, 3});
    blast.Add(CKExplosionEmitter::Kind::ShockWave, AddRing(a_rLevel, 1.1f * a_fReach));

    CKSparkFxData* pSparks = AddSparks(a_rLevel, SparkVariant::Blast, 8, 64);
    pSparks->m_vDirection = {0.0f, 0.7f, 0.0f};
    pSparks->m_fSpeed = 9.0f;
    pSparks->m_fSpeedSpread = 4.0f;
    pSparks->m_ui8BurstCount = 40;
    pSparks->m_vStartSize = {0.8f, 0.13f};
    blast.Add(CKExplosionEmitter::Kind::Sparks, pSparks);
    return &blast.m_rData;
}

CKExplosionFxData* AddCrash(SampleLevel& a_rLevel, CKSoundList* a_pBang)
{
    BlastMaker blast(a_rLevel, BlastVariant::Crash, 4);
    blast.m_rData.m_pSoundList = a_pBang;
    blast.Shake(0.35f, 0.5f);
    const auto add = [&](const CKParticleSettings& a_rBurst, const Cloud& a_rCloud)
    { blast.AddCloud(AddCloudSource(a_rLevel, a_rCloud), a_rBurst); };
    using enum CDrawMode;
    add(MakeBurst(14, 1.7f, 0.5f, 1.5f, 0.4f), {a_rLevel.AddTexture("puff", PaintPuff()),
                                                Blended,
                                                1.3f,
                                                0.4f,
                                                {0.8f, 0.74f, 0.66f, 0.7f},
                                                {0.88f, 0.84f, 0.78f, 0.0f}});
    add(MakeBurst(16, 5.0f, 0.15f, 0.12f, -14.0f), {a_rLevel.AddTexture("drop", PaintDrop()),
                                                    Blended,
                                                    0.8f,
                                                    0.2f,
                                                    {0.56f, 0.52f, 0.48f, 1.0f},
                                                    {0.5f, 0.46f, 0.42f, 1.0f}});
    return &blast.m_rData;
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
    const FxLook look = {.m_pMesh = MakeFadingRibbons(std::array{k_ui32Pairs}, RibbonOrder::EdgeByEdge, a_Colour),
                         .m_pTexture = a_rLevel.AddTexture("ribbon", PaintRibbon()),
                         .m_eDrawMode = CDrawMode::Blended};
    auto* pNode = a_rLevel.New<CTrailNodeFx>();
    pNode->m_pFirstGeometry = AddFxGeometry(a_rLevel, look);
    a_rLevel.m_pLevel->GetSector(0)->m_pSceneRoot->AddChild(*pNode);
    pNode->SetFlags(CTrailNodeFx::k_HotSpots, true);
    CTrailNodeFx::Trail& rTrail = pNode->m_aTrails.emplace_back();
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

CKHedgeHopTrailFxData* AddWingTrails(SampleLevel& a_rLevel)
{
    constexpr u32 k_ui32Pairs = 32;
    auto* pTrails = a_rLevel.New<CKHedgeHopTrailFxData>();
    const FxLook look = {.m_pMesh = MakeRibbons(std::array{k_ui32Pairs, k_ui32Pairs}, RibbonOrder::EdgeByEdge),
                         .m_pTexture = a_rLevel.AddTexture("ribbon", PaintRibbon()),
                         .m_eDrawMode = CDrawMode::Blended};
    for (auto* pPlayer : AddFxPool<CKHedgeHopTrailNodeFx>(a_rLevel, *pTrails, 2, look))
    {
        pPlayer->m_ui32VertexCount = 2 * k_ui32Pairs;
        pPlayer->m_pNode->m_pFirstGeometry->m_Color = {255, 232, 150, 255};
    }
    return pTrails;
}

CKTrailShockWaveFxData* AddFurrow(SampleLevel& a_rLevel, f32 a_fLength)
{
    struct Spray
    {
        Cloud m_Cloud;
        i32 m_i32PerEmission;
        f32 m_fForce;
        CKTrailShockWaveFxData::Course m_Course; // it swells as it runs
    };
    const gfx::Ref<gfx::Texture> pPuff = a_rLevel.AddTexture("puff", PaintPuff());
    const gfx::Ref<gfx::Texture> pDrop = a_rLevel.AddTexture("drop", PaintDrop());
    // The furrow itself, clods and dust.
    const Spray aSprays[] = {
        {{pPuff, CDrawMode::Blended, 2.4f, 0.4f, {0.3f, 0.2f, 0.12f, 1.0f}, {0.36f, 0.26f, 0.16f, 0.0f}, 330},
         2,
         0.0f,
         {{{{0.22f, 0.16f}, {0.05f, 0.05f}, {0.26f, 0.12f}, {0.05f, 0.04f}}, 0.14f, 0.1f},
          {{{0.55f, 0.4f}, {0.12f, 0.1f}, {0.6f, 0.3f}, {0.12f, 0.08f}}, 0.2f, 0.15f}}},
        {{pDrop, CDrawMode::Blended, 0.75f, 0.15f, {0.34f, 0.22f, 0.13f, 1.0f}, {0.34f, 0.22f, 0.13f, 0.9f}, 300},
         4,
         -12.0f,
         {{{{0.1f, 0.1f}, {0.04f, 0.04f}, {0.08f, 0.08f}, {0.03f, 0.03f}}, 2.6f, 0.8f},
          {{{0.22f, 0.22f}, {0.08f, 0.08f}, {0.16f, 0.16f}, {0.05f, 0.05f}}, 5.2f, 1.6f}}},
        {{pPuff, CDrawMode::Blended, 1.5f, 0.3f, {0.62f, 0.5f, 0.38f, 0.5f}, {0.8f, 0.72f, 0.6f, 0.0f}, 160},
         1,
         0.3f,
         {{{{0.3f, 0.3f}, {0.1f, 0.1f}, {0.9f, 0.9f}, {0.2f, 0.2f}}, 0.7f, 0.3f},
          {{{0.7f, 0.7f}, {0.2f, 0.2f}, {1.9f, 1.9f}, {0.4f, 0.4f}}, 1.2f, 0.5f}}},
    };
    auto* pFurrow = a_rLevel.New<CKTrailShockWaveFxData>();
    pFurrow->m_fCourseLength = a_fLength;
    pFurrow->m_fSpeed = 2.5f;
    pFurrow->m_fAcceleration = 4.0f;
    pFurrow->m_fSpeedLimit = 7.0f;
    for (std::size_t i = 0; i < std::size(aSprays); ++i)
        pFurrow->m_aCourses[i] = aSprays[i].m_Course;
    for (auto* pPlayer : AddFxPool<CKTrailShockWaveNodeFx>(a_rLevel, *pFurrow, 2))
        for (std::size_t i = 0; i < std::size(aSprays); ++i)
        {
            const auto& [cloud, count, force, course] = aSprays[i];
            auto pEmitter = std::make_unique<gfx::Emitter>(cloud.m_ui32Particles);
            pEmitter->m_i32PerEmission = count;
            pEmitter->m_fEmissionGap = 0.012f;
            pEmitter->m_fLife = cloud.m_fLife;
            pEmitter->m_fLifeVariation = cloud.m_fLifeVariation;
            pEmitter->m_vDirectionVariation = {0.45f, 0.0f, 0.45f};
            pEmitter->m_vForce = {0.0f, force, 0.0f};
            pEmitter->m_StartColour = cloud.m_StartColour;
            pEmitter->m_EndColour = cloud.m_EndColour;
            pEmitter->m_Sizes = course.m_Start.m_Sizes;
            pPlayer->m_apEmitters[i] = AddParticlesNode(a_rLevel, *a_rLevel.m_pLevel->GetSector(0)->m_pSceneRoot, {},
                                                        std::move(pEmitter), cloud.m_pTexture, cloud.m_eDrawMode);
        }
    return pFurrow;
}
