// The steps to the hammer's shaft, which three plates raise, and where one begins again on the way there.

#include "authoring/Cameras.h"
#include "authoring/PathMap.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "engine/CKGameModule.h"
#include "engine/CKMessages.h"
#include "fx/effects/CKExplosionFx.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "mechanisms/CKHkPlatform.h"
#include "mechanisms/CKHkPressionStone.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/ActedScene.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Blasts.h"
#include "sample/props/PlateGate.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "showcase/CKHkShowTreasure.h"

#include <array>

namespace
{
// Plates on all three levels raise the steps to the shaft, side by side along the end of the gully.
class StepsMaker : ActedScene
{
public:
    explicit StepsMaker(Workshop& a_rShop) : ActedScene(a_rShop) {}

    void Add();
    void AddRestarts();
    void AddAdvice();
    void AddViews();

private:
    struct Stretch
    {
        f32 m_fFrom, m_fTo, m_fFloor;
        CKVector3 m_vEye, m_vTarget;
    };

    CKCinematicScene& MakeScene();
    CKCameraSector& AddStretch(const Stretch& a_rStretch);
    CKBox GetBox(f32 a_fFrom, f32 a_fTo) const;
    Place At(const CKVector3& a_vPlace) const { return {m_Gully.ToWorld(a_vPlace), m_Gully.m_fHeading}; }

    const Place m_Gully = Gully::GetPlace();
    CKGameModule* m_pSteps = nullptr; // the task
    CKHkPressionStone* m_pLastPlate = nullptr;
};

void StepsMaker::Add()
{
    // Side by side without gaps, from the wall to the rock with the shaft.
    constexpr f32 k_afEdges[] = {5.7f, 2.9f, 1.1f, -0.74f}, k_fDeep = 3.0f;
    std::vector<PlateStep> aSteps;
    for (u32 i = 0; i < std::size(Gully::k_avPlates); ++i)
    {
        const f32 height = Gully::k_fPerch * f32(i + 1) / f32(std::size(Gully::k_avPlates) + 1);
        aSteps.push_back(
            {At(Gully::k_avPlates[i]),
             At({0.5f * (k_afEdges[i] + k_afEdges[i + 1]), Gully::k_fFloor, Gully::k_fEnd - 0.5f * k_fDeep}),
             {k_afEdges[i] - k_afEdges[i + 1], height, k_fDeep}});
    }
    PlateGate steps = AddPlateSteps(m_rShop.m_rWorld, m_rShop.m_Stage, "hammer shaft steps", aSteps);
    m_pSteps = steps.m_pTask;
    m_pLastPlate = steps.m_apPlates.back();
    steps.Answer(*AddPress(m_rLevel, m_rShop.m_Sounds));
    CKExplosionFxData& rDust = *AddCrash(m_rLevel, m_rShop.m_Sounds.AddBang());
    CKSekens& rNews = *AddStepNews(m_rLevel.m_Speech);
    // Whoever got to the shaft past a plate isn't sent for it when he treads on that on his way back.
    constexpr f32 k_fAtOnce = 0.05f;
    Scripts scripts(m_rLevel);
    CKTriggerDomain& rToFetch = scripts.AddDomain(*m_rLevel.m_pGameStructure, GetStoryTask(m_rLevel, k_HammerShaft));
    for (u32 i = 0; i < aSteps.size(); ++i)
    {
        steps.m_aPressed[i].Send(rDust, CKExplosionFxData::k_MsgPlayAtObject, steps.m_apSteps[i]);
        scripts.AddTrigger(rToFetch).When(steps.m_apPlates[i]->m_PressedEvents).Send(rNews, CKSekens::k_MessagePlay);
    }
    CKTimeCounter& rAllUp = scripts.AddTimer(k_fAtOnce);
    steps.m_Opens.Send(rAllUp, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rToFetch)
        .When(rAllUp.m_EndEvents)
        .Send(*m_rLevel.GetService<CKSrvSekensor>(), CKSrvSekensor::k_MessageStop)
        .Send(MakeScene(), CKCinematicScene::k_MessageStart);
}

// From over the terrace below, as one sees it there: all steps, the shaft above them, and whoever stands before them.
CKCinematicScene& StepsMaker::MakeScene()
{
    auto& rView = AddView(
        AddCamera(At({0, Gully::k_fFloor, 21.7f}), 4.4f, At({0, Gully::k_fFloor, Gully::k_fEnd}), 1.8f, 50.0f), 0.8f);
    auto& rPraise = AddWords(AddStepsPraise(m_rLevel.m_Speech));
    m_Scene.Begin({rView, rPraise});
    m_Scene.End(rPraise);
    m_Scene.SlideBars(0.4f);
    m_Scene.m_rScene.m_ui16State = CKCinematicScene::k_Once;
    return m_Scene.m_rScene;
}

// From wall to wall.
CKBox StepsMaker::GetBox(f32 a_fFrom, f32 a_fTo) const
{
    constexpr f32 k_fHeight = 6.0f;
    return MakeBoxBetween(m_Gully.ToWorld({-Gully::k_fHalfWidth, Gully::k_fBottom - 0.5f, a_fFrom}),
                          m_Gully.ToWorld({Gully::k_fHalfWidth, Gully::k_fRoad + k_fHeight, a_fTo}));
}

// Whoever is knocked out begins again in the gully: at its mouth, or on the first terrace once he has got there.
void StepsMaker::AddRestarts()
{
    constexpr f32 k_fBehindEdge = 4.5f;
    const Words k_aName = {u"The gully", u"Le ravin"};
    CKQ4GameSpawnPoint& rMouth = m_rShop.AddStart("gully", 5, k_aName, m_Gully.At(-3.0f, 5.5f));
    CKQ4GameSpawnPoint& rTerrace =
        m_rShop.AddStart("gully bank", 6, k_aName, m_Gully.At(-1.0f, Gully::k_fLowerTerrace + k_fBehindEdge));
    Scripts scripts(m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*m_rLevel.m_pGameStructure, GetStoryTask(m_rLevel, k_HammerShaft));
    const auto addTrigger = [&](f32 a_fFrom, f32 a_fTo)
    { return scripts.AddTrigger(rDomain).When(scripts.AddZone(GetBox(a_fFrom, a_fTo)).m_EnteredEvents); };
    addTrigger(Gully::k_fBrink, Gully::k_fHollow)
        .If(rTerrace, CKGameSpawnPoint::k_ui32IsCurrent, false)
        .Send(rMouth, CKGameSpawnPoint::k_MakeCurrent);
    addTrigger(Gully::k_fLowerTerrace + 0.5f, Gully::k_fEnd).Send(rTerrace, CKGameSpawnPoint::k_MakeCurrent);
}

// For whoever passes by, for whoever stays before the first edge or on a plate's terrace, and of the rocks.
void StepsMaker::AddAdvice()
{
    constexpr f32 k_fMouth = 6.0f, k_fPlate = 2.6f, k_fAtEdge = 2.5f, k_fPatience = 20.0f;
    Scripts scripts(m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*m_rLevel.m_pGameStructure, GetStoryTask(m_rLevel, k_HammerShaft));
    CKTriggerDomain& rStepsToDo = scripts.AddDomain(*m_rLevel.m_pGameStructure, *m_pSteps);
    const auto unlessWhirling = [&](ScriptTrigger a_Words) // whoever strays in as a whirlwind climbs nothing
    {
        if (CKGrpQ4LevelPotion* pFizz = m_rLevel.m_pGameManager->m_pPotionGroup)
            a_Words.If(*pFizz, CKGrpQ4LevelPotion::k_ui32IsActive, false);
    };
    ScriptTrigger sight = scripts.AddTrigger(rStepsToDo);
    sight.When(scripts.AddZone(CKSphere{m_rShop.m_Stage.m_Land.Drop(m_Gully).m_vPoint, k_fMouth}).m_EnteredEvents)
        .If(GetStoryTask(m_rLevel, k_HammerShaft), CKGameModule::k_ui32IsDone, false)
        .Send(*AddGullySight(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
    unlessWhirling(sight);
    // Behind the first edge, from wall to wall: there the first rocks fall.
    scripts.AddTrigger(rDomain)
        .When(scripts.AddZone(GetBox(Gully::k_fLowerTerrace, Gully::k_fTerrace)).m_EnteredEvents)
        .Send(*AddRocksWarning(m_rLevel.m_Speech), CKSekens::k_MessagePlay);

    const auto repeatWhile = [&](CKDetectorEvent& a_rZone, f32 a_fSeconds, CKSekens& a_rWords)
    {
        CKTimeCounter& rTimer = scripts.AddTimer(a_fSeconds, 0);
        scripts.AddTrigger(rStepsToDo).When(a_rZone.m_EnteredEvents).Send(rTimer, CKCounterBase::k_MsgRunReset);
        scripts.AddTrigger(rStepsToDo).When(a_rZone.m_ExitedEvents).Send(rTimer, CKCounterBase::k_MsgStopReset);
        ScriptTrigger again = scripts.AddTrigger(rStepsToDo);
        again.When(rTimer.m_PeriodEvents)
            .If(a_rZone, CKDetectorEvent::k_ui32IsOccupied) // a restart brings him elsewhere
            .If(GetStoryTask(m_rLevel, k_HammerShaft), CKGameModule::k_ui32IsDone, false)
            .Send(a_rWords, CKSekens::k_MessagePlay);
        unlessWhirling(again);
        return again;
    };
    repeatWhile(scripts.AddZone(GetBox(Gully::k_fHollow, Gully::k_fLowerTerrace)), k_fAtEdge,
                *AddEdgeHint(m_rLevel.m_Speech));
    CKDetectorEvent& rTerraces = scripts.AddZone(GetBox(Gully::k_fLowerTerrace, Gully::k_fEnd));
    repeatWhile(rTerraces, k_fPatience, *AddGullyHint(m_rLevel.m_Speech, false))
        .If(*m_pLastPlate, CKHkPressionStone::k_IsPressed, false)
        .When(scripts.AddZone(CKSphere{At(Gully::k_avPlates[0]).m_vPoint, k_fPlate}).m_EnteredEvents);
    repeatWhile(rTerraces, k_fPatience, *AddHighStepHint(m_rLevel.m_Speech)) // they have run past the other plates
        .If(*m_pLastPlate, CKHkPressionStone::k_IsPressed);
}

// From wall to wall, for whoever is between them.
CKCameraSector& StepsMaker::AddStretch(const Stretch& a_rStretch)
{
    constexpr f32 k_fHeadroom = 8.0f, k_fBlend = 1.2f;
    const CKBox box =
        MakeBoxBetween(m_Gully.ToWorld({-Gully::k_fHalfWidth, Gully::k_fBottom - 1.0f, a_rStretch.m_fFrom}),
                       m_Gully.ToWorld({Gully::k_fHalfWidth, a_rStretch.m_fFloor + k_fHeadroom, a_rStretch.m_fTo}));
    CKCameraSector& rSector =
        *AddFixedCamera(m_rLevel, m_Gully.ToWorld(a_rStretch.m_vEye), box.minimum, box.maximum, k_fBlend);
    CKCameraTrackBase& rCamera = *rSector.m_apCameras.front();
    rCamera.m_ui32Flags = CKCameraTrackBase::k_KeepsTarget;
    rCamera.m_v3TargetPoint = m_Gully.ToWorld(a_rStretch.m_vTarget);
    rCamera.m_Lens = m_rShop.MakeLens();
    return rSector;
}

// Along the middle of the gully, wherever one runs: from behind somebody beside a wall, rock would fill the picture.
// Once somebody has lifted the shaft, and not when they run back already, it looks out, and the usual view leads on.
// Whoever climbs up there again isn't turned round.
void StepsMaker::AddViews()
{
    using G = Gully;
    constexpr f32 k_fBehind = 8.8f, k_fAbove = 4.4f, k_fLookHeight = 1.2f;
    constexpr f32 k_fLifted = 2.0f; // a little less than he stands still for it
    Scripts scripts(m_rLevel);
    CKTriggerDomain& rAlways = scripts.AddDomain();
    CKTimeCounter& rLifted = scripts.AddTimer(k_fLifted);
    for (CKHkBase* pActor : m_rLevel.m_pActors->GetMemberList())
        if (auto* pPiece = CastTo<CKHkShowTreasure>(pActor);
            pPiece && IsPointInBox(G::GetZone(), pPiece->m_pNode->GetPosition()))
            scripts.AddTrigger(rAlways).When(pPiece->m_TakenEvents).Send(rLifted, CKCounterBase::k_MsgRunReset);
    ScriptTrigger found = scripts.AddTrigger(rAlways);
    found.If(GetStoryTask(m_rLevel, k_HammerShaft), CKGameModule::k_ui32IsDone)
        .If(rLifted, CKTimeCounter::k_IsRunning, false);
    for (const auto& [from, to, floor] : {std::array{G::k_fHollow, G::k_fLowerTerrace, G::k_fRoad},
                                          {G::k_fLowerTerrace, G::k_fTerrace, G::k_fRoad},
                                          {G::k_fTerrace, G::k_fUpperTerrace, G::k_fRoad + G::k_fStep},
                                          {G::k_fUpperTerrace, G::k_fEnd + 1.0f, G::k_fFloor}})
    {
        CKCameraSector& rStretch =
            AddStretch({from, to, floor, {0, floor + k_fAbove, from - k_fBehind}, {0, floor + k_fLookHeight, to}});
        rStretch.m_apCameras.front()->m_ui32Flags |= CKCameraTrackBase::k_WaitsForKeys;
        found.Send(rStretch, k_MsgSwitchOff);
    }
    const CKVector3 vEye = {2.6f, G::k_fFloor + 10.2f, G::k_fEnd + 1.1f};
    Stretch out = {G::k_fUpperTerrace, G::k_fEnd + 1.0f, G::k_fFloor, vEye, {-3.2f, G::k_fFloor, G::k_fTerrace + 6.0f}};
    CKCameraSector& rOverPerch = AddStretch(out); // while somebody is still up there
    out.m_vTarget = {1.4f, G::k_fFloor, G::k_fTerrace + 2.0f};
    CKCameraSector& rOut = AddStretch(out);
    rOut.m_Box.maximum.y = rOverPerch.m_Box.minimum.y = G::k_fFloor + 2.4f;
    rOverPerch.m_apCameras.front()->m_fBlendTime = 0.0f;
    constexpr f32 k_fWide = 76.0f; // two fit in who stand at either wall, hardly stepping back
    // The shaft's rock hides a friend right below it from there. Until he comes away, one looks in.
    CKCameraSector& rIn = AddStretch({G::k_fEnd - 3.5f,
                                      G::k_fEnd,
                                      G::k_fFloor,
                                      {0, G::k_fFloor + k_fAbove, G::k_fUpperTerrace - k_fBehind},
                                      {0, G::k_fFloor + 2.0f * k_fLookHeight, G::k_fEnd}});
    rIn.m_Box.maximum.y = rOut.m_Box.maximum.y;
    CKDetectorEvent& rGully = scripts.AddZone(G::GetZone());
    for (CKCameraSector* pView : {&rOverPerch, &rOut, &rIn})
    {
        pView->SetActive(false);
        pView->m_ui8Priority = pView == &rIn ? 0 : 1;
        pView->m_apCameras.front()->m_Lens.m_fFieldOfView = k_fWide;
        scripts.AddTrigger(rAlways).WhenScripted(rLifted.m_EndEvents).Send(*pView, k_MsgSwitchOn);
        scripts.AddTrigger(rAlways).When(rGully.m_ExitedEvents).Send(*pView, k_MsgSwitchOff);
    }
}
} // namespace

void AddStepsToShaft(Workshop& a_rShop)
{
    StepsMaker maker(a_rShop);
    maker.Add();
    maker.AddRestarts();
    maker.AddAdvice();
    maker.AddViews();
}

// Up to the first terrace followers have help: who is stuck at the jump gets there.
void JoinGullyPaths(Workshop& a_rShop)
{
    constexpr u16 k_ui16Land = 0;
    constexpr f32 k_fTop = Gully::k_fRoad + Gully::k_fLip, k_fHeadroom = 3.0f, k_fInset = 0.3f;
    constexpr f32 k_fRunUp = 2.2f, k_fSide = Gully::k_fHalfWidth - 1.0f;
    constexpr f32 k_fFront = Gully::k_fLowerTerrace, k_fBack = Gully::k_fLowerTerrace + Gully::k_fSlab;
    const Place gully = Gully::GetPlace();
    const auto makeBox = [&](f32 a_fFrom, f32 a_fTo)
    {
        return MakeBoxBetween(gully.ToWorld({-k_fSide, k_fTop, a_fFrom}),
                              gully.ToWorld({k_fSide, k_fTop + k_fHeadroom, a_fTo}));
    };
    PathMap map(a_rShop.m_rLevel);
    const CKBox top = makeBox(k_fFront, k_fBack);
    const u16 bank = map.AddArea(top.minimum, top.maximum);
    map.CloseWhereIn(bank,
                     [&](const CKVector3& a_vCell)
                     {
                         const f32 z = InverseTransformPoint(gully.GetMatrix(), a_vCell).z;
                         return z < k_fFront + k_fInset || z > k_fBack - k_fInset;
                     });
    map.Join(k_ui16Land, bank, CKPFPassability::k_Jump)->m_Box = makeBox(k_fFront - k_fRunUp, k_fBack + k_fRunUp);
}
