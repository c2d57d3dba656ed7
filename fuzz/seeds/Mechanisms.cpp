// Mechanisms, each with all that it can know, and a hero who stands on them.

#include "authoring/CableCars.h"
#include "authoring/Offers.h"
#include "authoring/PathMap.h"
#include "authoring/SavePoints.h"
#include "authoring/Scripts.h"
#include "camera/CKCameraFollow.h"
#include "engine/CKMessages.h"
#include "engine/CKSector.h"
#include "fuzz/SeedLevel.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "input/CKVibrationData.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "levelobjects/CKHkQ4StepPlatformAirlock.h"
#include "levelobjects/CKHkRollingBarrel.h"
#include "levelobjects/CKHkSavePoint.h"
#include "levelobjects/CKHkTelepherTowed.h"
#include "levelobjects/CKRollingBarrelPool.h"
#include "levelobjects/CKSavePointCpnt.h"
#include "levelobjects/CKTelepherTowedCpnt.h"
#include "mechanisms/CKCrumblyZoneCpnt.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkBar.h"
#include "mechanisms/CKHkButterflyBridge.h"
#include "mechanisms/CKHkCrumblyZoneAnimated.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkFoldawayBridge.h"
#include "mechanisms/CKHkHeroBall.h"
#include "mechanisms/CKHkLedge.h"
#include "mechanisms/CKHkMoss.h"
#include "mechanisms/CKHkPlatform.h"
#include "mechanisms/CKHkPressionStone.h"
#include "mechanisms/CKHkPressionStoneGroup.h"
#include "mechanisms/CKHkPushKillObject.h"
#include "mechanisms/push/CKHkPushObstacle.h"
#include "mechanisms/push/CKHkPushStackType1.h"
#include "mechanisms/push/CKHkPushStackType2.h"
#include "render/CAnimatedNode.h"
#include "render/CKFlaggedPath.h"
#include "render/CKOBB.h"
#include "render/CKSpline4.h"
#include "render/CSGHotSpot.h"
#include "render/curves/CKQuakeCpntUpdater.h"
#include "world/CDynamicGround.h"
#include "world/CKMeshKluster.h"
#include "world/CKVolumeMask.h"

namespace
{
class MecaSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddDoor();
    void AddPlatform();
    void AddPlates();
    void AddCrumblingZones();
    void AddLedgeAndMoss();
    void AddBridges();
    void AddRope();
    void AddCableCar();
    void AddBalance();
    void AddBlocks();
    void AddLamp();
    void AddBarrels();
    void AddSaw();
    void AddCart();

private:
    CKHkPushStackType2& AddHungryBlock();
    CDynamicGround* AddTop(CNode& a_rNode)
    {
        auto* pTop = m_rLevel.New<CDynamicGround>();
        pTop->m_aVertices = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}};
        pTop->m_aTriangles = {{0, 1, 2}};
        pTop->BuildIndex();
        pTop->Follow(&a_rNode);
        m_rSector.m_pMeshKlusters->m_apMeshes.push_back(pTop);
        return pTop;
    }
};
const SeedScene s_aScenes[] = {
    {"door", &MecaSeeds::AddDoor},
    {"platform", &MecaSeeds::AddPlatform},
    {"plates", &MecaSeeds::AddPlates},
    {"crumbling zones", &MecaSeeds::AddCrumblingZones},
    {"ledge and moss", &MecaSeeds::AddLedgeAndMoss},
    {"bridges", &MecaSeeds::AddBridges},
    {"rope", &MecaSeeds::AddRope},
    {"cable car", &MecaSeeds::AddCableCar},
    {"balance", &MecaSeeds::AddBalance},
    {"blocks", &MecaSeeds::AddBlocks},
    {"lamp", &MecaSeeds::AddLamp},
    {"barrels", &MecaSeeds::AddBarrels},
    {"saw", &MecaSeeds::AddSaw},
    {"cart", &MecaSeeds::AddCart},
};

void MecaSeeds::AddDoor()
{
    AddHero(*AddNode());
    PathMap paths(m_rLevel);
    paths.AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rDoor = *m_rLevel.AddMeca<CKHkDoor>();
    rDoor.m_pNode = AddNode();
    rDoor.m_pLeaf2 = AddNode();
    rDoor.m_pMesh = AddTop(*AddNode());
    rDoor.m_pPathNodeA = m_rLevel.GetService<CKSrvPathFinding>()->m_apNodes[0];
    rDoor.m_pMoveFxData = Add<CKParticlesEffectFxData>();
    rDoor.m_ui32Flags |= CKHkDoor::k_Automatic;
    Scripts scripts(m_rLevel);
    rDoor.m_apZonesA = {&scripts.AddZone(k_All)};
    rDoor.m_apZonesB = {&scripts.AddZone(CKSphere{k_vInView, 2.0f})};
    scripts.AddTrigger(scripts.AddDomain()).When(rDoor.m_evOpened).Send(rDoor, CKHkDoor::k_MsgClose);
}

void MecaSeeds::AddPlatform()
{
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rPlatform = *m_rLevel.AddMeca<CKHkPlatform>();
    rPlatform.m_pNode = AddNode();
    rPlatform.m_apMeshes = {AddTop(*rPlatform.m_pNode)};
    rPlatform.m_pPath = AddCurve();
    rPlatform.m_fLength = rPlatform.m_pPath->GetLength();
    rPlatform.m_fEndPause = 0.0f;
    rPlatform.m_ui32Flags |= CKHkPlatform::k_FollowsGround | CKHkPlatform::k_TurnsAlongPath |
                             CKHkPlatform::k_TiltsAboutA | CKHkPlatform::k_TiltsAboutB |
                             CKHkPlatform::k_HoldsFollowers | CKHkPlatform::k_HasPath | CKHkPlatform::k_BlocksAtFirst;
    rPlatform.SetModes(CKHkPlatform::Mode::BackAndForth, CKHkPlatform::Mode::Loop);
}

void MecaSeeds::AddPlates()
{
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rGroup = *m_rLevel.AddMeca<CKHkPressionStoneGroup>();
    rGroup.m_eMode = CKHkPressionStoneGroup::Mode::SendsFollowers;
    rGroup.m_bRepeats = rGroup.m_bFreesWhenDone = true;
    rGroup.m_ui8Options = CKHkPressionStoneGroup::k_SendsToSleep;
    for (u32 i = 0; i < 2; ++i)
    {
        auto& rStone = *m_rLevel.AddMeca<CKHkPressionStone>();
        rStone.m_pNode = AddNode();
        rStone.m_pButtonNode = AddNode(rStone.m_pNode);
        rStone.m_apKeyObjects[0] = AddTop(*rStone.m_pButtonNode);
        rStone.m_pFxNode = AddNode<CParticlesNodeFx>();
        rStone.m_apHotSpots = {Add<CSGHotSpot>()};
        rStone.m_fEffectInterval = 0.05f;
        rStone.m_ui32Flags |= CKHkPressionStone::k_SpringsBack | CKHkPressionStone::k_FeelsHeroes |
                              CKHkPressionStone::k_FeelsThings | CKHkPressionStone::k_BlocksCells |
                              CKHkPressionStone::k_HandsControlOver;
        rGroup.m_apStones.push_back(&rStone);
    }
}

void MecaSeeds::AddCrumblingZones()
{
    using Zone = CKHkCrumblyZone;
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rPool = *Add<CKCrumblyZoneCpnt>();
    rPool.m_pEntries = {{AddNode<CParticlesNodeFx>()}};
    m_rLevel.m_pMecas->m_apCpnts.push_back(&rPool);
    Zone* const apZones[] = {m_rLevel.AddMeca<Zone>(), m_rLevel.AddMeca<CKHkCrumblyZoneAnimated>()};
    for (Zone* pZone : apZones)
    {
        pZone->m_pNode = AddNode();
        pZone->m_pIntactNode = AddNode();
        pZone->m_pCrumbledNode = AddNode();
        pZone->m_pIntactMesh = AddTop(*pZone->m_pIntactNode);
        pZone->m_lCrumbledMeshes = {AddTop(*pZone->m_pCrumbledNode)};
        pZone->m_pQuake = Add<CKQuakeCpntUpdater>();
        pZone->m_pDustPool = &rPool;
        pZone->m_ppLinkedZones = {apZones[0], apZones[1]};
        pZone->m_aTargetVolumes.resize(1);
        pZone->m_aTargetVolumes[0].m_pVolume = AddNode<CKOBB>();
        pZone->m_aHotSpotLaunches = {{0, Add<CSGHotSpot>()}};
        pZone->m_ui32Options = Zone::k_ShakesWhileStoodOn | Zone::k_BlocksPaths | Zone::k_LinksRearm |
                               Zone::k_LinksShake | Zone::k_ShakeShines;
        pZone->m_ui32Flags |= Zone::k_PooledDust << Zone::k_ui32CrumbleDustShift | 1 << Zone::k_ui32DebrisShift;
    }
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(apZones[0]->m_evShaken).Send(*apZones[0], Zone::k_MsgCrumble);
    scripts.AddTrigger(scripts.AddDomain()).When(apZones[0]->m_evCrumbled).Send(*apZones[1], Zone::k_MsgRearm);
}

void MecaSeeds::AddLedgeAndMoss()
{
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rLedge = *m_rLevel.AddMeca<CKHkLedge>();
    rLedge.m_pNode = AddNode();
    rLedge.m_pVisual = AddNode(rLedge.m_pNode);
    rLedge.m_pMesh = AddTop(*rLedge.m_pNode);
    rLedge.m_pVibration = Add<CKVibrationData>();
    rLedge.m_pShakeFxData = Add<CKParticlesEffectFxData>();
    rLedge.m_fShakeTime = rLedge.m_fReturnDelay = 0.05f;
    rLedge.m_ui32Flags |= CKHkLedge::k_FeetCount;
    auto& rMoss = *m_rLevel.AddMeca<CKHkQ4Moss>();
    rMoss.m_pNode = AddNode();
    rMoss.m_pVolume = AddNode<CKOBB>();
    rMoss.m_pWalkMesh = AddTop(*rMoss.m_pNode);
    rMoss.m_pTouchFx = rMoss.m_pAmbientFx = AddNode<CParticlesNodeFx>();
    rMoss.m_fBlockHalfRight = rMoss.m_fBlockHalfAt = 1.0f;
}

void MecaSeeds::AddBridges()
{
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    for (CKHkBridgeBase* pBridge : {static_cast<CKHkBridgeBase*>(m_rLevel.AddMeca<CKHkButterflyBridge>()),
                                    static_cast<CKHkBridgeBase*>(m_rLevel.AddMeca<CKHkFoldawayBridge>())})
    {
        pBridge->m_pNode = AddNode();
        for (u32 i = 0; i < 2; ++i)
        {
            CNode* pNode = AddNode(pBridge->m_pNode);
            pBridge->m_aSegments.push_back({AddTop(*pNode), pNode});
            pBridge->m_aParts.push_back({AddTop(*pNode), AddNode(pNode)});
        }
        pBridge->m_fSlideSpeed = pBridge->m_fSlideAcceleration = 100.0f;
        pBridge->m_bNotifyHeroes = true;
        pBridge->m_apPathLinks[1] = m_rLevel.GetService<CKSrvPathFinding>()->m_apNodes[0];
        Scripts scripts(m_rLevel);
        CKTriggerDomain& rDomain = scripts.AddDomain();
        scripts.AddTrigger(rDomain).Send(*pBridge, CKHkBridgeBase::k_MsgExtend);
        scripts.AddTrigger(rDomain).When(pBridge->m_evExtended).Send(*pBridge, CKHkBridgeBase::k_MsgRetract);
    }
}

void MecaSeeds::AddRope()
{
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rBar = *m_rLevel.AddMeca<CKHkBar>();
    rBar.m_pNode = AddNode();
    rBar.m_pFrameNode = AddNode();
    rBar.m_pRopeNode = AddNode();
    rBar.m_pHandleNode = AddNode();
    rBar.m_pAnchor = Add<CSGHotSpot>();
    rBar.m_pAnchor->m_pOwner = rBar.m_pFrameNode;
    rBar.m_ppHeroAnimSets.resize(1);
    rBar.m_ppHoldSpots = {Add<CSGHotSpot>()};
    rBar.m_ppHoldSpots[0]->m_pOwner = rBar.m_pHandleNode;
    rBar.m_pui8Priorities = {1};
    rBar.m_ppSekensLaunchers.resize(1);
    rBar.m_pGrabVolume = AddNode<CKOBB>();
    rBar.m_pGrabVolume->m_fRadius = 5.0f;
    rBar.m_fRestAreaRadius = rBar.m_fSwingAreaRadius = 1.0f;
    rBar.m_ui32UnitCount = 2;
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(rBar.m_aEvents[CKHkBar::k_GrabbedEvent])
        .Send(rBar, CKHkBar::k_MsgFinish);
}

// One hero sits in it before he knows, and the other one may pull.
void MecaSeeds::AddCableCar()
{
    AddHero(*AddNode());
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rCar = *m_rLevel.AddMeca<CKHkTelepherTowed>();
    rCar.m_pNode = AddNode();
    rCar.m_pBody = AddNode(rCar.m_pNode);
    LayCable(m_rLevel, rCar, {.m_Station = {k_vInView}, .m_avCable = {{}, k_vInView}, .m_vLanding = k_vInView});
    rCar.m_pDetector = &Scripts(m_rLevel).AddZone(k_All);
    rCar.m_pGateNode = AddNode();
    rCar.m_pDoorNode = AddNode(rCar.m_pBody);
    rCar.m_pPulleyNode = AddNode();
    rCar.m_apMeshes = {AddTop(*rCar.m_pGateNode), AddTop(*rCar.m_pNode)};
    rCar.m_pVolume = AddNode<CKOBB>();
    rCar.m_pRopeNode = AddNode();
    rCar.m_pHandleNode = AddNode();
    rCar.m_pPullPoint = rCar.m_pHandleRest = rCar.m_pTowerHotSpot = rCar.m_pSeat;
    rCar.m_pTravelZone = rCar.m_pDetector;
    rCar.m_pRopeTrail = Add<CKTelepherTowedCpnt>();
    rCar.m_pRopeTrail->m_pParticles = AddNode<CParticlesNodeFx>();
}

void MecaSeeds::AddBalance()
{
    AddHero(*AddNode());
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rBalance = *m_rLevel.AddMeca<CKHkQ4StepPlatformAirlock>();
    rBalance.m_pNode = rBalance.m_pSignal = AddNode();
    for (u32 pan = 0; pan < CKHkQ4StepPlatformAirlock::k_PanCount; ++pan)
    {
        rBalance.m_apNodes[pan] = AddNode();
        rBalance.m_apGrounds[pan] = AddTop(*rBalance.m_apNodes[pan]);
    }
    rBalance.m_fSignalDelay = rBalance.m_fBlinkTime = rBalance.m_fBlinkGap = 0.01f;
}

CKHkPushStackType2& MecaSeeds::AddHungryBlock()
{
    auto& rBlock = *m_rLevel.New<CKHkPushStackType2>();
    rBlock.m_pOpenNode = AddNode<CAnimatedNode>();
    rBlock.m_pClosedNode = AddNode();
    rBlock.m_pMouthHotSpot = rBlock.m_pAloneHotSpot = rBlock.m_pStepOnHotSpot = Add<CSGHotSpot>();
    rBlock.m_pMouthHotSpot->m_pOwner = rBlock.m_pClosedNode;
    rBlock.m_pSwallowFx = rBlock.m_pStepOnFx = AddNode<CParticlesNodeFx>();
    rBlock.m_ui8OpenFlags = CKHkPushStackType2::k_ui8StartsOpen;
    rBlock.m_fOpenDelay = 0.05f;
    auto& rBall = *m_rLevel.AddMeca<CKHkHeroBall>();
    rBall.m_pNode = AddNode();
    rBall.m_v3SpawnPoint = k_vInView;
    rBall.m_ui32Flags |= CKHkHeroBall::k_InPlayAtFirst;
    return rBlock;
}

void MecaSeeds::AddSaw()
{
    AddHero(*AddNode());
    auto& rSaw = *m_rLevel.AddMeca<CKHkPushKillObject>();
    rSaw.m_pNode = AddNode();
    rSaw.m_pKillVolume = AddNode<CKOBB>();
    rSaw.m_pKillVolume->m_ui16VolumeMask = VolumeMask::k_HurtsHeroes;
    rSaw.m_pKillVolume->m_fRadius = 5.0f;
    rSaw.m_pKillVolume->m_pOwner = &rSaw;
    rSaw.m_aKeys = {{0, 0}, {0.05f, 1}, {0.1f, 0}};
    rSaw.m_bSpins = true;
    rSaw.m_fSpinMaxSpeed = rSaw.m_fRampEnd = 1.0f;
    rSaw.m_pSparkFxData = Add<CKSparkFxData>();
    rSaw.m_pParticlesFxData = rSaw.m_pHitParticlesFxData = Add<CKParticlesEffectFxData>();
    rSaw.m_pHitCamera = Add<CKCameraFollow>();
}

// It arrives, and topples at once when it is sent elsewhere.
void MecaSeeds::AddCart()
{
    AddHero(*AddNode());
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rCart = *m_rLevel.AddMeca<CKHkPushObstacle>();
    rCart.m_pNode = rCart.m_pStandingNode = AddNode<CAnimatedNode>();
    rCart.m_pFallenNode = AddNode();
    rCart.m_pAnchorNode = rCart.m_pMarkerNode = AddNode();
    rCart.m_pMainMesh = AddTop(*rCart.m_pStandingNode);
    rCart.m_pFallenMesh = AddTop(*rCart.m_pFallenNode);
    rCart.m_apHeroClips.resize(1);
    for (auto& rapSpots : rCart.m_aapSpots)
    {
        rapSpots = {Add<CSGHotSpot>()};
        rapSpots[0]->m_pOwner = rCart.m_pAnchorNode;
    }
    rCart.m_pTrailFx = rCart.m_pStrainDustFx = rCart.m_pFallDustFx = AddNode<CParticlesNodeFx>();
    rCart.m_ui8WhenUndone |= CKHkPushObstacle::k_ToArrive;
    rCart.m_ui8WhenDone = CKHkPushObstacle::k_Toppled;
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).Send(rCart, CKHkPushObstacle::k_MsgArrive);
    scripts.AddTrigger(scripts.AddDomain())
        .When(rCart.m_aEvents[CKHkPushObstacle::k_ArrivedEvent])
        .Send(rCart, CKHkPushObstacle::k_MsgBeginDone);
}

// One falls onto another, one runs away, and one eats a ball.
void MecaSeeds::AddBlocks()
{
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rGroup = *m_rLevel.NewGroup<CKGrpPushStack>(m_rLevel.m_pMecas);
    rGroup.m_apHeroRigs = {AddNode<CAnimatedNode>()};
    rGroup.m_apHeroClips.resize(1);
    for (auto& rapSpots : rGroup.m_aapSpots)
    {
        rapSpots = {Add<CSGHotSpot>()};
        rapSpots[0]->m_pOwner = rGroup.m_apHeroRigs[0];
    }
    rGroup.m_afHeroHeights.resize(1);
    rGroup.m_pIndicatorNode = AddNode();
    CKHkPushStack* apBlocks[] = {m_rLevel.New<CKHkPushStack>(), m_rLevel.New<CKHkPushStack>(),
                                 m_rLevel.New<CKHkPushStackType1>(), &AddHungryBlock()};
    for (u32 i = 0; i < std::size(apBlocks); ++i)
    {
        CKHkPushStack& rBlock = *apBlocks[i];
        rGroup.AddMember(&rBlock);
        rBlock.m_pGroup = &rGroup;
        rBlock.m_pNode = AddNode();
        rBlock.m_pCollisionMesh = AddTop(*rBlock.m_pNode);
        rBlock.m_v3HomePosition = k_vInView + CKVector3{f32(i / 2), 0.1f * f32(i), 0};
        rBlock.m_pMoveFx = rBlock.m_pImpactFx = AddNode<CParticlesNodeFx>();
    }
    apBlocks[1]->m_pInitialBelow = apBlocks[0];
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(apBlocks[1]->m_aEvents[CKHkPushStack::k_FallEvent])
        .Send(*apBlocks[0], CKHkPushStack::k_MsgGoHome);
    scripts.AddTrigger(scripts.AddDomain()).Send(*apBlocks[0], CKHkPushStack::k_MsgHide);
}

// One hero stands there already, and is offered something.
void MecaSeeds::AddLamp()
{
    AddHero(*AddNode());
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rLamp = *m_rLevel.AddMeca<CKHkSavePoint>();
    rLamp.m_pNode = AddNode<CAnimatedNode>();
    rLamp.m_pGlow = AddNode();
    AddNode(rLamp.m_pGlow);
    AddSeats(m_rLevel, rLamp, {1, 1}, 0.0f);
    rLamp.m_pPlatform = AddTop(*rLamp.m_pNode);
    rLamp.m_pCpnt = Add<CKSavePointCpnt>();
    rLamp.m_pCpnt->m_fBlockMaxX = rLamp.m_pCpnt->m_fBlockMaxZ = 1.0f;
    for (CParticlesNodeFx** ppNode :
         {&rLamp.m_pCpnt->m_pMarkNode, &rLamp.m_pCpnt->m_pSeatMarks, &rLamp.m_pCpnt->m_pOpenNode})
        *ppNode = AddNode<CParticlesNodeFx>();
    rLamp.m_fSealDelay = 0.01f;
    CKHkHeroActivator& rOffer = AddOffer(m_rLevel, {{}, 30.0f}, nullptr);
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(rOffer.m_EnterEvents).Send(rOffer, k_MsgHeroGrab);
}

void MecaSeeds::AddBarrels()
{
    AddHero(*AddNode());
    auto& rBarrels = *m_rLevel.AddMeca<CKHkRollingBarrel>();
    rBarrels.m_pPool = Add<CKRollingBarrelPool>();
    for (CKRollingBarrel& rBarrel : rBarrels.m_pPool->m_aBarrels = std::vector<CKRollingBarrel>(2))
    {
        rBarrel.m_pBody = AddNode();
        rBarrel.m_pSpinning = AddNode(rBarrel.m_pBody);
        rBarrel.m_pVolume = AddNode<CKOBB>(rBarrel.m_pSpinning);
    }
    rBarrels.m_pPool->m_bExplodeOnContact = rBarrels.m_pPool->m_bTrailParticles = true;
    rBarrels.m_pPool->m_pBounceMarks = rBarrels.m_pPool->m_pTrail = AddNode<CParticlesNodeFx>();
    rBarrels.m_pPool->m_avTrailPoints = {{}};
    rBarrels.m_pTrack = Add<CKFlaggedPath>();
    rBarrels.m_pTrack->m_pCurve = AddCurve();
    rBarrels.m_pTrack->m_aFlagDistances = {0.0f, 1.0f};
    rBarrels.m_pTrack->m_aFlagEvents.resize(2);
    rBarrels.m_pTrack->m_RollKeys = {{0, 3.0f}, {1, CKHkRollingBarrel::k_fNoPush}};
    rBarrels.m_ui32Flags |= CKHkRollingBarrel::k_LaunchesAtStart | CKHkRollingBarrel::k_BySteps;
    rBarrels.m_aSpawnTimes = {0.01f, 0.05f};
    rBarrels.m_fPeriod = 0.1f;
    Add<CKRollingBarrelCpnt>()->m_aRefs = {rBarrels.m_pTrack};
}
} // namespace
