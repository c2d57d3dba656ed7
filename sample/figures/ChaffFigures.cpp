#include "sample/figures/ChaffFigures.h"

#include "authoring/Cameras.h"
#include "authoring/Effects.h"
#include "authoring/Enemies.h"
#include "authoring/Lights.h"
#include "authoring/Pictures.h"
#include "authoring/Ribbons.h"
#include "authoring/Sprites.h"
#include "camera/CKCameraBeacon.h"
#include "core/CKQuaternion.h"
#include "enemies/CKEnemyResourceSet.h"
#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "render/CAnimatedClone.h"
#include "render/CAnimationDictionary.h"
#include "render/CClone.h"
#include "render/CCloneManager.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "render/CSGSectorRoot.h"
#include "render/curves/CKQuakeCpntUpdater.h"
#include "sample/figures/ChaffClips.h"
#include "sample/figures/ChaffMeshes.h"
#include "sample/figures/HeroEffects.h"

using namespace figure;

namespace
{
// His hot spots, by number; things that he wears and holds have theirs after these.
struct Spot
{
    u32 m_ui32Number;
    Bone m_eBone;
    CKVector3 m_vPlace;
};
constexpr CKVector3 k_vCrown = {0, 0.4f, 0}, k_vFoot = {0, -0.78f, 0};
constexpr Spot k_aSpots[] = {
    {1, k_Chest, {0, 0.15f, 0}}, {4, k_RightHand, {0, -0.2f, 0}}, {6, k_Chest, {0, 0, 0.35f}}, {7, k_Head, k_vCrown},
    {8, k_Pelvis, k_vFoot},      {10, k_Chest, {0, 0.2f, -0.2f}}, {11, k_Pelvis, k_vFoot},     {12, k_Head, k_vCrown},
    {13, k_Pelvis, k_vFoot},     {14, k_Head, k_vCrown},          {15, k_Chest, {0, 0.2f, 0}}, {16, k_Pelvis, k_vFoot},
    {17, k_Head, k_vCrown},      {18, k_Chest, {0, 0.2f, -0.2f}}};
constexpr std::size_t k_SpotCount = 19;

CSGHotSpot* AddSpot(SampleLevel& a_rLevel, CNode& a_rModel, Bone a_eBone, const CKVector3& a_vPlace)
{
    auto* pSpot = a_rLevel.New<CSGHotSpot>();
    pSpot->m_pOwner = &a_rModel;
    pSpot->m_ui8Bone = a_eBone;
    pSpot->m_vPosition = a_vPlace;
    return pSpot;
}
// He plays them himself.
void ConnectClips(SampleLevel& a_rLevel, CAnimatedClone& a_rModel)
{
    auto& rBlender = *a_rLevel.New<CKBlenderController>();
    rBlender.m_pChildA = NewClipPlayer(a_rLevel, k_BoneCount);
    rBlender.m_pChildB = NewClipPlayer(a_rLevel, k_BoneCount);
    rBlender.m_pChildA->m_pNext = rBlender.m_pChildB->m_pNext = &rBlender;
    rBlender.m_ui8NodeCount = k_BoneCount;
    rBlender.m_aNodeMask = a_rModel.m_FullNodeMask = CNodeMask::Range(0, k_BoneCount);
    for (CAnimControllerBase* pController :
         {rBlender.m_pChildA, rBlender.m_pChildB, static_cast<CAnimControllerBase*>(&rBlender)})
        pController->m_pOwner = &a_rModel;
    a_rModel.SetController(&rBlender);
}
} // namespace

ChaffMaker::ChaffMaker(SampleLevel& a_rLevel, Sounds& a_rSounds)
    : m_rLevel(a_rLevel)
    , m_rSounds(a_rSounds)
    , m_pLamp(a_rLevel.AddTexture("lamp", PaintGrain({245, 245, 245, 255}, 0.1f, 16)))
    , m_pShadow(a_rLevel.New<CKShadowCpnt>())
    , m_pShake(MakeShake(a_rLevel, 0.6f, 0.08f, 9.0f))
    , m_pBlow(AddBlow(a_rLevel, a_rSounds, {238, 202, 104, 255}))
    , m_pStraw(AddStrawBurst(a_rLevel, a_rSounds))
{
    m_pShadow->m_fWidth = m_pShadow->m_fLength = 1.0f;
    m_pShadow->m_Colour.a = 150;
    AddRibbons();
    // Guards, warns, warns for the last time, is dizzy, nothing, is in the hands of somebody in power.
    m_apBursts = {AddBurst({1.0f, 0.9f, 0.6f}, 0.1f, 3.0f, 8),
                  AddBurst({1.0f, 0.72f, 0.16f}, 0.26f, 2.4f, 8), // to be read from ten metres
                  AddBurst({1.0f, 0.2f, 0.1f}, 0.36f, 3.0f, 12),
                  AddBurst({1.0f, 0.95f, 0.5f}, 0.12f, 2.0f, 10),
                  nullptr,
                  AddBurst({1.0f, 0.5f, 0.15f}, 0.14f, 1.0f, 2)};
    m_pSplinters = AddBurst({0.72f, 0.44f, 0.2f}, 0.24f, 3.4f, 14);
    if (CLightSet*& rpLights = GetCloneManager(a_rLevel).m_pOwnerLink; !rpLights)
        rpLights = AddLightSet(a_rLevel);
}

// Each shows twelve enemies at once.
void ChaffMaker::AddRibbons()
{
    constexpr u32 k_ui32Pairs = 20, k_ui32Ribbons = 12;
    constexpr CKColour k_aColours[] = {{255, 240, 190, 200}, {255, 226, 140, 120}, {255, 226, 140, 180}};
    for (const CKColour colour : k_aColours)
    {
        const std::vector<u32> aui32Pairs(k_ui32Ribbons, k_ui32Pairs);
        auto* pNode = m_apRibbons.emplace_back(m_rLevel.New<CTrailNodeFx>());
        pNode->m_pFirstGeometry =
            AddFxGeometry(m_rLevel, {.m_pMesh = MakeFadingRibbons(aui32Pairs, RibbonOrder::EdgeByEdge, colour),
                                     .m_pTexture = m_rLevel.AddTexture("ribbon", PaintRibbon()),
                                     .m_eDrawMode = CDrawMode::Blended});
        m_rLevel.m_pLevel->GetSector(0)->m_pSceneRoot->AddChild(*pNode);
        pNode->SetFlags(CTrailNodeFx::k_FixedPoints, true);
        for (u32 i = 0; i < k_ui32Ribbons; ++i)
        {
            CTrailNodeFx::Trail& rTrail = pNode->m_aTrails.emplace_back();
            rTrail.m_ui32HistoryLength = 12;
            rTrail.m_ui32VertexCount = 2 * k_ui32Pairs;
        }
    }
}

CParticlesNodeFx* ChaffMaker::AddBurst(CKVector3 a_vColour, f32 a_fSize, f32 a_fSpeed, u8 a_ui8Count)
{
    constexpr f32 k_fLife = 0.4f;
    auto pEmitter = std::make_unique<gfx::Emitter>(80);
    pEmitter->m_fLife = k_fLife;
    pEmitter->m_fLifeVariation = 0.1f;
    pEmitter->m_vBox = {0.3f, 0.1f, 0.3f};
    pEmitter->m_fSpeed = a_fSpeed;
    pEmitter->m_fSpeedVariation = 0.4f * a_fSpeed;
    pEmitter->m_vDirectionVariation = {1.0f, 0.3f, 1.0f};
    pEmitter->m_StartColour = {a_vColour.x, a_vColour.y, a_vColour.z, 0.95f};
    pEmitter->m_EndColour = {a_vColour.x, a_vColour.y, a_vColour.z, 0.0f};
    const CKVector2 vSize = CKVector2{1, 1} * a_fSize;
    pEmitter->m_Sizes = {vSize, vSize * 0.3f, vSize * 0.4f, {}};
    CParticlesNodeFx* pNode = AddBurstSource(m_rLevel, std::move(pEmitter), m_rLevel.AddTexture("drop", PaintDrop()))
                                  ->m_pTarget->m_pParticleNode;
    pNode->m_ui8PerEmission = a_ui8Count;
    return pNode;
}

const ChaffMaker::Type& ChaffMaker::GetType(u8 a_ui8Type)
{
    const auto [found, bNew] = m_aTypes.try_emplace(a_ui8Type);
    Type& rType = found->second;
    if (!bNew)
        return rType;
    ChaffClips clips = MakeChaffClips(a_ui8Type);
    const std::vector<u32> aui32Clips = AddClips(m_rLevel, clips.m_aClips);
    rType.m_pClips = m_rLevel.New<CAnimationDictionary>();
    rType.m_pClips->m_ui32Rows = static_cast<u32>(clips.m_aui32Rows.size());
    for (const u32 clip : clips.m_aui32Rows)
        rType.m_pClips->m_aui32References.push_back(aui32Clips[clip]);
    rType.m_Body.m_aBones = MakeSkeleton();
    rType.m_Body.m_ui32Value = m_bGiveWay ? u32(gfx::InstanceSet::Instance::k_GivesWay) : 0;
    AddCloneElement(m_rLevel, rType.m_Body, MakeChaffBody(m_pLamp, m_Coat));
    for (const ChaffThing& rThing : MakeChaffThings(a_ui8Type))
        AddCloneElement(m_rLevel, rType.m_aParts.emplace_back(CloneModel{.m_ui32Value = rType.m_Body.m_ui32Value}),
                        rThing.m_pMesh);
    return rType;
}

CKHkQ4Enemy& ChaffMaker::Add(u8 a_ui8Type)
{
    using Code = CKEnemyAttachCode;
    constexpr f32 k_fDrawsTheView = 7.0f; // who winds up nearer than that
    const Type& rType = GetType(a_ui8Type);
    CKHkQ4Enemy& rEnemy = AddEnemy(m_rLevel, a_ui8Type);
    auto& rSet = *m_rLevel.New<CKEnemyResourceSet>();
    rEnemy.m_apResourceSets = {&rSet};
    auto& rModel = *AddClone<CAnimatedClone>(m_rLevel, *rEnemy.m_pNode, rType.m_Body, {});
    ConnectClips(m_rLevel, rModel);
    rSet.m_apModels = {&rModel};
    rSet.m_apClips = {rType.m_pClips};
    rEnemy.m_aModelCodes = {{Code::k_Enemy}};

    rSet.m_apHotSpots.resize(k_SpotCount);
    for (const auto& [number, eBone, vPlace] : k_aSpots)
        rSet.m_apHotSpots[number] = AddSpot(m_rLevel, rModel, eBone, vPlace);
    const std::vector<ChaffThing> aThings = MakeChaffThings(a_ui8Type);
    for (std::size_t i = 0; i < aThings.size(); ++i)
    {
        rEnemy.m_aPartCodes.push_back({Code::k_HotSpot, static_cast<u8>(rSet.m_apHotSpots.size())});
        CSGHotSpot* pSpot =
            rSet.m_apHotSpots.emplace_back(AddSpot(m_rLevel, rModel, aThings[i].m_eBone, aThings[i].m_vPlace));
        QuatFromEulerDegrees(pSpot->m_qRotation, {aThings[i].m_fTilt, 0, 0});
        rSet.m_apNodes.push_back(AddClone<CClone>(m_rLevel, *rEnemy.m_pNode, rType.m_aParts[i], {}));
    }
    rSet.m_pSounds = m_rSounds.AddChaffVoice(a_ui8Type);

    const bool bLifted = a_ui8Type != CKHkQ4Enemy::k_Thrower; // the others only fly off
    for (CTrailNodeFx* pRibbon : std::span(m_apRibbons).first(bLifted ? m_apRibbons.size() : 1))
        rEnemy.m_aTrails.push_back({pRibbon});
    for (CParticlesNodeFx* pBurst : m_apBursts)
        rEnemy.m_aParticles.push_back({pBurst});
    if (a_ui8Type == CKHkQ4Enemy::k_Barrel || a_ui8Type == CKHkQ4Enemy::k_LargeBarrel) // each blow costs it some wood
        rEnemy.m_aParticles.front() = {m_pSplinters};
    rEnemy.m_pShadow = m_pShadow;
    rEnemy.m_pTintTexture = m_pLamp;
    rEnemy.m_pQuake = m_rLevel.New<CKQuakeCpntUpdater>();
    rEnemy.m_pQuake->m_pQuake = m_pShake;
    rEnemy.m_pBeacon = m_rLevel.AddActor<CKCameraBeacon>();
    rEnemy.m_pBeacon->m_fRadius = k_fDrawsTheView;
    rEnemy.m_pBeacon->m_pNode = m_rLevel.New<CNode>();
    m_rLevel.m_pSceneRoot->AddChild(*rEnemy.m_pBeacon->m_pNode);
    return rEnemy;
}

CKQ4EnemyCpnt& ChaffMaker::AddTuning(u8 a_ui8Type, u32 a_ui32Variant, bool a_bAttacks)
{
    constexpr f32 k_fDropArc = 3.0f; // he is thrown up from over a hero's head
    CKQ4EnemyCpnt& rTuning = AddEnemyTuning(m_rLevel, a_ui8Type, a_ui32Variant, a_bAttacks);
    rTuning.m_Drop.m_fHeight = k_fDropArc;
    rTuning.m_pHitEffect = m_pBlow;
    rTuning.m_pTrailEffect = rTuning.m_pVanishEffect = rTuning.m_pGuardBreakEffect = rTuning.m_pLandingEffect =
        m_pStraw;
    return rTuning;
}
