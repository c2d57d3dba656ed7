// Lantern Dash: a hundred metres along the shore, from left to right.

#include "authoring/Cameras.h"
#include "authoring/ClipMixers.h"
#include "authoring/Scripts.h"
#include "camera/CKCamera.h"
#include "contests/CKHkHonours.h"
#include "contests/CKHkVarnithGameRace.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "input/CKSrvInput.h"
#include "input/CKVibrationData.h"
#include "render/CAnimatedNode.h"
#include "render/CKBlenderController.h"
#include "render/CSGHotSpot.h"
#include "sample/figures/ContestClips.h"
#include "sample/figures/FigureParts.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/Bursts.h"
#include "sample/levels/trials/Shore.h"
#include "sample/props/Furniture.h"
#include "sample/props/Palette.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"
#include "showcase/CKHkShowButton.h"

namespace
{
using Race = CKHkVarnithGameRace;

constexpr f32 k_fStart = 50.0f;

// Lines between the lanes, lanterns all along them, and a gate of these over the last one.
void AddTrack(Shore& a_rShore)
{
    Stage& rStage = a_rShore.m_Shop.m_Stage;
    const auto addLine = [&](const CKVector3& a_vMiddle, f32 a_fAlong, f32 a_fAcross)
    {
        Model line;
        line.AddBox(k_Linen, {0, -0.1f, 0}, {a_fAlong, 0.115f, a_fAcross});
        rStage.Put(line, Place{a_vMiddle});
    };
    for (f32 x = -k_fStart + 5.0f; x < k_fStart; x += 10.0f)
        for (const f32 z : {-1.9f, 0.0f, 1.9f})
            addLine({x, 0, z}, 9.0f, 0.08f);
    for (const f32 x : {k_fStart - 0.7f, -k_fStart})
        addLine({x, 0, 0}, 0.16f, 4.0f);
    constexpr f32 k_fHeight = 3.6f;
    std::array<CKVector3, 2> avTies;
    for (const u32 side : {0, 1})
        avTies[side] = rStage
                           .Put(MakeFlagpole(k_fHeight + 0.8f, side ? k_Red : k_Yellow),
                                Place{{-k_fStart, 0, side ? 2.9f : -7.8f}})
                           .ToWorld({0, k_fHeight, 0});
    rStage.Put(MakeLanternString(avTies[0], avTies[1]));
    constexpr u32 k_ui32Poles = 9;
    CKVector3 vLast;
    for (u32 i = 0; i < k_ui32Poles; ++i)
    {
        const f32 x = std::lerp(k_fStart + 1.0f, 1.0f - k_fStart, f32(i) / f32(k_ui32Poles - 1));
        const CKVector3 vTie =
            rStage.Put(MakeFlagpole(k_fHeight, k_aFeastColours[i % 5]), Place{{x, 0, 4.6f}}).ToWorld({0, 3.1f, 0});
        if (i > 0)
            rStage.Put(MakeLanternString(vLast, vTie));
        vLast = vTie;
    }
}

void AddWords(const Shore& a_rShore, Race& a_rContest)
{
    const Words k_aComments[Race::k_CommentCount] = {
        {u"What legs!\\nThe lantern hardly flickered.", u"Quelles jambes !\\nLa lanterne a à peine vacillé."},
        {u"First at the lanterns!\\nThe others saw your heels.",
         u"Premier aux lampions !\\nLes autres ont vu vos talons."},
        {u"The others are there!\\nRun, run!", u"Les autres y sont !\\nCourez, courez !"},
        {u"That was quick.\\nVery quick.", u"C'était rapide.\\nTrès rapide."},
        {u"First! The ducks\\nare still turning their heads.", u"Premier ! Les canards\\nen tournent encore la tête."},
        {u"A hundred metres,\\nand not a drop of oil lost!", u"Cent mètres,\\net pas une goutte d'huile perdue !"},
        {u"Too late! The flag is down.", u"Trop tard ! Le drapeau est baissé."},
        {u"Somebody has had\\na good breakfast today.", u"Quelqu'un a bien\\ndéjeuné ce matin."},
        {u"Ouch! Elbows, elbows!", u"Aïe ! Les coudes, les coudes !"},
    };
    a_rShore.AddComments(a_rContest, k_aComments);
    const Words dive = {u"#$4# Dive!", u"#$4# Plongez !"};
    a_rShore.AddPrompts(a_rContest, {dive, dive}); // to either player
}

void AddSounds(Sounds& a_rSounds, Race& a_rContest)
{
    for (CKSoundList*& rpSounds : a_rContest.m_apPlayerSounds)
        rpSounds = a_rSounds.AddList({MakeThud(0.09f, 100.0f, 0.5f), MakeThud(0.09f, 85.0f, 0.5f),
                                      MakeThud(0.09f, 92.0f, 0.5f), MakeWhoosh(0.3f, 900.0f),
                                      MakeThud(0.25f, 110.0f, 0.9f), MakeChime(880.0f, 2)},
                                     7.0f, 60.0f);
}

// Sand under their feet. A shove is seen, and felt in both hands.
void AddEffects(SampleLevel& a_rLevel, Race& a_rContest)
{
    constexpr CKColourF k_Sand = {1.0f, 0.92f, 0.78f, 0.75f}, k_Stars = {1.0f, 0.9f, 0.5f, 1.0f};
    for (const u32 player : {0, 1})
    {
        a_rContest.m_apEffects[player] = AddBurst(a_rLevel, {k_Sand, 40, 1.0f, 0.3f, 0.6f, 0.3f, 1.0f});
        a_rContest.m_apEffects[player]->m_ui8PerEmission = 1;
    }
    a_rContest.m_apEffects[2] = AddBurst(a_rLevel, {k_Stars, 40, 7.0f, 0.26f, 0.7f, 4.0f, 0.6f});
    a_rContest.m_pQuake = MakeJolt(a_rLevel, 0.35f, 0.6f);
    CKVibrationData& rJolt = *(a_rContest.m_pVibration = a_rLevel.New<CKVibrationData>());
    rJolt.m_ui8Pad = CKVibrationData::k_ui8AllPads;
    rJolt.m_eMode = CKVibrationData::k_Timed;
    rJolt.m_fDuration = 0.25f;
    rJolt.m_ui8StrongMotor = 200;
    rJolt.m_ui8WeakMotor = 120;
}

// Over a runner's stride lie the clips of a duel, and how he leans over to the other one. His chest is what counts at
// the line.
void AddFigures(SampleLevel& a_rLevel, Race& a_rContest)
{
    constexpr u32 k_ui32AtLine = 14;
    const auto& rapHeroes = a_rLevel.m_pGameManager->GetHeroGroup()->m_apHeroes;
    for (std::size_t i = 0; i < rapHeroes.size(); ++i)
    {
        auto& rNode = static_cast<CAnimatedNode&>(*rapHeroes[i]->m_pNode);
        CKBlenderController& rStride = AddClipMixer(a_rLevel, rNode, rNode.m_FullNodeMask);
        CKBlenderController& rDuel = AddClipMixer(a_rLevel, rNode, rNode.m_FullNodeMask);
        CKBlenderController& rJostle = AddClipMixer(a_rLevel, rNode, CNodeMask::Range(figure::k_Chest, 2));
        rJostle.SetFlag(CAnimControllerBase::k_Overlay, true);
        CKBlenderController& rRoot = AddMixer(a_rLevel, rNode, AddMixer(a_rLevel, rNode, rStride, rDuel), rJostle);
        rRoot.m_fBlend = 1.0f;
        a_rContest.m_aFigures[i] = {&rRoot, {&rStride, &rDuel, &rJostle}};
        CSGHotSpot& rChest = *rapHeroes[i]->GetAnchor(k_ui32AtLine);
        rChest.m_ui8Bone = figure::k_Chest;
        rChest.m_vPosition = {0, 0.2f, 0.15f};
    }
}

// A key that goes up and down while both still wait for "Go!" would only ask for a false start.
void ShowRunButtonsAfterStart(SampleLevel& a_rLevel, Race& a_rContest)
{
    Scripts scripts(a_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    for (const u32 player : {0, 1})
    {
        a_rContest.m_aapIconData[player] = {nullptr};
        auto& rButton = *a_rLevel.AddActor<CKHkShowButton>();
        rButton.m_ui32Block = CKSrvInput::k_Run + player;
        rButton.m_pKey = AddInputIcon(a_rLevel, GameAction::k_Hit);
        rButton.m_pKey->m_vSize = CKVector2{1, 1} * a_rContest.m_fIconSize;
        rButton.m_vPlace = a_rContest.m_avIconPlaces[player];
        scripts.AddTrigger(rDomain).When(a_rContest.m_aEvents[Race::k_Started]).Send(rButton, k_MsgSwitchOn);
    }
}

// Below those who press them.
void AddButtons(SampleLevel& a_rLevel, Race& a_rContest)
{
    CKInputIconFxData* pButton = AddInputIcon(a_rLevel, GameAction::k_Hit);
    for (u32 row = 0; row < a_rContest.m_avIconPlaces.size(); ++row)
    {
        const bool bSecond = row == 1 || (row >= 5 && row < 8) || row >= 10;
        a_rContest.m_aapIconData[row] = {pButton};
        a_rContest.m_avIconPlaces[row] = {bSecond ? 0.57f : 0.43f, row < 2 ? 0.23f : 0.35f, 0}; // above what is said
    }
    a_rContest.m_fIconSize = a_rContest.m_fIconSpacing = 0.12f;
    ShowRunButtonsAfterStart(a_rLevel, a_rContest);
}
} // namespace

void FillDash(World& a_rWorld, SampleLevel& a_rLevel)
{
    Shore shore(a_rWorld, a_rLevel,
                {.m_vHalf = {64.0f, 7.0f},
                 .m_fToLake = 180.0f,
                 .m_Start = {{k_fStart, 0, 0}, -90.0f},
                 .m_afStands = {-45.3f, 3.7f, 49.0f}, // the view looks back at all of them
                 .m_bSeenFromLake = true,
                 .m_bCrowdIsFar = true});
    const CKVector3 vStart = shore.m_Shop.m_Stage.m_Land.Drop(CKVector3{k_fStart, 0, 0});
    const CKVector3 vFinish = vStart - CKVector3{100.0f, 0, 0};
    const CKVector3 vEye = vStart + CKVector3{-6.5f, 3.6f, -9.0f};
    auto& rContest = shore.AddContest<Race>(Race::k_Race, vEye, vStart);
    rContest.m_vDirection = {-1, 0, 0};
    rContest.m_avLanes = {CKVector3{0, 0, -1}, CKVector3{0, 0, 1}}; // seen from ahead, like what they are told
    rContest.m_vOrigin = vStart;
    rContest.m_aRows = {Race::Row{10.5f, 24, 1.3f, 0.125f, 2, 0.15f, 5, 1.5f, 52, 30},
                        Race::Row{11, 24, 1.6f, 0.1f, 0.8f, 0.15f, 5, 1.5f, 66, 100},
                        Race::Row{11.5f, 24, 1.6f, 0.1f, 0.6f, 0.15f, 5, 1.5f, 78, 140}};
    rContest.m_fWorstTime = 26.0f;                              // whoever only trots saves a second
    rContest.m_fDiveSpeed = 0.9f * rContest.m_afLeastSpeeds[0]; // everybody may dive
    rContest.m_vStartEye = vEye;
    rContest.m_vFollowOffset = {-10.8f, 3.3f, -0.8f}; // straight ahead: however far one is behind, each is on his side
    rContest.m_fTargetHeight = -0.1f;                 // above the buttons
    rContest.m_fFollows = 0.5f;
    rContest.m_vFinishEye = vFinish + CKVector3{-15.8f, 3.7f, -0.8f}; // beyond where they come to rest
    rContest.m_vFinishTarget = vFinish + CKVector3{6.0f, -1.5f, 0};
    rContest.m_vResultEye = vFinish + CKVector3{-14.5f, 2.2f, -1.3f};
    rContest.m_fCatchUpMark = 70.0f; // far away, since all of the track is seen from there
    rContest.m_Heroes.m_apClips = AddContestClips(a_rLevel, figure::MakeDashClips(), 2);
    AddFigures(a_rLevel, rContest);
    AddTrack(shore);
    AddWords(shore, rContest);
    AddSounds(shore.m_Shop.m_Sounds, rContest);
    AddEffects(a_rLevel, rContest);
    AddButtons(a_rLevel, rContest);
    shore.m_pHonours->m_fContestsEnd = 60.0f; // it shows both by itself
    rContest.m_fResultDelay = 0.4f;           // often only the words tell who was first
    shore.Finish();
}
