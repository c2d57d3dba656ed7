// The evening bell: whoever brings all pieces of the hammer to the tower hears it, and evening falls.

#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "render/CSGRootNode.h"
#include "sample/levels/ActedScene.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Buildings.h"
#include "sample/props/Evening.h"
#include "sample/props/Hammer.h"
#include "script/cinematics/CKAttachObjectsCinematicBloc.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"
#include "showcase/CKHkShowEvening.h"

namespace
{
using enum CKPlayAnimCinematicBloc::Mode;

class BellScene : ActedScene
{
public:
    BellScene(Workshop& a_rShop, CKHkShowEvening& a_rEvening) : ActedScene(a_rShop), m_rEvening(a_rEvening) {}

    CKCinematicScene& Make();

private:
    enum HeroClip : i32
    {
        k_WindsUp = 51,
        k_Strikes = 52,
    };

    CKAttachObjectsCinematicBloc& AddHammer(CKCinematicSceneData& a_rPell);
    Node& AddStroke(CKCinematicSceneData& a_rPell, Node& a_rWhen);
    void AddNightfall(Node& a_rWhen);

    CKHkShowEvening& m_rEvening;
    const Place m_Tower = Drop(GetBellTower());
    const Place m_Foot = Drop(m_Tower.At(0, 3.6f));
};

// It waits inside the tower.
CKAttachObjectsCinematicBloc& BellScene::AddHammer(CKCinematicSceneData& a_rPell)
{
    constexpr f32 k_fSize = 0.55f;
    Model hammer;
    hammer.Add(MakeHammer(), Place().GetMatrix(k_fSize));
    auto& rCarry = m_Scene.Add<CKAttachObjectsCinematicBloc>(&a_rPell);
    rCarry.m_pNode = m_rShop.m_Stage.AddMovable(std::move(hammer), *m_rLevel.m_pSceneRoot, m_Tower);
    rCarry.m_bToBone = rCarry.m_bRestoresPlace = true;
    rCarry.m_ui32Bone = figure::k_RightHand;
    return rCarry;
}

// On the rail before the bell, seen from where the birds are.
SceneDraft::Node& BellScene::AddStroke(CKCinematicSceneData& a_rPell, Node& a_rWhen)
{
    constexpr f32 k_fRail = k_fBellHeight - 0.54f;
    const Place rail = {m_Tower.ToWorld({-0.1f, k_fRail, 1.7f}), m_Tower.m_fHeading + 155.0f};
    const Place eye = {m_Tower.ToWorld({-3.1f, k_fRail + 1.0f, 5.6f})}, bell = {m_Tower.ToWorld({0, k_fRail, 1.0f})};
    auto& rView = AddView(AddCamera(eye, 0.0f, bell, 0.6f, 38.0f), 0.0f);
    auto& rLeap = AddLeap(a_rPell, rail);
    auto &rWindsUp = AddClip(a_rPell, k_WindsUp, k_ToEnd), &rStrikes = AddClip(a_rPell, k_Strikes, k_ToEnd);
    auto &rAims = AddPause(0.9f), &rLooks = AddPause(1.9f);
    auto& rStands = AddClip(a_rPell, k_HeroStands, k_Loop);
    auto& rRings = m_Scene.Add<CKPlaySoundCinematicBloc>(&a_rPell);
    rRings.m_i32Sound = 0;
    m_Scene.m_rScene.m_pSounds = m_rShop.m_Sounds.AddBell();
    m_Scene.Then(a_rWhen, {rView, rLeap});
    m_Scene.Then(rLeap, {rStands, rAims});
    m_Scene.Then(rAims, {rWindsUp});
    m_Scene.Then(rWindsUp, {rStrikes});
    m_Scene.Then(rStrikes, {rRings, rLooks, rStands});
    m_Scene.Stop(rLooks, {rView});
    return rLooks;
}

// Over the square, where the lamps light up.
void BellScene::AddNightfall(Node& a_rWhen)
{
    auto& rFalls = m_Scene.Add<CKStartEventCinematicBloc>();
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(rFalls.m_Events).Send(m_rEvening, k_MsgSwitchOn);
    const Place square = Drop(GetValley(k_Village).At(-6, 3));
    auto& rView = AddView(AddCamera(Drop(m_Tower.At(3.5f, 5.0f)), 6.5f, square, 1.8f, 60.0f), 0.0f);
    auto& rPause = AddPause(3.2f);
    auto& rCall = AddWords(AddEveningCall(m_rLevel.m_Speech));
    m_Scene.Then(a_rWhen, {rFalls, rView, rPause});
    m_Scene.Then(rPause, {rCall});
    m_Scene.End(rCall);
}

CKCinematicScene& BellScene::Make()
{
    CKCinematicSceneData& rPell = AddHero(2);
    rPell.m_ui8Flags |= CKCinematicSceneData::k_KeepsTransform;
    auto& rLeap = AddLeap(rPell, m_Foot);
    auto& rWords = AddWords(AddStrikersWords(m_rLevel.m_Speech));
    auto& rStands = AddClip(rPell, k_HeroStands, k_Loop);
    auto& rView = AddView(AddCamera(Drop(m_Foot.At(1.2f, 3.4f)), 1.0f, m_Foot, 0.7f, 44.0f), 0.0f);
    m_Scene.Begin({rLeap, rView, rWords, AddHammer(rPell)});
    m_Scene.Then(rLeap, {rStands});
    m_Scene.Stop(rWords, {rView, rStands});
    AddNightfall(AddStroke(rPell, rWords));
    m_Scene.SlideBars(0.4f);
    return m_Scene.m_rScene;
}
} // namespace

void AddEveningBell(Workshop& a_rShop)
{
    constexpr u32 k_ui32Enabled = 1;
    constexpr f32 k_fReach = 5.0f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKHkShowEvening& rEvening = AddEvening(a_rShop);
    CKQ4GameModule& rTask = GetStoryTask(rLevel, k_EveningBell);
    rTask.m_aChanges.push_back({&rEvening, k_ui32Enabled, 0, 1});
    CKCinematicScene& rScene = BellScene(a_rShop, rEvening).Make();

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
    scripts.AddTrigger(rDomain)
        .When(rScene.m_EndEvents)
        .Send(rEvening, k_MsgSwitchOn)
        .Send(rTask, CKGameModule::k_SetDone, true);
}
