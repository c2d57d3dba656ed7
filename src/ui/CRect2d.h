#pragma once

#include "core/CKMath.h"

// A part of the picture, 0 to 1 from its lower left corner.
struct CRect2d
{
    f32 m_fLeft = 0.0f;
    f32 m_fBottom = 0.0f;
    f32 m_fRight = 0.0f;
    f32 m_fTop = 0.0f;

    bool operator==(const CRect2d&) const = default;
};

// With its left edge (0), middle (1) or right edge (2), and its top edge (0), middle (1) or bottom edge (2), at the
// position.
constexpr CRect2d AlignRect(const CKVector2& a_vPosition, const CKVector2& a_vSize, u8 a_ui8HAlign, u8 a_ui8VAlign)
{
    const f32 left = a_vPosition.x - a_vSize.x * 0.5f * a_ui8HAlign;
    const f32 top = a_vPosition.y + a_vSize.y * 0.5f * a_ui8VAlign;
    return {left, top - a_vSize.y, left + a_vSize.x, top};
}
