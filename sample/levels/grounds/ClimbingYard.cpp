// Corner A: everything that a hero can climb, jump and hang from. Edges in red and white can be caught.

#include "authoring/Curves.h"
#include "authoring/stage/Solids.h"
#include "render/CKSpline4.h"
#include "render/CSGRootNode.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Furniture.h"
#include "sample/props/Ledges.h"
#include "showcase/CKHkShowCurveRider.h"
#include "world/CCollisionMeshBase.h"

namespace
{
using Ground = CCollisionMeshBase;

constexpr Finish k_Warning = {{}, k_Red};

// As he comes in, x runs to his right and z towards him.
class Yard
{
public:
    Yard(Workshop& a_rShop, const Place& a_rMiddle) : m_rShop(a_rShop), m_Middle(a_rShop.m_Stage.m_Land.Drop(a_rMiddle))
    {
    }

    void AddSteps();
    void AddWalls();
    void AddCorners();
    void AddCourse();

private:
    void Put(const Model& a_rModel) { m_rShop.m_Stage.Put(a_rModel, m_Middle); }
    void AddFerry(const CKVector3& a_vFrom, const CKVector3& a_vTo);

    Workshop& m_rShop;
    const Place m_Middle;
};

// What he walks over, jumps onto and bounces from.
void Yard::AddSteps()
{
    Put(MakeBlock({0, 0, 6.3f}, {4.5f, 0.25f, 1.0f}));
    Put(MakeBlock({4.2f, 0, 4.3f}, {2.0f, 1.2f, 2.0f}));

    constexpr CKVector3 k_vFoot = {8.2f, 0, 5.4f}, k_vSize = {2.2f, 0.4f, 2.2f};
    Model drum;
    for (f32 x : {-1.0f, 1.0f})
        for (f32 z : {-1.0f, 1.0f})
            drum.AddBox(k_Timber, k_vFoot + CKVector3{x, -0.3f, z}, {0.22f, 0.74f, 0.22f});
    for (const auto& [radius, height, finish] :
         {std::tuple(1.08f, 0.36f, k_Warning), {0.78f, 0.375f, k_Linen}, {0.45f, 0.39f, k_Warning}})
        drum.AddTurned(finish, k_vFoot, {{radius, 0.1f}, {radius, height}, {0, height}}, 16);
    drum.AddPlatform(k_vFoot, k_vSize, Ground::k_Bouncing);
    Put(drum);
}

// Two that are caught from the floor and after a jump in the air; a ledge with another above it; and two that face each
// other, for whoever pushes off.
void Yard::AddWalls()
{
    Put(MakeLedge({-8.2f, 0, 5.6f}, {3.4f, 2.4f, 1.0f}));
    Put(MakeLedge({-8.2f, 0, 2.4f}, {3.4f, 3.6f, 1.0f}));

    // The upper one's wall is 0.2 behind the lower one's edge, which reaches under it.
    constexpr f32 k_fFront = -1.0f, k_fDepth = 0.32f, k_fSetBack = 0.2f;
    Put(MakeLedge({-8.2f, 0, k_fFront - 0.5f * k_fDepth}, {3.4f, 2.2f, k_fDepth}));
    Put(MakeLedge({-8.2f, 0, k_fFront - k_fSetBack - 0.5f}, {3.4f, 3.2f, 1.0f}));

    constexpr f32 k_fBetween = 2.5f, k_fThickness = 0.9f;
    for (f32 side : {-0.5f, 0.5f})
        Put(MakeLedge({-1.8f + side * (k_fBetween + k_fThickness), 0, -0.4f}, {k_fThickness, 3.4f, 3.4f}));
}

// To shuffle round: an L, and a block that stands by itself.
void Yard::AddCorners()
{
    constexpr f32 k_fHeight = 2.4f, k_fWide = 1.2f;
    Put(MakeLedge({5.4f, 0, -2.6f}, {k_fWide, k_fHeight, k_fWide}));
    Put(MakeLedge({3.7f, 0, -2.6f}, {2.2f, k_fHeight, k_fWide}));
    Put(MakeLedge({5.4f, 0, -0.8f}, {k_fWide, k_fHeight, 2.4f}));
    Put(MakeLedge({8.7f, 0, 0.2f}, {1.6f, k_fHeight, 1.6f}));
}

// Along the back: up a block, over a pit, on by a ferry, and down a slide.
void Yard::AddCourse()
{
    constexpr f32 k_fTop = 2.4f, k_fZ = -7.9f, k_fDepth = 2.2f;
    Put(MakeBlock({-9.1f, 0, -5.2f}, {2.0f, 1.2f, 1.8f}));
    for (f32 x : {-8.9f, -3.4f, 4.1f})
        Put(MakeLedge({x, 0, k_fZ}, {2.5f, k_fTop, k_fDepth}));

    Model pit;
    const CKVector3 vPit = {-6.15f, 0, k_fZ};
    pit.AddBox({Stuff::Rock, Rgb(0x4C3440)}, vPit - k_vUpwards * 0.3f, {2.9f, 0.36f, k_fDepth});
    for (f32 x = -1.2f; x < 1.3f; x += 0.4f)
        for (f32 z = -0.8f; z < 0.9f; z += 0.53f)
            pit.AddTurned(k_Iron, vPit + CKVector3{x, 0, z}, {{0.09f, 0}, {0, 0.5f}}, 5);
    pit.AddPlatform(vPit, {2.98f, 0.08f, k_fDepth}, Ground::k_Deadly);
    for (f32 side : {-1.0f, 1.0f})
        pit.AddBox(k_Warning, vPit + CKVector3{0, -0.2f, side * (0.5f * k_fDepth + 0.06f)}, {2.9f, 0.55f, 0.12f});
    Put(pit);
    AddFerry({-1.15f, k_fTop, k_fZ}, {1.85f, k_fTop, k_fZ});

    constexpr f32 k_fLength = 3.4f;
    const CKVector3 vFoot = {5.35f + 0.5f * k_fLength, 0, k_fZ};
    const CKVector3 vLow = {0.5f * k_fLength, 0.04f, 0}, vHigh = {-0.5f * k_fLength, k_fTop, 0}, vSide = {0, 0, 0.9f};
    Model slide, chute;
    slide.AddQuad(k_Planks, {vHigh - vSide, vHigh + vSide, vLow + vSide, vLow - vSide});
    for (f32 side : {-1.0f, 1.0f})
    {
        slide.AddBeam(k_Warning, vHigh + vSide * side, vLow + vSide * side, 0.22f);
        slide.AddBeam(k_Timber, {0, -0.3f, side * 0.8f}, {0, 0.5f * k_fTop, side * 0.8f}, 0.16f);
    }
    chute.AddPlatform({}, {1.8f, 0.04f, k_fLength}, Ground::k_Steep, k_fTop - 0.04f);
    slide.Add(chute, Place{{}, 270.0f});
    Model placed;
    placed.Add(slide, Place{vFoot});
    Put(placed);
}

// It hangs from a beam, and swings to and fro below it.
void Yard::AddFerry(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    constexpr f32 k_fSize = 1.6f, k_fThickness = 0.2f, k_fRope = 3.1f;
    Stage& rStage = m_rShop.m_Stage;
    const CKVector3 vBeam = k_vUpwards * k_fRope, vOut = GetUnit(a_vTo - a_vFrom) * 1.2f;
    Model gallows;
    gallows.AddBeam(k_Timber, a_vFrom - vOut + vBeam, a_vTo + vOut + vBeam, 0.2f);
    for (const CKVector3& vEnd : {a_vFrom - vOut, a_vTo + vOut})
    {
        const CKVector3 vSide = {0, 0, 1.25f}, vTop = vEnd + vBeam - k_vUpwards * 0.15f; // clear of the ledges
        gallows.AddBeam(k_Timber, vTop - vSide * 1.15f, vTop + vSide * 1.15f, 0.17f);
        for (const CKVector3& vPost : {vTop - vSide, vTop + vSide})
            gallows.AddBeam(k_Timber, {vPost.x, -0.3f, vPost.z}, vPost, 0.17f);
    }
    Put(gallows);

    Model ferry;
    ferry.AddBox(k_Planks, k_vUpwards * -k_fThickness, {k_fSize, k_fThickness, k_fSize});
    ferry.AddPlatform(k_vUpwards * -k_fThickness, {k_fSize, k_fThickness, k_fSize});
    const f32 half = 0.5f * k_fSize;
    for (f32 x : {-half, half})
    {
        AddStripes(ferry, {x, -0.08f, -half}, {x, -0.08f, half});
        for (f32 z : {-half, half})
            ferry.AddBeam(k_Linen, {x, 0, z}, {0, k_fRope, 0}, 0.045f);
    }
    const Model::Solid ground = ferry.m_aSolids.front();
    CNode* pNode = rStage.AddMovable(std::move(ferry), *m_rShop.m_rLevel.m_pSceneRoot,
                                     {m_Middle.ToWorld(a_vFrom), m_Middle.m_fHeading});
    AddMovingPlatform(m_rShop.m_rLevel, *pNode, ground);

    auto* pRider = m_rShop.m_rLevel.AddActor<CKHkShowCurveRider>();
    auto* pWay = m_rShop.m_rLevel.New<CKSpline4>();
    const CKVector3 vFrom = m_Middle.ToWorld(a_vFrom), vTo = m_Middle.ToWorld(a_vTo);
    MakeCurve(*pWay, std::array{vFrom, MixVector3(vFrom, vTo, 1.0f / 3.0f), MixVector3(vFrom, vTo, 2.0f / 3.0f), vTo});
    pRider->m_pNode = pNode;
    pRider->m_pCurve = pWay;
    pRider->m_fSpeed = 0.9f;
    pRider->m_bShuttles = true;
}
} // namespace

void AddClimbingYard(Workshop& a_rShop, const Place& a_rMiddle)
{
    Yard yard(a_rShop, a_rMiddle);
    yard.AddSteps();
    yard.AddWalls();
    yard.AddCorners();
    yard.AddCourse();
}
