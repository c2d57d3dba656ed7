#include "authoring/Icons.h"

#include "authoring/Pictures.h"
#include "authoring/Plates.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr CKColour k_Outline = {62, 38, 34, 255};

f32 GetLength(CKVector2 a_v)
{
    return std::hypot(a_v.x, a_v.y);
}
} // namespace

IconShape Disc(CKVector2 a_vMiddle, f32 a_fRadius)
{
    return [=](CKVector2 a_v) { return GetLength(a_v - a_vMiddle) - a_fRadius; };
}

IconShape Bar(CKVector2 a_vFrom, CKVector2 a_vTo, f32 a_fRadius)
{
    const CKVector2 vWay = a_vTo - a_vFrom;
    const f32 squared = std::max(vWay.x * vWay.x + vWay.y * vWay.y, 1e-6f);
    return [=](CKVector2 a_v)
    {
        const CKVector2 vPoint = a_v - a_vFrom;
        const f32 along = std::clamp((vPoint.x * vWay.x + vPoint.y * vWay.y) / squared, 0.0f, 1.0f);
        return GetLength(vPoint - vWay * along) - a_fRadius;
    };
}

IconShape Box(CKVector2 a_vMiddle, CKVector2 a_vHalf, f32 a_fRounding)
{
    return [=](CKVector2 a_v)
    {
        const CKVector2 vBeyond = {std::abs(a_v.x - a_vMiddle.x) - a_vHalf.x + a_fRounding,
                                   std::abs(a_v.y - a_vMiddle.y) - a_vHalf.y + a_fRounding};
        return GetLength({std::max(vBeyond.x, 0.0f), std::max(vBeyond.y, 0.0f)}) +
               std::min(std::max(vBeyond.x, vBeyond.y), 0.0f) - a_fRounding;
    };
}

// Two discs on a square that stands on its corner.
IconShape HeartShape(CKVector2 a_vTip, f32 a_fSize)
{
    return [=](CKVector2 a_v)
    {
        const CKVector2 v = {std::abs(a_v.x - a_vTip.x) / a_fSize, (a_v.y - a_vTip.y) / a_fSize};
        const f32 lobe = GetLength(v - CKVector2{0.25f, 0.75f}) - 0.35355f;
        const f32 square = (v.x + std::abs(v.y - 0.5f) - 0.5f) * 0.70711f;
        return std::min(lobe, square) * a_fSize;
    };
}

IconShape Star(CKVector2 a_vMiddle, f32 a_fRadius)
{
    return [=](CKVector2 a_v)
    {
        constexpr f32 k_fPart = k_fTwoPi / 5.0f;
        const CKVector2 v = a_v - a_vMiddle;
        const f32 angle = std::abs(std::remainder(std::atan2(v.x, v.y), k_fPart)); // from the nearest point's middle
        const f32 length = GetLength(v);
        const CKVector2 vFolded = {length * std::cos(angle), length * std::sin(angle)};
        constexpr f32 k_fInner = 0.5f;
        const CKVector2 vPoint = {a_fRadius, 0.0f};
        const CKVector2 vNotch = {a_fRadius * k_fInner * std::cos(k_fPart * 0.5f),
                                  a_fRadius * k_fInner * std::sin(k_fPart * 0.5f)};
        const CKVector2 vEdge = vNotch - vPoint;
        const CKVector2 vFrom = vFolded - vPoint;
        return (vEdge.y * vFrom.x - vEdge.x * vFrom.y) / GetLength(vEdge);
    };
}

IconShape Join(IconShape a_A, IconShape a_B)
{
    return [=](CKVector2 a_v) { return std::min(a_A(a_v), a_B(a_v)); };
}

IconShape Common(IconShape a_A, IconShape a_B)
{
    return [=](CKVector2 a_v) { return std::max(a_A(a_v), a_B(a_v)); };
}

IconShape Cut(IconShape a_From, IconShape a_What)
{
    return [=](CKVector2 a_v) { return std::max(a_From(a_v), -a_What(a_v)); };
}

IconShape Grow(IconShape a_Shape, f32 a_fBy)
{
    return [=](CKVector2 a_v) { return a_Shape(a_v) - a_fBy; };
}

IconPainter::IconPainter(i32 a_i32Size) : m_Picture(a_i32Size, a_i32Size, {k_Outline.r, k_Outline.g, k_Outline.b, 0}) {}

// Calls it with the pixel, its place, the distance, and how much of the pixel is covered.
template <class Function>
void IconPainter::ForEachPixel(const IconShape& a_rShape, f32 a_fSoftness, Function a_Function)
{
    const f32 size = f32(m_Picture.m_i32Width);
    const f32 edge = std::max(a_fSoftness, 2.0f / size); // a pixel
    for (i32 y = 0; y < m_Picture.m_i32Height; ++y)
        for (i32 x = 0; x < m_Picture.m_i32Width; ++x)
        {
            const CKVector2 v = {(f32(x) + 0.5f) * 2.0f / size - 1.0f, 1.0f - (f32(y) + 0.5f) * 2.0f / size};
            const f32 distance = a_rShape(v);
            if (const f32 cover = std::clamp(0.5f - distance / edge, 0.0f, 1.0f); cover > 0.0f)
                a_Function(m_Picture.At(x, y), v, distance, cover);
        }
}

void IconPainter::Lay(const IconShape& a_rShape, CKColour a_Colour, f32 a_fSoftness)
{
    ForEachPixel(a_rShape, a_fSoftness,
                 [=](CKColour& a_rPixel, CKVector2, f32, f32 a_fCover) { LayColour(a_rPixel, a_Colour, a_fCover); });
}

void IconPainter::LayBody(const IconShape& a_rShape, CKColour a_Colour, f32 a_fOutline)
{
    constexpr f32 k_fRound = 0.16f; // of the edge that turns away
    Lay(Grow(a_rShape, a_fOutline), k_Outline);
    ForEachPixel(a_rShape, 0.0f,
                 [&](CKColour& a_rPixel, CKVector2 a_v, f32 a_fDistance, f32 a_fCover)
                 {
                     // The light comes from the upper left: the edge there shines, the other one lies in the shade.
                     constexpr f32 k_fStep = 0.02f;
                     const f32 beside = a_rShape(a_v + CKVector2{-k_fStep, k_fStep * 1.6f});
                     const f32 slope = (beside - a_fDistance) / (k_fStep * 1.9f);
                     const f32 edge = std::clamp(1.0f + a_fDistance / k_fRound, 0.0f, 1.0f);
                     LayColour(a_rPixel, Shade(a_Colour, 1.04f + 0.1f * a_v.y + 0.36f * slope * edge), a_fCover);
                 });
}

void IconPainter::KeepOnly(const IconShape& a_rShape)
{
    const IconShape outside = [&](CKVector2 a_v) { return -a_rShape(a_v); };
    ForEachPixel(outside, 0.0f,
                 [](CKColour& a_rPixel, CKVector2, f32, f32 a_fCover)
                 { a_rPixel.a = u8(f32(a_rPixel.a) * (1.0f - a_fCover)); });
}
