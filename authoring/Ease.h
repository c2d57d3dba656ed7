#pragma once

#include "core/CKTypes.h"

#include <algorithm>

// 0 at the one end, 1 at the other and beyond, without corners.
constexpr f32 Ease(f32 a_fFrom, f32 a_fTo, f32 a_fAt)
{
    const f32 part = std::clamp((a_fAt - a_fFrom) / (a_fTo - a_fFrom), 0.0f, 1.0f);
    return part * part * (3.0f - 2.0f * part);
}
