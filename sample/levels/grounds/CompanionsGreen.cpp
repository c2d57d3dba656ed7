// Corner K: swallows circle over the grass, where puffballs grow. Whoever strikes one finds a penny in it, and it grows
// again. A wooden goose turns to whoever calls it.

#include "authoring/Scripts.h"
#include "enemies/CKHkMovableCharacter.h"
#include "engine/CKMessages.h"
#include "fx/signs/CKCounterFx.h"
#include "levelobjects/CKHkCounterWithDisplay.h"
#include "levelobjects/CKHkDynamicObject.h"
#include "render/CSGRootNode.h"
#include "sample/figures/Animals.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Furniture.h"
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
} // namespace

void AddCompanionsGreen(Workshop& a_rShop, const Place& a_rMiddle)
{
    AnimalMaker animals(a_rShop.m_rLevel, a_rShop.m_Sounds);
    AddPuffballs(a_rShop, animals, a_rMiddle.At(0, -3.0f));
    AddSwallows(a_rShop, animals, a_rMiddle);
    AddGoose(a_rShop, a_rMiddle.At(1.4f, 3.2f));
    a_rShop.m_Stage.Put(MakeBench(), a_rMiddle.At(-5.2f, 3.0f, 90));
}
