// The hill with the old castle, on the evening after the festival.

#include "sample/levels/hill/Hill.h"

#include "authoring/Cameras.h"
#include "authoring/stage/Lake.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "engine/CKMessages.h"
#include "hero/CKGrpHeroBase.h"
#include "levelobjects/collectibles/CKHkQ4BirdZone.h"
#include "render/CKLine.h"
#include "sample/levels/Levels.h"
#include "sample/levels/hill/HillSignposts.h"
#include "sample/levels/valleys/Chapters.h"
#include "sample/props/Evening.h"
#include "sample/props/HayBales.h"
#include "showcase/CKHkShowEvening.h"

namespace
{
Setting MakeSetting()
{
    Hour sunset = k_LateAfternoon;
    sunset.m_vToSun = {-0.9f, 0.26f, 0.3f};
    return {Land(GetLieOfHill), sunset};
}

// It has fallen before anybody comes, and stays.
void AddLastingEvening(Workshop& a_rShop, CKQ4GameModule& a_rTask)
{
    constexpr u32 k_ui32Enabled = 1;
    a_rTask.m_aChanges.push_back({&AddEvening(a_rShop), k_ui32Enabled, 1, 1});
    AddLanterns(a_rShop);
}

void AddWay(Workshop& a_rShop)
{
    constexpr f32 k_fHalfWidth = 4.5f;
    std::vector<CKVector3> avPoints;
    for (f32 along = 0.0f; along < GetHillWayLength(); along += 1.0f)
        avPoints.push_back(GetHillWay(along).m_vPoint);
    CKLine way;
    way.SetPoints(std::move(avPoints));
    AddCameraWay(a_rShop.m_rLevel, way, k_fHalfWidth);
}
} // namespace

CKCameraSector& AddStraightView(Workshop& a_rShop, const CKVector3& a_vEye, const CKVector3& a_vMiddle,
                                const CKBox& a_rBox, f32 a_fFieldOfView)
{
    CKCameraSector& rView = a_rShop.AddFixedView(a_vEye, a_vMiddle, 1.0f);
    rView.m_Box = a_rBox;
    CKCameraTrackBase& rCamera = *rView.m_apCameras.front();
    rCamera.m_ui32Flags = CKCameraTrackBase::k_KeepsTarget;
    rCamera.m_v3TargetPoint = a_vMiddle;
    rCamera.m_Lens = a_rShop.MakeLens(a_fFieldOfView);
    return rView;
}

void ShowOnlyTo(Workshop& a_rShop, CKCameraSector& a_rView, i32 a_i32Players)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Scripts scripts(rLevel);
    CKTriggerDomain& rAlways = scripts.AddDomain();
    for (const i32 players : {1, 2})
        scripts.AddTrigger(rAlways)
            .If(*rLevel.m_pGameManager->m_pHeroGroup, CKGrpHeroBase::k_ControlledCount, CKComparator::k_Equal, players)
            .Send(a_rView, players == a_i32Players ? k_MsgSwitchOn : k_MsgSwitchOff);
}

ScriptTrigger ShowUntilDone(Workshop& a_rShop, CKCameraSector& a_rView, CKGameModule& a_rTask)
{
    Scripts scripts(a_rShop.m_rLevel);
    return scripts.AddTrigger(scripts.AddDomain())
        .If(a_rTask, CKGameModule::k_ui32IsDone)
        .Send(a_rView, k_MsgSwitchOff);
}

void FillHill(World& a_rWorld, SampleLevel& a_rLevel)
{
    Workshop shop(a_rWorld, a_rLevel, MakeSetting());
    CKQ4GameSpawnPoint& rStart = *a_rWorld.AddStart(a_rLevel, 0, "castle hill");
    rStart.m_pTitle = a_rWorld.AddText({u"The castle hill", u"La colline du château"});
    GiveProgressOfValleys(a_rWorld, rStart);
    CKQ4GameModule& rTask = *a_rWorld.AddTask(a_rLevel, "castle hill");
    rTask.m_bCounted = true;
    shop.AddHeroes(GetHillWay(2.0f));
    HayBales bales(shop);
    AddSignpostHome(shop);
    AddWagonCut(shop, bales);
    AddSignpostToRide(shop);
    AddCulvert(shop);
    AddTollGate(shop);
    AddFallingLedges(shop);
    AddGap(shop);
    AddGapCar(shop);
    AddWalledUpVault(shop);
    AddTerraces(shop);
    AddHayYard(shop, bales);
    ScriptTrigger howHutchOpens = AddSheepPen(shop, bales);
    AddHillBallYard(a_rWorld, shop, bales);
    AddSawGate(shop);
    AddChapelLight(a_rWorld, shop, bales);
    AddCastle(shop);
    AddHillLift(a_rWorld, shop);
    AddHillLamps(shop);
    AddHillRestarts(shop);
    AddHillGuides(shop);
    AddHillBonuses(shop);
    AddHillFinds(shop);
    AddHillFights(a_rWorld, shop);
    AddHillChapters(shop);
    AddKeepBeacon(shop, rTask);
    howHutchOpens.If(AddHillLarks(shop), CKHkQ4BirdZone::k_IsAllFree, false); // blows get there through its planks
    AddWay(shop);
    AddLowlands(shop);
    AddHillPlants(shop);
    AddLastingEvening(shop, rTask);
    shop.Finish();
    AddLake(a_rLevel, shop.m_Stage.m_Land, {{-60.0f, 0, 0}, -90.0f}, shop.m_Stage.m_Setting.m_Hour.m_vToSun);
    JoinSignposts(a_rWorld);
}
