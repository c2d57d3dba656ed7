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
