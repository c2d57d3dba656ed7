#pragma once

// The textures of a level that the program itself draws, and the translated pictures of others.

#include "core/CKBodyIo.h"
#include "platform/gfx/Image.h"
#include "platform/gfx/Texture.h"

#include <optional>

class CTextureDictionary;

struct CRasterEntry
{
    std::string m_sName;
    bool m_bCreateRaster = true; // else whoever draws it gives it one
    i32 m_i32Width = 0;
    i32 m_i32Height = 0;
    i32 m_i32Depth = 32;
    u32 m_ui32Format = k_ui32WithAlpha;
    u32 m_ui32Addressing = u32(gfx::Address::Wrap); // the low four bits, for both directions
    u32 m_ui32Filter = u32(gfx::Filter::Linear);    // the low byte
    gfx::Ref<gfx::Texture> m_pTexture = {};

    static constexpr u32 k_ui32FormatMask = 0xF00;
    static constexpr u32 k_ui32WithAlpha = 0x500;
    static constexpr u32 k_ui32WithAlpha16 = 0x300;

    void TransferBody(CKBodyIo& a_rIo);
};

class CRasterManager
{
public:
    void Release(); // the level goes
    void TransferBody(CKBodyIo& a_rIo);

    std::vector<CRasterEntry> m_aEntries;
    CTextureDictionary* m_pDictionary = nullptr; // that the entries' textures belong to

    struct Translation
    {
        std::string m_sTexture;
        std::optional<gfx::Image> m_Image;
    };
    std::vector<Translation> m_aTranslations; // for writing; what is read goes into the textures at once

private:
    void CreateTextures();
};

// Null when the picture can't be a texture. Mip maps only where the machine has them.
gfx::Ref<gfx::Raster> CreateRasterFromImage(const gfx::Image& a_rImage, bool a_bMipMaps);
gfx::Filter ChooseTextureFilter(const gfx::Texture& a_rTexture); // the best that the machine has
bool SetTextureImage(gfx::Texture& a_rTexture, const gfx::Image& a_rImage);
