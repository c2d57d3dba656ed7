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

// Four parts of clouds, with fuller hearts.
inline gfx::Image PaintFourPuffs()
{
    return Paint(2 * k_i32SpriteSize,
                 [](i32 x, i32 y)
                 {
                     const f32 nearness = GetNearness(x % k_i32SpriteSize, y % k_i32SpriteSize);
                     const f32 grain = GetGrain(x, y, 2 * k_i32SpriteSize);
                     return GetWhite(Ease(0.0f, 0.8f, nearness) * (0.35f + 0.9f * grain));
                 });
}

// A spark in flight: its head is at the right.
inline gfx::Image PaintStreak()
{
    return Paint(k_i32SpriteSize,
                 [](i32 x, i32 y)
                 {
                     const f32 along = f32(x) / f32(k_i32SpriteSize - 1);
                     const f32 aside = std::abs(2.0f * f32(y) / f32(k_i32SpriteSize - 1) - 1.0f);
                     return GetWhite(Ease(0.0f, 0.85f, along) * Ease(1.0f, 0.9f, along) * Ease(1.0f, 0.2f, aside));
                 });
}

// Lies across a bolt: a white core in a glow.
inline gfx::Image PaintBolt()
{
    return Paint(
        k_i32SpriteSize,
        [](i32 x, i32)
        {
            const f32 aside = std::abs(2.0f * f32(x) / f32(k_i32SpriteSize - 1) - 1.0f);
            const f32 core = Ease(0.3f, 0.08f, aside);
            const auto mix = [core](f32 a_fGlow) { return u8(std::lerp(a_fGlow, 255.0f, core)); };
            return CKColour{mix(110.0f), mix(150.0f), 255, u8(255.0f * std::max(core, 0.5f * Ease(1.0f, 0.1f, aside)))};
        });
}

// Lies along a ribbon that thins out from its head at the left, and shines at its lower edge.
inline gfx::Image PaintRibbon()
{
    return Paint(k_i32SpriteSize,
                 [](i32 x, i32 y)
                 {
                     const f32 along = f32(x) / f32(k_i32SpriteSize - 1);
                     const f32 aside = f32(y) / f32(k_i32SpriteSize - 1);
                     const f32 edge = Ease(0.0f, 0.85f, aside) * Ease(1.0f, 0.94f, aside);
                     return GetWhite((1.0f - along) * (1.0f - along) * edge);
                 });
}
