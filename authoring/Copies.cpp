#include "authoring/Copies.h"

#include "render/CAnimatedClone.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CAnimationManager.h"
#include "render/CClone.h"
#include "render/CCloneManager.h"
#include "render/CGeometry.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CKGraphic.h"
#include "render/CKSpawnPool.h"
#include "render/CKSpawnPoolParams.h"
#include "render/CRenderer.h"
#include "render/CSectorAnimation.h"
#include "render/CSkinGeometry.h"
#include "render/CSpawnManager.h"
#include "render/CSpawnNode.h"
#include "render/CSpawnPoolRenderParam.h"
#include "render/curves/CKQuakeCpntUpdater.h"

CCloneManager& GetCloneManager(CKLevelDraft& a_rLevel)
{
    CRenderer& rRenderer = *a_rLevel.m_pGraphic->m_pRenderer;
    CCloneManager& rManager = *rRenderer.m_pCloneManager;
    rRenderer.AddUpdateManager(rManager);
    if (!rManager.m_pInstanceSet)
        rManager.m_pInstanceSet = std::make_unique<gfx::InstanceSet>();
    return rManager;
}

void AddCloneElement(CKLevelDraft& a_rLevel, CloneModel& a_rModel, gfx::Ref<gfx::Mesh> a_pMesh)
{
    auto& raElements = GetCloneManager(a_rLevel).m_pInstanceSet->m_aElements;
    const CKSphere sphere = a_pMesh->ComputeSphere();
    a_rModel.m_Sphere = a_rModel.m_aui16Elements.empty() ? sphere : EncloseSpheres(a_rModel.m_Sphere, sphere);
    a_rModel.m_aui16Elements.push_back(u16(raElements.size()));
    raElements.emplace_back(std::make_unique<gfx::Atomic>())->m_pMesh = std::move(a_pMesh);
}

void AddClone(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, const CloneModel& a_rModel, CNode& a_rClone,
              const CKVector3& a_vPlace)
{
    a_rClone.SetPosition(a_vPlace);
    a_rParent.AddChild(a_rClone);
    CCloneBinding::Find(&a_rClone)->m_ui32CloneValue = a_rModel.m_ui32Value;
    CCloneManager& rManager = GetCloneManager(a_rLevel);
    rManager.m_aClones.push_back(&a_rClone);
    gfx::InstanceSet::Instance& rInstance = rManager.m_pInstanceSet->m_aInstances.emplace_back();
    rInstance.m_aui16Elements = a_rModel.m_aui16Elements;
    rInstance.m_Sphere = a_rModel.m_Sphere;
    if (!a_rModel.m_aBones.empty())
        rInstance.m_pFrame = gfx::Hierarchy::CreateFrame(a_rModel.m_aBones);
}

std::vector<u32> AddClips(CKLevelDraft& a_rLevel, std::span<gfx::Clip> a_aClips)
{
    constexpr u32 k_ui32Bank = 0;
    CAnimationManager& rManager = *a_rLevel.m_pGraphic->m_pAnimationManager;
    if (rManager.m_apDictionaries.empty())
    {
        rManager.m_apDictionaries.push_back(a_rLevel.New<CSectorAnimation>());
        a_rLevel.m_Contents.m_apObjects.push_back(&rManager);
    }
    auto& rapClips = rManager.m_apDictionaries[k_ui32Bank]->m_apAnimations;
    std::vector<u32> aui32References;
    for (gfx::Clip& rClip : a_aClips)
    {
        aui32References.push_back(CAnimationManager::MakeReference(k_ui32Bank, u32(rapClips.size())));
        rapClips.push_back(std::make_unique<gfx::Clip>(std::move(rClip)));
    }
    return aui32References;
}

u32 AddLoneClip(CKLevelDraft& a_rLevel, gfx::Clip a_Clip)
{
    return AddClips(a_rLevel, {&a_Clip, 1}).front();
}

CKAnmKeyFrameController* NewClipPlayer(CKLevelDraft& a_rLevel, std::size_t a_BoneCount)
{
    auto* pController = a_rLevel.New<CKAnmKeyFrameController>();
    pController->m_ui8NodeCount = u8(a_BoneCount);
    pController->m_aNodeMask = CNodeMask::Range(0, u32(a_BoneCount));
    return pController;
}

void PlayForEver(CAnimatedNode& a_rNode, CKAnmKeyFrameController* a_pController, u32 a_ui32Clip)
{
    a_rNode.SetFlags(CAnimatedNode::k_SelfAnimated | CAnimatedNode::k_SingleController, true);
    a_rNode.m_ui32DefaultAnimation = a_ui32Clip;
    a_rNode.m_pController = a_pController;
    a_pController->m_pOwner = &a_rNode;
}

void ConnectPlayer(CKLevelDraft& a_rLevel, CAnimatedNode& a_rNode)
{
    CKAnmKeyFrameController* pPlayer = NewClipPlayer(a_rLevel, a_rNode.m_pHierarchy->GetNodeCount());
    pPlayer->m_pOwner = &a_rNode;
    a_rNode.SetController(pPlayer);
    a_rNode.SetFlags(CAnimatedNode::k_SingleController, true);
}

CAnimationDictionary* AddDictionary(CKLevelDraft& a_rLevel, std::vector<gfx::Clip> a_aClips, u32 a_ui32Columns)
{
    auto* pClips = a_rLevel.New<CAnimationDictionary>();
    pClips->m_ui32Rows = u32(a_aClips.size()) / a_ui32Columns;
    pClips->m_ui32Columns = a_ui32Columns;
    pClips->m_aui32References = AddClips(a_rLevel, a_aClips);
    return pClips;
}

void ConnectBlender(CAnimatedNode& a_rNode, CKBlenderController& a_rBlender, CKAnmKeyFrameController& a_rA,
                    CKAnmKeyFrameController& a_rB)
{
    // A clone gets its skeleton later; then the players know how many bones it has.
    const u8 ui8Bones = a_rNode.m_pHierarchy ? u8(a_rNode.m_pHierarchy->GetNodeCount()) : a_rA.m_ui8NodeCount;
    a_rNode.m_FullNodeMask = CNodeMask::Range(0, ui8Bones);
    a_rBlender.m_pChildA = &a_rA;
    a_rBlender.m_pChildB = &a_rB;
    a_rA.m_pNext = a_rB.m_pNext = &a_rBlender;
    for (CAnimControllerBase* pController : std::array<CAnimControllerBase*, 3>{&a_rBlender, &a_rA, &a_rB})
    {
        pController->m_pOwner = &a_rNode;
        pController->m_ui8NodeCount = ui8Bones;
        pController->m_aNodeMask = a_rNode.m_FullNodeMask;
    }
    a_rNode.SetFlags(CAnimatedNode::k_BlendDriver, true);
    a_rNode.SetController(&a_rBlender);
    a_rNode.m_BlendDriver.Init(&a_rBlender);
}

CKSpawnPool* AddSpawnPool(CKLevelDraft& a_rLevel, f32 a_fFadeDistance, f32 a_fMaxDistance)
{
    auto* pPool = a_rLevel.New<CKSpawnPool>();
    pPool->m_apReactions = {a_rLevel.New<CKSpawnPoolParams>()};
    pPool->m_apDistances = {a_rLevel.New<CSpawnPoolRenderParam>()};
    pPool->m_apDistances[0]->m_fFadeDistanceSq = a_fFadeDistance * a_fFadeDistance;
    pPool->m_apDistances[0]->m_fMaxDistanceSq = a_fMaxDistance * a_fMaxDistance;
    CRenderer& rRenderer = *a_rLevel.m_pGraphic->m_pRenderer;
    rRenderer.m_pSpawnManager->m_apPools.push_back(pPool);
    rRenderer.AddUpdateManager(*rRenderer.m_pSpawnManager);
    return pPool;
}

void AddSway(CKLevelDraft& a_rLevel, CKSpawnPool& a_rPool, f32 a_fDegrees, f32 a_fPeriod, bool a_bContinuous,
             u32 a_ui32Slots)
{
    constexpr u32 k_ui32TurnAboutRight = 1 << 3;
    auto* pCurve = a_rLevel.New<CKSinCurve2DCpnt>();
    pCurve->m_fDuration = a_fPeriod;
    pCurve->m_fFrequency = 1.0f / a_fPeriod;
    pCurve->m_fAmplitude = a_fDegrees;
    pCurve->m_FrequencyKeys.m_aKeys = pCurve->m_AmplitudeKeys.m_aKeys = {{0.0f, 1.0f}};
    auto* pQuake = a_rLevel.New<CKQuakeCpnt>();
    pQuake->m_fDuration = a_fPeriod;
    pQuake->m_aEntries = {{pCurve, k_ui32TurnAboutRight, {0, 1, 0, 0}}};

    CKSpawnPoolParams& rReaction = *a_rPool.m_apReactions[0];
    rReaction.m_ui32Flags = CKSpawnPoolParams::k_Reacts | (a_bContinuous ? u32(CKSpawnPoolParams::k_Continuous) : 0);
    rReaction.m_aSlots.resize(a_ui32Slots);
    for (CKSpawnPoolParams::Slot& rSlot : rReaction.m_aSlots)
    {
        rSlot.m_pUpdater = a_rLevel.New<CKQuakeCpntUpdater>();
        rSlot.m_pUpdater->m_pQuake = pQuake;
    }
}

void AddSpawnNode(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, CKSpawnPool& a_rPool, CGeometry& a_rModel,
                  CNode& a_rNode, CSpawnBinding& a_rBinding, const CKVector3& a_vPlace)
{
    a_rNode.SetPosition(a_vPlace);
    a_rParent.AddChild(a_rNode);
    CGeometry* pGeometry = IsA<CSkinGeometry>(&a_rModel) ? a_rLevel.New<CSkinGeometry>() : a_rLevel.New<CGeometry>();
    pGeometry->m_pSharedGeometry = &a_rModel;
    pGeometry->m_ui32RenderFlags = a_rModel.m_ui32RenderFlags;
    pGeometry->m_Color = a_rModel.m_Color;
    pGeometry->m_pMaterial = a_rModel.m_pMaterial;
    a_rNode.m_pFirstGeometry = pGeometry;

    const CKSphere& rSphere = a_rModel.m_pAtomic->m_Sphere;
    a_rBinding.m_pSpawnPool = &a_rPool;
    a_rBinding.m_LocalSphere = rSphere;
    a_rBinding.m_WorldSphere = {a_vPlace + rSphere.centre, rSphere.radius};
    SetBoxFromCentre(a_rBinding.m_TouchBox, a_vPlace, CKVector3{1, 1, 1} * rSphere.radius);
}
