// The gate at the end of the lane. Its keeper opens it for whoever has pressed all plates, and makes a scene of it.

#include "authoring/Curves.h"
#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "camera/CKCameraPath.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "mechanisms/CKHkDoor.h"
#include "render/CKSpline4.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/ActedScene.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Furniture.h"
#include "sample/props/PlateGate.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKParticleCinematicBloc.h"
#include "script/cinematics/CKPathFindingCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"
#include "showcase/CKHkShowTalker.h"

namespace
{
using enum CKPlayAnimCinematicBloc::Mode;

class GateScene : ActedScene
{
public:
    GateScene(Workshop& a_rShop, const PlateGate& a_rGate) : ActedScene(a_rShop), m_rGate(a_rGate) {}

    CKCinematicScene& Make();

private:
    enum KeeperClip : i32
    {
        k_Stands,
        k_Walks,
        k_Tells,
    };

    CKCinematicSceneData& AddKeeper();
    void AddFriends();
    CKCameraTrackBase& AddFlight();
    CKParticleCinematicBloc& AddDust();
    Place Drop(f32 a_fIntoLane, f32 a_fAside = 0.0f) const
    {
        return m_rShop.m_Stage.m_Land.Drop(m_Lane.At(a_fIntoLane, a_fAside));
    }

    const PlateGate& m_rGate;
    const Lane m_Lane;
};

CKCinematicSceneData& GateScene::AddKeeper()
{
    figure::Look look = FigureMaker::GetLook(2);
    look.m_Tunic = {146, 58, 48, 255};
    look.m_Trim = {238, 200, 104, 255};
    look.m_eHead = figure::Head::Cap;
    const Place post = Drop(Lane::k_fLength - 3.0f, 1.5f).At(0, 0, 180);
    CAnimatedNode* pFigure = m_rShop.m_Figures.Add(m_rShop.m_Stage.GetSectorRoot(k_Village), post.m_vPoint, look);
    pFigure->SetRotation(k_vUpwards, post.m_fHeading);
    CKHkShowTalker& rTalker = *m_rShop.AddTalker(*pFigure, k_Dunstan);
    rTalker.m_fRadius = Lane::k_fLength + 1.0f;      // also to whoever runs on through the gate at once
    rTalker.m_aAdvice = {{m_rGate.m_pTask, nullptr}, // of the plates he only tells in the lane
                         {&GetStoryTask(m_rLevel, k_Brawl), AddKeepersWarning(m_rLevel.m_Speech)}};
    return AddFigure(*pFigure, {figure::MakeIdle(), figure::MakeWalk(), figure::MakeTelling()}); // by KeeperClip
}

// They come running past the view, wherever they have been, and line up along the wall: from either end of the lane
// nobody hides anybody, nor the gate.
void GateScene::AddFriends()
{
    const Place aPlaces[] = {Drop(5.5f, -2.1f), Drop(6.2f, -1.35f)};
    for (u32 i = 0; i < std::size(aPlaces); ++i)
    {
        CKCinematicSceneData& rFriend = AddHero(i + 1);
        auto& rLeap = AddLeap(rFriend, Drop(2.8f, -1.7f + 0.9f * f32(i)));
        auto& rComes = AddWalk(rFriend, aPlaces[i], 5.0f, k_HeroRuns);
        m_Scene.Begin({rLeap});
        m_Scene.Then(rLeap, {rComes});
        m_Scene.Then(rComes, {AddClip(rFriend, k_HeroStands, k_Loop)});
    }
}

// From the gate, with an eye on the hero. It keeps so far from the keeper that he has room in the picture.
CKCameraTrackBase& GateScene::AddFlight()
{
    const CKVector3 avWay[] = {Drop(11.8f, -1.3f).ToWorld({0, 1.9f, 0}), Drop(11.9f, -1.1f).ToWorld({0, 1.85f, 0}),
                               Drop(11.9f, -0.8f).ToWorld({0, 1.8f, 0}), Drop(11.8f, -0.6f).ToWorld({0, 1.8f, 0})};
    auto* pWay = m_rLevel.New<CKSpline4>();
    MakeCurve(*pWay, avWay);
    auto* pCamera = m_rLevel.New<CKCameraPath>();
    pCamera->m_pCurve = pWay;
    pCamera->m_fSpeed = 0.3f;
    pCamera->m_Lens = m_rShop.MakeLens(50.0f);
    return *pCamera;
}

// It has lain on the gate for long.
CKParticleCinematicBloc& GateScene::AddDust()
{
    auto& rDust = m_Scene.Add<CKParticleCinematicBloc>();
    rDust.m_ui32Flags |= CKParticleCinematicBloc::k_Timed;
    rDust.m_fDuration = 0.9f;
    for (const f32 side : {-1.2f, 1.2f})
    {
        auto pCloud = std::make_unique<gfx::Emitter>(90);
        pCloud->m_i32PerEmission = 4;
        pCloud->m_fEmissionGap = 0.04f;
        pCloud->m_vBox = {2.2f, 0.3f, 0.6f};
        pCloud->m_fLife = 1.5f;
        pCloud->m_fLifeVariation = 0.5f;
        pCloud->m_fSpeed = 0.9f;
        pCloud->m_fSpeedVariation = 0.5f;
        pCloud->m_vDirectionVariation = {0.9f, 0.0f, 0.9f};
        pCloud->m_StartColour = {0.93f, 0.86f, 0.72f, 0.5f};
        pCloud->m_EndColour = {0.96f, 0.91f, 0.8f, 0.0f};
        pCloud->m_Sizes = {{0.35f, 0.35f}, {0.1f, 0.1f}, {1.5f, 1.5f}, {0.4f, 0.4f}};
        const CKVector3 vPlace = Drop(Lane::k_fLength - 1.0f, side).ToWorld({0, 0.2f, 0});
        rDust.m_apParticles.push_back(AddParticlesNode(m_rLevel, m_rShop.m_Stage.GetSectorRoot(k_Village), vPlace,
                                                       std::move(pCloud), m_rLevel.AddTexture("puff", PaintPuff())));
    }
    return rDust;
}

CKCinematicScene& GateScene::Make()
{
    CKCinematicSceneData &rKeeper = AddKeeper(), &rHero = AddHero(0);
    const Place keeper = Drop(7.4f, 0.6f), hero = Drop(6.3f, -0.5f);
    auto& rKeeperComes = AddWalk(rKeeper, keeper.Facing(hero.m_vPoint), 1.4f, k_Walks);
    auto& rHeroComes = AddWalk(rHero, hero.Facing(keeper.m_vPoint), 5.0f, k_HeroRuns);
    auto &rKeeperStands = AddClip(rKeeper, k_Stands, k_Loop), &rHeroStands = AddClip(rHero, k_HeroStands, k_Loop);
    auto& rMeeting = AddView(AddCamera(Drop(0.8f, 1.5f), 2.6f, Drop(7.5f, -0.5f), 0.6f), 0.0f);
    m_Scene.Begin({rKeeperComes, rHeroComes, rMeeting});
    m_Scene.Then(rKeeperComes, {rKeeperStands});
    m_Scene.Then(rHeroComes, {rHeroStands});
    AddFriends();

    auto& rKeeperTells = AddClip(rKeeper, k_Tells, k_ToEnd);
    auto& rTalk = AddWords(AddKeepersWords(m_rLevel.m_Speech));
    auto& rFlight = AddView(AddFlight(), 0.0f);
    rFlight.m_pActor = &rHero;
    SceneDraft::Node& rMet = m_Scene.WhenAll({rKeeperComes, rHeroComes});
    m_Scene.Then(rMet, {rKeeperTells, rTalk, rFlight});
    m_Scene.Stop(rMet, {rMeeting});
    m_Scene.Then(rKeeperTells, {rKeeperStands});

    const Place gate = Drop(Lane::k_fLength);
    auto& rHeroTurns = AddWalk(rHero, hero.Facing(gate.m_vPoint), 1.0f, k_HeroStands);
    m_Scene.Then(rHeroTurns, {rHeroStands});
    auto& rOpens = m_Scene.Add<CKStartEventCinematicBloc>();
    auto& rPraise = AddWords(AddGatePraise(m_rLevel.m_Speech));
    auto& rGate = AddView(AddCamera(Drop(-3.0f, 1.3f), 3.1f, Drop(Lane::k_fLength, -0.2f), 0.7f, 46.0f), 0.0f);
    rGate.m_ui32Flags |= CKManageCameraCinematicBloc::k_EndsWithTime;
    rGate.m_fDuration = 2.2f;
    CKCinematicSceneData& rLeaf = m_Scene.AddActor(*m_rGate.m_pDoor);
    rLeaf.m_ui8Flags = 0; // it has to move
    auto& rCreak = m_Scene.Add<CKPlaySoundCinematicBloc>(&rLeaf);
    rCreak.m_i32Sound = 0;
    m_Scene.m_rScene.m_pSounds = m_rShop.m_Sounds.AddCreak();
    m_Scene.Then(rTalk, {rOpens, rHeroTurns, rCreak, AddDust(), rGate, rPraise});
    m_Scene.Stop(rTalk, {rFlight});
    m_Scene.End(m_Scene.WhenAll({rGate, rPraise}));

    // However it ends, the gate is open.
    Scripts scripts(m_rLevel);
    ScriptTrigger open = scripts.AddTrigger(scripts.AddDomain());
    open.When(rOpens.m_Events).When(m_Scene.m_rScene.m_EndEvents).Send(*m_rGate.m_pDoor, CKHkDoor::k_MsgOpen);

    m_Scene.SlideBars(0.4f);
    CKCinematicScene& rScene = m_Scene.m_rScene;
    rScene.m_ui16State = CKCinematicScene::k_Once;
    return rScene;
}

// To nobody elsewhere: he wouldn't know what is meant, or comes from outside.
void TellOfPlates(Workshop& a_rShop, const PlateGate& a_rGate, const Lane& a_rLane)
{
    constexpr f32 k_fMiddle = 0.25f * Lane::k_fLength, k_fReach = 9.5f; // before the first plate, and not to the gate
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Scripts scripts(rLevel);
    CKDetectorEvent& rInLane =
        scripts.AddZone(CKSphere{a_rShop.m_Stage.m_Land.Drop(a_rLane.At(k_fMiddle)).m_vPoint, k_fReach});
    ScriptTrigger tells = scripts.AddTrigger(scripts.AddDomain(*rLevel.m_pGameStructure, *a_rGate.m_pTask));
    KeepOutOfScenes(a_rShop, tells);
    ScriptTrigger tooLate = a_rGate.m_TooLate;
    for (const auto& [pTrigger, pWords] :
         {std::pair{&tells, AddKeepersHint(rLevel.m_Speech)}, {&tooLate, AddGateHint(rLevel.m_Speech)}})
        pTrigger->If(rInLane, CKDetectorEvent::k_ui32IsOccupied).Send(*pWords, CKSekens::k_MessagePlay);
}

// Whoever has gone round the other way finds it shut, and the plates behind it: its keeper lets him in.
void LetInFromRoad(Workshop& a_rShop, const PlateGate& a_rGate, const Lane& a_rLane)
{
    constexpr f32 k_fReach = 3.5f, k_fBefore = k_fReach + 0.8f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Scripts scripts(rLevel);
    const CKVector3 vBefore = a_rShop.m_Stage.m_Land.Drop(a_rLane.At(Lane::k_fLength + k_fBefore)).m_vPoint;
    scripts.AddTrigger(scripts.AddDomain(*rLevel.m_pGameStructure, *a_rGate.m_pTask))
        .When(scripts.AddZone(CKSphere{vBefore, k_fReach}).m_EnteredEvents)
        .Send(*a_rGate.m_pDoor, CKHkDoor::k_MsgOpen)
        .Send(*a_rGate.m_pTask, CKGameModule::k_SetDone, true)
        .Send(*AddKeepersWelcome(rLevel.m_Speech), CKSekens::k_MessagePlay);
}
} // namespace

void AddLaneGate(Workshop& a_rShop)
{
    constexpr f32 k_fSeconds = 25.0f, k_fBehindPiers = 1.65f;
    const Lane lane;
    const Place aPlates[] = {lane.At(-3.0f), lane.At(1.5f), lane.At(6.0f)};
    const Gateway gateway = {lane.At(Lane::k_fLength).At(0, -1.0f), Lane::k_fGateWidth, k_fBehindPiers, 1.0f};
    PlateGate gate = AddPlateGate(a_rShop.m_rWorld, a_rShop.m_Stage, "lane gate", gateway, aPlates, k_fSeconds);
    gate.m_pDoor->m_pSounds = a_rShop.m_Sounds.AddDoor();
    gate.Answer(*AddPress(a_rShop.m_rLevel, a_rShop.m_Sounds));
    gate.m_Opens.Send(*a_rShop.m_rLevel.GetService<CKSrvSekensor>(), CKSrvSekensor::k_MessageStop)
        .Send(GateScene(a_rShop, gate).Make(), CKCinematicScene::k_MessageStart);
    CKSekens* pNews = AddGateNews(a_rShop.m_rLevel.m_Speech);
    for (ScriptTrigger& rPressed : gate.m_aPressed)
        rPressed.Send(*pNews, CKSekens::k_MessagePlay);
    TellOfPlates(a_rShop, gate, lane);
    LetInFromRoad(a_rShop, gate, lane);
    // The road bends behind the gate, and whoever runs straight on meets the slope.
    a_rShop.m_Stage.Put(MakeSignpost(), lane.At(Lane::k_fLength).At(-0.5f, 10.5f));
}
