#include "sample/props/BallGame.h"

#include "audio/CKSoundList.h"
#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "authoring/Scripts.h"
#include "authoring/Sprites.h"
#include "authoring/stage/Solids.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/signs/CKCounterFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "mechanisms/CKHkHeroBall.h"
#include "mechanisms/CKHkHeroBallSpawner.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Layout.h"
#include "sample/props/Ledges.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"
#include "world/CKVolumeMask.h"

namespace
{
constexpr f32 k_fMouth = 0.62f;   // of the machine: the ball's height in it
constexpr f32 k_fReach = 1.8f;    // how far it is pushed out
constexpr f32 k_fSpindle = 1.55f; // of a target

// Of radius 1, tied with a ribbon, so that one sees it roll.
Model MakeStrawBall()
{
    Model ball;
    ball.AddEgg(k_Straw, {}, {1.0f, 1.0f, 1.0f}, 12);
    Model band;
    band.AddTurned({{}, k_Red}, {}, {{0.98f, -0.13f}, {1.035f, -0.09f}, {1.035f, 0.09f}, {0.98f, 0.13f}}, 16);
    CKMatrix upright;
    MakeAxisRotation(upright, k_AxisX, 0.5f * k_fPi);
    ball.Add(band, upright);
    MakeAxisRotation(upright, k_AxisZ, 0.5f * k_fPi);
    ball.Add(band, upright);
    return ball;
}

// An open mouth between two cheeks, with stripes all round: one strikes there.
Model MakePress()
{
    Model press;
    for (const f32 side : {-1.0f, 1.0f})
    {
        press.AddBox(k_Planks, {side * 0.66f, 0, -0.1f}, {0.14f, 1.25f, 1.3f});
        press.AddBox(k_Timber, {side * 0.66f, 0, 0.52f}, {0.2f, 1.32f, 0.14f});
        press.AddTurned(k_Timber, {side * 0.8f, 0.3f, -0.35f}, {{0.0f, -0.3f}, {0.3f, -0.3f}, {0.3f, 0.3f}, {0, 0.3f}},
                        8);
    }
    press.AddBox(k_Planks, {0, 0, -0.7f}, {1.46f, 1.25f, 0.14f});
    press.AddBox(k_Timber, {0, 0, -0.1f}, {1.3f, 0.14f, 1.2f});
    AddStripes(press, {-0.66f, 1.25f, 0.62f}, {0.66f, 1.25f, 0.62f});
    for (const f32 side : {-0.66f, 0.66f})
        AddStripes(press, {side, 1.25f, 0.62f}, {side, 0.1f, 0.62f});
    press.AddSolidBox({0, 0, -0.1f}, {1.6f, 2.2f, 1.4f});
    return press;
}

// Full of straw. It chews.
Model MakeHopper()
{
    Model hopper;
    hopper.AddTurned(k_Planks, {}, {{0.5f, 0.0f}, {0.85f, 0.62f}, {0.78f, 0.62f}, {0.6f, 0.4f}}, 8);
    hopper.AddTurned(k_Timber, {}, {{0.84f, 0.52f}, {0.92f, 0.56f}, {0.92f, 0.64f}, {0.82f, 0.66f}}, 8);
    hopper.AddEgg(k_Straw, {0, 0.55f, 0}, {0.74f, 0.34f, 0.74f}, 10);
    return hopper;
}

Model MakePlunger()
{
    Model plunger;
    plunger.AddBeam(k_Timber, {0, k_fMouth, -1.2f}, {0, k_fMouth, -0.62f}, 0.14f);
    plunger.AddBox({{}, k_Red}, {0, k_fMouth - 0.3f, -0.58f}, {0.7f, 0.6f, 0.1f});
    return plunger;
}

// Two posts with a spindle between them.
Model MakeStand()
{
    Model stand;
    for (const f32 side : {-1.0f, 1.0f})
    {
        stand.AddBeam(k_Timber, {side, 0, 0}, {side, k_fSpindle + 0.25f, 0}, 0.16f);
        stand.AddBeam(k_Timber, {side, 0.05f, -0.5f}, {side, 0.05f, 0.5f}, 0.14f);
        stand.AddSolidBox({side, 0, 0}, {0.3f, 2.0f, 0.3f});
    }
    stand.AddBeam(k_Iron, {-1, k_fSpindle, 0}, {1, k_fSpindle, 0}, 0.07f);
    return stand;
}

Model MakeDisc()
{
    Model disc;
    for (const f32 side : {1.0f, -1.0f})
        for (const auto& [radius, depth, finish] : {std::tuple(0.82f, 0.0f, k_Straw),
                                                    {0.66f, 0.1f, Finish{{}, k_Red}},
                                                    {0.46f, 0.12f, k_Linen},
                                                    {0.22f, 0.14f, Finish{{}, k_Red}}})
            disc.AddEgg(finish, {0, 0, side * depth}, {radius, radius, depth == 0.0f ? 0.14f : 0.05f}, 14);
    return disc;
}

std::unique_ptr<gfx::Emitter> MakeFlyingStraw()
{
    auto pStraw = std::make_unique<gfx::Emitter>(120);
    pStraw->m_i32PerEmission = 26;
    pStraw->m_fLife = 0.8f;
    pStraw->m_fLifeVariation = 0.3f;
    pStraw->m_fSpeed = 3.2f;
    pStraw->m_fSpeedVariation = 1.6f;
    pStraw->m_vDirection = {0.0f, 0.7f, 0.0f};
    pStraw->m_vDirectionVariation = {1.0f, 0.6f, 1.0f};
    pStraw->m_vBox = {0.6f, 0.6f, 0.6f};
    pStraw->m_vForce = {0.0f, -6.0f, 0.0f};
    pStraw->m_StartColour = {1.0f, 0.86f, 0.45f, 1.0f};
    pStraw->m_EndColour = {0.9f, 0.7f, 0.3f, 0.0f};
    pStraw->m_Sizes = {{0.28f, 0.06f}, {0.1f, 0.02f}, {0.28f, 0.06f}, {0.1f, 0.02f}};
    pStraw->m_Points.emplace();
    return pStraw;
}

std::unique_ptr<gfx::Emitter> MakeKickedUpDust()
{
    auto pDust = std::make_unique<gfx::Emitter>(60);
    pDust->m_i32PerEmission = 7;
    pDust->m_fLife = 0.45f;
    pDust->m_fSpeed = 1.2f;
    pDust->m_fSpeedVariation = 0.6f;
    pDust->m_vDirectionVariation = {1.0f, 0.4f, 1.0f};
    pDust->m_StartColour = {0.95f, 0.88f, 0.7f, 0.6f};
    pDust->m_EndColour = {0.95f, 0.88f, 0.7f, 0.0f};
    pDust->m_Sizes = {{0.2f, 0.2f}, {0.05f, 0.05f}, {0.6f, 0.6f}, {0.2f, 0.2f}};
    pDust->m_Points.emplace();
    return pDust;
}

CParticlesNodeFx* AddBursts(SampleLevel& a_rLevel, std::unique_ptr<gfx::Emitter> a_pEmitter, const char* a_szPicture,
                            gfx::Image (*a_pPaint)())
{
    using Node = CParticlesNodeFx;
    Node* pNode = AddParticlesNode(a_rLevel, *a_rLevel.m_pSceneRoot, {}, std::move(a_pEmitter),
                                   a_rLevel.AddTexture(a_szPicture, a_pPaint()));
    pNode->SetFlags(Node::k_UpdateUnseen | Node::k_PerPoint | Node::k_PointsForOnce, true);
    pNode->SetEmitting(false);
    return pNode;
}

// --- What the machine does. Its bones: itself, the plunger, the hopper.

struct Beat
{
    f32 m_fTime;
    f32 m_fOut;   // of the plunger
    f32 m_fShake; // of the hopper
};

gfx::Clip MakePressClip(std::initializer_list<Beat> a_aBeats, f32 a_fSlowness = 1.0f)
{
    constexpr f32 k_fHopper = 1.2f;
    gfx::Clip clip;
    clip.m_fRadius = 3.5f;
    clip.m_aTracks.resize(3);
    for (const Beat& rBeat : a_aBeats)
    {
        const f32 time = clip.m_fDuration = a_fSlowness * rBeat.m_fTime;
        clip.m_aTracks[0].push_back({time, {}});
        clip.m_aTracks[1].push_back({time, {{}, {0, 0, rBeat.m_fOut}}});
        clip.m_aTracks[2].push_back({time, {{}, {0, k_fHopper + rBeat.m_fShake, 0}}});
    }
    return clip;
}
} // namespace

BallGame::BallGame(Workshop& a_rShop)
    : m_rShop(a_rShop)
    , m_pCursor(AddTargetCursor(a_rShop.m_rLevel))
    , m_pKickIcon(AddInputIcon(a_rShop.m_rLevel, GameAction::k_Hit))
    , m_pBlowIcon(AddInputIcon(a_rShop.m_rLevel, GameAction::k_Hit))
    , m_pBallSounds(a_rShop.m_Sounds.AddList({MakeThud(0.2f, 150.0f, 0.6f), MakeThud(0.16f, 110.0f, 0.35f),
                                              MakeThud(0.35f, 90.0f, 1.0f), MakeWhoosh(0.5f, 900.0f)},
                                             4.0f, 40.0f))
    , m_pMachineSounds(a_rShop.m_Sounds.AddList(
          {MakeThud(0.3f, 190.0f, 0.8f), MakeThud(0.2f, 140.0f, 0.5f), MakeThud(0.14f, 330.0f, 0.2f), MakeCreak()},
          4.0f, 40.0f))
    , m_pTargetSounds(a_rShop.m_Sounds.AddList({MakeChime(520.0f, 1)}, 10.0f, 60.0f))
    , m_pStraw(AddBursts(a_rShop.m_rLevel, MakeFlyingStraw(), "drop", PaintDrop))
    , m_pDust(AddBursts(a_rShop.m_rLevel, MakeKickedUpDust(), "puff", PaintPuff))
{
    m_pKickIcon->m_vOffset = {0, 1.05f, -0.3f};
    m_pBlowIcon->m_vOffset = {0, 2.5f, 0};
}

void FitBall(Workshop& a_rShop, CKHkHeroBall& a_rBall, Model a_Look, const CKVector3& a_vSpot)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    a_rBall.m_pNode = a_rShop.m_Stage.AddMovable(std::move(a_Look), *rLevel.m_pSceneRoot, {a_vSpot});
    a_rBall.m_ui32Flags |= CKHkHeroBall::k_Rolls;
    a_rBall.m_v3SpawnPoint = a_vSpot;
    auto* pVolume = rLevel.New<CKDynamicBoundingSphere>();
    pVolume->m_fRadius = a_rBall.m_fStartRadius;
    pVolume->m_ui8VolumeFlags = CKBoundingVolumeBase::k_Moving | CKBoundingVolumeBase::k_Swept;
    pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
    pVolume->m_ui16VolumeMask = VolumeMask::k_Solid;
    pVolume->m_pOwner = &a_rBall;
    a_rBall.m_pNode->AddChild(*pVolume);
    a_rBall.m_pVolume = pVolume;
    a_rBall.m_pShadow = rLevel.New<CKShadowCpnt>();
}

CKHkHeroBall& BallGame::AddBall(const CKVector3& a_vSpot, bool a_bLiesThere)
{
    using Ball = CKHkHeroBall;
    Ball& rBall = *m_rShop.m_rLevel.AddMeca<Ball>();
    FitBall(m_rShop, rBall, MakeStrawBall(), a_vSpot);
    rBall.m_ui32Flags |=
        Ball::k_HandsControlOver | Ball::k_PassesUntouched | (a_bLiesThere ? Ball::k_InPlayAtFirst : 0u);
    rBall.m_fControlAngle = 180.0f; // whoever turns keeps it
    rBall.m_fFollowFactor = 12.0f;
    rBall.m_fPassLead = 0.6f; // it lands before his feet
    rBall.m_pSounds = m_rShop.m_Sounds.Copy(*m_pBallSounds);
    rBall.m_pPopFx = m_pStraw;
    rBall.m_pKickFx = m_pDust;
    rBall.m_pCursorFxData = m_pCursor;
    rBall.m_pIconFxData = m_pKickIcon;
    return rBall;
}

CKHkHeroBallSpawner& BallGame::AddMachine(const Place& a_rPlace, u32 a_ui32Balls, f32 a_fSeconds)
{
    using Machine = CKHkHeroBallSpawner;
    SampleLevel& rLevel = m_rShop.m_rLevel;
    Machine& rMachine = *rLevel.AddMeca<Machine>();
    CAnimatedNode& rPress = *m_rShop.m_Stage.AddJointed(
        {MakePress(), MakePlunger(), MakeHopper()},
        m_rShop.m_Stage.GetLastingRootAround(a_rPlace.m_vPoint + k_vUpwards * 2.5f), a_rPlace);
    rMachine.m_pNode = &rPress;
    rMachine.m_ui32Flags |= Machine::k_WorksWhenUndone | Machine::k_WorksWhenDone;

    Model placed;
    placed.Add(GiveWay(MakePress()), a_rPlace); // as in the picture: one sees who is behind it
    rMachine.m_pMesh = AddBarrier(rLevel, placed.m_aSolids.front());
    auto* pSpot = rLevel.New<CSGHotSpot>();
    pSpot->m_pOwner = &rPress;
    pSpot->m_ui8Bone = 1;
    pSpot->m_vPosition = {0, k_fMouth, 0.0f};
    rMachine.m_ppHotSpots = {pSpot};

    auto* pVolume = rLevel.New<CKBoundingSphere>();
    pVolume->m_fRadius = 1.7f; // whoever reads that he can strike it hits it
    pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
    pVolume->m_pOwner = &rMachine;
    pVolume->SetPosition({0, 0.8f, 0});
    rPress.AddChild(*pVolume);
    rMachine.m_pVolume = pVolume;

    constexpr f32 k_fShakes = 1.2f, k_fThere = 0.9f;
    const f32 slowness = a_fSeconds / k_fShakes;
    auto* pClips = rLevel.New<CAnimationDictionary>();
    for (const gfx::Clip& rClip :
         {MakePressClip({{0, 0, 0}, {0.8f, 0, 0.03f}, {1.6f, 0, 0}}),
          MakePressClip({{0, 0, 0}, {0.05f, -0.15f, -0.12f}, {0.16f, k_fReach, 0.06f}, {0.3f, k_fReach, 0}}),
          MakePressClip({{0, 0, 0}, {1.0f, 0, 0}}), MakePressClip({{0, k_fReach, 0}, {0.5f, 0, 0}}),
          MakePressClip({{0, 0, 0},
                         {0.15f, 0, 0.14f},
                         {0.3f, 0, -0.08f},
                         {0.45f, 0, 0.14f},
                         {0.6f, 0, -0.08f},
                         {0.75f, 0, 0.14f},
                         {0.9f, 0, -0.1f},
                         {k_fShakes, 0, 0}},
                        slowness)})
        pClips->m_aui32References.push_back(AddLoneClip(rLevel, rClip));
    pClips->m_ui32Rows = u32(pClips->m_aui32References.size());
    rMachine.m_pAnimSet = pClips;
    rMachine.m_fRevealTime = slowness * k_fThere;
    rMachine.m_pSounds = m_rShop.m_Sounds.Copy(*m_pMachineSounds);

    auto* pPool = rLevel.New<CKHeroBallSpawnerCpnt>();
    for (u32 i = 0; i < a_ui32Balls; ++i)
        pPool->m_ppBalls.push_back(&AddBall(a_rPlace.At(0, 2.0f).m_vPoint, false));
    pPool->m_pIconFxData = m_pBlowIcon;
    pPool->m_pPrompt = rLevel.New<CKLocTextAccessor>();
    pPool->m_pPrompt->m_apTexts = {
        m_rShop.m_rWorld.AddText({u"#$3# Strike out a ball", u"#$3# Faire sortir une balle"})};
    rMachine.m_pCpnt = pPool;
    rLevel.m_pMecas->m_apCpnts.push_back(pPool);
    return rMachine;
}

CKHkEnemyTarget& BallGame::AddTarget(const Place& a_rPlace, const CKBox& a_rField, u8 a_ui8Hits)
{
    SampleLevel& rLevel = m_rShop.m_rLevel;
    m_rShop.m_Stage.Put(MakeStand(), a_rPlace);
    const Place axle = {a_rPlace.ToWorld({0, k_fSpindle, 0}), a_rPlace.m_fHeading};
    CKHkEnemyTarget& rTarget = AddDisc(axle, a_ui8Hits);
    rTarget.m_fTestAngle = 130.0f; // from farther aside, a ball would bounce off the posts
    rTarget.m_pFrontNode = m_rShop.m_Stage.AddMovable({}, *rLevel.m_pSceneRoot, axle);
    CKDetectorEvent& rField = Scripts(rLevel).AddZone(a_rField);
    rField.m_ui32Flags |= CKDetectorBase::k_AskedByOwner;
    rTarget.m_pDetector = &rField;
    Scripts scripts(rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(rTarget.m_evHit)
        .When(rTarget.m_evHitAfter)
        .Send(*AddStrawBurst(rLevel, m_rShop.m_Sounds), CKExplosionFxData::k_MsgPlayAtObject, &rTarget);
    rTarget.m_pCounterFx = AddCounter(rLevel, a_ui8Hits);
    return rTarget;
}

CKHkEnemyTarget& BallGame::AddDisc(const Place& a_rAxle, u8 a_ui8Hits)
{
    SampleLevel& rLevel = m_rShop.m_rLevel;
    CKHkEnemyTarget& rTarget = *rLevel.AddMeca<CKHkEnemyTarget>();
    rTarget.m_pNode = m_rShop.m_Stage.AddMovable(
        MakeDisc(), m_rShop.m_Stage.GetLastingRootAround(a_rAxle.m_vPoint + k_vUpwards), a_rAxle);
    rTarget.m_ui8MaxHitPoints = a_ui8Hits;
    auto* pVolume = rLevel.New<CKBoundingSphere>();
    pVolume->m_fRadius = 0.75f;
    pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
    pVolume->m_pOwner = &rTarget;
    rTarget.m_pNode->AddChild(*pVolume);
    rTarget.m_pVolume = pVolume;
    rTarget.m_pSounds = m_rShop.m_Sounds.Copy(*m_pTargetSounds);
    return rTarget;
}
