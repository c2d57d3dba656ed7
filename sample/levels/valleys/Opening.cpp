// The scene with which the story begins: the bell hasn't rung, and somebody misses his hammer.

#include "authoring/Scripts.h"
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
    void AddFriend(u32 a_ui32Slot, const Place& a_rBesidePell, Node& a_rComes, Node& a_rGoes);

    const Place m_Tower = Drop(GetBellTower());
    const Place m_Pell = Drop(m_Tower.At(0.4f, 3.6f));
};

// The crier, from the square.
void Opening::AddCall(CKSekensorCinematicBloc& a_rCall)
{
    const Place crier = Drop(GetRoad().Beside(GetRoad().FindAlong(k_Village, 7.0f), 3.0f).At(0, 0, 55));
    auto& rView = AddView(AddCamera(Drop(crier.At(1.2f, 5.2f)), 1.7f, crier, 1.7f, 44.0f), 0.0f);
    m_Scene.Begin({rView, a_rCall});
    m_Scene.Stop(a_rCall, {rView});
}

// He waits out of sight, comes when Pell needs him, and turns to where they have to go.
void Opening::AddFriend(u32 a_ui32Slot, const Place& a_rBesidePell, Node& a_rComes, Node& a_rGoes)
{
    const CKVector3 vLane = GetRoad().At(Lane().m_fMouth).m_vPoint;
    CKCinematicSceneData& rFriend = AddHero(a_ui32Slot);
    const Place goal = Drop(a_rBesidePell).Facing(m_Pell.m_vPoint);
    auto& rWaits = AddLeap(rFriend, Drop(a_rBesidePell.At(0, 7.0f)).Facing(m_Pell.m_vPoint));
    auto& rComes = AddWalk(rFriend, goal, 5.0f, k_HeroRuns);
    auto& rTurns = AddWalk(rFriend, goal.Facing(vLane), 1.0f, k_HeroStands);
    auto& rStands = AddClip(rFriend, k_HeroStands, k_Loop);
    m_Scene.Begin({rWaits});
    m_Scene.Then(a_rComes, {rComes});
    m_Scene.Then(rComes, {rStands});
    m_Scene.Then(a_rGoes, {rTurns});
    m_Scene.Then(rTurns, {rStands});
}

CKCinematicScene& Opening::Make()
{
    auto &rCall = AddWords(AddOpeningCall(m_rLevel.m_Speech)), &rTalk = AddWords(AddOpeningTalk(m_rLevel.m_Speech)),
         &rOffer = AddWords(AddOpeningOffer(m_rLevel.m_Speech));
    AddCall(rCall);
    CKCinematicSceneData& rPell = AddHero(2, {figure::MakeEmptyHand(figure::k_Puppet)});
    auto& rLeap = AddLeap(rPell, m_Pell);
    m_Scene.Begin({rLeap});
    m_Scene.Then(rLeap, {AddClip(rPell, k_MissesHammer, k_Loop)});
    AddFriend(0, m_Pell.At(-1.5f, 0.7f), rCall, rTalk);
    AddFriend(1, m_Pell.At(1.6f, 0.4f), rCall, rTalk);

    auto& rTower = AddView(AddCamera(Drop(m_Pell.At(0.7f, 5.0f)), 1.3f, m_Pell, 0.95f, 46.0f), 0.0f);
    m_Scene.Then(rCall, {rTalk, rTower});
    m_Scene.Then(rTalk, {rOffer});
    m_Scene.End(rOffer);

    m_Scene.SlideBars(0.4f);
    CKCinematicScene& rScene = m_Scene.m_rScene;
    rScene.m_ui32Sector = u32(Stage::GetSectorNumber(k_Village));
    return rScene;
}
} // namespace

void AddOpening(Workshop& a_rShop)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKCinematicScene& rScene = Opening(a_rShop).Make();
    CKQ4GameModule& rTask = GetStoryTask(rLevel, k_Opening);
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    for (CKHkBase* pActor : rLevel.m_pActors->GetMemberList())
        if (auto* pTour = CastTo<CKHkShowTour>(pActor))
            scripts.AddTrigger(rDomain).When(pTour->m_PlayerEvents).Send(rScene, CKCinematicScene::k_MessageStart);
    scripts.AddTrigger(rDomain).When(rScene.m_EndEvents).Send(rTask, CKGameModule::k_SetDone, true);
}
