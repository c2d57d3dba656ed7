#include "authoring/Pictures.h"

#include <algorithm>
#include <cmath>

f32 GetNoise(i32 a_i32X, i32 a_i32Y, i32 a_i32Cell, i32 a_i32Size)
{
    const auto random = [&](i32 a_i32CellX, i32 a_i32CellY)
    {
        const i32 cells = a_i32Size / a_i32Cell;
        u32 hash = u32(a_i32CellX % cells) * 374761393u + u32(a_i32CellY % cells) * 668265263u + u32(a_i32Cell) * 977u;
        hash = (hash ^ hash >> 13) * 1274126177u;
        return f32((hash ^ hash >> 16) & 0xFFFF) / 65535.0f;
    };
    const i32 x = a_i32X / a_i32Cell;
    const i32 y = a_i32Y / a_i32Cell;
    const f32 u = Ease(0.0f, f32(a_i32Cell), f32(a_i32X % a_i32Cell));
    const f32 v = Ease(0.0f, f32(a_i32Cell), f32(a_i32Y % a_i32Cell));
    return std::lerp(std::lerp(random(x, y), random(x + 1, y), u), std::lerp(random(x, y + 1), random(x + 1, y + 1), u),
                     v);
}

f32 GetGrain(i32 a_i32X, i32 a_i32Y, i32 a_i32Size)
{
    return GetNoise(a_i32X, a_i32Y, a_i32Size / 4, a_i32Size) * 0.4f +
           GetNoise(a_i32X, a_i32Y, a_i32Size / 16, a_i32Size) * 0.35f + GetNoise(a_i32X, a_i32Y, 2, a_i32Size) * 0.25f;
}

CKColour Shade(CKColour a_Colour, f32 a_fLight)
{
    const auto scale = [a_fLight](u8 a_ui8) { return u8(std::clamp(f32(a_ui8) * a_fLight, 0.0f, 255.0f)); };
    return {scale(a_Colour.r), scale(a_Colour.g), scale(a_Colour.b), a_Colour.a};
}

gfx::Image PaintGrain(CKColour a_Colour, f32 a_fContrast, i32 a_i32Size)
{
    return Paint(a_i32Size, [=](i32 x, i32 y)
                 { return Shade(a_Colour, 1.0f + (GetGrain(x, y, a_i32Size) - 0.5f) * a_fContrast); });
}

gfx::Image PaintStones(CKColour a_Stone, CKColour a_Joint, i32 a_i32Rows, i32 a_i32Columns, i32 a_i32Size)
{
    return Paint(a_i32Size,
                 [=](i32 x, i32 y)
                 {
                     const i32 height = a_i32Size / a_i32Rows;
                     const i32 width = a_i32Size / a_i32Columns;
                     const i32 row = y / height;
                     const i32 shifted = (x + row % 2 * width / 2) % a_i32Size;
                     const bool joint = y % height < 2 || shifted % width < 2;
                     const f32 own = GetNoise(shifted / width * width, row * height, 1, a_i32Size);
                     return Shade(joint ? a_Joint : a_Stone,
                                  (joint ? 1.0f : 0.85f + own * 0.3f) * (0.8f + GetGrain(x, y, a_i32Size) * 0.4f));
                 });
}
