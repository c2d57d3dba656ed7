#pragma once

#include "platform/gfx/Canvas.h"

#include <string_view>

namespace gfx
{

// Letters as pieces of textures.
class Font
{
public:
    struct Glyph
    {
        char16_t m_cCode = 0;
        Ref<Texture> m_pTexture;
        UvRect m_Uv;
        f32 m_fWidth = 0.0f; // at height 1
    };

    Font() = default;
    ~Font(); // leaves the register
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    void SetGlyphs(std::vector<Glyph> a_aGlyphs); // in any order
    const std::vector<Glyph>& GetGlyphs() const { return m_aGlyphs; }
    const Glyph* Find(char16_t a_cCode) const; // null when the font lacks it

    // Characters that the font lacks take no room.
    f32 GetWidth(std::u16string_view a_sText, f32 a_fHeight) const;
    struct Line
    {
        std::u16string_view m_sText;
        CKVector2 m_vPosition; // of its bottom left corner
        CKColour m_Colour;
    };
    bool Draw(std::span<const Line> a_aLines, f32 a_fHeight) const; // one call for each texture

private:
    std::vector<Glyph> m_aGlyphs; // by code
};

// The names under which texts find their fonts. The font stays its owner's.
void RegisterFont(std::string_view a_sName, Font* a_pFont); // null: forget the name
Font* FindFont(std::string_view a_sName);

} // namespace gfx
