#pragma once

#include "platform/gfx/Immediate.h"
#include "platform/gfx/Texture.h"

inline CKVector2 GetSize(const gfx::Raster& a_rRaster)
{
    return {f32(a_rRaster.m_i32Width), f32(a_rRaster.m_i32Height)};
}

// The rectangle that covers whole pixels, counted from the picture's top left.
inline gfx::UvRect CoverPixels(const CKVector2& a_vSize, const CKVector2& a_vOffset = {})
{
    const CKVector2 vCorner = {gfx::k_fScreenEdge + a_vOffset.x, gfx::k_fScreenEdge + a_vOffset.y};
    return {vCorner.x, vCorner.y, vCorner.x + a_vSize.x, vCorner.y + a_vSize.y};
}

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

// The same quad as a fan around a vertex inside it.
inline std::array<gfx::ScreenVertex, 6> MakeScreenFan(const gfx::ScreenVertex& a_rCentre,
                                                      const std::array<gfx::ScreenVertex, 4>& a_aQuad)
{
    return {a_rCentre, a_aQuad[0], a_aQuad[1], a_aQuad[2], a_aQuad[3], a_aQuad[0]};
}
