#include "authoring/OutlineFont.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <cmath>

OutlineFont::OutlineFont(const std::filesystem::path& a_rFile, u32 a_ui32LineHeight)
{
    if (FT_Init_FreeType(&m_pLibrary) != 0 || FT_New_Face(m_pLibrary, a_rFile.c_str(), 0, &m_pFace) != 0)
        return;
    // A pixel above and below stays free.
    const f32 line = f32(m_pFace->ascender - m_pFace->descender) / m_pFace->units_per_EM;
    const f32 size = f32(a_ui32LineHeight - 2) / line;
    FT_Set_Char_Size(m_pFace, 0, FT_F26Dot6(size * 64.0f), 72, 72);
    m_i32Baseline = 1 + i32(std::lround(f32(m_pFace->ascender) / m_pFace->units_per_EM * size));
}

OutlineFont::~OutlineFont()
{
    if (m_pFace)
        FT_Done_Face(m_pFace);
    if (m_pLibrary)
        FT_Done_FreeType(m_pLibrary);
}

bool OutlineFont::Has(char16_t a_cCode) const
{
    return m_pFace && FT_Get_Char_Index(m_pFace, a_cCode) != 0;
}

i32 OutlineFont::GetAdvance(char16_t a_cCode) const
{
    if (!m_pFace || FT_Load_Char(m_pFace, a_cCode, FT_LOAD_DEFAULT) != 0)
        return 0;
    return i32(m_pFace->glyph->advance.x + 32) / 64;
}

i32 OutlineFont::GetWidth(std::u16string_view a_sText) const
{
    i32 width = 0;
    for (const char16_t cCode : a_sText)
        width += GetAdvance(cCode);
    return width;
}

void OutlineFont::Draw(gfx::Image& a_rInk, char16_t a_cCode, i32 a_i32Left, i32 a_i32Top) const
{
    if (!m_pFace || FT_Load_Char(m_pFace, a_cCode, FT_LOAD_RENDER) != 0)
        return;
    const FT_GlyphSlot pGlyph = m_pFace->glyph;
    for (i32 row = 0; row < i32(pGlyph->bitmap.rows); ++row)
        for (i32 column = 0; column < i32(pGlyph->bitmap.width); ++column)
        {
            const i32 x = a_i32Left + pGlyph->bitmap_left + column;
            const i32 y = a_i32Top + m_i32Baseline - pGlyph->bitmap_top + row;
            if (x < 0 || y < 0 || x >= a_rInk.m_i32Width || y >= a_rInk.m_i32Height)
                continue;
            u8& rui8Alpha = a_rInk.At(x, y).a;
            rui8Alpha = std::max(rui8Alpha, pGlyph->bitmap.buffer[row * pGlyph->bitmap.pitch + column]);
        }
}

void OutlineFont::Draw(gfx::Image& a_rInk, std::u16string_view a_sText, i32 a_i32Left, i32 a_i32Top) const
{
    for (const char16_t cCode : a_sText)
    {
        Draw(a_rInk, cCode, a_i32Left, a_i32Top);
        a_i32Left += GetAdvance(cCode);
    }
}
