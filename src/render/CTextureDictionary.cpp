#include "render/CTextureDictionary.h"

#include "core/CKClass.h"
#include "platform/LetterCase.h"
#include "render/CRasterManager.h"
#include "render/TextureIo.h"

#include <algorithm>

static const CKClassDescriptor<CTextureDictionary> s_Descriptor;

gfx::TextureDictionary& CTextureDictionary::GetTextures()
{
    if (!m_pTextures)
        m_pTextures = std::make_unique<gfx::TextureDictionary>();
    m_pTextures->m_pOwner = this;
    return *m_pTextures;
}

CTextureDictionary* CTextureDictionary::FindOwner(const gfx::Texture& a_rTexture)
{
    const gfx::TextureDictionary* pTextures = a_rTexture.GetDictionary();
    return pTextures ? static_cast<CTextureDictionary*>(pTextures->m_pOwner) : nullptr;
}

void CTextureDictionary::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_bWholeInFile);
    if (a_rIo.IsReading())
        m_pTextures.reset();
    if (m_bWholeInFile)
        a_rIo.Fields(m_pTextures);
    else
        TransferPictures(a_rIo);
}

void CTextureDictionary::TransferPictures(CKBodyIo& a_rIo)
{
    u32 count = u32(GetTextures().GetTextures().size());
    a_rIo.Fields(count);
    for (u32 i = 0; i < count; ++i)
    {
        if (a_rIo.IsReading() && a_rIo.GetBytesLeft() == 0)
            break; // the count can't be true
        std::array<char, gfx::Texture::k_ui32NameSize> aName = {};
        u32 u = 0;
        u32 v = 0;
        std::optional<gfx::Image> image;
        if (!a_rIo.IsReading())
        {
            const gfx::Texture& rTexture = *GetTextures().GetTextures()[i];
            std::copy_n(rTexture.GetName(), aName.size(), aName.begin());
            u = u32(rTexture.m_eAddressU);
            v = u32(rTexture.m_eAddressV);
            image = GetTextureImage(rTexture);
        }
        a_rIo.Fields(aName);
        a_rIo.Unused<u32>();
        a_rIo.Fields(u, v, image);
        aName.back() = '\0';
        if (a_rIo.IsReading() && image)
            AddTexture(aName.data(), *image, gfx::Address(u & 15), gfx::Address(v & 15));
    }
}

void CTextureDictionary::AddTexture(const std::string& a_rsName, const gfx::Image& a_rImage, gfx::Address a_eU,
                                    gfx::Address a_eV)
{
    gfx::Ref<gfx::Raster> pRaster = CreateRasterFromImage(a_rImage, HasMipMaps(a_rsName));
    if (!pRaster)
        return;
    gfx::Ref<gfx::Texture> pTexture = gfx::Texture::Create(std::move(pRaster));
    pTexture->SetName(a_rsName);
    pTexture->m_eFilter = ChooseTextureFilter(*pTexture);
    pTexture->m_eAddressU = a_eU;
    pTexture->m_eAddressV = a_eV;
    GetTextures().Add(std::move(pTexture));
}

bool CTextureDictionary::HasMipMaps(std::string a_sName)
{
    std::ranges::transform(a_sName, a_sName.begin(), ToLower);
    const std::size_t mark = a_sName.find(a_sName.find('=') != std::string::npos ? '=' : '@');
    if (a_sName.find_first_of("xo", mark) != std::string::npos)
        return false;
    constexpr const char* k_aszFlat[] = {"bkg_", "mec_", "her_", "npc_", "int_", "hud_", "ico_"};
    return std::none_of(std::begin(k_aszFlat), std::end(k_aszFlat),
                        [&a_sName](const char* a_szPrefix) { return a_sName.starts_with(a_szPrefix); });
}
