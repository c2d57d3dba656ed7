// Barge Pole: a run along the shore, from left to right, and a flight through rings of flowers.

#include "sample/props/BargePole.h"

#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "authoring/Lights.h"
#include "authoring/Scripts.h"
#include "authoring/Sculptor.h"
#include "authoring/Sprites.h"
#include "contests/CKHkVarnithGameJavelin.h"
#include "core/CKQuaternion.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "fx/screen/CKFlashFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "render/CAnimatedNode.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CSGRootNode.h"
#include "render/CSkinGeometry.h"
#include "sample/figures/ContestClips.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/Bursts.h"
#include "sample/levels/trials/Dial.h"
#include "sample/levels/trials/Shore.h"
#include "sample/props/Furniture.h"
#include "sample/props/Palette.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"
#include "showcase/CKHkShowButton.h"

#include <cmath>

namespace
{
using Javelin = CKHkVarnithGameJavelin;

constexpr f32 k_fStart = 46.0f, k_fRun = 25.0f, k_fField = 70.0f; // along -x
constexpr f32 k_fTooLate = 2.0f, k_fInTime = 6.0f;                // before the line, the last metres first

// Yellow boards, on which it is time to begin a throw, and red ones before the line, where it is too late: he runs on
// until the needle is in the green. Then a line with pennants every ten metres.
void AddField(Shore& a_rShore)
{
    constexpr f32 k_fLine = k_fStart - k_fRun;
    Stage& rStage = a_rShore.m_Shop.m_Stage;
    for (const f32 side : {-1.0f, 1.0f})
        for (f32 x = k_fStart; x > k_fLine; x -= 5.0f)
            a_rShore.PutSlab(k_Linen, x - 2.5f, side * 1.3f, {4.4f, 0.115f, 0.08f});
    a_rShore.PutSlab(Shore::k_YellowBoard, k_fLine + k_fTooLate + 0.5f * k_fInTime, 0, {k_fInTime, 0.12f, 2.7f});
    a_rShore.PutSlab({Stuff::Plain, k_Red}, k_fLine + 0.5f * k_fTooLate, 0, {k_fTooLate, 0.12f, 2.7f});
    a_rShore.PutSlab(k_Linen, k_fLine, 0, {0.14f, 0.125f, 2.9f});
    for (u32 mark = 1; f32(mark) * 10.0f <= k_fField; ++mark)
    {
        const f32 x = k_fLine - 10.0f * f32(mark);
        a_rShore.PutSlab(k_Linen, x, 0, {0.12f, 0.115f, 9.0f});
        rStage.Put(MakeFlagpole(1.0f + 0.22f * f32(mark), k_aFeastColours[mark % std::size(k_aFeastColours)]),
                   Place{{x, 0, 4.9f}}, 0.8f);
    }
}

// --- Things

// Its only bone is its tip.
std::vector<gfx::Clip> MakePoleMoves()
{
    const auto move = [](f32 a_fSeconds, const std::function<gfx::KeyFrame(f32)>& a_rGetPose)
    {
        constexpr u32 k_ui32Steps = 40;
        gfx::Clip clip;
        clip.m_fDuration = a_fSeconds;
        clip.m_fRadius = 3.0f;
        clip.m_aTracks.resize(1);
        for (u32 step = 0; step <= k_ui32Steps; ++step)
        {
            const f32 time = f32(step) / f32(k_ui32Steps) * a_fSeconds;
            clip.m_aTracks[0].push_back({time, a_rGetPose(time)});
        }
        return clip;
    };
    const auto turn = [](const CKVector3& a_vDegrees)
    {
        CKQuaternion rotation;
        QuatFromEulerDegrees(rotation, a_vDegrees);
        return rotation;
    };
    constexpr CKVector3 k_vBesideHim = {-0.74f, -0.16f, 0.34f}, k_vDeep = {0, 0, -0.22f};
    std::vector<gfx::Clip> aMoves(Javelin::k_JavelinClipCount);
    aMoves[Javelin::k_Rests] = move(1.0f, [&](f32) { return gfx::KeyFrame{turn({-90, 0, 0}), k_vBesideHim}; });
    aMoves[Javelin::k_InHand] = move(1.0f, [&](f32) { return gfx::KeyFrame{{}, {0, 0, -k_fBargeGrip}}; });
    aMoves[Javelin::k_Stuck] = move(1.0f, [&](f32) { return gfx::KeyFrame{{}, k_vDeep}; });
    aMoves[Javelin::k_Quivers] = move(0.9f,
                                      [&](f32 a_fTime)
                                      {
                                          const f32 rest = 1.0f - a_fTime / 0.9f;
                                          const f32 swing = 9.0f * rest * rest * std::sin(48.0f * a_fTime);
                                          return gfx::KeyFrame{turn({swing, 0.4f * swing, 0}), k_vDeep};
                                      });
    aMoves[Javelin::k_Flies] =
        move(8.0f,
             [&](f32 a_fTime)
             {
                 const f32 late = 1.0f - Ease(0.0f, 0.3f, a_fTime);
                 return gfx::KeyFrame{turn({1.2f * std::sin(9.0f * a_fTime), 1.2f * std::cos(9.0f * a_fTime), 0}),
                                      {0, 0, -k_fBargeGrip * late}};
             });
    return aMoves;
}

void AddPole(SampleLevel& a_rLevel, Javelin& a_rContest)
{
    constexpr CKBox k_Around = {{3, 3, 3}, {-3, -3, -3}};
    auto& rPole = *a_rLevel.m_Scenery.New<CAnimatedNode>();
    a_rLevel.m_pSceneRoot->AddChild(rPole);
    rPole.SetPosition(a_rContest.m_vStart);
    const gfx::Ref<gfx::Mesh> pMesh = MakeBargePole();
    pMesh->m_pSkin->m_aInverseBind.emplace_back();
    a_rLevel.m_Scenery.AddGeometry<CSkinGeometry>(rPole, pMesh);
    rPole.CreateSkeleton(std::vector<gfx::Hierarchy::Node>(1));
    rPole.m_FullNodeMask = CNodeMask::Range(0, 1);
    ConnectBlender(rPole, *a_rLevel.New<CKBlenderController>(), *NewClipPlayer(a_rLevel, 1),
                   *NewClipPlayer(a_rLevel, 1));
    LightWith(rPole, AddLightSet(a_rLevel, &k_Around, &rPole));
    a_rContest.m_Javelin.m_pNode = &rPole;
    a_rContest.m_Javelin.m_pClips = AddDictionary(a_rLevel, MakePoleMoves());

    Sculptor glow;
    glow.AddEgg({255, 255, 255, 255}, {0, 0, 1.3f}, {0.1f, 0.1f, 1.5f});
    a_rContest.m_pFlash =
        AddFxNode(a_rLevel, {.m_pMesh = glow.GetMesh(),
                             .m_pTexture = a_rLevel.AddTexture("gleam", Paint(4,
                                                                              [](i32, i32) {
                                                                                  return CKColour{255, 150, 40, 255};
                                                                              }))});
}

void AddJudge(Shore& a_rShore, Javelin& a_rContest)
{
    constexpr u32 k_ui32Odo = 1;
    SampleLevel& rLevel = a_rShore.m_Shop.m_rLevel;
    CAnimatedNode* pJudge =
        a_rShore.m_Shop.m_Figures.AddPuppet(*rLevel.m_pSceneRoot, a_rContest.m_vStart, FigureMaker::GetLook(k_ui32Odo));
    pJudge->SetHidden(true);
    a_rContest.m_Judge.m_pNode = pJudge;
    a_rContest.m_Judge.m_pClips = AddDictionary(rLevel, figure::MakeJudgeClips());
}

// --- Effects

// Shown anew in every frame, as long as somebody asks for them.
CParticlesNodeFx* AddRings(SampleLevel& a_rLevel, const char* a_szTexture, bool a_bFlowers, f32 a_fSize)
{
    constexpr f32 k_fGap = 1.0f / 60.0f;
    auto pEmitter = std::make_unique<gfx::Emitter>(3 * gfx::EmitterPoints::k_ui32Capacity);
    pEmitter->m_fEmissionGap = k_fGap;
    pEmitter->m_fLife = 1.15f * k_fGap;
    pEmitter->m_EndColour = pEmitter->m_StartColour = {1, 1, 1, 1};
    pEmitter->m_vSize = {a_fSize, a_fSize};
    return AddBurstSource(a_rLevel, std::move(pEmitter), a_rLevel.AddTexture(a_szTexture, PaintWreath(a_bFlowers)))
        ->m_pTarget->m_pParticleNode;
}

void AddEffects(SampleLevel& a_rLevel, Javelin& a_rContest)
{
    constexpr CKColourF k_Sand = {0.93f, 0.84f, 0.66f, 0.6f}, k_Petals = {1.0f, 0.62f, 0.66f, 1.0f};
    const f32 size = 2.0f * a_rContest.m_fRingRadius + 0.1f;
    a_rContest.m_pRings = AddRings(a_rLevel, "wreath", true, size);
    a_rContest.m_pDecoys = AddRings(a_rLevel, "thorns", false, size);
    a_rContest.m_pRunDust = AddBurst(a_rLevel, {k_Sand, 12, 0.7f, 0.12f, 0.5f, 0.6f, 0.8f});
    a_rContest.m_pRunDust->m_ui8PerEmission = 1;
    a_rContest.m_pAimDust = a_rContest.m_pRunDust;
    a_rContest.m_pSparks = AddBurst(a_rLevel, {k_Petals, 30, 3.4f, 0.12f, 1.2f, 3.0f, 1.4f});
    a_rContest.m_apImpact = {AddBurst(a_rLevel, {k_Sand, 26, 2.6f, 0.16f, 0.9f, 5.0f, 0.7f}),
                             AddBurst(a_rLevel, {k_Sand, 12, 0.9f, 0.34f, 1.2f, 0.6f, 1.2f}), nullptr};
}

// --- Words, sounds, buttons

void AddWords(Shore& a_rShore, Javelin& a_rContest)
{
    const Words k_aComments[Javelin::k_CommentCount] = {
        {u"What a throw! The herons\\nhad to make way.", u"Quel jet ! Les hérons\\nont dû s'écarter."},
        {u"As far as the last pennant!\\nNearly.", u"Jusqu'au dernier fanion !\\nOu presque."},
        {u"There it goes,\\nstraight as a swallow!", u"La voilà partie,\\ndroite comme une hirondelle !"},
        {u"Run faster, and throw\\nfrom the yellow boards!", u"Courez plus vite, lancez\\ndes planches jaunes !"},
        {u"Run faster,\\nand let go on green!", u"Courez plus vite,\\net lâchez au vert !"},
        {u"Mind your heads!\\nRun fast, and let go on green.", u"Gare aux têtes !\\nCourez vite, et lâchez au vert."},
        {u"That's far enough!\\nThe goal is reached.", u"C'est assez loin !\\nLe but est atteint."},
        {u"That may be enough...\\nFly, fly!", u"Ça pourrait suffire...\\nVole, vole !"},
        {u"My grandfather throws farther.\\nSitting in the barge.", u"Mon grand-père lance plus loin.\\nAssis."},
    };
    a_rShore.AddComments(a_rContest, k_aComments);
    a_rShore.Announce(
        a_rContest.m_aEvents[Javelin::k_Started],
        {u"Press what you see:\\nwarm up for a fast run!", u"Échauffez-vous :\\npressez les touches affichées !"});
    a_rShore.Announce(a_rContest.m_aEvents[Javelin::k_RunsUp],
                      {u"#$3# again and again: run!\\nThen, on the yellow boards, hold #$2#.",
                       u"#$3# sans cesse : courez !\\nPuis, sur les planches jaunes, tenez #$2#."},
                      Shore::k_AtOnce);
    a_rShore.Announce(a_rContest.m_aEvents[Javelin::k_TakesOff],
                      {u"#$10# #$11# The tip through the flowers!", u"#$10# #$11# La pointe dans les fleurs !"},
                      Shore::k_AtOnce);
    Scripts scripts(a_rShore.m_Shop.m_rLevel);
    a_rShore.Show(scripts.AddTrigger(scripts.AddDomain()).When(a_rContest.m_aEvents[Javelin::k_Foul]),
                  {u"Too late! Throw on yellow.", u"Trop tard ! Lancez sur le jaune."}, 1.7f);
}

CKSoundList* AddSounds(Sounds& a_rSounds)
{
    std::vector<audio::Wave> aWaves(Javelin::k_SoundCount);
    for (u32 family = 0; family < 3; ++family)
    {
        aWaves[Javelin::k_Rhythm + family] = MakeThud(0.4f, 180.0f - 24.0f * f32(family), 0.2f);
        aWaves[Javelin::k_FirstStep + family] = MakeThud(0.09f, 100.0f - 8.0f * f32(family), 0.5f);
    }
    aWaves[Javelin::k_Warm] = MakeChime(660.0f, 1);
    aWaves[Javelin::k_TakeSound] = MakeThud(0.2f, 240.0f, 0.3f);
    aWaves[Javelin::k_Drums] = MakeDrumRoll(2.4f);
    aWaves[Javelin::k_ThrowSound] = MakeWhoosh(0.8f, 800.0f);
    aWaves[Javelin::k_RingSound] = MakeChime(990.0f, 2);
    aWaves[Javelin::k_Landing] = MakeThud(0.5f, 90.0f, 0.7f);
    aWaves[Javelin::k_JudgeStep] = MakeThud(0.09f, 110.0f, 0.4f);
    return a_rSounds.AddList(std::move(aWaves), 9.0f, 90.0f);
}

// The same throws as at full speed, with time to see the flowers. A tap is a small step, and whoever holds the key
// crosses to the next ring in half a second.
void SetFlight(Javelin& a_rContest)
{
    constexpr f32 k_fPace = 0.6f;
    a_rContest.m_fLaunchFactor *= k_fPace;
    a_rContest.m_fGravity *= k_fPace * k_fPace;
    a_rContest.m_fRingInterval /= k_fPace;
    a_rContest.m_fLandingLead /= k_fPace;
    constexpr f32 k_afSteering[] = {4.8f, 4.6f, 4.4f}, k_fResponse = 60.0f;
    for (std::size_t i = 0; i < a_rContest.m_aRows.size(); ++i)
    {
        a_rContest.m_aRows[i].m_fSteering = k_afSteering[i];
        a_rContest.m_aRows[i].m_fResponse = k_fResponse;
    }
}

// Of the throw's from the first yellow board on: whoever obeyed it earlier would throw much too early.
void AddThrowButton(Shore& a_rShore)
{
    constexpr f32 k_fAside = 3.0f, k_fBelow = -2.0f, k_fAbove = 5.0f, k_fSize = 0.15f;
    constexpr f32 k_fLine = k_fStart - k_fRun;
    SampleLevel& rLevel = a_rShore.m_Shop.m_rLevel;
    const std::vector<CKEventList*> apArrivals = a_rShore.WatchArrivals(
        {{k_fLine + k_fTooLate + k_fInTime, k_fAbove, k_fAside}, {k_fLine, k_fBelow, -k_fAside}});
    CKHkShowButton& rButton = a_rShore.ExplainButton(
        apArrivals, {u"Hold #$2# now, and let go on the green!", u"Tenez #$2# ici, et lâchez dans le vert !"},
        {u"Now let go on the green!", u"Lâchez dans le vert !"});
    rButton.m_pKey = AddInputIcon(rLevel, GameAction::k_Jump);
    rButton.m_pKey->m_vSize = {k_fSize, k_fSize};
    rButton.m_vPlace = {0.29f, 0.72f, 0}; // beside his head, and clear of the dial
}

// None for the throw: it would be seen all along the run.
void AddButtons(SampleLevel& a_rLevel, Javelin& a_rContest)
{
    constexpr u8 k_ui8WarmUps = 5;
    constexpr f32 k_fSize = 0.13f, k_fDone = 0.07f; // the first large one is due
    CKInputIconFxData* pButton = AddInputIcon(a_rLevel, GameAction::k_Hit);
    pButton->m_vSize = {k_fSize, k_fSize};
    pButton->m_vFarSize = {k_fDone, k_fDone};
    a_rContest.m_ui8IconCount = k_ui8WarmUps;
    a_rContest.m_aapIconData.fill(std::vector(k_ui8WarmUps, pButton));
    a_rContest.m_aapIconData[Javelin::k_ThrowRow].assign(k_ui8WarmUps, nullptr);
    a_rContest.m_vIconRow = {0.5f, 0.23f, 0}; // above what the crier says
    a_rContest.m_fIconSize = 0.0f;            // their own
    a_rContest.m_fIconSpacing = 0.115f;
}
} // namespace

void FillBargePole(World& a_rWorld, SampleLevel& a_rLevel)
{
    Shore shore(a_rWorld, a_rLevel,
                {.m_vHalf = {56.0f, 7.0f},
                 .m_fToLake = 180.0f,
                 .m_Start = {{k_fStart + 1.0f, 0, 0}, -90.0f},
                 .m_afStands = {-45.0f, -22.0f, 3.7f, 11.1f}});
    const CKVector3 vStart = shore.m_Shop.m_Stage.m_Land.Drop(CKVector3{k_fStart, 0, 0});
    const CKVector3 vEye = vStart + CKVector3{-1.0f, 1.9f, -6.2f};
    auto& rContest = shore.AddContest<Javelin>(Javelin::k_Javelin, vEye, vStart + k_vUpwards * 1.1f);
    rContest.m_vStart = vStart;
    rContest.m_vDirection = {-1, 0, 0};
    rContest.m_fRunUp = k_fRun;
    rContest.m_aRows = {Javelin::Row{}, Javelin::Row{4.5f, 0.38f, 80, 7.5f, 30.0f, 0.9f},
                        Javelin::Row{3.8f, 0.36f, 95, 7.2f, 27.0f, 0.95f}};
    SetFlight(rContest);
    rContest.m_vJudgeOffset = {0.6f, 0, 4.6f};
    rContest.m_fTargetHeight = 1.4f; // he is seen below what the game says
    rContest.m_fOrbitHeight = vStart.y + 1.9f;
    rContest.m_vRunUpEye = vEye;
    rContest.m_ui8RunUpRoll = 3;
    rContest.m_vAimEye = {-0.8f, 0.7f, -8.4f};
    rContest.m_vFlightEye = {0, 1.1f, 5.0f};
    rContest.m_vLandingEye = {-3.2f, 2.0f, -5.6f};
    rContest.m_vLandingEyeEnd = {-2.0f, 1.5f, -4.4f};
    rContest.m_vFoulEye = {-2.4f, 1.6f, -5.0f};
    rContest.m_Heroes.m_apClips = AddContestClips(a_rLevel, figure::MakePoleClips());
    rContest.m_pSounds = AddSounds(shore.m_Shop.m_Sounds);
    AddField(shore);
    AddPole(a_rLevel, rContest);
    AddJudge(shore, rContest);
    AddDial(shore, rContest.m_Dial);
    AddWords(shore, rContest);
    AddButtons(a_rLevel, rContest);
    AddThrowButton(shore);
    AddEffects(a_rLevel, rContest);
    rContest.m_fGoodDistance = 17.0f; // the first goal
    rContest.m_fSlowRunUp = 6.0f;
    rContest.m_fRingRadius += 0.3f; // whoever brushes the flowers has them
    rContest.m_pRingEffect = shore.m_Shop.m_Effects.AddFlash({46, 34, 12, 255});
    shore.Finish();
}
