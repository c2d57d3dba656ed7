#pragma once

// Painted textures for the sample data and the tests. All of them tile.

#include "authoring/Ease.h"
#include "platform/gfx/Image.h"

// Soft spots from 0 to 1; the cells are so many pixels wide and divide the size.
f32 GetNoise(i32 a_i32X, i32 a_i32Y, i32 a_i32Cell, i32 a_i32Size);

// Spots of all sizes, around 0.5.
f32 GetGrain(i32 a_i32X, i32 a_i32Y, i32 a_i32Size);

CKColour Shade(CKColour a_Colour, f32 a_fLight);

// Every pixel by a function (x, y).
template <class Function>
gfx::Image Paint(i32 a_i32Size, Function a_Function)
{
    gfx::Image image(a_i32Size, a_i32Size);
    for (i32 y = 0; y < a_i32Size; ++y)
        for (i32 x = 0; x < a_i32Size; ++x)
            image.At(x, y) = a_Function(x, y);
    return image;
}

gfx::Image PaintGrain(CKColour a_Colour, f32 a_fContrast, i32 a_i32Size = 128);

// Rows of stones with joints between them, every other row shifted by half a stone.
gfx::Image PaintStones(CKColour a_Stone, CKColour a_Joint, i32 a_i32Rows, i32 a_i32Columns, i32 a_i32Size = 128);
