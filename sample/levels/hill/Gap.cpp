// The way is broken off behind the hill. From a rock, planks lead across that don't hold for long, and beyond them lies
// a plate: it unfolds a bridge for everybody else.

#include "authoring/Guides.h"
#include "authoring/PathMap.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "camera/CKCameraSector.h"
#include "engine/CKMessages.h"
#include "fx/effects/CKExplosionFx.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/guides/CKHkQ4SeparationManager.h"
#include "levelobjects/guides/CKHkTrackerManager.h"
#include "mechanisms/CKHkBridgeBase.h"
#include "mechanisms/CKHkPlatform.h"
#include "mechanisms/CKHkPressionStone.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Footbridge.h"
#include "sample/props/Fragile.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Ledges.h"
#include "sample/props/PlateGate.h"
#include "sample/props/Rocks.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"

namespace
{
// The land breaks off between these two.
constexpr f32 k_fNear = Hill::k_fGapFrom - 0.6f, k_fFar = Hill::k_fGapTo + 0.6f, k_fSpan = k_fNear - k_fFar;
constexpr f32 k_fFloor = Hill::k_fChapel - Hill::k_fGapDepth;
constexpr f32 k_fWide = 3.6f; // the rocks reach up to the fence
constexpr f32 k_fRock = 3.9f; // before the planks, where the basket lands

// From the gap's floor up.
void PutCrag(Stage& a_rStage, f32 a_fFromX, f32 a_fToX, Dice& a_rDice)
{
    a_rStage.Put(MakeCrag({0.5f * (a_fFromX + a_fToX), k_fFloor, Hill::k_fPlanksZ},
                          {std::abs(a_fFromX - a_fToX), Hill::k_fPlanks - k_fFloor, k_fWide}, a_rDice));
}

void PutStep(Stage& a_rStage, f32 a_fFromX, f32 a_fToX, f32 a_fTop)
{
    constexpr BlockStuff k_Boxes = {k_Planks, k_Planks};
    const f32 foot = Hill::k_fChapel - 2.0f;
    Model step = MakeBlock({0.5f * (a_fFromX + a_fToX), foot, Hill::k_fPlanksZ},
                           {std::abs(a_fFromX - a_fToX), a_fTop - foot, k_fWide}, 0, k_Boxes);
    a_rStage.Put(std::move(step));
}

// A car brings him up to the first one.
void PutRocks(Stage& a_rStage)
{
    constexpr f32 k_fNearEnd = 1.3f, k_fFarEnd = k_fFar - 3.6f;
    constexpr f32 k_fTop = Hill::k_fPlanks;
    Dice dice(122);
    PutCrag(a_rStage, k_fNear, k_fNearEnd, dice);
    PutCrag(a_rStage, k_fFar, k_fFarEnd, dice);
    PutStep(a_rStage, k_fFarEnd, k_fFarEnd - 1.5f, k_fTop - 1.6f);
    for (const f32 x : {k_fNearEnd - 0.5f, k_fFarEnd + 0.5f})
    {
        const CKVector3 vFoot = {x, k_fTop, Hill::k_fPlanksZ + 0.5f * k_fWide - 0.4f}, vTop = vFoot + k_vUpwards * 2.4f;
        Model lamp;
        lamp.AddBeam(k_Timber, vFoot - k_vUpwards * 0.3f, vTop, 0.12f);
        lamp.AddBeam(k_Timber, vTop, vTop - CKVector3{0, 0, 0.5f}, 0.08f);
        lamp.Add(MakeLantern(k_Candlelight), Place{vTop - CKVector3{0, 0.05f, 0.45f}});
        lamp.AddSolidPost(vFoot, 0.1f, 2.4f);
        a_rStage.Put(std::move(lamp));
    }
}

void AddPlanks(Workshop& a_rShop)
{
    constexpr u32 k_ui32Planks = 3;
    constexpr f32 k_fPlank = k_fSpan / k_ui32Planks;
    constexpr f32 k_fHolds = 1.5f; // whoever falls has a long way back
    for (u32 i = 0; i < k_ui32Planks; ++i)
        AddFallingPlanks(a_rShop, {{k_fNear - (f32(i) + 0.5f) * k_fPlank, Hill::k_fPlanks, Hill::k_fPlanksZ}, -90.0f},
                         {k_fWide, k_fPlank}, k_fHolds); // the view isn't quite in line with them
    Model straw;
    for (const f32 x : {-2.6f, 0.0f, 2.6f})
        straw.AddEgg(k_Straw, {x, -0.05f, 0}, {1.9f, 0.36f, 1.6f}, 11);
    a_rShop.m_Stage.Put(straw, Place{{0.5f * (k_fNear + k_fFar), 0, Hill::k_fPlanksZ - 0.2f}});
}

// Who comes up to the gap is told how one gets over it, who stands before the planks to run, and who has fallen how he
// gets back.
void AddHints(Workshop& a_rShop, CKQ4GameModule& a_rTask)
{
    constexpr f32 k_fRoom = 1.6f, k_fHigh = 1.0f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Scripts scripts(rLevel);
    CKTriggerDomain& rToDo = scripts.AddDomain(*rLevel.m_pGameStructure, a_rTask);
    const auto say = [&](const CKBox& a_rWhere, const Words& a_rWords) {
        return AddHillHint(a_rShop, rToDo, scripts.AddZone(a_rWhere).m_EnteredEvents, {k_Orla, a_rWords}, 20.0f);
    };
    const CKBox beforePlanks = {{k_fNear + k_fRock, Hill::k_fPlanks + k_fHigh, Hill::k_fPlanksZ + k_fRoom},
                                {k_fNear, Hill::k_fPlanks - k_fHigh, Hill::k_fPlanksZ - k_fRoom}};
    scripts.AddTrigger(rToDo)
        .When(scripts.AddZone(beforePlanks).m_EnteredEvents)
        .Send(*rLevel.GetService<CKSrvSekensor>(), CKSrvSekensor::k_MessageStop) // he won't wait for it
        .Send(*rLevel.m_Speech.Add({{{k_Orla,
                                      {u"Those planks don't hold for long.\\nRun across, and don't stop!",
                                       u"Ces planches ne tiennent pas longtemps.\\n"
                                       u"Traverse en courant, sans t'arrêter !"}}}},
                                   {.m_fCoolDown = 20.0f}),
              CKSekens::k_MessagePlay);
    constexpr CKBox k_Floor = {{k_fNear, k_fFloor + k_fHigh, Hill::k_fOuter},
                               {k_fFar, k_fFloor - k_fHigh, Hill::k_fInner}};
    CKDetectorEvent& rUp = scripts.AddZone(
        CKBox{{k_fNear + 10.0f, Hill::k_fPlanks + 8.0f, Hill::k_fOuter},
              {k_fFar - 5.0f, Hill::k_fPlanks - 1.5f, Hill::k_fPlanksZ - k_fRoom}}); // or in the basket, nearly there
    say(k_Floor, {u"Are you all right? The slope beside the wall leads up.\\nThe basket gets Joss over the gap!",
                  u"Rien de cassé ? La pente le long du mur remonte.\\nLa nacelle fait passer Joss !"})
        .If(rUp, CKDetectorEvent::k_ui32IsOccupied, false);
    say(k_Floor, {u"Are you all right?\\nThe slope beside the wall leads up.",
                  u"Rien de cassé ?\\nLa pente le long du mur remonte."})
        .If(rUp, CKDetectorEvent::k_ui32IsOccupied);
    // One who falls holds up the other, who may be far ahead.
    AddHillHint(a_rShop, scripts.AddDomain(*rLevel.m_pGameStructure, a_rTask, true),
                scripts.AddZone(k_Floor).m_EnteredEvents,
                {k_Orla,
                 {u"Run up beside the castle's wall!\\nThe slope leads back, the planks lead on.",
                  u"Remonte le long du château : la pente\\nramène en arrière, les planches mènent plus loin."}},
                20.0f);
}

// Of the bridge that stood here: nobody runs off the new one by accident. On its other side the floor comes up.
void PutHandrail(Stage& a_rStage, f32 a_fAside)
{
    constexpr f32 k_fOntoBanks = 0.9f, k_fHigh = 1.0f, k_fSag = 0.16f, k_fThick = 0.12f;
    constexpr f32 k_fFrom = k_fNear + k_fOntoBanks, k_fTo = k_fFar - k_fOntoBanks;
    constexpr Finish k_Rope = {Stuff::Wood, Rgb(0xE8D8B0)};
    const CKVector3 vMiddle = {0.5f * (k_fFrom + k_fTo), Hill::k_fChapel, Hill::k_fWay - a_fAside};
    Model rail;
    for (const f32 x : {k_fFrom, k_fTo})
    {
        const CKVector3 vFoot = {x, Hill::k_fChapel, vMiddle.z};
        rail.AddBeam(k_Timber, vFoot - k_vUpwards * 0.3f, vFoot + k_vUpwards * (k_fHigh + 0.1f), 0.16f);
        for (const f32 height : {0.5f * k_fHigh, k_fHigh})
            rail.AddBeam(k_Rope, vFoot + k_vUpwards * height, vMiddle + k_vUpwards * (height - k_fSag), 0.06f);
    }
    rail.AddSolidBox(vMiddle, {k_fFrom - k_fTo, k_fHigh, k_fThick});
    rail.m_aSolids.back().m_bGivesWay = true;
    a_rStage.Put(std::move(rail));
}

// Who steps out of the basket sees the planks before him, and "ahead" leads along them.
void AddViewAlongPlanks(Workshop& a_rShop)
{
    constexpr f32 k_fBehind = 9.5f, k_fAbove = 4.6f, k_fRoom = 1.9f, k_fHigh = 4.0f;
    CKCameraSector& rView =
        a_rShop.AddFixedView({k_fNear + k_fBehind, Hill::k_fPlanks + k_fAbove, Hill::k_fPlanksZ - 0.3f},
                             {k_fNear, 0, Hill::k_fPlanksZ}, k_fRoom);
    rView.m_Box = {{k_fNear + k_fRock, Hill::k_fPlanks + k_fHigh, Hill::k_fPlanksZ + k_fRoom},
                   {k_fFar + 0.5f, Hill::k_fPlanks - 0.5f, Hill::k_fPlanksZ - k_fRoom}};
    ShowOnlyTo(a_rShop, rView, 1);

    // Of two, the other one has just pulled him up, waits below, climbs out of the gap, or comes over the bridge.
    constexpr f32 k_fFartherBehind = 13.1f, k_fFartherAbove = 6.5f, k_fBetween = Hill::k_fPlanksZ - 4.4f;
    CKBox box = rView.m_Box;
    box.minimum.x = k_fFar - 5.0f;
    box.maximum.x += 5.0f;
    ShowOnlyTo(a_rShop,
               AddStraightView(a_rShop, {k_fNear + k_fFartherBehind, Hill::k_fPlanks + k_fFartherAbove, k_fBetween},
                               {k_fNear, Hill::k_fPlanks - 2.0f, k_fBetween}, box, 71.0f),
               2);
}

// Whoever has fallen sees the slope beside the castle's wall, and "ahead" leads there. Behind him is a rock, which
// leaves a view from there no room.
void AddViewIntoGap(Workshop& a_rShop, CKGameModule& a_rBridge)
{
    constexpr f32 k_fOntoBank = 1.5f, k_fAbove = 3.6f, k_fAside = 1.5f, k_fBelowBank = 1.0f;
    CKCameraSector& rView =
        AddStraightView(a_rShop, {k_fFar - k_fOntoBank, Hill::k_fChapel + k_fAbove, Hill::k_fWay + k_fAside},
                        {k_fNear - 0.9f, k_fFloor + 1.0f, Hill::k_fGapWayOut - 1.0f},
                        {{k_fNear + 1.2f, Hill::k_fChapel - k_fBelowBank, Hill::k_fOuter},
                         {k_fFar - 0.3f, k_fFloor - 1.0f, Hill::k_fInner}});
    ShowOnlyTo(a_rShop, rView, 1);
    ShowUntilDone(a_rShop, rView, a_rBridge); // which would hide him
}

// Between the bridge and the rock: whoever runs up with the rope stays above.
void FenceBrink(Stage& a_rStage, f32 a_fAside)
{
    constexpr f32 k_fFromEdge = 0.7f, k_fLevel = 1.3f; // farther out, the land slopes down to the edge
    const f32 bank = Hill::k_fWay + a_fAside, rock = Hill::k_fPlanksZ - 0.5f * k_fWide;
    PutFence(
        a_rStage,
        {{CKVector3{k_fNear + k_fFromEdge, 0, bank}, {k_fNear + k_fLevel, 0, bank}, {k_fNear + k_fLevel, 0, rock}}});
}

// Whoever is up there is alone for a while. His friends wait at the brink, where he sees them, and a second player may
// stay behind.
CKHkTrackerManager& LetFriendsWait(Workshop& a_rShop)
{
    constexpr f32 k_fBrink = k_fNear + 3.2f, k_fAbove = 0.6f, k_fHigh = 8.0f, k_fLeft = 1.8f, k_fRight = -1.4f;
    constexpr f32 k_fFarEnd = k_fFar - 5.5f, k_fRamp = 24.0f;
    const CKBox up = {{4.0f, Hill::k_fPlanks + k_fHigh, Hill::k_fOuter},
                      {k_fFarEnd, Hill::k_fPlanks - k_fAbove, Hill::k_fPlanksZ - 0.5f * k_fWide}};
    const CKBox aBelow[] = {{{k_fRamp, up.minimum.y, Hill::k_fOuter}, {k_fNear, Hill::k_fStore, Hill::k_fInner}},
                            {{k_fNear, up.minimum.y, Hill::k_fOuter}, {k_fFar, k_fFloor - 1.0f, Hill::k_fInner}}};
    TrackedZone zone = {.m_Box = up};
    for (const f32 z : {k_fLeft, k_fRight})
        zone.m_aPlaces.push_back(a_rShop.m_Stage.m_Land.Drop(Place{{k_fBrink, 0, Hill::k_fWay + z}, -70.0f}));
    AddSeparation(a_rShop.m_rLevel, {&up, 1}, aBelow);
    return AddTracker(a_rShop.m_rLevel, zone, {});
}

// Until the bridge lies there, nobody brings the second player after whoever has run on.
CKHkQ4SeparationManager& LetPlayersPart(Workshop& a_rShop)
{
    constexpr f32 k_fRunsOn = 13.0f, k_fHigh = 8.0f;
    const CKBox beyond = {{k_fFar, Hill::k_fPlanks + k_fHigh, Hill::k_fOuter},
                          {k_fFar - k_fRunsOn, k_fFloor, Hill::k_fInner}},
                before = {{Hill::k_fInner, beyond.maximum.y, Hill::k_fOuter},
                          {k_fFar, k_fFloor - 1.0f, Hill::k_fInner}};
    return AddSeparation(a_rShop.m_rLevel, {&beyond, 1}, {&before, 1});
}

constexpr f32 k_fRise = Hill::k_fGapDepth; // of the floor

// From the gap's floor, beside the castle's wall.
Model MakeRampUp()
{
    constexpr f32 k_fHalf = 2.35f, k_fLong = 5.2f, k_fIntoBank = 1.5f;
    constexpr f32 k_fBesideWall = Hill::k_fInner + Hill::k_fMargin + 0.1f; // and up to the bridge's bank
    constexpr f32 k_fEnd = 0.5f * k_fLong;
    constexpr Finish k_Slope = {Stuff::Wood, Rgb(0xDCB680)}; // it lies in the shade
    Model ramp, placed;
    ramp.AddQuad(
        k_Slope,
        {{{k_fHalf, k_fRise, k_fEnd}, {k_fHalf, 0, -k_fEnd}, {-k_fHalf, 0, -k_fEnd}, {-k_fHalf, k_fRise, k_fEnd}}});
    for (const f32 side : {k_fHalf, -k_fHalf})
    {
        const CKVector3 vFoot = {side, 0, -k_fEnd}, vBelow = {side, 0, k_fEnd}, vTop = {side, k_fRise, k_fEnd};
        ramp.AddTriangle(k_Timber, {side > 0.0f ? vTop : vFoot, vBelow, side > 0.0f ? vFoot : vTop});
    }
    ramp.AddPlatform({0, -k_fRise, 0}, {2.0f * k_fHalf, k_fRise, k_fLong}, 0, k_fRise);
    placed.Add(ramp, Place{{k_fFar - k_fIntoBank + k_fEnd, 0, k_fBesideWall + k_fHalf}, -90.0f});
    return placed;
}

// Once there is a bridge, nobody falls on the side of the planks any more, and whoever lies there is lifted. On the
// other side he runs up either way: two players don't have to come back for each other.
CKHkPlatform& AddRisingFloor(Stage& a_rStage, f32 a_fBridge)
{
    constexpr Finish k_Earth = {Stuff::Plain, Rgb(0x6C5038)};
    constexpr f32 k_fTurf = 0.3f, k_fSunk = 0.06f, k_fIntoBanks = 1.6f, k_fFence = Hill::k_fOuter - 0.6f;
    constexpr f32 k_fFrom = k_fNear + k_fIntoBanks, k_fTo = k_fFar - k_fIntoBanks;
    const f32 inner = Hill::k_fWay + a_fBridge, width = k_fFence + 0.1f - inner;
    const CKVector3 vFoot = {0.5f * (k_fFrom + k_fTo), 0, inner + 0.5f * width},
                    vSize = {k_fFrom - k_fTo, k_fRise, width};
    Model floor = MakeRampUp();
    floor.AddBox(k_Earth, vFoot, vSize - k_vUpwards * k_fTurf);
    floor.AddBox(k_Turf, vFoot + k_vUpwards * (k_fRise - k_fTurf), {vSize.x, k_fTurf, vSize.z});
    floor.AddPlatform(vFoot, vSize);
    constexpr f32 k_fFields = 5.0f;
    const auto getPost = [](f32 a_fField) {
        return CKVector3{std::lerp(k_fFrom, k_fTo, a_fField / k_fFields), k_fRise, k_fFence};
    };
    for (f32 field = 0.0f; field < k_fFields; ++field)
        floor.Add(MakeFence(getPost(field), getPost(field + 1.0f)), Place());
    return AddPlatform(a_rStage, {{0, k_fFloor - k_fRise - k_fSunk, 0}}, GiveWay(std::move(floor)),
                       k_vUpwards * (k_fRise + k_fSunk));
}

// Friends step onto it from the bridge, whose area is the last one, and nobody walks below it.
void JoinRisingFloor(SampleLevel& a_rLevel)
{
    constexpr u16 k_ui16Land = 0;
    constexpr f32 k_fAbove = 0.1f, k_fHeadroom = 3.0f, k_fBridge = 38.0f, k_fFence = Hill::k_fOuter - Hill::k_fMargin;
    constexpr CKBox k_Room = {{-3.0f, Hill::k_fChapel + k_fHeadroom, k_fFence},
                              {-10.0f, Hill::k_fChapel + k_fAbove, k_fBridge}};
    PathMap map(a_rLevel);
    map.CloseWhereIn(k_ui16Land,
                     [&](const CKVector3& a_v) {
                         return IsPointInBox(k_Room, {a_v.x, k_Room.maximum.y, a_v.z});
                     });
    const auto bridge = u16(a_rLevel.GetService<CKSrvPathFinding>()->m_apNodes.size() - 1);
    map.Join(bridge, map.AddArea(k_Room.minimum, k_Room.maximum));
}

// Until there is a bridge: whoever pulls the basket looks up at it, and runs.
CKHkPlatform& AddBarrier(Stage& a_rStage)
{
    constexpr f32 k_fFromEdge = 0.5f;
    constexpr CKVector3 k_vSize = {4.3f, 1.0f, 0.24f};
    CKHkPlatform& rBarrier =
        AddRisingBlock(a_rStage, {{k_fNear + k_fFromEdge, Hill::k_fChapel, Hill::k_fWay}, -90.0f}, k_vSize, k_Boards);
    rBarrier.m_fStartFraction = 1.0f;
    rBarrier.m_fEnabledFraction = 0.0f;
    return rBarrier;
}
} // namespace

void AddGap(Workshop& a_rShop)
{
    constexpr f32 k_fAbove = 0.04f, k_fBank = 2.2f, k_fBankWide = 4.4f, k_fLip = 0.25f;
    constexpr u32 k_ui32Enabled = 1;
    constexpr Footbridge k_Bridge = {
        .m_fWidth = 3.44f, .m_ui32Segments = 6, .m_fSegment = k_fSpan / 6.0f, .m_fHaste = 1.7f, .m_fOntoBanks = 1.5f};
    Stage& rStage = a_rShop.m_Stage;
    PutRocks(rStage);
    AddPlanks(a_rShop);
    AddViewAlongPlanks(a_rShop);
    Model banks; // of masonry, to either side of the bridge
    for (const f32 x : {k_fNear + 0.5f * k_fBank, k_fFar - 0.5f * k_fBank})
    {
        banks.AddBox(k_Masonry, {x, k_fFloor - 0.5f, Hill::k_fWay},
                     {k_fBank, Hill::k_fGapDepth + 0.5f + k_fAbove, k_fBankWide});
        banks.AddPlatform({x, Hill::k_fChapel + k_fAbove - k_fLip, Hill::k_fWay}, {k_fBank, k_fLip, k_fBankWide});
    }
    rStage.Put(GiveWay(std::move(banks))); // to who runs back below
    PutHandrail(rStage, 0.5f * k_Bridge.m_fWidth + 0.15f);
    FenceBrink(rStage, 0.5f * k_fBankWide - 0.1f);

    const Place brink = {{k_fNear, Hill::k_fChapel + k_fAbove, Hill::k_fWay}, -90.0f};
    CKHkBridgeBase& rBridge = AddFootbridge(a_rShop, brink, k_Bridge);
    LastingPlate plate = AddLastingPlate(a_rShop.m_rWorld, rStage, "castle hill bridge",
                                         {{k_fFar - 1.5f, Hill::k_fPlanks, Hill::k_fPlanksZ}, -90.0f});
    plate.m_rTask.m_aChanges.push_back({&rBridge, k_ui32Enabled, 1, 0}); // it is on while it is in
    a_rShop.m_aWhenBuilt.push_back([&rLevel = a_rShop.m_rLevel] { JoinRisingFloor(rLevel); });
    CKHkPlatform& rFloor = AddRisingFloor(rStage, 0.5f * k_Bridge.m_fWidth + 0.05f);
    plate.m_rTask.m_aChanges.push_back({&rFloor, k_ui32Enabled, 0, 1}); // and this is up
    CKHkPlatform& rBarrier = AddBarrier(rStage);
    plate.m_rTask.m_aChanges.push_back({&rBarrier, k_ui32Enabled, 0, 1}); // it is down
    Scripts scripts(a_rShop.m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(rBridge.m_evExtended).Send(rBarrier, CKHkPlatform::k_MsgToStart);
    AddHints(a_rShop, plate.m_rTask);
    AddViewIntoGap(a_rShop, plate.m_rTask);
    CKHkTrackerManager& rWaiting = LetFriendsWait(a_rShop);
    plate.m_rTask.m_aChanges.push_back({&rWaiting, k_ui32Enabled, 0, 1});
    CKHkQ4SeparationManager& rParted = LetPlayersPart(a_rShop);
    plate.m_rTask.m_aChanges.push_back({&rParted, k_ui32Enabled, 0, 1});
    scripts.AddTrigger(scripts.AddDomain()).When(rBridge.m_evExtended).Send(rParted, k_MsgSwitchOff);
    // Whoever treads on it still runs, and the bridge unfolds behind and below him.
    CKSekens& rLaid = *a_rShop.m_rLevel.m_Speech.Add(
        {{{k_Orla, {u"That lays a bridge for us!", u"Voilà un pont pour nous !"}}}}, {.m_ui32Flags = k_ui32ToItsEnd});
    plate.m_Pressed
        .Send(*AddPress(a_rShop.m_rLevel, a_rShop.m_Sounds), CKExplosionFxData::k_MsgPlayAtObject, &plate.m_rPlate)
        .Send(rBridge, CKHkBridgeBase::k_MsgExtend)
        .Send(*a_rShop.m_rLevel.GetService<CKSrvSekensor>(), CKSrvSekensor::k_MessageStop) // he is past the planks
        .Send(rLaid, CKSekens::k_MessagePlay)
        .Send(rWaiting, k_MsgSwitchOff)
        .Send(rFloor, CKHkPlatform::k_MsgToEnd);
}

// For whoever has fallen: a vault in the near bank, below the bridge.
void AddWalledUpVault(Workshop& a_rShop)
{
    constexpr f32 k_fDeep = 2.3f, k_fHalf = 1.7f, k_fThick = 0.5f, k_fHigh = 2.6f;
    constexpr f32 k_fMiddle = k_fNear - 0.5f * k_fDeep, k_fFront = k_fNear - k_fDeep;
    Stage& rStage = a_rShop.m_Stage;
    Model vault;
    for (const f32 side : {-1.0f, 1.0f})
    {
        const CKVector3 vFoot = {k_fMiddle, k_fFloor, Hill::k_fWay + side * (k_fHalf - 0.5f * k_fThick)};
        vault.AddBox(k_Masonry, vFoot - k_vUpwards * 0.4f, {k_fDeep, k_fHigh + 0.4f, k_fThick});
        vault.AddSolidBox(vFoot, {k_fDeep, k_fHigh, k_fThick});
    }
    vault.AddSolidBox({k_fNear + 0.5f * k_fThick, k_fFloor, Hill::k_fWay}, {k_fThick, k_fHigh, 2.0f * k_fHalf});
    const CKVector3 vRoof = {k_fMiddle - 0.1f, k_fFloor + k_fHigh, Hill::k_fWay};
    vault.AddBox(k_Masonry, vRoof, {k_fDeep + 0.2f, 0.3f, 2.0f * k_fHalf + 0.2f});
    Model roof;
    roof.AddPlatform(vRoof, {k_fDeep + 0.2f, 0.3f, 2.0f * k_fHalf + 0.2f});
    AddFloor(a_rShop.m_rLevel, GiveWay(std::move(roof)).m_aSolids.front()); // nothing hangs from it into the way in
    // Beside it the slope breaks off, and who slid in between would be caught.
    constexpr f32 k_fButtress = Hill::k_fGapWayOut - 0.7f, k_fBehindEdge = 2.0f;
    constexpr f32 k_fAcross = Hill::k_fWay - k_fHalf - k_fButtress + 0.1f;
    const CKVector3 vButtress = {0.5f * (k_fFront + k_fNear + k_fBehindEdge), k_fFloor - 0.4f,
                                 k_fButtress + 0.5f * k_fAcross};
    const CKVector3 vSize = {k_fNear + k_fBehindEdge - k_fFront, k_fHigh + 0.7f, k_fAcross};
    vault.AddBox(k_Masonry, vButtress, vSize);
    vault.AddPlatform(vButtress, vSize);
    const CKVector3 vHook = {k_fFront - 0.3f, k_fFloor + k_fHigh - 0.1f, Hill::k_fWay + k_fHalf - 0.2f};
    vault.AddBeam(k_Timber, vHook + CKVector3{0.5f, 0.05f, 0}, vHook + CKVector3{-0.1f, 0.05f, 0}, 0.08f);
    vault.Add(MakeLantern(k_Candlelight), Place{vHook});
    rStage.Put(GiveWay(std::move(vault)));
    AddCrackedWall(a_rShop, {{k_fFront + 0.3f, k_fFloor, Hill::k_fWay}, -90.0f},
                   {2.0f * (k_fHalf - k_fThick), k_fHigh, 0.45f});

    // Behind whoever strikes it there is no room for a view.
    constexpr CKVector3 k_vEye = {k_fFar + 0.5f, k_fFloor + 2.9f, Hill::k_fWay + 1.0f};
    CKCameraSector& rView = a_rShop.AddFixedView(k_vEye, {k_fFront - 0.9f, 0, Hill::k_fWay}, 1.3f);
    rView.m_Box.maximum = {k_fNear, k_fFloor + 2.0f, rView.m_Box.maximum.z}; // into the vault, not onto the bridge
    rView.m_ui8Priority = 1;
    ShowOnlyTo(a_rShop, rView, 1); // two see each other better without it
}
