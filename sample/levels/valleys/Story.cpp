#include "sample/levels/valleys/Story.h"

#include "authoring/Effects.h"
#include "authoring/Scripts.h"
#include "authoring/Sprites.h"
#include "camera/CKCameraTrackBase.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpHeroBase.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroFigures.h"
#include "sample/levels/ActedScene.h"
#include "sample/levels/Levels.h"
#include "sample/levels/SaveLamp.h"
#include "sample/levels/valleys/Mill.h"
#include "sample/levels/valleys/StageWagon.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "showcase/CKHkShowMover.h"
#include "showcase/CKHkShowTreasure.h"

// Saved games know them by these names. They are the level's first ones.
void AddStoryTasks(World& a_rWorld, SampleLevel& a_rLevel)
{
    for (const char* szName : {"hammer head", "hammer shaft", "hammer ribbon", "evening bell", "opening", "brawl"})
        a_rWorld.AddTask(a_rLevel, szName)->m_bCounted = true;
}

CKQ4GameModule& GetStoryTask(SampleLevel& a_rLevel, StoryTask a_eTask)
{
    return static_cast<CKQ4GameModule&>(*a_rLevel.m_pEntry->m_Modules[a_eTask]);
}

void AddShine(SampleLevel& a_rLevel, CNode& a_rThing)
{
    auto pBeam = std::make_unique<gfx::Emitter>(12);
    pBeam->m_i32PerEmission = 1;
    pBeam->m_fEmissionGap = 0.2f;
    pBeam->m_fLife = 2.0f;
    pBeam->m_StartColour = {1.0f, 0.66f, 0.22f, 0.085f};
    pBeam->m_EndColour = {1.0f, 0.66f, 0.22f, 0.0f};
    pBeam->m_Sizes = {{1.1f, 11.0f}, {0.3f, 1.0f}, {0.9f, 11.0f}, {0.3f, 1.0f}};
    AddParticlesNode(a_rLevel, a_rThing, {0, 3.2f, 0}, std::move(pBeam), a_rLevel.AddTexture("blob", PaintBlob()),
                     CDrawMode::Additive)
        ->SetEmitting(true);

    auto pSparks = std::make_unique<gfx::Emitter>(24);
    pSparks->m_i32PerEmission = 1;
    pSparks->m_fEmissionGap = 0.09f;
    pSparks->m_fLife = 1.4f;
    pSparks->m_fLifeVariation = 0.4f;
    pSparks->m_vBox = {1.1f, 0.8f, 1.1f};
    pSparks->m_fSpeed = 0.45f;
    pSparks->m_fSpeedVariation = 0.2f;
    pSparks->m_StartColour = {1.0f, 0.88f, 0.5f, 1.0f};
    pSparks->m_EndColour = {1.0f, 0.7f, 0.3f, 0.0f};
    pSparks->m_Sizes = {{0.1f, 0.1f}, {0.04f, 0.04f}, {0.02f, 0.02f}, {}};
    AddParticlesNode(a_rLevel, a_rThing, {}, std::move(pSparks), a_rLevel.AddTexture("drop", PaintDrop()),
                     CDrawMode::Additive)
        ->SetEmitting(true);
}

// Switched off, it lies so deep below the ground that no view draws it.
CKHkShowMover& AddBeam(SampleLevel& a_rLevel, const CKVector3& a_vFoot)
{
    constexpr f32 k_fDeep = 500.0f;
    auto& rBeam = *a_rLevel.AddMeca<CKHkShowMover>();
    rBeam.m_pNode = a_rLevel.m_Scenery.AddNode(*a_rLevel.m_pSceneRoot, a_vFoot + k_vUpwards * (0.8f - k_fDeep));
    AddShine(a_rLevel, *rBeam.m_pNode);
    rBeam.m_vWay = k_vUpwards * k_fDeep;
    rBeam.m_fSeconds = 1.0f;
    return rBeam;
}

namespace
{
// Whoever lifts a piece is seen from before him, and so is what he lifts.
class FindScene : ActedScene
{
public:
    explicit FindScene(Workshop& a_rShop) : ActedScene(a_rShop) {}

    CKCinematicScene& Make(const Place& a_rPiece)
    {
        constexpr f32 k_fSeconds = 2.4f;
        auto& rWatches = AddPause(k_fSeconds);
        CKCameraTrackBase& rCamera = AddCamera(a_rPiece.At(0.9f, 4.8f), 0.3f, a_rPiece, 0.7f);
        rCamera.m_ui32Flags = CKCameraTrackBase::k_LeadsOn; // the view doesn't go behind what he stands before
        m_Scene.Begin({AddView(rCamera, 0.0f), rWatches});
        m_Scene.End(rWatches);
        return m_Scene.m_rScene;
    }
};

// Whoever finds the last piece is told at once where to take them all. Who skips that has seen enough of it.
void AddFoundTriggers(Workshop& a_rShop, Scripts& a_rScripts, CKTriggerDomain& a_rDomain, CKEventList& a_rTaken,
                      StoryTask a_eTask, CKCinematicScene& a_rLook)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKSekens &rWords = *AddFoundWords(rLevel.m_Speech, a_eTask), &rToTower = *AddHint(rLevel.m_Speech, k_EveningBell);
    rToTower.m_ui32Silence = a_rShop.m_rWorld.GetSpeechTime(0.0f); // whoever is speaking is heard out
    ScriptTrigger toTower = a_rScripts.AddTrigger(a_rDomain);
    toTower.When(a_rTaken);
    for (const StoryTask eTask : {k_HammerHead, k_HammerShaft, k_HammerRibbon})
    {
        if (eTask == a_eTask)
            continue;
        toTower.If(GetStoryTask(rLevel, eTask), CKGameModule::k_ui32IsDone);
        a_rScripts.AddTrigger(a_rDomain)
            .When(a_rTaken)
            .If(GetStoryTask(rLevel, eTask), CKGameModule::k_ui32IsDone, false)
            .Send(rWords, CKSekens::k_MessagePlay); // a second time, it is being said already
    }
    toTower.Send(rToTower, CKSekens::k_MessagePlay);
    rToTower.m_ui32Flags |= CKSekens::k_Skippable;
    a_rScripts.AddTrigger(a_rScripts.AddDomain())
        .When(rWords.m_EndEvents)
        .When(rToTower.m_EndEvents)
        .Send(a_rLook, CKCinematicScene::k_MessageStop);
}
} // namespace

CKHkShowTreasure& AddPiece(Workshop& a_rShop, StoryTask a_eTask, Model a_Model, const Words& a_raName,
                           const Place& a_rPlace)
{
    constexpr u32 k_ui32Enabled = 1;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKQ4GameModule& rTask = GetStoryTask(rLevel, a_eTask);
    auto* pPiece = rLevel.AddActor<CKHkShowTreasure>();
    pPiece->m_fFoot = -a_Model.GetBounds().minimum.y;
    pPiece->m_pNode = a_rShop.m_Stage.AddMovable(std::move(a_Model), *rLevel.m_pSceneRoot, a_rPlace);
    AddShine(rLevel, *pPiece->m_pNode);
    pPiece->m_pNotice = a_rShop.m_rWorld.AddText(a_raName);
    pPiece->m_pSound = a_rShop.m_Sounds.AddFind();
    pPiece->m_apClips = AddFinderClips(rLevel);
    for (const StoryTask eTask : {k_HammerHead, k_HammerShaft, k_HammerRibbon})
        pPiece->m_apSeries.push_back(&GetStoryTask(rLevel, eTask));
    rTask.m_aChanges.push_back({pPiece, k_ui32Enabled, 1, 0});

    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    CKCinematicScene& rLook = FindScene(a_rShop).Make(a_rPlace);
    AddFoundTriggers(a_rShop, scripts, rDomain, pPiece->m_TakenEvents, a_eTask, rLook);
    scripts.AddTrigger(rDomain)
        .When(pPiece->m_TakenEvents)
        .Send(rLook, CKCinematicScene::k_MessageStart)
        .Send(rTask, CKGameModule::k_SetDone, true);
    scripts.AddTrigger(scripts.AddDomain()).When(rLook.m_EndEvents).Send(*pPiece, k_MsgHeroRelease);
    return *pPiece;
}

// From then on he begins there.
static void BeginAtBenchAfterEachPiece(SampleLevel& a_rLevel)
{
    constexpr std::string_view k_aszBenches[] = {"fields bench", "fields bench", "lakeside bench"}; // by piece
    Scripts scripts(a_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    const std::string_view* pszBench = std::begin(k_aszBenches);
    for (CKHkBase* pActor : a_rLevel.m_pActors->GetMemberList())
        if (auto* pPiece = CastTo<CKHkShowTreasure>(pActor); pPiece && pszBench != std::end(k_aszBenches))
            scripts.AddTrigger(rDomain)
                .When(pPiece->m_TakenEvents)
                .Send(**std::ranges::find(a_rLevel.m_pEntry->m_SpawnPoints, *pszBench++, &CKGameSpawnPoint::m_sName),
                      CKGameSpawnPoint::k_MakeCurrent)
                .Send(GetSaver(a_rLevel), k_MsgSwitchOn);
}

// Some scenes are made later, and so is the lake's organ.
void KeepOutOfScenes(Workshop& a_rShop, ScriptTrigger a_Words)
{
    a_rShop.m_aWhenBuilt.push_back(
        [&rLevel = a_rShop.m_rLevel, a_Words]() mutable
        {
            for (CKCinematicScene* pScene : rLevel.GetService<CKSrvCinematic>()->m_apScenes)
                a_Words.If(*pScene, CKCinematicScene::k_ui32IsPlaying, false);
            for (CKHkBase* pMeca : rLevel.m_pMecas->GetMemberList())
                if (IsA<CKHkQ4SoundActivator>(pMeca))
                    a_Words.If(*pMeca, CKHkQ4SoundActivator::k_ui32IsRunning, false);
        });
}

// Whenever somebody hasn't got on for a while, and soon after each step.
void AddHints(Workshop& a_rShop)
{
    constexpr f32 k_fPatience = 75.0f, k_fAfterStep = 6.0f, k_fDown = 3.0f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*rLevel.m_pGameStructure, GetStoryTask(rLevel, k_EveningBell));
    CKTimeCounter& rPatience = scripts.AddTimer(k_fPatience, 0);
    CKTimeCounter& rAfterStep = scripts.AddTimer(k_fAfterStep, 3); // again, in case that somebody else was speaking
    scripts.AddTrigger(rDomain)
        .When(rLevel.m_pGameManager->m_StartEvents)
        .When(rLevel.m_pGameManager->m_RestartEvents)
        .Send(rPatience, CKCounterBase::k_MsgRunReset);
    // Whoever is at the mill needn't be told the way there.
    CKDetectorEvent& rAtMill = scripts.AddZone(GetMillGrounds(a_rShop.m_Stage.m_Land));
    scripts.AddTrigger(rDomain).When(rAtMill.m_EnteredEvents).Send(rPatience, CKCounterBase::k_MsgStopReset);
    scripts.AddTrigger(rDomain).When(rAtMill.m_ExitedEvents).Send(rPatience, CKCounterBase::k_MsgRunReset);
    ScriptTrigger afterStep = scripts.AddTrigger(rDomain);
    for (CKHkBase* pActor : rLevel.m_pActors->GetMemberList())
        if (auto* pPiece = CastTo<CKHkShowTreasure>(pActor))
            afterStep.When(pPiece->m_TakenEvents);
    afterStep.Send(rPatience, CKCounterBase::k_MsgRunReset).Send(rAfterStep, CKCounterBase::k_MsgRunReset);

    // From the mill's roofs, nobody sees the way on.
    CKDetectorEvent& rRoofs = scripts.AddZone(GetMillRoofs(a_rShop.m_Stage.m_Land));
    CKTimeCounter& rDown = scripts.AddTimer(k_fDown);
    scripts.AddTrigger(rDomain).When(rRoofs.m_ExitedEvents).Send(rDown, CKCounterBase::k_MsgRunReset);

    // Nobody is sent elsewhere from a place where there is still something to fetch.
    CKDetectorEvent& rGully = scripts.AddZone(Gully::GetZone());
    CKDetectorEvent& rAtStage = scripts.AddZone(GetStageGrounds(a_rShop.m_Stage.m_Land));
    CKIntegerCounter& rSeeks = scripts.AddCounter(0, 1);
    ScriptTrigger leaves = scripts.AddTrigger(rDomain);
    leaves.Send(rSeeks, CKCounterBase::k_MsgSetLow);
    for (const auto& [pPlace, eTask] :
         {std::pair{&rAtMill, k_HammerHead}, {&rGully, k_HammerShaft}, {&rAtStage, k_HammerRibbon}})
    {
        leaves.When(pPlace->m_ExitedEvents);
        scripts.AddTrigger(scripts.AddDomain(*rLevel.m_pGameStructure, GetStoryTask(rLevel, eTask)))
            .When(pPlace->m_EnteredEvents)
            .Send(rSeeks, CKCounterBase::k_MsgSetHigh);
    }
    afterStep.Send(rSeeks, CKCounterBase::k_MsgSetLow);

    BeginAtBenchAfterEachPiece(rLevel);

    // As soon as two players have lost some: from then on they see them.
    ScriptTrigger hearts = scripts.AddTrigger(scripts.AddDomain());
    KeepOutOfScenes(a_rShop, hearts);
    hearts.If(*rLevel.m_pGameManager->m_pHeroGroup, CKGrpHeroBase::k_ControlledCount, CKComparator::k_Equal, 2)
        .If(*rLevel.m_pGameManager->m_pHeroGroup, CKGrpHeroBase::k_MainHerosHealth, CKComparator::k_Less,
            CKQ4Player::k_ui8LeastHealth)
        .If(GetStoryTask(rLevel, k_EveningBell), CKGameModule::k_ui32IsDone, false)
        .Send(*AddHeartsHint(rLevel.m_Speech), CKSekens::k_MessagePlay);

    // The pieces may be found in any order, and are told in that of the road. What is said where a piece is holds
    // whatever else there is to do.
    const auto addHint = [&](StoryTask a_eToDo, CKSekens& a_rWords, bool a_bOnThePlace = false)
    {
        ScriptTrigger hint = scripts.AddTrigger(rDomain);
        hint.When(rPatience.m_PeriodEvents);
        if (a_eToDo != k_EveningBell) // whoever finds the last piece has said so
            hint.When(rAfterStep.m_PeriodEvents);
        for (u32 i = a_bOnThePlace ? a_eToDo : 0; i <= a_eToDo; ++i)
            hint.If(GetStoryTask(rLevel, StoryTask(i)), CKGameModule::k_ui32IsDone, i != a_eToDo);
        if (!a_bOnThePlace)
            hint.If(rSeeks, CKIntegerCounter::k_IsHigh, false);
        hint.If(*rLevel.m_pGameManager->m_pEnemyGroup, CKGrpQ4Enemy::k_IsAlert, false);
        KeepOutOfScenes(a_rShop, hint);
        hint.Send(a_rWords, CKSekens::k_MessagePlay);
        return hint;
    };
    CKDetectorEvent& rInVillage = scripts.AddZone(GetVillageGrounds(a_rShop.m_Stage.m_Land));
    for (const bool bInVillage : {false, true})
    {
        addHint(k_HammerHead, bInVillage ? *AddHollowWayHint(rLevel.m_Speech) : *AddHint(rLevel.m_Speech, k_HammerHead))
            .If(rInVillage, CKDetectorEvent::k_ui32IsOccupied, bInVillage);
        addHint(k_EveningBell, bInVillage ? *AddTowerHint(rLevel.m_Speech) : *AddHint(rLevel.m_Speech, k_EveningBell))
            .If(rInVillage, CKDetectorEvent::k_ui32IsOccupied, bInVillage);
    }
    addHint(k_HammerShaft, *AddHint(rLevel.m_Speech, k_HammerShaft))
        .When(rDown.m_EndEvents)
        .If(rRoofs, CKDetectorEvent::k_ui32IsOccupied, false);
    addHint(k_HammerShaft, *AddWayDownHint(rLevel.m_Speech)).If(rRoofs, CKDetectorEvent::k_ui32IsOccupied);
    for (const bool bSteps : {false, true})
        addHint(k_HammerShaft, *AddGullyHint(rLevel.m_Speech, bSteps), true)
            .If(rGully, CKDetectorEvent::k_ui32IsOccupied)
            .If(GetTask(rLevel, "hammer shaft steps"), CKGameModule::k_ui32IsDone, bSteps);
    CKGameModule& rTune = GetTask(rLevel, "hammer ribbon: tune"); // once it is done, the wagon is away
    // Whoever is there hears of the wagon from the organ's grinder.
    addHint(k_HammerRibbon, *AddHint(rLevel.m_Speech, k_HammerRibbon)).If(rTune, CKGameModule::k_ui32IsDone, false);
    CKSekens& rRibbon = *AddRibbonHint(rLevel.m_Speech);
    addHint(k_HammerRibbon, rRibbon).If(rTune, CKGameModule::k_ui32IsDone);
    addHint(k_HammerRibbon, rRibbon, true)
        .If(rTune, CKGameModule::k_ui32IsDone)
        .If(rAtStage, CKDetectorEvent::k_ui32IsOccupied);
}
