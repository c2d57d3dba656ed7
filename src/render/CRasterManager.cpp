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
} // namespace

void CRasterEntry::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Text(m_sName, k_LongestName);
    a_rIo.Fields(m_bCreateRaster, m_i32Width, m_i32Height, m_i32Depth, m_ui32Format, m_ui32Addressing, m_ui32Filter);
}

void CRasterManager::Release()
{
    for (CRasterEntry& rEntry : m_aEntries)
    {
        if (gfx::TextureDictionary* pDictionary = rEntry.m_pTexture ? rEntry.m_pTexture->GetDictionary() : nullptr)
            pDictionary->Remove(*rEntry.m_pTexture);
    }
    m_aEntries.clear();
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
        a_rIo.CountedRecords<u32>(m_aTranslations,
                                  [](CKBodyIo& r, Translation& a_rTranslation)
                                  {
                                      r.Fields(a_rTranslation.m_sTexture, a_rTranslation.m_Image);
                                      if (!r.IsReading() || !a_rTranslation.m_Image)
                                          return;
                                      if (gfx::Ref<gfx::Texture> pTexture =
                                              FindTextureByName(a_rTranslation.m_sTexture))
                                          SetTextureImage(*pTexture, *a_rTranslation.m_Image);
                                      a_rTranslation.m_Image.reset();
                                  });
        if (a_rIo.IsReading())
            m_aTranslations.clear();
    }
}

void CRasterManager::CreateTextures()
{
    for (CRasterEntry& rEntry : m_aEntries)
    {
        u32 format = rEntry.m_ui32Format & CRasterEntry::k_ui32FormatMask;
        bool opaque = format != CRasterEntry::k_ui32WithAlpha && format != CRasterEntry::k_ui32WithAlpha16;
        gfx::Ref<gfx::Raster> pRaster;
        if (rEntry.m_bCreateRaster)
            pRaster = gfx::Raster::Create(gfx::RasterKind::Texture, rEntry.m_i32Width, rEntry.m_i32Height,
                                          rEntry.m_i32Depth, opaque);
        if (!pRaster && rEntry.m_bCreateRaster)
            continue;
        rEntry.m_pTexture = gfx::Texture::Create(std::move(pRaster));
        rEntry.m_pTexture->SetName(rEntry.m_sName);
        rEntry.m_pTexture->m_eAddressU = rEntry.m_pTexture->m_eAddressV = gfx::Address(rEntry.m_ui32Addressing & 15);
        rEntry.m_pTexture->m_eFilter = gfx::Filter(rEntry.m_ui32Filter & 255);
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
