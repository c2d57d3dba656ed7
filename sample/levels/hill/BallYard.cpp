// The ball yard on the toll road: three hits on a target draw the bolt of the door that closes the way. Behind it sits
// a hungry pumpkin, which lets itself be pushed aside only after it has had a ball.

#include "authoring/Guides.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "camera/CKCameraSector.h"
#include "engine/CKMessages.h"
#include "fx/signs/CKCounterFx.h"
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

// In a porch so low that nobody gets over it. Its narrow middle lies before the pumpkin: whoever runs there stands
// straight before it, and never at its side, where pushing does nothing. Between its bars one sees whether it chews.
CKHkPushStackType2& PutPumpkin(Workshop& a_rShop, HayBales& a_rBales, const Place& a_rGate)
{
    constexpr f32 k_fDeep = 1.2f, k_fHigh = 3.8f, k_fFront = -0.13f, k_fFrom = 0.58f, k_fSplay = 0.6f;
    constexpr f32 k_fBehindLeaves = 0.65f;
    Stage& rStage = a_rShop.m_Stage;
    const f32 gate = a_rGate.m_vPoint.z, z = gate + k_fFront, x = a_rGate.m_vPoint.x;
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

    CKHkPushStackType2& rPumpkin = a_rBales.AddPumpkin({{x, Hill::k_fYards, gate + k_fBehindLeaves}, 180.0f}, true);
    rPumpkin.m_v3SolvedPosition += CKVector3{3.0f, 0, 2.0f}; // so far from the wall that nobody is caught behind it
    PutWayOut(rStage, x, a_rGate.m_vPoint.z - 1.8f);
    rPumpkin.m_fOpenDelay = 0.0f;                                         // one ball is enough for good
    rPumpkin.m_ui8OpenFlags |= CKHkPushStackType2::k_ui8LeavesLyingBalls; // from the target
    a_rShop.m_aWhenBuilt.push_back(
        [&rStage, x, gate] {
            AddPushField(rStage, {{x + 6.0f, Hill::k_fYards, k_fWayOut}, {x - 6.0f, Hill::k_fYards, gate + 0.15f}});
        });
    return rPumpkin;
}
constexpr f32 k_fNear = -6.0f, k_fFar = 3.6f; // z of the yard
constexpr CKBox k_Yard = {{Hill::k_fOuter, Hill::k_fYards + 4.0f, k_fFar},
                          {Hill::k_fInner, Hill::k_fYards - 1.0f, k_fNear - 2.0f}};
// So far inside that the yard's view looks through it.
constexpr Place k_Gate = {{Hill::k_fWay - 1.5f, 0, k_fFar}, 180.0f};

// The wall with the door, and footpaths that lead there from the way.
CKHkDoor& PutWall(Workshop& a_rShop)
{
    constexpr f32 k_fWall = 3.0f, k_fFrame = 0.5f * k_fPlankDoorWidth + 1.0f, k_fToWay = 6.0f;
    Stage& rStage = a_rShop.m_Stage;
    Dice dice(107);
    for (const f32 toWay : {-k_fToWay, k_fToWay})
        PutFootpath(rStage, k_Gate.m_vPoint, {Hill::k_fWay, 0, k_fFar + toWay});
    CKHkDoor& rDoor = AddPlankDoor(a_rShop, k_Gate);
    for (const auto& [from, to] : {std::pair(Hill::k_fInner - 0.5f, k_Gate.m_vPoint.x - k_fFrame),
                                   {k_Gate.m_vPoint.x + k_fFrame, Hill::k_fOuter - 0.4f}})
        rStage.Put(GiveWay(MakeRampart({from, Hill::k_fYards, k_fFar}, {to, Hill::k_fYards, k_fFar}, k_fWall, dice)));
    return rDoor;
}

// Beside the way, where the yard's view sees it and nobody stands behind what is being said. Neither a ball nor anybody
// else gets behind it: there, the ground ends.
CKHkHeroBallSpawner& AddYardMachine(Workshop& a_rShop, BallGame& a_rGame)
{
    constexpr u32 k_ui32Balls = 4;
    const Place machine = {{29.8f, 0, -2.2f}, 90.0f};
    constexpr f32 k_fChews = 4.5f; // or whoever has a ball at his feet would read that he can have one
    CKHkHeroBallSpawner& rMachine = a_rGame.AddMachine(a_rShop.m_Stage.m_Land.Drop(machine), k_ui32Balls, k_fChews);
    rMachine.m_ui32Flags &= ~CKHkHeroBallSpawner::k_WorksWhenDone; // then nobody needs a ball
    rMachine.m_ui32Flags |= CKHkHeroBallSpawner::k_LifeStartsWithFirstHero;
    rMachine.m_fBallLife = 40.0f; // nobody takes one far along
    // Whoever looks there roughly hits it, whatever friends stand there. The sign lies before the ring: who comes near
    // has it beside him, or overhead.
    for (CKHkHeroBall* pBall : rMachine.m_pCpnt->m_ppBalls)
    {
        pBall->m_fAimAngleH = 115.0f;
        pBall->m_fAimAngleV = 89.0f;
        pBall->m_fAimMinDist = 0.5f;
        pBall->m_ui32Flags |= CKHkHeroBall::k_OnlyForTargets;
    }
    return rMachine;
}

// It faces the yard's view, so one sees the sign of the kick on it, and what it has taken above; and a little towards
// the machine, from where most balls come.
CKHkEnemyTarget& AddYardTarget(Workshop& a_rShop, BallGame& a_rGame)
{
    CKHkEnemyTarget& rTarget = a_rGame.AddTarget(a_rShop.m_Stage.m_Land.Drop(Place{{39.6f, 0, 2.0f}, 207.0f}), k_Yard);
    rTarget.m_pCounterFx->m_fHeightOffset = 0.9f;
    return rTarget;
}

// Friends watch from beside the way: no ball flies there, to the target or into the pumpkin's mouth.
CKHkTrackerManager& AddSpectators(Workshop& a_rShop)
{
    TrackedZone watched = {.m_Box = k_Yard};
    for (const CKVector3& v : {CKVector3{31.4f, 0, 2.2f}, {30.0f, 0, 1.8f}})
        watched.m_aPlaces.push_back(a_rShop.m_Stage.m_Land.Drop(Place{v, 160.0f}));
    return AddTracker(a_rShop.m_rLevel, watched, {});
}

class HillBallYard
{
public:
    HillBallYard(World& a_rWorld, Workshop& a_rShop, HayBales& a_rBales);

    void AddViews();
    void TellOfTarget();
    void TellOfPumpkin();

private:
    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    Scripts m_Scripts{m_rLevel};
    CKQ4GameModule& m_rTask;
    CKHkDoor& m_rDoor;
    BallGame m_Game;
    CKHkHeroBallSpawner& m_rMachine;
    CKHkEnemyTarget& m_rTarget;
    CKHkPushStackType2& m_rPumpkin;
    CKHkTrackerManager& m_rWatching;
    CKTriggerDomain& m_rToDo;
    CKTriggerDomain& m_rAlways;
    CKTimeCounter& m_rToFeed; // until somebody is told again; these two
    CKTimeCounter& m_rToPush;
    CKSekens* m_pHungry = nullptr;
};

HillBallYard::HillBallYard(World& a_rWorld, Workshop& a_rShop, HayBales& a_rBales)
    : m_rShop(a_rShop)
    , m_rTask(*a_rWorld.AddTask(a_rShop.m_rLevel, "castle hill pumpkin"))
    , m_rDoor(PutWall(a_rShop))
    , m_Game(a_rShop)
    , m_rMachine(AddYardMachine(a_rShop, m_Game))
    , m_rTarget(AddYardTarget(a_rShop, m_Game))
    , m_rPumpkin(PutPumpkin(a_rShop, a_rBales, k_Gate))
    , m_rWatching(AddSpectators(a_rShop))
    , m_rToDo(m_Scripts.AddDomain(*a_rShop.m_rLevel.m_pGameStructure, m_rTask))
    , m_rAlways(m_Scripts.AddDomain())
    , m_rToFeed(m_Scripts.AddTimer(35.0f, 0))
    , m_rToPush(m_Scripts.AddTimer(12.0f, 0))
{
    constexpr u32 k_ui32Enabled = 1;
    for (CKBaseObject* pObject : {static_cast<CKBaseObject*>(&m_rDoor), static_cast<CKBaseObject*>(&m_rTarget),
                                  static_cast<CKBaseObject*>(&m_rPumpkin), static_cast<CKBaseObject*>(&m_rMachine),
                                  static_cast<CKBaseObject*>(&m_rWatching)})
        m_rTask.m_aChanges.push_back({pObject, k_ui32Enabled, 0, 1});
    PutLamp(a_rShop.m_Stage, Place{{42.6f, 0, 1.8f}, -90.0f});
}

// The second one as soon as the pumpkin is seen: nearer, and until somebody is past it.
void HillBallYard::AddViews()
{
    CKCameraSector& rYardView =
        AddHillYardView(m_rShop, k_fNear - 0.8f, k_fFar + 1.2f, {35.4f, 8.8f, -12.0f}, {35.4f, 0.5f, -0.5f});
    CKCameraSector& rGateView =
        AddHillYardView(m_rShop, k_fFar - 4.5f, k_fWayOut, {34.6f, 7.2f, -7.2f}, {34.6f, 0.8f, 3.4f});
    rGateView.m_ui8Flags = 0;
    rGateView.m_ui8Priority = 1;
    m_Scripts.AddTrigger(m_rAlways).When(m_rDoor.m_evOpened).Send(rGateView, k_MsgSwitchOn);
    const CKBox behind = {{Hill::k_fOuter, Hill::k_fYards + 4.0f, k_fWayOut + 1.5f},
                          {Hill::k_fInner, Hill::k_fYards - 1.0f, k_fWayOut}};
    m_Scripts.AddTrigger(m_rAlways)
        .When(m_Scripts.AddZone(behind).m_EnteredEvents)
        .Send(m_rToFeed, CKCounterBase::k_MsgStopReset)
        .Send(m_rToPush, CKCounterBase::k_MsgStopReset)
        .Send(rYardView, k_MsgSwitchOff)
        .Send(rGateView, k_MsgSwitchOff);
}

void HillBallYard::TellOfTarget()
{
    CKTimeCounter& rPatience = AddYardHint(
        m_rShop, m_rToDo, m_Scripts.AddZone(k_Yard).m_EnteredEvents, m_rDoor,
        {u"Strike the machine, and a ball comes out.\\nThree hits on the target open the door!",
         u"Un coup sur la machine, et une balle en sort.\\nTrois fois dans la cible, et la porte s'ouvre !"});
    // Whoever plays needs no telling, least of all with his last hit.
    m_Scripts.AddTrigger(m_rToDo)
        .When(m_rMachine.m_evPlayStarted)
        .When(m_rTarget.m_evHit)
        .Send(rPatience, CKCounterBase::k_MsgRunReset);
    AddHillHint(m_rShop, m_rToDo, m_rMachine.m_evPlayStarted,
                {k_Orla,
                 {u"Run towards the target, until #$3# shows on it.\\nThen kick!",
                  u"Cours vers la cible : quand #$3# s'y affiche,\\nfrappe !"}},
                15.0f)
        .If(m_rDoor, CKHkDoor::k_ui32IsClosed);
    m_pHungry = m_rLevel.m_Speech.Add({{{k_Pell,
                                         {u"A hungry pumpkin! Kick a ball into its mouth,\\n"
                                          u"then push it straight on.",
                                          u"Une citrouille affamée ! Une balle dans sa bouche,\\n"
                                          u"puis pousse-la tout droit."}}}},
                                      {.m_fCoolDown = 20.0f, .m_ui32Flags = k_ui32ToItsEnd});
    m_Scripts.AddTrigger(m_rToDo)
        .When(m_rTarget.m_evDestroyed)
        .Send(m_rDoor, CKHkDoor::k_MsgOpen)
        .Send(*m_pHungry, CKSekens::k_MessagePlay)
        .Send(m_rTask, CKGameModule::k_SetDone, true);
    // The next balls are for the pumpkin.
    m_Scripts.AddTrigger(m_rAlways).When(m_rDoor.m_evOpened).Send(m_rTarget, k_MsgSwitchOff);
}

// Until it is fed, then until somebody is past it.
void HillBallYard::TellOfPumpkin()
{
    constexpr f32 k_fBlocks = 1.6f;
    const CKVector3 vGate = m_rPumpkin.m_v3HomePosition;
    CKDetectorEvent& rInWay =
        m_Scripts.AddZone(CKBox{vGate + CKVector3{0.9f, 1.0f, k_fBlocks}, vGate - CKVector3{0.9f, 1.0f, 0.9f}});
    m_Scripts.WatchOnly(rInWay, *m_rPumpkin.m_pNode);
    m_Scripts.AddTrigger(m_rAlways).When(m_rDoor.m_evOpened).Send(m_rToFeed, CKCounterBase::k_MsgRunReset);
    m_Scripts.AddTrigger(m_rAlways).When(m_rToFeed.m_PeriodEvents).Send(*m_pHungry, CKSekens::k_MessagePlay);
    m_Scripts.AddTrigger(m_rAlways)
        .When(m_rPumpkin.m_aMouthEvents[CKHkPushStackType2::k_OpenTakenEvent])
        .If(rInWay, CKDetectorEvent::k_ui32IsOccupied)
        .Send(*m_pHungry, CKSekens::k_MessagePlay);

    CKEventList& rFed = m_rPumpkin.m_aMouthEvents[CKHkPushStackType2::k_FedEvent];
    AddHillHint(
        m_rShop, m_rAlways, rFed,
        {k_Joss,
         {u"It has had enough! Right before it, press #$3#, hold on\\nand run: straight on, between the stripes!",
          u"Elle n'a plus faim ! Juste devant elle, appuie sur #$3#,\\ntiens bon et cours tout droit, entre les "
          u"rayures !"}},
        5.0f)
        .When(m_rToPush.m_PeriodEvents)
        .If(rInWay, CKDetectorEvent::k_ui32IsOccupied);
    m_Scripts.AddTrigger(m_rAlways)
        .When(rFed)
        .Send(m_rMachine, k_MsgSwitchOff)
        .Send(m_rWatching, k_MsgSwitchOff)
        .Send(m_rToFeed, CKCounterBase::k_MsgStopReset)
        .Send(m_rToPush, CKCounterBase::k_MsgRunReset);
    m_Scripts.AddTrigger(m_rAlways)
        .When(m_rPumpkin.m_aEvents[CKHkPushStack::k_MoveEvent])
        .Send(m_rToPush, CKCounterBase::k_MsgRunReset);
    AddHillHint(m_rShop, m_rAlways, rInWay.m_ExitedEvents,
                {k_Joss,
                 {u"Now there's room beside it!\\nOn, up to the castle!",
                  u"Maintenant, on passe à côté !\\nEn avant, vers le château !"}})
        .If(m_rPumpkin, CKHkPushStack::k_IsHeld); // it is out of the way for whoever comes again, too
    m_Scripts.AddTrigger(m_rAlways).When(rInWay.m_ExitedEvents).Send(m_rToPush, CKCounterBase::k_MsgStopReset);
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
    HillBallYard yard(a_rWorld, a_rShop, a_rBales);
    yard.AddViews();
    yard.TellOfTarget();
    yard.TellOfPumpkin();
}
