// The dial as it is seen from behind, and the wheels that turn its hands.

#include "authoring/Motions.h"
#include "authoring/PenLetters.h"
#include "authoring/Pictures.h"
#include "authoring/Plates.h"
#include "authoring/World.h"
#include "render/CSGRootNode.h"
#include "sample/levels/loft/Loft.h"

namespace loft
{
namespace
{
constexpr i32 k_i32Size = 512;
constexpr f32 k_fHalf = k_i32Size * 0.5f;

// From the middle: 0 upwards, clockwise as seen from outside. The radius is a part of the dial's.
CKVector2 GetDialPoint(f32 a_fTurn, f32 a_fRadius, f32 a_fAside = 0.0f)
{
    const f32 radians = a_fTurn * k_fDegreesToRadians;
    const CKVector2 vOut = {-std::sin(radians), -std::cos(radians)};
    const CKVector2 vAside = {vOut.y, -vOut.x};
    return CKVector2{k_fHalf, k_fHalf} + (vOut * a_fRadius + vAside * a_fAside) * k_fHalf;
}

void DrawNumeral(gfx::Image& a_rInk, f32 a_fTurn, std::string_view a_sNumeral)
{
    constexpr f32 k_fFoot = 0.7f, k_fTop = 0.89f, k_fPen = 4.6f;
    const auto getWidth = [](char a_cLetter) { return a_cLetter == 'I' ? 0.052f : 0.095f; };
    f32 aside = 0.0f;
    for (const char cLetter : a_sNumeral)
        aside -= getWidth(cLetter) * 0.5f;
    for (const char cLetter : a_sNumeral)
    {
        const f32 width = getWidth(cLetter), middle = aside + width * 0.5f, half = width * 0.34f;
        const auto draw = [&](f32 a_fTopAside, f32 a_fFootAside)
        {
            DrawPenLine(a_rInk, GetDialPoint(a_fTurn, k_fTop, middle + a_fTopAside),
                        GetDialPoint(a_fTurn, k_fFoot, middle + a_fFootAside), k_fPen);
        };
        if (cLetter == 'I')
            draw(0, 0);
        else if (cLetter == 'V')
        {
            draw(-half, 0);
            draw(half, 0);
        }
        else
        {
            draw(-half, half);
            draw(half, -half);
        }
        aside += width;
    }
}

void DrawHand(gfx::Image& a_rInk, f32 a_fTurn, f32 a_fLength, f32 a_fPen)
{
    DrawPenLine(a_rInk, GetDialPoint(a_fTurn, -0.14f), GetDialPoint(a_fTurn, a_fLength), a_fPen);
    DrawPenLine(a_rInk, GetDialPoint(a_fTurn, a_fLength * 0.66f), GetDialPoint(a_fTurn, a_fLength * 0.74f),
                a_fPen * 2.1f);
}

gfx::Image DrawIron()
{
    constexpr const char* k_aszNumerals[] = {"XII", "I",   "II",   "III", "IIII", "V",
                                             "VI",  "VII", "VIII", "IX",  "X",    "XI"};
    gfx::Image ink(k_i32Size, k_i32Size, {0, 0, 0, 0});
    for (f32 radius : {0.63f, 0.96f})
        for (f32 turn = 0.0f; turn < 360.0f; turn += 3.0f)
            DrawPenLine(ink, GetDialPoint(turn, radius), GetDialPoint(turn + 3.0f, radius),
                        radius > 0.9f ? 6.0f : 3.0f);
    for (u32 i = 0; i < std::size(k_aszNumerals); ++i)
    {
        const f32 turn = 30.0f * f32(i);
        DrawNumeral(ink, turn, k_aszNumerals[i]);
        DrawPenLine(ink, GetDialPoint(turn + 15.0f, 0.2f), GetDialPoint(turn + 15.0f, 0.63f), 2.2f);
    }
    for (f32 turn = 0.0f; turn < 360.0f; turn += 15.0f)
        DrawPenLine(ink, GetDialPoint(turn, 0.2f), GetDialPoint(turn + 15.0f, 0.2f), 2.6f);
    DrawHand(ink, 345.0f, 0.84f, 5.0f); // between two numerals
    DrawHand(ink, 149.0f, 0.55f, 7.0f);
    DrawPenLine(ink, {k_fHalf, k_fHalf}, {k_fHalf, k_fHalf}, 17.0f);
    return ink;
}

// Milk glass with the low sun behind it.
gfx::Image PaintDial()
{
    constexpr Tint k_Sun = Rgb(0xFFF6D0), k_Near = Rgb(0xFFD078), k_Far = Rgb(0xF08C48), k_Iron = Rgb(0x38242C);
    constexpr CKVector2 k_vSun = {0.44f * k_i32Size, 0.6f * k_i32Size};
    const gfx::Image iron = DrawIron();
    return Paint(k_i32Size,
                 [&](i32 x, i32 y)
                 {
                     const f32 distance = std::hypot(f32(x) - k_vSun.x, f32(y) - k_vSun.y) / k_fHalf;
                     Tint glass = MixVector3(k_Near, k_Far, Ease(0.1f, 1.25f, distance));
                     glass = MixVector3(k_Sun, glass, Ease(0.04f, 0.5f, distance));
                     glass = glass * (0.95f + 0.08f * GetGrain(x, y, k_i32Size));
                     return ToColour(MixVector3(glass, k_Iron, f32(iron.At(x, y).a) / 255.0f * 0.94f));
                 });
}

// What falls through it: brightest in the middle, with the shadows of the iron.
gfx::Image PaintShaft()
{
    return Paint(64,
                 [](i32 x, i32 y)
                 {
                     const f32 aside = std::abs(f32(x) - 31.5f) / 31.5f;
                     const f32 along = f32(y) / 63.0f;
                     const f32 streak = 0.7f + 0.3f * std::cos(f32(x) * 0.9f);
                     return CKColour{255, 255, 255,
                                     u8(255.0f * Ease(1.0f, 0.35f, aside) * streak * Ease(1.0f, 0.2f, along) *
                                        Ease(0.0f, 0.25f, along))};
                 });
}

Model::Part MakeSheet(const std::array<CKVector3, 4>& a_avCorners, const Tint& a_rTint, f32 a_fAlpha)
{
    constexpr CKVector2 k_avUvs[] = {{0.02f, 0.02f}, {0.02f, 0.98f}, {0.98f, 0.98f}, {0.98f, 0.02f}};
    Model::Part sheet;
    for (std::size_t i = 0; i < a_avCorners.size(); ++i)
        sheet.m_aVertices.push_back({a_avCorners[i], {0, 0, 1}, k_avUvs[i], a_rTint, a_fAlpha});
    sheet.m_aui32Indices = {0, 1, 2, 0, 2, 3};
    return sheet;
}

// Sheets of light, one below the other, from before the wheels: no edge is seen on these.
void AddShafts(SampleLevel& a_rLevel, CNode& a_rNode)
{
    constexpr f32 k_fLength = 4.6f, k_fFromWheels = 0.97f;
    Model::Part shafts;
    for (f32 height : {0.95f, 0.5f, 0.05f, -0.45f, -0.9f})
    {
        const f32 half = std::sqrt(1.0f - height * height * 0.9f) * k_fDialRadius;
        const CKVector3 vLeft = k_vDial + CKVector3{-half, height * k_fDialRadius, 0.1f};
        const CKVector3 vRight = vLeft + CKVector3{2.0f * half, 0, 0};
        shafts.Append(MakeSheet({vLeft + k_vSunbeam * k_fFromWheels, vLeft + k_vSunbeam * k_fLength,
                                 vRight + k_vSunbeam * k_fLength, vRight + k_vSunbeam * k_fFromWheels},
                                {1.0f, 0.78f, 0.46f}, 0.2f));
    }
    CGeometry* pShafts =
        a_rLevel.m_Scenery.AddGeometry(a_rNode, shafts.MakeMesh(a_rLevel.AddTexture("shaft", PaintShaft())));
    a_rLevel.m_Scenery.AddMaterial(*pShafts)->m_ui32Flags |= CMaterial::k_Alpha | CMaterial::k_Blending;
    pShafts->SetFlags(CGeometry::k_Fog, false);
    pShafts->SetDrawMode(CDrawMode::Additive);
}

struct Wheel
{
    u32 m_ui32Teeth;
    f32 m_fToNext; // the direction of the wheel that it drives: degrees from x, counter-clockwise
    Tint m_Tint;
};
constexpr f32 k_fModule = 0.1f; // the radius grows by half of it with every tooth

constexpr f32 GetRadius(u32 a_ui32Teeth)
{
    return f32(a_ui32Teeth) * k_fModule * 0.5f;
}

CKVector3 GetWheelPoint(f32 a_fTurn, f32 a_fRadius, f32 a_fZ = 0.0f)
{
    const f32 radians = a_fTurn * k_fDegreesToRadians;
    return {std::cos(radians) * a_fRadius, std::sin(radians) * a_fRadius, a_fZ};
}

// Stands on its middle and faces along z. A tooth is at the phase.
Model MakeWheel(u32 a_ui32Teeth, f32 a_fPhase, const Tint& a_rTint)
{
    constexpr f32 k_fThick = 0.13f;
    constexpr CKVector3 k_vFront = {0, 0, 9.0f};
    const Finish metal = {Stuff::Plain, a_rTint};
    const f32 radius = GetRadius(a_ui32Teeth), pitch = 360.0f / f32(a_ui32Teeth);
    const f32 root = radius - 0.05f, tip = radius + 0.045f, inner = root - 0.15f;
    Model wheel;
    const auto addBand = [&](f32 a_fFrom, f32 a_fTo, f32 a_fInner, f32 a_fOuter, f32 a_fTaper)
    {
        const std::array avFace = {GetWheelPoint(a_fFrom + a_fTaper, a_fOuter), GetWheelPoint(a_fFrom, a_fInner),
                                   GetWheelPoint(a_fTo, a_fInner), GetWheelPoint(a_fTo - a_fTaper, a_fOuter)};
        AddFacing(wheel, metal, avFace, k_vFront);
        const CKVector3 vDepth = {0, 0, -k_fThick};
        const CKVector3 vOutside = GetWheelPoint((a_fFrom + a_fTo) * 0.5f, 9.0f);
        AddFacing(wheel, metal, {avFace[0], avFace[0] + vDepth, avFace[3] + vDepth, avFace[3]}, vOutside);
        if (a_fTaper > 0.0f)
            for (const auto& [from, to, side] : {std::tuple(0, 1, a_fFrom - 60.0f), {2, 3, a_fTo + 60.0f}})
                AddFacing(wheel, metal, {avFace[from], avFace[from] + vDepth, avFace[to] + vDepth, avFace[to]},
                          GetWheelPoint(side, 9.0f));
        else
            AddFacing(wheel, metal, {avFace[1], avFace[1] + vDepth, avFace[2] + vDepth, avFace[2]}, {});
    };
    for (u32 i = 0; i < a_ui32Teeth; ++i)
    {
        const f32 tooth = a_fPhase + pitch * f32(i);
        addBand(tooth - pitch * 0.5f, tooth + pitch * 0.5f, inner, root, 0.0f);
        addBand(tooth - pitch * 0.27f, tooth + pitch * 0.27f, root - 0.01f, tip, pitch * 0.09f);
    }
    const u32 spokes = a_ui32Teeth > 14 ? 6 : 4;
    for (u32 i = 0; i < spokes; ++i)
    {
        const f32 turn = a_fPhase + 360.0f * f32(i) / f32(spokes);
        wheel.AddBeam(metal, GetWheelPoint(turn, 0.06f, -k_fThick * 0.5f),
                      GetWheelPoint(turn, inner + 0.03f, -k_fThick * 0.5f), 0.085f);
    }
    Model hub;
    hub.AddTurned(metal, {}, {{0.13f, -k_fThick - 0.05f}, {0.13f, 0.02f}, {0.09f, 0.05f}, {0, 0.05f}}, 12);
    hub.AddTurned(k_Iron, {}, {{0.05f, 0.04f}, {0.05f, 0.13f}, {0, 0.14f}}, 8);
    CKMatrix lying; // its y becomes z
    ClearMatrixFlags(lying, CKMatrix::k_ui32Identity);
    lying.right = {1, 0, 0};
    lying.up = {0, 0, 1};
    lying.at = {0, -1, 0};
    wheel.Add(hub, lying);
    return wheel;
}
} // namespace

void AddDial(SampleLevel& a_rLevel)
{
    CNode* pNode = a_rLevel.m_Scenery.AddNode(*a_rLevel.m_pSceneRoot, {});
    constexpr f32 r = k_fDialRadius;
    const Model::Part glass = MakeSheet({k_vDial + CKVector3{-r, r, 0}, k_vDial + CKVector3{-r, -r, 0},
                                         k_vDial + CKVector3{r, -r, 0}, k_vDial + CKVector3{r, r, 0}},
                                        {1, 1, 1}, 1.0f);
    a_rLevel.m_Scenery.AddGeometry(*pNode, glass.MakeMesh(a_rLevel.AddTexture("dial", PaintDial())));
    AddShafts(a_rLevel, *pNode);
}

// Each drives the next one, from the wheel on the dial's axle on.
void AddWheels(SampleLevel& a_rLevel)
{
    constexpr Tint k_Brass = Rgb(0xF0BC58), k_Copper = Rgb(0xE08C58), k_Steel = Rgb(0xB4ACB4);
    constexpr Wheel k_aWheels[] = {{12, 188.0f, k_Brass},
                                   {20, 217.0f, k_Copper},
                                   {9, 135.0f, k_Steel},
                                   {18, 74.0f, k_Brass},
                                   {11, 0.0f, k_Copper}};
    constexpr f32 k_fSpeed = 5.0f; // of a wheel with twelve teeth, in degrees per second
    CKVector3 vMiddle = {k_vDial.x, k_vDial.y, -1.85f};
    f32 phase = 0.0f, sign = 1.0f;
    for (std::size_t i = 0; i < std::size(k_aWheels); ++i)
    {
        const Wheel& rWheel = k_aWheels[i];
        Spin(a_rLevel, *Put(a_rLevel, MakeWheel(rWheel.m_ui32Teeth, phase, rWheel.m_Tint), vMiddle),
             sign * k_fSpeed * 12.0f / f32(rWheel.m_ui32Teeth));
        if (i + 1 == std::size(k_aWheels))
            break;
        // A gap of the next one is where a tooth of this one is.
        const Wheel& rNext = k_aWheels[i + 1];
        const f32 pitch = 360.0f / f32(rWheel.m_ui32Teeth), nextPitch = 360.0f / f32(rNext.m_ui32Teeth);
        const f32 ahead = std::remainder(phase - rWheel.m_fToNext, pitch);
        phase = rWheel.m_fToNext + 180.0f - ahead * nextPitch / pitch + nextPitch * 0.5f;
        vMiddle += GetWheelPoint(rWheel.m_fToNext, GetRadius(rWheel.m_ui32Teeth) + GetRadius(rNext.m_ui32Teeth));
        sign = -sign;
    }
}

} // namespace loft
