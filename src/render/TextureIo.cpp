#include "render/TextureIo.h"

#include "core/CKText.h"
#include "core/CKThread.h"
#include "engine/app/CKMainWindow.h"
#include "render/CTextureDictionary.h"

#include <algorithm>
#include <cstring>

namespace
{
constexpr u32 k_ui32DictionaryChunk = 0x16;
constexpr u32 k_ui32ImageChunk = 0x18;
constexpr std::size_t k_LongestName = gfx::Texture::k_ui32NameSize - 1;

// The rest of the chunk or a counted list of bytes, as a PNG file.
std::optional<gfx::Image> ReadPng(CKBodyIo& a_rIo, std::size_t a_Size)
{
    KeepWindowAlive(); // one body holds all pictures of a level
    std::vector<u8> aFile;
    a_rIo.Elements(aFile, a_Size);
    std::optional<gfx::Image> image = gfx::DecodePng(aFile);
    if (!image)
        a_rIo.MarkDamaged("holds a picture that can't be read");
    return image;
}

void TransferTexture(CKBodyIo& a_rIo, gfx::Ref<gfx::Texture>& a_rpTexture)
{
    if (a_rIo.IsReading())
        a_rpTexture = gfx::Texture::Create();
    gfx::Texture& rTexture = *a_rpTexture;
    std::string sName = rTexture.GetName();
    std::string sMaskName = rTexture.GetMaskName();
    std::optional<gfx::Image> image = a_rIo.IsWriting() ? GetTextureImage(rTexture) : std::nullopt;
    bool mipMaps = image && rTexture.GetRaster()->m_bMipMaps;
    std::vector<u8> aFile = image ? gfx::EncodePng(*image) : std::vector<u8>();
    u32 size = u32(aFile.size());
    a_rIo.Fields(sName, sMaskName, rTexture.m_eFilter, rTexture.m_eAddressU, rTexture.m_eAddressV, mipMaps, size);
    if (!a_rIo.IsReading())
    {
        a_rIo.Elements(aFile, size);
        return;
    }
    rTexture.SetName(sName);
    rTexture.SetMaskName(sMaskName);
    if (size != 0)
        image = ReadPng(a_rIo, size);
    if (image)
        rTexture.SetRaster(gfx::Raster::Create(*image, mipMaps));
}
} // namespace

void TransferBody(CKBodyIo& a_rIo, gfx::Ref<gfx::Texture>& a_rpTexture)
{
    std::string sName = a_rpTexture ? a_rpTexture->GetName() : "";
    a_rIo.Text(sName, k_LongestName);
    if (a_rIo.IsReading())
        a_rpTexture = FindTextureByName(sName);
    else if (a_rIo.IsCollecting() && a_rIo.IsIn(CKLoadContext::Level) && a_rpTexture)
        a_rIo.Unused(CTextureDictionary::FindOwner(*a_rpTexture)); // has to be loaded whenever this body is
}

gfx::Ref<gfx::Texture> FindTextureByName(const std::string& a_rsName)
{
    if (a_rsName.empty() || std::strlen(GetFileNamePart(a_rsName.c_str())) > k_LongestName)
        return nullptr;
    return gfx::FindTexture(a_rsName);
}

void TransferBody(CKBodyIo& a_rIo, std::optional<gfx::Image>& a_rImage)
{
    if (a_rIo.IsReading())
        a_rImage.reset();
    else if (!a_rImage)
        return;
    a_rIo.Chunk(k_ui32ImageChunk,
                [&](CKBodyIo& r)
                {
                    if (r.IsReading())
                    {
                        a_rImage = ReadPng(r, r.GetBytesLeft());
                    }
                    else if (r.IsWriting())
                    {
                        std::vector<u8> aFile = gfx::EncodePng(*a_rImage);
                        r.Elements(aFile, aFile.size());
                    }
                });
}

void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::TextureDictionary>& a_rpDictionary)
{
    if (a_rIo.IsReading())
        a_rpDictionary.reset();
    else if (!a_rpDictionary)
        return;
    a_rIo.Chunk(k_ui32DictionaryChunk,
                [&](CKBodyIo& r)
                {
                    std::vector<gfx::Ref<gfx::Texture>> apTextures;
                    if (a_rpDictionary)
                        apTextures.assign(a_rpDictionary->GetTextures().begin(), a_rpDictionary->GetTextures().end());
                    r.CountedRecords<u32>(apTextures, TransferTexture);
                    if (!r.IsReading())
                        return;
                    a_rpDictionary = std::make_unique<gfx::TextureDictionary>();
                    for (gfx::Ref<gfx::Texture>& rpTexture : apTextures)
                        a_rpDictionary->Add(std::move(rpTexture));
                });
}

std::optional<gfx::Image> GetTextureImage(const gfx::Texture& a_rTexture)
{
    gfx::Ref<gfx::Raster> pRaster = a_rTexture.GetRaster();
    const CKColour* pPixels = pRaster ? pRaster->Lock() : nullptr;
    if (!pPixels)
        return std::nullopt;
    gfx::Image image(pRaster->m_i32Width, pRaster->m_i32Height);
    std::copy_n(pPixels, image.m_aPixels.size(), image.m_aPixels.begin());
    return image;
}
