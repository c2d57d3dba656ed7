#include "sample/levels/trials/Honours.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "authoring/Copies.h"
#include "authoring/Lights.h"
#include "authoring/Scripts.h"
#include "camera/CKCamera.h"
#include "contests/CKHkHonours.h"
#include "game/CKGameMessages.h"
#include "levelobjects/CKHkParticlesSequencer.h"
#include "render/CCloneManager.h"
#include "render/CSGLight.h"
#include "render/CSGRootNode.h"
#include "sample/figures/ContestClips.h"
#include "sample/levels/Workshop.h"
#include "sample/levels/trials/Bursts.h"
#include "sample/levels/trials/Shore.h"
#include "sample/props/Festival.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Signs.h"
#include "sample/props/StarRockets.h"
#include "sample/sound/Noises.h"

namespace
{
constexpr u32 k_ui32IsEventGame = 1204; // asked of the game manager

CKSoundList* AddSounds(Sounds& a_rSounds, const CKVector3& a_vPlace)
{
    std::vector<audio::Wave> aWaves(CKHkHonours::k_SoundCount);
    aWaves[CKHkHonours::k_Fanfare] = BlowHorn({{392.0f, 0.2f},
                                               {392.0f, 0.12f},
                                               {392.0f, 0.12f},
                                               {523.0f, 0.4f},
                                               {392.0f, 0.2f},
                                               {523.0f, 0.2f},
                                               {659.0f, 0.2f},
                                               {784.0f, 1.4f}});
    aWaves[CKHkHonours::k_Cheers] = MakeCheer(11);
    CKSoundList* pList = a_rSounds.AddList(std::move(aWaves), 30.0f, 400.0f);
    for (CKSound* pSound : pList->m_apSounds)
        pSound->SetPosition(a_vPlace);
    return pList;
}

// Behind those who are celebrated, on both sides of the stand.
CKHkParticlesSequencer& AddRockets(SampleLevel& a_rLevel, const HonoursPlace& a_rPlace)
{
    constexpr f32 k_fAway = 13.0f, k_fSize = 2.6f;
    constexpr struct
    {
        f32 m_fAside, m_fRise;
        CKColourF m_Colour;
    } k_aRockets[] = {{-7.5f, 4.6f, {1.0f, 0.62f, 0.2f, 1.0f}},
                      {7.5f, 5.4f, {0.5f, 0.75f, 1.0f, 1.0f}},
                      {-9.5f, 6.0f, {1.0f, 0.4f, 0.5f, 1.0f}},
                      {9.5f, 4.8f, {0.6f, 1.0f, 0.55f, 1.0f}}};
    std::vector<StarRocket> aRockets;
    for (const auto& [aside, rise, colour] : k_aRockets)
        aRockets.push_back({a_rPlace.m_Middle.ToWorld({aside, 0, -k_fAway}), rise, colour});
    return AddStarRockets(a_rLevel, aRockets, k_fSize, true);
}
} // namespace

HonoursPlace AddFeastGround(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr f32 k_fBehind = -3.2f, k_fPoles = 5.2f, k_fTie = 4.4f;
    constexpr CKBox k_Lit = {{4.0f, 4.0f, 2.0f}, {-4.0f, -1.0f, -2.0f}};
    constexpr CKColour k_Glow = {214, 190, 160, 255}, k_Shine = {255, 226, 180, 255};
    Stage& rStage = a_rShop.m_Stage;
    const Place middle = rStage.m_Land.Drop(a_rMiddle);
    Dice dice(93);
    rStage.m_Ground.AddPatch({middle, {18.0f, 12.0f}, Rgb(0xE8CC94), 4.0f});
    AddCrowd(rStage.m_rLevel, *rStage.m_rLevel.m_pSceneRoot, PutStand(rStage, middle.At(0, k_fBehind), dice));

    std::vector<CKVector3> avLamps, avTies;
    for (const f32 side : {-1.0f, 1.0f})
    {
        const CKVector3 vHook = PutLamp(rStage, middle.At(side * 3.2f, k_fBehind + 1.0f));
        avLamps.push_back(vHook - k_vUpwards * 0.35f);
        avTies.push_back(rStage
                             .Put(MakeFlagpole(k_fTie + 0.8f, k_aFeastColours[avTies.size()]),
                                  middle.At(side * k_fPoles, k_fBehind + 0.6f))
                             .ToWorld({0, k_fTie, 0}));
    }
    rStage.Put(MakeLanternString(avTies[0], avTies[1]));
    AddLampGlow(rStage.m_rLevel, *rStage.m_rLevel.m_pSceneRoot, avLamps, {255, 196, 104, 255}, 1.0f);
    CSGLight* pLight = // who stands there is seen, and so is the crowd
        AddLight(rStage.m_rLevel, *rStage.m_rLevel.m_Scenery.AddNode(*rStage.m_rLevel.m_pSceneRoot, middle.m_vPoint),
                 k_Lit, 1, k_Glow, k_Shine, middle.ToWorld({0.3f, -0.8f, -1.0f}) - middle.m_vPoint);
    pLight->m_LightSets.push_back(GetCloneManager(rStage.m_rLevel).m_pOwnerLink);
    return {middle};
}

CKHkHonours& AddHonours(Workshop& a_rShop, CKHkVarnithGameBase& a_rContest, const HonoursPlace& a_rPlace)
{
    constexpr f32 k_fAside = 0.75f, k_fAboveThem = 1.55f;
    constexpr CKColourF k_aPaper[] = {{1.0f, 0.4f, 0.3f, 1.0f}, {1.0f, 0.85f, 0.35f, 1.0f}, {0.45f, 0.7f, 1.0f, 1.0f}};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto& rHonours = *rLevel.AddMeca<CKHkHonours>();
    const Place& rMiddle = a_rPlace.m_Middle;
    rHonours.m_pContest = &a_rContest;
    rHonours.m_avPlaces = {rMiddle.ToWorld({-k_fAside, 0, 0}), rMiddle.ToWorld({k_fAside, 0, 0})};
    rHonours.m_vFacing = rMiddle.ToWorld({0, 0, 1}) - rMiddle.m_vPoint;
    rHonours.m_vEye = rMiddle.ToWorld({0, a_rPlace.m_fEyeHeight, a_rPlace.m_fToEye});
    rHonours.m_vTarget = rMiddle.ToWorld({0, k_fAboveThem, 0});
    rHonours.m_Heroes.m_apClips = AddContestClips(rLevel, figure::MakeHonourClips());
    rHonours.m_View.m_pCamera = rLevel.New<CKCamera>();
    rHonours.m_View.m_pCamera->m_Lens = a_rShop.MakeLens(50.0f);
    for (std::size_t i = 0; i < std::size(k_aPaper); ++i)
        rHonours.m_apConfetti[i] = AddBurst(rLevel, {k_aPaper[i], 60, 1.0f, 0.14f, 2.6f, 2.4f, 1.0f});
    rHonours.m_pSounds = AddSounds(a_rShop.m_Sounds, rMiddle.m_vPoint);

    CKHkParticlesSequencer& rRockets = AddRockets(rLevel, a_rPlace);
    CKQ4GameManager& rGame = *rLevel.m_pGameManager;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    for (const auto& [eList, i32Winner] :
         {std::pair(CKContestData::k_ContestOver, 0), {CKContestData::k_SeriesOver, 1}})
        scripts.AddTrigger(rDomain)
            .When(rGame.m_Contests.m_aGameEventLists[eList])
            .If(rGame, k_ui32IsEventGame)
            .Send(rHonours, CKHkHonours::k_HonourSeries, i32Winner);
    scripts.AddTrigger(rDomain).When(rHonours.m_SeriesBegins).Send(rRockets, CKHkParticlesSequencer::k_MsgPlay, 1);
    scripts.AddTrigger(rDomain).When(rHonours.m_SeriesOver).Send(rGame, k_MsgShowSeries);
    return rHonours;
}
