#include "fuzz/SeedLevel.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKMusicTrack.h"
#include "audio/CKSound.h"
#include "audio/CKSoundDictionary.h"
#include "audio/CKSoundList.h"
#include "authoring/Cameras.h"
#include "authoring/Copies.h"
#include "authoring/Curves.h"
#include "authoring/Effects.h"
#include "authoring/FontWriter.h"
#include "authoring/GroundMap.h"
#include "authoring/Lights.h"
#include "authoring/MovieClip.h"
#include "authoring/PathMap.h"
#include "authoring/Ribbons.h"
#include "authoring/Shadows.h"
#include "authoring/Shapes.h"
#include "camera/CKCameraBeacon.h"
#include "camera/CKCameraFollow.h"
#include "camera/CKCameraPath.h"
#include "camera/CKCameraSector.h"
#include "camera/CKSrvCamera.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameSekens.h"
#include "engine/CKGameVideo.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKSas.h"
#include "engine/CKSector.h"
#include "fuzz/Archive.h"
#include "fx/effects/CKElectricArcFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKLightningObjectFx.h"
#include "fx/effects/CKShockWaveFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "levelobjects/CKBeaconKluster.h"
#include "levelobjects/CKMarkerBeacon.h"
#include "levelobjects/CKProjectileAccessor.h"
#include "platform/audio/StreamFile.h"
#include "platform/gfx/Emitter.h"
#include "platform/gfx/ParticleTank.h"
#include "render/CAnimatedClone.h"
#include "render/CAnimationDictionary.h"
#include "render/CBackgroundManager.h"
#include "render/CClone.h"
#include "render/CColorizedScreenFx.h"
#include "render/CDistortionScreenFx.h"
#include "render/CKAABB.h"
#include "render/CKAACylinder.h"
#include "render/CKAnimatedChain.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CKBoundingSphere.h"
#include "render/CKDynamicAABB.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CKFlaggedPath.h"
#include "render/CKGraphic.h"
#include "render/CKIKChain.h"
#include "render/CKLine.h"
#include "render/CKOBB.h"
#include "render/CKPBuffer.h"
#include "render/CKSpawnPool.h"
#include "render/CKSpawnPoolParams.h"
#include "render/CKSpline4.h"
#include "render/CKSpline4L.h"
#include "render/CKSurfaceParticlesRendable.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CKVideoSegment.h"
#include "render/CLensFlareFx.h"
#include "render/CLightSet.h"
#include "render/CMaterial.h"
#include "render/CMultiGeometryBasic.h"
#include "render/CParticleGeometry.h"
#include "render/CPostRenderingFx.h"
#include "render/CRasterManager.h"
#include "render/CRenderer.h"
#include "render/CSGAnchor.h"
#include "render/CSGBkgRootNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGLight.h"
#include "render/CSGRootNode.h"
#include "render/CSGSectorRoot.h"
#include "render/CSkinGeometry.h"
#include "render/CSpawnAnimatedNode.h"
#include "render/CSpawnManager.h"
#include "render/CSpawnNode.h"
#include "render/CSpawnPoolRenderParam.h"
#include "render/CSurfaceParticles.h"
#include "render/CTextureDictionary.h"
#include "render/CZoneNode.h"
#include "sample/figures/Figure.h"
#include "script/CKComparedData.h"
#include "script/CKTrigger.h"
#include "script/CKTriggerDomain.h"
#include "script/CKTriggerSynchro.h"
#include "showcase/CKHkShowBlade.h"
#include "showcase/CKHkShowCloneColours.h"
#include "showcase/CKHkShowCrier.h"
#include "showcase/CKHkShowCurveRider.h"
#include "showcase/CKHkShowEffect.h"
#include "showcase/CKHkShowGait.h"
#include "showcase/CKHkShowMusic.h"
#include "showcase/CKHkShowOpeningFilm.h"
#include "showcase/CKHkShowQuakeSpot.h"
#include "showcase/CKHkShowScreenFx.h"
#include "showcase/CKHkShowSoundSource.h"
#include "showcase/CKHkShowSpinner.h"
#include "showcase/CKHkShowSteered.h"
#include "showcase/CKHkShowSun.h"
#include "showcase/CKHkShowWalker.h"
#include "ui/CManager2d.h"
#include "ui/CMenuManager.h"
#include "ui/CScene2d.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/movie/CKFlashAnimation.h"
#include "ui/movie/CKFlashEvents.h"
#include "ui/movie/CKFlashManager.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashText.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CText2d.h"
#include "world/CDynamicGround.h"
#include "world/CKMeshKluster.h"
#include "world/CKPxBody.h"
#include "world/CKPxJoint.h"

namespace
{
constexpr CKVector3 k_vInView = {0, 1, 6};
constexpr CKBox k_All = {{20, 20, 20}, {-20, -20, -20}};
constexpr CKColour k_Grey = {120, 130, 140, 200};
const std::vector<gfx::Hierarchy::Node> k_aBones = {{0, false, false}, {1, true, true}, {2, true, false}};

gfx::Clip MakeClip()
{
    gfx::Clip clip;
    clip.m_fDuration = 0.2f;
    clip.m_aTracks.assign(k_aBones.size(), {{0.0f, {}}, {clip.m_fDuration, {{}, {0, 1, 0}}}});
    clip.m_fRadius = 2.0f;
    return clip;
}

video::FilmDraft MakeFilm(u32 a_ui32Frames)
{
    video::FilmDraft draft = {
        .m_i32Width = 16, .m_i32Height = 16, .m_ui32FrameCount = a_ui32Frames, .m_ui32KeyFrameDistance = 2};
    draft.m_Paint = [](u32, gfx::Image&) {};
    draft.m_aSoundTracks = {{8000, 1, std::vector<i16>(64)}};
    return draft;
}
} // namespace

SeedLevel::SeedLevel(World& a_rWorld, SampleLevel& a_rLevel, CKSector& a_rSector)
    : m_rWorld(a_rWorld)
    , m_rLevel(a_rLevel)
    , m_rSector(a_rSector)
    , m_rRoot(*a_rSector.m_pSceneRoot)
    , m_pTexture(a_rLevel.AddTexture("dot", gfx::Image(2, 2)))
{
}

template <class Node>
Node* SeedLevel::AddNode(CSGBranch* a_pParent)
{
    Node* pNode = m_rLevel.New<Node>();
    pNode->SetPosition(k_vInView);
    (a_pParent ? a_pParent : &m_rRoot)->AddChild(*pNode);
    return pNode;
}

template <class Geometry>
Geometry* SeedLevel::AddGeometry(CNode& a_rNode)
{
    Geometry* pGeometry = m_rLevel.New<Geometry>();
    pGeometry->m_pNextGeometry = std::exchange(a_rNode.m_pFirstGeometry, pGeometry);
    if constexpr (!std::is_same_v<Geometry, CParticleGeometry>)
    {
        pGeometry->m_pAtomic = std::make_unique<gfx::Atomic>();
        pGeometry->m_pAtomic->m_pMesh = MakeMesh(std::is_same_v<Geometry, CSkinGeometry>);
        pGeometry->RecomputeBoundingSphere();
    }
    return pGeometry;
}

template <class Node>
Node* SeedLevel::AddSkinnedNode()
{
    Node* pNode = AddNode<Node>();
    AddGeometry<CSkinGeometry>(*pNode);
    pNode->CreateSkeleton(k_aBones);
    return pNode;
}

gfx::Ref<gfx::Mesh> SeedLevel::MakeMesh(bool a_bSkinned) const
{
    ShapeBuilder shape(m_pTexture);
    shape.AddPicture({}, 2.0f, 2.0f);
    gfx::Ref<gfx::Mesh> pMesh = shape.GetMesh();
    if (a_bSkinned)
    {
        pMesh->m_pSkin = std::make_unique<gfx::Skin>();
        pMesh->m_pSkin->m_aInverseBind.resize(k_aBones.size());
        pMesh->m_pSkin->m_aVertices.assign(pMesh->m_aPositions.size(), {{1, 2, 0, 0}, {0.5f, 0.5f, 0, 0}});
    }
    return pMesh;
}

CKSpline4* SeedLevel::AddCurve()
{
    constexpr CKVector3 k_avPoints[] = {{0, 0, 0}, {0, 0, 0.5f}, {0.5f, 0, 1}, {1, 0, 1},
                                        {1, 0, 1}, {2, 0, 1},    {2, 1, 2},    {3, 0, 3}};
    auto* pCurve = Add<CKSpline4>();
    MakeCurve(*pCurve, k_avPoints, 4);
    return pCurve;
}

CKHkShowSteered* SeedLevel::AddHero(CNode* a_pNode)
{
    auto* pHero = m_rLevel.AddActor<CKHkShowSteered>();
    pHero->m_pNode = a_pNode;
    pHero->m_vStart = k_vInView;
    pHero->m_bLeadsView = true;
    return pHero;
}

void SeedLevel::AddMaterials()
{
    using Kind = CMaterial::Kind;
    auto* pZone = AddNode<CZoneNode>();
    pZone->m_ZoneVolumes = {Add<CMultiGeometryBasic>()};
    pZone->m_ZoneVolumes[0]->m_ui8ShapeVariant = CMultiGeometryBasic::k_Box;
    pZone->m_ZoneVolumes[0]->m_Box = k_All;

    CNode* pNode = AddNode(pZone);
    u32 ui32Layers = 0; // only moving textures keep their layers: three of them have room for every mode
    for (const Kind eKind : {Kind::DualUvTransform, Kind::DualUvTransform, Kind::DualUvTransform, Kind::EnvironmentMap,
                             Kind::AlphaPasses, Kind::ShaderParameters})
    {
        CGeometry* pGeometry = AddGeometry(*pNode);
        CMaterial& rMaterial = *(pGeometry->m_pMaterial = Add<CMaterial>());
        rMaterial.SetGeometry(pGeometry);
        rMaterial.SetKind(eKind);
        rMaterial.m_ui32Flags |= CMaterial::k_Animated;
        rMaterial.m_ui8PassCount = 2;
        rMaterial.m_pSecondTexture = m_pTexture;
        constexpr u32 k_ui32ModeCount = u32(CTextureLayer::Mode::Circle) + 1;
        for (const u8 ui8Layer : {u8(0), u8(1)})
        {
            rMaterial.SetLayerMode(ui8Layer, CTextureLayer::Mode(ui32Layers++ % k_ui32ModeCount),
                                   CTextureLayer::k_MovesU | CTextureLayer::k_MovesV | CTextureLayer::k_StepsV);
            for (CTextureLayer::Axis& rAxis : rMaterial.m_aLayers[ui8Layer].m_aAxes)
            {
                rAxis.m_fSpeed = 9.0f;
                rAxis.m_ui8StepCount = 2;
                rAxis.m_fPause = 0.05f;
            }
        }
    }
    LightWith(*pNode, AddLightSet(m_rLevel, &k_All, pNode));
    CycleColours(*AddDaylight(m_rLevel, *pZone, {0, 1, 0}), std::array{k_Grey, CKColour{}}, 0.2f);

    auto* pTextures = Add<CTextureDictionary>();
    pTextures->m_bWholeInFile = true;
    pTextures->AddTexture("whole", gfx::Image(2, 2));
    m_rLevel.m_pGraphic->m_pRasterManager->m_pDictionary = pTextures;
    m_rLevel.m_pGraphic->m_pRasterManager->m_aEntries.push_back({"raster", true, 4, 4});
    m_rLevel.m_pGraphic->m_pRasterManager->m_aTranslations.push_back({"dot", gfx::Image(4, 2)});

    CRenderer& rRenderer = *m_rLevel.m_pGraphic->m_pRenderer;
    auto* pBackground = AddNode<CSGBkgRootNode>();
    AddGeometry(*AddNode(pBackground));
    rRenderer.m_pBackgroundManager->m_aRecords.emplace_back().m_pNode = pBackground;
    rRenderer.AddUpdateManager(*rRenderer.m_pBackgroundManager);
}

void SeedLevel::AddFigure()
{
    const u32 ui32Clip = AddLoneClip(m_rLevel, MakeClip());
    auto* pFigure = AddSkinnedNode<CAnimatedNode>();
    ConnectBlender(*pFigure, *Add<CKBlenderController>(), *Add<CKAnmKeyFrameController>(),
                   *Add<CKAnmKeyFrameController>());
    auto* pLoad = AddSkinnedNode<CAnimatedNode>();
    PlayForEver(*pLoad, NewClipPlayer(m_rLevel, k_aBones.size()), ui32Clip);
    pFigure->AttachToBone(1, *pLoad);
    AddNode(pLoad);

    auto* pGait = m_rLevel.AddActor<CKHkShowGait>();
    pGait->m_pNode = AddHero(pFigure)->m_pNode;
    pGait->m_pClips = Add<CAnimationDictionary>();
    pGait->m_pClips->m_ui32Rows = CKHkShowGait::k_MoveCount;
    pGait->m_pClips->m_aui32References.assign(CKHkShowGait::k_MoveCount, ui32Clip);

    AddNode<CSGAnchor>(pFigure)->m_pAnchored = pGait;
    Add<CSGHotSpot>()->m_pOwner = pFigure;
    auto* pArm = Add<CKIKChain>();
    pArm->m_pNode = pFigure;
    pArm->m_apJoints = {{1, {}}, {2, {}}};
    pArm->m_apSets.emplace_back().m_ui8LastJoint = 1;
    pArm->m_ui8MaxIterations = 2;
    auto* pNeck = Add<CKAnimatedChain>();
    pNeck->m_pNode = pFigure;
    pNeck->m_aBones = {1};
    pNeck->m_afYawBreakpoints = pNeck->m_afPitchBreakpoints = {-1.0f, 1.0f};
}

void SeedLevel::AddCopies()
{
    const u32 ui32Clip = AddLoneClip(m_rLevel, MakeClip());
    CloneModel still;
    CloneModel moving;
    AddCloneElement(m_rLevel, still, MakeMesh());
    AddCloneElement(m_rLevel, moving, MakeMesh(true));
    moving.m_aBones = k_aBones;
    AddClone<CClone>(m_rLevel, m_rRoot, still, k_vInView);
    auto* pClone = AddClone<CAnimatedClone>(m_rLevel, m_rRoot, moving, k_vInView);
    PlayForEver(*pClone, NewClipPlayer(m_rLevel, k_aBones.size()), ui32Clip);
    auto* pColours = m_rLevel.AddActor<CKHkShowCloneColours>();
    pColours->m_pCloth = m_pTexture;
    pColours->m_aWearers.push_back({pClone, k_Grey});

    auto* pModel = AddSkinnedNode<CAnimatedNode>();
    PlayForEver(*pModel, NewClipPlayer(m_rLevel, k_aBones.size()), ui32Clip);
    CKSpawnPool& rPool = *AddSpawnPool(m_rLevel, 3.0f, 40.0f);
    AddSway(m_rLevel, rPool, 10.0f, 0.2f, true, 1);
    rPool.m_pAnimationSource = pModel;
    auto& rInstance = rPool.m_aInstances.emplace_back();
    rInstance.m_pSkeleton = gfx::Hierarchy::CreateFrame(k_aBones);
    rInstance.m_pController = NewClipPlayer(m_rLevel, k_aBones.size());
    AddSpawnNode<CSpawnNode>(m_rLevel, m_rRoot, rPool, *AddGeometry(*AddNode()), k_vInView);
    AddSpawnNode<CSpawnAnimatedNode>(m_rLevel, m_rRoot, rPool, *pModel->m_pFirstGeometry, k_vInView);

    CKSpawnPool& rTouched = *AddSpawnPool(m_rLevel, 3.0f, 40.0f);
    AddSway(m_rLevel, rTouched, 10.0f, 0.2f, false, 2);
    AddSpawnNode<CSpawnNode>(m_rLevel, m_rRoot, rTouched, *AddGeometry(*AddNode()), k_vInView);
    m_rLevel.m_pGraphic->m_pRenderer->m_pSpawnManager->m_aTouchers = {{AddHero(AddNode())->m_pNode}};
}

void SeedLevel::AddParticles()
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

void SeedLevel::AddBlasts()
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

void SeedLevel::AddEffects()
{
    CRenderer& rRenderer = *m_rLevel.m_pGraphic->m_pRenderer;
    auto* pTour = m_rLevel.AddActor<CKHkShowScreenFx>();
    pTour->m_aSpots[CKHkShowScreenFx::k_Ripple] = {{}, 100.0f};
    rRenderer.AddUpdateManager(*(pTour->m_pOverlay = Add<CColorizedScreenFx>()));
    rRenderer.AddUpdateManager(*(pTour->m_pPostRendering = Add<CPostRenderingFx>()));
    (pTour->m_pPostRendering->m_pPBuffer = Add<CKPBuffer>())->m_pTexture =
        m_rLevel.AddTexture("view", gfx::Image(2, 2));
    pTour->m_pPostRendering->m_pLinkedEffect = pTour->m_pDistortion = Add<CDistortionScreenFx>();
    pTour->m_pTint = Add<CColorizedScreenData>();
    pTour->m_pBlur = Add<CBlurData>();
    pTour->m_pGlow = Add<CHDRData>();
    pTour->m_pRipple = Add<CDistortionScreenData>();
    pTour->m_pRipple->m_ui8GridSize = 3;
    pTour->m_pRipple->m_fDuration = 0.1f;
    pTour->m_pRipple->m_Curve.m_aKeys = {{0.0f, 0.0f}, {0.1f, 1.0f}};

    pTour->m_pTint->m_eFade = CColorizedScreenFx::Fade::ThereAndBack;
    pTour->m_pTint->m_ColorB = k_Grey;
    pTour->m_pTint->m_fTimeThere = pTour->m_pTint->m_fTimeBack = 0.1f;
    pTour->m_pBlur->m_ui8FollowsMotion = pTour->m_pGlow->m_ui8BrightPass = 1;
    for (const auto eEffect : {CKHkShowScreenFx::k_Tint, CKHkShowScreenFx::k_Blur, CKHkShowScreenFx::k_Glow})
    {
        auto* pNext = m_rLevel.AddActor<CKHkShowScreenFx>();
        pNext->m_aSpots[eEffect] = {{}, 100.0f};
        const auto parts = [](CKHkShowScreenFx* p)
        {
            return std::tie(p->m_pOverlay, p->m_pDistortion, p->m_pPostRendering, p->m_pTint, p->m_pRipple, p->m_pBlur,
                            p->m_pGlow);
        };
        parts(pNext) = parts(pTour);
    }

    auto* pSun = m_rLevel.AddActor<CKHkShowSun>();
    pSun->m_vToSun = {0, 0, 1};
    rRenderer.AddUpdateManager(*(pSun->m_pLensFlare = Add<CLensFlareFx>()));
    pSun->m_pFlare = Add<CLensFlareData>();
    pSun->m_pFlare->m_pTexture = m_pTexture;
    pSun->m_pFlare->m_aElements = {{1.0f, 1.0f, {}, k_Grey}};

    for (CGeometry* pChrome : {AddGeometry(*AddNode()), AddSkinnedNode<CAnimatedNode>()->m_pFirstGeometry})
    {
        CMaterial& rMaterial = *(pChrome->m_pMaterial = Add<CMaterial>());
        rMaterial.SetGeometry(pChrome);
        rMaterial.SetKind(CMaterial::Kind::ChromeReflection);
        rMaterial.m_pChromeSource = pTour->m_pPostRendering->m_pPBuffer;
        rMaterial.m_pSecondTexture = m_pTexture;
    }
}

void SeedLevel::AddGround()
{
    auto* pLift = Add<CDynamicGround>();
    pLift->m_pOwnerNode = pLift->m_pReferenceNode = AddNode();
    auto* pGround = Add<CCollisionMeshBase>();
    GroundMap(2, 1, 4.0f, {-4, 0, 4}).Build(*pGround);
    GroundMap(1, 1, 1.0f, {}).Build(*pLift);
    m_rSector.m_pMeshKlusters->m_apMeshes = {pGround, pLift};

    PathMap paths(m_rLevel);
    const u16 ui16Near = paths.AddArea({-2, 0, 4}, {1, 3, 8});
    paths.Join(ui16Near, paths.AddArea({1, 0, 4}, {4, 3, 8}));
    paths.AddPost({2.5f, 0, 6.5f}, 0.1f);
    paths.Join(ui16Near, paths.AddArea({-5, 0, 4}, {-2, 3, 8}), CKPFPassability::k_Jump);
    for (const f32 x : {3.5f, -3.5f})
    {
        auto* pWalker = m_rLevel.AddActor<CKHkShowWalker>();
        pWalker->m_pNode = AddNode();
        pWalker->m_avGoals = {{x, 0, 7.5f}, {0, 0, 5}};
        pWalker->m_fSpeed = 15.0f;
        pWalker->m_fRestTime = 0.0f;
    }
    CKHkShowSteered* pHero = AddHero(AddNode());
    pHero->m_pTour = AddCurve();
    pHero->m_fAttentionTime = 0.0f;
}

void SeedLevel::AddBodies()
{
    GroundMap(1, 1, 8.0f, {-4, 0, 2}).Build(*m_rLevel.NewGround(m_rSector));
    auto* pSpinner = m_rLevel.AddActor<CKHkShowSpinner>();
    pSpinner->m_pNode = AddNode();
    pSpinner->m_fDegreesPerSecond = 90.0f;
    for (CKBoundingVolumeBase* pVolume : std::initializer_list<CKBoundingVolumeBase*>{
             AddNode<CKBoundingSphere>(), AddNode<CKOBB>(), AddNode<CKAABB>(), AddNode<CKAACylinder>(),
             AddNode<CKDynamicBoundingSphere>(), AddNode<CKDynamicAABB>()})
    {
        pVolume->m_ui8VolumeFlags = CKBoundingVolumeBase::k_Enabled | CKBoundingVolumeBase::k_Target;
        pVolume->m_ui16VolumeMask = 0xFFFF;
        pVolume->m_fRadius = 1.0f;
        pVolume->m_pOwner = IsA<CKBoundingSphere>(pVolume) ? pSpinner : nullptr; // one owner's don't touch each other
    }

    auto* pJoint = Add<CKPxJoint>();
    (pJoint->m_pBodyA = Add<CKPxBody>())->m_pNode = AddNode();
    (pJoint->m_pBodyB = Add<CKPxBody>())->m_pNode = AddNode();
    pJoint->m_pBodyB->m_eShape = CKPxBody::Shape::Box;
}

void SeedLevel::AddCameras()
{
    auto* pLine = Add<CKLine>();
    pLine->SetPoints({{0, 0, 0}, {1, 0, 0}, {1, 0, 2}});
    auto* pChain = Add<CKSpline4L>();
    MakeChain(*pChain, *AddCurve(), 3);
    auto* pPath = Add<CKFlaggedPath>();
    pPath->m_pCurve = pLine;
    pPath->m_aFlagDistances = {0.0f, 3.0f};
    pPath->m_aFlagEvents.resize(2);
    pPath->m_RollKeys = {{0, 10.0f}, {1, -10.0f}};
    AddHero(AddNode());

    auto* pRider = m_rLevel.AddActor<CKHkShowCurveRider>();
    pRider->m_pNode = AddNode();
    pRider->m_pCurve = AddCurve();
    pRider->m_fSpeed = 9.0f;

    auto* pTravel = Add<CKCameraPath>();
    pTravel->m_pCurve = pChain;
    pTravel->m_pTargetCurve = pLine;
    pTravel->m_fSpeed = 5.0f;
    AddFixedCamera(m_rLevel, {0, 3, 0}, k_All.minimum, k_All.maximum, 0.1f);
    CKCameraSector* pSector = AddFixedCamera(m_rLevel, {0, 3, 0}, {0.5f, -5, -5}, k_All.maximum, 0.1f);
    pSector->m_apCameras = {pTravel, Add<CKCameraFollow>()};
    ++pSector->m_ui8Priority;

    auto* pBeacon = m_rLevel.AddActor<CKCameraBeacon>();
    pBeacon->m_pNode = AddNode();
    pBeacon->m_ui8BeaconFlags = CKCameraBeacon::k_Active;
    pBeacon->m_fRadius = 10.0f;
    auto* pSpot = m_rLevel.AddActor<CKHkShowQuakeSpot>();
    pSpot->m_Place = {{}, 10.0f};
    pSpot->m_pLauncher = MakeJolt(m_rLevel, 0.3f, 1.0f);
}

void SeedLevel::AddSectors()
{
    auto* pAirlock = Add<CKSas>();
    pAirlock->m_i32SectorA = 1;
    pAirlock->m_i32SectorB = 2;
    pAirlock->m_BoxA = k_All;
    for (u32 i = 0; i < 2; ++i)
    {
        CKSector& rSector = *m_rLevel.NewSector();
        rSector.m_apAirlocks = {pAirlock};
        CNode* pNode = AddNode(rSector.m_pSceneRoot);
        CGeometry* pGeometry = AddGeometry(*AddNode(pNode));
        (pGeometry->m_pMaterial = m_rLevel.New<CMaterial>())->SetGeometry(pGeometry);
        AddNode<CKBoundingSphere>(pNode)->m_ui8VolumeFlags = CKBoundingVolumeBase::k_Enabled;
        rSector.m_pMeshKlusters->m_apMeshes = {m_rLevel.New<CCollisionMeshBase>()};
        GroundMap(1, 1, 8.0f, {-4, 0, 2}).Build(*rSector.m_pMeshKlusters->m_apMeshes[0]);

        CKBeaconKluster& rBeacons = *(rSector.m_pBeaconKlusters = m_rLevel.New<CKBeaconKluster>());
        rBeacons.m_aKindIndex = {0};
        CKBeaconSet& rSet = rBeacons.m_aSets.emplace_back();
        rSet.m_ui32Count = 1;
        rSet.m_aBeacons.resize(rSet.m_ui8ElementSize);

        auto* pSteered = m_rLevel.AddActor<CKHkShowSteered>();
        pSteered->m_ui32Sector = rSector.m_ui16Index;
        pSteered->m_pNode = pNode;
    }
    AddGeometry(*AddNode());
    m_rLevel.NewGroup<CKGrpStorage>(m_rLevel.m_pActors)->AddMember(m_rLevel.New<CKHkShowSpinner>());
}

void SeedLevel::AddSounds()
{
    const std::vector<i16> aSamples = {0, 9000, 0, -9000, 0, 9000, 0, -9000};
    auto* pSound = Add<CKSound>();
    pSound->m_ui32Flags = CKSound::k_Loop;
    pSound->m_pDictionary = Add<CKSoundDictionary>();
    pSound->m_pDictionary->m_apWaves = {std::make_shared<audio::Wave>(audio::Wave{8000, 1, aSamples})};
    auto* pSource = m_rLevel.AddActor<CKHkShowSoundSource>();
    pSource->m_pNode = AddNode();
    (pSource->m_pSounds = Add<CKSoundList>())->m_apSounds = {pSound};

    constexpr char k_acWaveFile[] = "RIFF\x2C\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1F\0\0\x80\x3E\0\0\2\0\x10\0"
                                    "data\x08\0\0\0\0\0\0\x20\0\0\0\xE0";
    WriteBytes(m_rWorld.m_Folder / "TUNE.WAV", {reinterpret_cast<const u8*>(k_acWaveFile), sizeof(k_acWaveFile) - 1});
    audio::StreamFile::Write(m_rWorld.m_Folder / "TUNE.SND", 8000, 2, std::array{aSamples, aSamples});

    auto* pList = Add<CKMusicPlayList>();
    pList->m_bLoop = true;
    for (const char* szName : {"TUNE.SND", "TUNE.WAV"})
        pList->m_apTracks.emplace_back(Add<CKMusicTrack>())->m_Wave.m_sFileName = szName;
    m_rLevel.AddActor<CKHkShowMusic>()->m_pPlayList = pList;
    auto* pCrier = m_rLevel.AddActor<CKHkShowCrier>();
    pCrier->m_pNode = AddNode();
    pCrier->m_Line.m_sFileName = "TUNE.SND";
    pCrier->m_aui8Openings = {0, 255};
    pCrier->m_fFirstPause = 0.0f;
}

void SeedLevel::AddFilms()
{
    CKVideoPlayerBase* pFilm = m_rWorld.AddFilm("FILM.MKV", MakeFilm(6));
    pFilm->m_pTargetTexture = m_pTexture;
    m_rLevel.m_Contents.m_apObjects.push_back(pFilm);
    AddGeometry(*AddNode());

    auto* pSegment = Add<CKVideoSegment>();
    pSegment->m_pPlayer = pFilm;
    pSegment->m_ui32JumpFrame = 2;
    pSegment->m_ui32LoopFrame = 3;
    pSegment->m_ui32EndFrame = 5;
}

void SeedLevel::AddScreenFilms()
{
    CKVideoPlayerBase* pLoading = m_rWorld.AddFilm("LOADING.MKV", MakeFilm(3));
    pLoading->m_ui32Flags |= CKVideoPlayerBase::k_Loop;
    m_rWorld.m_GameManager.m_pDefaultLoadingVideo = m_rLevel.m_pEntry->m_pLoadingVideo = pLoading;

    auto* pOpening = m_rWorld.NewGameData<CKGameVideo>("opening");
    pOpening->m_pVideo = m_rWorld.AddFilm("OPENING.MKV", MakeFilm(2));
    pOpening->m_pVideo->m_ui32Flags |= CKVideoPlayerBase::k_MuteEffects | CKVideoPlayerBase::k_InMemory;
    pOpening->m_pOwner = m_rLevel.m_pEntry;
    m_rLevel.m_pEntry->m_Items.push_back(pOpening);
    m_rLevel.AddActor<CKHkShowOpeningFilm>()->m_pFilm = pOpening;

    CVideoManager& rFilms = *m_rLevel.m_pGraphic->m_pRenderer->m_pVideoManager;
    rFilms.m_pLinkedEffect = Add<CColorizedScreenFx>();
    m_rLevel.m_Contents.m_apObjects.insert(m_rLevel.m_Contents.m_apObjects.end(), {&rFilms, pLoading});
}

// A movie that a picture, a text and a node follow, and that calls back.
void SeedLevel::AddMovies()
{
    auto* pInterface = Add<CKFlashUI>();
    pInterface->m_pMovie = std::make_unique<gfx::Movie>();
    Clip panel = Clip(pInterface->m_pMovie->m_Stage).AddClip({0.6f, -0.5f});
    panel.AddPicture({}, {0.2f, 0.2f}, m_pTexture);
    panel.AddText("label", {}, 0.1f, 0.2f, {}, "letters");
    panel.On("", {{0.02f, {.m_fDegrees = 9.0f}}}, {{0.01f, "call"}});
    panel.GetObject().m_aScenes.back().m_bRepeat = true;

    const auto addElement = [&]<class Element>(std::vector<Element*>& a_raList, const std::string& a_sName)
    {
        a_raList.push_back(m_rLevel.New<Element>());
        a_raList.back()->m_sName = a_sName;
        return a_raList.back();
    };
    addElement(pInterface->m_apTexts, "label")->m_pTextSource = Add<CKLocTextAccessor>();
    CKFlashMessageIn* pCall = addElement(pInterface->m_apMessagesIn, "call");
    auto* pSound = m_rLevel.New<CKFlashPlaySoundEvent>();
    pSound->m_pElement = pCall;
    pCall->m_apReactions = {pSound, m_rLevel.New<CKFlashStartEventEvent>()};
    addElement(pInterface->m_apMessagesOut, "");
    CKFlashAnimation* pPlace = addElement(pInterface->m_apAnimations, "");
    pPlace->m_aEntries = {{.m_sName = panel.GetName()}};
    pInterface->m_pSector = m_rLevel.m_pLevel->GetSector(0);
    pInterface->m_apListeners = {pInterface};

    auto* pText = m_rLevel.New<CText2d>();
    pText->m_ui8Flags = CWidget2dBase::k_Visible;
    pText->m_vBox = {0.3f, 0.2f};
    pText->m_i32Font = 0;
    pText->m_pTextSource = Add<CKLocTextAccessor>();
    pText->m_pTextSource->m_apTexts = {m_rWorld.AddText({u"#$2# %n% a\\nb", u"%n%#$3#"})};
    auto* pPicture = m_rLevel.New<CBillboard2d>();
    pPicture->m_vSize = {0.1f, 0.1f};
    pPicture->SetTexture(m_pTexture);
    auto* pHotSpot = m_rLevel.New<CFlashHotSpot>();
    pHotSpot->m_pTarget = pPlace;
    pHotSpot->m_aWidgets = {{pText, {}}, {pPicture, {}}};
    pHotSpot->m_aNodes = {{AddNode(), {}}};
    pInterface->m_apHotSpots = {pHotSpot};

    CRenderer& rRenderer = *m_rLevel.m_pGraphic->m_pRenderer;
    CManager2d& rManager = *rRenderer.m_pManager2d;
    rRenderer.AddUpdateManager(rManager);
    rRenderer.m_pFlashManager->m_apUIs = {pInterface};
    m_rLevel.m_Contents.m_apObjects.push_back(rRenderer.m_pFlashManager);
    rManager.m_pSceneB = m_rLevel.New<CScene2d>();
    rManager.m_pSceneB->AddWidget(*pText);
    rManager.m_pSceneB->AddWidget(*pPicture);
    rManager.m_pMenuManager = m_rLevel.New<CMenuManager>();
    rManager.m_pMenuManager->m_pScene = m_rLevel.New<CScene2d>();

    std::vector<gfx::Font::Glyph> aGlyphs;
    rManager.m_pLetters = std::make_unique<gfx::TextureDictionary>();
    GlyphSheet("dots", {{u'a', gfx::Image(2, 2)}, {u' ', gfx::Image(1, 2)}}).AddTo(*rManager.m_pLetters, aGlyphs);
    auto pFont = std::make_unique<gfx::Font>();
    pFont->SetGlyphs(std::move(aGlyphs));
    rManager.SetFont(0, "letters", std::move(pFont));
}

void SeedLevel::AddProgress()
{
    Add<CKLocTextAccessor>()->m_apTexts = {m_rWorld.AddText({u"yes", u"oui"})};
    m_rWorld.AddProgramText(203, {u"wait", u"attendez"});
    m_rWorld.m_Texts.m_NamedValues.push_back({1, 2});

    const auto add = [&](auto* a_pItem, auto& a_rapList)
    {
        a_pItem->m_pOwner = m_rLevel.m_pEntry;
        a_rapList.push_back(a_pItem);
        m_rLevel.m_Contents.m_apObjects.push_back(a_pItem);
        return a_pItem;
    };
    CKGameLevel& rEntry = *m_rLevel.m_pEntry;
    CKGameModule* pTask = add(m_rWorld.NewGameData<CKGameModule>("task"), rEntry.m_Modules);
    pTask->m_aChanges = {{m_rLevel.m_pActors, 1, 0, 1}};
    add(m_rLevel.New<CKGameModule>(), rEntry.m_Modules);
    add(m_rWorld.NewGameData<CKGameSekens>("speech"), rEntry.m_Sekens);
    CKGameVideo* pFilm = add(m_rWorld.NewGameData<CKGameVideo>("film"), rEntry.m_Items);
    m_rLevel.AddActor<CKHkShowOpeningFilm>()->m_pFilm = pFilm;

    auto* pEvent = Add<CKComparedData>();
    pEvent->m_pTrigger = Add<CKTrigger>();
    m_rSector.m_CurrentEvents.m_apEvents.push_back(pEvent);
    m_rLevel.m_pGameManager->m_StartEvents.m_apEvents.push_back(pEvent);
    auto* pDomain = Add<CKTriggerDomain>();
    const auto addSynchro = [&](CKBaseObject* a_pSource)
    {
        auto* pSynchro = Add<CKTriggerSynchro>();
        pSynchro->m_aEntries = {{{pDomain}, 0}, {{pDomain}, 1}};
        pSynchro->m_pSource = a_pSource;
        return pSynchro;
    };
    m_rLevel.m_pLevel->m_pTriggerSynchro = addSynchro(nullptr);
    m_rLevel.m_pGameStructure->m_Synchros = {addSynchro(pTask)};
}
