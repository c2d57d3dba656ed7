// The hammer's shaft: on a rock at the end of a gully, where the ground trembles. Three plates raise the steps to it.

#include "authoring/Cameras.h"
#include "authoring/PathMap.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CFogBoxNodeFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/ActedScene.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Blasts.h"
#include "sample/props/Hammer.h"
#include "sample/props/Plants.h"
#include "sample/props/PlateGate.h"
#include "sample/props/Rocks.h"
#include "sample/props/Weather.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "showcase/CKHkShowMover.h"
#include "showcase/CKHkShowRockfall.h"
#include "world/CCollisionMeshBase.h"

namespace
{
constexpr Tint k_Mossy = Rgb(0x9CBC5C);
constexpr f32 k_fIntoWall = 1.2f;                                // slabs end inside the gully's walls
constexpr f32 k_fFloor = Gully::k_fBank + 2.0f * Gully::k_fStep; // of the upper terrace
constexpr f32 k_fPerch = 3.45f;                                  // above it, four steps up
constexpr f32 k_fWall = Gully::k_fHalfWidth + k_fIntoWall;
constexpr f32 k_fTongueSide = Gully::k_fWayUp - Gully::k_fSlab; // where its slabs begin beside the way up
constexpr f32 k_fTongueEnd = Gully::k_fChasm - Gully::k_fSlab;  // and across it

// Models lie in the gully's place; heights are the world's.
class GullyMaker
{
public:
    explicit GullyMaker(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void AddGround();
    void AddSlabs();
    void AddWalls();
    void AddPlants();
    void AddMist();
    void AddRockfall();
    void AddShaft();
    void AddView(); // of the chasm, for whoever has fallen in

private:
    struct Area
    {
        CKVector2 m_vFrom; // the lowest x and z
        CKVector2 m_vTo;
    };
    using DistanceFromLand = std::function<f32(f32 a_fX, f32 a_fZ)>;

    void AddSlab(const Area& a_rArea, f32 a_fFoot, f32 a_fTop, u16 a_ui16Surface,
                 const DistanceFromLand& a_rGetDistance);
    Place Settle(const Place& a_rPlace) const;
    void AddFace(const CKVector2& a_vLeft, const CKVector2& a_vRight, f32 a_fFoot, f32 a_fTop,
                 RockEdge a_eEdge = RockEdge::Broken);
    void Put(const Model& a_rModel)
    {
        Model placed;
        placed.Add(a_rModel, m_Gully);
        m_rStage.Put(std::move(placed));
    }

    Workshop& m_rShop;
    Stage& m_rStage = m_rShop.m_Stage;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    const Place m_Gully = Gully::GetPlace();
    Dice m_Dice{37};
};

// Covered with turf like the land's, into which it sinks where they meet.
void GullyMaker::AddSlab(const Area& a_rArea, f32 a_fFoot, f32 a_fTop, u16 a_ui16Surface,
                         const DistanceFromLand& a_rGetDistance)
{
    constexpr f32 k_fCell = 0.8f, k_fSlope = 0.9f, k_fDeepest = Gully::k_fLip + 0.06f;
    const auto& [vFrom, vTo] = a_rArea;
    const u32 columns = u32((vTo.x - vFrom.x) / k_fCell) + 1, rows = u32((vTo.y - vFrom.y) / k_fCell) + 1;
    const auto getVertex = [&](u32 a_ui32Column, u32 a_ui32Row) -> Model::Vertex
    {
        const f32 x = std::lerp(vTo.x, vFrom.x, f32(a_ui32Column) / f32(columns));
        const f32 z = std::lerp(vTo.y, vFrom.y, f32(a_ui32Row) / f32(rows));
        const f32 drop = k_fDeepest * Ease(k_fSlope, 0.0f, a_rGetDistance(x, z)), size = GetTextureSize(Stuff::Soil);
        return {{x, a_fTop - drop, z},
                k_vUpwards,
                {x / size, z / size},
                m_rStage.m_Ground.GetTint(m_Gully.ToWorld({x, 0, z}))};
    };
    Model slab;
    slab.m_Parts[Stuff::Soil] = Model::Part::MakeLattice(columns, rows, getVertex);
    slab.AddPlatform({0.5f * (vFrom.x + vTo.x), a_fFoot, 0.5f * (vFrom.y + vTo.y)},
                     {vTo.x - vFrom.x, a_fTop - a_fFoot, vTo.y - vFrom.y}, a_ui16Surface);
    Put(slab);
}

void GullyMaker::AddFace(const CKVector2& a_vLeft, const CKVector2& a_vRight, f32 a_fFoot, f32 a_fTop, RockEdge a_eEdge)
{
    constexpr f32 k_fFooting = 0.4f;
    Model face;
    AddRockFace(face, {a_vLeft.x, a_fTop, a_vLeft.y}, {a_vRight.x, a_fTop, a_vRight.y}, a_fTop - a_fFoot + k_fFooting,
                a_eEdge, k_Mossy, m_Dice);
    Put(face);
}

void GullyMaker::AddSlabs()
{
    using G = Gully;
    constexpr f32 k_fTop = G::k_fBank + G::k_fLip;
    const auto getFromTongue = [](f32 a_fX, f32 a_fZ)
    {
        return std::min(std::hypot(std::max(a_fX - k_fTongueSide, 0.0f), std::max(a_fZ - k_fTongueEnd, 0.0f)),
                        a_fZ - Gully::k_fTongue);
    };
    constexpr Area k_aTongue[] = {{{k_fTongueSide, G::k_fTongue}, {G::k_fWayUp, k_fTongueEnd}},
                                  {{k_fTongueSide, k_fTongueEnd}, {G::k_fWayUp, G::k_fChasm}},
                                  {{-k_fWall, k_fTongueEnd}, {k_fTongueSide, G::k_fChasm}}};
    for (const Area& rArea : k_aTongue)
        AddSlab(rArea, G::k_fBottom, k_fTop, 0, getFromTongue);
    AddFace({G::k_fWayUp, G::k_fChasm}, {G::k_fWayUp, G::k_fTongue}, G::k_fBottom, k_fTop);
    AddFace({-k_fWall, G::k_fChasm}, {G::k_fWayUp, G::k_fChasm}, G::k_fBottom, k_fTop);
    AddFace({G::k_fWayUp, G::k_fTongue}, {G::k_fWayUp - 0.5f * G::k_fSlab, G::k_fTongue}, k_fTop - 0.8f, k_fTop);

    f32 foot = G::k_fBottom, top = k_fTop;
    for (const f32 edge : {G::k_fFarBank, G::k_fTerrace, G::k_fUpperTerrace})
    {
        const Area area = {{-k_fWall, edge}, {k_fWall, edge + G::k_fSlab}};
        AddSlab(area, foot, top, CCollisionMeshBase::k_MarkedLedge, [&](f32, f32 a_fZ) { return area.m_vTo.y - a_fZ; });
        AddFace({k_fWall, edge}, {-k_fWall, edge}, foot, top, RockEdge::Marked);
        foot = top - G::k_fLip;
        top += G::k_fStep;
    }
}

// Crags all round, in two rows.
void GullyMaker::AddWalls()
{
    constexpr f32 k_fSpacing = 2.3f;
    const auto addCrag = [&](f32 a_fX, f32 a_fZ, const CKVector2& a_vOut, u32 a_ui32Row)
    {
        const f32 size = m_Dice.Roll(1.3f, 1.8f), out = 0.9f * size + 1.9f * f32(a_ui32Row);
        CKMatrix stretch;
        ScaleMatrixAxesXYZ(stretch, 1.0f, m_Dice.Roll(1.3f, 2.3f), 1.0f);
        Model crag;
        crag.Add(MakeBoulder(m_Dice), stretch);
        m_rStage.Put(crag, m_Gully.At(a_fX + out * a_vOut.x, a_fZ + out * a_vOut.y, m_Dice.Spread(180.0f)), size);
    };
    for (u32 row = 0; row < 2; ++row)
    {
        for (const f32 side : {-1.0f, 1.0f}) // whoever comes from the fields looks in
            for (f32 z = side < 0.0f ? 8.1f : 3.5f; z < Gully::k_fEnd + 2.0f; z += k_fSpacing)
                addCrag(side * Gully::GetHalfWidth(side, z), z + m_Dice.Spread(0.5f), {side, 0.0f}, row);
        for (f32 x = -0.8f * Gully::k_fHalfWidth; x < Gully::k_fHalfWidth; x += k_fSpacing)
            addCrag(x, Gully::k_fEnd + 0.8f, {0.0f, 1.0f}, row);
    }
}

// Somebody knew the way.
Model MakeSignpost()
{
    Model sign;
    sign.AddBeam(k_Timber, {0, -0.4f, 0}, {0.05f, 2.1f, 0}, 0.16f);
    constexpr f32 k_fLow = 1.45f, k_fHigh = 1.85f, k_fFront = 0.12f, k_fMiddle = 0.5f * (k_fLow + k_fHigh);
    sign.AddBox(k_Planks, {0, k_fLow, k_fFront}, {1.1f, k_fHigh - k_fLow, 0.07f});
    for (const f32 side : {-1.0f, 1.0f})
    {
        const CKVector3 vLow = {0.55f, k_fLow - 0.12f, k_fFront}, vHigh = {0.55f, k_fHigh + 0.12f, k_fFront};
        const CKVector3 vTip = {1.0f, k_fMiddle, k_fFront};
        sign.AddTriangle({Stuff::Wood, k_Red},
                         side > 0.0f ? std::array{vHigh, vLow, vTip} : std::array{vLow, vHigh, vTip});
    }
    sign.AddSolidPost({}, 0.15f, 2.0f);
    return sign;
}

void GullyMaker::AddGround()
{
    constexpr Tint k_Trodden = Rgb(0xDCC094);
    constexpr f32 k_fPath = 1.5f;
    constexpr CKVector2 k_avPath[] = {{-2.6f, 6.5f},  {-2.0f, 17.0f}, {3.4f, 22.0f}, {2.6f, 24.0f},
                                      {-3.4f, 28.8f}, {-2.6f, 31.0f}, {3.4f, 35.3f}, {3.4f, 37.5f}};
    const f32 width = 2.0f * Gully::k_fHalfWidth + 1.5f;
    Ground& rGround = m_rStage.m_Ground;
    rGround.AddPatch({m_Gully.At(0, 0.5f * Gully::k_fEnd + 1.5f), {width, Gully::k_fEnd}, k_Mossy, 3.0f});
    rGround.AddPatch({m_Gully.At(-6.0f, 4.5f), {8.0f, 5.0f}, k_Mossy, 2.0f});
    rGround.AddPatch({m_Gully.At(-5.0f, 4.0f, 50.0f), {2.6f, 10.0f}, k_Trodden, 1.2f}); // the way forks
    rGround.AddPatch({m_Gully.At(-11.5f, 4.5f), {6.0f, 6.0f}, k_Mossy, 2.0f});          // no rock hides the gully
    for (std::size_t i = 1; i < std::size(k_avPath); ++i)                               // from plate to plate
    {
        const CKVector3 vFrom = m_Gully.At(k_avPath[i - 1].x, k_avPath[i - 1].y).m_vPoint;
        const CKVector3 vTo = m_Gully.At(k_avPath[i].x, k_avPath[i].y).m_vPoint;
        rGround.AddPatch({.m_Place = Place{MixVector3(vFrom, vTo, 0.5f)}.Facing(vTo),
                          .m_vSize = {k_fPath, DistanceVector3(vFrom, vTo) + k_fPath},
                          .m_Tint = k_Trodden,
                          .m_fRounding = 0.5f * k_fPath});
    }
    m_rStage.Put(MakeSignpost(), m_Gully.At(2.7f, 0.7f, -90.0f));
}

// On the land, or on what has been put there.
Place GullyMaker::Settle(const Place& a_rPlace) const
{
    Place place = m_rStage.m_Land.Drop(a_rPlace);
    for (const Model::Solid& rSolid : m_rStage.m_aSolids)
        if (!rSolid.m_afTops.empty() && rSolid.Contains(place.m_vPoint, 0.0f))
            place.m_vPoint.y = std::max(place.m_vPoint.y, rSolid.m_avOutline.front().y + rSolid.m_afTops.front());
    return place;
}

// Along the walls, where nobody stumbles over them.
void GullyMaker::AddPlants()
{
    const Ground& rGround = m_rStage.m_Ground;
    const auto put = [&](const Model& a_rModel, const Place& a_rPlace, f32 a_fScale)
    {
        Model placed;
        placed.Add(a_rModel, a_rPlace.GetMatrix(a_fScale));
        placed.m_aSolids.clear();
        m_rStage.Put(std::move(placed));
    };
    for (u32 i = 0; i < 330; ++i)
    {
        const f32 z = m_Dice.Roll(5.0f, Gully::k_fEnd), side = i % 2 ? 1.0f : -1.0f;
        const f32 x = side * (Gully::GetHalfWidth(side, z) + 0.3f - 2.2f * m_Dice.Roll() * m_Dice.Roll());
        const Place place = Settle(m_Gully.At(x, z, m_Dice.Spread(180.0f)));
        put(m_Dice.OneIn(5) ? MakeTuft({Stuff::Lupins}, 0.9f, 0.8f)
                            : MakeTuft({Stuff::Grass, rGround.GetMeadow(place.m_vPoint)}, 0.9f, 0.6f),
            place, m_Dice.Roll(0.7f, 1.3f));
    }
    for (u32 i = 0; i < 60; ++i)
    {
        const f32 z = m_Dice.Roll(6.0f, Gully::k_fEnd), side = i % 2 ? 1.0f : -1.0f;
        const f32 x = side * (Gully::GetHalfWidth(side, z) - m_Dice.Roll(0.0f, 0.5f));
        put(MakeBoulder(m_Dice), Settle(m_Gully.At(x, z, m_Dice.Spread(180.0f))), m_Dice.Roll(0.15f, 0.45f));
    }
}

// It floats so far from ground and rocks that none of them cuts it off.
void GullyMaker::AddMist()
{
    constexpr CKVector2 k_vPuff = {2.2f, 1.2f};
    constexpr f32 k_fAboveGround = 0.75f;
    const CKVector3 vHalf = {Gully::k_fHalfWidth - 0.6f * k_vPuff.x, 0.1f,
                             0.5f * (Gully::k_fFarBank - Gully::k_fChasm - 1.2f * k_vPuff.x)};
    const CKVector3 vChasm =
        m_Gully.ToWorld({0, Gully::k_fBottom + k_fAboveGround, 0.5f * (Gully::k_fChasm + Gully::k_fFarBank)});
    CFogBoxNodeFx& rMist = *::AddMist(m_rLevel, m_rStage.GetRoot(vChasm), vChasm, vHalf);
    rMist.m_vSize = k_vPuff;
    rMist.m_aParticles.resize(16); // whoever has fallen in is seen
}

void GullyMaker::AddRockfall()
{
    constexpr u32 k_ui32Rocks = 4;
    auto* pRocks = m_rLevel.AddActor<CKHkShowRockfall>();
    pRocks->m_fPause = 13.0f;
    pRocks->m_pTask = &GetStoryTask(m_rLevel, k_HammerShaft);
    const CKVector3 avCorners[] = {m_Gully.ToWorld({-Gully::k_fHalfWidth, 0, 3.0f}),
                                   m_Gully.ToWorld({Gully::k_fHalfWidth, 30.0f, Gully::k_fEnd})};
    GrowBoxByPoints(pRocks->m_Area, avCorners, 2);
    for (u32 i = 0; i < k_ui32Rocks; ++i)
    {
        Model rock;
        rock.Add(MakeBoulder(m_Dice), Place{}.GetMatrix(0.45f));
        CNode* pRock = m_rStage.AddMovable(std::move(rock), *m_rLevel.m_pSceneRoot, m_Gully);
        pRock->SetHidden(true);
        pRocks->m_apRocks.push_back(pRock);
    }
    pRocks->m_pShadow = m_rLevel.New<CKShadowCpnt>();
    pRocks->m_pShadow->m_fWidth = pRocks->m_pShadow->m_fLength = 1.9f;
    pRocks->m_pShadow->m_fFadeHeight = 9.0f;
    pRocks->m_pShadow->m_fLeastScale = 0.35f;
    pRocks->m_pShadow->m_bAlways = true;
    pRocks->m_pDust = AddTrickle(m_rLevel);
    pRocks->m_pCrash = AddCrash(m_rLevel, m_rShop.m_Sounds.AddBang());
    pRocks->m_pTremor = MakeJolt(m_rLevel, 1.4f, 0.8f);
}

// Along the chasm, to where the way up begins. The eye is inside the wall, whose rocks are seen only from outside.
void GullyMaker::AddView()
{
    constexpr f32 k_fBelowBanks = 1.6f, k_fInWall = 0.3f;
    CKBox box;
    const CKVector3 avCorners[] = {
        m_Gully.ToWorld({-Gully::k_fHalfWidth, 0.0f, Gully::k_fChasm}),
        m_Gully.ToWorld({Gully::k_fHalfWidth, Gully::k_fBank - k_fBelowBanks, Gully::k_fFarBank})};
    GrowBoxByPoints(box, avCorners, 2);
    const CKVector3 vEye =
        m_Gully.ToWorld({-Gully::k_fHalfWidth - k_fInWall, Gully::k_fBottom + 3.0f, Gully::k_fFarBank - 2.4f});
    CKCameraTrackBase& rCamera = *AddFixedCamera(m_rLevel, vEye, box.minimum, box.maximum, 0.7f)->m_apCameras.front();
    rCamera.m_ui32Flags = CKCameraTrackBase::k_KeepsTarget;
    rCamera.m_v3TargetPoint = m_Gully.ToWorld({Gully::k_fWayUp + 1.0f, Gully::k_fBottom + 0.5f, Gully::k_fChasm});
    rCamera.m_Lens = m_rShop.MakeLens(66.0f);
}

void GullyMaker::AddShaft()
{
    constexpr f32 k_fX = -2.4f, k_fWide = 3.4f, k_fDeep = 2.2f; // right beside the last step: nobody falls in between
    const f32 z = Gully::k_fEnd - 0.5f * k_fDeep, left = k_fX - 0.5f * k_fWide, right = k_fX + 0.5f * k_fWide;
    const f32 front = Gully::k_fEnd - k_fDeep, back = Gully::k_fEnd + k_fIntoWall;
    AddSlab({{left, front}, {right, back}}, k_fFloor, k_fFloor + k_fPerch, 0, [](f32, f32) { return 1.0f; });
    AddFace({right, front}, {left, front}, k_fFloor, k_fFloor + k_fPerch);
    AddFace({left, front}, {left, back}, k_fFloor, k_fFloor + k_fPerch);
    AddFace({right, back}, {right, front}, k_fFloor, k_fFloor + k_fPerch);
    AddPiece(m_rShop, k_HammerShaft, MakeHammerShaft(), {u"The hammer's shaft", u"Le manche du marteau"},
             m_Gully.ToWorld({k_fX, k_fFloor + k_fPerch + 1.0f, z}));
}

// Plates on all three levels raise the steps to the shaft, side by side along the end of the gully.
class StepsMaker : ActedScene
{
public:
    explicit StepsMaker(Workshop& a_rShop) : ActedScene(a_rShop) {}

    void Add();
    void AddAdvice();
    void AddRestarts();

private:
    CKCinematicScene& MakeScene();
    Place At(const CKVector3& a_vPlace) const { return {m_Gully.ToWorld(a_vPlace), m_Gully.m_fHeading}; }

    const Place m_Gully = Gully::GetPlace();
};

void StepsMaker::Add()
{
    constexpr f32 k_fSeconds = 45.0f, k_fWide = 1.6f, k_fBehind = 1.1f;
    constexpr CKVector3 k_avPlates[] = {
        {3.6f, Gully::k_fBank, 22.0f}, {-3.6f, Gully::k_fBank + Gully::k_fStep, 28.8f}, {3.6f, k_fFloor, 35.3f}};
    std::vector<PlateStep> aSteps;
    for (u32 i = 0; i < std::size(k_avPlates); ++i)
    {
        const f32 height = k_fPerch * f32(i + 1) / f32(std::size(k_avPlates) + 1);
        aSteps.push_back({At(k_avPlates[i]),
                          At({3.5f - 1.7f * f32(i), k_fFloor, Gully::k_fEnd - k_fBehind}),
                          {k_fWide, height, 2.0f * k_fBehind}});
    }
    PlateGate steps = AddPlateSteps(m_rShop.m_rWorld, m_rShop.m_Stage, "hammer shaft steps", aSteps, k_fSeconds);
    steps.Answer(*AddPress(m_rLevel, m_rShop.m_Sounds));
    CKExplosionFxData& rDust = *AddCrash(m_rLevel, m_rShop.m_Sounds.AddBang());
    for (u32 i = 0; i < aSteps.size(); ++i)
        steps.m_aPressed[i]
            .Send(rDust, CKExplosionFxData::k_MsgPlayAtObject, steps.m_apLeaves[i])
            .Send(*AddStepNews(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
    steps.m_TooLate.If(GetStoryTask(m_rLevel, k_HammerShaft), CKGameModule::k_ui32IsDone, false)
        .Send(*AddStepsHint(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
    steps.m_Opens.Send(*m_rLevel.GetService<CKSrvSekensor>(), CKSrvSekensor::k_MessageStop)
        .Send(MakeScene(), CKCinematicScene::k_MessageStart);
}

// From the terrace below, with the shaft above them all.
CKCinematicScene& StepsMaker::MakeScene()
{
    auto& rView =
        AddView(AddCamera(At({2.6f, k_fFloor, 30.0f}), 3.4f, At({-0.6f, k_fFloor, Gully::k_fEnd}), 2.6f), 0.8f);
    auto& rPraise = AddWords(AddStepsPraise(m_rLevel.m_Speech));
    m_Scene.Begin({rView, rPraise});
    m_Scene.End(rPraise);
    m_Scene.SlideBars(0.4f);
    m_Scene.m_rScene.m_ui16State = CKCinematicScene::k_Once;
    return m_Scene.m_rScene;
}

// For whoever passes by, and for whoever has fallen into the chasm.
void StepsMaker::AddAdvice()
{
    constexpr f32 k_fRadius = 2.4f, k_fMouth = 6.0f;
    Scripts scripts(m_rLevel);
    const f32 middle = 0.5f * (Gully::k_fChasm + Gully::k_fFarBank);
    CKTriggerDomain& rDomain = scripts.AddDomain(*m_rLevel.m_pGameStructure, GetStoryTask(m_rLevel, k_HammerShaft));
    scripts.AddTrigger(rDomain)
        .When(scripts.AddZone(CKSphere{m_rShop.m_Stage.m_Land.Drop(m_Gully).m_vPoint, k_fMouth}).m_EnteredEvents)
        .Send(*AddGullySight(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
    ScriptTrigger fallen = scripts.AddTrigger(rDomain);
    for (const f32 x : {-3.0f, 0.0f, 3.0f})
        fallen.When(scripts.AddZone(CKSphere{At({x, Gully::k_fBottom, middle}).m_vPoint, k_fRadius}).m_EnteredEvents);
    fallen.Send(*AddChasmHint(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
}

// Whoever is knocked out begins again in the gully: before the chasm, or behind it once he has got there.
void StepsMaker::AddRestarts()
{
    constexpr f32 k_fHeight = 6.0f, k_fBehindEdge = 4.5f;
    const Words k_aName = {u"The gully", u"Le ravin"};
    CKQ4GameSpawnPoint& rMouth = m_rShop.AddStart("gully", 5, k_aName, m_Gully.At(-3.0f, 5.5f));
    CKQ4GameSpawnPoint& rBank =
        m_rShop.AddStart("gully bank", 6, k_aName, m_Gully.At(-1.0f, Gully::k_fFarBank + k_fBehindEdge));
    Scripts scripts(m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*m_rLevel.m_pGameStructure, GetStoryTask(m_rLevel, k_HammerShaft));
    const auto addTrigger = [&](f32 a_fFrom, f32 a_fTo)
    {
        CKBox box;
        const CKVector3 avCorners[] = {At({-Gully::k_fHalfWidth, Gully::k_fBank - 0.5f, a_fFrom}).m_vPoint,
                                       At({Gully::k_fHalfWidth, Gully::k_fBank + k_fHeight, a_fTo}).m_vPoint};
        GrowBoxByPoints(box, avCorners, 2);
        return scripts.AddTrigger(rDomain).When(scripts.AddZone(box).m_EnteredEvents);
    };
    addTrigger(Gully::k_fTongue, Gully::k_fChasm)
        .If(rBank, CKGameSpawnPoint::k_ui32IsCurrent, false)
        .Send(rMouth, CKGameSpawnPoint::k_MakeCurrent);
    addTrigger(Gully::k_fFarBank + 0.5f, Gully::k_fEnd).Send(rBank, CKGameSpawnPoint::k_MakeCurrent);
}
} // namespace

void AddHammerShaft(Workshop& a_rShop)
{
    GullyMaker maker(a_rShop);
    maker.AddGround();
    maker.AddSlabs();
    maker.AddShaft();
    maker.AddWalls();
    maker.AddPlants();
    maker.AddMist();
    maker.AddRockfall();
    maker.AddView();
}

void AddStepsToShaft(Workshop& a_rShop)
{
    StepsMaker maker(a_rShop);
    maker.Add();
    maker.AddAdvice();
    maker.AddRestarts();
}

// Followers take the way through the chasm. Up to the far bank they have help: who is stuck at a jump gets there.
void JoinBanksBeforeShaft(Workshop& a_rShop)
{
    constexpr u16 k_ui16Land = 0;
    constexpr f32 k_fTop = Gully::k_fBank + Gully::k_fLip, k_fHeadroom = 3.0f, k_fInset = 0.3f;
    constexpr f32 k_fRunUp = 2.2f, k_fSide = Gully::k_fHalfWidth - 1.0f;
    constexpr f32 k_fFront = Gully::k_fFarBank, k_fBack = Gully::k_fFarBank + Gully::k_fSlab;
    const Place gully = Gully::GetPlace();
    const auto makeBox = [&](f32 a_fFrom, f32 a_fTo)
    {
        CKBox box;
        const CKVector3 avCorners[] = {gully.ToWorld({-k_fSide, k_fTop, a_fFrom}),
                                       gully.ToWorld({k_fSide, k_fTop + k_fHeadroom, a_fTo})};
        GrowBoxByPoints(box, avCorners, 2);
        return box;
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
