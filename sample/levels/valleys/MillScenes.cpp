// What the heroes say at the mill: when they first come, and when the granary opens.

#include "authoring/Scripts.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "engine/CKMessages.h"
#include "game/CKGameMessages.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKQ4HeroTwisterCpnt.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkPressionStone.h"
#include "sample/levels/ActedScene.h"
#include "sample/levels/valleys/Mill.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/PlateGate.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPathFindingCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"

namespace
{
using enum CKPlayAnimCinematicBloc::Mode;

class MillScene : ActedScene
{
public:
    explicit MillScene(Workshop& a_rShop) : ActedScene(a_rShop) {}

    CKCinematicScene& MakeArrival();
    CKCinematicScene& MakeOpening(const PlateGate& a_rGate);

private:
    CKCinematicScene& Finish();

    const Place m_Mill = Drop(GetMill());
    const Place m_Yard = Drop(GetMillYard());
};

CKCinematicScene& MillScene::Finish()
{
    m_Scene.SlideBars(0.4f);
    CKCinematicScene& rScene = m_Scene.m_rScene;
    rScene.m_ui32Sector = u32(Stage::GetSectorNumber(k_Fields));
    rScene.m_ui16State = CKCinematicScene::k_Once;
    return rScene;
}

// They look up at the mill from its knoll, where the view has all of them, and then into the yard from below: that is
// where it goes on from.
CKCinematicScene& MillScene::MakeArrival()
{
    constexpr CKVector2 k_avPlaces[] = {{-5.0f, 13.0f}, {-4.5f, 14.6f}, {-4.6f, 11.7f}};
    constexpr CKVector2 k_avOnKnoll[] = {{-4.4f, 9.5f}, {-2.8f, 9.4f}, {-3.6f, 9.9f}};
    auto &rSight = AddWords(AddMillSight(m_rLevel.m_Speech)), &rWay = AddWords(AddMillWay(m_rLevel.m_Speech));
    for (u32 i = 0; i < std::size(k_avPlaces); ++i)
    {
        CKCinematicSceneData& rHero = AddHero(i);
        const Place knoll = m_Mill.At(k_avOnKnoll[i].x, k_avOnKnoll[i].y);
        auto& rNears = AddLeap(rHero, Drop(knoll.At(0, 2.4f)).Facing(m_Mill.m_vPoint));
        auto& rComes = AddWalk(rHero, Drop(knoll).Facing(m_Mill.m_vPoint), 5.0f, k_HeroRuns);
        auto& rStands = AddClip(rHero, k_HeroStands, k_Loop);
        auto& rTurns = AddLeap(rHero, Drop(m_Mill.At(k_avPlaces[i].x, k_avPlaces[i].y)).Facing(m_Yard.m_vPoint));
        m_Scene.Begin({rNears});
        m_Scene.Then(rNears, {rComes});
        m_Scene.Then(rComes, {rStands});
        m_Scene.Then(rSight, {rTurns});
    }
    auto& rMill = AddView(AddCamera(Drop(m_Mill.At(-4.4f, 27.0f)), 2.6f, m_Mill.At(-1.0f, 0), 3.2f, 58.0f), 0.0f);
    auto& rYard = AddView(AddCamera(Drop(m_Yard.At(-7.2f, 6.8f)), 3.2f, m_Yard.At(-1.2f, -0.6f), 0.0f, 60.0f), 0.0f);
    m_Scene.Begin({rMill, rSight});
    m_Scene.Then(rSight, {rWay, rYard});
    m_Scene.Stop(rSight, {rMill});
    m_Scene.End(rWay);
    return Finish();
}

// They come running to the gate's left side, where the view has it and all of them. However it ends, that is open.
CKCinematicScene& MillScene::MakeOpening(const PlateGate& a_rGate)
{
    const Place gate = Drop(GetGranaryGate());
    auto& rGate = AddView(AddCamera(Drop(gate.At(4.4f, 12.0f)), 4.8f, gate.At(-0.5f, 0), 1.6f, 51.0f), 0.0f);
    auto& rOpens = m_Scene.Add<CKStartEventCinematicBloc>();
    auto& rPause = AddPause(0.5f);
    auto& rWords = AddWords(AddGranaryWords(m_rLevel.m_Speech));
    CKCinematicSceneData& rLeaf = m_Scene.AddActor(*a_rGate.m_pDoor);
    rLeaf.m_ui8Flags = 0; // it has to move
    auto& rCreak = m_Scene.Add<CKPlaySoundCinematicBloc>(&rLeaf);
    rCreak.m_i32Sound = 0;
    m_Scene.m_rScene.m_pSounds = m_rShop.m_Sounds.AddCreak();
    m_Scene.Begin({rGate, rPause});
    constexpr CKVector2 k_avPlaces[] = {{-1.1f, 3.0f}, {-2.3f, 5.0f}, {-1.4f, 4.6f}};
    for (u32 i = 0; i < std::size(k_avPlaces); ++i)
    {
        constexpr f32 k_fRun = 2.6f;
        CKCinematicSceneData& rHero = AddHero(i);
        const Place goal = Drop(gate.At(k_avPlaces[i].x, k_avPlaces[i].y));
        auto& rLeap =
            AddLeap(rHero, Drop(gate.At(k_avPlaces[i].x + 0.4f, k_avPlaces[i].y + k_fRun)).Facing(gate.m_vPoint));
        auto& rComes = AddWalk(rHero, goal.Facing(gate.m_vPoint), 5.0f, k_HeroRuns);
        m_Scene.Begin({rLeap});
        m_Scene.Then(rLeap, {rComes});
        m_Scene.Then(rComes, {AddClip(rHero, k_HeroStands, k_Loop)});
    }
    m_Scene.Then(rPause, {rOpens, rCreak, rWords});
    m_Scene.End(rWords);

    Scripts scripts(m_rLevel);
    ScriptTrigger open = scripts.AddTrigger(scripts.AddDomain());
    open.When(rOpens.m_Events).When(m_Scene.m_rScene.m_EndEvents).Send(*a_rGate.m_pDoor, CKHkDoor::k_MsgOpen);
    return Finish();
}

// What the friends say follows what has been done.
class MillHints
{
public:
    MillHints(Workshop& a_rShop, const PlateGate& a_rGate, std::span<CKHkCrumblyZone* const> a_apHeaps)
        : m_rShop(a_rShop), m_rGate(a_rGate), m_apHay(a_apHeaps), m_apHeaps(a_apHeaps.first(a_rGate.m_apPlates.size()))
    {
    }

    void AddYard();
    void AddPatience();

private:
    void AddWhirlView(CKQ4HeroTwisterCpnt& a_rWhirl);
    ScriptTrigger AddAnswer(CKTriggerDomain& a_rDomain, CKEventList& a_rEvents, CKSekens* a_pWords)
    {
        return AddWords(a_rDomain, a_pWords).When(a_rEvents);
    }
    ScriptTrigger AddWords(CKTriggerDomain& a_rDomain, CKSekens* a_pWords) // whoever has the head needs none of them
    {
        return m_Scripts.AddTrigger(a_rDomain)
            .If(GetStoryTask(m_rLevel, k_HammerHead), CKGameModule::k_ui32IsDone, false)
            .Send(*a_pWords, CKSekens::k_MessagePlay);
    }
    // While a heap still covers a plate, or when none does. Nobody steps on plates as a whirlwind.
    void AnswerIfCovered(CKEventList& a_rEvents, CKSekens* a_pWords)
    {
        for (CKHkCrumblyZone* pHeap : m_apHeaps)
            AddAnswer(m_rShut, a_rEvents, a_pWords).If(*pHeap, CKHkCrumblyZone::k_IsWhole);
    }
    ScriptTrigger AnswerIfBare(CKEventList& a_rEvents, CKSekens* a_pWords, bool a_bWhirls = false)
    {
        ScriptTrigger answer = AddAnswer(m_rShut, a_rEvents, a_pWords);
        answer.If(m_rWhirls, CKIntegerCounter::k_IsHigh, a_bWhirls);
        for (CKHkCrumblyZone* pHeap : m_apHeaps)
            answer.If(*pHeap, CKHkCrumblyZone::k_IsWhole, false);
        return answer;
    }

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    Speech& m_rSpeech = m_rLevel.m_Speech;
    const PlateGate& m_rGate;
    const std::span<CKHkCrumblyZone* const> m_apHay;
    const std::span<CKHkCrumblyZone* const> m_apHeaps; // of these, who cover plates
    Scripts m_Scripts{m_rLevel};
    CKTriggerDomain& m_rShut = m_Scripts.AddDomain(*m_rLevel.m_pGameStructure, *m_rGate.m_pTask);
    CKIntegerCounter& m_rWhirls = m_Scripts.AddCounter(0, 1); // 1 while two of them are a whirlwind
};

void MillHints::AddYard()
{
    constexpr f32 k_fYard = 6.0f;
    const CKVector3 vYard = m_rShop.m_Stage.m_Land.Drop(GetMillYard()).m_vPoint;
    CKEventList& rComes = m_Scripts.AddZone(CKSphere{vYard, k_fYard}).m_EnteredEvents;
    CKSekens* pBare = AddBarePlatesHint(m_rSpeech);
    AnswerIfBare(rComes, pBare);
    for (CKHkCrumblyZone* pHeap : m_apHeaps)
        AnswerIfBare(pHeap->m_evCrumbled, pBare);
    const auto* pHeroes = CastTo<CKGrpQ4Hero>(m_rLevel.m_pGameManager->m_pHeroGroup);
    if (!pHeroes || !pHeroes->m_pTwisterState)
        return;
    CKGrpQ4LevelPotion& rFizz = *m_rLevel.m_pGameManager->m_pPotionGroup;
    CKSekens *pTake = AddFizzHint(m_rSpeech), *pSpin = AddSpinHint(m_rSpeech);
    for (CKHkCrumblyZone* pHeap : m_apHeaps)
    {
        AddAnswer(m_rShut, rComes, pTake)
            .If(*pHeap, CKHkCrumblyZone::k_IsWhole)
            .If(rFizz, CKGrpQ4LevelPotion::k_ui32IsActive, false);
        // It is said again as long as nobody does it.
        AddWords(m_rShut, pSpin)
            .If(*pHeap, CKHkCrumblyZone::k_IsWhole)
            .If(rFizz, CKGrpQ4LevelPotion::k_ui32IsActive)
            .If(m_rWhirls, CKIntegerCounter::k_IsHigh, false);
    }
    CKQ4HeroTwisterCpnt& rWhirl = *pHeroes->m_pTwisterState;
    m_Scripts
        .AddTrigger(m_rShut) // there is nothing to press any more
        .When(rFizz.m_EndEvents)
        .When(rWhirl.m_StartEvents)
        .Send(*pSpin, CKSekens::k_MessageStop);
    constexpr f32 k_fReach = 3.2f;
    for (CKHkCrumblyZone* pHeap : m_apHay) // it carries off whatever it comes to, or begins beside
    {
        CKDetectorEvent& rThere = m_Scripts.AddZone(CKSphere{pHeap->m_pNode->GetPosition(), k_fReach});
        m_Scripts.AddTrigger(m_rShut)
            .When(rThere.m_EnteredEvents)
            .If(m_rWhirls, CKIntegerCounter::k_IsHigh, true)
            .Send(*pHeap, CKHkCrumblyZone::k_MsgCrumble);
        m_Scripts.AddTrigger(m_rShut)
            .When(rWhirl.m_StartEvents)
            .If(rThere, CKDetectorEvent::k_ui32IsOccupied)
            .Send(*pHeap, CKHkCrumblyZone::k_MsgCrumble);
    }
    AnswerIfCovered(rWhirl.m_StartEvents, AddWhirlHint(m_rSpeech));
    AnswerIfBare(rWhirl.m_EndEvents, pBare, true) // before it counts as over
        .Send(*m_rLevel.m_pGameManager, k_MsgEndPotion);
    // It goes on wherever it sweeps to, and the fizz works long enough for another one.
    constexpr f32 k_fAround = 0.5f * k_fMillYardSize + 5.0f;
    CKEventList& rLeaves = m_Scripts.AddZone(CKSphere{vYard, k_fAround}).m_ExitedEvents;
    CKSekens* pLost = AddWhirlLostHint(m_rSpeech);
    for (CKHkCrumblyZone* pHeap : m_apHeaps)
        AddAnswer(m_rShut, rLeaves, pLost)
            .If(*pHeap, CKHkCrumblyZone::k_IsWhole)
            .If(m_rWhirls, CKIntegerCounter::k_IsHigh);
    m_Scripts.AddTrigger(m_rShut).When(rWhirl.m_StartEvents).Send(m_rWhirls, CKCounterBase::k_MsgSetHigh);
    m_Scripts.AddTrigger(m_rShut).When(rWhirl.m_EndEvents).Send(m_rWhirls, CKCounterBase::k_MsgSetLow);
    AddWhirlView(rWhirl);
}

// Over the whole yard: no key changes its way while one steers, and who has swept out of it sees the way back.
void MillHints::AddWhirlView(CKQ4HeroTwisterCpnt& a_rWhirl)
{
    constexpr f32 k_fRadius = 17.0f;
    const Place yard = m_rShop.m_Stage.m_Land.Drop(GetMillYard());
    CKCameraSector& rView = m_rShop.AddFixedView(yard.ToWorld({-15.0f, 12.5f, -7.0f}), yard.m_vPoint, k_fRadius);
    rView.m_ui8Flags &= ~CKCameraSector::k_Active;
    rView.m_ui8Priority = 1;
    CKCameraTrackBase& rCamera = *rView.m_apCameras.front();
    rCamera.m_ui32Flags = CKCameraTrackBase::k_KeepsTarget;
    rCamera.m_v3TargetPoint = yard.m_vPoint;
    rCamera.m_fBlendTime = 1.2f;
    m_Scripts.AddTrigger(m_rShut).When(a_rWhirl.m_StartEvents).Send(rView, k_MsgSwitchOn);
    m_Scripts.AddTrigger(m_Scripts.AddDomain())
        .When(a_rWhirl.m_EndEvents)
        .When(m_rLevel.m_pGameManager->m_StartEvents)
        .When(m_rLevel.m_pGameManager->m_RestartEvents)
        .Send(rView, k_MsgSwitchOff);
}

// For whoever is there and doesn't get on.
void MillHints::AddPatience()
{
    constexpr f32 k_fPatience = 35.0f, k_fBoard = 4.4f;
    CKTriggerDomain& rUntilFound =
        m_Scripts.AddDomain(*m_rLevel.m_pGameStructure, GetStoryTask(m_rLevel, k_HammerHead));
    CKTimeCounter& rPatience = m_Scripts.AddTimer(k_fPatience, 0);
    CKDetectorEvent& rHere = m_Scripts.AddZone(GetMillGrounds(m_rShop.m_Stage.m_Land));
    CKDetectorEvent& rRoofs = m_Scripts.AddZone(GetMillRoofs(m_rShop.m_Stage.m_Land));
    ScriptTrigger again = m_Scripts.AddTrigger(rUntilFound);
    again.When(rHere.m_EnteredEvents).When(rRoofs.m_EnteredEvents).Send(rPatience, CKCounterBase::k_MsgRunReset);
    for (CKHkCrumblyZone* pHeap : m_apHeaps)
        again.When(pHeap->m_evCrumbled);
    for (CKHkPressionStone* pPlate : m_rGate.m_apPlates)
        again.When(pPlate->m_PressedEvents);
    if (auto* pHeroes = CastTo<CKGrpHeroBase>(m_rLevel.m_pGameManager->m_pHeroGroup)) // whoever hangs there, climbs
        again.When(pHeroes->m_aEventLists[k_ui32TakesHold]);
    m_Scripts.AddTrigger(rUntilFound).When(rHere.m_ExitedEvents).Send(rPatience, CKCounterBase::k_MsgStopReset);

    AnswerIfCovered(rPatience.m_PeriodEvents, AddYardHint(m_rSpeech));
    AnswerIfBare(rPatience.m_PeriodEvents, AddBarePlatesHint(m_rSpeech));
    const CKVector3 vBoard = m_rShop.m_Stage.m_Land.Drop(GetMill()).ToWorld({-1.8f, k_fMillGallery + 1.0f, 3.2f});
    CKDetectorEvent& rOnBoard = m_Scripts.AddZone(CKSphere{vBoard, k_fBoard}); // or past it: he needs no telling
    for (const bool bUp : {false, true})
        AddAnswer(rUntilFound, rPatience.m_PeriodEvents, bUp ? AddBoardHint(m_rSpeech) : AddGranaryHint(m_rSpeech))
            .If(*m_rGate.m_pTask, CKGameModule::k_ui32IsDone)
            .If(rOnBoard, CKDetectorEvent::k_ui32IsOccupied, false)
            .If(rRoofs, CKDetectorEvent::k_ui32IsOccupied, bUp);
}
} // namespace

CKSphere GetMillGrounds(const Land& a_rLand)
{
    constexpr f32 k_fReach = 19.0f;
    return {a_rLand.Drop(GetMill().At(-7.0f, 5.0f)).m_vPoint, k_fReach};
}

CKBox GetMillRoofs(const Land& a_rLand)
{
    constexpr CKVector3 k_vReach = {14.0f, 2.5f, 14.0f};
    CKBox box;
    SetBoxFromCentre(box, a_rLand.Drop(GetMill()).ToWorld({2.0f, k_fMillGallery + k_vReach.y - 0.15f, -1.0f}),
                     k_vReach);
    return box;
}

void AddMillScenes(Workshop& a_rShop, const PlateGate& a_rGate, std::span<CKHkCrumblyZone* const> a_apHeaps)
{
    constexpr f32 k_fJunction = 6.5f, k_fYard = 0.5f * k_fMillYardSize + 1.0f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKSrvSekensor& rSpeech = *rLevel.GetService<CKSrvSekensor>();
    ScriptTrigger opens = a_rGate.m_Opens, tooLate = a_rGate.m_TooLate;
    opens.Send(rSpeech, CKSrvSekensor::k_MessageStop)
        .Send(MillScene(a_rShop).MakeOpening(a_rGate), CKCinematicScene::k_MessageStart);
    Scripts scripts(rLevel);
    tooLate // for whoever hasn't run on meanwhile
        .If(scripts.AddZone(GetMillGrounds(a_rShop.m_Stage.m_Land)), CKDetectorEvent::k_ui32IsOccupied)
        .Send(*AddMillPlatesHint(rLevel.m_Speech), CKSekens::k_MessagePlay);

    CKQ4GameModule& rArrival = *a_rShop.m_rWorld.AddTask(rLevel, "hammer head mill");
    CKCinematicScene& rScene = MillScene(a_rShop).MakeArrival();
    CKTriggerDomain& rDomain = scripts.AddDomain(*rLevel.m_pGameStructure, rArrival);
    const Land& rLand = a_rShop.m_Stage.m_Land;
    const CKVector3 vJunction = rLand.Drop(GetMill().At(-1.5f, 12.5f)).m_vPoint;
    const CKVector3 vYard = rLand.Drop(GetMillYard()).m_vPoint; // whoever comes from the gorge gets there first
    scripts.AddTrigger(rDomain)
        .When(scripts.AddZone(CKSphere{vJunction, k_fJunction}).m_EnteredEvents)
        .When(scripts.AddZone(CKSphere{vYard, k_fYard}).m_EnteredEvents)
        .If(GetStoryTask(rLevel, k_HammerHead), CKGameModule::k_ui32IsDone, false) // as in older saved games
        .If(rScene, CKCinematicScene::k_ui32IsPlaying, false)                      // it leads from the yard there
        .Send(rSpeech, CKSrvSekensor::k_MessageStop)
        .Send(rScene, CKCinematicScene::k_MessageStart);
    ScriptTrigger knows = scripts.AddTrigger(rDomain);
    knows.When(rScene.m_EndEvents).Send(rArrival, CKGameModule::k_SetDone, true);
    for (CKHkCrumblyZone* pHeap : a_apHeaps) // whoever has begun already needs no telling
        knows.When(pHeap->m_evCrumbled);
    MillHints hints(a_rShop, a_rGate, a_apHeaps);
    hints.AddYard();
    hints.AddPatience();
}
