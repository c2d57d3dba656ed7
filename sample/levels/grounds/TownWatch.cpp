// The town watch marches over the stage, as often as somebody steps onto the plate beside it.

#include "authoring/Beacons.h"
#include "authoring/Scripts.h"
#include "render/CKFlaggedPath.h"
#include "render/CKLine.h"
#include "render/CSGRootNode.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/levels/grounds/StageScene.h"
#include "sample/props/Furniture.h"
#include "script/cinematics/CKFlaggedPathCinematicBloc.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"
#include "showcase/CKHkShowGait.h"

namespace
{
using Gait = CKHkShowGait;

constexpr f32 k_fWingAt = 2.45f; // from the stage's middle
constexpr f32 k_fBehind = -1.35f;
constexpr CKVector3 k_vLeft = {-k_fWingAt, 0, k_fBehind}, k_vRight = {k_fWingAt, 0, k_fBehind};
constexpr CKVector3 k_vGreets = {-1.1f, 0, -0.4f};

// There is but one man. Behind a screen at one side of the stage he is put behind the one at the other side.
class TownWatch : StageScene
{
public:
    TownWatch(Workshop& a_rShop, const Place& a_rStage) : StageScene(a_rShop), m_Stage(a_rStage) {}

    void Make(const Place& a_rPlate);

private:
    void AddScreens();
    void AddMan();
    CKFlaggedPath* AddPath(std::vector<CKVector3> a_avPoints);
    CKFlaggedPathCinematicBloc& AddMarch(CKFlaggedPath* a_pPath);
    CKTeleportCinematicBloc& AddReturn(f32 a_fDelay, f32 a_fTurn = 90.0f);
    void BeLate(CKFlaggedPathCinematicBloc& a_rMarch);

    const Place m_Stage;
    CKCinematicSceneData* m_pMan = nullptr;
};

void TownWatch::AddScreens()
{
    constexpr CKVector3 k_vCloth = {1.0f, 1.9f, 0.03f};
    constexpr f32 k_fPost = 0.07f, k_fLegs = 0.12f;
    Model screen;
    screen.AddBox({Stuff::Plain, k_Blue}, {0, k_fLegs, 0}, k_vCloth);
    for (const f32 x : {-0.25f, 0.25f})
        screen.AddBox(k_Linen, {x, k_fLegs, 0}, {0.18f, k_vCloth.y, k_vCloth.z + 0.01f});
    for (const f32 x : {-0.5f, 0.5f})
        screen.AddBox(k_Timber, {x * (k_vCloth.x + k_fPost), 0, 0}, {k_fPost, k_vCloth.y + 2 * k_fLegs, k_fPost});
    screen.AddBox(k_Timber, {0, k_fLegs + k_vCloth.y, 0}, {k_vCloth.x, k_fPost, k_fPost});
    Model screens;
    for (const f32 side : {-1.0f, 1.0f})
        screens.Add(screen, Place{m_Stage.ToWorld({side * k_fWingAt, 0, k_fBehind + 0.5f}), m_Stage.m_fHeading});
    m_rShop.m_Stage.Put(std::move(screens));
}

void TownWatch::AddMan()
{
    figure::Look look = FigureMaker::GetLook(0);
    look.m_Tunic = {146, 58, 48, 255};
    look.m_Trim = {238, 200, 104, 255};
    CAnimatedNode* pFigure = m_rShop.m_Figures.Add(*m_rLevel.m_pSceneRoot, m_Stage.ToWorld(k_vLeft), look);
    pFigure->SetRotation(k_vUpwards, m_Stage.m_fHeading);
    auto* pGait = CastTo<Gait>(FindActor(m_rLevel, pFigure));
    m_pMan = &m_Scene.AddActor(*pGait, pGait->m_pClips);
}

// With a flag halfway.
CKFlaggedPath* TownWatch::AddPath(std::vector<CKVector3> a_avPoints)
{
    for (CKVector3& rvPoint : a_avPoints)
        rvPoint = m_Stage.ToWorld(rvPoint);
    auto* pLine = m_rLevel.New<CKLine>();
    pLine->SetPoints(std::move(a_avPoints));
    auto* pPath = m_rLevel.New<CKFlaggedPath>();
    pPath->m_pCurve = pLine;
    pPath->m_aFlagDistances = {0.5f * pLine->GetLength()};
    pPath->m_aFlagEvents.resize(1);
    return pPath;
}

CKFlaggedPathCinematicBloc& TownWatch::AddMarch(CKFlaggedPath* a_pPath)
{
    auto& rMarch = m_Scene.Add<CKFlaggedPathCinematicBloc>(m_pMan);
    rMarch.m_pPath = a_pPath;
    rMarch.m_ai32Animations = {Gait::k_Idle, Gait::k_Walk, Gait::k_Run};
    rMarch.m_fTravelSpeed = figure::k_fWalkStride / figure::k_fStrideSeconds;
    rMarch.m_fArrivalSpeed = figure::k_fRunStride / figure::k_fStrideSeconds;
    rMarch.m_fTurnSpeed = 8.0f;
    rMarch.m_fBlendTime = 0.2f;
    rMarch.m_ui32Flags |= CKFlaggedPathCinematicBloc::k_FacesAhead;
    return rMarch;
}

CKTeleportCinematicBloc& TownWatch::AddReturn(f32 a_fDelay, f32 a_fTurn)
{
    auto& rReturn = m_Scene.Add<CKTeleportCinematicBloc>(m_pMan);
    rReturn.m_Beacon =
        AddBeacon(m_rLevel, m_Stage.ToWorld(k_vLeft + CKVector3{0, 0.2f, 0}), m_Stage.m_fHeading + a_fTurn);
    rReturn.m_ui32Flags |= CKTeleportCinematicBloc::k_OntoGround;
    rReturn.m_fDelay = a_fDelay;
    return rReturn;
}

void TownWatch::Make(const Place& a_rPlate)
{
    AddScreens();
    AddMan();
    auto& rCall = AddLine(
        {u"Make way for the town watch!\\nAll three of them.", u"Place à la garde de la ville !\\nIls sont trois."});
    auto& rReveal = AddLine({u"Three men,\\nand one pair of boots.", u"Trois hommes,\\nune paire de bottes."});

    CKFlaggedPath* pAcross = AddPath({k_vLeft, k_vRight});
    auto& rFirst = AddMarch(pAcross);
    auto& rSecond = AddMarch(AddPath({k_vLeft, {-1.3f, 0, k_fBehind}, k_vGreets}));
    auto& rGreeting = AddClip(*m_pMan, Gait::k_Wave, CKPlayAnimCinematicBloc::k_ToEnd);
    auto& rSecondLeaves = AddMarch(AddPath({k_vGreets, {-0.6f, 0, k_fBehind}, k_vRight}));
    auto& rThird = AddMarch(pAcross);

    auto &rAgain = AddReturn(0.3f), &rOnceMore = AddReturn(1.2f), &rHome = AddReturn(0.0f, 0.0f);
    const Place eye{m_Stage.ToWorld({0.4f, 0, 6.0f})};
    m_Scene.Begin({AddView(AddCamera(eye, 1.5f, m_Stage, 1.05f, 56.0f), 1.0f), rCall, rFirst});
    m_Scene.Then(rFirst, {rAgain});
    m_Scene.Then(rAgain, {rSecond});
    m_Scene.Then(rSecond, {rGreeting});
    m_Scene.Then(rGreeting, {rSecondLeaves});
    m_Scene.Then(rSecondLeaves, {rOnceMore});
    m_Scene.Then(rOnceMore, {rThird});
    m_Scene.Then(rThird, {rHome, rReveal});
    m_Scene.End(rReveal);
    BeginOn(a_rPlate, m_Stage.m_vPoint);
    BeLate(rThird);
}

// Halfway he begins to run.
void TownWatch::BeLate(CKFlaggedPathCinematicBloc& a_rMarch)
{
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(a_rMarch.m_pPath->m_aFlagEvents.front())
        .Send(a_rMarch, CKFlaggedPathCinematicBloc::k_MessageState, i32{CKFlaggedPathCinematicBloc::k_Arriving});
}
} // namespace

void AddTownWatch(Workshop& a_rShop, const Place& a_rStage, const Place& a_rPlate)
{
    TownWatch(a_rShop, a_rStage).Make(a_rShop.m_Stage.Put(MakePlate(k_Blue), a_rPlate));
}
