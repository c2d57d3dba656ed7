// A basket on a cable, up to the rock from which planks lead across the gap. Orla pulls it up the ramp, and waits.

#include "authoring/Cameras.h"
#include "authoring/Curves.h"
#include "authoring/Scripts.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTaskWay.h"
#include "camera/CKSrvCamera.h"
#include "engine/CKMessages.h"
#include "game/progress/CKQ4GameModule.h"
#include "hero/CKGrpHeroBase.h"
#include "levelobjects/CKHkTelepherTowed.h"
#include "render/CKSpline4.h"
#include "sample/levels/DoorScene.h"
#include "sample/levels/Levels.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/CableCar.h"
#include "sample/props/Layout.h"
#include "script/cinematics/CKCinematicScene.h"

static constexpr f32 k_fStation = 22.5f; // x

// Whoever comes there for the first time sees what it is for, once the view behind him is through the gateway. Until
// somebody has sat in it, the view also turns back to it when he has come up to the brink, and "ahead" then leads
// there.
static void ShowBasket(Workshop& a_rShop, CKHkTelepher& a_rCar, CKEventList& a_rAtBrink)
{
    constexpr f32 k_fFrom = 22.0f, k_fPast = 17.0f;
    constexpr CKBox k_Around = {{k_fFrom, Hill::k_fStore + 6.0f, Hill::k_fOuter},
                                {k_fPast, Hill::k_fStore - 2.0f, Hill::k_fInner}};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    const Land& rLand = a_rShop.m_Stage.m_Land;
    CKGameModule& rBridge = GetTask(rLevel, "castle hill bridge");
    Scripts scripts(rLevel);
    const auto showTo = [&](CKEventList& a_rComes, const Glance& a_rGlance) -> CKTriggerDomain&
    {
        CKTriggerDomain& rNotFound = scripts.AddDomain();
        scripts.AddTrigger(rNotFound).When(a_rCar.m_BoardEvents).Send(rNotFound, CKTriggerDomain::k_MsgDeactivate);
        scripts.AddTrigger(rNotFound)
            .When(a_rComes)
            .If(rBridge, CKGameModule::k_ui32IsDone, false)
            .Send(AddGlance(a_rShop, a_rGlance), CKCinematicScene::k_MessageStart);
        return rNotFound;
    };
    CKEventList& rComes = scripts.AddZone(k_Around).m_EnteredEvents;
    CKTriggerDomain& rFirst = showTo(rComes, {.m_Eye = rLand.Drop(Place{{27.0f, 0, 34.2f}}),
                                              .m_fEyeHeight = 4.4f,
                                              .m_Target = rLand.Drop(Place{{16.8f, 0, 40.6f}}),
                                              .m_fTargetHeight = 0.4f,
                                              .m_fSeconds = 1.6f});
    AddHillHint(a_rShop, rFirst, rComes,
                {k_Pell,
                 {u"The way is broken off up there! Joss in the red cap steps\\nonto the ring before the basket, and "
                  u"Orla pulls the rope.",
                  u"Le chemin est coupé là-haut ! Joss, au bonnet rouge, va sur\\nl'anneau devant la nacelle, et Orla "
                  u"tire la corde."}})
        .If(rBridge, CKGameModule::k_ui32IsDone, false)
        .Send(rFirst, CKTriggerDomain::k_MsgDeactivate);
    CKTriggerDomain& rFromBrink =
        showTo(a_rAtBrink, {.m_Eye = rLand.Drop(Place{{0.0f, 0, 33.5f}}), // behind whoever has come there
                            .m_fEyeHeight = 4.6f,
                            .m_Target = rLand.Drop(Place{{k_fStation - 2.0f, 0, Hill::k_fPlanksZ - 0.6f}})});
    scripts.AddTrigger(rFromBrink).When(a_rAtBrink).Send(rFromBrink, CKTriggerDomain::k_MsgDeactivate);
}

// Whoever stands at the brink is sent back to the basket until somebody sits in it. Whoever pulls it hears how it ends.
static void AddHints(Workshop& a_rShop, CKHkTelepherTowed& a_rCar)
{
    constexpr f32 k_fPatience = 16.0f, k_fCoolDown = 10.0f;
    constexpr CKBox k_Brink = {{9.0f, Hill::k_fPlanks - 0.8f, Hill::k_fOuter},
                               {Hill::k_fGapFrom, Hill::k_fStore, Hill::k_fInner}};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKGameModule& rBridge = GetTask(rLevel, "castle hill bridge");
    Scripts scripts(rLevel);
    CKTriggerDomain& rToDo = scripts.AddDomain(*rLevel.m_pGameStructure, rBridge);
    CKDetectorEvent& rBrink = scripts.AddZone(k_Brink);
    CKEventList& rAtBrink = rBrink.m_EnteredEvents;
    CKTimeCounter& rPatience = scripts.AddTimer(k_fPatience, 0);
    scripts.AddTrigger(rToDo).When(rAtBrink).Send(rPatience, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rToDo).When(rBrink.m_ExitedEvents).Send(rPatience, CKCounterBase::k_MsgStopReset);
    AddHillHint(a_rShop, rToDo, rAtBrink,
                {k_Pell,
                 {u"Back to the basket! Joss in the red cap steps\\nonto its ring, and Orla pulls the rope.",
                  u"Retour à la nacelle ! Joss, au bonnet rouge,\\nva sur son anneau, et Orla tire la corde."}},
                k_fCoolDown)
        .When(rPatience.m_PeriodEvents)
        .If(a_rCar, CKHkTelepher::k_IsDoing, CKComparator::k_Equal, false, CKHkTelepher::k_CarriesHero);
    AddHillHint(a_rShop, rToDo, a_rCar.m_GrabEvents,
                {k_Pell,
                 {u"Pull him right up to the rock, Orla!\\nThere Joss hops out by himself.",
                  u"Tire-le jusqu'au rocher, Orla !\\nLà, Joss saute tout seul de la nacelle."}});

    // The view to it comes only farther on: whoever goes there first, or alone, would wait in vain.
    constexpr f32 k_fAtGate = 1.6f;
    const CKVector3 vGate = a_rShop.m_Stage.m_Land.Drop(CKVector3{k_fStation, 0, Hill::k_fPlanksZ});
    AddHillHint(a_rShop, rToDo, scripts.AddZone(CKSphere{vGate, k_fAtGate}).m_EnteredEvents,
                {k_Pell,
                 {u"Here Joss in the red cap goes aboard,\\nand Orla pulls him up by the rope.",
                  u"Ici, c'est Joss, au bonnet rouge, qui embarque,\\net Orla le tire avec la corde."}},
                k_fCoolDown)
        .If(a_rCar, CKHkTelepher::k_IsDoing, CKComparator::k_Equal, false, CKHkTelepher::k_CarriesHero);

    ShowBasket(a_rShop, a_rCar, rAtBrink);
}

// While he sits there and nobody pulls, wherever she is: she sees where the rope hangs.
static void ShowUntilPulled(Workshop& a_rShop, CKHkTelepherTowed& a_rCar, const CKCameraSector& a_rStation)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto& rView = *rLevel.New<CKCameraSector>();
    rView.m_Box = a_rStation.m_Box;
    rView.m_Box.minimum.x = Hill::k_fGapFrom - 0.6f;
    rView.m_apCameras = a_rStation.m_apCameras;
    rView.m_ui8Priority = 2;
    rView.SetActive(false);
    rLevel.GetService<CKSrvCamera>()->m_apSectors.push_back(&rView);
    Scripts scripts(rLevel);
    CKTriggerDomain& rAlways = scripts.AddDomain();
    scripts.AddTrigger(rAlways)
        .When(a_rCar.m_BoardEvents)
        .If(*rLevel.m_pGameManager->m_pHeroGroup, CKGrpHeroBase::k_ControlledCount, CKComparator::k_Equal, 2)
        .Send(rView, k_MsgSwitchOn);
    scripts.AddTrigger(rAlways).When(a_rCar.m_GrabEvents).Send(rView, k_MsgSwitchOff);
    scripts.AddTrigger(rAlways)
        .If(a_rCar, CKHkTelepher::k_IsDoing, CKComparator::k_Equal, false, CKHkTelepher::k_CarriesHero)
        .Send(rView, k_MsgSwitchOff);
}

// Two look up the road from the gateway to the brink, along the cable: whoever sits in it, goes for the rope or pulls
// stays in one picture, and no key changes its meaning on the way.
static void AddViewsForTwo(Workshop& a_rShop, CKHkTelepherTowed& a_rCar)
{
    constexpr f32 k_fBetween = 38.6f, k_fAbove = 6.2f, k_fAhead = 12.0f, k_fBelowRock = 0.6f;
    struct Stretch // x
    {
        f32 m_fEye, m_fFrom, m_fTo;
        f32 m_fLookHeight; // above the ground: the basket rises
    };
    constexpr Stretch k_aStretches[] = {{29.5f, 25.5f, 9.5f, 0.3f}, {19.0f, 11.0f, Hill::k_fGapFrom - 0.6f, 2.2f}};
    CKCameraSector* pFirst = nullptr;
    for (const auto& [eye, from, to, lookHeight] : k_aStretches)
    {
        const auto getPoint = [&](f32 a_fX, f32 a_fHeight) {
            return a_rShop.m_Stage.m_Land.Drop(CKVector3{a_fX, 0, k_fBetween}) + k_vUpwards * a_fHeight;
        };
        CKCameraSector& rView = AddStraightView(
            a_rShop, getPoint(eye, k_fAbove), getPoint(eye - k_fAhead, lookHeight),
            {{from, Hill::k_fPlanks - k_fBelowRock, Hill::k_fOuter}, {to, Hill::k_fStore - 1.0f, Hill::k_fInner}});
        rView.m_ui8Priority = 1;
        ShowOnlyTo(a_rShop, rView, 2);
        ShowUntilDone(a_rShop, rView, GetTask(a_rShop.m_rLevel, "castle hill bridge"));
        if (!pFirst)
            pFirst = &rView;
    }
    ShowUntilPulled(a_rShop, a_rCar, *pFirst);
}

// From either side "ahead" leads to its gate, as long as there is no bridge.
static void AddWaysToBasket(Workshop& a_rShop)
{
    constexpr CKVector3 k_vGate = {k_fStation + 1.0f, 0, Hill::k_fPlanksZ};
    const std::vector<CKVector3> aavWays[] = {
        {{34.0f, 0, Hill::k_fWay}, {28.5f, 0, Hill::k_fWay}, {25.8f, 0, 38.8f}, k_vGate},
        {{0, 0, Hill::k_fWay},
         {8.0f, 0, Hill::k_fWay},
         {17.0f, 0, 38.0f},
         {22.5f, 0, 38.4f},
         {24.6f, 0, 39.8f},
         k_vGate}};
    for (const std::vector<CKVector3>& ravWay : aavWays)
    {
        CKSpline4 curve;
        MakeCurveThrough(curve, ravWay);
        AddCameraTaskWay(a_rShop.m_rLevel, curve, 2.0f)->m_pTask = &GetTask(a_rShop.m_rLevel, "castle hill bridge");
    }
}

void AddGapCar(Workshop& a_rShop)
{
    constexpr f32 k_fTop = 3.6f, k_fLanding = 0.1f, k_fGrip = 18.4f, k_fGripZ = 40.2f;
    constexpr f32 k_fOverRock = 0.3f, k_fHeading = -90.0f;
    const Land& rLand = a_rShop.m_Stage.m_Land;
    // With the gap: whoever runs on into it doesn't send him back.
    const CKBox ramp = {{Hill::k_fInner + 2.0f, Hill::k_fPlanks + 8.0f, Hill::k_fOuter},
                        {Hill::k_fGapTo - 1.0f, Hill::k_fStore - 2.0f, Hill::k_fInner}};
    CKHkTelepherTowed& rCar =
        AddTowedBasket(a_rShop,
                       {.m_Station = rLand.Drop(Place{{k_fStation, 0, Hill::k_fPlanksZ}, k_fHeading}),
                        .m_vEnd = {k_fTop, Hill::k_fPlanks + CableRoute::k_fFloor + k_fOverRock, Hill::k_fPlanksZ},
                        .m_vLanding = {k_fLanding, Hill::k_fPlanks, Hill::k_fPlanksZ},
                        .m_fViewSide = -1.0f,
                        .m_fToMast = 2.2f}, // whoever pulls gets as far as the rock, and farther than the basket
                       rLand.Drop(CKVector3{k_fGrip, 0, k_fGripZ}), ramp);
    PutFootpath(a_rShop.m_Stage, {k_fStation + 4.4f, 0, Hill::k_fWay + 1.0f}, {k_fStation + 0.9f, 0, Hill::k_fPlanksZ});
    AddHints(a_rShop, rCar);
    AddWaysToBasket(a_rShop);
    AddViewsForTwo(a_rShop, rCar);
}
