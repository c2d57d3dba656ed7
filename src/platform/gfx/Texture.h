#pragma once

#include "platform/gfx/Raster.h"

#include <array>
#include <string_view>
#include <vector>

namespace gfx
{

enum class Filter : u8
{
    Nearest = 1,
    Linear = 2,
    MipNearest = 3, // nearest pixel, nearest level
    MipLinear = 4,  // nearest pixel, between levels
    LinearMipNearest = 5,
    LinearMipLinear = 6,
};

enum class Address : u8
{
    None = 0, // as Wrap
    Wrap = 1,
    Mirror = 2,
    Clamp = 3,
    Border = 4, // as Clamp
};

// A part of a texture.
struct UvRect
{
    f32 left = 0.0f;
    f32 top = 0.0f;
    f32 right = 1.0f;
    f32 bottom = 1.0f;

    bool operator==(const UvRect&) const = default;
};

// Top left, top right, bottom right, bottom left: the order of corners everywhere here.
constexpr std::array<CKVector2, 4> GetCorners(const UvRect& a_rRect)
{
    return {{{a_rRect.left, a_rRect.top},
             {a_rRect.right, a_rRect.top},
             {a_rRect.right, a_rRect.bottom},
             {a_rRect.left, a_rRect.bottom}}};
}

class TextureDictionary;

// A named raster and how it is sampled. A worker may change name and raster while the main thread draws.
class Texture final : public Counted
{
public:
    static constexpr u32 k_ui32NameSize = 32; // with its end

    static Ref<Texture> Create(Ref<Raster> a_pRaster = nullptr);

    Ref<Raster> GetRaster() const;
    void SetRaster(Ref<Raster> a_pRaster);
    const char* GetName() const { return m_szName; }
    const char* GetMaskName() const { return m_szMaskName; }
    void SetName(std::string_view a_sName); // cut at 31 characters
    void SetMaskName(std::string_view a_sName);
    TextureDictionary* GetDictionary() const { return m_pDictionary; }

    Filter m_eFilter = Filter::Linear;
    Address m_eAddressU = Address::Wrap;
    Address m_eAddressV = Address::Wrap;

private:
    friend class TextureDictionary;
    Texture() = default;
    ~Texture() override;

    char m_szName[k_ui32NameSize] = {};
    char m_szMaskName[k_ui32NameSize] = {};
    Ref<Raster> m_pRaster;
    TextureDictionary* m_pDictionary = nullptr;
};

// Holds its textures: they live on after it only where somebody else holds them.
class TextureDictionary
{
public:
    TextureDictionary();
    ~TextureDictionary();
    TextureDictionary(const TextureDictionary&) = delete;
    TextureDictionary& operator=(const TextureDictionary&) = delete;

    void Add(Ref<Texture> a_pTexture);           // leaves the dictionary that it was in
    Ref<Texture> Remove(Texture& a_rTexture);    // null when it isn't here; quickest for the newest
    Ref<Texture> Find(std::string_view a_sName); // null when absent; letter case doesn't matter
    const std::vector<Texture*>& GetTextures() const { return m_aTextures; }

    void* m_pOwner = nullptr; // for whoever has made it

private:
    friend class Texture;
    std::vector<Texture*> m_aTextures;
};

Ref<Texture> FindTexture(std::string_view a_sName); // in every dictionary, the newest first

} // namespace gfx
