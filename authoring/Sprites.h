#pragma once

// Textures for particles and other effects: white, so that whoever shows them gives them their colour.

#include "authoring/Pictures.h"

constexpr i32 k_i32SpriteSize = 64;

// 1 in the middle of a sprite, 0 at its edge and beyond.
inline f32 GetNearness(i32 a_i32X, i32 a_i32Y, i32 a_i32Size = k_i32SpriteSize)
{
    const f32 radius = f32(a_i32Size - 1) * 0.5f;
    return std::max(1.0f - std::hypot(f32(a_i32X) - radius, f32(a_i32Y) - radius) / radius, 0.0f);
}

inline CKColour GetWhite(f32 a_fAlpha)
{
    return {255, 255, 255, u8(255.0f * std::clamp(a_fAlpha, 0.0f, 1.0f))};
}

// With an edge that is nearly sharp.
inline gfx::Image PaintDrop()
{
    return Paint(k_i32SpriteSize, [](i32 x, i32 y) { return GetWhite(GetNearness(x, y) * 1.8f); });
}

// A shadow, or a glow.
inline gfx::Image PaintBlob()
{
    return Paint(k_i32SpriteSize, [](i32 x, i32 y) { return GetWhite(Ease(0.0f, 0.75f, GetNearness(x, y))); });
}

// Smoke, dust, mist.
inline gfx::Image PaintPuff()
{
    return Paint(
        k_i32SpriteSize, [](i32 x, i32 y)
        { return GetWhite(Ease(0.0f, 1.0f, GetNearness(x, y)) * (GetGrain(x, y, k_i32SpriteSize) * 2.2f - 0.1f)); });
}
