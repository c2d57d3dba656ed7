#include "sample/levels/hill/HillSignposts.h"

#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Levels.h"
#include "sample/levels/hill/Hill.h"
#include "sample/levels/valleys/StageWagon.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/ValleyLand.h"
#include "sample/props/Furniture.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"
#include "showcase/CKHkShowMover.h"

#include <functional>

namespace
{
constexpr i32 k_i32Valleys = 1, k_i32Hill = 10;
constexpr const char* k_szWayToHill = "way to the hill"; // saved games know it by this name

void PutPlate(Stage& a_rStage, const Place& a_rPlate)
{
    a_rStage.m_Ground.AddPatch({.m_Place = a_rPlate, .m_vSize = {3, 3}, .m_Tint = Rgb(0xD8C8A8), .m_fRounding = 1.5f});
    a_rStage.Put(MakePlate(k_Red), a_rPlate);
}

void Put(Stage& a_rStage, const Place& a_rPlate)
{
    constexpr f32 k_fHook = 1.75f;
    PutPlate(a_rStage, a_rPlate);
    Model sign = MakeSignpost();
    sign.AddBeam(k_Timber, {0, k_fHook, 0}, {0, k_fHook + 0.06f, 0.5f}, 0.07f);
    sign.Add(MakeLantern(k_Candlelight), Place{{0, k_fHook, 0.45f}}.GetMatrix(0.8f));
    a_rStage.Put(sign, a_rPlate.At(0.2f, -1.5f));
}

// Twice as high as a man, and its lantern hangs over the plate.
Model MakeTallSignpost()
{
    constexpr f32 k_fTop = 4.3f, k_fHook = 4.0f, k_fReach = 2.0f;
    Model sign;
    sign.Add(MakeSignpost(), Place{}.GetMatrix(1.6f));
    sign.AddBeam(k_Timber, {0, 2.9f, 0}, {0, k_fTop, 0}, 0.2f);
    sign.AddBeam(k_Timber, {-0.5f, k_fHook, 0}, {k_fReach + 0.2f, k_fHook, 0}, 0.14f);
    sign.AddBeam(k_Timber, {0, k_fHook - 0.8f, 0}, {0.9f, k_fHook, 0}, 0.1f);
    sign.Add(MakeLantern(k_Candlelight), Place{{k_fReach, k_fHook, 0}}.GetMatrix(1.7f));
    return sign;
}

// Whatever the land's height is there. Who stands just before the ring takes himself to be on it.
CKDetectorEvent& AddPlateZone(Scripts& a_rScripts, const Place& a_rPlate, f32 a_fReach = k_fPlateRadius + 0.6f)
{
    constexpr f32 k_fHeight = 30.0f;
    CKBox box;
    SetBoxFromCentre(box, a_rPlate.m_vPoint, {a_fReach, k_fHeight, a_fReach});
    return a_rScripts.AddZone(box);
}

// A ring takes everybody along who halts there: the first player calls the other one.
void TravelFrom(SampleLevel& a_rLevel, const Place& a_rPlate, CKDetectorEvent& a_rZone, CKGameSpawnPoint& a_rBack,
                CKGameSpawnPoint& a_rThere, const std::function<void(ScriptTrigger&)>& a_rAddConditions = {})
{
    constexpr f32 k_fNear = 6.0f, k_fHalts = 2.5f; // seconds: time to read where it leads, and to step off
    Scripts scripts(a_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter& rHalt = AddHalt(scripts, rDomain, a_rZone, k_fHalts);
    CKDetectorEvent& rAllNear = AddPlateZone(scripts, a_rPlate, k_fNear);
    rAllNear.m_ui32Flags |= CKDetectorBase::k_NeedsAll;
    CKSekens* pCall = a_rLevel.m_Speech.Add({{{k_Pell,
                                               {u"Wait, that ring takes all of us!\\nCome to it together.",
                                                u"Attends, cet anneau nous emmène tous !\\nVenez-y ensemble."}}}},
                                            {.m_fCoolDown = 6.0f});
    ScriptTrigger calls = scripts.AddTrigger(rDomain), goes = scripts.AddTrigger(rDomain);
    scripts.AddTrigger(rDomain)
        .When(rAllNear.m_EnteredEvents)
        .If(a_rZone, CKDetectorEvent::k_ui32IsOccupied)
        .Send(rHalt, CKCounterBase::k_MsgRunReset);
    for (ScriptTrigger* pTrigger : {&calls, &goes})
    {
        pTrigger->When(rHalt.m_EndEvents)
            .If(a_rZone, CKDetectorEvent::k_ui32IsOccupied)
            .If(rAllNear, CKDetectorEvent::k_ui32IsOccupied, pTrigger == &goes);
        if (a_rAddConditions)
            a_rAddConditions(*pTrigger);
    }
    calls.Send(*pCall, CKSekens::k_MessagePlay);
    goes.Send(a_rBack, CKGameSpawnPoint::k_MakeCurrent).Send(a_rThere, CKGameSpawnPoint::k_GoThere);
}
} // namespace

Place GetPlateToHill()
{
    return GetRoad().Beside(GetRoad().FindAlong(k_Lakeside, 12.6f), -4.4f); // the stand doesn't hide it
}

Place GetPlateHome()
{
    return {{-40.0f, 0, -31.0f}, 180.0f};
}

Place GetPlateToRide()
{
    return {{-6.0f, 0, -0.5f}, 180.0f};
}

CKQ4GameModule& GetWayToHill(SampleLevel& a_rValleys)
{
    return GetTask(a_rValleys, k_szWayToHill);
}

CKIntegerCounter& CountWonTrials(SampleLevel& a_rValleys, Scripts& a_rScripts, CKTriggerDomain& a_rDomain)
{
    constexpr u32 k_ui32Trials = 8; // the last one waits beyond the hill
    CKQ4GameManager& rGame = *a_rValleys.m_pGameManager;
    CKIntegerCounter& rWon = a_rScripts.AddCounter(0, k_ui32Trials, 0);
    a_rScripts.AddTrigger(a_rDomain).When(rGame.m_StartEvents).Send(rWon, CKCounterBase::k_MsgReset);
    for (u32 trial = 0; trial < k_ui32Trials; ++trial)
        a_rScripts.AddTrigger(a_rDomain)
            .When(rGame.m_StartEvents)
            .If(rGame, k_ui32IsEventWon, CKComparator::k_Equal, true, trial)
            .Send(rWon, CKCounterBase::k_MsgAdd, 1);
    a_rScripts
        .AddTrigger(a_rDomain) // older saved games that began on the hill
        .When(rGame.m_StartEvents)
        .If(rGame, k_ui32IsEventWon, CKComparator::k_Equal, true, k_ui32LastTrial)
        .Send(rWon, CKCounterBase::k_MsgAdd, k_i32TrialsToHill);
    return rWon;
}

CKTimeCounter& AddHalt(Scripts& a_rScripts, CKTriggerDomain& a_rDomain, CKDetectorEvent& a_rZone, f32 a_fSeconds)
{
    CKTimeCounter& rHalt = a_rScripts.AddTimer(a_fSeconds);
    a_rScripts.AddTrigger(a_rDomain).When(a_rZone.m_EnteredEvents).Send(rHalt, CKCounterBase::k_MsgRunReset);
    a_rScripts.AddTrigger(a_rDomain).When(a_rZone.m_ExitedEvents).Send(rHalt, CKCounterBase::k_MsgStopReset);
    return rHalt;
}

// From the third trial on, until the last one is won. The task is to do as long as somebody should go there.
static void LeadToHill(Workshop& a_rValleys, const CKVector3& a_vPlate)
{
    constexpr f32 k_fLookRound = 0.5f, k_fNear = 7.5f, k_fBeyond = 12.0f;
    constexpr f32 k_fBelowLantern = 4.5f; // whoever comes so near has turned to it
    SampleLevel& rLevel = a_rValleys.m_rLevel;
    CKQ4GameManager& rGame = *rLevel.m_pGameManager;
    CKQ4GameModule& rTask = *a_rValleys.m_rWorld.AddTask(rLevel, k_szWayToHill);
    CKHkShowMover& rBeam = AddBeam(rLevel, a_vPlate);
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKIntegerCounter& rWon = CountWonTrials(rLevel, scripts, rDomain);
    CKTimeCounter& rLookRound = scripts.AddTimer(k_fLookRound);
    scripts.AddTrigger(rDomain)
        .When(rGame.m_StartEvents)
        .Send(rTask, CKGameModule::k_SetDone, true)
        .Send(rLookRound, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain)
        .WhenScripted(rLookRound.m_EndEvents)
        .If(rWon, CKIntegerCounter::k_Value, CKComparator::k_Greater, k_i32TrialsToHill - 1)
        .If(rGame, k_ui32IsEventWon, CKComparator::k_Equal, false, k_ui32LastTrial)
        .Send(rTask, CKGameModule::k_SetDone, false)
        .Send(rBeam, k_MsgSwitchOn);

    CKTriggerDomain& rToDo = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    CKDetectorEvent& rNear = scripts.AddZone(CKSphere{a_vPlate, k_fNear});
    const CKVector3 vBeyond = GetRoad().At(GetRoad().FindAlong(k_Lakeside, 12.6f + k_fBeyond)).m_vPoint;
    CKDetectorEvent& rBeyond = scripts.AddZone(CKSphere{a_rValleys.m_Stage.m_Land.Drop(vBeyond), k_fBeyond - 4.0f});
    const auto say = [&](const Words& a_raWords) {
        return rLevel.m_Speech.Add({{{k_Pell, a_raWords}}}, {.m_fCoolDown = 40.0f});
    };
    scripts.AddTrigger(rToDo)
        .When(scripts.AddZone(CKSphere{a_vPlate, k_fBelowLantern}).m_EnteredEvents)
        .Send(*say({u"There's the lantern! Onto the ring,\\nand up to the castle!",
                    u"Voilà la lanterne ! Sur l'anneau,\\net en route pour le château !"}),
              CKSekens::k_MessagePlay);
    constexpr f32 k_fGorge = -31.0f;
    const CKVector3 vGorge = GetRoad().At(GetRoad().FindAlong(k_Lakeside, k_fGorge)).m_vPoint;
    scripts.AddTrigger(rToDo)
        .When(scripts.AddZone(CKSphere{a_rValleys.m_Stage.m_Land.Drop(vGorge), k_fNear}).m_EnteredEvents)
        .Send(*say({u"The way to the castle hill begins by the lake:\\nalong the shore, at the lantern.",
                    u"Le chemin du château part du lac :\\nle long de la rive, à la lanterne."}),
              CKSekens::k_MessagePlay);
    scripts
        .AddTrigger(rToDo) // whoever comes from the village leaves on the other side
        .When(rNear.m_ExitedEvents)
        .If(rBeyond, CKDetectorEvent::k_ui32IsOccupied)
        .Send(*say({u"Wait, that way is the village!\\nThe castle hill is back there, by the lantern.",
                    u"Attends, par là c'est le village !\\nLe château, c'est derrière, à la lanterne."}),
              CKSekens::k_MessagePlay);
}

void AddSignpostToHill(Workshop& a_rValleys)
{
    const Place plate = GetPlateToHill();
    PutPlate(a_rValleys.m_Stage, plate);
    a_rValleys.m_Stage.Put(MakeTallSignpost(), plate.At(-0.5f, 1.75f, 75.0f));
    LeadToHill(a_rValleys, a_rValleys.m_Stage.m_Land.Drop(plate).m_vPoint);
}

void AddSignpostHome(Workshop& a_rHill)
{
    constexpr f32 k_fNear = 2.4f, k_fCoolDown = 12.0f; // nobody hears it who only begins beside it
    Put(a_rHill.m_Stage, GetPlateHome());
    CKSekens* pWords = a_rHill.m_rLevel.m_Speech.Add({{{k_Pell,
                                                        {u"Stay on that ring, and it takes us\\nback to the festival.",
                                                         u"Reste sur cet anneau, et il nous\\nramène à la fête."}}}},
                                                     {.m_fCoolDown = k_fCoolDown});
    Scripts scripts(a_rHill.m_rLevel);
    const CKVector3 vPlate = a_rHill.m_Stage.m_Land.Drop(GetPlateHome()).m_vPoint;
    scripts.AddTrigger(scripts.AddDomain())
        .When(scripts.AddZone(CKSphere{vPlate, k_fNear}).m_EnteredEvents)
        .Send(*pWords, CKSekens::k_MessagePlay);
}

void AddSignpostToRide(Workshop& a_rHill)
{
    Put(a_rHill.m_Stage, GetPlateToRide());
}

static CKGameSpawnPoint& FindStart(SampleLevel& a_rLevel, std::string_view a_sName)
{
    return **std::ranges::find(a_rLevel.m_pEntry->m_SpawnPoints, a_sName, &CKGameSpawnPoint::m_sName);
}

// To whoever steps on the ring: where it leads, or what it waits for.
static void TellOfRide(SampleLevel& a_rHill, CKDetectorEvent& a_rPlate)
{
    constexpr f32 k_fCoolDown = 8.0f;
    const std::pair<bool, Words> aaWords[] = {
        {false,
         {u"That ring leads to the night ride. But first\\nthe beacon must burn, or nobody sees the course!",
          u"Cet anneau mène à la course de nuit. Mais d'abord,\\nle fanal doit brûler, ou l'on ne verra pas la piste "
          u"!"}},
        {true,
         {u"Stay on the ring, all of you,\\nand the night ride begins!",
          u"Restez tous sur l'anneau,\\net la course de nuit commence !"}}};
    Scripts scripts(a_rHill);
    CKQ4GameModule& rBeacon = GetTask(a_rHill, "castle hill");
    for (const auto& [bBurns, aWords] : aaWords)
        scripts.AddTrigger(scripts.AddDomain(*a_rHill.m_pGameStructure, rBeacon, bBurns))
            .When(a_rPlate.m_EnteredEvents)
            .If(GetTask(a_rHill, "castle hill court"), CKGameModule::k_ui32IsDone)
            .Send(*a_rHill.GetService<CKSrvSekensor>(), CKSrvSekensor::k_MessageStop) // he is there already
            .Send(*a_rHill.m_Speech.Add({{{k_Pell, aWords}}}, {.m_fCoolDown = k_fCoolDown}), CKSekens::k_MessagePlay);
}

// Whoever has won it comes to the feast on the square; whoever leaves it is back in the court.
static void JoinRide(World& a_rWorld)
{
    constexpr i32 k_i32Ride = 11;
    constexpr u32 k_ui32IsEventGame = 1204;
    SampleLevel &rHill = a_rWorld.GetLevel(k_i32Hill), &rRide = a_rWorld.GetLevel(k_i32Ride);
    CKGameSpawnPoint& rCourt = FindStart(rHill, "hill ride");
    Scripts there(rHill);
    CKDetectorEvent& rPlate = AddPlateZone(there, GetPlateToRide());
    TellOfRide(rHill, rPlate);
    TravelFrom(rHill, GetPlateToRide(), rPlate, rCourt, *GetEventPlace(a_rWorld, k_ui32LastTrial),
               [&](ScriptTrigger& a_rTrigger) // or nobody sees the course
               { a_rTrigger.If(GetTask(rHill, "castle hill"), CKGameModule::k_ui32IsDone); });

    CKQ4GameManager& rGame = *rRide.m_pGameManager;
    Scripts back(rRide);
    CKTriggerDomain& rDomain = back.AddDomain();
    for (const auto& [eList, pPlace] :
         {std::pair{CKContestData::k_FirstRequest, &rCourt},
          {CKContestData::k_ContestOver, &FindStart(a_rWorld.GetLevel(k_i32Valleys), "feast")}})
        back.AddTrigger(rDomain)
            .When(rGame.m_Contests.m_aGameEventLists[eList])
            .If(rGame, k_ui32IsEventGame, false)
            .Send(*pPlace, CKGameSpawnPoint::k_GoThere);
}

void JoinSignposts(World& a_rWorld)
{
    SampleLevel &rValleys = a_rWorld.GetLevel(k_i32Valleys), &rHill = a_rWorld.GetLevel(k_i32Hill);
    CKGameSpawnPoint& rLake = FindStart(rValleys, "last trial");
    CKGameSpawnPoint& rFoot = *rHill.m_pEntry->m_SpawnPoints.front();
    CKSekens* pByDay = rValleys.m_Speech.Add(
        {{{k_Pell,
           {u"That's the way to the castle hill.\\nFirst the evening bell must ring!",
            u"C'est le chemin de la colline du château.\\nD'abord, la cloche du soir doit sonner !"}}}});
    CKSekens* pNotYet = rValleys.m_Speech.Add(
        {{{k_Pell,
           {u"First we win three trials! Their golden plate\\nlies up the road, by Odo's red and blue flags.",
            u"Gagnons d'abord trois épreuves ! Leur dalle dorée\\nest sur la route, sous les drapeaux d'Odo."}}}});
    Scripts there(rValleys);
    CKTriggerDomain& rDomain = there.AddDomain();
    CKIntegerCounter& rWon = CountWonTrials(rValleys, there, rDomain);
    CKDetectorEvent& rPlate = AddPlateZone(there, GetPlateToHill());
    const auto addWhileBell = [&](bool a_bHasRung) -> ScriptTrigger
    {
        return there
            .AddTrigger(there.AddDomain(*rValleys.m_pGameStructure, GetStoryTask(rValleys, k_EveningBell), a_bHasRung))
            .When(rPlate.m_EnteredEvents)
            .If(GetStageOrgan(rValleys), CKHkQ4SoundActivator::k_ui32IsRunning, false); // its band stands beside it
    };
    addWhileBell(false).Send(*pByDay, CKSekens::k_MessagePlay);
    addWhileBell(true)
        .If(rWon, CKIntegerCounter::k_Value, CKComparator::k_Less, k_i32TrialsToHill)
        .Send(*pNotYet, CKSekens::k_MessagePlay);
    TravelFrom(rValleys, GetPlateToHill(), rPlate, rLake, rFoot,
               [&](ScriptTrigger& a_rTrigger)
               { a_rTrigger.If(rWon, CKIntegerCounter::k_Value, CKComparator::k_Greater, k_i32TrialsToHill - 1); });

    Scripts back(rHill);
    constexpr f32 k_fOnIt = k_fPlateRadius + 0.1f; // who halts beside this one looks round
    TravelFrom(rHill, GetPlateHome(), AddPlateZone(back, GetPlateHome(), k_fOnIt), rFoot, rLake);
    JoinRide(a_rWorld);
}
