// The hammer's ribbon: on a stage by the lake. A wagon stands before it, and rolls away when it hears its tune.

#include "authoring/Beacons.h"
#include "authoring/PathMap.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/OrganBand.h"
#include "sample/levels/valleys/Fireworks.h"
#include "sample/levels/valleys/LakeTalk.h"
#include "sample/levels/valleys/StageWagon.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/BarrelOrgan.h"
#include "sample/props/Furniture.h"
#include "sample/props/Hammer.h"
#include "sample/props/Ledges.h"
#include "sample/props/Wheel.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "showcase/CKHkShowMover.h"
#include "showcase/CKHkShowTalker.h"
#include "world/CKMarkerBeacon.h"

namespace
{
constexpr CKVector3 k_vStage = {4.2f, 0.5f, 2.6f};
constexpr CKVector3 k_vWagon = {4.5f, 2.9f, 1.6f};
constexpr CKVector3 k_vWagonsWay = {-k_vWagon.x - 1.1f, 0, 0}; // one gets out between it and the stage
constexpr CKVector3 k_avLanterns[] = {{1.5f, 2.1f, 0.95f}, {0.0f, 2.1f, 0.95f}, {-1.5f, 2.1f, 0.95f}};
constexpr Finish k_aCurtain[] = {{Stuff::Plain, Rgb(0x3C8494)}, {Stuff::Plain, Rgb(0x2C6878)}}; // its folds

Place GetOrgan()
{
    return GetRoad().Beside(GetRoad().FindAlong(k_Lakeside, 13.6f), 7.0f);
}

// Folds, from one upper corner to the other.
void AddCurtain(Model& a_rModel, const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fLength)
{
    constexpr f32 k_fDepth = 0.07f;
    const u32 folds = u32(LengthVector3(a_vTo - a_vFrom) / 0.3f) + 1;
    const CKVector3 vOut = GetUnit(CrossVector3(a_vTo - a_vFrom, k_vUpwards)) * k_fDepth;
    const auto get = [&](u32 a_ui32Fold)
    { return MixVector3(a_vFrom, a_vTo, f32(a_ui32Fold) / f32(folds)) + vOut * (a_ui32Fold % 2 ? 1.0f : -1.0f); };
    const CKVector3 vDown = k_vUpwards * -a_fLength;
    for (u32 i = 0; i < folds; ++i)
        a_rModel.AddCloth(k_aCurtain[i % 2], {get(i), get(i) + vDown, get(i + 1) + vDown, get(i + 1)});
}

// Boards with a step before them, and curtains round the other sides. Nobody comes in but from the front.
Model MakeStage()
{
    constexpr f32 k_fHeight = 3.3f, k_fWall = 0.3f;
    const f32 x = 0.5f * k_vStage.x - 0.12f, z = 0.5f * k_vStage.z - 0.12f;
    Model stage = MakeBlock({}, k_vStage, 0, k_Boards);
    stage.Add(MakeBlock({0, 0, 0.5f * k_vStage.z + 0.35f}, {2.0f, 0.25f, 0.7f}, 0, k_Boards), Place());
    const CKVector3 avPosts[] = {{x, k_fHeight, z}, {x, k_fHeight, -z}, {-x, k_fHeight, -z}, {-x, k_fHeight, z}};
    for (const CKVector3& vTop : avPosts)
    {
        stage.AddBeam(k_Timber, FlattenXZ(vTop), vTop, 0.16f);
        stage.AddTurned(k_Gold, vTop, {{0.06f, 0}, {0.14f, 0.1f}, {0, 0.26f}}, 8);
    }
    for (u32 i = 0; i < 3; ++i)
    {
        stage.AddBeam(k_Timber, avPosts[i], avPosts[i + 1], 0.12f);
        AddCurtain(stage, avPosts[i], avPosts[i + 1], k_fHeight - k_vStage.y);
    }
    stage.Add(MakeBunting(avPosts[3], avPosts[0]), Place());
    for (const f32 side : {-1.0f, 1.0f})
        stage.AddSolidBox({side * (x + 0.1f), 0, 0}, {k_fWall, k_fHeight, k_vStage.z});
    stage.AddSolidBox({0, 0, -z - 0.1f}, {k_vStage.x, k_fHeight, k_fWall});
    return stage;
}

constexpr f32 k_fEaves = 2.55f; // of the wagon

// Closed, with its curtains drawn.
Model MakeWagon()
{
    constexpr Finish k_Body = {Stuff::Wood, Rgb(0x3C6CA8)};
    constexpr f32 k_fFloor = 0.75f;
    const f32 x = 0.5f * k_vWagon.x, z = 0.5f * k_vWagon.z - 0.12f;
    Model wagon, wheel;
    wagon.m_bIsBuilding = true; // it hides the ribbon, also from a scene's camera
    AddWheel(wheel, {}, 0.5f);
    wagon.AddBox(k_Body, {0, k_fFloor, 0}, {k_vWagon.x - 0.3f, 0.42f, 2.0f * z});
    wagon.AddBox(k_Gold, {0, k_fFloor + 0.4f, 0}, {k_vWagon.x - 0.2f, 0.07f, 2.0f * z + 0.1f});
    wagon.AddBox({Stuff::Plain, Rgb(0x6C2438)}, {0, k_fFloor + 0.4f, -0.05f},
                 {k_vWagon.x - 0.5f, 1.4f, 2.0f * z - 0.3f});
    for (const f32 side : {-1.0f, 1.0f})
    {
        wagon.AddBox(k_Body, {side * (x - 0.32f), k_fFloor + 0.4f, 0}, {0.34f, k_fEaves - k_fFloor - 0.4f, 2.0f * z});
        AddCurtain(wagon, {side < 0 ? 0.0f : x - 0.45f, k_fEaves, z - 0.1f},
                   {side < 0 ? 0.45f - x : 0.0f, k_fEaves, z - 0.1f}, k_fEaves - k_fFloor - 0.45f);
        for (const f32 end : {-1.0f, 1.0f})
            wagon.Add(wheel, Place{{end * (x - 0.75f), 0.5f, side * (z + 0.04f)}, 90.0f});
    }
    for (const CKVector3& vLantern : k_avLanterns)
        wagon.AddEgg({Stuff::Plain, Rgb(0xF8E0A0)}, vLantern, {0.13f, 0.17f, 0.13f}, 8);
    return wagon;
}

// It swings up in the middle, with a mask on its front. Who stands behind it is seen through it.
Model MakeWagonsRoof()
{
    const f32 z = 0.5f * k_vWagon.z - 0.12f;
    Model roof;
    constexpr u32 k_ui32Bays = 8;
    const auto getRoof = [&](u32 a_ui32Bay, f32 a_fZ)
    {
        const f32 share = f32(a_ui32Bay) / k_ui32Bays;
        return CKVector3{(0.5f - share) * (k_vWagon.x + 0.1f), k_fEaves + 0.42f * std::sin(k_fPi * share), a_fZ};
    };
    for (u32 i = 0; i < k_ui32Bays; ++i)
    {
        const Finish stripe = i % 2 ? k_Linen : Finish{{}, k_Red};
        const CKVector3 vHem = {0, -0.25f, 0};
        for (const f32 end : {-1.0f, 1.0f})
            roof.AddCloth(stripe, {getRoof(i, end * (z + 0.2f)), getRoof(i, end * (z + 0.2f)) + vHem,
                                   getRoof(i + 1, end * (z + 0.2f)) + vHem, getRoof(i + 1, end * (z + 0.2f))});
        roof.AddCloth(
            stripe, {getRoof(i, -z - 0.2f), getRoof(i, z + 0.2f), getRoof(i + 1, z + 0.2f), getRoof(i + 1, -z - 0.2f)});
    }
    roof.AddEgg(k_Gold, {0, k_fEaves + 0.3f, z + 0.24f}, {0.36f, 0.42f, 0.1f}, 12);
    for (const f32 side : {-1.0f, 1.0f})
        roof.AddEgg(k_Iron, {side * 0.13f, k_fEaves + 0.38f, z + 0.33f}, {0.06f, 0.04f, 0.03f}, 6);
    roof.AddBeam(k_Iron, {-0.15f, k_fEaves + 0.14f, z + 0.33f}, {0, k_fEaves + 0.09f, z + 0.34f}, 0.04f);
    roof.AddBeam(k_Iron, {0.15f, k_fEaves + 0.14f, z + 0.33f}, {0, k_fEaves + 0.09f, z + 0.34f}, 0.04f);
    return roof;
}

// Friends watch whoever plays, from beside the grinder.
void AddAudience(Workshop& a_rShop, CKHkQ4SoundActivator& a_rOrgan)
{
    const Place organ = a_rShop.m_Stage.m_Land.Drop(GetOrgan());
    const Place aSpots[] = {organ.At(-3.4f, 0.9f, 60), organ.At(-3.4f, 0.9f, 60), organ.At(-3.9f, 2.1f, 60)}; // by hero
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    ScriptTrigger gather = scripts.AddTrigger(rDomain), leave = scripts.AddTrigger(rDomain);
    gather.When(a_rOrgan.m_StartEvents);
    leave.When(a_rOrgan.m_EndEvents).When(a_rOrgan.m_SolvedEvents);
    for (std::size_t i = 0; i < std::size(aSpots); ++i)
    {
        CKMarkerBeacon* pSpot = AddMark(rLevel, aSpots[i]);
        CKHkHeroBase& rHero = *static_cast<CKGrpHeroBase&>(*rLevel.m_pGameManager->m_pHeroGroup).m_apHeroes[i];
        gather.Send(rHero, CKHkHeroBase::k_MsgMoveTo, pSpot); // means followers only
        leave.Send(rHero, CKHkHeroBase::k_MsgFollowAgain);
    }
}

CAnimatedNode& AddGrinder(Workshop& a_rShop, const Place& a_rOrgan, CKGameModule& a_rTask)
{
    figure::Look look = FigureMaker::GetLook(3);
    look.m_Tunic = {44, 128, 124, 255};
    look.m_Trim = {240, 176, 64, 255};
    look.m_eHead = figure::Head::StrawHat;
    const Place post = a_rShop.m_Stage.m_Land.Drop(GetGrindersPlace(a_rOrgan));
    CAnimatedNode* pGrinder =
        a_rShop.m_Figures.Add(a_rShop.m_Stage.GetRoot(post.ToWorld({0, 2, 0})), post.m_vPoint, look);
    pGrinder->SetRotation(k_vUpwards, post.m_fHeading);
    CKHkShowTalker& rMouth = *a_rShop.AddTalker(*pGrinder, k_Marl);
    rMouth.m_aAdvice = {{&a_rTask, nullptr}}; // until then he speaks when the organ is silent
    rMouth.m_pSekens = AddGrindersThanks(a_rShop.m_rLevel.m_Speech);
    return *pGrinder;
}

Place GetWagonsPlace(const Workshop& a_rShop)
{
    return a_rShop.m_Stage.m_Land.Drop(GetLakeStage()).At(0, 0.5f * (k_vStage.z + k_vWagon.z) + 0.15f);
}

// It stands before the stage until the task is done. Then its way out is no way any more.
CKHkShowMover& AddWagon(Workshop& a_rShop, CKGameModule& a_rTask, CKHkShowMover& a_rWayOut)
{
    constexpr u32 k_ui32Enabled = 1;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    const Place wagon = GetWagonsPlace(a_rShop);
    auto& rWagon = *rLevel.AddActor<CKHkShowMover>();
    CSGBranch& rRoot = a_rShop.m_Stage.GetRoot(wagon.ToWorld({0, k_vWagon.y, 0}));
    rWagon.m_pNode = a_rShop.m_Stage.AddMovable(MakeWagon(), rRoot, wagon);
    rWagon.m_pNode->AddChildKeepWorld(*a_rShop.m_Stage.AddMovable(MakeWagonsRoof(), rRoot, wagon));
    rWagon.m_vWay = k_vWagonsWay;
    rWagon.m_fSeconds = 3.4f;
    const auto addBarrier = [&](const CKVector3& a_vFoot)
    {
        Model body, placed;
        body.AddSolidBox(a_vFoot, k_vWagon);
        placed.Add(body, wagon);
        return AddBarrier(rLevel, placed.m_aSolids.front());
    };
    rWagon.m_pBarrier = addBarrier({});
    a_rTask.m_aChanges.push_back({&rWagon, k_ui32Enabled, 0, 1});

    a_rWayOut.m_pBarrier = addBarrier(rWagon.m_vWay);
    a_rTask.m_aChanges.push_back({&a_rWayOut, k_ui32Enabled, 1, 0});
    return rWagon;
}

// Over the organ, as long as it plays: its whole band stands there side by side, like its pipes, and nobody is lost
// behind the view. From so far that it hardly turns down to whoever stays at the organ: all hats are below the notes.
void AddBandsView(Workshop& a_rShop, CKHkQ4SoundActivator& a_rOrgan, const Place& a_rBand)
{
    constexpr f32 k_fRadius = 9.0f, k_fNarrow = 46.0f;
    constexpr CKVector3 k_vEye = {0, 11.8f, -17.6f}, k_vTarget = {0, 0.9f, -1.6f};
    const Place band = a_rShop.m_Stage.m_Land.Drop(a_rBand);
    CKCameraSector& rView = a_rShop.AddFixedView(band.ToWorld(k_vEye), band.ToWorld(k_vTarget), k_fRadius);
    rView.m_ui8Flags &= ~CKCameraSector::k_Active;
    CKCameraTrackBase& rCamera = *rView.m_apCameras.front();
    rCamera.m_ui32Flags = CKCameraTrackBase::k_KeepsTarget;
    rCamera.m_v3TargetPoint = band.ToWorld(k_vTarget);
    rCamera.m_Lens = a_rShop.MakeLens(k_fNarrow);
    rCamera.m_fBlendTime = 1.4f;

    SampleLevel& rLevel = a_rShop.m_rLevel;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(a_rOrgan.m_StartEvents).Send(rView, k_MsgSwitchOn);
    scripts.AddTrigger(rDomain)
        .When(a_rOrgan.m_EndEvents)
        .When(a_rOrgan.m_SolvedEvents)
        .When(rLevel.m_pGameManager->m_StartEvents)
        .When(rLevel.m_pGameManager->m_RestartEvents)
        .Send(rView, k_MsgSwitchOff);
}

// Once the wagon is away, whoever is on the stage is seen from before it, and not through its curtains.
void AddStagesView(Workshop& a_rShop, CKGameModule& a_rTune, CKCinematicScene& a_rShow)
{
    constexpr CKVector3 k_vEye = {0.9f, 2.7f, 6.4f};
    const Place stage = a_rShop.m_Stage.m_Land.Drop(GetLakeStage());
    CKCameraSector& rView = a_rShop.AddFixedView(stage.ToWorld(k_vEye), stage.m_vPoint, 0.5f * k_vStage.x);
    rView.m_ui8Flags &= ~CKCameraSector::k_Active;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(a_rShow.m_EndEvents).Send(rView, k_MsgSwitchOn);
    scripts.AddTrigger(rDomain)
        .When(rLevel.m_pGameManager->m_StartEvents)
        .When(rLevel.m_pGameManager->m_RestartEvents)
        .If(a_rTune, CKGameModule::k_ui32IsDone)
        .Send(rView, k_MsgSwitchOn);
}

// Three melodies, each longer than the one before. None needs a colour again before it is back in its place, and none
// is so long that a wrong note costs much.
CKHkQ4SoundActivator& AddTune(Workshop& a_rShop)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKHkQ4SoundActivator& rOrgan = AddBarrelOrgan(a_rShop, GetOrgan());
    AddMelody(rOrgan, {0, 1, 2});
    AddMelody(rOrgan, {0, 1, 2, 3});
    AddMelody(rOrgan, {3, 2, 0, 1, 3});
    rOrgan.m_ui8MelodiesToWin = u8(rOrgan.m_aMelodies.size());
    rOrgan.m_pReward = AddBonusData(rLevel, {{CKQ4GameManager::k_Coin, 5, 9, k_ThrownAhead}});
    rOrgan.m_pSpeech = rLevel.New<CKSekensLauncherCpnt>();
    CKSekens* pRule = AddGrindersRule(rLevel.m_Speech); // whoever of the two plays
    rOrgan.m_pSpeech->m_apSekens = {{}, {}, {}, {}, {}, {}, pRule, pRule};

    constexpr f32 k_fBegins = 1.0f; // it hops for a last time, and then the board comes with his words
    rOrgan.m_bSpeechWaits = true;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter& rBeginning = scripts.AddTimer(k_fBegins);
    scripts.AddTrigger(rDomain).When(rOrgan.m_StartEvents).Send(rBeginning, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain).When(rBeginning.m_EndEvents).Send(rOrgan, k_MsgSetEnd);
    return rOrgan;
}

// It is seen from afar that one has to go there first, and not to the ribbon behind the wagon.
void AddOrgansShine(Workshop& a_rShop, CKHkQ4SoundActivator& a_rOrgan, CKGameModule& a_rTask)
{
    constexpr u32 k_ui32Enabled = 1;
    constexpr f32 k_fAbove = 1.4f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKHkShowMover& rBeam = AddBeam(rLevel, a_rShop.m_Stage.m_Land.Drop(GetOrgan()).ToWorld({0, k_fAbove, 0}));
    a_rTask.m_aChanges.push_back({&rBeam, k_ui32Enabled, 1, 0});
    Scripts scripts(rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(a_rOrgan.m_StartEvents).Send(rBeam, k_MsgSwitchOff);
}
} // namespace

Place GetLakeStage()
{
    return GetRoad().Beside(GetRoad().FindAlong(k_Lakeside, 20.0f), 7.3f);
}

CKSphere GetStageGrounds(const Land& a_rLand)
{
    constexpr f32 k_fRadius = 24.0f;
    return {a_rLand.Drop(GetLakeStage()).m_vPoint, k_fRadius};
}

CKHkQ4SoundActivator& GetStageOrgan(SampleLevel& a_rLevel)
{
    for (CKHkBase* pMeca : a_rLevel.m_pMecas->GetMemberList())
        if (auto* pOrgan = CastTo<CKHkQ4SoundActivator>(pMeca))
            return *pOrgan;
    std::abort(); // the story needs it
}

void AddHammerRibbon(Workshop& a_rShop)
{
    Stage& rStage = a_rShop.m_Stage;
    const Place stage = rStage.Put(MakeStage(), GetLakeStage());
    rStage.m_Ground.AddPatch({stage.At(-0.8f, 1.6f), {7.5f, 6.0f}, Rgb(0xD0B884), 2.0f});
    rStage.m_Ground.AddPatch({GetOrgan().At(-0.2f, 3.0f), {9.4f, 7.4f}, Rgb(0xD0B884), 3.0f});
    // Whoever stands at the organ isn't seen through these curtains: the eye stays before them.
    Model wall, placed;
    wall.AddSolidBox({0.5f * k_vStage.x, 0, 0}, {0.3f, 3.3f, k_vStage.z});
    placed.Add(wall, stage);
    AddBarrier(a_rShop.m_rLevel, placed.m_aSolids.front());
    AddPiece(a_rShop, k_HammerRibbon, MakeHammerRibbon(), {u"The hammer's ribbon", u"Le ruban du marteau"},
             {stage.ToWorld({0, k_vStage.y + 1.1f, 0}), stage.m_fHeading});
}

void AddStageWagon(Workshop& a_rShop)
{
    constexpr u32 k_ui32Enabled = 1;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKGameModule& rTask = *a_rShop.m_rWorld.AddTask(rLevel, "hammer ribbon: tune");
    CKHkShowMover &rWayOut = *rLevel.AddActor<CKHkShowMover>(), &rWagon = AddWagon(a_rShop, rTask, rWayOut);
    CKHkQ4SoundActivator& rOrgan = AddTune(a_rShop);
    rTask.m_aChanges.push_back({&rOrgan, k_ui32Enabled, 0, 1});
    std::vector<CParticlesNodeFx*> apLanterns; // along the eaves
    for (const CKVector3& vLantern : k_avLanterns)
        apLanterns.push_back(AddLampGlow(rLevel, *rWagon.m_pNode, vLantern));
    LightLampsByMelody(a_rShop, rOrgan, {AddOrganLamps(a_rShop, GetOrgan()), apLanterns});
    AddOrgansShine(a_rShop, rOrgan, rTask);
    AddAudience(a_rShop, rOrgan);
    const Place band = GetOrgan().At(0.4f, 3.6f);
    AddOrganBand(a_rShop, rOrgan, band);
    AddBandsView(a_rShop, rOrgan, band);
    CKCinematicScene& rShow = AddFireworks(a_rShop, rWagon, AddGrinder(a_rShop, GetOrgan(), rTask), GetLakeStage());

    AddStagesView(a_rShop, rTask, rShow);

    constexpr f32 k_fComesBy = 12.0f, k_fPatience = 50.0f;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    CKDetectorEvent& rGrounds = scripts.AddZone(GetStageGrounds(a_rShop.m_Stage.m_Land));
    CKTimeCounter& rPatience = scripts.AddTimer(k_fPatience, 0); // for whoever looks round there
    scripts.AddTrigger(rDomain).When(rGrounds.m_EnteredEvents).Send(rPatience, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain).When(rGrounds.m_ExitedEvents).Send(rPatience, CKCounterBase::k_MsgStopReset);
    scripts.AddTrigger(rDomain)
        .When(scripts.AddZone(CKSphere{a_rShop.m_Stage.m_Land.Drop(GetOrgan()).m_vPoint, k_fComesBy}).m_EnteredEvents)
        .When(rPatience.m_PeriodEvents)
        .If(rOrgan, CKHkQ4SoundActivator::k_ui32IsRunning, false)
        .Send(*AddGrindersWish(rLevel.m_Speech), CKSekens::k_MessagePlay);
    scripts
        .AddTrigger(rDomain) // while the organ plays along: nobody waits for his words
        .When(rOrgan.m_MelodyEvents)
        .Send(*AddGrindersPraise(rLevel.m_Speech), CKSekens::k_MessagePlay);
    auto& rJolt = *rLevel.AddActor<CKHkShowMover>(); // the wagon tries, with each melody
    rJolt.m_pNode = rWagon.m_pNode;
    rJolt.m_vWay = {-0.3f, 0, 0};
    rJolt.m_fSeconds = 0.25f;
    CKTimeCounter& rTries = scripts.AddTimer(0.4f);
    scripts.AddTrigger(rDomain)
        .When(rOrgan.m_MelodyEvents)
        .Send(rJolt, k_MsgSwitchOn)
        .Send(rTries, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain).When(rTries.m_EndEvents).Send(rJolt, k_MsgSwitchOff);

    // Nobody waits for the last melody's echo: the whole tune sounds while the wagon rolls.
    CKIntegerCounter& rHeard = scripts.AddCounter(0, rOrgan.m_ui8MelodiesToWin);
    scripts.AddTrigger(rDomain).When(rOrgan.m_MelodyEvents).Send(rHeard, CKCounterBase::k_MsgAdd, 1);
    scripts.AddTrigger(rDomain).WhenScripted(rHeard.m_EndEvents).Send(rOrgan, k_MsgSwitchOff);
    rOrgan.m_fRearmDelay = 0.0f;
    scripts.AddTrigger(rDomain)
        .When(rOrgan.m_SolvedEvents)
        .Send(rTask, CKGameModule::k_SetDone, true)
        .Send(*rLevel.GetService<CKSrvSekensor>(), CKSrvSekensor::k_MessageStop)
        .Send(rShow, CKCinematicScene::k_MessageStart);
    // However it ends, the wagon is away.
    scripts.AddTrigger(scripts.AddDomain())
        .When(rShow.m_EndEvents)
        .Send(rWagon, k_MsgSwitchOn)
        .Send(rWayOut, k_MsgSwitchOff);
}

void KeepOutOfWagon(Workshop& a_rShop)
{
    const Place wagon = GetWagonsPlace(a_rShop);
    PathMap map(a_rShop.m_rLevel);
    map.AddBlock(wagon.m_vPoint, k_vWagon.x, k_vWagon.z, wagon.m_fHeading);
    map.AddBlock(wagon.ToWorld(k_vWagonsWay), k_vWagon.x, k_vWagon.z, wagon.m_fHeading);
}
