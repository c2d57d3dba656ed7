// Where the story's events are entered: a desk under a canopy, with a plate before it.

#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "game/CKGameMessages.h"
#include "render/CAnimatedNode.h"
#include "sample/levels/hill/HillSignposts.h"
#include "sample/levels/valleys/LakeTalk.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Furniture.h"
#include "showcase/CKHkShowMover.h"
#include "showcase/CKHkShowTalker.h"

#include <algorithm>

namespace
{
Place GetDesk()
{
    return GetRoad().Beside(GetRoad().FindAlong(k_Lakeside, -20.5f), -6.2f);
}

Model MakeDesk()
{
    constexpr f32 k_fTop = 0.82f;
    constexpr Finish k_Cover = {Stuff::Plain, Rgb(0x9C3440)}, k_Ink = {Stuff::Plain, Rgb(0x3C4468)};
    Model desk;
    desk.AddBox(k_Planks, {0, -0.3f, 0.5f}, {2.0f, k_fTop + 0.2f, 0.7f});
    desk.AddBox(k_Timber, {0, k_fTop - 0.1f, 0.5f}, {2.2f, 0.1f, 0.86f});
    desk.AddSolidBox({}, {2.3f, 2.4f, 2.0f});
    desk.AddBox(k_Cover, {-0.2f, k_fTop, 0.5f}, {0.62f, 0.05f, 0.42f}); // the book of all who take part
    desk.AddBox(k_Linen, {-0.2f, k_fTop + 0.05f, 0.5f}, {0.56f, 0.04f, 0.36f});
    desk.AddTurned(k_Ink, {0.32f, k_fTop, 0.62f}, {{0.06f, 0}, {0.07f, 0.08f}, {0.03f, 0.12f}, {0, 0.12f}}, 8);
    desk.AddBeam(k_Linen, {0.32f, k_fTop + 0.1f, 0.62f}, {0.44f, k_fTop + 0.42f, 0.58f}, 0.025f);
    desk.AddTurned(
        k_Gold, {0.78f, k_fTop, 0.5f}, // the cup
        {{0.12f, 0}, {0.12f, 0.03f}, {0.035f, 0.08f}, {0.035f, 0.17f}, {0.14f, 0.28f}, {0.16f, 0.44f}, {0, 0.4f}}, 10);
    for (const f32 x : {-1.15f, 1.15f})
        desk.AddBeam(k_Timber, {x, -0.3f, -0.9f}, {x, 2.75f, -0.9f}, 0.11f);
    desk.AddBeam(k_Timber, {-1.3f, 2.7f, -0.9f}, {1.3f, 2.7f, -0.9f}, 0.1f);
    constexpr CKVector3 k_vHook = {0, 2.86f, 0.42f}; // above the book
    desk.AddBeam(k_Timber, {0, 2.72f, -0.95f}, k_vHook + CKVector3{0, 0.02f, 0.12f}, 0.08f);
    desk.Add(MakeLantern(k_Candlelight), Place{k_vHook}.GetMatrix(0.85f));
    for (const auto& [x, cloth] : {std::pair{-0.62f, k_Red}, {0.62f, k_Blue}})
        for (const f32 turn : {0.0f, 180.0f}) // also for whoever comes from behind the tents
            desk.Add(MakeBanner(cloth), Place{{x, 2.65f, -0.85f}, turn});
    return desk;
}

// Whoever comes in the evening is told at once where the story goes on: with the trials, then on the hill.
void AddOutlook(Workshop& a_rShop, CKHkShowTalker& a_rOdo)
{
    constexpr f32 k_fLookRound = 1.2f; // or it seems that nobody has noticed
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKQ4GameManager& rGame = *rLevel.m_pGameManager;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKIntegerCounter& rWon = CountWonTrials(rLevel, scripts, rDomain);
    CKHkShowMover& rBeam = AddBeam(rLevel, a_rShop.m_Stage.m_Land.Drop(GetTrialsPlate()).m_vPoint);
    scripts.AddTrigger(rDomain)
        .If(GetStoryTask(rLevel, k_EveningBell), CKGameModule::k_ui32IsDone)
        .If(rWon, CKIntegerCounter::k_Value, CKComparator::k_Less, k_i32TrialsToHill)
        .Send(rBeam, k_MsgSwitchOn);
    scripts.AddTrigger(rDomain)
        .If(rWon, CKIntegerCounter::k_Value, CKComparator::k_Greater, k_i32TrialsToHill - 1)
        .Send(rBeam, k_MsgSwitchOff);
    CKTimeCounter& rLookRound = scripts.AddTimer(k_fLookRound);
    scripts.AddTrigger(rDomain).When(rGame.m_StartEvents).Send(rLookRound, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain)
        .WhenScripted(rLookRound.m_EndEvents)
        .If(rWon, CKIntegerCounter::k_Value, CKComparator::k_Greater, k_i32TrialsToHill - 1)
        .If(rGame, k_ui32IsEventWon, CKComparator::k_Equal, false, k_ui32LastTrial)
        .Send(a_rOdo, k_MsgSwitchOn);
    for (i32 won = 0; won <= k_i32TrialsToHill; ++won)
    {
        ScriptTrigger outlook = scripts.AddTrigger(rDomain);
        KeepOutOfScenes(a_rShop, outlook);
        outlook.WhenScripted(rLookRound.m_EndEvents)
            .If(GetStoryTask(rLevel, k_EveningBell), CKGameModule::k_ui32IsDone)
            .If(rGame, k_ui32IsEventWon, CKComparator::k_Equal, false, k_ui32LastTrial)
            .If(rWon, CKIntegerCounter::k_Value,
                won < k_i32TrialsToHill ? CKComparator::k_Equal : CKComparator::k_Greater,
                won < k_i32TrialsToHill ? won : won - 1)
            .Send(*AddTrialsOutlook(rLevel.m_Speech, won), CKSekens::k_MessagePlay);
    }
}
} // namespace

Place GetTrialsPlate()
{
    return GetDesk().At(0, 2.3f);
}

void AddTrialsDesk(Workshop& a_rShop)
{
    constexpr u32 k_ui32Crier = 1;
    Stage& rStage = a_rShop.m_Stage;
    const Place desk = rStage.Put(MakeDesk(), GetDesk());
    rStage.m_Ground.AddPatch({desk.At(0, 1.2f), {4.6f, 5.0f}, Rgb(0xD8C8A8), 2.0f});
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CAnimatedNode* pClerk = a_rShop.m_Figures.Add(rStage.GetSectorRoot(k_Lakeside), desk.ToWorld({0, 0, -0.25f}),
                                                  FigureMaker::GetLook(k_ui32Crier));
    pClerk->SetRotation(k_vUpwards, desk.m_fHeading);
    CKHkShowTalker& rMouth = *a_rShop.AddTalker(*pClerk, k_Odo);
    rMouth.m_pSekens = AddTrialsOffer(rLevel.m_Speech);
    rMouth.m_aAdvice = {{&GetStoryTask(rLevel, k_EveningBell), AddTrialsRule(rLevel.m_Speech)}};
    rMouth.m_pNews = AddHillNews(rLevel.m_Speech);
    rMouth.m_fRadius = 4.5f;
    AddOutlook(a_rShop, rMouth);

    rStage.Put(MakePlate(Rgb(0xF0B838)), GetTrialsPlate());
}

// For whoever halts there, not for whoever runs across. Who leaves for an event comes back here.
void OpenTrialsDesk(Workshop& a_rShop)
{
    constexpr u8 k_ui8LastEvent = CKQ4GameManager::k_ui8NoEvent; // opens by itself, later
    constexpr f32 k_fFoot = 1.0f;                                // beside its rim is enough
    constexpr f32 k_fHalts = 1.0f;                               // seconds
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKQ4GameManager& rGame = *rLevel.m_pGameManager;
    const auto& rapStarts = rLevel.m_pEntry->m_SpawnPoints;
    const CKVector3 vPlate = a_rShop.m_Stage.m_Land.Drop(GetTrialsPlate()).m_vPoint;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKDetectorEvent& rZone = scripts.AddZone(CKSphere{vPlate, k_fPlateRadius + k_fFoot});
    ScriptTrigger trigger = scripts.AddTrigger(rDomain);
    trigger.When(AddHalt(scripts, rDomain, rZone, k_fHalts).m_EndEvents)
        .If(rZone, CKDetectorEvent::k_ui32IsOccupied)
        .If(GetStoryTask(rLevel, k_EveningBell), CKGameModule::k_ui32IsDone)
        .Send(**std::ranges::find(rapStarts, std::string_view("lakeside bench"), &CKGameSpawnPoint::m_sName),
              CKGameSpawnPoint::k_MakeCurrent);
    for (i32 event = 0; event < k_ui8LastEvent; ++event)
        trigger.Send(rGame, k_MsgOpenSeriesEvent, event);
    trigger.Send(rGame, k_MsgShowSeries);
}
