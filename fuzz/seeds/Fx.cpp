// Particles, and what else effects consist of.

#include "authoring/Effects.h"
#include "authoring/Ribbons.h"
#include "authoring/Scripts.h"
#include "authoring/Shadows.h"
#include "fuzz/SeedLevel.h"
#include "fx/effects/CKElectricArcFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKHedgeHopTrailFx.h"
#include "fx/effects/CKLightningObjectFx.h"
#include "fx/effects/CKShockWaveFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/effects/CKTimeScalingFx.h"
#include "fx/effects/CKTrailShockWaveFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "fx/screen/CKBlurFx.h"
#include "fx/screen/CKDistortionFx.h"
#include "fx/screen/CKFilterFx.h"
#include "fx/screen/CKFlashFx.h"
#include "fx/screen/CKHDRFx.h"
#include "fx/screen/CKLensFlareFx.h"
#include "levelobjects/projectiles/CKProjectileAccessor.h"
#include "platform/gfx/Emitter.h"
#include "platform/gfx/ParticleTank.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CDistortionScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CKPBuffer.h"
#include "render/CKSurfaceParticlesRendable.h"
#include "render/CLensFlareFx.h"
#include "render/CMaterial.h"
#include "render/CParticleGeometry.h"
#include "render/CPostRenderingFx.h"
#include "render/CRenderer.h"
#include "render/CSGHotSpot.h"
#include "render/CSurfaceParticles.h"
#include "showcase/CKHkShowBlade.h"
#include "showcase/CKHkShowEffect.h"
#include "showcase/CKHkShowGait.h"
#include "showcase/CKHkShowWings.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "world/CKMarkerBeacon.h"

namespace
{
class FxSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddParticles();
    void AddBlasts();
    void AddEffects();

private:
    // From the start on.
    template <class Data, class Player>
    Data* AddPlayed()
    {
        auto* pData = Add<Data>();
        AddFxPool<Player>(m_rLevel, *pData, 1);
        Scripts scripts(m_rLevel);
        scripts.AddTrigger(scripts.AddDomain())
            .When(m_rLevel.m_pGameManager->m_StartEvents)
            .Send(*pData, CKFxDataBase::k_MsgPlay);
        return pData;
    }
};
const SeedScene s_aScenes[] = {
    {"particles", &FxSeeds::AddParticles},
    {"blasts", &FxSeeds::AddBlasts},
    {"effects", &FxSeeds::AddEffects},
};

void FxSeeds::AddParticles()
{
    for (const bool bWithExtras : {false, true})
    {
        auto pEmitter = std::make_unique<gfx::Emitter>(4);
        pEmitter->m_i32PerEmission = 2;
        pEmitter->m_fEmissionGap = 0.05f;
        pEmitter->m_fLife = 0.1f;
        if (bWithExtras)
        {
            pEmitter->m_Sizes.emplace();
            pEmitter->m_aSizeKeys.resize(2);
            pEmitter->m_Points.emplace();
        }
        auto* pNode = AddNode<CParticlesNodeFx>();
        AddGeometry<CParticleGeometry>(*pNode)->SetEmitter(std::move(pEmitter));
        pNode->AddParticle({});
        pNode->SetEmitting(true);
    }

    using Tank = gfx::ParticleTank;
    for (const u32 ui32Arrays :
         {Tank::k_Positions | Tank::k_Colours | Tank::k_Sizes | Tank::k_Rotations | Tank::k_UvRects,
          Tank::k_Matrices | Tank::k_Normals | Tank::k_CornerColours | Tank::k_CornerUvs})
    {
        auto pTank = std::make_unique<Tank>(1, ui32Arrays);
        pTank->m_ui32Active = 1;
        AddGeometry<CParticleGeometry>(*AddNode())->SetTank(std::move(pTank));
    }

    auto* pGrass = AddGeometry<CParticleGeometry>(*AddNode());
    pGrass->SetTank(std::make_unique<gfx::ParticleTank>(2, gfx::ParticleTank::k_Positions));
    using Fade = CSurfaceParticles::Fade;
    for (const Fade eFade : {Fade::AlphaTest, Fade::Alpha, Fade::Shrink})
    {
        CGeometry* pSurface = AddGeometry(*AddNode());
        CMaterial& rMaterial = *(pSurface->m_pMaterial = Add<CMaterial>());
        rMaterial.SetGeometry(pSurface);
        rMaterial.m_ui32Flags |= CMaterial::k_SurfaceParticles;
        rMaterial.m_pParticles = std::make_unique<CSurfaceParticles>();
        rMaterial.m_pParticles->m_eFade = eFade;
        rMaterial.m_pParticles->m_fFar = 50.0f;
        rMaterial.m_pParticles->m_pParticles = pGrass;
        auto* pDrawer = Add<CKSurfaceParticlesRendable>();
        pDrawer->m_pSurface = pSurface;
        rMaterial.m_pParticles->m_pDrawer = pSurface->m_pLinkedGeometry = pDrawer;
    }
}

void FxSeeds::AddBlasts()
{
    const auto show = [this](CKFxDataBase* a_pData)
    {
        auto* pShow = m_rLevel.AddActor<CKHkShowEffect>();
        pShow->m_Plate.radius = 1000.0f;
        pShow->m_fInterval = 0.03f;
        pShow->m_pFxData = a_pData;
        pShow->m_pPlace = Add<CKMarkerBeacon>();
    };
    auto* pWave = Add<CKShockWaveFxData>();
    pWave->m_ui8ShockWaveFlags = CKShockWaveFxData::k_FacesCamera;
    pWave->m_fScrollSpeed = 1.0f;
    pWave->m_Width.m_aKeys = pWave->m_Height.m_aKeys = {{0.0f, 1.0f}, {1.0f, 2.0f}};
    pWave->m_Alpha.m_aKeys = {{0.0f, 255.0f}};
    AddFxPool<CKShockWaveNodeFx>(m_rLevel, *pWave, 1,
                                 {.m_pMesh = MakeMesh(), .m_eMaterial = CMaterial::Kind::UvTransform});
    auto* pSparks = Add<CKSparkFxData>();
    pSparks->m_ui8BurstCount = 2;
    pSparks->m_fDuration = 0.1f;
    pSparks->m_ui16SparkFlags = CKSparkFxData::k_RandomColours;
    AddFxPool<CKSparkNodeFx>(m_rLevel, *pSparks, 1, {.m_ui32Particles = 2})[0]->m_ui32Capacity = 2;

    using Kind = CKExplosionEmitter::Kind;
    auto* pExplosion = Add<CKExplosionFxData>();
    auto* pPlayer = AddFxPool<CKExplosionNodeFx>(m_rLevel, *pExplosion, 1)[0];
    for (const Kind eKind : {Kind::Particles, Kind::Projectiles, Kind::ShockWave, Kind::Sparks, Kind::Effect})
    {
        pPlayer->m_aSlots.push_back({eKind});
        pExplosion->m_aEmitters.emplace_back().m_eKind = eKind;
    }
    pPlayer->m_aSlots[0].m_pParticles = AddBurstSource(m_rLevel, std::make_unique<gfx::Emitter>(2), m_pTexture);
    pPlayer->m_aSlots[1].m_pProjectiles = Add<CKProjectileAccessor>();
    pExplosion->m_aEmitters[2].m_pFxData = pWave;
    pExplosion->m_aEmitters[3].m_pFxData = pExplosion->m_aEmitters[4].m_pFxData = pSparks;
    show(pExplosion);

    auto* pArc = Add<CKElectricArcFxData>();
    pArc->m_ui8ArcFlags = CKElectricArcFxData::k_Bent | CKElectricArcFxData::k_RandomLife;
    pArc->m_Bend.m_aKeys = {{0.0f, 1.0f}, {1.0f, 0.0f}};
    pArc->m_fFlickerPeriod = 0.0f;
    const FxLook ribbons = {.m_pMesh = MakeRibbons(std::array{3u, 2u}, RibbonOrder::PairByPair)};
    auto* pBolt = AddFxPool<CKElectricArcNodeFx>(m_rLevel, *pArc, 1, ribbons)[0];
    pBolt->m_ui8NumSegments = 2;
    pBolt->m_ui8NumBranchSegments = 1;
    show(pArc);

    auto* pLightning = Add<CKLightningObjectFxData>();
    auto* pFigure = AddFxPool<CKLightningObjectNodeFx>(m_rLevel, *pLightning, 1)[0];
    pFigure->m_pNode = AddSkinnedNode<CAnimatedNode>();
    pFigure->m_pClips = Add<CAnimationDictionary>();
    show(pLightning);

    auto* pFurrow = Add<CKTrailShockWaveFxData>();
    pFurrow->m_fCourseLength = 1.0f;
    for (CParticlesNodeFx*& rpEmitter : AddFxPool<CKTrailShockWaveNodeFx>(m_rLevel, *pFurrow, 1)[0]->m_apEmitters)
        rpEmitter = AddParticlesNode(m_rLevel, m_rRoot, {}, std::make_unique<gfx::Emitter>(2), m_pTexture);
    show(pFurrow);

    auto* pWings = m_rLevel.AddActor<CKHkShowWings>();
    pWings->m_pNode = AddNode();
    pWings->m_pTrails = Add<CKHedgeHopTrailFxData>();
    pWings->m_Plate.radius = 1000.0f;
    pWings->m_fInterval = 0.1f;
    auto* pWake = AddFxPool<CKHedgeHopTrailNodeFx>(
        m_rLevel, *pWings->m_pTrails, 1, {.m_pMesh = MakeRibbons(std::array{3u, 3u}, RibbonOrder::EdgeByEdge)})[0];
    pWake->m_ui32VertexCount = 6;
    pWake->m_ui32HistoryLength = 3;

    auto* pTrail = AddNode<CTrailNodeFx>();
    pTrail->m_pFirstGeometry = AddFxGeometry(m_rLevel, ribbons);
    pTrail->SetFlags(CTrailNodeFx::k_HotSpots, true);
    pTrail->m_aTrails.resize(1);
    pTrail->m_aTrails[0].m_ui32HistoryLength = 2;
    pTrail->m_aTrails[0].m_ui32VertexCount = 4;
    pTrail->m_aTrails[0].m_apHotSpots = {Add<CSGHotSpot>(), Add<CSGHotSpot>()};
    auto* pBlade = m_rLevel.AddActor<CKHkShowBlade>();
    pBlade->m_pNode = AddNode();
    pBlade->m_pTrail = pTrail;
    pBlade->m_Plate.radius = 1000.0f;

    MakeShadows(m_rLevel, m_pTexture, 2);
    auto* pGait = m_rLevel.AddActor<CKHkShowGait>();
    pGait->m_pNode = AddNode();
    AddGeometry(*pGait->m_pNode);
    pGait->m_pShadow = Add<CKShadowCpnt>();
    pGait->m_pShadow->m_bAlways = pGait->m_pShadow->m_bSmoothNormal = true;
}

void FxSeeds::AddEffects()
{
    CRenderer& rRenderer = *m_rLevel.m_pGraphic->m_pRenderer;
    auto* pPostRendering = Add<CPostRenderingFx>();
    rRenderer.AddUpdateManager(*pPostRendering);
    rRenderer.AddUpdateManager(*Add<CLensFlareFx>());
    CKPBuffer* pPBuffer = pPostRendering->m_pPBuffer = Add<CKPBuffer>();
    pPBuffer->m_pTexture = m_rLevel.AddTexture("view", gfx::Image(2, 2));
    pPostRendering->m_pLinkedEffect = Add<CDistortionScreenFx>();
    CManager2d& rManager = *m_rLevel.m_pManager2d;
    rRenderer.AddUpdateManager(rManager);
    rManager.m_pSceneA = Add<CScene2d>();

    auto* pRipple = AddPlayed<CKDistortionFxData, CKDistortionNodeFx>();
    CDistortionScreenData& rWaves = *(pRipple->m_pScreenData = Add<CDistortionScreenData>());
    rWaves.m_ui8GridSize = 3;
    rWaves.m_fDuration = 0.1f;
    rWaves.m_Curve.m_aKeys = {{0.0f, 0.0f}, {0.1f, 1.0f}};

    auto* pBlur = AddPlayed<CKBlurFxData, CKBlurNodeFx>();
    pBlur->m_pBlur = Add<CBlurData>();
    pBlur->m_pBlur->m_ui8FollowsMotion = 1;
    pBlur->m_ui8BlurFlags = CKBlurFxData::k_Timed;
    pBlur->m_fDuration = 0.1f;
    pBlur->m_Opacity.m_aKeys = {{0.0f, 1.0f}, {0.1f, 0.0f}};

    auto* pGlow = AddPlayed<CKHDRFxData, CKHDRNodeFx>();
    pGlow->m_pLook = Add<CHDRData>();
    pGlow->m_pLook->m_fIntensity = 0.5f;
    pGlow->m_pLook->m_ui8BrightPass = 1;
    auto* pShown = static_cast<CKHDRNodeFx*>(GetFxPool(m_rLevel, *pGlow)[0]);
    pShown->m_Pushed.m_pShown = Add<CHDRData>();
    pShown->m_Own.m_pShown = Add<CHDRData>();

    auto* pFlare = AddPlayed<CKLensFlareFxData, CKLensFlareNodeFx>();
    pFlare->m_pFlare = Add<CLensFlareData>();
    pFlare->m_pFlare->m_pTexture = m_pTexture;
    pFlare->m_pFlare->m_aElements = {{1.0f, 1.0f, {}, k_Grey}};
    pFlare->m_pFlare->m_vPosition = {0, 1, 1000};

    AddPlayed<CKFilterFxData, CKFilterNode2dFx>()->m_pTexture = m_pTexture;
    AddPlayed<CKFlashFxData, CKFlashNode2dFx>()->m_ui8MovePhases = 7;
    AddPlayed<CKTimeScalingFxData, CKTimeScalingNodeFx>();

    for (CGeometry* pChrome : {AddGeometry(*AddNode()), AddSkinnedNode<CAnimatedNode>()->m_pFirstGeometry})
    {
        CMaterial& rMaterial = *(pChrome->m_pMaterial = Add<CMaterial>());
        rMaterial.SetGeometry(pChrome);
        rMaterial.SetKind(CMaterial::Kind::ChromeReflection);
        rMaterial.m_pChromeSource = pPBuffer;
        rMaterial.m_pSecondTexture = m_pTexture;
    }
}
} // namespace
