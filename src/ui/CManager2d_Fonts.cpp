// The fonts of flat texts. They come with the level's texts: each language has its own letters.

#include "core/CKBodyIo.h"
#include "render/TextureIo.h"
#include "ui/CManager2d.h"
#include "ui/FontIo.h"

#include <algorithm>

namespace
{
constexpr std::size_t k_LongestTextureName = gfx::Texture::k_ui32NameSize - 1;

void TransferLetters(CKBodyIo& a_rIo, gfx::Ref<gfx::Texture>& a_rpTexture)
{
    if (!a_rpTexture)
        a_rpTexture = gfx::Texture::Create();
    std::string sName = a_rpTexture->GetName();
    std::string sMaskName = a_rpTexture->GetMaskName();
    std::optional<gfx::Image> image = a_rIo.IsWriting() ? GetTextureImage(*a_rpTexture) : std::nullopt;
    a_rIo.Text(sName, k_LongestTextureName);
    a_rIo.Text(sMaskName, k_LongestTextureName);
    a_rIo.Fields(image);
    if (!a_rIo.IsReading())
        return;
    a_rpTexture->SetName(sName);
    a_rpTexture->SetMaskName(sMaskName);
    a_rpTexture->m_eFilter = gfx::Filter::LinearMipLinear; // small letters would flicker without
    if (image)
        a_rpTexture->SetRaster(gfx::Raster::Create(*image, true));
}
} // namespace

CManager2d::CManager2d() = default;
CManager2d::~CManager2d() = default;

const gfx::Font* CManager2d::GetFont(i32 a_i32Index) const
{
    return u32(a_i32Index) < m_aFonts.size() ? m_aFonts[u32(a_i32Index)].m_pFont.get() : nullptr;
}

const std::string& CManager2d::GetFontName(i32 a_i32Index) const
{
    static const std::string s_None;
    return u32(a_i32Index) < m_aFonts.size() ? m_aFonts[u32(a_i32Index)].m_sName : s_None;
}

void CManager2d::SetFont(u32 a_ui32Index, std::string a_sName, std::unique_ptr<gfx::Font> a_pFont)
{
    if (a_pFont)
        gfx::RegisterFont(a_sName, a_pFont.get());
    m_aFonts[a_ui32Index] = {std::move(a_sName), std::move(a_pFont)};
}

void CManager2d::ReleaseFonts()
{
    m_aFonts = {};
    m_pLetters.reset();
}

void CManager2d::TransferFonts(CKBodyIo& a_rIo)
{
    std::vector<gfx::Ref<gfx::Texture>> apLetters;
    if (!a_rIo.IsReading() && m_pLetters)
        apLetters.assign(m_pLetters->GetTextures().begin(), m_pLetters->GetTextures().end());
    a_rIo.CountedRecords<u32>(apLetters, TransferLetters);
    if (a_rIo.IsReading())
    {
        ReleaseFonts();
        m_pLetters = std::make_unique<gfx::TextureDictionary>();
        for (gfx::Ref<gfx::Texture>& rpTexture : apLetters)
            m_pLetters->Add(std::move(rpTexture));
        ReadFonts(a_rIo);
    }
    else
        WriteFonts(a_rIo);
}

// The first one that can't be read ends the list.
void CManager2d::ReadFonts(CKBodyIo& a_rIo)
{
    u32 count = 0;
    a_rIo.Fields(count);
    for (u32 i = 0; i < count; ++i)
    {
        u32 index = k_ui32FontCount;
        std::unique_ptr<gfx::Font> pFont;
        std::string sName;
        a_rIo.Fields(index);
        if (index < k_ui32FontCount)
            a_rIo.Fields(pFont, sName);
        if (!pFont)
            return a_rIo.MarkDamaged("lacks a font");
        SetFont(index, std::move(sName), std::move(pFont));
    }
    m_ui32PendingEvents |= 1u << CEvent2d::k_FontsLoaded;
}

void CManager2d::WriteFonts(CKBodyIo& a_rIo)
{
    u32 count = u32(std::ranges::count_if(m_aFonts, [](const Font& a_rFont) { return a_rFont.m_pFont != nullptr; }));
    a_rIo.Fields(count);
    for (u32 i = 0; i < k_ui32FontCount; ++i)
        if (m_aFonts[i].m_pFont)
        {
            a_rIo.Fields(i);
            a_rIo.Fields(m_aFonts[i].m_pFont, m_aFonts[i].m_sName);
        }
}
