// A small fight in the gorge, on the lake's side: whoever goes round the other way meets his first scarecrows there.
// They stand about on the road, and bar it to nobody.

#include "authoring/Scripts.h"
#include "enemies/CKFightMessages.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "game/progress/CKQ4GameModule.h"
#include "sample/levels/ActedScene.h"
#include "sample/levels/ChaffFights.h"
#include "sample/levels/Levels.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "showcase/CKHkShowTour.h"

namespace
{
constexpr f32 k_fBeyondPass = 23.0f; // metres of the road, likewise the next ones
constexpr f32 k_fNotice = 7.0f;

Place GetSpot(f32 a_fAlong, f32 a_fAside = 0.0f)
{
    return GetRoad().At(GetRoad().GetPass(k_Fields) + k_fBeyondPass + a_fAlong).At(a_fAside, 0);
}

CKGrpFightZone& AddZone(Workshop& a_rShop)
{
    constexpr f32 k_fToEntrance = 8.0f, k_fFarthest = 26.0f; // from where they come in, or are seen
    constexpr f32 k_fTimeToLearn = 3.0f;
    const Land& rLand = a_rShop.m_Stage.m_Land;
    CKGrpPoolSquad* pRakes = GetBrawlZone(a_rShop.m_rLevel).m_aTypes.front().m_pPool;
    FightPlan plan = {.m_Place = rLand.Drop(GetSpot(0)),
                      .m_fRadius = 10.0f,
                      .m_aWho = {{.m_pPool = pRakes, .m_i16Count = 2, .m_ui8AtOnce = 2, .m_ui8Tuning = k_ui8Plain},
                                 {.m_pPool = pRakes,
                                  .m_i16Count = 2,
                                  .m_ui8AtOnce = 1,
                                  .m_ui8Tuning = k_ui8SoonDizzy,
                                  .m_fFirstAfter = 9.0f}},
                      .m_eWhen = FightPlan::When::Camped,
                      .m_fNotice = k_fNotice};
    for (const f32 along : {-k_fToEntrance, k_fToEntrance})
        for (const f32 aside : {-1.8f, 1.8f})
            plan.m_aEntrances.push_back(rLand.Drop(GetSpot(along, aside).Facing(plan.m_Place.m_vPoint)));
    CKGrpFightZone& rZone = a_rShop.GetChaff().AddFight(plan);
    rZone.m_bAutoArm = false;
    const CKVector3 vFrom = GetSpot(-k_fFarthest).m_vPoint, vTo = GetSpot(k_fFarthest).m_vPoint;
    rZone.m_ActivationBox =
        MakeBoxBetween({vFrom.x, -1.0f, vFrom.z + 4.0f}, {vTo.x, 15.0f, plan.m_Place.m_vPoint.z - 10.0f});
    rZone.m_pComponent->m_fAttackInterval = k_fTimeToLearn;
    rZone.m_pComponent->m_ui32MaxAttackers = 1;
    return rZone;
}
} // namespace

void AddGorgeFight(Workshop& a_rShop)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKGrpFightZone& rZone = AddZone(a_rShop);
    CKQ4GameModule& rTask = *a_rShop.m_rWorld.AddTask(rLevel, "hammer ribbon scarecrows");
    Scripts scripts(rLevel);
    CKTriggerDomain& rToDo = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    scripts.AddTrigger(rToDo)
        .If(scripts.AddZone(rZone.m_ActivationBox), CKDetectorEvent::k_ui32IsOccupied)
        .If(rZone, CKGrpFightZone::k_IsArmed, false)
        .If(rZone, CKGrpFightZone::k_Left, CKComparator::k_Greater, 0)
        .If(GetStoryTask(rLevel, k_EveningBell), CKGameModule::k_ui32IsDone, false) // then the road is a quiet one
        .If(*FindTour(rLevel), CKHkShowTour::k_ui32IsLeading, false)
        .Send(rZone, k_MsgArm, true);
    // Those whom somebody has run away from would still wait for him.
    scripts.AddTrigger(rToDo)
        .If(rZone, CKGrpFightZone::k_IsArmed)
        .If(GetStoryTask(rLevel, k_EveningBell), CKGameModule::k_ui32IsDone)
        .Send(rZone, k_MsgArm, false);
    scripts.AddTrigger(rToDo)
        .WhenScripted(rZone.m_StopEvents)
        .If(rZone, CKGrpFightZone::k_Left, CKComparator::k_Equal, 0) // or they have fled
        .Send(rTask, CKGameModule::k_SetDone, true);

    CKDetectorEvent& rNear = scripts.AddZone(CKSphere{a_rShop.m_Stage.m_Land.Drop(GetSpot(0)).m_vPoint, k_fNotice});
    scripts.AddTrigger(rToDo)
        .When(rNear.m_EnteredEvents)
        .If(rZone, CKGrpFightZone::k_IsArmed)
        .Send(*AddGorgeCall(rLevel.m_Speech), CKSekens::k_MessagePlay);
    a_rShop.GetChaff()
        .TeachFrom(rNear.m_EnteredEvents, rZone)
        .If(rZone, CKGrpFightZone::k_IsArmed)
        .If(GetStoryTask(rLevel, k_Brawl), CKGameModule::k_ui32IsDone, false); // where everybody has learned it
}
