// The feast on the square: whoever has won the last trial is carried round the fountain, under fireworks.

#include "authoring/Scripts.h"
#include "levelobjects/CKGrpBonusPool.h"
#include "levelobjects/CKHkParticlesSequencer.h"
#include "render/CKFlaggedPath.h"
#include "render/CKLine.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroLooks.h"
#include "sample/figures/HeroMotion.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/RocketScene.h"
#include "sample/levels/SaveLamp.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Palette.h"
#include "sample/props/StarRockets.h"
#include "sample/sound/OrganSounds.h"
#include "script/cinematics/CKAttachObjectsCinematicBloc.h"
#include "script/cinematics/CKFlaggedPathCinematicBloc.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"
#include "showcase/CKHkShowTalker.h"
#include "showcase/CKHkShowTitle.h"
#include "showcase/CKHkShowWalker.h"

namespace
{
using enum CKPlayAnimCinematicBloc::Mode;

constexpr u32 k_ui32Pomfret = 8;
constexpr f32 k_fBasket = 1.78f; // above the ground: he carries it on his head
constexpr f32 k_fRound = 4.85f;  // about the fountain
constexpr f32 k_fSpeed = figure::k_fRunStride / figure::k_fStrideSeconds;

// Runs, and holds with both hands what he has on his head.
gfx::Clip MakeCarrying()
{
    using namespace figure;
    gfx::Clip run = MakeRun();
    const gfx::Clip raised = Move(k_fStrideSeconds,
                                  [](f32)
                                  {
                                      const ArmStance up = {{-160.0f, 0, 22.0f}, 24.0f};
                                      return Stance{.m_LeftArm = up, .m_RightArm = up};
                                  });
    for (const Bone eBone : {k_LeftArm, k_LeftForearm, k_LeftHand, k_Load, k_RightArm, k_RightForearm, k_RightHand})
        run.m_aTracks[eBone] = raised.m_aTracks[eBone];
    return run;
}

Model MakeBasket()
{
    constexpr f32 k_fBrim = 0.5f;
    Model basket;
    basket.AddTurned(k_Planks, {}, {{0, 0}, {0.55f, 0}, {0.78f, k_fBrim}, {0.72f, k_fBrim}, {0.5f, 0.06f}, {0, 0.06f}},
                     14);
    basket.AddTurned(k_Gold, {0, k_fBrim - 0.06f, 0}, {{0.77f, 0}, {0.83f, 0.05f}, {0.77f, 0.1f}}, 14);
    return basket;
}

class Feast : RocketScene
{
public:
    explicit Feast(Workshop& a_rShop) : RocketScene(a_rShop) {}

    CKCinematicScene& Make(CKHkParticlesSequencer& a_rRockets);

private:
    enum Clip : i32
    {
        k_Stands,
        k_Cheers,
        k_Carries,
    };

    CKCinematicSceneData& AddTeamMate(u32 a_ui32Slot);
    CKCinematicSceneData& AddPomfret();
    Place GetHidden() const;
    void AddAudience();
    void LineUp(Node* a_pWhen); // null: with the scene
    CKFlaggedPathCinematicBloc& AddRound(CKCinematicSceneData& a_rWho, f32 a_fOutside, f32 a_fHeight, Clip a_eClip);
    Node& AddRide(Node& a_rWhen);
    void AddBangs(Node& a_rWhen);
    Node& AddEndTitle();

    const Place m_Fountain = Drop(GetSquare());
    const Place m_Line = Drop(m_Fountain.Around(180.0f, k_fRound).At(0, 0, 180.0f)); // looks away from the fountain
    std::array<CKCinematicSceneData*, 3> m_apTeam = {&AddTeamMate(0), &AddTeamMate(1), &AddTeamMate(2)};
    CKCinematicSceneData& m_rPomfret = AddPomfret();
};

CKCinematicSceneData& Feast::AddTeamMate(u32 a_ui32Slot)
{
    gfx::Clip stands = figure::MakeIdle(), cheers = figure::MakeCheer();
    for (gfx::Clip* pClip : {&stands, &cheers})
        figure::Fit(*pClip, figure::GetHeroLook(a_ui32Slot).m_Build);
    return AddHero(a_ui32Slot, {stands, cheers});
}

// So deep below the tower that no view looks there, and nothing of it is drawn before the scene.
Place Feast::GetHidden() const
{
    constexpr f32 k_fDeep = 500.0f;
    return {Drop(GetBellTower()).m_vPoint - k_vUpwards * k_fDeep};
}

CKCinematicSceneData& Feast::AddPomfret()
{
    CAnimatedNode& rPomfret = *m_rShop.m_Figures.Add(*m_rLevel.m_pSceneRoot, GetHidden().m_vPoint,
                                                     figure::GetEntrantLook(k_ui32Pomfret).m_Look);
    m_rShop.AddTalker(rPomfret, k_Pomfret);
    return AddFigure(rPomfret, {figure::MakeIdle(), figure::MakeCheer(), MakeCarrying()});
}

// Whoever was strolling about cheers from between the stalls.
void Feast::AddAudience()
{
    constexpr f32 k_afTurns[] = {4.0f, -34.0f, 40.0f, -72.0f}, k_fAway = 6.5f;
    std::size_t count = 0;
    for (CKHkBase* pActor : m_rLevel.m_pActors->GetMemberList())
        if (IsA<CKHkShowWalker>(pActor) && count < std::size(k_afTurns))
        {
            CKCinematicSceneData& rVillager =
                AddFigure(static_cast<CAnimatedNode&>(*pActor->m_pNode), {figure::MakeIdle(), figure::MakeCheer()});
            auto& rLeap = AddLeap(rVillager, Drop(m_Fountain.Around(k_afTurns[count++], k_fAway)));
            m_Scene.Begin({rLeap});
            m_Scene.Then(rLeap, {AddClip(rVillager, k_Cheers, k_Loop)});
        }
}

// Before the fountain, Pomfret beside the three.
void Feast::LineUp(Node* a_pWhen)
{
    const std::pair<CKCinematicSceneData*, Place> aPlaces[] = {{&m_rPomfret, m_Line.At(1.25f, 0.2f, -35.0f)},
                                                               {m_apTeam[0], m_Line.At(-0.35f, 0, 20.0f)},
                                                               {m_apTeam[1], m_Line.At(-1.35f, 0.1f, 25.0f)},
                                                               {m_apTeam[2], m_Line.At(0.4f, 0.1f, 15.0f)}};
    for (const auto& [pWho, place] : aPlaces)
    {
        auto& rLeap = AddLeap(*pWho, Drop(place));
        if (a_pWhen)
            m_Scene.Then(*a_pWhen, {rLeap});
        else
            m_Scene.Begin({rLeap});
        m_Scene.Then(rLeap, {AddClip(*pWho, k_Stands, k_Loop)});
    }
}

// Once round, as fast as everybody else who is so far outside or inside.
CKFlaggedPathCinematicBloc& Feast::AddRound(CKCinematicSceneData& a_rWho, f32 a_fOutside, f32 a_fHeight, Clip a_eClip)
{
    constexpr f32 k_fStep = 10.0f;
    const f32 radius = k_fRound + a_fOutside;
    std::vector<CKVector3> avPoints;
    for (f32 turn = 0.0f; turn <= 360.0f; turn += k_fStep)
    {
        avPoints.push_back(m_Fountain.Around(180.0f + turn, radius).m_vPoint);
        avPoints.back().y = Drop(m_Fountain.Around(180.0f + turn, k_fRound)).m_vPoint.y + a_fHeight;
    }
    auto* pLine = m_rLevel.New<CKLine>();
    pLine->SetPoints(std::move(avPoints));
    auto* pPath = m_rLevel.New<CKFlaggedPath>();
    pPath->m_pCurve = pLine;
    auto& rRound = m_Scene.Add<CKFlaggedPathCinematicBloc>(&a_rWho);
    rRound.m_pPath = pPath;
    rRound.m_ai32Animations.fill(a_eClip);
    rRound.m_fTravelSpeed = rRound.m_fArrivalSpeed = k_fSpeed * radius / k_fRound;
    rRound.m_fTurnSpeed = 8.0f;
    rRound.m_fBlendTime = 0.2f;
    rRound.m_ui32Flags |= CKFlaggedPathCinematicBloc::k_FacesAhead;
    return rRound;
}

// Pomfret with the two in a basket. Pell hops beside the fountain.
SceneDraft::Node& Feast::AddRide(Node& a_rWhen)
{
    constexpr f32 k_fAside = 0.3f, k_fFloor = 0.06f;
    auto& rRound = AddRound(m_rPomfret, 0.0f, 0.0f, k_Carries);
    auto& rBasket = m_Scene.Add<CKAttachObjectsCinematicBloc>(&m_rPomfret);
    rBasket.m_pNode = m_rShop.m_Stage.AddMovable(MakeBasket(), *m_rLevel.m_pSceneRoot, GetHidden());
    rBasket.m_vPosition = {0, k_fBasket, 0};
    rBasket.m_bRestoresPlace = true;
    auto& rHops = AddLeap(*m_apTeam[2], Drop(m_Fountain.Around(196.0f, 3.1f)).Facing(m_Line.m_vPoint));
    auto &rMounted = AddPause(0.0f), &rLanded = AddPause(0.0f); // the basket moves at once, figures a picture later
    m_Scene.Then(a_rWhen, {rRound, rMounted, rHops});
    m_Scene.Then(rMounted, {rBasket});
    m_Scene.Then(rHops, {AddClip(*m_apTeam[2], k_Cheers, k_Loop)});
    for (const u32 slot : {0, 1})
        m_Scene.Then(a_rWhen, {AddRound(*m_apTeam[slot], slot ? -k_fAside : k_fAside, k_fBasket + k_fFloor, k_Cheers)});
    m_Scene.Then(rRound, {rLanded});
    m_Scene.Stop(rLanded, {rBasket});
    return rRound;
}

// As long as the scene lasts.
void Feast::AddBangs(Node& a_rWhen)
{
    auto &rRises = AddPause(2.0f * k_fRocketBeat), &rBursts = AddPause(3.0f * k_fRocketBeat);
    m_Scene.Then(a_rWhen, {rRises});
    m_Scene.Then(rRises, {AddSound(m_rPomfret, k_RocketRises), rBursts});
    m_Scene.Then(rBursts, {AddSound(m_rPomfret, k_RocketBursts), rRises});
}

// In the sky, among the rockets.
SceneDraft::Node& Feast::AddEndTitle()
{
    CKHkShowTitle& rTitle = AddLastTitle(
        m_rShop, {u"The End", u"Fin"}, {u"The nine trials go on at the lake", u"Les neuf épreuves continuent au lac"});
    auto& rShows = m_Scene.Add<CKStartEventCinematicBloc>();
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(rShows.m_Events).Send(rTitle, k_MsgSwitchOn);
    return rShows;
}

CKCinematicScene& Feast::Make(CKHkParticlesSequencer& a_rRockets)
{
    m_Scene.m_rScene.m_pSounds = AddRocketSounds(m_rShop.m_Sounds);
    auto& rCall = AddWords(AddFeastCall(m_rLevel.m_Speech));
    auto& rThanks = AddWords(AddFeastThanks(m_rLevel.m_Speech));
    const Place group = m_Line.At(0, 0.2f), eye = Drop(m_Line.At(-0.2f, 5.2f));
    auto& rGroup = AddView(AddCamera(Drop(m_Line.At(-0.2f, 4.2f)), 1.5f, group, 0.95f, 62.0f), 0.0f);
    auto& rSquare = AddView(AddCamera(eye, 1.6f, Drop(m_Fountain), 3.2f, 82.0f), 0.0f);
    auto& rSky = AddView(AddCamera(eye, 0.8f, group, 1.8f, 74.0f), 0.0f);
    auto& rFires = m_Scene.Add<CKStartEventCinematicBloc>();
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(rFires.m_Events)
        .Send(a_rRockets, CKHkParticlesSequencer::k_MsgPlay, 1);

    AddAudience();
    LineUp(nullptr);
    m_Scene.Begin({rGroup, rCall});
    m_Scene.Then(rCall, {rSquare, rFires, AddWords(AddFeastRide(m_rLevel.m_Speech))});
    m_Scene.Stop(rCall, {rGroup});
    AddBangs(rCall);
    Node& rRound = AddRide(rCall);
    LineUp(&rRound);
    m_Scene.Then(rRound, {rSky, rThanks});
    m_Scene.Stop(rRound, {rSquare});
    auto& rLast = AddWords(AddLastWords(m_rLevel.m_Speech));
    m_Scene.Then(rThanks, {rLast, AddEndTitle()});
    auto& rRest = AddPause(1.5f);
    m_Scene.Then(rLast, {rRest});
    Node* pTurned = nullptr; // then the feast lies before them
    for (const auto& [slot, aside] : {std::pair(0u, -0.35f), {1u, -1.35f}, {2u, 0.4f}})
    {
        pTurned = &AddLeap(*m_apTeam[slot], Drop(m_Line.At(aside, 0.6f, 180.0f)));
        m_Scene.Then(rRest, {*pTurned});
    }
    m_Scene.End(*pTurned);
    m_Scene.SlideBars(0.4f);
    m_Scene.m_rScene.m_ui32Sector = u32(Stage::GetSectorNumber(k_Village));
    return m_Scene.m_rScene;
}

// Behind the roofs, as one sees them from the road.
CKHkParticlesSequencer& AddRockets(Workshop& a_rShop)
{
    constexpr struct
    {
        f32 m_fTurn, m_fRise;
        CKColourF m_Colour;
    } k_aRockets[] = {{-4.0f, 14.0f, {1.0f, 0.62f, 0.2f, 1.0f}},   {18.0f, 13.0f, {0.5f, 0.75f, 1.0f, 1.0f}},
                      {-24.0f, 13.0f, {1.0f, 0.4f, 0.5f, 1.0f}},   {8.0f, 15.0f, {0.6f, 1.0f, 0.55f, 1.0f}},
                      {-14.0f, 14.5f, {0.85f, 0.55f, 1.0f, 1.0f}}, {30.0f, 12.5f, {1.0f, 0.85f, 0.4f, 1.0f}}};
    constexpr f32 k_fAway = 21.0f, k_fSize = 3.0f;
    std::vector<StarRocket> aRockets;
    for (const auto& [turn, rise, colour] : k_aRockets)
        aRockets.push_back({a_rShop.m_Stage.m_Land.Drop(GetSquare().Around(turn, k_fAway)).m_vPoint, rise, colour});
    return AddStarRockets(a_rShop.m_rLevel, aRockets, k_fSize, true);
}
} // namespace

void AddFeast(Workshop& a_rShop)
{
    constexpr u32 k_ui32Start = 18; // for saved games: it never changes
    constexpr f32 k_fLastRockets = 9.0f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKHkParticlesSequencer& rRockets = AddRockets(a_rShop);
    CKCinematicScene& rScene = Feast(a_rShop).Make(rRockets);
    CKGrpBonusPool& rPennies =
        GetBonusPool(rLevel, CKQ4GameManager::k_Coin); // those round the fountain would hang there
    CKGameSpawnPoint& rEvening =
        **std::ranges::find(rLevel.m_pEntry->m_SpawnPoints, std::string_view("evening"), &CKGameSpawnPoint::m_sName);
    CKQ4GameSpawnPoint& rStart =
        a_rShop.AddStart("feast", k_ui32Start, {u"The feast", u"Le grand soir"}, GetSquare().Around(180.0f, k_fRound));
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter &rBreath = scripts.AddTimer(1.2f), &rLast = scripts.AddTimer(k_fLastRockets);
    scripts.AddTrigger(rDomain)
        .When(rStart.m_Events)
        .Send(rEvening, CKGameSpawnPoint::k_MakeCurrent) // nobody is carried twice
        .Send(rPennies, CKGrpBonusPool::k_MsgDisable, true)
        .Send(rScene, CKCinematicScene::k_MessageStart);
    scripts.AddTrigger(rDomain)
        .When(rScene.m_EndEvents)
        .When(rLevel.m_pGameManager->m_RestartEvents) // in the middle of it
        .Send(rPennies, CKGrpBonusPool::k_MsgDisable, false);
    scripts.AddTrigger(rDomain)
        .When(rScene.m_EndEvents)
        .Send(rBreath, CKCounterBase::k_MsgRunReset)
        .Send(rLast, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain)
        .When(rBreath.m_EndEvents)
        .Send(*AddWordsAfterFeast(rLevel.m_Speech), CKSekens::k_MessagePlay)
        .Send(rEvening, CKGameSpawnPoint::k_MakeCurrent)
        .Send(GetSaver(rLevel), k_MsgSwitchOn, true);
    scripts.AddTrigger(rDomain).When(rLast.m_EndEvents).Send(rRockets, CKHkParticlesSequencer::k_MsgStopAll);
}
