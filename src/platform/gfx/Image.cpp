#include "platform/gfx/Image.h"

#include "platform/gfx/Budget.h"

#include <png.h>

#include <fstream>

namespace gfx
{

namespace
{

constexpr u32 k_ui32LargestSide = 16384;
constexpr u64 k_ui64MostPixelsPerByte = 8 * 1032; // of one bit each, packed as tightly as can be

png_image CreatePngImage()
{
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    return image;
}

} // namespace

std::optional<Image> DecodePng(std::span<const u8> a_aFile)
{
    png_image png = CreatePngImage();
    std::optional<Image> result;
    if (png_image_begin_read_from_memory(&png, a_aFile.data(), a_aFile.size()) && png.width <= k_ui32LargestSide &&
        png.height <= k_ui32LargestSide && u64(png.width) * png.height <= a_aFile.size() * k_ui64MostPixelsPerByte &&
        CanAfford(GetPixelCost(png.width, png.height)))
    {
        png.format = PNG_FORMAT_RGBA;
        result.emplace(i32(png.width), i32(png.height));
        if (!png_image_finish_read(&png, nullptr, result->m_aPixels.data(), 0, nullptr))
            result.reset();
    }
    png_image_free(&png);
    return result;
}

std::optional<Image> ReadPngFile(const std::filesystem::path& a_rPath)
{
    std::ifstream file(a_rPath, std::ios::binary);
    std::vector<u8> data((std::istreambuf_iterator<char>(file)), std::istreambuf_iterator<char>());
    return DecodePng(data);
}

std::vector<u8> EncodePng(const Image& a_rImage)
{
    png_image png = CreatePngImage();
    png.width = u32(a_rImage.m_i32Width);
    png.height = u32(a_rImage.m_i32Height);
    png.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png); // enough for any picture of that size
    std::vector<u8> file(size);
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, a_rImage.m_aPixels.data(), 0, nullptr))
        size = 0;
    file.resize(size);
    return file;
}

} // namespace gfx
