#pragma once

#include "platform/gfx/Immediate.h"
#include "platform/gfx/Texture.h"

// A part of a texture on a rectangle of pixels. The corners make a fan, clockwise from the top left.
inline std::array<gfx::ScreenVertex, 4> MakeScreenQuad(const gfx::UvRect& a_rPixels, const gfx::UvRect& a_rTexture,
                                                       CKColour a_Color)
{
    const std::array<CKVector2, 4> avPlaces = gfx::GetCorners(a_rPixels);
    const std::array<CKVector2, 4> avUvs = gfx::GetCorners(a_rTexture);
    std::array<gfx::ScreenVertex, 4> aQuad;
    for (std::size_t i = 0; i < aQuad.size(); ++i)
        aQuad[i] = {.x = avPlaces[i].x, .y = avPlaces[i].y, .colour = a_Color, .u = avUvs[i].x, .v = avUvs[i].y};
    return aQuad;
}
