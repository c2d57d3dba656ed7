// The first fight: Chaff stand round a fire where the way turns, and have seen nobody yet.

#include "authoring/Scripts.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "engine/CKMessages.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/CKHkRollingBarrel.h"
#include "levelobjects/guides/CKHkTrackerManager.h"
#include "render/CSGRootNode.h"
#include "sample/levels/DoorScene.h"
#include "sample/levels/Levels.h"
#include "sample/levels/hill/Hill.h"
#include "sample/levels/hill/HillFights.h"
#include "sample/props/Particles.h"
#include "script/cinematics/CKCinematicScene.h"

void AddCampFight(HillFights& a_rFights)
{
    constexpr f32 k_fAlong = 77.0f, k_fNet = 86.0f, k_fWidth = 6.0f;
    Workshop& rShop = a_rFights.m_Chaff.m_rShop;
    const Land& rLand = rShop.m_Stage.m_Land;
    const Place middle = rLand.Drop(GetHillWay(k_fAlong).At(0.4f, 1.2f));
    AddFire(rShop.m_rLevel, *rShop.m_rLevel.m_pSceneRoot, middle.m_vPoint);
    Model embers;
    embers.AddSolidBox({}, {1.2f, 0.6f, 1.2f});
    embers.m_aLamps = {{{0, 1.25f, 0}, 1.5f}}; // no wider than high, or the land cuts its glow off
    rShop.m_Stage.Put(embers, middle);

    FightPlan aWaves[] = {
        {.m_Place = middle,
         .m_fRadius = 7.0f,
         .m_aWho = {{.m_pPool = &a_rFights.m_rRakes, .m_i16Count = 5, .m_ui8AtOnce = 2},
                    {.m_pPool = &a_rFights.m_rRakes, .m_i16Count = 1, .m_ui8AtOnce = 1, .m_ui8Tuning = 1}},
         .m_eWhen = FightPlan::When::Camped,
         .m_eKind = CKQ4FightZoneCpnt::k_CountZone},
    };
    for (const CKVector3& v : {CKVector3{30.5f, 0, -41.5f}, {41.5f, 0, -41.5f}, {41.5f, 0, -30.5f}, {30.5f, 0, -30.5f}})
        aWaves[0].m_aEntrances.push_back(rLand.Drop(Place{v}.Facing(middle.m_vPoint)));
    const Place net = a_rFights.AddGateway(k_fNet, k_fWidth);
    CKTriggerDomain& rToDo = a_rFights.AddFight({.m_szTask = "castle hill camp",
                                                 .m_Around = {{44.0f, 13.0f, -21.0f}, {8.0f, 0.0f, -44.0f}},
                                                 .m_Net = net,
                                                 .m_vNet = {k_fWidth, 4.2f}},
                                                aWaves);
    const BarrelRamp ramp = AddBarrelRamp(rShop, rToDo);

    // After a fight nobody knows where he has come from: the view turns to where the road leads on, and stays so.
    constexpr f32 k_fAround = 11.0f, k_fAgain = 25.0f;
    constexpr u32 k_ui32Enabled = 1;
    SampleLevel& rLevel = rShop.m_rLevel;
    Scripts scripts(rLevel);
    CKGameModule& rTask = GetTask(rLevel, "castle hill camp");
    rTask.m_aChanges.push_back({&ramp.m_rWaiting, k_ui32Enabled, 0, 1});
    CKGrpFightZone& rWave = *a_rFights.m_apWaves.back();
    for (CKHkRollingBarrel* pTrack : ramp.m_apTracks) // a friend may still be on his way up
    {
        scripts.AddTrigger(rToDo)
            .If(a_rFights.m_Chaff.m_rEnemies, CKGrpQ4Enemy::k_IsAlert)
            .Send(*pTrack, CKHkRollingBarrel::k_MsgStopLaunching);
        scripts.AddTrigger(rToDo)
            .WhenScripted(rWave.m_StopEvents)
            .If(rWave, CKGrpFightZone::k_Left, CKComparator::k_Greater, 0)
            .If(ramp.m_rZone, CKDetectorEvent::k_ui32IsOccupied)
            .Send(*pTrack, CKHkRollingBarrel::k_MsgStartLaunching);
    }
    scripts.AddTrigger(rToDo)
        .WhenScripted(rWave.m_StopEvents)
        .If(rWave, CKGrpFightZone::k_Left, CKComparator::k_Equal, 0)
        .Send(ramp.m_rWaiting, k_MsgSwitchOff)
        .Send(AddGlance(rShop,
                        {.m_Eye = net.At(-0.6f, -29.0f), .m_fEyeHeight = 11.0f, .m_Target = net, .m_fSeconds = 1.2f}),
              CKCinematicScene::k_MessageStart);
    AddHillHint(rShop, scripts.AddDomain(*rLevel.m_pGameStructure, rTask, true),
                scripts.AddZone(CKSphere{middle.m_vPoint, k_fAround}).m_InsideEvents,
                {k_Orla,
                 {u"On we go, up the road! Behind the gap\\nin the wall lies the hay yard.",
                  u"En route, vers le haut ! La cour à foin\\nest derrière la brèche du mur."}},
                k_fAgain)
        .If(GetTask(rLevel, "castle hill yard"), CKGameModule::k_ui32IsDone, false)
        .If(GetTask(rLevel, "castle hill loft"), CKGameModule::k_ui32IsDone, false); // as in older saved games
}
