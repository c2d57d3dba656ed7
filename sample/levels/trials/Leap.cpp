// Haystack Leap: a run along the shore, from left to right, a board, and a bed of straw.

#include "contests/CKHkVarnithGameJump.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/figures/ContestClips.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/Bursts.h"
#include "sample/levels/trials/Dial.h"
#include "sample/levels/trials/Shore.h"
#include "sample/props/Furniture.h"
#include "sample/props/Palette.h"
#include "sample/props/Plants.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"

#include <algorithm>
#include <cmath>

namespace
{
using Jump = CKHkVarnithGameJump;

constexpr f32 k_fStart = 28.0f, k_fRun = 30.0f, k_fStraw = 25.0f; // along -x
constexpr f32 k_fInTime = 1.5f;                                   // before the line, a leap may begin

// A yellow board to leap from, a line, and straw with a pennant every five metres.
void AddPit(Shore& a_rShore)
{
    constexpr f32 k_fHalfWidth = 2.1f, k_fBoard = k_fStart - k_fRun;
    Stage& rStage = a_rShore.m_Shop.m_Stage;
    for (const f32 side : {-1.0f, 1.0f})
    {
        for (f32 x = k_fStart; x > k_fBoard; x -= 5.0f) // the way there
            a_rShore.PutSlab(k_Linen, x - 2.5f, side * 1.1f, {4.4f, 0.115f, 0.08f});
        for (f32 x = 0.0f; x < k_fStraw; x += 5.0f)
            a_rShore.PutSlab(k_Planks, k_fBoard - x - 3.1f, side * (k_fHalfWidth + 0.06f), {4.98f, 0.24f, 0.12f});
    }
    a_rShore.PutSlab(Shore::k_YellowBoard, k_fBoard + 0.5f * k_fInTime, 0, {k_fInTime, 0.12f, 2.4f});
    a_rShore.PutSlab(k_Linen, k_fBoard + 0.15f, 0, {0.3f, 0.13f, 2.4f});
    a_rShore.PutSlab({Stuff::Plain, k_Red}, k_fBoard - 0.45f, 0, {0.1f, 0.125f, 2.4f});
    a_rShore.PutSlab(k_Straw, k_fBoard - 0.6f - 0.5f * k_fStraw, 0, {k_fStraw, 0.14f, 2.0f * k_fHalfWidth});
    Dice dice(46);
    for (u32 i = 0; i < 240; ++i)
    {
        const f32 x = k_fBoard - dice.Roll(0.8f, k_fStraw + 0.4f), z = dice.Spread(k_fHalfWidth - 0.15f);
        Model tuft;
        tuft.Add(MakeTuft({Stuff::Wheat, Rgb(0xE8C468)}, 0.7f, 0.3f), Place{{0, 0.02f, 0}});
        rStage.Put(tuft, Place{{x, 0, z}, dice.Spread(90.0f)}, dice.Roll(0.6f, 1.1f));
    }
    for (u32 mark = 1; mark <= 5; ++mark)
        rStage.Put(MakeFlagpole(1.1f + 0.25f * f32(mark), k_aFeastColours[mark % std::size(k_aFeastColours)]),
                   Place{{k_fBoard - 5.0f * f32(mark), 0, k_fHalfWidth + 0.6f}}, 0.8f);
    for (const f32 z : {-2.3f, 0.0f, 2.3f})
        rStage.Put(MakeHaystack(), Place{{k_fBoard - k_fStraw - 2.6f, 0, z}});
}

CNode* AddMark(Shore& a_rShore, Model a_Model, const CKVector3& a_vPlace)
{
    SampleLevel& rLevel = a_rShore.m_Shop.m_rLevel;
    CNode* pMark = a_rShore.m_Shop.m_Stage.AddMovable(std::move(a_Model), *rLevel.m_pSceneRoot, {a_vPlace});
    pMark->SetHidden(true);
    return pMark;
}

void AddMarks(Shore& a_rShore, Jump& a_rContest)
{
    const CKVector3 v = a_rContest.m_vStart;
    AddDial(a_rShore, a_rContest.m_Dial, 9.0f);
    const auto makeFlag = [](f32 a_fHeight, const Tint& a_rTint, f32 a_fBehind)
    {
        Model flag;
        flag.Add(MakeFlagpole(a_fHeight, a_rTint), Place{{0, 0, a_fBehind}});
        return flag;
    };
    a_rContest.m_pMarkFx = AddMark(a_rShore, makeFlag(1.5f, k_Yellow, 0.9f), v);
    a_rContest.m_pRecordFx = AddMark(a_rShore, makeFlag(2.4f, k_Red, 1.3f), v);
}

void AddWords(Shore& a_rShore, Jump& a_rContest)
{
    // The next one waits until this has been said. Advice is given for any short leap, and for one before the board.
    const Words k_aComments[Jump::k_CommentCount] = {
        {u"The swallows are jealous!", u"Les hirondelles sont jalouses !"},
        {u"Up, up and into the hay!", u"En l'air, et hop dans la paille !"},
        {u"To fly far, run fast, leap on green,\\nand press the key that you see in the air!",
         u"Pour aller loin, courez vite, sautez au vert,\\net pressez la touche affichée en l'air !"},
        {u"The later you leap on the yellow board,\\nthe farther you get!",
         u"Plus on saute tard sur la planche jaune,\\nplus on va loin !"},
        {u"Over the red line! Hold #$2# sooner.", u"Au-delà de la ligne ! Tenez #$2# plus tôt."},
        {u"That's far enough!", u"C'est assez loin !"},
        {u"My grandmother leaps farther.\\nWith her cow.", u"Ma grand-mère saute plus loin.\\nAvec sa vache."},
        {u"Was that a leap,\\nor did you stumble?", u"Était-ce un saut,\\nou avez-vous trébuché ?"},
    };
    a_rShore.AddComments(a_rContest, k_aComments);
    a_rShore.Announce(a_rContest.m_aEvents[Jump::k_NoMark],
                      {u"Down before the line! Run faster.", u"Trop court ! Courez plus vite."});
    a_rShore.AddPrompts(a_rContest, {{u"#$2# Hold now, let go on green!", u"#$2# Tenez ici, lâchez au vert !"}});
}

// Whoever holds the key before he has come to the board ends his run, and reads why.
void TellWhoIsTooEarly(const Shore& a_rShore, Jump& a_rContest)
{
    constexpr f32 k_fBoard = k_fStart - k_fRun + k_fInTime, k_fBehind = 10.0f, k_fAside = 3.0f, k_fHigh = 5.0f;
    Scripts scripts(a_rShore.m_Shop.m_rLevel);
    CKTriggerDomain &rDomain = scripts.AddDomain(), &rBeforeBoard = scripts.AddDomain();
    a_rShore.Show(scripts.AddTrigger(rBeforeBoard).When(a_rContest.m_aEvents[Jump::k_NoMark]),
                  {u"Too early! Wait for the yellow board.", u"Trop tôt ! Attendez la planche jaune."}, 1.6f);
    scripts.AddTrigger(rDomain)
        .When(a_rContest.m_aEvents[Jump::k_RunsUp])
        .Send(rBeforeBoard, CKTriggerDomain::k_MsgActivate);
    for (CKEventList* pArrives :
         a_rShore.WatchArrivals({{k_fBoard, k_fHigh, k_fAside}, {k_fBoard - k_fBehind, -k_fHigh, -k_fAside}}))
        scripts.AddTrigger(rDomain).When(*pArrives).Send(rBeforeBoard, CKTriggerDomain::k_MsgDeactivate);
}

CKSoundList* AddSounds(Sounds& a_rSounds)
{
    std::vector<audio::Wave> aWaves(Jump::k_SoundCount);
    for (u32 family = 0; family < 3; ++family)
        aWaves[Jump::k_FirstStep + family] = MakeThud(0.09f, 100.0f - 8.0f * f32(family), 0.5f);
    aWaves[Jump::k_Drums] = MakeDrumRoll(2.4f);
    aWaves[Jump::k_Leap] = MakeWhoosh(0.6f, 700.0f);
    aWaves[Jump::k_FlapSound] = MakeWhoosh(0.3f, 1200.0f);
    aWaves[Jump::k_Landing] = MakeThud(0.4f, 70.0f, 0.3f);
    aWaves[Jump::k_Failure] = MakeSpeech("ooo.", 130.0f);
    return a_rSounds.AddList(std::move(aWaves), 9.0f, 80.0f);
}

void AddButtons(const Shore& a_rShore, Jump& a_rContest)
{
    CKInputIconFxData* pButton = AddInputIcon(a_rShore.m_Shop.m_rLevel, GameAction::k_Hit);
    a_rContest.m_ui8IconCount = 1;
    a_rContest.m_aapIconData.fill({pButton});
    a_rContest.m_vIconRow = {0.5f, 0.15f, 0};
    a_rContest.m_fIconSize = a_rContest.m_fIconSpacing = 0.17f; // nobody must overlook it in the air
    a_rContest.m_pJumpIconFx = a_rShore.AddButton(GameAction::k_Jump, 0.11f);
    a_rContest.m_vJumpIcon = {0, 2.35f, 0};
}

void AddEffects(SampleLevel& a_rLevel, Jump& a_rContest)
{
    constexpr CKColourF k_Sand = {0.93f, 0.84f, 0.66f, 0.6f}, k_Straws = {0.96f, 0.8f, 0.4f, 1.0f};
    a_rContest.m_pRunFx = AddBurst(a_rLevel, {k_Sand, 12, 0.7f, 0.12f, 0.5f, 0.6f, 0.8f});
    a_rContest.m_pRunFx->m_ui8PerEmission = 1;
    a_rContest.m_pTakeoffFx = AddBurst(a_rLevel, {k_Sand, 14, 1.6f, 0.16f, 0.7f, 1.0f, 0.8f});
    a_rContest.m_pHopFx = AddBurst(a_rLevel, {k_Straws, 24, 3.2f, 0.08f, 1.2f, 5.0f, 0.6f});
}
} // namespace

void FillLeap(World& a_rWorld, SampleLevel& a_rLevel)
{
    Shore shore(a_rWorld, a_rLevel,
                {.m_vHalf = {36.0f, 7.0f},
                 .m_fToLake = 180.0f,
                 .m_Start = {{k_fStart + 1.0f, 0, 0}, -90.0f},
                 .m_afStands = {-26.0f, 3.7f, 11.1f, 18.5f}});
    const CKVector3 vStart = shore.m_Shop.m_Stage.m_Land.Drop(CKVector3{k_fStart, 0, 0});
    const CKVector3 vEye = vStart + CKVector3{-1.0f, 1.9f, -6.2f};
    auto& rContest = shore.AddContest<Jump>(Jump::k_Jump, vEye, vStart + k_vUpwards * 1.1f);
    rContest.m_vStart = vStart;
    rContest.m_vRunDir = {-1, 0, 0};
    rContest.m_fBoardDistance = k_fRun;
    rContest.m_aRows = {Jump::Row{}, Jump::Row{0.33f, 85, 2.0f, 2.2f, 0.3f, 0.5f, 0.9f},
                        Jump::Row{0.3f, 115, 1.8f, 2.0f, 0.3f, 0.55f, 1.0f}};
    rContest.m_vCamStart = vEye;
    rContest.m_vCamAngleEye = {-0.8f, 1.3f, -5.4f};
    rContest.m_ui8CamTilt = 3;
    // Time to see the sign, even at full speed, and whoever holds at once gives away little.
    rContest.m_fSlowDistance = rContest.m_fPromptDistance = k_fInTime;
    rContest.m_fGoodDistance = 12.0f; // most of the way to the records
    rContest.m_fSlowTimeScale = 0.12f;
    rContest.m_fCamStop = 2.0f;
    rContest.m_fCamDistBoard = 2.2f; // his face stays clear of the gauge
    rContest.m_HopCurve.m_aKeys = {{0.0f, 0.5f}, {0.35f, 0.3f}, {0.7f, 0.4f}, {1.0f, 0.5f}};
    rContest.m_Heroes.m_apClips = AddContestClips(a_rLevel, figure::MakeLeapClips());
    rContest.m_pSounds = AddSounds(shore.m_Shop.m_Sounds);
    AddPit(shore);
    AddMarks(shore, rContest);
    AddWords(shore, rContest);
    TellWhoIsTooEarly(shore, rContest);
    AddButtons(shore, rContest);
    AddEffects(a_rLevel, rContest);
    shore.Finish();
}
