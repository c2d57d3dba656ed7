#include "authoring/Plates.h"

#include <algorithm>
#include <cmath>

void LayColour(CKColour& a_rBelow, CKColour a_Above, f32 a_fCover)
{
    const f32 cover = a_fCover * f32(a_Above.a) / 255.0f;
    if (cover <= 0.0f)
        return;
    const f32 below = f32(a_rBelow.a) / 255.0f * (1.0f - cover);
    const auto mix = [&](u8 a_ui8Below, u8 a_ui8Above)
    { return u8((f32(a_ui8Below) * below + f32(a_ui8Above) * cover) / (below + cover)); };
    a_rBelow = {mix(a_rBelow.r, a_Above.r), mix(a_rBelow.g, a_Above.g), mix(a_rBelow.b, a_Above.b),
                u8((below + cover) * 255.0f)};
}

f32 GetRoundCover(const PixelRect& a_rRect, f32 a_fRadius, i32 a_i32X, i32 a_i32Y)
{
    const auto reach = [a_fRadius](f32 a_fFrom, f32 a_fTo, i32 a_i32At)
    {
        return std::max(std::abs(f32(a_i32At) + 0.5f - (a_fFrom + a_fTo) * 0.5f) - (a_fTo - a_fFrom) * 0.5f + a_fRadius,
                        0.0f);
    };
    const f32 distance =
        std::hypot(reach(a_rRect.m_fLeft, a_rRect.m_fRight, a_i32X), reach(a_rRect.m_fTop, a_rRect.m_fBottom, a_i32Y));
    return std::clamp(a_fRadius + 0.5f - distance, 0.0f, 1.0f);
}

void FillRound(gfx::Image& a_rPicture, const PixelRect& a_rRect, f32 a_fRadius, CKColour a_Colour)
{
    for (i32 y = 0; y < a_rPicture.m_i32Height; ++y)
        for (i32 x = 0; x < a_rPicture.m_i32Width; ++x)
            LayColour(a_rPicture.At(x, y), a_Colour, GetRoundCover(a_rRect, a_fRadius, x, y));
}
