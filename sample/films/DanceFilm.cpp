#include "authoring/Ease.h"
#include "levelobjects/CKHkQ4DDR.h"
#include "sample/films/FilmArt.h"

#include <cmath>

namespace
{
constexpr i32 k_i32Size = 96;

// How bright a round floor is: at a point from -1 to 1 in each direction, at a time from 0 to 1.
using Pattern = f32 (*)(f32 a_fX, f32 a_fY, f32 a_fTime);

f32 GetWave(f32 a_fTurns)
{
    return 0.5f + 0.5f * std::sin(k_fTwoPi * a_fTurns);
}

f32 GetCross(f32 a_fX, f32 a_fY)
{
    return Ease(0.32f, 0.14f, std::abs(std::abs(a_fX) - std::abs(a_fY)));
}

constexpr Pattern k_apPatterns[] = {
    // For who has missed: crosses that shake.
    [](f32 x, f32 y, f32 t) { return GetCross(x + 0.12f * std::sin(30.0f * t) * (1.0f - t), y); },
    [](f32 x, f32 y, f32 t) { return GetCross(x, y + 0.12f * std::sin(30.0f * t) * (1.0f - t)); },
    // Rings, rays, tiles and a flower.
    [](f32 x, f32 y, f32 t) { return GetWave(2.0f * std::hypot(x, y) - 4.0f * t); },
    [](f32 x, f32 y, f32 t) { return GetWave(6.0f * std::atan2(y, x) / k_fTwoPi + 2.0f * t); },
    [](f32 x, f32 y, f32 t)
    { return 0.25f + 0.75f * f32((i32(std::floor(3.0f * x)) + i32(std::floor(3.0f * y)) + i32(8.0f * t)) % 2 == 0); },
    [](f32 x, f32 y, f32 t)
    {
        const f32 petals = 0.3f + 0.6f * GetWave(5.0f * std::atan2(y, x) / k_fTwoPi + t);
        return Ease(petals + 0.1f, petals - 0.1f, std::hypot(x, y)) * (0.6f + 0.4f * GetWave(4.0f * t));
    },
};
} // namespace

video::FilmDraft MakeDanceFilm()
{
    constexpr u32 k_ui32Frames = CKHkQ4DDR::k_ui32FramesInSegment;
    const auto paint = [](u32 a_ui32Frame, gfx::Image& a_rPicture)
    {
        const Pattern pattern = k_apPatterns[(a_ui32Frame - 1) / k_ui32Frames];
        const f32 time = f32((a_ui32Frame - 1) % k_ui32Frames) / k_ui32Frames;
        for (i32 j = 0; j < k_i32Size; ++j)
            for (i32 i = 0; i < k_i32Size; ++i)
            {
                const f32 x = 2.0f * (f32(i) + 0.5f) / k_i32Size - 1.0f, y = 2.0f * (f32(j) + 0.5f) / k_i32Size - 1.0f;
                const u8 ui8Light = u8(255.0f * pattern(x, y, time) * Ease(0.98f, 0.7f, std::hypot(x, y)));
                a_rPicture.At(i, j) = {ui8Light, ui8Light, ui8Light, 255};
            }
    };
    return {.m_i32Width = k_i32Size,
            .m_i32Height = k_i32Size,
            .m_ui32FrameCount = k_ui32Frames * u32(std::size(k_apPatterns)),
            .m_ui32KeyFrameDistance = k_ui32Frames,
            .m_Paint = paint};
}
