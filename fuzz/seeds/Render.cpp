// Scenery: materials, figures and copies.

#include "authoring/Copies.h"
#include "authoring/Lights.h"
#include "fuzz/SeedLevel.h"
#include "hero/CKHkQ4Hero.h"
#include "render/CAnimatedClone.h"
#include "render/CAnimationDictionary.h"
#include "render/CBackgroundManager.h"
#include "render/CClone.h"
#include "render/CKAnimatedChain.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CKGraphic.h"
#include "render/CKIKChain.h"
#include "render/CKSpawnPool.h"
#include "render/CKSpawnPoolParams.h"
#include "render/CLightSet.h"
#include "render/CMaterial.h"
#include "render/CMultiGeometryBasic.h"
#include "render/CRasterManager.h"
#include "render/CRenderer.h"
#include "render/CSGAnchor.h"
#include "render/CSGBkgRootNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGLight.h"
#include "render/CSpawnAnimatedNode.h"
#include "render/CSpawnManager.h"
#include "render/CSpawnNode.h"
#include "render/CTextureDictionary.h"
#include "render/CZoneNode.h"
#include "showcase/CKHkShowCloneColours.h"
#include "showcase/CKHkShowGait.h"

namespace
{
gfx::Clip MakeClip(std::size_t a_BoneCount)
{
    gfx::Clip clip;
    clip.m_fDuration = 0.2f;
    clip.m_aTracks.assign(a_BoneCount, {{0.0f, {}}, {clip.m_fDuration, {{}, {0, 1, 0}}}});
    clip.m_fRadius = 2.0f;
    return clip;
}

class RenderSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddMaterials();
    void AddFigure();
    void AddCopies();
};
const SeedScene s_aScenes[] = {
    {"materials", &RenderSeeds::AddMaterials},
    {"figure", &RenderSeeds::AddFigure},
    {"copies", &RenderSeeds::AddCopies},
};

void RenderSeeds::AddMaterials()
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

void RenderSeeds::AddFigure()
{
    const u32 ui32Clip = AddLoneClip(m_rLevel, MakeClip(k_aBones.size()));
    auto* pFigure = AddSkinnedNode<CAnimatedNode>();
    ConnectBlender(*pFigure, *Add<CKBlenderController>(), *Add<CKAnmKeyFrameController>(),
                   *Add<CKAnmKeyFrameController>());
    auto* pLoad = AddSkinnedNode<CAnimatedNode>();
    PlayForEver(*pLoad, NewClipPlayer(m_rLevel, k_aBones.size()), ui32Clip);
    pFigure->AttachToBone(1, *pLoad);
    AddNode(pLoad);

    auto* pGait = m_rLevel.AddActor<CKHkShowGait>();
    pGait->m_pNode = AddHero(*pFigure).m_pNode;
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

void RenderSeeds::AddCopies()
{
    const u32 ui32Clip = AddLoneClip(m_rLevel, MakeClip(k_aBones.size()));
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
    m_rLevel.m_pGraphic->m_pRenderer->m_pSpawnManager->m_aTouchers = {{AddHero(*AddNode()).m_pNode}};
}
} // namespace
