#pragma once

#include "core/CKMath.h"
#include "platform/gfx/Budget.h"
#include "platform/gfx/Ref.h"

#include <memory>
#include <optional>
#include <vector>

namespace gfx
{

struct Image;

enum class RasterKind : u8
{
    Texture,
    Camera,        // what cameras draw and the window shows; multi-sampled
    CameraTexture, // drawn by cameras, then used as a texture
    Depth,
};

// Pixels on the card. A texture keeps them in main memory too and uploads them when it is next drawn.
class Raster final : public Counted
{
public:
    // Null when a size is impossible. An opaque raster reads as alpha 255 whatever its pixels say.
    static Ref<Raster> Create(RasterKind a_eKind, i32 a_i32Width, i32 a_i32Height, i32 a_i32Depth = 32,
                              bool a_bOpaque = false);
    static Ref<Raster> Create(const Image& a_rImage, bool a_bMipMaps);

    CKColour* Lock(); // textures only: rows from the top, without gaps
    void Unlock();

    const RasterKind m_eKind;
    const i32 m_i32Width;
    const i32 m_i32Height;
    const i32 m_i32Depth;
    const bool m_bOpaque;
    const bool m_bMipMaps;

private:
    friend struct RasterGl;
    Raster(RasterKind a_eKind, i32 a_i32Width, i32 a_i32Height, i32 a_i32Depth, bool a_bOpaque, bool a_bMipMaps);
    ~Raster() override;

    std::vector<CKColour> m_aPixels; // an empty texture has none until it is used
    const std::unique_ptr<struct RasterGl> m_pGl;
    Expense m_Expense{m_eKind == RasterKind::Texture ? GetPixelCost(u32(m_i32Width), u32(m_i32Height)) : 0};
};

// These need the context.
bool CopyScaled(Raster& a_rFrom, Raster& a_rTo); // whole to whole, filtered; outside Begin and End
std::optional<Image> ReadPixels(Raster& a_rRaster);

} // namespace gfx
