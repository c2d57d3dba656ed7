// The evening bell: whoever brings all pieces of the hammer to the tower hears it, and evening falls.

#include "audio/CKSoundList.h"
#include "authoring/Copies.h"
#include "authoring/MenuFonts.h"
#include "authoring/Screens.h"
#include "authoring/Scripts.h"
#include "authoring/Sprites.h"
#include "core/CKQuaternion.h"
#include "engine/CKMessages.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroClips.h"
#include "sample/levels/RocketScene.h"
#include "sample/levels/SaveLamp.h"
#include "sample/levels/hill/HillSignposts.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Buildings.h"
#include "sample/props/Evening.h"
#include "sample/props/Hammer.h"
#include "sample/sound/OrganSounds.h"
#include "script/cinematics/CKAttachObjectsCinematicBloc.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKParticleCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"
#include "showcase/CKHkShowEvening.h"
#include "showcase/CKHkShowGait.h"
#include "showcase/CKHkShowMover.h"
#include "showcase/CKHkShowTitle.h"
#include "showcase/CKHkShowWalker.h"
#include "ui/widgets/CText2d.h"

namespace
{
using enum CKPlayAnimCinematicBloc::Mode;

class BellScene : RocketScene
{
public:
    BellScene(Workshop& a_rShop, CKHkShowEvening& a_rEvening, CKHkShowTitle& a_rTitle)
        : RocketScene(a_rShop), m_rEvening(a_rEvening), m_rTitle(a_rTitle)
    {
    }

    CKCinematicScene& Make();

private:
    static constexpr f32 k_fBetweenStrokes = 1.7f; // as the bell sounds

    enum HeroClip : i32
    {
        k_WindsUp = std::tuple_size_v<figure::HeroClips>, // behind those of every hero
        k_Strikes,
        k_DrawsBack,
    };
    enum VillagerClip : i32
    {
        k_Listens,
        k_Cheers,
    };
    enum Sound : i32 // behind those of the rockets
    {
        k_Bell = 2,
        k_Larks,
    };

    void AddSounds();
    void PlaceFriends();
    void PlaceTeam(Node& a_rWhen, const std::array<CKVector2, 3>& a_ravPlaces); // from the tower's foot
    void AddAudience();
    CKAttachObjectsCinematicBloc& AddHammer();
    CKCinematicSceneData& AddStriker();
    CKCinematicSceneData& AddBell();
    Node& AddRing();
    Node& AddStroke(Node& a_rWhen);
    Node& AddNightfall(Node& a_rWhen);
    Node& AddPraise(Node& a_rWhen);
    void AddFarewell(Node& a_rWhen);

    CKHkShowEvening& m_rEvening;
    CKHkShowTitle& m_rTitle;
    std::array<CKCinematicSceneData*, 3> m_apTeam = {&AddHero(0), &AddHero(1), &AddStriker()}; // by slot
    CKCinematicSceneData& m_rPell = *m_apTeam[2];
    std::vector<CKCinematicSceneData*> m_apVillagers;
    const Place m_Tower = Drop(GetBellTower());
    const Place m_Foot = Drop(m_Tower.At(0, 3.6f));
};

CKCinematicSceneData& BellScene::AddStriker()
{
    CKCinematicSceneData& rStriker = AddHero(2);
    auto* pClips = m_rLevel.New<CAnimationDictionary>();
    pClips->m_aui32References = rStriker.m_pAnimations->m_aui32References;
    pClips->m_aui32References.resize(k_WindsUp); // the other columns are for parts of him
    for (const gfx::Clip& rClip : figure::MakeBellStriker(figure::k_Puppet))
        pClips->m_aui32References.push_back(AddLoneClip(m_rLevel, rClip));
    pClips->m_ui32Rows = u32(pClips->m_aui32References.size());
    rStriker.m_pAnimations = pClips;
    return rStriker;
}

void BellScene::AddSounds()
{
    CKSoundList* pSounds = m_Scene.m_rScene.m_pSounds = AddRocketSounds(m_rShop.m_Sounds);
    pSounds->m_apSounds.push_back(m_rShop.m_Sounds.AddBell()->m_apSounds.front());
    for (CKSound* pSong : m_rShop.m_Sounds.AddLark()->m_apSounds)
        pSounds->m_apSounds.push_back(pSong);
}

// On either side of Pell, so that all three are seen.
void BellScene::PlaceFriends()
{
    constexpr CKVector2 k_avPlaces[] = {{-1.5f, 0.7f}, {1.6f, 0.4f}};
    for (std::size_t i = 0; i < std::size(k_avPlaces); ++i)
    {
        auto& rLeap = AddLeap(*m_apTeam[i],
                              Drop(m_Foot.At(k_avPlaces[i].x, k_avPlaces[i].y)).Facing(m_Foot.At(0, 0.6f).m_vPoint));
        m_Scene.Begin({rLeap});
        m_Scene.Then(rLeap, {AddClip(*m_apTeam[i], k_HeroStands, k_Loop)});
    }
}

void BellScene::PlaceTeam(Node& a_rWhen, const std::array<CKVector2, 3>& a_ravPlaces)
{
    for (std::size_t i = 0; i < m_apTeam.size(); ++i)
    {
        auto& rLeap = AddLeap(*m_apTeam[i], Drop(m_Foot.At(a_ravPlaces[i].x, a_ravPlaces[i].y)));
        m_Scene.Then(a_rWhen, {rLeap});
        m_Scene.Then(rLeap, {AddClip(*m_apTeam[i], k_HeroStands, k_Loop)});
    }
}

// Whoever was strolling about the square comes to listen, and is in nobody's way.
void BellScene::AddAudience()
{
    constexpr CKVector2 k_avPlaces[] = {{-2.4f, 10.5f}, {2.3f, 10.8f}, {-1.2f, 11.5f}, {1.1f, 11.7f}, {-3.4f, 11.8f}};
    std::size_t count = 0;
    for (CKHkBase* pActor : m_rLevel.m_pActors->GetMemberList())
        if (IsA<CKHkShowWalker>(pActor) && count < std::size(k_avPlaces))
        {
            const CKVector2 vPlace = k_avPlaces[count++];
            CKCinematicSceneData& rVillager =
                AddFigure(static_cast<CAnimatedNode&>(*pActor->m_pNode), {figure::MakeIdle(), figure::MakeCheer()});
            auto& rLeap = AddLeap(rVillager, Drop(m_Tower.At(vPlace.x, vPlace.y)).Facing(m_Foot.m_vPoint));
            m_Scene.Begin({rLeap});
            m_Scene.Then(rLeap, {AddClip(rVillager, k_Listens, k_Loop)});
            m_apVillagers.push_back(&rVillager);
        }
}

// It waits inside the tower.
CKAttachObjectsCinematicBloc& BellScene::AddHammer()
{
    constexpr f32 k_fSize = 0.55f;
    Model hammer;
    hammer.Add(MakeHammer(), Place().GetMatrix(k_fSize));
    auto& rCarry = m_Scene.Add<CKAttachObjectsCinematicBloc>(&m_rPell);
    rCarry.m_pNode = m_rShop.m_Stage.AddMovable(std::move(hammer), *m_rLevel.m_pSceneRoot, m_Tower);
    rCarry.m_bToBone = rCarry.m_bRestoresPlace = true;
    rCarry.m_ui32Bone = figure::k_RightHand;
    return rCarry;
}

// It swings from the first stroke until it has come to rest, however the scene ends.
CKCinematicSceneData& BellScene::AddBell()
{
    constexpr f32 k_fSwing = 20.0f, k_fSeconds = 6.0f * k_fBetweenStrokes;
    constexpr u32 k_ui32Steps = 180;
    const CKVector3 vYoke = m_Tower.ToWorld({0, k_fBellYoke, 0});
    CAnimatedNode* pBell = m_rShop.m_Stage.AddJointed(
        {Model(), MakeBell()}, m_rShop.m_Stage.GetLastingRootAround(vYoke), {vYoke, m_Tower.m_fHeading});
    const auto move = [](f32 a_fDegrees)
    {
        gfx::Clip clip;
        clip.m_fDuration = k_fSeconds;
        clip.m_fRadius = 2.5f;
        clip.m_aTracks.resize(2);
        for (u32 step = 0; step <= k_ui32Steps; ++step)
        {
            const f32 phase = f32(step) / f32(k_ui32Steps), rest = 1.0f - phase;
            gfx::KeyFrame pose;
            QuatFromEulerDegrees(pose.rotation, {0, 0, -a_fDegrees * rest * rest * std::sin(k_fTwoPi * 6.0f * phase)});
            clip.m_aTracks[0].push_back({phase * k_fSeconds, {}});
            clip.m_aTracks[1].push_back({phase * k_fSeconds, pose});
        }
        return clip;
    };
    auto& rHangs = *m_rLevel.AddActor<CKHkShowGait>();
    rHangs.m_pNode = pBell;
    rHangs.m_pClips = AddDictionary(m_rLevel, std::vector(4, move(0.0f)));
    return AddFigure(*pBell, {move(k_fSwing)});
}

// What is heard is seen, too: a ring that grows with each stroke.
SceneDraft::Node& BellScene::AddRing()
{
    auto pRing = std::make_unique<gfx::Emitter>(1);
    pRing->m_i32PerEmission = 1;
    pRing->m_fLife = 1.3f;
    pRing->m_StartColour = {1.0f, 0.93f, 0.6f, 0.9f};
    pRing->m_EndColour = {1.0f, 0.93f, 0.6f, 0.0f};
    pRing->m_Sizes = {{1.2f, 1.2f}, {}, {6.5f, 6.5f}, {}};
    const gfx::Image ring = Paint(2 * k_i32SpriteSize,
                                  [](i32 x, i32 y)
                                  {
                                      const f32 nearness = GetNearness(x, y, 2 * k_i32SpriteSize);
                                      return GetWhite(Ease(0.0f, 0.06f, nearness) * Ease(0.16f, 0.06f, nearness));
                                  });
    return AddBurst(m_Tower.ToWorld({-0.25f, k_fBellHeight + 0.2f, 1.0f}), std::move(pRing),
                    m_rLevel.AddTexture("ring of a bell", ring));
}

// From the rail beside the bell, with his face to the view.
SceneDraft::Node& BellScene::AddStroke(Node& a_rWhen)
{
    constexpr f32 k_fRail = k_fBellHeight - 0.54f;
    const Place eye = {m_Tower.ToWorld({-1.3f, k_fRail + 1.1f, 5.4f})}, bell = {m_Tower.ToWorld({0.55f, k_fRail, 0})};
    const Place rail = {m_Tower.ToWorld({1.55f, k_fRail, 0.1f}), m_Tower.m_fHeading};
    auto& rView = AddView(AddCamera(eye, 0.0f, bell, 0.75f, 38.0f), 0.0f);
    auto& rLeap = AddLeap(m_rPell, rail);
    auto &rWindsUp = AddClip(m_rPell, k_WindsUp, k_ToEnd), &rStrikes = AddClip(m_rPell, k_Strikes, k_ToEnd),
         &rDrawsBack = AddClip(m_rPell, k_DrawsBack, k_ToEnd);
    rStrikes.m_fBlendTime = rDrawsBack.m_fBlendTime = 0.0f;
    auto &rAims = AddPause(1.0f), &rSecond = AddPause(k_fBetweenStrokes), &rLooks = AddPause(2.0f * k_fBetweenStrokes);
    auto& rStands = AddClip(m_rPell, k_HeroStands, k_Loop);
    auto& rSwings = AddClip(AddBell(), 0, k_ToEnd);
    rSwings.m_fBlendTime = 0.0f;
    m_Scene.Then(a_rWhen, {rView, rLeap});
    m_Scene.Then(rLeap, {rStands, rAims});
    m_Scene.Then(rAims, {rWindsUp});
    m_Scene.Then(rWindsUp, {rStrikes});
    m_Scene.Then(rStrikes, {AddSound(m_rPell, k_Bell), rSwings, AddRing(), rDrawsBack, rSecond, rLooks});
    m_Scene.Then(rSecond, {AddRing()});
    m_Scene.Then(rDrawsBack, {rStands});
    m_Scene.Stop(rLooks, {rView});
    return rLooks;
}

// Over the square, where the lamps light up and everybody cheers.
SceneDraft::Node& BellScene::AddNightfall(Node& a_rWhen)
{
    auto& rFalls = m_Scene.Add<CKStartEventCinematicBloc>();
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(rFalls.m_Events).Send(m_rEvening, k_MsgSwitchOn);
    const Place square = Drop(GetValley(k_Village).At(-6, 3));
    auto& rView = AddView(AddCamera(Drop(m_Tower.At(3.5f, 5.0f)), 6.5f, square, 1.8f, 60.0f), 0.0f);
    auto& rPause = AddPause(4.6f);
    m_Scene.Then(a_rWhen, {rFalls, rView, rPause});
    for (CKCinematicSceneData* pVillager : m_apVillagers)
        m_Scene.Then(a_rWhen, {AddClip(*pVillager, k_Cheers, k_Loop)});
    m_Scene.Stop(rPause, {rView});
    return rPause;
}

// The three before the tower, side by side.
SceneDraft::Node& BellScene::AddPraise(Node& a_rWhen)
{
    PlaceTeam(a_rWhen, {{{-0.75f, 1.2f}, {1.65f, 1.2f}, {0.45f, 1.6f}}});
    auto& rView =
        AddView(AddCamera(Drop(m_Foot.At(1.5f, 5.9f)), 1.2f, Drop(m_Foot.At(0.45f, 1.2f)), 0.95f, 60.0f), 0.0f);
    auto& rWords = AddWords(AddEveningCall(m_rLevel.m_Speech));
    m_Scene.Then(a_rWhen, {rView, rWords});
    m_Scene.Stop(rWords, {rView});
    return rWords;
}

// They look out over the evening, so far from the tower that the view has room behind them later. Larks sing, rockets
// rise behind the roofs, and the story says goodbye.
void BellScene::AddFarewell(Node& a_rWhen)
{
    const RocketScene::Rocket aRockets[] = {{Drop(m_Tower.At(-5.0f, 33.0f)).m_vPoint, 12.5f, {1.0f, 0.62f, 0.2f, 1.0f}},
                                            {Drop(m_Tower.At(6.0f, 35.0f)).m_vPoint, 13.5f, {0.5f, 0.75f, 1.0f, 1.0f}},
                                            {Drop(m_Tower.At(0.5f, 32.0f)).m_vPoint, 14.0f, {1.0f, 0.4f, 0.5f, 1.0f}},
                                            {Drop(m_Tower.At(-9.0f, 35.0f)).m_vPoint, 13.5f, {0.6f, 1.0f, 0.55f, 1.0f}},
                                            {Drop(m_Tower.At(9.0f, 33.0f)).m_vPoint, 12.5f, {1.0f, 0.8f, 0.4f, 1.0f}}};
    auto& rTitle = m_Scene.Add<CKStartEventCinematicBloc>();
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(rTitle.m_Events).Send(m_rTitle, k_MsgSwitchOn);
    auto& rView =
        AddView(AddCamera(Drop(m_Foot.At(0.3f, 0.1f)), 2.2f, Drop(m_Foot.At(0.3f, 13.3f)), 2.9f, 76.0f), 0.0f);
    PlaceTeam(a_rWhen, {{{-0.9f, 5.3f}, {1.5f, 5.4f}, {0.3f, 5.7f}}});
    auto &rLooks = AddPause(1.0f), &rEnd = AddPause(m_rTitle.m_fSeconds + 1.0f);
    m_Scene.Then(a_rWhen, {rView, rLooks, rEnd});
    for (i32 song = 0; song < 3; ++song)
    {
        auto& rWaits = AddPause(0.4f + 2.1f * f32(song));
        m_Scene.Then(a_rWhen, {rWaits});
        m_Scene.Then(rWaits, {AddSound(*m_apTeam[std::size_t(song)], k_Larks + song)});
    }
    m_Scene.Then(rLooks, {rTitle});
    m_bShinesAtNight = true;
    Node* pNext = &rLooks;
    for (const Rocket& rRocket : aRockets)
        pNext = &AddRocket(rRocket, m_rPell, *pNext);
    m_Scene.End(rEnd);
}

CKCinematicScene& BellScene::Make()
{
    AddSounds();
    PlaceFriends();
    AddAudience();
    auto& rLeap = AddLeap(m_rPell, m_Foot);
    auto& rWords = AddWords(AddStrikersWords(m_rLevel.m_Speech));
    auto& rStands = AddClip(m_rPell, k_HeroStands, k_Loop);
    auto& rView = AddView(AddCamera(Drop(m_Foot.At(0.7f, 5.0f)), 1.3f, m_Foot, 1.05f, 50.0f), 0.0f);
    m_Scene.Begin({rLeap, rView, rWords, AddHammer()});
    m_Scene.Then(rLeap, {rStands});
    m_Scene.Stop(rWords, {rView, rStands});
    AddFarewell(AddPraise(AddNightfall(AddStroke(rWords))));
    m_Scene.SlideBars(0.4f);
    return m_Scene.m_rScene;
}

// Whoever has heard the bell saves, and his game goes on there.
CKQ4GameSpawnPoint& AddEveningsStart(Workshop& a_rShop)
{
    constexpr u32 k_ui32Start = 7; // for saved games: it never changes
    const Place spot = a_rShop.m_Stage.m_Land.Drop(GetBellTower().At(0.4f, 8.9f));
    return a_rShop.AddStart("evening", k_ui32Start, {u"The evening", u"Le soir"}, spot);
}

// Whoever stays in the village is told the way to the trials, until he has won enough of them. The timer runs while
// somebody is there.
CKTimeCounter& AddTrialsReminder(Workshop& a_rShop)
{
    constexpr f32 k_fPatience = 15.0f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKQ4GameManager& rGame = *rLevel.m_pGameManager;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter& rPatience = scripts.AddTimer(k_fPatience, 0);
    CKDetectorEvent& rInVillage = scripts.AddZone(GetVillageGrounds(a_rShop.m_Stage.m_Land));
    scripts.AddTrigger(rDomain).When(rInVillage.m_EnteredEvents).Send(rPatience, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain).When(rInVillage.m_ExitedEvents).Send(rPatience, CKCounterBase::k_MsgStopReset);
    ScriptTrigger hint = scripts.AddTrigger(rDomain);
    KeepOutOfScenes(a_rShop, hint);
    hint.When(rPatience.m_PeriodEvents)
        .If(GetStoryTask(rLevel, k_EveningBell), CKGameModule::k_ui32IsDone)
        .If(GetWayToHill(rLevel), CKGameModule::k_ui32IsDone)
        .If(rGame, k_ui32IsEventWon, CKComparator::k_Equal, false, k_ui32LastTrial)
        .Send(*AddTrialsHint(rLevel.m_Speech), CKSekens::k_MessagePlay);
    return rPatience;
}
} // namespace

CKHkShowTitle& AddLastTitle(Workshop& a_rShop, const Words& a_raTitle, const Words& a_raOutlook)
{
    constexpr CKColour k_Gilt = {255, 216, 120, 255}, k_Chalk = {255, 248, 232, 255};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    const auto addLine = [&](f32 a_fHeight, f32 a_fSize, i32 a_i32Font, CKColour a_Colour)
    {
        CText2d* pText = Screens::MakeText(rLevel, a_fSize, {1.6f, 0.2f}, a_Colour, a_i32Font);
        pText->m_vPosition = {0.5f, a_fHeight};
        return pText;
    };
    auto& rTitle = *rLevel.AddActor<CKHkShowTitle>();
    rTitle.m_apLines = {addLine(0.7f, 1.15f, MenuFonts::k_Title, k_Gilt),
                        addLine(0.6f, 0.6f, MenuFonts::k_Outlined, k_Chalk),
                        addLine(0.53f, 0.55f, MenuFonts::k_Outlined, k_Gilt)};
    rTitle.m_pTexts = a_rShop.m_rWorld.AddTexts(
        rLevel, {a_raTitle, a_raOutlook, {u"Larks", u"Alouettes"}, {u"Pennies", u"Sous"}}); // by CKHkShowTitle::Text
    return rTitle;
}

// From the last piece on, until it rings: where the road to the village leaves the lake, and before the tower's door.
static void LeadToTower(Workshop& a_rShop, ScriptTrigger& a_rRings)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    const Road& rRoad = GetRoad();
    Scripts scripts(rLevel);
    ScriptTrigger leads = scripts.AddTrigger(scripts.AddDomain());
    for (const StoryTask eTask : {k_HammerHead, k_HammerShaft, k_HammerRibbon})
        leads.If(GetStoryTask(rLevel, eTask), CKGameModule::k_ui32IsDone);
    leads.If(GetStoryTask(rLevel, k_EveningBell), CKGameModule::k_ui32IsDone, false);
    for (const Place& rFoot : {rRoad.At(rRoad.FindAlong(k_Lakeside, 28.0f)), GetBellTower().At(0, 3.5f)})
    {
        CKHkShowMover& rBeam = AddBeam(rLevel, a_rShop.m_Stage.m_Land.Drop(rFoot).m_vPoint);
        leads.Send(rBeam, k_MsgSwitchOn);
        a_rRings.Send(rBeam, k_MsgSwitchOff);
    }
}

void AddEveningBell(Workshop& a_rShop)
{
    constexpr u32 k_ui32Enabled = 1;
    constexpr f32 k_fReach = 2.8f; // whoever only wants to buy something at the stall beside it doesn't ring
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKHkShowEvening& rEvening = AddEvening(a_rShop);
    AddLanterns(a_rShop);
    CKQ4GameModule& rTask = GetStoryTask(rLevel, k_EveningBell);
    rTask.m_aChanges.push_back({&rEvening, k_ui32Enabled, 0, 1});
    CKHkShowTitle& rTitle = AddLastTitle(a_rShop, {u"Evening has come", u"Le soir est venu"},
                                         {u"The nine trials will follow", u"Les neuf épreuves suivront"});
    CKCinematicScene& rScene = BellScene(a_rShop, rEvening, rTitle).Make();

    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    const CKVector3 vDoor = a_rShop.m_Stage.m_Land.Drop(GetBellTower().At(0, 3.5f)).m_vPoint;
    ScriptTrigger strike = scripts.AddTrigger(rDomain);
    strike.When(scripts.AddZone(CKSphere{vDoor, k_fReach}).m_EnteredEvents);
    for (const StoryTask eTask : {k_HammerHead, k_HammerShaft, k_HammerRibbon})
        strike.If(GetStoryTask(rLevel, eTask), CKGameModule::k_ui32IsDone);
    strike.Send(*rLevel.GetService<CKSrvSekensor>(), CKSrvSekensor::k_MessageStop)
        .Send(rScene, CKCinematicScene::k_MessageStart);
    // However it ends, the bell has rung.
    CKTimeCounter& rBreath = scripts.AddTimer(1.2f); // the heroes are back
    ScriptTrigger rings = scripts.AddTrigger(rDomain);
    LeadToTower(a_rShop, rings);
    rings.When(rScene.m_EndEvents)
        .Send(rEvening, k_MsgSwitchOn)
        .Send(rTitle, k_MsgSwitchOn)
        .Send(rBreath, CKCounterBase::k_MsgRunReset)
        .Send(*AddEveningOutlook(rLevel.m_Speech), CKSekens::k_MessagePlay) // before the villagers do
        .Send(rTask, CKGameModule::k_SetDone, true);
    scripts.AddTrigger(scripts.AddDomain())
        .When(rBreath.m_EndEvents)
        .Send(AddEveningsStart(a_rShop), CKGameSpawnPoint::k_MakeCurrent)
        .Send(GetSaver(rLevel), k_MsgSwitchOn, true)
        .Send(AddTrialsReminder(a_rShop), CKCounterBase::k_MsgRunReset);
}
