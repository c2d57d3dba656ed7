#include "sample/figures/ChaffMeshes.h"

#include "authoring/Sculptor.h"
#include "authoring/stage/Place.h"
#include "core/CKAngles.h"
#include "core/CKShapes.h"

#include <cmath>

namespace figure
{
namespace
{
constexpr CKColour k_Timber = {146, 104, 66, 255}, k_Straw = {238, 202, 104, 255}, k_Sack = {222, 190, 134, 255};
constexpr CKColour k_Plum = k_ChaffCoat, k_Iron = {62, 58, 66, 255}, k_Linen = {238, 228, 204, 255};
constexpr CKColour k_Lamp = {255, 255, 255, 255}, k_Turnip = {236, 216, 226, 255}, k_Leaf = {104, 158, 70, 255};
constexpr CKColour k_Star = {255, 236, 110, 255};

// A stick from one place to another, thinner at its end.
void AddStick(Sculptor& a_rMesh, CKColour a_Colour, const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fThick,
              f32 a_fThin)
{
    CKVector3 vAlong = a_vTo - a_vFrom;
    const f32 length = NormalizeVector3(vAlong);
    CKMatrix place;
    MakeFrameFromUp(place, vAlong, std::abs(vAlong.x) > 0.9f ? CKVector3{0, 0, 1} : CKVector3{1, 0, 0});
    SetMatrixPosition(place, a_vFrom);
    a_rMesh.AddShape(
        a_Colour, {{length, 0}, {length, a_fThin}, {0, a_fThick}, {0, 0}},
        [place](const CKVector3& v) { return TransformPoint(place, v); }, 6);
}

void AddTuft(Sculptor& a_rMesh, const CKVector3& a_vFrom, const CKVector3& a_vWay)
{
    constexpr u32 k_ui32Stalks = 5;
    const f32 spread = 0.4f * LengthVector3(a_vWay);
    for (u32 i = 0; i < k_ui32Stalks; ++i)
    {
        const f32 angle = k_fTwoPi * f32(i) / k_ui32Stalks;
        const CKVector3 vAside = {spread * std::sin(angle), 0.2f * spread * std::sin(2.0f * angle),
                                  spread * std::cos(angle)};
        AddStick(a_rMesh, k_Straw, a_vFrom, a_vFrom + a_vWay + vAside, 0.022f, 0.008f);
    }
}

// He scowls.
void AddHead(Sculptor& a_rBody, const gfx::Ref<gfx::Texture>& a_pLamp)
{
    constexpr f32 k_fBrim = 1.66f;
    a_rBody.MoveWith(k_Head);
    a_rBody.AddEgg(k_Sack, {0, 1.5f, 0}, {0.2f, 0.22f, 0.19f}, 10);
    for (const f32 side : {1.0f, -1.0f})
    {
        a_rBody.AddEgg(k_Iron, {0.08f * side, 1.53f, 0.165f}, {0.036f, 0.04f, 0.022f}, 6);
        AddStick(a_rBody, k_Iron, {0.03f * side, 1.575f, 0.19f}, {0.14f * side, 1.64f, 0.15f}, 0.018f, 0.014f);
    }
    AddStick(a_rBody, k_Iron, {-0.09f, 1.395f, 0.155f}, {0.08f, 1.425f, 0.16f}, 0.013f, 0.011f);
    const auto lean = [](const CKVector3& v) {
        return CKVector3{v.x + 0.16f * v.y, k_fBrim + v.y - 0.1f * v.z, v.z - 0.02f};
    };
    a_rBody.AddShape(k_Straw,
                     {{0.32f, 0}, {0.25f, 0.14f}, {0.04f, 0.2f}, {-0.03f, 0.45f}, {-0.06f, 0.45f}, {-0.02f, 0.19f}},
                     lean, 12);
    a_rBody.AddShape(k_Lamp, {{0.2f, 0.15f}, {0.2f, 0.178f}, {0.03f, 0.226f}, {0.03f, 0.19f}}, lean, 12);
    for (gfx::Mesh::Part& rPart : a_rBody.GetMesh()->m_aParts)
        if (rPart.m_pMaterial->m_Colour == k_Lamp)
        {
            rPart.m_pMaterial->m_pTexture = a_pLamp;
            rPart.m_pMaterial->m_fAmbient = 1.0f; // it glows
        }
}

void AddArms(Sculptor& a_rBody, CKColour a_Coat)
{
    for (const Side& rSide : {k_Left, k_Right})
    {
        const auto [eUpper, eLower, eHand] = rSide.m_Arm;
        const CKVector3 &vShoulder = k_aJoints[eUpper].m_vPlace, &vElbow = k_aJoints[eLower].m_vPlace;
        const CKVector3& vWrist = k_aJoints[eHand].m_vPlace;
        a_rBody.MoveWith(eUpper);
        AddStick(a_rBody, a_Coat, vShoulder + CKVector3{-0.04f * rSide.m_fSign, 0.03f, 0}, vElbow, 0.095f, 0.08f);
        a_rBody.MoveWith(eLower);
        AddStick(a_rBody, a_Coat, vElbow + CKVector3{0, 0.02f, 0}, vElbow - CKVector3{0, 0.07f, 0}, 0.08f, 0.1f);
        AddStick(a_rBody, k_Timber, vElbow, vWrist, 0.034f, 0.03f);
        a_rBody.MoveWith(eHand);
        AddTuft(a_rBody, vWrist + CKVector3{0, 0.03f, 0}, {0, -0.17f, 0});
    }
}

// Above his hat, and to be seen across a whole fight: no straw looks like them.
gfx::Ref<gfx::Mesh> MakeStars()
{
    constexpr u32 k_ui32Stars = 3, k_ui32Points = 5;
    constexpr f32 k_fRing = 0.58f, k_fAbove = 0.25f, k_fSize = 0.36f, k_fRim = 0.07f, k_fWaist = 0.45f;
    constexpr f32 k_fHalfPoint = 180.0f / k_ui32Points * k_fDegreesToRadians;
    Sculptor stars;
    for (u32 star = 0; star < k_ui32Stars; ++star)
    {
        const CKVector3 vOut = GetBearing(360.0f * f32(star) / k_ui32Stars), vAside = {-vOut.z, 0, vOut.x};
        const auto place = [&](const CKVector3& v)
        {
            const bool bPoint = std::lround(std::atan2(v.x, v.z) / k_fHalfPoint) % 2 == 0;
            return vOut * (k_fRing + v.y) + k_vWorldUp * k_fAbove +
                   (vAside * v.x + k_vWorldUp * v.z) * (bPoint ? 1.0f : k_fWaist);
        };
        for (const auto& [colour, size, depth] :
             {std::tuple{k_Star, k_fSize, 0.13f}, {k_Iron, k_fSize + k_fRim, 0.5f * k_fRim}})
            stars.AddShape(colour, {{depth, 0}, {0, size}, {-depth, 0}}, place, 2 * k_ui32Points);
    }
    for (gfx::Mesh::Part& rPart : stars.GetMesh()->m_aParts)
        rPart.m_pMaterial->m_fAmbient = 4.0f;
    return stars.GetMesh();
}

// A pole whose end does the harm.
Sculptor MakePole(f32 a_fLength, f32 a_fBehind = 0.45f)
{
    Sculptor pole;
    AddStick(pole, k_Timber, {0, a_fBehind, 0}, {0, -a_fLength, 0}, 0.026f, 0.026f);
    return pole;
}

gfx::Ref<gfx::Mesh> MakeRake()
{
    constexpr f32 k_fLength = 0.85f;
    Sculptor rake = MakePole(k_fLength);
    AddStick(rake, k_Plum, {-0.26f, -k_fLength, 0}, {0.26f, -k_fLength, 0}, 0.034f, 0.034f);
    for (const f32 x : {-0.23f, -0.115f, 0.0f, 0.115f, 0.23f})
        AddStick(rake, k_Iron, {x, -k_fLength, 0}, {x, -k_fLength - 0.05f, 0.17f}, 0.02f, 0.008f);
    return rake.GetMesh();
}

gfx::Ref<gfx::Mesh> MakePitchfork()
{
    constexpr f32 k_fLength = 0.7f;
    Sculptor fork = MakePole(k_fLength);
    AddStick(fork, k_Iron, {-0.13f, -k_fLength, 0}, {0.13f, -k_fLength, 0}, 0.022f, 0.022f);
    for (const f32 x : {-0.13f, 0.0f, 0.13f})
        AddStick(fork, k_Iron, {x, -k_fLength, 0}, {x * 0.9f, -k_fLength - 0.36f, 0.03f}, 0.02f, 0.007f);
    return fork.GetMesh();
}

gfx::Ref<gfx::Mesh> MakeFlail()
{
    Sculptor flail = MakePole(0.34f, 0.12f);
    AddStick(flail, k_Iron, {0, -0.34f, 0}, {0.03f, -0.42f, 0}, 0.014f, 0.014f);
    AddStick(flail, k_Plum, {0.03f, -0.42f, 0}, {0.06f, -0.86f, 0.03f}, 0.04f, 0.055f);
    return flail.GetMesh();
}

// Looks along -y, away from the arm that it is on.
gfx::Ref<gfx::Mesh> MakeLid(bool a_bBroken)
{
    Sculptor lid;
    constexpr f32 k_fRadius = 0.36f;
    for (i32 board = -2; board <= 2; ++board)
    {
        if (a_bBroken && board > 0)
            continue;
        const f32 x = 0.145f * f32(board);
        const f32 half = std::sqrt(k_fRadius * k_fRadius - x * x) * (a_bBroken && board == 0 ? 0.6f : 1.0f);
        AddStick(lid, board % 2 ? k_Timber : k_Sack, {x, -0.06f, -half}, {x, -0.06f, half}, 0.075f, 0.075f);
    }
    lid.AddEgg(k_Iron, {0, -0.14f, 0}, {0.07f, 0.05f, 0.07f}, 8);
    return lid.GetMesh();
}

// Round his body, from below the arms to the post.
gfx::Ref<gfx::Mesh> MakeBarrel(bool a_bBroken)
{
    constexpr u32 k_ui32Staves = 10;
    Sculptor barrel;
    for (u32 i = 0; i < k_ui32Staves; ++i)
    {
        if (a_bBroken && i % 3 != 0)
            continue;
        const f32 angle = k_fTwoPi * f32(i) / k_ui32Staves;
        const CKVector3 vOut = {std::sin(angle), 0, std::cos(angle)};
        const f32 top = a_bBroken ? 0.02f * f32(i) : 0.2f;
        AddStick(barrel, i % 2 ? k_Timber : k_Sack, vOut * 0.36f + CKVector3{0, -0.42f, 0},
                 vOut * 0.36f + CKVector3{0, top, 0}, 0.115f, 0.105f);
    }
    for (const f32 height : {-0.3f, 0.04f})
        barrel.AddColumn(k_Iron, {{height + 0.05f, 0.44f}, {height + 0.05f, 0.485f}, {height, 0.485f}, {height, 0.44f}},
                         {}, 1.0f, 14);
    return barrel.GetMesh();
}

gfx::Ref<gfx::Mesh> MakeBasket()
{
    Sculptor basket;
    basket.AddColumn(k_Timber, {{0.16f, 0.16f}, {0.16f, 0.2f}, {-0.14f, 0.14f}, {-0.14f, 0}}, {}, 0.8f, 10);
    for (const CKVector3& v : {CKVector3{0.06f, 0.15f, 0.04f}, {-0.07f, 0.14f, 0}, {0.02f, 0.16f, -0.07f}})
        basket.AddEgg(k_Turnip, v, {0.075f, 0.07f, 0.07f}, 7);
    return basket.GetMesh();
}
} // namespace

gfx::Ref<gfx::Mesh> MakeChaffBody(const gfx::Ref<gfx::Texture>& a_pLamp, CKColour a_Coat)
{
    Sculptor body(0.8f);
    body.MoveWith(k_Pelvis);
    body.AddColumn(k_Timber, {{0.7f, 0}, {0.7f, 0.06f}, {0.14f, 0.07f}, {0.1f, 0.24f}, {0, 0.28f}, {0, 0}}, {}, 1.0f,
                   9);
    AddTuft(body, {0, 0.56f, 0}, {0, -0.24f, 0});
    // He bends at his waist.
    body.MoveWith(
        [](const CKVector3& v)
        {
            gfx::Skin::Vertex vertex;
            vertex.m_aui8Bones[0] = k_Pelvis;
            vertex.m_afWeights[0] = 1.0f;
            return Share(vertex, k_Chest, Ease(0.72f, 1.0f, v.y));
        });
    body.AddColumn(k_Straw, {{0.8f, 0.3f}, {0.62f, 0.33f}, {0.5f, 0.25f}, {0.42f, 0.06f}}, {}, 0.9f, 11);
    body.AddColumn(
        a_Coat,
        {{1.31f, 0}, {1.3f, 0.12f}, {1.2f, 0.25f}, {0.98f, 0.29f}, {0.74f, 0.335f}, {0.69f, 0.35f}, {0.69f, 0.28f}}, {},
        0.9f, 11);
    body.MoveWith(k_Chest);
    body.AddColumn(k_Linen, {{1.34f, 0.12f}, {1.33f, 0.16f}, {1.26f, 0.17f}, {1.25f, 0.12f}}, {}, 1.0f, 9);
    body.AddEgg(k_Linen, {0.1f, 0.95f, 0.265f}, {0.08f, 0.075f, 0.03f}, 6); // a patch
    AddArms(body, a_Coat);
    AddHead(body, a_pLamp);
    for (const Joint& rJoint : k_aJoints)
        SetMatrixPosition(body.GetMesh()->m_pSkin->m_aInverseBind.emplace_back(), -rJoint.m_vPlace);
    return body.GetMesh();
}

gfx::Ref<gfx::Mesh> MakeTurnip(f32 a_fHeight)
{
    Sculptor turnip;
    turnip.AddEgg(k_Turnip, {0, a_fHeight, 0}, {0.13f, 0.13f, 0.13f}, 10);
    turnip.AddEgg(k_Plum, {0, a_fHeight + 0.05f, 0}, {0.115f, 0.1f, 0.115f}, 10);
    AddStick(turnip, k_Leaf, {0, a_fHeight + 0.12f, 0}, {0.05f, a_fHeight + 0.27f, 0.02f}, 0.03f, 0.05f);
    return turnip.GetMesh();
}

std::vector<ChaffThing> MakeChaffThings(u8 a_ui8Type)
{
    constexpr CKVector3 k_vGrip = {0, -0.07f, 0};
    const ChaffThing stars = {MakeStars(), k_Head, {}};
    const ChaffThing rake = {MakeRake(), k_RightHand, k_vGrip, -30.0f};
    if (a_ui8Type == 2)
        return {stars, {MakeBasket(), k_Chest, {0, 0.1f, -0.34f}}, {MakeTurnip(-0.14f), k_RightHand, k_vGrip}};
    if (a_ui8Type % 2 == 1)
        return {stars,
                {MakeTurnip(-0.14f), k_RightHand, k_vGrip}, // a fist to remember
                {MakeBarrel(false), k_Chest, {}},
                {MakeBarrel(true), k_Chest, {}},
                rake};
    return {stars,
            rake,
            {MakePitchfork(), k_RightHand, k_vGrip, -20.0f},
            {MakeLid(false), k_LeftForearm, {0, -0.1f, 0.04f}, 90.0f},
            {MakeLid(true), k_LeftForearm, {0, -0.1f, 0.04f}, 90.0f},
            {MakeFlail(), k_RightHand, k_vGrip, -20.0f},
            {MakeFlail(), k_LeftHand, k_vGrip, -20.0f}};
}

} // namespace figure
