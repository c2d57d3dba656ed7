#include "authoring/CableCars.h"

#include "authoring/Beacons.h"
#include "authoring/Curves.h"
#include "authoring/PathMap.h"
#include "authoring/PushBlocks.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "core/CKShapes.h"
#include "levelobjects/CKHkQ4StepPlatformAirlock.h"
#include "levelobjects/CKHkTelepherTowed.h"
#include "render/CKFlaggedPath.h"
#include "render/CKSpline4.h"
#include "render/CMaterial.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "showcase/CShowObstacles.h"
#include "world/CDynamicGround.h"

static CSGHotSpot* AddSpot(CKLevelDraft& a_rLevel, CSGBranch& a_rOwner, const CKVector3& a_vPlace)
{
    auto* pSpot = a_rLevel.New<CSGHotSpot>();
    pSpot->m_pOwner = &a_rOwner;
    pSpot->m_vPosition = a_vPlace;
    return pSpot;
}

void LayCable(CKLevelDraft& a_rLevel, CKHkTelepher& a_rCar, const CableRoute& a_rRoute)
{
    constexpr f32 k_fExit = -2.6f, k_fStation = 1.0f;
    auto* pCurve = a_rLevel.New<CKSpline4>();
    MakeCurveThrough(*pCurve, a_rRoute.m_avCable);
    a_rCar.m_pCable = a_rLevel.New<CKFlaggedPath>();
    a_rCar.m_pCable->m_pCurve = pCurve;
    a_rCar.m_pCable->m_aFlagDistances = {k_fStation};
    a_rCar.m_pCable->m_aFlagEvents.resize(1);
    a_rCar.m_vLandingPoint = a_rRoute.m_vLanding;

    CSGBranch& rWorld = *a_rCar.m_pNode->m_pParent;
    const Place& rStation = a_rRoute.m_Station;
    a_rCar.m_pSeat = AddSpot(a_rLevel, *a_rCar.m_pNode, {0, -CableRoute::k_fFloor, 0});
    a_rCar.m_pBoardingPoint = AddSpot(a_rLevel, rWorld, rStation.m_vPoint);
    a_rCar.m_pExitPoint = AddSpot(a_rLevel, rWorld, rStation.At(0, k_fExit).m_vPoint);
    a_rCar.m_pDetector =
        &Scripts(a_rLevel).AddZone(CKSphere{rStation.At(0, a_rRoute.m_fZone).m_vPoint, a_rRoute.m_fNear});
    a_rCar.m_pDetector->m_ui32Flags |= CKDetectorBase::k_AskedByOwner;
}

// --- Cars

// It thins out with the body: alone, it would hang in the air.
static void GoWithBody(Scenery& a_rScenery, CNode& a_rDoor)
{
    for (CGeometry* p = a_rDoor.m_pFirstGeometry; p; p = p->m_pNextGeometry)
    {
        static_cast<CShowObstacles&>(*p).m_aObstacles.clear();
        a_rScenery.AddMaterial(*p)->m_ui32Flags |= CMaterial::k_GivesWay;
    }
}

static void Hang(Stage& a_rStage, CKHkTelepher& a_rCar, const CableRoute& a_rRoute, const CableCarDraft& a_rDraft)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    CSGBranch& rWorld = *rLevel.m_pSceneRoot;
    const Place& rStation = a_rRoute.m_Station;
    const Place start = {a_rRoute.m_avCable.front(), rStation.m_fHeading};
    a_rCar.m_pNode = rLevel.m_Scenery.AddNode(rWorld, start.m_vPoint, start.m_fHeading);
    LayCable(rLevel, a_rCar, a_rRoute);
    a_rCar.m_pBody = a_rStage.AddMovable(a_rDraft.m_Body, *a_rCar.m_pNode, {});
    a_rCar.m_pDoorNode = a_rStage.AddMovable(a_rDraft.m_Door, *a_rCar.m_pBody, {a_rDraft.m_vDoorHinge});
    GoWithBody(rLevel.m_Scenery, *a_rCar.m_pDoorNode);
    a_rCar.m_pDoorPlace = AddMark(rLevel, {a_rDraft.m_vDoorHinge});
    const Place gate = {rStation.ToWorld(a_rDraft.m_vGateHinge), rStation.m_fHeading};
    a_rCar.m_pGateNode =
        a_rStage.AddMovable(a_rDraft.m_Gate, a_rStage.GetLastingRootAround(gate.m_vPoint + k_vUpwards), gate);
    a_rCar.m_pGatePlace = AddMark(rLevel, gate);
    a_rCar.m_pPulleyNode = a_rStage.AddMovable(a_rDraft.m_Pulley, rWorld, start);
    a_rCar.m_pHeroAnims = a_rDraft.m_pRideClips;
    a_rCar.m_pSounds = a_rDraft.m_pSounds;
}

CKHkTelepher& AddCableCar(Stage& a_rStage, const CableRoute& a_rRoute, const CableCarDraft& a_rDraft)
{
    auto& rCar = *a_rStage.m_rLevel.AddMeca<CKHkTelepher>();
    Hang(a_rStage, rCar, a_rRoute, a_rDraft);
    return rCar;
}

CKHkTelepherTowed& AddTowedCar(Stage& a_rStage, const CableRoute& a_rRoute, const CableCarDraft& a_rDraft,
                               const TowRopeDraft& a_rRope)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    CSGBranch& rWorld = *rLevel.m_pSceneRoot;
    auto& rCar = *rLevel.AddMeca<CKHkTelepherTowed>();
    Hang(a_rStage, rCar, a_rRoute, a_rDraft);
    constexpr f32 k_fHandle = 0.6f, k_fReach = 2.2f;
    constexpr f32 k_fSpring = 1.5f; // slow: whoever has waited for it still reaches it there
    rCar.m_fTravelAccel = 6.0f;
    rCar.m_fGrabRadius = k_fReach;
    rCar.m_fHandleHeight = k_fHandle;
    rCar.m_fHandleSpring = k_fSpring;
    rCar.m_fRopeLength = -CableRoute::k_fFloor;
    rCar.m_pRopeNode = a_rStage.AddMovable(a_rRope.m_Rope, rWorld, {a_rRope.m_vGrip});
    rCar.m_pHandleNode = a_rStage.AddMovable(a_rRope.m_Handle, rWorld, {a_rRope.m_vGrip});
    rCar.m_pPullPoint = AddSpot(rLevel, rWorld, a_rRope.m_vGrip + k_vUpwards * k_fHandle);
    rCar.m_pHandleRest = AddSpot(rLevel, *rCar.m_pNode, k_vUpwards * rCar.m_fRopeLength);
    rCar.m_pPartnerTarget = AddMark(rLevel, {a_rRope.m_vGrip});
    rCar.m_pTowerHotSpot = a_rRope.m_pHand;
    rCar.m_pTowerAnims = a_rRope.m_pTowClips;
    rCar.m_pRopeSounds = a_rRope.m_pSounds;
    rCar.m_pTravelZone = &Scripts(rLevel).AddZone(a_rRope.m_TravelZone);
    rCar.m_pTravelZone->m_ui32Flags |= CKDetectorBase::k_AskedByOwner;
    return rCar;
}

// --- The balance lift

CKHkQ4StepPlatformAirlock& AddBalance(Stage& a_rStage, const Place& a_rUpper, const Place& a_rLower,
                                      const BalanceDraft& a_rDraft)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    auto& rBalance = *rLevel.AddMeca<CKHkQ4StepPlatformAirlock>();
    rBalance.m_pNode = rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, a_rUpper.m_vPoint);
    rBalance.m_fFullDepth = a_rDraft.m_fDepth;
    rBalance.m_pSounds = a_rDraft.m_pSounds;
    const Place aPlaces[] = {a_rUpper, a_rLower};
    for (u32 pan = 0; pan < CKHkQ4StepPlatformAirlock::k_PanCount; ++pan)
    {
        Place up = aPlaces[pan];
        up.m_vPoint.y += a_rDraft.m_fDepth;
        rBalance.m_apNodes[pan] =
            a_rStage.AddMovable(a_rDraft.m_Pan, a_rStage.GetLastingRootAround(up.m_vPoint + k_vUpwards * 2.0f), up);
        LeaveVeil(*rBalance.m_apNodes[pan]);
        rBalance.m_apGrounds[pan] =
            AddMovingPlatform(rLevel, *rBalance.m_apNodes[pan], a_rDraft.m_Pan.m_aSolids.front());
        rBalance.m_apGrounds[pan]->m_ui16StateFlags |= CCollisionMeshBase::k_MarkedLedge; // nobody jumps so high easily
    }
    rBalance.m_pSignal = a_rStage.AddMovable(a_rDraft.m_Light, *rBalance.m_apNodes[0], {});
    return rBalance;
}

void JoinPans(CKLevelDraft& a_rLevel, const CKHkQ4StepPlatformAirlock& a_rBalance)
{
    constexpr u16 k_ui16Land = 0;
    constexpr f32 k_fAbove = 0.1f, k_fHeadroom = 3.0f, k_fRunUp = 2.0f;
    PathMap map(a_rLevel);
    for (const CCollisionMeshBase* pGround : a_rBalance.m_apGrounds)
    {
        CKBox pan;
        GrowBoxByPoints(pan, pGround->m_aVertices.data(), u32(pGround->m_aVertices.size()));
        TransformBox(pan, pan, pGround->m_pReferenceNode->m_Frame.m_Modelling);
        const CKBox column = {{pan.maximum.x, pan.maximum.y + k_fHeadroom, pan.maximum.z},
                              {pan.minimum.x, pan.minimum.y - a_rBalance.m_fFullDepth + k_fAbove, pan.minimum.z}};
        const auto isBelow = [&](const CKVector3& a_vCell) {
            return IsPointInBox(column, {a_vCell.x, column.maximum.y, a_vCell.z});
        };
        map.CloseWhereIn(k_ui16Land, isBelow);
        const u16 node = map.AddArea(column.minimum, column.maximum);
        map.CloseWhereIn(node, [&](const CKVector3& a_vCell) { return !isBelow(a_vCell); });
        map.Join(k_ui16Land, node, CKPFPassability::k_DoubleJump, k_fRunUp);
    }
}
