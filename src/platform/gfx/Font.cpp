#include "platform/gfx/Font.h"

#include <algorithm>
#include <map>
#include <string>

namespace gfx
{

namespace
{

std::map<std::string, Font*, std::less<>> s_Register;

// Pictures among the letters, such as keys, are private-use characters. They fade with their text, but keep their own
// colours.
CKColour GetTint(char16_t a_cCode, CKColour a_Text)
{
    const bool picture = a_cCode >= 0xE000 && a_cCode < 0xF900;
    return picture ? CKColour{255, 255, 255, a_Text.a} : a_Text;
}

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

// Pieces of one texture after the other: letters and button pictures alternate in a text.
bool Font::Draw(std::span<const Line> a_aLines, f32 a_fHeight) const
{
    static std::vector<const Texture*> s_apTextures; // these keep their room
    static std::vector<Canvas::Piece> s_aPieces;
    s_apTextures.clear();
    bool drawn = true;
    for (std::size_t pass = 0; pass == 0 || pass < s_apTextures.size(); ++pass)
    {
        s_aPieces.clear();
        for (const Line& rLine : a_aLines)
        {
            f32 x = rLine.m_vPosition.x;
            for (char16_t code : rLine.m_sText)
            {
                const Glyph* pGlyph = Find(code);
                if (!pGlyph)
                    continue;
                const f32 left = x;
                x += pGlyph->m_fWidth * a_fHeight;
                const Texture* pTexture = pGlyph->m_pTexture.Get();
                if (!pTexture) // a space may have none
                    continue;
                if (pass == 0 && std::ranges::find(s_apTextures, pTexture) == s_apTextures.end())
                    s_apTextures.push_back(pTexture);
                if (pTexture != s_apTextures[pass])
                    continue;
                Canvas::Piece& rPiece = s_aPieces.emplace_back();
                rPiece = {left, rLine.m_vPosition.y, x, rLine.m_vPosition.y + a_fHeight, GetCorners(pGlyph->m_Uv)};
                rPiece.m_aColours.fill(GetTint(code, rLine.m_Colour));
            }
        }
        if (!s_aPieces.empty())
            drawn = GetCanvas().Fill(s_aPieces, s_apTextures[pass]) && drawn;
    }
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
