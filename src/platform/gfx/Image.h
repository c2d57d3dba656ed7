#pragma once

#include "core/CKMath.h"

#include <filesystem>
#include <optional>
#include <span>
#include <vector>

namespace gfx
{

// A picture in main memory, rows from the top.
struct Image
{
    i32 m_i32Width = 0;
    i32 m_i32Height = 0;
    std::vector<CKColour> m_aPixels;

    Image() = default;
    Image(i32 a_i32Width, i32 a_i32Height, CKColour a_Colour = {})
        : m_i32Width(a_i32Width)
        , m_i32Height(a_i32Height)
        , m_aPixels(std::size_t(a_i32Width) * std::size_t(a_i32Height), a_Colour)
    {
    }
    CKColour& At(i32 a_i32X, i32 a_i32Y) { return m_aPixels[std::size_t(a_i32Y) * m_i32Width + a_i32X]; }
    const CKColour& At(i32 a_i32X, i32 a_i32Y) const { return m_aPixels[std::size_t(a_i32Y) * m_i32Width + a_i32X]; }
};

// PNG of any kind; nothing when it is damaged or larger than a texture can be now.
std::optional<Image> DecodePng(std::span<const u8> a_aFile);
std::optional<Image> ReadPngFile(const std::filesystem::path& a_rPath);
std::vector<u8> EncodePng(const Image& a_rImage); // empty on failure

} // namespace gfx
