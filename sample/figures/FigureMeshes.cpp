#include "authoring/Pictures.h"
#include "authoring/Sculptor.h"
#include "sample/figures/FarFigure.h"

namespace figure
{
namespace
{
constexpr CKColour k_White;
constexpr CKColour k_Dark = {48, 34, 32, 255};
constexpr CKColour k_Lips = {136, 48, 48, 255};
constexpr CKColour k_Leather = {112, 70, 42, 255};
constexpr CKColour k_Straw = {232, 194, 108, 255};

constexpr CKVector3 k_vHead = {0, 1.475f, 0.015f};
constexpr CKVector3 k_vHeadRadii = {0.205f, 0.195f, 0.19f};

f32 GetHeight(Bone a_eBone)
{
    return k_aJoints[a_eBone].m_vPlace.y;
}

// How much a point belongs to the bone below a joint; the skin bends so far above and below it.
f32 GetShareBelow(Bone a_eJoint, f32 a_fReach, const CKVector3& a_vPoint)
{
    return Ease(GetHeight(a_eJoint) + a_fReach, GetHeight(a_eJoint) - a_fReach, a_vPoint.y);
}

Sculptor::Bones Along(const Limb& a_rLimb)
{
    return [a_rLimb](const CKVector3& v)
    {
        const gfx::Skin::Vertex upper = Share({}, a_rLimb.m_eUpper, 1.0f);
        const gfx::Skin::Vertex lower = Share(upper, a_rLimb.m_eLower, GetShareBelow(a_rLimb.m_eLower, 0.07f, v));
        return Share(lower, a_rLimb.m_eEnd, GetShareBelow(a_rLimb.m_eEnd, 0.04f, v));
    };
}

// The hem swings with the legs.
gfx::Skin::Vertex AlongTrunk(const CKVector3& v)
{
    const f32 legs = 0.8f * Ease(0.82f, 0.58f, v.y);
    const f32 left = legs * Ease(-0.11f, 0.11f, v.x);
    const gfx::Skin::Vertex trunk = Share(Share({}, k_Chest, 1.0f), k_Pelvis, GetShareBelow(k_Chest, 0.14f, v));
    return Share(Share(trunk, k_RightThigh, (legs - left) / (1.0f - left)), k_LeftThigh, left);
}

void AddTrunk(Sculptor& a_rBody, const Look& a_rLook)
{
    constexpr f32 k_fDepth = 0.82f;
    const auto add = [&](CKColour a_Colour, const Sculptor::Outline& a_rOutline)
    { a_rBody.AddColumn(a_Colour, a_rOutline, {}, k_fDepth, 16); };
    a_rBody.MoveWith(AlongTrunk);
    add(a_rLook.m_Tunic, {{1.29f, 0},
                          {1.27f, 0.11f},
                          {1.22f, 0.175f},
                          {1.13f, 0.195f},
                          {1.03f, 0.205f},
                          {0.94f, 0.2f},
                          {0.87f, 0.185f},
                          {0.8f, 0.21f},
                          {0.72f, 0.235f},
                          {0.64f, 0.252f}});
    add(a_rLook.m_Trim, {{0.64f, 0.252f}, {0.6f, 0.262f}, {0.59f, 0.245f}, {0.72f, 0}});
    add(k_Leather, {{0.905f, 0.185f}, {0.9f, 0.203f}, {0.845f, 0.203f}, {0.84f, 0.185f}});
    a_rBody.AddEgg(k_Straw, {0, 0.872f, 0.165f}, {0.042f, 0.038f, 0.016f}, 8); // buckle
    for (f32 height : {1.08f, 0.98f})
        a_rBody.AddEgg(k_Straw, {0, height, 0.166f}, {0.016f, 0.016f, 0.01f}, 6); // button

    add(a_rLook.m_Trim, {{1.33f, 0.09f}, {1.31f, 0.145f}, {1.27f, 0.165f}, {1.235f, 0.15f}}); // scarf
    a_rBody.AddEgg(a_rLook.m_Trim, {0.06f, 1.185f, 0.145f}, {0.04f, 0.075f, 0.022f}, 8);
}

void AddArm(Sculptor& a_rBody, const Look& a_rLook, const Side& a_rSide)
{
    const CKVector3 vAxis = {k_aJoints[a_rSide.m_Arm.m_eUpper].m_vPlace.x, 0, 0};
    a_rBody.MoveWith(Along(a_rSide.m_Arm));
    a_rBody.AddColumn(a_rLook.m_Tunic,
                      {{1.255f, 0},
                       {1.24f, 0.045f},
                       {1.19f, 0.072f},
                       {1.11f, 0.068f},
                       {1.04f, 0.06f},
                       {0.98f, 0.06f},
                       {0.92f, 0.057f},
                       {0.85f, 0.052f}},
                      vAxis, 1.0f, 10);
    a_rBody.AddColumn(a_rLook.m_Trim, {{0.865f, 0.05f}, {0.855f, 0.064f}, {0.815f, 0.064f}, {0.81f, 0}}, vAxis, 1.0f,
                      10);
    a_rBody.AddEgg(a_rLook.m_Skin, vAxis + CKVector3{0, 0.75f, 0}, {0.042f, 0.078f, 0.058f});
    a_rBody.AddEgg(a_rLook.m_Skin, vAxis + CKVector3{0, 0.765f, 0.055f}, {0.021f, 0.024f, 0.034f}, 6); // thumb
}

void AddLeg(Sculptor& a_rBody, const Look& a_rLook, const Side& a_rSide)
{
    const CKVector3 vAxis = {k_aJoints[a_rSide.m_Leg.m_eUpper].m_vPlace.x, 0, 0};
    a_rBody.MoveWith(Along(a_rSide.m_Leg));
    a_rBody.AddColumn(
        a_rLook.m_Trousers,
        {{0.72f, 0.07f}, {0.58f, 0.088f}, {0.48f, 0.082f}, {0.42f, 0.079f}, {0.36f, 0.076f}, {0.25f, 0.06f}}, vAxis,
        1.0f, 10);
    a_rBody.AddColumn(
        k_Leather,
        {{0.275f, 0.055f}, {0.27f, 0.083f}, {0.225f, 0.08f}, {0.215f, 0.065f}, {0.13f, 0.06f}, {0.05f, 0.062f}}, vAxis,
        1.0f, 10);
    a_rBody.MoveWith(a_rSide.m_Leg.m_eEnd);
    a_rBody.AddBall(
        k_Leather, // a shoe: flat below, thicker at the toes
        [&](const CKVector3& v)
        {
            const f32 thickness = 0.075f + 0.012f * v.z;
            return vAxis + CKVector3{v.x * thickness, std::max(0.0f, 0.04f + v.y * thickness), 0.05f + v.z * 0.135f};
        },
        12);
}

// A flat bump on the face, measured from its middle. Its ends curve up by so much.
void AddFeature(Sculptor& a_rBody, CKColour a_Colour, const CKVector2& a_vPlace, const CKVector3& a_vRadii,
                f32 a_fCurve = 0.0f, u32 a_ui32Sides = 10)
{
    a_rBody.AddBall(
        a_Colour,
        [&](const CKVector3& v)
        {
            const f32 x = a_vPlace.x + v.x * a_vRadii.x;
            const f32 y = a_vPlace.y + v.y * a_vRadii.y + v.x * v.x * a_fCurve;
            const f32 out = std::hypot(x / k_vHeadRadii.x, y / k_vHeadRadii.y);
            const f32 skin = k_vHeadRadii.z * std::sqrt(1.0f - out * out);
            return k_vHead + CKVector3{x, y, skin + v.z * a_vRadii.z};
        },
        a_ui32Sides);
}

void AddFace(Sculptor& a_rBody, const Look& a_rLook)
{
    const CKColour skin = a_rLook.m_Skin;
    const CKColour blush = {skin.r, u8(skin.g * 0.8f), u8(skin.b * 0.84f), 255};
    a_rBody.AddEgg(skin, k_vHead, k_vHeadRadii, 18);
    a_rBody.AddEgg(blush, k_vHead + CKVector3{0, -0.028f, 0.192f}, {0.036f, 0.03f, 0.034f}); // nose
    for (f32 side : {1.0f, -1.0f})
    {
        a_rBody.AddEgg(skin, k_vHead + CKVector3{side * 0.205f, -0.02f, 0}, {0.028f, 0.046f, 0.034f}, 8); // ear
        AddFeature(a_rBody, k_White, {side * 0.074f, 0.02f}, {0.036f, 0.043f, 0.006f});
        AddFeature(a_rBody, k_Dark, {side * 0.069f, 0.017f}, {0.023f, 0.03f, 0.012f});
        AddFeature(a_rBody, k_White, {side * 0.069f + 0.007f, 0.029f}, {0.007f, 0.008f, 0.016f}); // glint
        AddFeature(a_rBody, a_rLook.m_Hair, {side * 0.078f, 0.086f}, {0.036f, 0.009f, 0.008f}, -0.01f);
        AddFeature(a_rBody, blush, {side * 0.122f, -0.052f}, {0.032f, 0.024f, 0.003f});
        if (a_rLook.m_bBeard)
            AddFeature(a_rBody, a_rLook.m_Hair, {side * 0.052f, -0.068f}, {0.058f, 0.021f, 0.03f}, 0.012f);
    }
    AddFeature(a_rBody, k_Lips, {0, -0.1f}, {0.052f, 0.013f, 0.005f}, 0.022f); // smile
    if (a_rLook.m_bBeard)
        a_rBody.AddEgg(a_rLook.m_Hair, k_vHead + CKVector3{0, -0.165f, 0.085f}, {0.115f, 0.085f, 0.09f});
}

// Heights from the middle of the head. It is pushed back, and its tip droops by so much.
void AddHat(Sculptor& a_rBody, CKColour a_Colour, const Sculptor::Outline& a_rOutline, f32 a_fDroop = 0.0f)
{
    CKMatrix tilt;
    SetMatrixRotation(tilt, {1, 0, 0}, -16.0f);
    const auto wear = [&](const CKVector3& v)
    {
        const f32 above = std::max(0.0f, v.y - 0.17f);
        return k_vHead + TransformVector(tilt, v + CKVector3{1.2f, -0.4f, -0.3f} * (a_fDroop * above * above));
    };
    a_rBody.AddShape(a_Colour, a_rOutline, wear, 16);
}

void AddHair(Sculptor& a_rBody, const Look& a_rLook)
{
    const auto addLock = [&](const CKVector3& a_vPlace, const CKVector3& a_vRadii, u32 a_ui32Sides = 8)
    { a_rBody.AddEgg(a_rLook.m_Hair, k_vHead + a_vPlace, a_vRadii, a_ui32Sides); };
    addLock({0, 0.022f, -0.04f}, {0.214f, 0.192f, 0.185f}, 18);
    addLock({0.06f, 0.14f, 0.09f}, {0.105f, 0.05f, 0.065f}, 10); // parted
    addLock({-0.085f, 0.13f, 0.08f}, {0.08f, 0.05f, 0.065f}, 10);
    switch (a_rLook.m_eHead)
    {
    case Head::Cap:
        AddHat(a_rBody, a_rLook.m_Trim,
               {{0.46f, 0}, {0.42f, 0.04f}, {0.36f, 0.085f}, {0.29f, 0.135f}, {0.22f, 0.18f}, {0.14f, 0.205f}}, 1.5f);
        AddHat(a_rBody, Shade(a_rLook.m_Trim, 0.72f),
               {{0.16f, 0.19f}, {0.145f, 0.222f}, {0.1f, 0.232f}, {0.08f, 0.19f}});
        break;
    case Head::StrawHat:
        AddHat(a_rBody, k_Straw,
               {{0.29f, 0},
                {0.275f, 0.11f},
                {0.23f, 0.175f},
                {0.13f, 0.205f},
                {0.1f, 0.35f},
                {0.085f, 0.35f},
                {0.1f, 0.17f}});
        AddHat(a_rBody, a_rLook.m_Trim, {{0.18f, 0.195f}, {0.125f, 0.215f}});
        break;
    case Head::Plaits:
        for (f32 side : {1.0f, -1.0f})
        {
            for (f32 i : {0.0f, 1.0f, 2.0f})
                addLock({side * (0.19f + 0.038f * i), -0.04f - 0.052f * i, -0.075f},
                        CKVector3{1, 1, 1} * (0.058f - 0.007f * i));
            a_rBody.AddEgg(a_rLook.m_Trim, k_vHead + CKVector3{side * 0.29f, -0.185f, -0.075f},
                           {0.036f, 0.022f, 0.036f}, 8);
        }
        break;
    case Head::Bun:
        addLock({0, 0.235f, -0.11f}, {0.092f, 0.085f, 0.092f}, 10);
        a_rBody.AddEgg(a_rLook.m_Trim, k_vHead + CKVector3{0, 0.19f, -0.095f}, {0.098f, 0.035f, 0.098f});
        break;
    }
}

void AddLantern(Sculptor& a_rLoad)
{
    constexpr u32 k_ui32Sides = 6;
    a_rLoad.AddHandle(k_Dark, 0.05f, 0.11f, 0.007f);
    a_rLoad.AddColumn(k_Dark, {{-0.07f, 0}, {-0.085f, 0.03f}, {-0.135f, 0.1f}, {-0.145f, 0.1f}, {-0.145f, 0}}, {}, 1.0f,
                      k_ui32Sides);
    a_rLoad.AddColumn(k_Dark, {{-0.29f, 0}, {-0.29f, 0.085f}, {-0.315f, 0.09f}, {-0.315f, 0}}, {}, 1.0f, k_ui32Sides);
    for (u32 i = 0; i < k_ui32Sides; ++i)
    {
        const f32 angle = k_fTwoPi * f32(i) / k_ui32Sides;
        a_rLoad.AddColumn(k_Dark, {{-0.14f, 0.006f}, {-0.295f, 0.006f}},
                          CKVector3{std::sin(angle), 0, std::cos(angle)} * 0.076f, 1.0f, 4);
    }
}

void AddBasket(Sculptor& a_rLoad)
{
    constexpr CKColour k_Wicker = {188, 136, 72, 255};
    constexpr CKColour k_Apple = {214, 52, 40, 255};
    constexpr CKVector3 k_vApple = {0.05f, 0.047f, 0.05f};
    a_rLoad.AddHandle(k_Wicker, 0.145f, 0.21f, 0.011f);
    a_rLoad.AddColumn(k_Wicker, {{-0.23f, 0}, {-0.23f, 0.1f}, {-0.195f, 0.11f}, {-0.205f, 0.128f}, {-0.23f, 0.116f}},
                      {}, 1.25f);
    a_rLoad.AddColumn(Shade(k_Wicker, 0.8f), {{-0.23f, 0.116f}, {-0.29f, 0.108f}, {-0.335f, 0.08f}, {-0.34f, 0}}, {},
                      1.25f);
    a_rLoad.AddEgg(k_Apple, {0.04f, -0.19f, 0.05f}, k_vApple, 8);
    a_rLoad.AddEgg(k_Apple, {0.01f, -0.185f, -0.065f}, k_vApple, 8);
    a_rLoad.AddEgg({160, 196, 60, 255}, {-0.05f, -0.19f, 0.02f}, k_vApple, 8);
}
} // namespace

std::vector<gfx::Hierarchy::Node> MakeSkeleton()
{
    std::vector<gfx::Hierarchy::Node> aNodes;
    for (u8 bone = 0; bone < k_BoneCount; ++bone)
    {
        const auto hangsLaterFrom = [bone](u8 a_ui8Parent)
        {
            return std::any_of(k_aJoints + bone + 1, std::end(k_aJoints),
                               [a_ui8Parent](const Joint& a_rJoint) { return a_rJoint.m_eParent == a_ui8Parent; });
        };
        aNodes.push_back(
            {.m_i32Id = bone, .m_bPop = !hangsLaterFrom(bone), .m_bPush = hangsLaterFrom(k_aJoints[bone].m_eParent)});
    }
    return aNodes;
}

static void FinishBody(gfx::Mesh& a_rBody)
{
    for (const Joint& rJoint : k_aJoints)
        SetMatrixPosition(a_rBody.m_pSkin->m_aInverseBind.emplace_back(), -rJoint.m_vPlace);
}

gfx::Ref<gfx::Mesh> MakeBody(const Look& a_rLook, f32 a_fDetail)
{
    Sculptor body(a_fDetail);
    AddTrunk(body, a_rLook);
    for (const Side& rSide : {k_Left, k_Right})
    {
        AddArm(body, a_rLook, rSide);
        AddLeg(body, a_rLook, rSide);
    }
    body.MoveWith(k_Head);
    AddFace(body, a_rLook);
    AddHair(body, a_rLook);
    FinishBody(*body.GetMesh());
    return body.GetMesh();
}

gfx::Ref<gfx::Mesh> MakeFarBody(const Look& a_rLook)
{
    constexpr u32 k_ui32Sides = 6, k_ui32LimbSides = 4;
    Sculptor body;
    body.MoveWith(AlongTrunk);
    body.AddColumn(a_rLook.m_Tunic, {{1.27f, 0.1f}, {1.12f, 0.2f}, {0.62f, 0.25f}}, {}, 0.82f, k_ui32Sides);
    body.AddColumn(a_rLook.m_Trim, {{1.34f, 0}, {1.24f, 0.17f}}, {}, 0.82f, k_ui32Sides);
    for (const Side& rSide : {k_Left, k_Right})
    {
        const CKVector3 vShoulder = {k_aJoints[rSide.m_Arm.m_eUpper].m_vPlace.x, 0, 0};
        const CKVector3 vHip = {k_aJoints[rSide.m_Leg.m_eUpper].m_vPlace.x, 0, 0};
        body.MoveWith(Along(rSide.m_Arm));
        body.AddColumn(a_rLook.m_Tunic, {{1.26f, 0.05f}, {0.83f, 0.065f}}, vShoulder, 1.0f, k_ui32LimbSides);
        body.AddColumn(a_rLook.m_Skin, {{0.83f, 0.06f}, {0.67f, 0}}, vShoulder, 1.0f, k_ui32LimbSides);
        body.MoveWith(Along(rSide.m_Leg));
        body.AddColumn(a_rLook.m_Trousers, {{0.7f, 0.09f}, {0.26f, 0.08f}}, vHip, 1.0f, k_ui32LimbSides);
        body.AddColumn(k_Leather, {{0.26f, 0.09f}, {0.0f, 0.08f}}, vHip, 1.0f, k_ui32LimbSides);
    }
    body.MoveWith(k_Head);
    body.AddEgg(a_rLook.m_Skin, k_vHead, k_vHeadRadii, k_ui32Sides);
    body.AddEgg(a_rLook.m_Hair, k_vHead + CKVector3{0, 0.05f, -0.05f}, {0.225f, 0.19f, 0.19f}, k_ui32Sides);
    for (const f32 side : {1.0f, -1.0f})
        AddFeature(body, k_Dark, {side * 0.072f, 0.012f}, {0.03f, 0.036f, 0.012f}, 0.0f, k_ui32LimbSides);
    AddFeature(body, k_Lips, {0, -0.09f}, {0.055f, 0.02f, 0.01f}, 0.022f, k_ui32LimbSides);
    if (a_rLook.m_eHead == Head::Cap)
        body.AddColumn(a_rLook.m_Trim, {{0.42f, 0}, {0.09f, 0.23f}}, k_vHead, 1.0f, k_ui32Sides);
    else if (a_rLook.m_eHead == Head::StrawHat)
        body.AddColumn(k_Straw, {{0.29f, 0}, {0.13f, 0.2f}, {0.09f, 0.35f}}, k_vHead, 1.0f, k_ui32Sides);
    FinishBody(*body.GetMesh());
    return body.GetMesh();
}

gfx::Ref<gfx::Mesh> MakeLoad(Load a_eLoad)
{
    Sculptor load;
    if (a_eLoad == Load::Lantern)
        AddLantern(load);
    else
        AddBasket(load);
    return load.GetMesh();
}

gfx::Ref<gfx::Mesh> MakeLanternGlass()
{
    Sculptor glass;
    glass.AddColumn({255, 196, 84, 255}, {{-0.145f, 0.072f}, {-0.185f, 0.072f}}, {}, 1.0f, 6);
    glass.AddColumn({255, 238, 160, 255}, {{-0.185f, 0.072f}, {-0.29f, 0.072f}}, {}, 1.0f, 6);
    glass.GetMesh()->m_ui32Flags = 0;
    return glass.GetMesh();
}

} // namespace figure
