// What points something out, and what burns.

#include "authoring/Motions.h"
#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "fx/effects/CKFireBallFx.h"
#include "fx/signs/CKCounterFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "levelobjects/CKHkCounterWithDisplay.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/levels/grounds/EffectsGarden.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Palette.h"
#include "sample/props/Signs.h"
#include "showcase/CKHkShowSign.h"

namespace
{
Model MakeBellFrame(f32 a_fHeight)
{
    constexpr f32 k_fAside = 0.55f;
    Model frame;
    for (f32 x : {-k_fAside, k_fAside})
    {
        frame.AddBeam(k_Timber, {x, 0, 0}, {x, a_fHeight + 0.1f, 0}, 0.12f);
        frame.AddBeam(k_Timber, {x, 0.05f, -0.4f}, {x, 0.05f, 0.4f}, 0.12f);
    }
    frame.AddBeam(k_Timber, {-k_fAside - 0.15f, a_fHeight, 0}, {k_fAside + 0.15f, a_fHeight, 0}, 0.12f);
    frame.AddSolidBox({}, {1.3f, a_fHeight, 0.5f});
    return frame;
}

Model MakeBell()
{
    Model bell;
    bell.AddTurned(k_Gold, {0, -0.62f, 0},
                   {{0.34f, 0.0f}, {0.3f, 0.08f}, {0.2f, 0.22f}, {0.17f, 0.4f}, {0.1f, 0.5f}, {0.0f, 0.52f}}, 14);
    bell.AddEgg(k_Iron, {0, -0.64f, 0}, {0.07f, 0.07f, 0.07f});
    return bell;
}

// Two cones of glass with sand in them.
Model MakeHourglass()
{
    constexpr Finish k_Sand = {Stuff::Plain, Rgb(0xF0CC80)};
    Model glass;
    for (f32 y : {0.0f, 1.06f})
        glass.AddTurned(k_Planks, {0, y, 0}, {{0.42f, 0.0f}, {0.42f, 0.1f}, {0.0f, 0.1f}}, 14);
    for (f32 turn : {0.0f, 120.0f, 240.0f})
        glass.AddBeam(k_Timber, GetBearing(turn) * 0.36f, GetBearing(turn) * 0.36f + CKVector3{0, 1.1f, 0}, 0.05f);
    glass.AddTurned(k_Sand, {0, 0.1f, 0},
                    {{0.28f, 0.0f}, {0.3f, 0.14f}, {0.05f, 0.46f}, {0.05f, 0.5f}, {0.26f, 0.76f}, {0.0f, 0.8f}}, 14);
    glass.AddSolidPost({}, 0.42f, 1.1f);
    return glass;
}

// Turns about an axle so high above the place.
CNode& AddWheel(const Exhibit& a_rExhibit, const Model& a_rWheel, f32 a_fAxle, f32 a_fDegreesPerSecond)
{
    Model post;
    post.AddBeam(k_Timber, {0, 0, -0.2f}, {0, a_fAxle + 0.12f, -0.2f}, 0.18f);
    post.AddTurned(k_Masonry, {0, 0, -0.2f}, {{0.42f, 0.0f}, {0.36f, 0.22f}, {0.0f, 0.24f}}, 10);
    post.AddSolidPost({0, 0, -0.2f}, 0.42f, a_fAxle);
    const Place place = a_rExhibit.m_rShop.m_Stage.Put(post, a_rExhibit.m_Place);
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    CNode* pWheel = a_rExhibit.m_rShop.m_Stage.AddMovable(a_rWheel, *rLevel.m_pSceneRoot,
                                                          {place.ToWorld({0, a_fAxle, 0}), place.m_fHeading});
    Spin(rLevel, *pWheel, a_fDegreesPerSecond);
    return *pWheel;
}

CKHkShowSign& AddSign(const Exhibit& a_rExhibit, CKFxDataBase& a_rFxData, std::vector<CNode*> a_apThings,
                      f32 a_fInterval = 1.0f)
{
    auto* pShow = a_rExhibit.AddShow<CKHkShowSign>(a_fInterval);
    pShow->m_pFxData = &a_rFxData;
    pShow->m_apThings = std::move(a_apThings);
    return *pShow;
}
} // namespace

// Bells that want to be struck. One button hangs over its bell, the other one is drawn where its bell is seen.
void ShowBells(const Exhibit& a_rExhibit)
{
    constexpr f32 k_fHeight = 1.5f;
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    for (const bool projected : {false, true})
    {
        const Place place = a_rExhibit.m_rShop.m_Stage.Put(MakeBellFrame(k_fHeight),
                                                           a_rExhibit.m_Place.At(projected ? 0.85f : -0.85f, 0));
        CNode* pBell = a_rExhibit.m_rShop.m_Stage.AddMovable(MakeBell(), *rLevel.m_pSceneRoot,
                                                             {place.ToWorld({0, k_fHeight, 0}), place.m_fHeading});
        CKInputIconFxData* pIcon = AddInputIcon(rLevel, projected ? GameAction::k_Jump : GameAction::k_Hit);
        pIcon->m_vOffset = {0, 0.5f, 0};
        if (projected)
        {
            pIcon->m_bProjected = true;
            pIcon->m_vSize = pIcon->m_vFarSize = {0.07f, 0.07f};
        }
        AddSign(a_rExhibit, *pIcon, {pBell});
    }
}

// The ring marks whoever is nearest, and leaps to the next.
void ShowWalkers(const Exhibit& a_rExhibit)
{
    constexpr u32 k_ui32Walkers = 2;
    constexpr f32 k_fRound = 1.5f;
    constexpr f32 k_fChest = 1.0f;
    Workshop& rShop = a_rExhibit.m_rShop;
    std::vector<CNode*> apWalkers;
    for (u32 i = 0; i < k_ui32Walkers; ++i)
    {
        const Place round = a_rExhibit.m_Place.At(0, 0, 360.0f * f32(i) / f32(k_ui32Walkers));
        apWalkers.push_back(rShop.m_Figures.Add(*rShop.m_rLevel.m_pSceneRoot, round.At(k_fRound, 0).m_vPoint,
                                                FigureMaker::GetLook(i + 1)));
        AddCircler(rShop.m_Stage, *apWalkers.back(), round, k_fRound, 1.1f);
    }
    CKTargetCursorFxData* pCursor = AddTargetCursor(rShop.m_rLevel);
    pCursor->m_vOffset.y = k_fChest;
    AddSign(a_rExhibit, *pCursor, std::move(apWalkers));
}

// Its sand runs while somebody watches.
void ShowHourglass(const Exhibit& a_rExhibit)
{
    constexpr f32 k_fSeconds = 8.0f;
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    Scripts scripts(rLevel);
    auto& rGauge = *rLevel.AddMeca<CKHkCounterWithDisplay>();
    rGauge.m_pCounter = &scripts.AddTimer(k_fSeconds, 0);
    rGauge.m_pDisplay = AddCounter(rLevel, k_fSeconds);
    rGauge.m_pDisplay->m_vPosition = a_rExhibit.m_rShop.m_Stage.Put(MakeHourglass(), a_rExhibit.m_Place).m_vPoint;
    rGauge.m_pDisplay->m_fHeightOffset = 1.75f;
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKDetectorEvent& rPlate = scripts.AddZone(a_rExhibit.m_Plate);
    scripts.AddTrigger(rDomain).When(rPlate.m_EnteredEvents).Send(rGauge, k_MsgSwitchOn);
    scripts.AddTrigger(rDomain).When(rPlate.m_ExitedEvents).Send(rGauge, k_MsgSwitchOff);
}

// They flicker by day and night.
void ShowLamps(const Exhibit& a_rExhibit)
{
    constexpr CKVector3 k_vFlame = {0, -0.48f, 0}; // below the hook
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    std::vector<CKVector3> avFlames;
    Model lamp = MakeLampPost();
    lamp.Add(MakeLantern(Rgb(0xFFD070)), Place{k_vLampHook});
    for (f32 x : {-1.0f, 1.0f})
        avFlames.push_back(
            a_rExhibit.m_rShop.m_Stage.Put(lamp, a_rExhibit.m_Place.At(x, 0)).ToWorld(k_vLampHook + k_vFlame));
    AddLampGlow(rLevel, *rLevel.m_pSceneRoot, avFlames, {255, 176, 70, 230}, 1.5f);
}

// On a string that whirls round.
void ShowFireBall(const Exhibit& a_rExhibit)
{
    constexpr f32 k_fReach = 1.35f;
    Model string;
    string.AddBeam(k_Iron, {0, -0.2f, 0}, {0, k_fReach, 0}, 0.03f);
    Model ball;
    ball.AddEgg(k_Iron, {}, {0.12f, 0.12f, 0.12f}, 10);
    CNode& rString = AddWheel(a_rExhibit, string, 1.9f, 200.0f);
    CNode* pBall = a_rExhibit.m_rShop.m_Stage.AddMovable(ball, rString, {{0, k_fReach, 0}, 0.0f});
    AddSign(a_rExhibit, *AddFireBall(a_rExhibit.m_rShop.m_rLevel), {pBall});
}
