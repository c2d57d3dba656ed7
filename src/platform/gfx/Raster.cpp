#include "platform/gfx/Raster.h"

#include "platform/gfx/Camera.h"
#include "platform/gfx/Device.h"
#include "platform/gfx/Image.h"
#include "platform/gfx/RasterGl.h"

namespace gfx
{

namespace
{

bool IsPossibleSize(i32 a_i32Width, i32 a_i32Height)
{
    constexpr i32 k_i32LargestSide = 16384;
    return a_i32Width >= 1 && a_i32Height >= 1 && a_i32Width <= k_i32LargestSide && a_i32Height <= k_i32LargestSide;
}

} // namespace

Ref<Raster> Raster::Create(RasterKind a_eKind, i32 a_i32Width, i32 a_i32Height, i32 a_i32Depth, bool a_bOpaque)
{
    if (!IsPossibleSize(a_i32Width, a_i32Height))
        return nullptr;
    return Ref<Raster>::Adopt(new Raster(a_eKind, a_i32Width, a_i32Height, a_i32Depth, a_bOpaque, false));
}

Ref<Raster> Raster::Create(const Image& a_rImage, bool a_bMipMaps)
{
    i32 width = a_rImage.m_i32Width;
    i32 height = a_rImage.m_i32Height;
    if (!IsPossibleSize(width, height) || a_rImage.m_aPixels.size() != std::size_t(width) * std::size_t(height))
        return nullptr;
    Ref<Raster> pRaster = Ref<Raster>::Adopt(new Raster(RasterKind::Texture, width, height, 32, false, a_bMipMaps));
    pRaster->m_aPixels = a_rImage.m_aPixels;
    return pRaster;
}

Raster::Raster(RasterKind a_eKind, i32 a_i32Width, i32 a_i32Height, i32 a_i32Depth, bool a_bOpaque, bool a_bMipMaps)
    : m_eKind(a_eKind)
    , m_i32Width(a_i32Width)
    , m_i32Height(a_i32Height)
    , m_i32Depth(a_i32Depth)
    , m_bOpaque(a_bOpaque || a_eKind == RasterKind::Camera)
    , m_bMipMaps(a_bMipMaps)
    , m_pGl(std::make_unique<RasterGl>())
{
}

Raster::~Raster() = default;

CKColour* Raster::Lock()
{
    if (m_eKind != RasterKind::Texture)
        return nullptr;
    m_aPixels.resize(std::size_t(m_i32Width) * std::size_t(m_i32Height), CKColour{0, 0, 0, 0});
    return m_aPixels.data();
}

void Raster::Unlock()
{
    m_pGl->m_bPixelsChanged = true;
}

u32 RasterGl::GetTexture(Raster& a_rRaster)
{
    if (a_rRaster.m_eKind == RasterKind::Depth)
        return 0;
    if (a_rRaster.m_eKind != RasterKind::Texture)
    {
        if (!PrepareColour(a_rRaster))
            return 0;
        Resolve(a_rRaster);
        return Get(a_rRaster).m_Texture.Get();
    }

    RasterGl& rGl = Get(a_rRaster);
    bool fresh = !rGl.m_Texture;
    if (!fresh && !rGl.m_bPixelsChanged)
        return rGl.m_Texture.Get();
    gl::EditTexture(GL_TEXTURE_2D, rGl.m_Texture.GetOrMake(gl::Kind::Texture));
    if (fresh)
    {
        if (!a_rRaster.m_bMipMaps)
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
        if (a_rRaster.m_bOpaque)
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_ONE);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, a_rRaster.m_i32Width, a_rRaster.m_i32Height, 0, GL_RGBA,
                     GL_UNSIGNED_BYTE, a_rRaster.Lock());
    }
    else
    {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, a_rRaster.m_i32Width, a_rRaster.m_i32Height, GL_RGBA, GL_UNSIGNED_BYTE,
                        a_rRaster.Lock());
    }
    if (a_rRaster.m_bMipMaps)
        glGenerateMipmap(GL_TEXTURE_2D);
    rGl.m_bPixelsChanged = false;
    return rGl.m_Texture.Get();
}

// Makes the storage of a colour raster that cameras draw to, again when the number of samples has changed.
bool RasterGl::PrepareColour(Raster& a_rRaster)
{
    if (a_rRaster.m_eKind == RasterKind::Depth)
        return false;
    RasterGl& rGl = Get(a_rRaster);
    u32 samples = a_rRaster.m_eKind == RasterKind::Camera ? GetSamples() : 0;
    if (rGl.m_Framebuffer && rGl.m_ui32SampleCount == samples)
        return true;

    i32 width = a_rRaster.m_i32Width;
    i32 height = a_rRaster.m_i32Height;
    GLenum format = a_rRaster.m_bOpaque ? GL_RGB8 : GL_RGBA8;
    u32 texture = 0;
    if (a_rRaster.m_eKind == RasterKind::Texture)
    {
        texture = GetTexture(a_rRaster);
    }
    else
    {
        gl::EditTexture(GL_TEXTURE_2D, texture = rGl.m_Texture.Make(gl::Kind::Texture));
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
        glTexImage2D(GL_TEXTURE_2D, 0, GLint(format), width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    }
    rGl.m_ui32SampleCount = samples;
    rGl.m_ui32AttachedDepth = 0;
    rGl.m_Samples.Retire();
    rGl.m_Resolved.Retire();
    gl::BindFramebuffer(rGl.m_Framebuffer.Make(gl::Kind::Framebuffer), width, height);
    if (samples)
    {
        glBindRenderbuffer(GL_RENDERBUFFER, rGl.m_Samples.Make(gl::Kind::Renderbuffer));
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, GLsizei(samples), format, width, height);
        glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, rGl.m_Samples.Get());
        gl::BindFramebuffer(rGl.m_Resolved.Make(gl::Kind::Framebuffer), width, height);
    }
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    if (glCheckFramebufferStatus(GL_DRAW_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        return false;
    if (a_rRaster.m_eKind != RasterKind::Texture)
    {
        gl::BindFramebuffer(rGl.m_Framebuffer.Get(), width, height);
        glClearColor(0.0f, 0.0f, 0.0f, 1.0f);
        glClear(GL_COLOR_BUFFER_BIT);
        rGl.m_bDrawn = true;
    }
    return true;
}

u32 RasterGl::PrepareDepth(Raster& a_rRaster, u32 a_ui32Samples)
{
    RasterGl& rGl = Get(a_rRaster);
    if (!rGl.m_Samples || rGl.m_ui32SampleCount != a_ui32Samples)
    {
        glBindRenderbuffer(GL_RENDERBUFFER, rGl.m_Samples.Make(gl::Kind::Renderbuffer));
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, GLsizei(a_ui32Samples), GL_DEPTH24_STENCIL8,
                                         a_rRaster.m_i32Width, a_rRaster.m_i32Height);
        rGl.m_ui32SampleCount = a_ui32Samples;
    }
    return rGl.m_Samples.Get();
}

bool RasterGl::BindTarget(Raster& a_rColour, Raster* a_pDepth)
{
    if (!PrepareColour(a_rColour))
        return false;
    RasterGl& rGl = Get(a_rColour);
    u32 depth = a_pDepth && a_pDepth->m_eKind == RasterKind::Depth ? PrepareDepth(*a_pDepth, rGl.m_ui32SampleCount) : 0;
    gl::BindFramebuffer(rGl.m_Framebuffer.Get(), a_rColour.m_i32Width, a_rColour.m_i32Height);
    if (depth != rGl.m_ui32AttachedDepth)
    {
        glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth);
        rGl.m_ui32AttachedDepth = depth;
        if (glCheckFramebufferStatus(GL_DRAW_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
            return false;
    }
    rGl.m_bDrawn = true;
    return true;
}

void RasterGl::Resolve(Raster& a_rRaster)
{
    RasterGl& rGl = Get(a_rRaster);
    if (!rGl.m_ui32SampleCount || !rGl.m_bDrawn)
        return;
    i32 width = a_rRaster.m_i32Width;
    i32 height = a_rRaster.m_i32Height;
    gl::BindFramebuffer(rGl.m_Resolved.Get(), width, height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, rGl.m_Framebuffer.Get());
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    rGl.m_bDrawn = false;
}

bool RasterGl::BindForReading(Raster& a_rRaster)
{
    if (!PrepareColour(a_rRaster))
        return false;
    if (a_rRaster.m_eKind == RasterKind::Texture)
        GetTexture(a_rRaster);
    Resolve(a_rRaster);
    RasterGl& rGl = Get(a_rRaster);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, (rGl.m_ui32SampleCount ? rGl.m_Resolved : rGl.m_Framebuffer).Get());
    return true;
}

u32 RasterGl::CopyDepths(Raster& a_rColour, i32 a_i32Left, i32 a_i32Bottom, i32 a_i32Right, i32 a_i32Top)
{
    RasterGl& rGl = Get(a_rColour);
    const i32 width = a_rColour.m_i32Width, height = a_rColour.m_i32Height;
    if (!rGl.m_ui32AttachedDepth)
        return 0;
    const bool bFresh = !rGl.m_Depths;
    gl::BindFramebuffer(rGl.m_DepthsCopy.GetOrMake(gl::Kind::Framebuffer), width, height);
    if (bFresh)
    {
        gl::EditTexture(GL_TEXTURE_2D, rGl.m_Depths.Make(gl::Kind::Texture));
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH24_STENCIL8, width, height, 0, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8,
                     nullptr);
        glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, rGl.m_Depths.Get(), 0);
        glDrawBuffer(GL_NONE);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, rGl.m_DepthsCopy.Get());
        glReadBuffer(GL_NONE);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, rGl.m_Framebuffer.Get());
    glBlitFramebuffer(a_i32Left, a_i32Bottom, a_i32Right, a_i32Top, a_i32Left, a_i32Bottom, a_i32Right, a_i32Top,
                      GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    return rGl.m_Depths.Get();
}

bool CopyScaled(Raster& a_rFrom, Raster& a_rTo)
{
    if (!HasContext() || Camera::GetCurrent() || &a_rFrom == &a_rTo)
        return false;
    if (!RasterGl::BindForReading(a_rFrom) || !RasterGl::BindTarget(a_rTo, nullptr))
        return false;
    glBlitFramebuffer(0, 0, a_rFrom.m_i32Width, a_rFrom.m_i32Height, 0, 0, a_rTo.m_i32Width, a_rTo.m_i32Height,
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
    return true;
}

std::optional<Image> ReadPixels(Raster& a_rRaster)
{
    if (!HasContext() || !RasterGl::BindForReading(a_rRaster))
        return std::nullopt;
    Image image(a_rRaster.m_i32Width, a_rRaster.m_i32Height);
    glReadPixels(0, 0, image.m_i32Width, image.m_i32Height, GL_RGBA, GL_UNSIGNED_BYTE, image.m_aPixels.data());
    return image;
}

} // namespace gfx
