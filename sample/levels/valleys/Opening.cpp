// The scene with which the story begins: the bell hasn't rung, and somebody misses his hammer.

#include "authoring/Scripts.h"
#include "game/CKGameMessages.h"
#include "sample/figures/HeroClips.h"
#include "sample/levels/ActedScene.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPathFindingCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"
#include "showcase/CKHkShowTour.h"

namespace
{
using enum CKPlayAnimCinematicBloc::Mode;

class Opening : ActedScene
{
public:
    explicit Opening(Workshop& a_rShop) : ActedScene(a_rShop) {}

    CKCinematicScene& Make();

private:
    enum PellClip : i32
    {
        k_MissesHammer,
    };

    void AddCall(CKSekensorCinematicBloc& a_rCall);
    void AddFriend(u32 a_ui32Slot, const Place& a_rBesidePell, Node& a_rComes);
    void ShowTheWay(Node& a_rTalked);

    const Place m_Tower = Drop(GetBellTower());
    const Place m_Pell = Drop(m_Tower.At(0.4f, 3.6f));
    std::array<CKCinematicSceneData*, 3> m_apTeam = {}; // by slot
};

// The crier, from the square.
void Opening::AddCall(CKSekensorCinematicBloc& a_rCall)
{
    const Place crier = Drop(GetRoad().Beside(GetRoad().FindAlong(k_Village, 7.0f), 3.0f).At(0, 0, 55));
    auto& rView = AddView(AddCamera(Drop(crier.At(1.2f, 5.2f)), 1.7f, crier, 1.7f, 44.0f), 0.0f);
    m_Scene.Begin({rView, a_rCall});
    m_Scene.Stop(a_rCall, {rView});
}

// He waits out of sight, and comes when Pell needs him: from his own side, or he would run into the view.
void Opening::AddFriend(u32 a_ui32Slot, const Place& a_rBesidePell, Node& a_rComes)
{
    CKCinematicSceneData& rFriend = *(m_apTeam[a_ui32Slot] = &AddHero(a_ui32Slot));
    const Place goal = Drop(a_rBesidePell).Facing(m_Pell.m_vPoint);
    const f32 aside = a_ui32Slot == 0 ? -2.0f : 2.0f;
    auto& rWaits = AddLeap(rFriend, Drop(a_rBesidePell.At(0, 7.0f)));
    auto& rNears = AddLeap(rFriend, Drop(a_rBesidePell.At(aside, 1.2f)).Facing(goal.m_vPoint));
    auto& rComes = AddWalk(rFriend, goal, 5.0f, k_HeroRuns);
    m_Scene.Begin({rWaits});
    m_Scene.Then(a_rComes, {rNears});
    m_Scene.Then(rNears, {rComes});
    m_Scene.Then(rComes, {AddClip(rFriend, k_HeroStands, k_Loop)});
}

// They stand before the lane as the player sees them from then on.
void Opening::ShowTheWay(Node& a_rTalked)
{
    constexpr f32 k_fBeforeLane = 3.8f, k_afAside[] = {0.0f, -1.7f, 1.7f};
    const Lane lane;
    const Place start = Drop(lane.At(-k_fBeforeLane)).Facing(lane.At(0.6f * Lane::k_fLength).m_vPoint);
    for (std::size_t i = 0; i < m_apTeam.size(); ++i)
        m_Scene.Then(a_rTalked, {AddLeap(*m_apTeam[i], Drop(start.At(k_afAside[i], i == 0 ? 0.0f : 0.4f)))});
    auto& rView = AddView(AddCamera(start.At(0, -6.0f), 2.5f, start, 2.2f, 66.0f), 0.0f);
    auto& rWay = AddWords(AddOpeningWay(m_rLevel.m_Speech));
    m_Scene.Then(a_rTalked, {rView, rWay});
    m_Scene.End(rWay);
}

CKCinematicScene& Opening::Make()
{
    auto &rCall = AddWords(AddOpeningCall(m_rLevel.m_Speech)), &rTalk = AddWords(AddOpeningTalk(m_rLevel.m_Speech)),
         &rOffer = AddWords(AddOpeningOffer(m_rLevel.m_Speech));
    AddCall(rCall);
    CKCinematicSceneData& rPell = *(m_apTeam[2] = &AddHero(2, {figure::MakeEmptyHand(figure::k_Puppet)}));
    auto& rLeap = AddLeap(rPell, m_Pell);
    m_Scene.Begin({rLeap});
    m_Scene.Then(rLeap, {AddClip(rPell, k_MissesHammer, k_Loop)});
    AddFriend(0, m_Pell.At(-1.5f, 0.7f), rCall);
    AddFriend(1, m_Pell.At(1.6f, 0.4f), rCall);

    auto& rTower = AddView(AddCamera(Drop(m_Pell.At(0.7f, 5.0f)), 1.3f, m_Pell, 1.05f, 50.0f), 0.0f);
    m_Scene.Then(rCall, {rTalk, rTower});
    m_Scene.Then(rTalk, {rOffer});
    ShowTheWay(rOffer);

    m_Scene.SlideBars(0.4f);
    CKCinematicScene& rScene = m_Scene.m_rScene;
    rScene.m_ui32Sector = u32(Stage::GetSectorNumber(k_Village));
    return rScene;
}
} // namespace

void AddOpening(Workshop& a_rShop)
{
    const Lane lane;
    constexpr f32 k_fBefore = 5.0f, k_fBehind = 6.0f; // the lane's mouth; farther on, people talk at the gate
    PutPennyTrail(a_rShop.m_Stage, lane.m_fMouth - k_fBefore, lane.m_fMouth + k_fBehind, 2.1f);
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKCinematicScene& rScene = Opening(a_rShop).Make();
    CKQ4GameModule& rTask = GetStoryTask(rLevel, k_Opening);
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    scripts.AddTrigger(rDomain).When(FindTour(rLevel)->m_PlayerEvents).Send(rScene, CKCinematicScene::k_MessageStart);
    scripts.AddTrigger(rDomain)
        .When(rScene.m_EndEvents)
        .Send(rTask, CKGameModule::k_SetDone, true)
        .Send(*rLevel.m_pGameManager, k_MsgTeachFirstMove);
}
