#pragma once

// Values around others, for effects that never look the same twice.

#include "core/CKMath.h"
#include "core/CKUtils.h"

// -1 to 1.
inline f32 RandSpread()
{
    return 1.0f - 2.0f * RandFraction();
}

// 0: never, 1: always.
inline bool RandChance(f32 a_fChance)
{
    return static_cast<f32>(RandInt()) < a_fChance * static_cast<f32>(k_i32RandMax + 1);
}

inline bool RandPercent(u8 a_ui8Chance)
{
    return RandChance(0.01f * f32(a_ui8Chance));
}

inline f32 RandAround(f32 a_fMiddle, f32 a_fSpread)
{
    return a_fMiddle + RandSpread() * a_fSpread;
}
inline CKVector2 RandAround(const CKVector2& a_vMiddle, const CKVector2& a_vSpread)
{
    return {RandAround(a_vMiddle.x, a_vSpread.x), RandAround(a_vMiddle.y, a_vSpread.y)};
}
inline CKVector3 RandAround(const CKVector3& a_vMiddle, const CKVector3& a_vSpread)
{
    return {RandAround(a_vMiddle.x, a_vSpread.x), RandAround(a_vMiddle.y, a_vSpread.y),
            RandAround(a_vMiddle.z, a_vSpread.z)};
}
