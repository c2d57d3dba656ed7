// The first fight, in the hollow way: scarecrows have woken and take the heroes for crows. They let a net down before
// the way on, which is gone for good when they are beaten.

#include "authoring/Scripts.h"
#include "enemies/CKFightMessages.h"
#include "enemies/CKFightZoneSectorGrpRoot.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "engine/CKMessages.h"
#include "sample/levels/ActedScene.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/ChaffFights.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Palette.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPathFindingCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "showcase/CKHkShowFightLesson.h"
#include "showcase/CKHkShowMover.h"
#include "showcase/CKHkShowTour.h"

namespace
{
using enum CKPlayAnimCinematicBloc::Mode;

// How they meet: the net comes down, they stand there, and call the heroes what they take them for.
class Meeting : ActedScene
{
public:
    using ActedScene::ActedScene;

    CKCinematicScene& GetScene() const { return m_Scene.m_rScene; }
    void Fill(CKGrpFightZone& a_rZone, CKHkShowMover& a_rNet);

private:
    Place At(f32 a_fAside, f32 a_fAhead) const { return Drop(m_Clearing.At(a_fAside, a_fAhead)); }
    void AddHeroes();
    Node& AddTrap(Node& a_rWhen, CKGrpFightZone& a_rZone, CKHkShowMover& a_rNet);

    const Place m_Clearing = GetClearing();
};

// They stop where the clearing begins.
void Meeting::AddHeroes()
{
    constexpr CKVector2 k_avPlaces[] = {{0.5f, -3.0f}, {-1.1f, -3.7f}, {2.0f, -3.8f}};
    for (u32 i = 0; i < std::size(k_avPlaces); ++i)
    {
        CKCinematicSceneData& rHero = AddHero(i);
        auto& rComes = AddWalk(rHero, At(k_avPlaces[i].x, k_avPlaces[i].y), 5.0f, k_HeroRuns);
        m_Scene.Begin({rComes});
        m_Scene.Then(rComes, {AddClip(rHero, k_HeroStands, k_Loop)});
    }
}

// The net, and those who have let it down.
SceneDraft::Node& Meeting::AddTrap(Node& a_rWhen, CKGrpFightZone& a_rZone, CKHkShowMover& a_rNet)
{
    auto &rFalls = m_Scene.Add<CKStartEventCinematicBloc>(), &rCalled = m_Scene.Add<CKStartEventCinematicBloc>();
    auto &rListens = AddPause(0.8f), &rWatches = AddPause(1.6f);
    CKCinematicSceneData& rNet = m_Scene.AddActor(a_rNet);
    rNet.m_ui8Flags = 0; // it has to move
    auto& rRushes = m_Scene.Add<CKPlaySoundCinematicBloc>(&rNet);
    rRushes.m_i32Sound = 0;
    m_Scene.m_rScene.m_pSounds = m_rShop.m_Sounds.AddStraw();
    m_Scene.Then(a_rWhen, {rFalls, rRushes, rListens});
    m_Scene.Then(rListens, {rWatches});
    m_Scene.Then(rWatches, {rCalled}); // they are there when the view turns to them
    Scripts scripts(m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(rFalls.m_Events).Send(a_rNet, k_MsgSwitchOff);
    scripts.AddTrigger(rDomain).When(rCalled.m_Events).Send(a_rZone, k_MsgArm, true).Send(a_rZone, k_MsgFillSlots);
    return rWatches;
}

void Meeting::Fill(CKGrpFightZone& a_rZone, CKHkShowMover& a_rNet)
{
    AddHeroes();
    auto& rWay = AddView(AddCamera(At(0.7f, -9.4f), 2.9f, At(0.2f, 3.0f), 0.2f, 58.0f), 0.8f);
    auto& rComes = AddPause(0.8f);
    m_Scene.Begin({rWay, rComes});
    Node& rTrap = AddTrap(rComes, a_rZone, a_rNet);

    auto &rCall = AddWords(AddChaffCall(m_rLevel.m_Speech)), &rTalk = AddWords(AddCrowTalk(m_rLevel.m_Speech));
    auto& rThem = AddView(AddCamera(At(0.3f, -2.3f), 1.25f, At(-1.4f, 2.4f), 1.35f, 52.0f), 0.0f);
    auto& rUs = AddView(AddCamera(At(0.5f, -0.2f), 1.45f, At(0.4f, -3.6f), 1.05f, 58.0f), 0.0f);
    m_Scene.Then(rTrap, {rCall, rThem});
    m_Scene.Stop(rTrap, {rWay});
    m_Scene.Then(rCall, {rTalk, rUs});
    m_Scene.Stop(rCall, {rThem});
    m_Scene.End(rTalk);
    m_Scene.SlideBars(0.4f);
}

class Brawl
{
public:
    explicit Brawl(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void Make();

private:
    using Enemy = CKHkQ4Enemy;
    static constexpr i16 k_i16All = 8;
    static constexpr i16 k_i16Barrels = 2; // among them: who only hammers at them is struck from behind

    CKGrpFightZone& AddZone(CKCinematicScene& a_rMeeting);
    void AddLessons(CKGrpFightZone& a_rZone);
    CKHkShowMover& AddNet();
    void AddMeeting(CKGrpFightZone& a_rZone, CKCinematicScene& a_rMeeting);

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    const Land& m_rLand = m_rShop.m_Stage.m_Land;
    ChaffFights& m_Chaff = m_rShop.GetChaff();
    CKQ4GameModule& m_rTask = GetStoryTask(m_rLevel, k_Brawl);
    Scripts m_Scripts{m_rLevel};
};

// They come out beside the rocks, each kind when the last one is no longer new: first those whom plain blows beat, then
// those who soon see stars. Who wears a barrel guards until its staves break; who bats turnips keeps away.
CKGrpFightZone& Brawl::AddZone(CKCinematicScene& a_rMeeting)
{
    constexpr f32 k_fBesideRock = 2.9f, k_fBeforeHide = 1.9f, k_fTimeToLearn = 3.0f;
    constexpr f32 k_fBeforeNet = 0.9f, k_fBehindClearing = 8.4f; // nobody gets behind the net
    constexpr u32 k_ui32Weak = 6;      // hit points: the heroes say that five or six blows are enough
    constexpr f32 k_fSoonDizzy = 1.5f; // blows, or whoever goes on striking never gets to grab one
    CKGrpPoolSquad& rRakes = m_Chaff.AddPool(Enemy::k_Rake, 5, {0, 0});
    for (CKQ4EnemyCpnt* pTuning : rRakes.m_apTuningComponents)
        pTuning->m_ui32HitPoints = k_ui32Weak;
    rRakes.m_apTuningComponents[k_ui8Plain]->m_fStunThreshold = f32(k_ui32Weak);
    rRakes.m_apTuningComponents[k_ui8SoonDizzy]->m_fStunThreshold = k_fSoonDizzy;
    FightPlan plan = {.m_Place = m_rLand.Drop(GetClearing().At(-0.4f, 2.4f)),
                      .m_fRadius = 13.0f,
                      .m_aWho = {{.m_pPool = &rRakes, .m_i16Count = 3, .m_ui8AtOnce = 3, .m_ui8Tuning = k_ui8Plain},
                                 {.m_pPool = &m_Chaff.AddPool(Enemy::k_Barrel, 2),
                                  .m_i16Count = k_i16Barrels,
                                  .m_ui8AtOnce = 1,
                                  .m_fFirstAfter = 22.0f},
                                 {.m_pPool = &rRakes,
                                  .m_i16Count = 1,
                                  .m_ui8AtOnce = 1,
                                  .m_ui8Tuning = m_Chaff.AddBatter(rRakes),
                                  .m_fDistance = 6.0f,
                                  .m_fFirstAfter = 32.0f},
                                 {.m_pPool = &rRakes,
                                  .m_i16Count = 2,
                                  .m_ui8AtOnce = 2,
                                  .m_ui8Tuning = k_ui8SoonDizzy,
                                  .m_fFirstAfter = 11.0f}},
                      .m_eWhen = FightPlan::When::Called,
                      .m_pMeeting = &a_rMeeting,
                      .m_eKind = CKQ4FightZoneCpnt::k_CountZone};
    for (u32 i = 0; i < k_ui32Hides; ++i)
        plan.m_aEntrances.push_back(
            m_rLand.Drop(GetHide(i).At(i % 2 == 0 ? k_fBesideRock : -k_fBesideRock, k_fBeforeHide)));
    CKGrpFightZone& rZone = m_Chaff.AddFight(plan);
    rZone.m_pComponent->m_fAttackInterval = k_fTimeToLearn;
    rZone.m_pComponent->m_ui32MaxAttackers = 1;                            // new players can't watch two
    rZone.m_ZoneBox.minimum.z = GetRopeBridge().m_vPoint.z + k_fBeforeNet; // the road goes on towards -z
    rZone.m_ZoneBox.maximum.z = GetClearing().m_vPoint.z + k_fBehindClearing;
    return rZone;
}

void Brawl::AddLessons(CKGrpFightZone& a_rZone)
{
    CKHkShowFightLesson& rLesson = m_Chaff.AddHelpWithWords();
    m_Chaff.TeachFrom(a_rZone.m_StartEvents, a_rZone);
    rLesson.m_pDizzyWords = AddDizzyHint(m_rLevel.m_Speech);
    rLesson.m_pCloserWords = AddCloserHint(m_rLevel.m_Speech);
    constexpr f32 k_fPatience = 20.0f;
    CKTriggerDomain& rDomain = m_Scripts.AddDomain();
    CKTimeCounter& rPatience = m_Scripts.AddTimer(k_fPatience);
    m_Scripts.AddTrigger(rDomain).When(a_rZone.m_StartEvents).Send(rPatience, CKCounterBase::k_MsgRunReset);
    m_Scripts.AddTrigger(rDomain).When(a_rZone.m_StopEvents).Send(rPatience, CKCounterBase::k_MsgStopReset);
    m_Scripts.AddTrigger(rDomain)
        .When(rPatience.m_EndEvents)
        .If(a_rZone, CKGrpFightZone::k_Left, CKComparator::k_Equal, k_i16All) // none is beaten yet
        .Send(*AddBrawlHint(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
}

// Drawn up below the bridge. The way is wider on the clearing's side.
CKHkShowMover& Brawl::AddNet()
{
    constexpr CKVector2 k_vSize = {9.6f, 5.0f};
    const Place road = m_rLand.Drop(GetRopeBridge().At(-1.0f, 0));
    Model ropes;
    for (const f32 side : {-0.46f, 0.46f})
        ropes.AddBeam(k_Timber, {side * k_vSize.x, k_vSize.y, 0}, {side * k_vSize.x, k_vSize.y + 0.9f, 0}, 0.06f);
    m_rShop.m_Stage.Put(ropes, road);
    return m_Chaff.AddNet(road, k_vSize, m_rTask);
}

// Whoever knows them is spared the scene: its trigger switches itself off, which lasts over restarts.
void Brawl::AddMeeting(CKGrpFightZone& a_rZone, CKCinematicScene& a_rMeeting)
{
    constexpr f32 k_fAhead = 2.5f, k_fReach = 5.0f; // who only looks in isn't met yet, nor who is still below the net
    CKDetectorEvent& rClearing =
        m_Scripts.AddZone(CKSphere{m_rLand.Drop(GetClearing().At(0, k_fAhead)).m_vPoint, k_fReach});
    CKTriggerDomain& rToDo = m_Scripts.AddDomain(*m_rLevel.m_pGameStructure, m_rTask);
    CKTriggerDomain& rFirst = m_Scripts.AddDomain();
    ScriptTrigger meets = m_Scripts.AddTrigger(rFirst);
    meets.When(rClearing.m_EnteredEvents)
        .If(m_rTask, CKGameModule::k_ui32IsDone, false)
        .Send(*m_rLevel.GetService<CKSrvSekensor>(), CKSrvSekensor::k_MessageStop)
        .Send(a_rMeeting, CKCinematicScene::k_MessageStart)
        .Send(rFirst, CKTriggerDomain::k_MsgDeactivate);
    ScriptTrigger comesAgain = m_Scripts.AddTrigger(rToDo);
    comesAgain.When(rClearing.m_EnteredEvents)
        .When(a_rMeeting.m_EndEvents) // if it was cut short
        .If(rFirst, CKTriggerDomain::k_ui32IsActive, false)
        .If(a_rMeeting, CKCinematicScene::k_ui32IsPlaying, false)
        .Send(a_rZone, k_MsgArm, true);
    ScriptTrigger again = m_Scripts.AddTrigger(rToDo);
    again.When(m_rLevel.m_pGameManager->m_RestartEvents)
        .If(rFirst, CKTriggerDomain::k_ui32IsActive, false)
        .Send(*AddBrawlAgain(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
    m_rShop.m_aWhenBuilt.push_back( // who begins again elsewhere hasn't been beaten here
        [&rLevel = m_rLevel, again]() mutable
        {
            again.If(**std::ranges::find(rLevel.m_pEntry->m_SpawnPoints, "hollow way", &CKGameSpawnPoint::m_sName),
                     CKGameSpawnPoint::k_ui32IsCurrent);
        });
    for (ScriptTrigger* pTrigger : {&meets, &comesAgain}) // nobody fights before he plays
        pTrigger->If(*FindTour(m_rLevel), CKHkShowTour::k_ui32IsLeading, false);
}

void Brawl::Make()
{
    Meeting meeting(m_rShop);
    CKGrpFightZone& rZone = AddZone(meeting.GetScene());
    CKHkShowMover& rNet = AddNet();
    meeting.Fill(rZone, rNet);
    AddMeeting(rZone, meeting.GetScene());
    m_Chaff.AddMusic();
    AddLessons(rZone);

    CKTriggerDomain& rDomain = m_Scripts.AddDomain();
    m_Scripts.AddTrigger(rDomain).When(rZone.m_StartEvents).Send(rNet, k_MsgSwitchOff);
    m_Scripts.AddTrigger(rDomain)
        .When(rZone.m_StopEvents)
        .If(rZone, CKGrpFightZone::k_Left, CKComparator::k_Equal, 0) // or they have fled
        .Send(rNet, k_MsgSwitchOn)
        .Send(m_rTask, CKGameModule::k_SetDone, true)
        .Send(*AddBrawlPraise(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
    constexpr u32 k_ui32Barrels = 1; // who surely have apples
    m_Scripts.AddTrigger(rDomain)
        .When(rZone.m_KillEvents)
        .If(rZone, CKGrpFightZone::k_TypeLeft, CKComparator::k_Equal, k_i16Barrels - 1, k_ui32Barrels)
        .Send(*AddAppleHint(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
}
} // namespace

CKGrpFightZone& GetBrawlZone(SampleLevel& a_rLevel)
{
    for (CKGrpBase* pGroup : a_rLevel.m_pGameManager->m_pEnemyGroup->GetChildGroups())
        if (IsA<CKFightZoneSectorGrpRoot>(pGroup) && pGroup->m_ui32Sector == 0)
            return static_cast<CKGrpFightZone&>(*pGroup->m_pFirstChildGroup);
    std::abort(); // the story needs it
}

void AddBrawl(Workshop& a_rShop)
{
    Brawl(a_rShop).Make();
    const f32 pass = GetRoad().GetPass(k_Village); // the way on winds between the banks
    PutPennyTrail(a_rShop.m_Stage, pass - 0.5f, pass + 25.0f, 2.8f);
}
