#pragma once

#include "platform/gfx/Gl.h"
#include "platform/gfx/Raster.h"

namespace gfx
{

// What a raster has on the card. Filled at first use; everything here needs the context.
struct RasterGl
{
    static u32 GetTexture(Raster& a_rRaster); // with its newest pixels; 0 for a depth raster
    // Binds the colour raster, with or without depth, as what is drawn to.
    static bool BindTarget(Raster& a_rColour, Raster* a_pDepth);
    static u32 GetFramebuffer(Raster& a_rColour) { return Get(a_rColour).m_Framebuffer.Get(); }
    static bool BindForReading(Raster& a_rRaster); // GL_READ_FRAMEBUFFER, one sample a pixel
    // A texture with the depths that were drawn into this part of a colour raster; 0 if it has none. Binds another
    // target.
    static u32 CopyDepths(Raster& a_rColour, i32 a_i32Left, i32 a_i32Bottom, i32 a_i32Right, i32 a_i32Top);

    gl::Name m_Texture;
    gl::Name m_Framebuffer; // around the texture, or around the samples
    gl::Name m_Samples;     // multi-sampled colour, or depth
    gl::Name m_Resolved;    // framebuffer around the texture when there are samples
    gl::Name m_Depths;      // copied, and the framebuffer around them
    gl::Name m_DepthsCopy;
    u32 m_ui32SampleCount = 0;
    u32 m_ui32AttachedDepth = 0;
    bool m_bPixelsChanged = true;
    bool m_bDrawn = false; // since the samples were last resolved

private:
    static RasterGl& Get(Raster& a_rRaster) { return *a_rRaster.m_pGl; }
    static bool PrepareColour(Raster& a_rRaster);
    static u32 PrepareDepth(Raster& a_rRaster, u32 a_ui32Samples);
    static void Resolve(Raster& a_rRaster);
};

} // namespace gfx
