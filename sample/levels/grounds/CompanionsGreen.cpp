// Corner K: swallows circle over the grass, where puffballs grow. Whoever strikes one finds a penny in it, and it grows
// again. A wooden goose turns to whoever calls it. Pell leads round them all. Two carpets lie by the way in: whoever
// steps on one sends his friends to its cushions. Behind a hedge one of two players is alone, and isn't called back.

#include "authoring/Guides.h"
#include "authoring/Scripts.h"
#include "enemies/CKHkMovableCharacter.h"
#include "engine/CKMessages.h"
#include "fx/signs/CKCounterFx.h"
#include "levelobjects/CKHkCounterWithDisplay.h"
#include "levelobjects/CKHkDynamicObject.h"
#include "levelobjects/guides/CKHkLinkedBeacon.h"
#include "render/CSGRootNode.h"
#include "sample/figures/Animals.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Furniture.h"
#include "sample/props/Hedges.h"
#include "sample/props/Milestones.h"
#include "sample/props/Palette.h"
#include "sample/props/Plants.h"
#include "sample/props/Signs.h"

namespace
{
void LetGrowAgain(SampleLevel& a_rLevel, CKHkMovableCharacter& a_rPuffball)
{
    constexpr f32 k_fSeconds = 15.0f;
    Scripts scripts(a_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter& rTime = scripts.AddTimer(k_fSeconds);
    scripts.AddTrigger(rDomain).When(a_rPuffball.m_evOnDestroyed).Send(rTime, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain)
        .WhenScripted(rTime.m_EndEvents)
        .Send(a_rPuffball, CKHkMovableCharacter::k_MsgShow, true);
}

void AddPuffballs(Workshop& a_rShop, AnimalMaker& a_rAnimals, const Place& a_rBed)
{
    constexpr CKVector2 k_avPlaces[] = {{-2.3f, 0.3f}, {0.1f, -0.7f}, {2.2f, 0.5f}};
    a_rShop.m_Stage.m_Ground.AddPatch(
        {.m_Place = a_rBed, .m_vSize = {6.6f, 3.0f}, .m_Tint = Rgb(0x6C9438), .m_fRounding = 1.4f});
    CKBonusData* pPenny = AddBonusData(a_rShop.m_rLevel, {{CKQ4GameManager::k_Coin, 1, 1, k_ThrownAround}});
    for (const CKVector2& v : k_avPlaces)
    {
        CKHkMovableCharacter& rPuffball =
            a_rAnimals.AddPuffball(*a_rShop.m_rLevel.m_pSceneRoot, a_rShop.m_Stage.m_Land.Drop(a_rBed.At(v.x, v.y)));
        rPuffball.m_pBonus = pPenny;
        LetGrowAgain(a_rShop.m_rLevel, rPuffball);
    }
}

// Their sky reaches over the neighbours' hedge: they need room to turn.
void AddSwallows(Workshop& a_rShop, AnimalMaker& a_rAnimals, const Place& a_rMiddle)
{
    constexpr u32 k_ui32Swallows = 6;
    constexpr f32 k_fHeight = 13.0f;
    CKBox sky;
    SetBoxFromCentre(sky, a_rMiddle.ToWorld({6.0f, 0.5f * k_fHeight, 0}), {12.0f, 0.5f * k_fHeight, 11.0f});
    for (u32 i = 0; i < k_ui32Swallows; ++i)
        a_rAnimals.AddSwallow(*a_rShop.m_rLevel.m_pSceneRoot,
                              a_rMiddle.Around(60.0f * f32(i), 5.0f).ToWorld({0, 5.0f + 0.5f * f32(i), 0}), sky);
}
Model MakeGoose()
{
    constexpr Finish k_White = {Stuff::Wood, Rgb(0xF4ECDC)}, k_Beak = {Stuff::Plain, Rgb(0xF09030)};
    Model goose;
    goose.AddTurned(k_Planks, {}, {{1.05f, 0.0f}, {1.05f, 0.1f}, {0.0f, 0.1f}}, 16);
    goose.AddBox({Stuff::Plain, k_Red}, {0, 0.1f, 0.78f}, {0.16f, 0.03f, 0.3f}); // where it looks
    for (const f32 side : {-0.14f, 0.14f})
        goose.AddBeam(k_Beak, {side, 0.1f, 0}, {side, 0.45f, 0}, 0.07f);
    goose.AddEgg(k_White, {0, 0.68f, -0.05f}, {0.32f, 0.3f, 0.5f}, 12);
    goose.AddEgg(k_White, {0, 0.82f, -0.5f}, {0.12f, 0.1f, 0.2f}, 7);
    goose.AddBeam(k_White, {0, 0.75f, 0.28f}, {0, 1.38f, 0.42f}, 0.17f);
    goose.AddEgg(k_White, {0, 1.42f, 0.46f}, {0.14f, 0.14f, 0.19f}, 9);
    goose.AddEgg(k_Beak, {0, 1.39f, 0.68f}, {0.07f, 0.05f, 0.14f}, 7);
    for (const f32 side : {-0.12f, 0.12f})
        goose.AddEgg(k_Iron, {side, 1.48f, 0.52f}, {0.03f, 0.03f, 0.03f}, 5);
    return goose;
}

// A plate on each side calls it. The gauge tells how often it has arrived, and begins again when it is full.
void AddGoose(Workshop& a_rShop, const Place& a_rPlace)
{
    using Goose = CKHkDynamicObject;
    constexpr f32 k_fToPlates = 2.6f, k_fWatched = 5.0f, k_fFoot = 0.12f;
    constexpr i32 k_i32Calls = 5;
    constexpr u32 k_aui32Rings[] = {0xE85848, 0xF0B838, 0x58A858, 0x4888D0};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Model foot;
    foot.AddTurned(k_Masonry, {}, {{0.7f, 0.0f}, {0.6f, k_fFoot}, {0.0f, k_fFoot}}, 12);
    foot.AddSolidPost({}, 1.05f, 1.0f);
    const Place table = a_rShop.m_Stage.Put(foot, a_rPlace);
    auto& rGoose = *rLevel.AddActor<Goose>();
    rGoose.m_pNode = a_rShop.m_Stage.AddMovable(MakeGoose(), *rLevel.m_pSceneRoot,
                                                {table.ToWorld({0, k_fFoot, 0}), table.m_fHeading});
    rGoose.m_StartPose = rGoose.m_OtherPose = rGoose.m_pNode->m_Frame.m_Modelling;
    rGoose.m_ui32Mode = Goose::k_Turns;
    rGoose.m_fTurnSpeed = 2.6f;

    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    for (std::size_t i = 0; i < std::size(k_aui32Rings); ++i)
    {
        const f32 turn = 90.0f * f32(i);
        const Place plate = a_rShop.m_Stage.Put(MakePlate(Rgb(k_aui32Rings[i])), table.Around(turn, k_fToPlates));
        scripts.AddTrigger(rDomain)
            .When(scripts.AddZone(CKSphere{plate.m_vPoint, k_fPlateRadius}).m_EnteredEvents)
            .Send(rGoose, Goose::k_MsgTurnTo, turn);
    }
    CKIntegerCounter& rCalls = scripts.AddCounter(0, k_i32Calls, 0);
    scripts.AddTrigger(rDomain).WhenScripted(rGoose.m_TurnEndEvents).Send(rCalls, CKCounterBase::k_MsgAdd, 1);
    auto& rGauge = *rLevel.AddMeca<CKHkCounterWithDisplay>();
    rGauge.m_pCounter = &rCalls;
    rGauge.m_pDisplay = AddCounter(rLevel, k_i32Calls);
    rGauge.m_pDisplay->m_vPosition = table.m_vPoint;
    rGauge.m_pDisplay->m_fHeightOffset = 2.3f;
    CKDetectorEvent& rAround = scripts.AddZone(CKSphere{table.m_vPoint, k_fWatched});
    scripts.AddTrigger(rDomain).When(rAround.m_EnteredEvents).Send(rGauge, k_MsgSwitchOn);
    scripts.AddTrigger(rDomain).When(rAround.m_ExitedEvents).Send(rGauge, k_MsgSwitchOff);
}

// He leads again as soon as somebody comes in anew.
void AddTourOfLawn(Workshop& a_rShop, const Place& a_rMiddle)
{
    const std::vector<CKHkLinkedBeacon*> apBeacons = PutMilestones(
        a_rShop,
        {{a_rMiddle.At(3.6f, 6.4f), {u"Follow me, I know every blade here!", u"Suivez-moi, je connais chaque brin !"}},
         {a_rMiddle.At(5.4f, -0.8f), {u"This way! Keep up!", u"Par ici ! On ne traîne pas !"}},
         {a_rMiddle.At(3.2f, -7.6f),
          {u"Behind that hedge nobody sees you.\\nNot even each other.",
           u"Derrière la haie, personne ne vous voit.\\nPas même l'un l'autre."}},
         {a_rMiddle.At(-4.2f, -7.4f), {u"Nearly there! Come on!", u"On y est presque ! Venez !"}},
         {a_rMiddle.At(-5.0f, -2.4f),
          {u"Step on a carpet,\\nand we go to its cushions.",
           u"Marchez sur un tapis,\\net nous irons à ses coussins."}}});
    Scripts scripts(a_rShop.m_rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(scripts.AddZone(CKSphere{a_rMiddle.At(0, 9.5f).m_vPoint, 2.5f}).m_EnteredEvents)
        .Send(*apBeacons.front(), CKHkLinkedBeacon::k_MsgArmAll)
        .Send(*apBeacons.front(), CKHkLinkedBeacon::k_MsgEngage);
}

// One for the player, and a cushion for each friend, who looks at him.
TrackedZone PutCarpet(Stage& a_rStage, const Place& a_rPlace, const Tint& a_rTint)
{
    constexpr f32 k_fHalf = 1.1f, k_fReach = 1.3f, k_fHigh = 0.03f;
    const Finish cloth = {Stuff::Plain, a_rTint};
    Model carpet, cushion;
    carpet.AddBox(k_Linen, {}, {2.0f * k_fHalf, k_fHigh, 2.0f * k_fHalf});
    for (const f32 x : {-0.72f, 0.0f, 0.72f})
        carpet.AddBox(cloth, {x, k_fHigh, 0}, {0.4f, 0.01f, 2.0f * k_fHalf});
    cushion.AddTurned(cloth, {}, {{0.5f, 0.0f}, {0.46f, k_fHigh}, {0.0f, 2.0f * k_fHigh}}, 14);
    a_rStage.Put(carpet, a_rPlace);
    TrackedZone zone;
    SetBoxFromCentre(zone.m_Box, a_rPlace.m_vPoint, {k_fReach, 2.0f, k_fReach});
    for (const f32 side : {-1.0f, 1.0f})
        zone.m_aPlaces.push_back(a_rStage.Put(cushion, a_rPlace.At(1.2f * side, -1.9f).Facing(a_rPlace.m_vPoint)));
    return zone;
}

void PutHidingPlace(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr f32 k_fHedge = -5.8f, k_fHalf = 2.4f;
    const auto getBox = [&](f32 a_fFrom, f32 a_fTo) {
        return MakeBoxBetween(a_rMiddle.ToWorld({7.0f, 5.0f, a_fTo}), a_rMiddle.ToWorld({-7.0f, -1.0f, a_fFrom}));
    };
    Dice dice(97);
    a_rShop.m_Stage.Put(
        MakeHedge(a_rMiddle.At(-k_fHalf, k_fHedge).m_vPoint, a_rMiddle.At(k_fHalf, k_fHedge).m_vPoint, dice));
    const CKBox behind = getBox(-9.5f, k_fHedge), before = getBox(2.0f, 9.5f);
    AddSeparation(a_rShop.m_rLevel, {&behind, 1}, {&before, 1});
}
} // namespace

void AddCompanionsGreen(Workshop& a_rShop, const Place& a_rMiddle)
{
    AnimalMaker animals(a_rShop.m_rLevel, a_rShop.m_Sounds);
    AddPuffballs(a_rShop, animals, a_rMiddle.At(0, -3.0f));
    AddSwallows(a_rShop, animals, a_rMiddle);
    AddGoose(a_rShop, a_rMiddle.At(1.4f, 3.2f));
    a_rShop.m_Stage.Put(MakeBench(), a_rMiddle.At(6.2f, 3.0f, -90));
    PutHidingPlace(a_rShop, a_rMiddle);
    AddTourOfLawn(a_rShop, a_rMiddle);
    AddTracker(a_rShop.m_rLevel, PutCarpet(a_rShop.m_Stage, a_rMiddle.At(-4.6f, 7.2f), k_Blue),
               PutCarpet(a_rShop.m_Stage, a_rMiddle.At(-4.6f, 2.6f), k_Yellow));
}
