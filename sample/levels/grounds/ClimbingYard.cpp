// Corner A: everything that a hero can climb, jump and hang from. Edges in red and white can be caught.

#include "mechanisms/CKHkPlatform.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Ferry.h"
#include "sample/props/Furniture.h"
#include "sample/props/Ledges.h"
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
    AddFerry(m_rShop.m_Stage, m_Middle, {1.85f, k_fTop, k_fZ}, {-1.15f, k_fTop, k_fZ}, 1.6f).m_pSounds =
        m_rShop.m_Sounds.AddPlatform();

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
} // namespace

void AddClimbingYard(Workshop& a_rShop, const Place& a_rMiddle)
{
    Yard yard(a_rShop, a_rMiddle);
    yard.AddSteps();
    yard.AddWalls();
    yard.AddCorners();
    yard.AddCourse();
}
