#include "authoring/stage/Mechanisms.h"

#include "authoring/PathMap.h"
#include "authoring/stage/Solids.h"
#include "core/CKQuaternion.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkPlatform.h"
#include "mechanisms/CKHkPressionStone.h"
#include "render/CSGRootNode.h"
#include "world/CDynamicGround.h"

#include <cmath>

CKHkDoor& AddDoor(Stage& a_rStage, const Place& a_rPlace, DoorDraft a_Draft)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    CKHkDoor& rDoor = *rLevel.AddMeca<CKHkDoor>();
    CSGBranch& rRoot = a_rStage.GetRootAround(a_rPlace.ToWorld({0, a_Draft.m_fHeight, 0}));
    rDoor.m_pNode = a_rStage.AddMovable(std::move(a_Draft.m_Right), rRoot, a_rPlace);
    if (a_Draft.m_Left.m_Parts.empty())
        rDoor.m_ui32Flags |= CKHkDoor::k_SlidesUp;
    else
        rDoor.m_pLeaf2 = a_rStage.AddMovable(std::move(a_Draft.m_Left), rRoot, a_rPlace);
    rDoor.m_fMaxOpening = a_Draft.m_fOpening;
    rDoor.m_pSounds = a_Draft.m_pSounds;
    rDoor.m_ui32Flags |= CKHkDoor::k_OpenWhenOn;

    constexpr f32 k_fThickness = 0.4f; // whoever stands in it when it comes back gets out on either side
    Model barrier, placed;
    barrier.AddSolidBox({}, {a_Draft.m_fWidth, a_Draft.m_fHeight, k_fThickness});
    placed.Add(barrier, a_rPlace);
    rDoor.m_pMesh = AddBarrier(rLevel, placed.m_aSolids.front());
    a_rStage.m_aDoorways.push_back({&rDoor, a_rPlace.At(0, a_Draft.m_fRoomAside).m_vPoint});
    return rDoor;
}

CKHkPressionStone& AddPlate(Stage& a_rStage, const Place& a_rPlace, Model a_Button, f32 a_fTop, f32 a_fSize,
                            f32 a_fFoot)
{
    constexpr f32 k_fLeft = 0.02f; // above the ground when it is down
    SampleLevel& rLevel = a_rStage.m_rLevel;
    CKHkPressionStone& rStone = *rLevel.AddMeca<CKHkPressionStone>();
    CSGBranch& rRoot = a_rStage.GetRootAround(a_rPlace.ToWorld({0, a_fTop, 0}));
    rStone.m_pNode = rLevel.m_Scenery.AddNode(rRoot, a_rPlace.m_vPoint, a_rPlace.m_fHeading);
    rStone.m_pButtonNode = a_rStage.AddMovable(std::move(a_Button), rRoot, a_rPlace);
    rStone.m_pNode->AddChild(*rStone.m_pButtonNode);
    rStone.m_pButtonNode->ResetMatrix();
    rStone.m_fPressedDepth = k_fLeft - a_fTop;
    rStone.m_ui32Flags |= CKHkPressionStone::k_FeelsHeroes | CKHkPressionStone::k_PressedWhenOn;

    const f32 reach = 0.5f * a_fSize + a_fFoot;
    CDynamicGround* pTop = AddStep(rLevel, *rStone.m_pButtonNode, {reach, reach}, a_fTop);
    rStone.m_apKeyObjects[0] = pTop;
    return rStone;
}

CKHkPlatform& AddPlatform(Stage& a_rStage, const Place& a_rPlace, Model a_Model, const CKVector3& a_vTravel)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    CKHkPlatform& rPlatform = *rLevel.AddMeca<CKHkPlatform>();
    rPlatform.m_pNode = a_rStage.AddMovable(a_Model, *rLevel.m_pSceneRoot, a_rPlace);
    for (const Model::Solid& rSolid : a_Model.m_aSolids)
        if (!rSolid.m_afTops.empty())
            rPlatform.m_apMeshes.push_back(AddMovingPlatform(rLevel, *rPlatform.m_pNode, rSolid));
    rPlatform.m_vStart = a_rPlace.m_vPoint;
    rPlatform.m_vTravel = a_vTravel;
    rPlatform.m_fLength = LengthVector3(a_vTravel);
    QuatFromMatrix(rPlatform.m_qBaseOrientation, a_rPlace.GetMatrix());
    return rPlatform;
}

// A small room around each doorway, which stands in the land. Shut, it takes the land's ways with it.
void AddDoorways(Stage& a_rStage)
{
    constexpr u16 k_ui16Land = 0;
    constexpr f32 k_fHalf = 2.0f, k_fAbove = 0.1f, k_fHeadroom = 3.0f, k_fElbowRoom = 0.2f, k_fRunUp = 1.0f;
    const Land& rLand = a_rStage.m_Land;
    PathMap map(a_rStage.m_rLevel);
    const CKSrvPathFinding& rGraph = *a_rStage.m_rLevel.GetService<CKSrvPathFinding>();
    for (const Stage::Doorway& rDoorway : a_rStage.m_aDoorways)
    {
        if (!rDoorway.m_bLeadsOn)
            continue;
        const CKVector3 vPlace = rDoorway.m_vMiddle;
        CKBox room = {vPlace, vPlace};
        for (f32 CKVector3::*pAxis : {&CKVector3::x, &CKVector3::z})
        {
            room.minimum.*pAxis = std::round(vPlace.*pAxis) - k_fHalf;
            room.maximum.*pAxis = std::round(vPlace.*pAxis) + k_fHalf;
        }
        for (const f32 x : {room.minimum.x, room.maximum.x})
            for (const f32 z : {room.minimum.z, room.maximum.z})
                room.minimum.y = std::min(room.minimum.y, rLand.GetHeight({x, 0, z}));
        room.minimum.y += k_fAbove;
        room.maximum.y += k_fHeadroom;
        const u16 node = map.AddArea(room.minimum, room.maximum);
        const auto isWall = [&](const CKVector3& a_vCell)
        {
            return rLand.GetLeeway(a_vCell) < k_fElbowRoom ||
                   std::ranges::any_of(
                       a_rStage.m_aSolids, [&](const Model::Solid& r)
                       { return r.Contains(a_vCell, k_fElbowRoom) && !IsOverhead(r, rLand.GetHeight(a_vCell)); });
        };
        map.CloseWhereIn(node, isWall);
        map.CloseWhereIn(k_ui16Land,
                         [&](const CKVector3& a_vCell) {
                             return IsPointInBox(room, {a_vCell.x, room.maximum.y, a_vCell.z});
                         });
        map.Join(k_ui16Land, node, CKPFPassability::k_Walk, k_fRunUp);
        rDoorway.m_pDoor->m_pPathNodeA = rGraph.m_apNodes[node];
    }
}
