// The first fight, in the hollow way: scarecrows have woken and take the heroes for crows. They let a net down before
// the way on, which is gone for good when they are beaten.

#include "audio/CKMusicPlayList.h"
#include "authoring/PracticeDummy.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/ActedScene.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Chaff.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPathFindingCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "showcase/CKGrpShowAmbush.h"
#include "showcase/CKHkShowChaff.h"
#include "showcase/CKHkShowMover.h"

namespace
{
using enum CKPlayAnimCinematicBloc::Mode;

constexpr u32 k_ui32Chaff = 12;

// How they meet: the net comes down, they leap out, and call the heroes what they take them for.
class Meeting : ActedScene
{
public:
    Meeting(Workshop& a_rShop, CKGrpShowAmbush& a_rAmbush, CKHkShowMover& a_rNet)
        : ActedScene(a_rShop), m_rAmbush(a_rAmbush), m_rNet(a_rNet)
    {
    }

    CKCinematicScene& Make();

private:
    Place At(f32 a_fAside, f32 a_fAhead) const { return Drop(m_Clearing.At(a_fAside, a_fAhead)); }
    void AddHeroes();
    Node& AddTrap(Node& a_rWhen);

    CKGrpShowAmbush& m_rAmbush;
    CKHkShowMover& m_rNet;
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
SceneDraft::Node& Meeting::AddTrap(Node& a_rWhen)
{
    auto &rFalls = m_Scene.Add<CKStartEventCinematicBloc>(), &rLeap = m_Scene.Add<CKStartEventCinematicBloc>();
    auto &rListens = AddPause(0.8f), &rWatches = AddPause(1.6f);
    CKCinematicSceneData& rNet = m_Scene.AddActor(m_rNet);
    rNet.m_ui8Flags = 0; // it has to move
    auto& rRushes = m_Scene.Add<CKPlaySoundCinematicBloc>(&rNet);
    rRushes.m_i32Sound = 0;
    m_Scene.m_rScene.m_pSounds = m_rShop.m_Sounds.AddStraw();
    m_Scene.Then(a_rWhen, {rFalls, rRushes, rListens});
    m_Scene.Then(rListens, {rLeap, rWatches});
    Scripts scripts(m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(rFalls.m_Events).Send(m_rNet, k_MsgSwitchOff);
    scripts.AddTrigger(rDomain).When(rLeap.m_Events).Send(m_rAmbush, k_MsgSwitchOn);
    return rWatches;
}

CKCinematicScene& Meeting::Make()
{
    AddHeroes();
    auto& rWay = AddView(AddCamera(At(0.6f, -7.9f), 2.8f, At(0.2f, 3.0f), 0.6f, 58.0f), 0.8f);
    auto& rComes = AddPause(0.8f);
    m_Scene.Begin({rWay, rComes});
    Node& rTrap = AddTrap(rComes);

    auto &rCall = AddWords(AddChaffCall(m_rLevel.m_Speech)), &rTalk = AddWords(AddCrowTalk(m_rLevel.m_Speech));
    auto& rThem = AddView(AddCamera(At(0.3f, -2.3f), 1.25f, At(-1.4f, 2.4f), 1.35f, 52.0f), 0.0f);
    auto& rUs = AddView(AddCamera(At(0.5f, -0.2f), 1.45f, At(0.4f, -3.6f), 1.05f, 58.0f), 0.0f);
    m_Scene.Then(rTrap, {rCall, rThem});
    m_Scene.Stop(rTrap, {rWay});
    m_Scene.Then(rCall, {rTalk, rUs});
    m_Scene.Stop(rCall, {rThem});
    m_Scene.End(rTalk);
    m_Scene.SlideBars(0.4f);
    return m_Scene.m_rScene;
}

class Brawl
{
public:
    explicit Brawl(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void Make();

private:
    CKGrpShowAmbush& AddAmbush();
    void AddChaff(CKGrpShowAmbush& a_rAmbush);
    CKHkShowMover& AddNet();
    CNode* AddThing(Model a_Model, const Place& a_rPlace = {});
    CKLocTextAccessor* AddLessons();

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    const Land& m_rLand = m_rShop.m_Stage.m_Land;
    Dice m_Dice{31};
};

CNode* Brawl::AddThing(Model a_Model, const Place& a_rPlace)
{
    return m_rShop.m_Stage.AddMovable(std::move(a_Model), *m_rLevel.m_pSceneRoot, a_rPlace);
}

CKLocTextAccessor* Brawl::AddLessons()
{
    auto* pLessons = m_rLevel.New<CKLocTextAccessor>();
    for (const Words& raWords :
         std::initializer_list<Words>{{u"#$3# Strike!", u"#$3# Frapper !"},
                                      {u"#$6# Spin, to parry", u"#$6# Tourner pour parer"},
                                      {u"#$4# Grab, lift, throw", u"#$4# Saisir, soulever, lancer"}})
        pLessons->m_apTexts.push_back(m_rShop.m_rWorld.AddText(raWords));
    return pLessons;
}

CKGrpShowAmbush& Brawl::AddAmbush()
{
    constexpr f32 k_fAhead = 4.3f;       // who only looks in isn't met yet
    constexpr u8 k_ui8BeforeEvening = 2; // whose music lasts as well
    auto& rAmbush = *m_rLevel.NewGroup<CKGrpShowAmbush>();
    rAmbush.m_Place = {m_rLand.Drop(GetClearing().At(0, k_fAhead)).m_vPoint, k_fClearingRadius};
    rAmbush.m_pTask = &GetStoryTask(m_rLevel, k_Brawl);
    rAmbush.m_pLessons = AddLessons();
    rAmbush.m_pMusic = m_rShop.m_Sounds.AddLastingMusic(ComposeBrawl());
    rAmbush.m_pMusic->m_ui8Priority = k_ui8BeforeEvening;
    m_rLevel.m_pGameManager->m_pEnemyGroup = &rAmbush;
    return rAmbush;
}

void Brawl::AddChaff(CKGrpShowAmbush& a_rAmbush)
{
    constexpr f32 k_fLeap = 3.9f;
    constexpr u32 k_ui32Strength = 6; // a row of blows
    CKExplosionFxData *pBlow = AddBlow(m_rLevel, m_rShop.m_Sounds, {255, 214, 110, 255}),
                      *pBurst = AddStrawBurst(m_rLevel, m_rShop.m_Sounds);
    CKSoundList* pSounds = m_rShop.m_Sounds.AddChaff();
    CKBonusData *pPennies = AddBonusData(m_rLevel, {{CKQ4GameManager::k_Coin, 3, 3, k_ThrownAround}}),
                *pApple = AddBonusData(m_rLevel, {{CKQ4GameManager::k_HealthPoint, 1, 1, k_ThrownAround}});
    CKSekens* pAppleHint = AddAppleHint(m_rLevel.m_Speech);
    Scripts scripts(m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    auto* pShadow = m_rLevel.New<CKShadowCpnt>();
    for (u32 i = 0; i < k_ui32Chaff; ++i)
    {
        const Place hide = m_rLand.Drop(GetHide(i % k_ui32Hides));
        auto& rChaff = AddPracticeDummy<CKHkShowChaff>(m_rLevel, a_rAmbush, *AddThing(MakeChaff(m_Dice), hide));
        rChaff.m_ui32Strength = k_ui32Strength;
        rChaff.m_fStrikePause = 4.8f + 0.8f * f32(i % 3);
        rChaff.m_pBlowFx = pBlow;
        rChaff.m_pBurstFx = pBurst;
        rChaff.m_pSounds = pSounds;
        rChaff.m_pLoot = pPennies;
        rChaff.m_pCure = pApple;
        scripts.AddTrigger(rDomain).When(rChaff.m_CureEvents).Send(*pAppleHint, CKSekens::k_MessagePlay);
        rChaff.m_pShadow = pShadow;
        rChaff.m_vLanding = m_rLand.Drop(hide.At(m_Dice.Spread(0.6f), k_fLeap)).m_vPoint;
        rChaff.m_pStraw = AddThing(MakeLooseStraw(m_Dice));
        rChaff.m_pHat = AddThing(MakeChaffHat());
    }
}

// It is drawn up below the bridge until they let it down, and again when they are beaten.
CKHkShowMover& Brawl::AddNet()
{
    constexpr u32 k_ui32Enabled = 1;
    constexpr CKVector2 k_vSize = {7.0f, 5.0f};
    const Place road = m_rLand.Drop(GetRopeBridge());
    auto& rNet = *m_rLevel.AddActor<CKHkShowMover>();
    rNet.m_pNode = AddThing(MakeNet(k_vSize), {road.ToWorld({0, k_vSize.y + 0.1f, 0}), road.m_fHeading});
    Model ropes;
    for (const f32 side : {-0.46f, 0.46f})
        ropes.AddBeam(k_Timber, {side * k_vSize.x, k_vSize.y, 0}, {side * k_vSize.x, k_vSize.y + 0.9f, 0}, 0.06f);
    m_rShop.m_Stage.Put(ropes, road);
    rNet.m_fHeight = 0.09f;
    rNet.m_fSeconds = 0.45f;
    Model barrier, placed;
    barrier.AddSolidBox({}, {k_vSize.x, 3.4f, 0.4f});
    placed.Add(barrier, road);
    rNet.m_pBarrier = AddBarrier(m_rLevel, placed.m_aSolids.front());
    GetStoryTask(m_rLevel, k_Brawl).m_aChanges.push_back({&rNet, k_ui32Enabled, 1, 1});
    return rNet;
}

void Brawl::Make()
{
    CKGrpShowAmbush& rAmbush = AddAmbush();
    AddChaff(rAmbush);
    CKHkShowMover& rNet = AddNet();
    CKCinematicScene& rMeeting = Meeting(m_rShop, rAmbush, rNet).Make();
    CKQ4GameModule& rTask = GetStoryTask(m_rLevel, k_Brawl);

    Scripts scripts(m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain)
        .When(rAmbush.m_MetEvents)
        .Send(*m_rLevel.GetService<CKSrvSekensor>(), CKSrvSekensor::k_MessageStop)
        .Send(rMeeting, CKCinematicScene::k_MessageStart);
    scripts.AddTrigger(rDomain).When(rAmbush.m_BegunEvents).Send(rNet, k_MsgSwitchOff);
    scripts.AddTrigger(rDomain)
        .When(rAmbush.m_WonEvents)
        .Send(rNet, k_MsgSwitchOn)
        .Send(rTask, CKGameModule::k_SetDone, true)
        .Send(*AddBrawlPraise(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
}
} // namespace

void AddBrawl(Workshop& a_rShop)
{
    Brawl(a_rShop).Make();
    const f32 pass = GetRoad().GetPass(k_Village); // the way on winds between the banks
    PutPennyTrail(a_rShop.m_Stage, pass - 0.5f, pass + 25.0f, 2.8f);
}
