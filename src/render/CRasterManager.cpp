#include "render/CRasterManager.h"

#include "core/CKClass.h"
#include "render/CKGraphic.h"
#include "render/CTextureDictionary.h"
#include "render/TextureIo.h"

namespace
{
constexpr std::size_t k_LongestName = 259;

bool HasCaps(u32 a_ui32Caps)
{
    return Pages().m_pGraphic && (Pages().m_pGraphic->m_ui32Caps & a_ui32Caps) == a_ui32Caps;
}

// Null when the raster that it asks for is impossible, or beyond the budget.
gfx::Ref<gfx::Texture> CreateNamedTexture(const CRasterEntry& a_rEntry)
{
    gfx::Ref<gfx::Raster> pRaster;
    if (a_rEntry.m_bCreateRaster)
    {
        if (!gfx::CanAfford(gfx::GetPixelCost(u32(a_rEntry.m_i32Width), u32(a_rEntry.m_i32Height))))
            return nullptr;
        const u32 format = a_rEntry.m_ui32Format & CRasterEntry::k_ui32FormatMask;
        const bool opaque = format != CRasterEntry::k_ui32WithAlpha && format != CRasterEntry::k_ui32WithAlpha16;
        pRaster = gfx::Raster::Create(gfx::RasterKind::Texture, a_rEntry.m_i32Width, a_rEntry.m_i32Height,
                                      a_rEntry.m_i32Depth, opaque);
        if (!pRaster)
            return nullptr;
    }
    gfx::Ref<gfx::Texture> pTexture = gfx::Texture::Create(std::move(pRaster));
    pTexture->SetName(a_rEntry.m_sName);
    pTexture->m_eAddressU = pTexture->m_eAddressV = gfx::Address(a_rEntry.m_ui32Addressing & 15);
    pTexture->m_eFilter = gfx::Filter(a_rEntry.m_ui32Filter & 255);
    return pTexture;
}

// The texture takes the picture as soon as it is read, so that only one is in memory at a time.
void TransferTranslation(CKBodyIo& a_rIo, CRasterManager::Translation& a_rTranslation)
{
    a_rIo.Fields(a_rTranslation.m_sTexture, a_rTranslation.m_Image);
    if (!a_rIo.IsReading() || !a_rTranslation.m_Image)
        return;
    if (gfx::Ref<gfx::Texture> pTexture = FindTextureByName(a_rTranslation.m_sTexture))
        SetTextureImage(*pTexture, *a_rTranslation.m_Image);
    a_rTranslation.m_Image.reset();
}
} // namespace

void CRasterEntry::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Text(m_sName, k_LongestName);
    a_rIo.Fields(m_bCreateRaster, m_i32Width, m_i32Height, m_i32Depth, m_ui32Format, m_ui32Addressing, m_ui32Filter);
}

void CRasterManager::Release()
{
    for (; !m_aEntries.empty(); m_aEntries.pop_back())
    {
        gfx::Texture* pTexture = m_aEntries.back().m_pTexture.Get();
        if (pTexture && pTexture->GetDictionary())
            pTexture->GetDictionary()->Remove(*pTexture);
    }
    m_pDictionary = nullptr;
}

void CRasterManager::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
    {
        if (a_rIo.IsReading())
            Release();
        a_rIo.Counted<u32>(m_aEntries);
        a_rIo.Fields(m_pDictionary);
        if (a_rIo.IsReading() && m_pDictionary)
            CreateTextures();
    }
    else if (a_rIo.IsIn(CKLoadContext::LevelTexts))
    {
        a_rIo.CountedRecords<u32>(m_aTranslations, TransferTranslation);
        if (a_rIo.IsReading())
            m_aTranslations.clear();
    }
}

void CRasterManager::CreateTextures()
{
    for (CRasterEntry& rEntry : m_aEntries)
    {
        rEntry.m_pTexture = CreateNamedTexture(rEntry);
        if (rEntry.m_pTexture)
            m_pDictionary->GetTextures().Add(rEntry.m_pTexture);
    }
}

gfx::Ref<gfx::Raster> CreateRasterFromImage(const gfx::Image& a_rImage, bool a_bMipMaps)
{
    return gfx::Raster::Create(a_rImage, a_bMipMaps && HasCaps(CKGraphic::k_MipMaps));
}

gfx::Filter ChooseTextureFilter(const gfx::Texture& a_rTexture)
{
    gfx::Ref<gfx::Raster> pRaster = a_rTexture.GetRaster();
    if (pRaster && pRaster->m_bMipMaps && HasCaps(CKGraphic::k_MipMaps))
        return HasCaps(CKGraphic::k_LinearMipMaps) ? gfx::Filter::LinearMipLinear : gfx::Filter::LinearMipNearest;
    return HasCaps(CKGraphic::k_LinearFilter) ? gfx::Filter::Linear : gfx::Filter::Nearest;
}

bool SetTextureImage(gfx::Texture& a_rTexture, const gfx::Image& a_rImage)
{
    gfx::Ref<gfx::Raster> pRaster = CreateRasterFromImage(a_rImage, false);
    if (pRaster)
        a_rTexture.SetRaster(pRaster);
    return bool(pRaster);
}
