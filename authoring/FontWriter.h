#pragma once

// Makes the fonts of texts: letters of an outline font or of the pen, and pictures of keys and buttons among them.

#include "platform/gfx/Font.h"
#include "platform/gfx/Image.h"

#include <filesystem>

struct GlyphPicture
{
    char16_t m_cCode = 0;
    gfx::Image m_Picture; // as high as a line
    char16_t m_cTwin = 0; // looks the same
};
using GlyphPictures = std::vector<GlyphPicture>;

// The first of the menus' outline fonts that is installed; empty when none is.
std::filesystem::path FindOutlineFont();

// White letters, so many pixels high. With a rim they are dark around, and can be read over everything.
GlyphPictures DrawOutlineLetters(const std::filesystem::path& a_rFont, u32 a_ui32Size, f32 a_fRim = 0.0f);
GlyphPictures DrawPenLetters(u32 a_ui32Size); // small ones are capitals, too
// By the codes that the input gives them, each followed by its pressed picture.
GlyphPictures DrawButtons(const std::filesystem::path& a_rLabelFont, u32 a_ui32Size);

// Pictures side by side, as one texture.
class GlyphSheet
{
public:
    GlyphSheet(std::string a_sName, const GlyphPictures& a_raPictures);

    // The same sheet for another dictionary. Appends its glyphs.
    void AddTo(gfx::TextureDictionary& a_rDictionary, std::vector<gfx::Font::Glyph>& a_raGlyphs) const;

private:
    std::string m_sName;
    gfx::Ref<gfx::Raster> m_pRaster;
    std::vector<gfx::Font::Glyph> m_aGlyphs; // without their texture
};
