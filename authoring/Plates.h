#pragma once

// Flat shapes with soft edges, one over the other: for keys, plates and icons.

#include "platform/gfx/Image.h"

struct PixelRect
{
    f32 m_fLeft = 0.0f;
    f32 m_fTop = 0.0f;
    f32 m_fRight = 0.0f;
    f32 m_fBottom = 0.0f;

    PixelRect Shrink(f32 a_f) const { return {m_fLeft + a_f, m_fTop + a_f, m_fRight - a_f, m_fBottom - a_f}; }
    PixelRect Move(f32 a_fDown) const { return {m_fLeft, m_fTop + a_fDown, m_fRight, m_fBottom + a_fDown}; }
};

// A colour over what is there, which may be transparent.
void LayColour(CKColour& a_rBelow, CKColour a_Above, f32 a_fCover);

// A rectangle with round corners; a disc when the radius is half its size.
f32 GetRoundCover(const PixelRect& a_rRect, f32 a_fRadius, i32 a_i32X, i32 a_i32Y); // 1 inside, 0 outside
void FillRound(gfx::Image& a_rPicture, const PixelRect& a_rRect, f32 a_fRadius, CKColour a_Colour);
