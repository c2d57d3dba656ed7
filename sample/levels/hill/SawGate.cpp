// A saw crosses the only gap in a wall behind the gap in the road. A lever beyond it draws it in.

#include "authoring/Guides.h"
#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "levelobjects/guides/CKHkTrackerManager.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkPushKillObject.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Levels.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Lever.h"
#include "sample/props/Ruins.h"
#include "sample/props/Saw.h"

// Until he has found the lever, friends wait beside the gap, on the side where they are: whoever goes through sees
// them.
static CKHkTrackerManager& LetFriendsWait(Workshop& a_rShop, const CKVector3& a_vGap)
{
    constexpr f32 k_fBefore = 8.5f, k_fBehind = 7.0f, k_fToWall = 2.6f;
    TrackedZone zone = {.m_Box = {{a_vGap.x + k_fBefore, Hill::k_fChapel + 3.0f, Hill::k_fOuter},
                                  {a_vGap.x - k_fBehind, Hill::k_fChapel - 2.0f, Hill::k_fInner}}};
    for (const f32 side : {k_fToWall, -k_fToWall})
        for (const f32 aside : {3.4f, -3.0f})
            zone.m_aPlaces.push_back(
                a_rShop.m_Stage.m_Land.Drop(Place{a_vGap + CKVector3{side, 0, aside}}.Facing(a_vGap)));
    return AddTracker(a_rShop.m_rLevel, zone, {});
}

// A door that only friends know: none of them runs through a saw that somebody has left running.
static CKHkDoor& CloseToFriends(Workshop& a_rShop, const CKVector3& a_vGap)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKHkDoor& rWay = *rLevel.AddMeca<CKHkDoor>();
    rWay.m_pNode = rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, a_vGap);
    rWay.m_ui32Flags |= CKHkDoor::k_OpenWhenOn;
    a_rShop.m_Stage.m_aDoorways.push_back({&rWay, a_vGap});
    return rWay;
}

void AddSawGate(Workshop& a_rShop)
{
    constexpr f32 k_fX = -20.0f, k_fLane = 34.6f, k_fWall = 3.6f, k_fHalf = 0.5f * k_fSawLane + 0.3f;
    constexpr u32 k_ui32Enabled = 1;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Stage& rStage = a_rShop.m_Stage;
    Dice dice(132);
    for (const auto& [from, to] :
         {std::pair(Hill::k_fInner - 0.5f, k_fLane - k_fHalf), {k_fLane + k_fHalf, Hill::k_fOuter - 0.4f}})
        rStage.Put(GiveWay(MakeRampart({k_fX, Hill::k_fChapel, from}, {k_fX, Hill::k_fChapel, to}, k_fWall, dice)));
    CKHkPushKillObject& rSaw = AddSlotSaw(a_rShop, {{k_fX, 0, k_fLane}, 90.0f}, 2.0f); // newcomers learn it here
    // Straight through the gap, however long somebody waits before it.
    CKCameraSector& rView = AddStraightView(
        a_rShop, {k_fX + 11.4f, Hill::k_fChapel + 5.3f, k_fLane}, {k_fX, Hill::k_fChapel, k_fLane},
        {{k_fX + 7.5f, Hill::k_fChapel + 6.0f, Hill::k_fOuter}, {k_fX - 1.2f, Hill::k_fChapel - 2.0f, Hill::k_fInner}});
    // Whoever waits before the saw sees it through the gap, over the heads of his friends.
    constexpr f32 k_fBeyond = 4.4f, k_fAside = 1.0f, k_fLeverSize = 1.7f;
    const Place lever = rStage.m_Land.Drop(Place{{k_fX - k_fBeyond, 0, k_fLane - k_fAside}, 90.0f});
    CKHkHeroActivator& rLever = AddLever(a_rShop, lever, {u"#$3# Stop the saw", u"#$3# Arrêter la scie"}, k_fLeverSize);
    Model lamp;
    const CKVector3 vLampTop = k_vUpwards * 3.6f, vArm = {-1.4f, 0, 0};
    lamp.AddBeam(k_Timber, k_vUpwards * -0.3f, vLampTop, 0.14f);
    lamp.AddBeam(k_Timber, vLampTop, vLampTop + vArm, 0.1f);
    lamp.Add(MakeLantern(k_Candlelight), Place{vLampTop + vArm - k_vUpwards * 0.05f});
    lamp.AddSolidPost({}, 0.12f, 3.6f);
    rStage.Put(std::move(lamp), lever.At(1.4f, 0)); // one fits between them

    CKQ4GameModule& rTask = *a_rShop.m_rWorld.AddTask(rLevel, "castle hill saw");
    constexpr CKVector3 k_vGap = {k_fX, Hill::k_fChapel, k_fLane};
    CKHkTrackerManager& rWaiting = LetFriendsWait(a_rShop, k_vGap);
    CKHkDoor& rWay = CloseToFriends(a_rShop, k_vGap);
    for (CKHkMecaBase* pObject : std::initializer_list<CKHkMecaBase*>{&rSaw, &rWaiting, &rWay})
        rTask.m_aChanges.push_back({pObject, k_ui32Enabled, 0, 1});
    EndWith(rTask, rLever);
    Scripts scripts(rLevel);
    ShowUntilDone(a_rShop, rView, rTask);
    CKTriggerDomain& rWhileItRuns = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    // From the bridge on: whoever runs is through before he has heard it.
    constexpr CKBox k_Before = {{Hill::k_fGapFrom - 2.0f, Hill::k_fChapel + 1.5f, Hill::k_fOuter},
                                {k_fX + 2.0f, Hill::k_fChapel - 1.0f, Hill::k_fInner}};
    constexpr f32 k_fPatience = 6.0f;
    CKDetectorEvent& rBefore = scripts.AddZone(k_Before);
    CKTimeCounter& rPatience = scripts.AddTimer(k_fPatience, 0);
    scripts.AddTrigger(rWhileItRuns).When(rBefore.m_EnteredEvents).Send(rPatience, CKCounterBase::k_MsgRunReset);
    AddHillHint(a_rShop, rWhileItRuns, rBefore.m_EnteredEvents,
                {k_Joss,
                 {u"One of us runs across behind the saw!\\nThe lever there stops it for the others.",
                  u"L'un de nous passe juste après la scie !\\nLe levier là-bas l'arrête pour tous."}})
        .When(rPatience.m_PeriodEvents) // the bridge may be laid behind him
        .If(rBefore, CKDetectorEvent::k_ui32IsOccupied)
        .If(GetTask(rLevel, "castle hill bridge"), CKGameModule::k_ui32IsDone); // or he falls through there
    scripts.AddTrigger(rWhileItRuns)
        .When(rLever.m_ActivateEvents)
        .Send(rSaw, k_MsgSwitchOff)
        .Send(rWaiting, k_MsgSwitchOff)
        .Send(rWay, CKHkDoor::k_MsgOpen)
        .Send(rLever, k_MsgSwitchOff)
        .Send(rTask, CKGameModule::k_SetDone, true);
}
