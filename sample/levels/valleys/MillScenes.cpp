// What the heroes say at the mill: when they first come, and when the granary opens.

#include "authoring/Scripts.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKQ4HeroTwisterCpnt.h"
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
#include "showcase/CKHkShowMover.h"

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

// They look up at the mill, and down into the yard.
CKCinematicScene& MillScene::MakeArrival()
{
    constexpr CKVector2 k_avPlaces[] = {{0.3f, 14.6f}, {-1.4f, 14.2f}, {-0.6f, 13.4f}};
    for (u32 i = 0; i < std::size(k_avPlaces); ++i)
    {
        CKCinematicSceneData& rHero = AddHero(i);
        const Place spot = Drop(m_Mill.At(k_avPlaces[i].x, k_avPlaces[i].y));
        auto& rComes = AddWalk(rHero, spot.Facing(m_Mill.m_vPoint), 5.0f, k_HeroRuns);
        m_Scene.Begin({rComes});
        m_Scene.Then(rComes, {AddClip(rHero, k_HeroStands, k_Loop)});
    }
    auto &rSight = AddWords(AddMillSight(m_rLevel.m_Speech)), &rWay = AddWords(AddMillWay(m_rLevel.m_Speech));
    auto& rMill = AddView(AddCamera(Drop(m_Mill.At(-3.4f, 20.0f)), 1.5f, m_Mill.At(-1.6f, 0), 4.6f, 58.0f), 0.8f);
    auto& rYard = AddView(AddCamera(Drop(m_Yard.At(-7.2f, 6.8f)), 3.2f, m_Yard.At(-1.2f, -0.6f), 0.0f, 60.0f), 0.0f);
    m_Scene.Begin({rMill, rSight});
    m_Scene.Then(rSight, {rWay, rYard});
    m_Scene.Stop(rSight, {rMill});
    m_Scene.End(rWay);
    return Finish();
}

// However it ends, the gate is open.
CKCinematicScene& MillScene::MakeOpening(const PlateGate& a_rGate)
{
    const Place gate = Drop(GetGranaryGate());
    auto& rGate = AddView(AddCamera(Drop(gate.At(-2.6f, 8.5f)), 2.4f, gate, 2.1f, 54.0f), 0.0f);
    auto& rOpens = m_Scene.Add<CKStartEventCinematicBloc>();
    auto& rPause = AddPause(0.5f);
    auto& rWords = AddWords(AddGranaryWords(m_rLevel.m_Speech));
    CKCinematicSceneData& rLeaf = m_Scene.AddActor(*a_rGate.m_apLeaves.front());
    rLeaf.m_ui8Flags = 0; // it has to move
    auto& rCreak = m_Scene.Add<CKPlaySoundCinematicBloc>(&rLeaf);
    rCreak.m_i32Sound = 0;
    m_Scene.m_rScene.m_pSounds = m_rShop.m_Sounds.AddCreak();
    m_Scene.Begin({rGate, rPause});
    m_Scene.Then(rPause, {rOpens, rCreak, rWords});
    m_Scene.End(rWords);

    Scripts scripts(m_rLevel);
    ScriptTrigger open = scripts.AddTrigger(scripts.AddDomain());
    open.When(rOpens.m_Events).When(m_Scene.m_rScene.m_EndEvents);
    a_rGate.MoveLeaves(open);
    return Finish();
}

// For whoever is at the mill and doesn't get on.
void AddMillHints(Workshop& a_rShop, CKGameModule& a_rGranary)
{
    constexpr f32 k_fPatience = 35.0f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKQ4GameModule& rHead = GetStoryTask(rLevel, k_HammerHead);
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*rLevel.m_pGameStructure, rHead);
    CKTimeCounter& rPatience = scripts.AddTimer(k_fPatience, 0);
    CKDetectorEvent& rHere = scripts.AddZone(GetMillGrounds(a_rShop.m_Stage.m_Land));
    scripts.AddTrigger(rDomain).When(rHere.m_EnteredEvents).Send(rPatience, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain).When(rHere.m_ExitedEvents).Send(rPatience, CKCounterBase::k_MsgStopReset);
    for (const bool bOpen : {false, true})
        scripts.AddTrigger(rDomain)
            .When(rPatience.m_PeriodEvents)
            .If(a_rGranary, CKGameModule::k_ui32IsDone, bOpen)
            .Send(bOpen ? *AddGranaryHint(rLevel.m_Speech) : *AddYardHint(rLevel.m_Speech), CKSekens::k_MessagePlay);

    constexpr f32 k_fYard = 6.0f;
    CKTriggerDomain& rShut = scripts.AddDomain(*rLevel.m_pGameStructure, a_rGranary);
    const CKVector3 vYard = a_rShop.m_Stage.m_Land.Drop(GetMillYard()).m_vPoint;
    scripts.AddTrigger(rShut)
        .When(scripts.AddZone(CKSphere{vYard, k_fYard}).m_EnteredEvents)
        .Send(*AddFizzHint(rLevel.m_Speech), CKSekens::k_MessagePlay);
    const auto* pHeroes = CastTo<CKGrpQ4Hero>(rLevel.m_pGameManager->m_pHeroGroup);
    if (pHeroes && pHeroes->m_pTwisterState)
        scripts.AddTrigger(rShut)
            .When(pHeroes->m_pTwisterState->m_StartEvents)
            .Send(*AddWhirlHint(rLevel.m_Speech), CKSekens::k_MessagePlay);
}
} // namespace

CKSphere GetMillGrounds(const Land& a_rLand)
{
    constexpr f32 k_fReach = 19.0f;
    return {a_rLand.Drop(GetMill().At(-7.0f, 5.0f)).m_vPoint, k_fReach};
}

void AddMillScenes(Workshop& a_rShop, const PlateGate& a_rGate)
{
    constexpr f32 k_fJunction = 6.5f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKSrvSekensor& rSpeech = *rLevel.GetService<CKSrvSekensor>();
    ScriptTrigger opens = a_rGate.m_Opens, tooLate = a_rGate.m_TooLate;
    opens.Send(rSpeech, CKSrvSekensor::k_MessageStop)
        .Send(MillScene(a_rShop).MakeOpening(a_rGate), CKCinematicScene::k_MessageStart);
    tooLate.Send(*AddMillPlatesHint(rLevel.m_Speech), CKSekens::k_MessagePlay);

    CKQ4GameModule& rArrival = *a_rShop.m_rWorld.AddTask(rLevel, "hammer head mill");
    CKCinematicScene& rScene = MillScene(a_rShop).MakeArrival();
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*rLevel.m_pGameStructure, rArrival);
    const Place junction = a_rShop.m_Stage.m_Land.Drop(GetMill().At(-1.5f, 12.5f));
    scripts.AddTrigger(rDomain)
        .When(scripts.AddZone(CKSphere{junction.m_vPoint, k_fJunction}).m_EnteredEvents)
        .Send(rSpeech, CKSrvSekensor::k_MessageStop)
        .Send(rScene, CKCinematicScene::k_MessageStart);
    scripts.AddTrigger(rDomain).When(rScene.m_EndEvents).Send(rArrival, CKGameModule::k_SetDone, true);
    AddMillHints(a_rShop, *a_rGate.m_pTask);
}
