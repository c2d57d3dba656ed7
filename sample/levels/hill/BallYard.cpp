// The ball yard on the toll road: three hits on a target draw the bolt of the door that closes the way. Behind it sits
// a hungry pumpkin, which lets itself be pushed aside only after it has had a ball.

#include "authoring/Guides.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "camera/CKCameraSector.h"
#include "engine/CKMessages.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/guides/CKHkTrackerManager.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "mechanisms/CKHkHeroBall.h"
#include "mechanisms/CKHkHeroBallSpawner.h"
#include "mechanisms/push/CKHkPushStackType2.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/BallGame.h"
#include "sample/props/Furniture.h"
#include "sample/props/HayBales.h"
#include "sample/props/Layout.h"
#include "sample/props/Ledges.h"
#include "sample/props/PlankDoor.h"
#include "sample/props/Ruins.h"
#include "script/speech/CKSekens.h"

#include <cmath>

namespace
{
constexpr f32 k_fWayOut = 8.0f; // z up to which the pumpkin is pushed: there the yard's ground ends

// From before the door, so that one sees it when that opens.
void PutWayOut(Stage& a_rStage, f32 a_fX, f32 a_fFrom)
{
    constexpr f32 k_fHalf = 0.56f;
    const f32 length = k_fWayOut - a_fFrom;
    Model stripes;
    for (const f32 x : {-k_fHalf, k_fHalf})
        AddStripes(stripes, {x, 0, 0}, {x, 0, length});
    AddStripes(stripes, {-k_fHalf, 0, length}, {k_fHalf, 0, length});
    a_rStage.Put(stripes, Place{{a_fX, 0, a_fFrom}});
    a_rStage.m_Ground.AddPatch({.m_Place = {{a_fX, 0, a_fFrom + 0.5f * length}},
                                .m_vSize = {2.0f * k_fHalf + 0.5f, length + 0.5f},
                                .m_Tint = Rgb(0xE8D088),
                                .m_fRounding = 0.3f});
}

// In a porch that leads whoever runs through it to its narrow middle, and so low that nobody gets over it. Between its
// bars one sees whether it chews.
CKHkPushStackType2& PutPumpkin(Workshop& a_rShop, HayBales& a_rBales, const Place& a_rGate)
{
    constexpr f32 k_fDeep = 1.2f, k_fHigh = 3.8f, k_fFront = 0.3f, k_fFrom = 0.53f, k_fSplay = 0.9f;
    Stage& rStage = a_rShop.m_Stage;
    const f32 z = a_rGate.m_vPoint.z + k_fFront, x = a_rGate.m_vPoint.x;
    Model porch;
    for (const f32 side : {-1.0f, 1.0f})
    {
        const auto at = [&](f32 a_fAlong, f32 a_fHeight) // 0: where it is narrow
        {
            return CKVector3{side * (k_fFrom + 0.06f + k_fSplay * std::abs(a_fAlong)), a_fHeight, 0.55f * a_fAlong};
        };
        for (const f32 post : {-1.0f, -0.5f, 0.0f, 0.5f, 1.0f})
            porch.AddBeam(k_Timber, at(post, -0.3f), at(post, k_fPlankDoorHeight), 0.08f);
        for (const f32 height : {0.5f, k_fPlankDoorHeight - 0.3f})
            for (const f32 end : {-1.0f, 1.0f})
                porch.AddBeam(k_Timber, at(0.0f, height), at(end, height), 0.07f);
        porch.m_aSolids.push_back(MakeJamb(side, k_fFrom, k_fSplay + 0.1f, k_fHigh, k_fSplay, 0.5f * k_fDeep));
    }
    rStage.Put(porch, Place{{x, 0, z + 0.5f * k_fDeep}});
    Model lintel;
    lintel.AddPlatform({x, Hill::k_fYards + k_fPlankDoorHeight, z + 0.5f * k_fDeep},
                       {2.0f * (k_fFrom + k_fSplay), k_fHigh - k_fPlankDoorHeight, k_fDeep});
    AddFloor(a_rShop.m_rLevel, GiveWay(std::move(lintel)).m_aSolids.front());

    CKHkPushStackType2& rPumpkin =
        a_rBales.AddPumpkin({{x, Hill::k_fYards, z + 0.35f}, 180.0f}, true); // close behind the leaves
    rPumpkin.m_v3SolvedPosition += CKVector3{3.0f, 0, 2.0f}; // so far from the wall that nobody is caught behind it
    PutWayOut(rStage, x, a_rGate.m_vPoint.z - 1.8f);
    rPumpkin.m_fOpenDelay = 0.0f;                                         // one ball is enough for good
    rPumpkin.m_ui8OpenFlags |= CKHkPushStackType2::k_ui8LeavesLyingBalls; // from the target
    a_rShop.m_aWhenBuilt.push_back(
        [&rStage, x, z] {
            AddPushField(rStage, {{x + 6.0f, Hill::k_fYards, k_fWayOut}, {x - 6.0f, Hill::k_fYards, z - 0.15f}});
        });
    return rPumpkin;
}
} // namespace

CKCameraSector& AddHillYardView(Workshop& a_rShop, f32 a_fFrom, f32 a_fTo, CKVector3 a_vEye, CKVector3 a_vMiddle)
{
    constexpr f32 k_fHighest = 10.0f, k_fWide = 71.0f;
    a_vEye.y += Hill::k_fYards;
    a_vMiddle.y += Hill::k_fYards;
    return AddStraightView(
        a_rShop, a_vEye, a_vMiddle,
        {{Hill::k_fOuter, Hill::k_fYards + k_fHighest, a_fTo}, {Hill::k_fInner, Hill::k_fYards - 1.0f, a_fFrom}},
        k_fWide);
}

void AddHillBallYard(World& a_rWorld, Workshop& a_rShop, HayBales& a_rBales)
{
    constexpr f32 k_fNear = -6.0f, k_fFar = 3.6f, k_fWall = 3.0f, k_fFrame = 0.5f * k_fPlankDoorWidth + 1.0f;
    constexpr u32 k_ui32Enabled = 1, k_ui32Balls = 4;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Stage& rStage = a_rShop.m_Stage;
    CKQ4GameModule& rTask = *a_rWorld.AddTask(rLevel, "castle hill pumpkin");

    Dice dice(107);
    // So far inside that the yard's view looks through it.
    const Place gate = {{Hill::k_fWay - 1.5f, 0, k_fFar}, 180.0f};
    for (const f32 toWay : {-6.0f, 6.0f})
        PutFootpath(rStage, gate.m_vPoint, {Hill::k_fWay, 0, k_fFar + toWay});
    CKHkDoor& rDoor = AddPlankDoor(a_rShop, gate);
    for (const auto& [from, to] : {std::pair(Hill::k_fInner - 0.5f, gate.m_vPoint.x - k_fFrame),
                                   {gate.m_vPoint.x + k_fFrame, Hill::k_fOuter - 0.4f}})
        rStage.Put(GiveWay(MakeRampart({from, Hill::k_fYards, k_fFar}, {to, Hill::k_fYards, k_fFar}, k_fWall, dice)));

    const CKBox yard = {{Hill::k_fOuter, Hill::k_fYards + 4.0f, k_fFar},
                        {Hill::k_fInner, Hill::k_fYards - 1.0f, k_fNear - 2.0f}};
    BallGame game(a_rShop);
    // Beside the way, where the yard's view sees it and nobody stands behind what is being said. Neither a ball nor
    // anybody else gets behind it: there, the ground ends.
    const Place machine = {{29.8f, 0, -2.2f}, 90.0f};
    CKHkHeroBallSpawner& rMachine = game.AddMachine(rStage.m_Land.Drop(machine), k_ui32Balls);
    rMachine.m_ui32Flags &= ~CKHkHeroBallSpawner::k_WorksWhenDone; // then nobody needs a ball
    rMachine.m_ui32Flags |= CKHkHeroBallSpawner::k_LifeStartsWithFirstHero;
    rMachine.m_fBallLife = 40.0f; // nobody takes one far along
    // Whoever looks there roughly hits it, from right before it as well, and whatever friends stand there.
    for (CKHkHeroBall* pBall : rMachine.m_pCpnt->m_ppBalls)
    {
        pBall->m_fAimAngleH = 65.0f;
        pBall->m_fAimAngleV = 75.0f;
        pBall->m_fAimMinDist = 0.5f;
        pBall->m_ui32Flags |= CKHkHeroBall::k_OnlyForTargets;
    }
    CKHkEnemyTarget& rTarget = game.AddTarget(rStage.m_Land.Drop(Place{{42.0f, 0, -0.2f}, 256.0f}), yard);
    CKHkPushStackType2& rPumpkin = PutPumpkin(a_rShop, a_rBales, gate);
    // Friends watch from beside the way: no ball flies there, to the target or into the pumpkin's mouth.
    TrackedZone watched = {.m_Box = yard};
    for (const CKVector3& v : {CKVector3{38.8f, 0, -4.8f}, {40.2f, 0, -4.4f}})
        watched.m_aPlaces.push_back(rStage.m_Land.Drop(Place{v, -10.0f}));
    CKHkTrackerManager& rWatching = AddTracker(rLevel, watched, {});
    for (CKBaseObject* pObject : {static_cast<CKBaseObject*>(&rDoor), static_cast<CKBaseObject*>(&rTarget),
                                  static_cast<CKBaseObject*>(&rPumpkin), static_cast<CKBaseObject*>(&rMachine),
                                  static_cast<CKBaseObject*>(&rWatching)})
        rTask.m_aChanges.push_back({pObject, k_ui32Enabled, 0, 1});

    PutLamp(rStage, Place{{42.6f, 0, 1.8f}, -90.0f});
    // The second one as soon as the pumpkin is seen: nearer, and until somebody is past it.
    CKCameraSector& rYardView =
        AddHillYardView(a_rShop, k_fNear - 0.8f, k_fFar + 1.2f, {35.4f, 8.8f, -12.0f}, {35.4f, 0.5f, -0.5f});
    CKCameraSector& rGateView =
        AddHillYardView(a_rShop, k_fFar - 4.5f, k_fWayOut, {34.6f, 7.2f, -7.2f}, {34.6f, 0.8f, 3.4f});
    rGateView.m_ui8Flags = 0;
    rGateView.m_ui8Priority = 1;
    Scripts scripts(rLevel);
    CKTriggerDomain& rToDo = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    AddYardHint(a_rShop, rToDo, scripts.AddZone(yard).m_EnteredEvents, rDoor,
                {u"Strike the machine, and a ball comes out.\\nThree hits on the target open the door!",
                 u"Un coup sur la machine, et une balle en sort.\\nTrois fois dans la cible, et la porte s'ouvre !"});
    AddHillHint(a_rShop, rToDo, rMachine.m_evPlayStarted,
                {k_Orla,
                 {u"Face the target, and wait until a ring lies on it.\\nThen kick with #$3#!",
                  u"Regarde la cible, et attends qu'un anneau s'y pose.\\nFrappe alors avec #$3# !"}},
                15.0f)
        .If(rDoor, CKHkDoor::k_ui32IsClosed);
    CKSekens* pHungry = rLevel.m_Speech.Add({{{k_Pell,
                                               {u"A hungry pumpkin! Kick a ball into its mouth,\\n"
                                                u"then push it straight on.",
                                                u"Une citrouille affam\u00E9e ! Une balle dans sa bouche,\\n"
                                                u"puis pousse-la tout droit."}}}},
                                            {.m_fCoolDown = 20.0f, .m_ui32Flags = k_ui32ToItsEnd});
    scripts.AddTrigger(rToDo)
        .When(rTarget.m_evDestroyed)
        .Send(rDoor, CKHkDoor::k_MsgOpen)
        .Send(*pHungry, CKSekens::k_MessagePlay)
        .Send(rTask, CKGameModule::k_SetDone, true);
    CKTriggerDomain& rAlways = scripts.AddDomain();
    // The next balls are for the pumpkin.
    scripts.AddTrigger(rAlways).When(rDoor.m_evOpened).Send(rTarget, k_MsgSwitchOff);

    // Until it is fed, then until somebody is past it.
    constexpr f32 k_fPatience = 35.0f, k_fPatienceToPush = 12.0f, k_fBlocks = 1.6f;
    CKTimeCounter &rPatience = scripts.AddTimer(k_fPatience, 0), &rToPush = scripts.AddTimer(k_fPatienceToPush, 0);
    scripts.AddTrigger(rAlways)
        .When(rDoor.m_evOpened)
        .Send(rGateView, k_MsgSwitchOn)
        .Send(rPatience, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rAlways).When(rPatience.m_PeriodEvents).Send(*pHungry, CKSekens::k_MessagePlay);
    CKEventList& rFed = rPumpkin.m_aMouthEvents[CKHkPushStackType2::k_FedEvent];
    const CKVector3 vGate = rPumpkin.m_v3HomePosition;
    CKDetectorEvent& rInWay =
        scripts.AddZone(CKBox{vGate + CKVector3{0.9f, 1.0f, k_fBlocks}, vGate - CKVector3{0.9f, 1.0f, 0.9f}});
    scripts.WatchOnly(rInWay, *rPumpkin.m_pNode);
    scripts.AddTrigger(rAlways)
        .When(rPumpkin.m_aMouthEvents[CKHkPushStackType2::k_OpenTakenEvent])
        .If(rInWay, CKDetectorEvent::k_ui32IsOccupied)
        .Send(*pHungry, CKSekens::k_MessagePlay);
    AddHillHint(a_rShop, rAlways, rFed,
                {k_Joss,
                 {u"It has had enough! Hold it with #$3# and run:\\nstraight on, between the stripes!",
                  u"Elle n'a plus faim ! Tiens-la avec #$3# et cours :\\ntout droit, entre les rayures !"}},
                5.0f)
        .When(rToPush.m_PeriodEvents)
        .If(rInWay, CKDetectorEvent::k_ui32IsOccupied);
    scripts.AddTrigger(rAlways)
        .When(rFed)
        .Send(rMachine, k_MsgSwitchOff)
        .Send(rWatching, k_MsgSwitchOff)
        .Send(rPatience, CKCounterBase::k_MsgStopReset)
        .Send(rToPush, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rAlways)
        .When(rPumpkin.m_aEvents[CKHkPushStack::k_MoveEvent])
        .Send(rToPush, CKCounterBase::k_MsgRunReset);
    AddHillHint(
        a_rShop, rAlways, rInWay.m_ExitedEvents,
        {k_Joss,
         {u"The way is free!\\nOn, up to the castle!", u"La voie est libre !\\nEn avant, vers le ch\u00E2teau !"}})
        .If(rPumpkin, CKHkPushStack::k_IsHeld); // it is out of the way for whoever comes again, too
    scripts.AddTrigger(rAlways).When(rInWay.m_ExitedEvents).Send(rToPush, CKCounterBase::k_MsgStopReset);
    const CKBox behind = {{Hill::k_fOuter, Hill::k_fYards + 4.0f, k_fWayOut + 1.5f},
                          {Hill::k_fInner, Hill::k_fYards - 1.0f, k_fWayOut}};
    scripts.AddTrigger(rAlways)
        .When(scripts.AddZone(behind).m_EnteredEvents)
        .Send(rPatience, CKCounterBase::k_MsgStopReset)
        .Send(rToPush, CKCounterBase::k_MsgStopReset)
        .Send(rYardView, k_MsgSwitchOff)
        .Send(rGateView, k_MsgSwitchOff);
}
