// Letters and how they are packed.

#include "authoring/FontWriter.h"

#include "authoring/OutlineFont.h"
#include "authoring/PenLetters.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr i32 k_i32Gap = 4; // between pictures: smaller mip maps mix neighbours

// Latin, and whatever else menus write.
std::vector<char16_t> ListCharacters()
{
    std::vector<char16_t> acCodes;
    const auto add = [&](char16_t a_cFirst, char16_t a_cLast)
    {
        for (char16_t c = a_cFirst; c <= a_cLast; ++c)
            acCodes.push_back(c);
    };
    add(u' ', u'~');
    add(u'\u00A0', u'\u00FF');
    add(u'\u0100', u'\u017F');
    for (char16_t c : u"\u2013\u2014\u2018\u2019\u201C\u201D\u2026\u20AC\u2190\u2192")
        if (c != 0)
            acCodes.push_back(c);
    return acCodes;
}

// A dark shade around the letter.
void AddRim(gfx::Image& a_rPicture, f32 a_fRim)
{
    const gfx::Image ink = a_rPicture;
    const i32 reach = i32(std::ceil(a_fRim));
    for (i32 y = 0; y < ink.m_i32Height; ++y)
        for (i32 x = 0; x < ink.m_i32Width; ++x)
        {
            f32 shade = 0.0f;
            for (i32 v = std::max(y - reach, 0); v <= std::min(y + reach, ink.m_i32Height - 1); ++v)
                for (i32 u = std::max(x - reach, 0); u <= std::min(x + reach, ink.m_i32Width - 1); ++u)
                    if (const u8 alpha = ink.At(u, v).a)
                        shade = std::max(
                            shade, alpha * std::clamp(a_fRim + 0.5f - std::hypot(f32(u - x), f32(v - y)), 0.0f, 1.0f));
            const u8 letter = ink.At(x, y).a;
            const u8 alpha = std::max(letter, u8(shade));
            const u8 white = alpha ? u8(letter * 255 / alpha) : 0;
            a_rPicture.At(x, y) = {white, white, white, alpha};
        }
}

i32 RoundUp(i32 a_i32Size)
{
    i32 rounded = 1;
    while (rounded < a_i32Size)
        rounded *= 2;
    return rounded;
}
} // namespace

std::filesystem::path FindOutlineFont()
{
    for (const char* szFile :
         {"/usr/share/fonts/opentype/dosis/Dosis-Bold.otf", "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"})
        if (std::filesystem::exists(szFile))
            return szFile;
    return {};
}

GlyphPictures DrawOutlineLetters(const std::filesystem::path& a_rFont, u32 a_ui32Size, f32 a_fRim)
{
    OutlineFont font(a_rFont, a_ui32Size);
    const i32 margin = a_fRim > 0.0f ? 1 : 0; // the rims of neighbours touch each other
    GlyphPictures aPictures;
    for (const char16_t cCode : ListCharacters())
    {
        if (!font.Has(cCode))
            continue;
        const i32 width = font.GetAdvance(cCode) + 2 * margin;
        gfx::Image picture(width, i32(a_ui32Size), {255, 255, 255, 0});
        font.Draw(picture, cCode, margin);
        if (a_fRim > 0.0f)
            AddRim(picture, a_fRim);
        aPictures.push_back({cCode, std::move(picture)});
    }
    return aPictures;
}

GlyphPictures DrawPenLetters(u32 a_ui32Size)
{
    constexpr f32 k_fCapital = 0.6f; // of a line's height; accents and tails take the rest
    constexpr f32 k_fTop = 0.22f;
    constexpr f32 k_fPen = 0.07f; // of a capital's height
    constexpr f32 k_fSpacing = 0.26f;
    const f32 height = f32(a_ui32Size) * k_fCapital;
    GlyphPictures aPictures;
    for (const char16_t cCode : GetPenLetters())
    {
        const PenLetter& rLetter = *FindPenLetter(cCode);
        const f32 ink =
            std::max(rLetter.m_fWidth, rLetter.m_aStrokes.size() > 1 ? 0.3f : 0.0f); // marks are wider than I
        const i32 width = i32(std::lround((ink + k_fSpacing) * height));
        gfx::Image picture(width, i32(a_ui32Size), {255, 255, 255, 0});
        DrawPenLetter(picture, rLetter,
                      {(ink - rLetter.m_fWidth + k_fSpacing) * 0.5f * height, k_fTop * f32(a_ui32Size)}, height,
                      k_fPen * height);
        const bool twin = (cCode >= u'A' && cCode <= u'Z') || (cCode >= u'\u00C0' && cCode <= u'\u00DC');
        aPictures.push_back({cCode, std::move(picture), twin ? char16_t(cCode + 0x20) : char16_t()});
    }
    return aPictures;
}

GlyphSheet::GlyphSheet(std::string a_sName, const GlyphPictures& a_raPictures) : m_sName(std::move(a_sName))
{
    i32 area = 0;
    for (const GlyphPicture& rGlyph : a_raPictures)
        area += (rGlyph.m_Picture.m_i32Width + k_i32Gap) * (rGlyph.m_Picture.m_i32Height + k_i32Gap);
    const i32 width = RoundUp(i32(std::sqrt(f32(area)) * 1.05f));

    std::vector<std::pair<i32, i32>> aCorners;
    i32 x = k_i32Gap;
    i32 y = k_i32Gap;
    i32 bottom = y;
    for (const GlyphPicture& rGlyph : a_raPictures)
    {
        const gfx::Image& rPicture = rGlyph.m_Picture;
        if (x + rPicture.m_i32Width + k_i32Gap > width)
        {
            x = k_i32Gap;
            y = bottom;
        }
        aCorners.emplace_back(x, y);
        x += rPicture.m_i32Width + k_i32Gap;
        bottom = std::max(bottom, y + rPicture.m_i32Height + k_i32Gap);
    }

    gfx::Image sheet(width, RoundUp(bottom), {255, 255, 255, 0});
    for (std::size_t i = 0; i < a_raPictures.size(); ++i)
    {
        const auto& [cCode, picture, cTwin] = a_raPictures[i];
        const auto [left, top] = aCorners[i];
        for (i32 row = 0; row < picture.m_i32Height; ++row)
            std::copy_n(&picture.At(0, row), picture.m_i32Width, &sheet.At(left, top + row));
        const CKVector2 vPart = {1.0f / f32(sheet.m_i32Width), 1.0f / f32(sheet.m_i32Height)};
        const gfx::UvRect uv = {f32(left) * vPart.x, f32(top) * vPart.y, f32(left + picture.m_i32Width) * vPart.x,
                                f32(top + picture.m_i32Height) * vPart.y};
        for (const char16_t c : {cCode, cTwin})
            if (c != 0)
                m_aGlyphs.push_back({c, nullptr, uv, f32(picture.m_i32Width) / f32(picture.m_i32Height)});
    }
    m_pRaster = gfx::Raster::Create(sheet, true);
}

void GlyphSheet::AddTo(gfx::TextureDictionary& a_rDictionary, std::vector<gfx::Font::Glyph>& a_raGlyphs) const
{
    gfx::Ref<gfx::Texture> pTexture = a_rDictionary.Find(m_sName);
    if (!pTexture)
    {
        pTexture = gfx::Texture::Create(m_pRaster);
        pTexture->SetName(m_sName);
        a_rDictionary.Add(pTexture);
    }
    for (gfx::Font::Glyph glyph : m_aGlyphs)
    {
        glyph.m_pTexture = pTexture;
        a_raGlyphs.push_back(std::move(glyph));
    }
}
