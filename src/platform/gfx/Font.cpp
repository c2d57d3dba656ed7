#include "platform/gfx/Font.h"

#include <algorithm>
#include <map>
#include <string>

namespace gfx
{

namespace
{

std::map<std::string, Font*, std::less<>> s_Register;

} // namespace

Font::~Font()
{
    std::erase_if(s_Register, [this](const auto& a_rEntry) { return a_rEntry.second == this; });
}

void Font::SetGlyphs(std::vector<Glyph> a_aGlyphs)
{
    m_aGlyphs = std::move(a_aGlyphs);
    std::stable_sort(m_aGlyphs.begin(), m_aGlyphs.end(),
                     [](const Glyph& a_rA, const Glyph& a_rB) { return a_rA.m_cCode < a_rB.m_cCode; });
}

const Font::Glyph* Font::Find(char16_t a_cCode) const
{
    auto it = std::lower_bound(m_aGlyphs.begin(), m_aGlyphs.end(), a_cCode,
                               [](const Glyph& a_rGlyph, char16_t a_c) { return a_rGlyph.m_cCode < a_c; });
    return it != m_aGlyphs.end() && it->m_cCode == a_cCode ? &*it : nullptr;
}

f32 Font::GetWidth(std::u16string_view a_sText, f32 a_fHeight) const
{
    f32 width = 0.0f;
    for (char16_t code : a_sText)
    {
        if (const Glyph* pGlyph = Find(code))
            width += pGlyph->m_fWidth;
    }
    return width * a_fHeight;
}

bool Font::Draw(std::u16string_view a_sText, CKVector2 a_vPosition, f32 a_fHeight, const Brush& a_rBrush,
                f32 a_fDegrees) const
{
    Canvas& rCanvas = GetCanvas();
    rCanvas.Push();
    rCanvas.Translate(a_vPosition.x, a_vPosition.y);
    rCanvas.Rotate(a_fDegrees);
    rCanvas.Scale(a_fHeight, a_fHeight);
    static std::vector<Canvas::Piece> s_aPieces; // of one texture; keeps its room
    s_aPieces.clear();
    const Texture* pTexture = nullptr;
    bool drawn = true;
    auto flush = [&]
    {
        if (!s_aPieces.empty())
            drawn = rCanvas.Fill(s_aPieces, a_rBrush.m_aColours, pTexture) && drawn;
        s_aPieces.clear();
    };
    f32 x = 0.0f;
    for (char16_t code : a_sText)
    {
        const Glyph* pGlyph = Find(code);
        if (!pGlyph)
            continue;
        if (pGlyph->m_pTexture != pTexture)
            flush();
        pTexture = pGlyph->m_pTexture.Get();
        if (pTexture) // a space may have none
            s_aPieces.push_back({x, 0.0f, x + pGlyph->m_fWidth, 1.0f, GetCorners(pGlyph->m_Uv)});
        x += pGlyph->m_fWidth;
    }
    flush();
    rCanvas.Pop();
    return drawn;
}

void RegisterFont(std::string_view a_sName, Font* a_pFont)
{
    if (a_pFont)
        s_Register.insert_or_assign(std::string(a_sName), a_pFont);
    else if (auto it = s_Register.find(a_sName); it != s_Register.end())
        s_Register.erase(it);
}

Font* FindFont(std::string_view a_sName)
{
    auto it = s_Register.find(a_sName);
    return it != s_Register.end() ? it->second : nullptr;
}

} // namespace gfx
