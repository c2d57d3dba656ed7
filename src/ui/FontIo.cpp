#include "ui/FontIo.h"

#include "render/TextureIo.h"

#include <algorithm>
#include <cmath>

template <>
inline constexpr bool k_bPlainInFile<gfx::UvRect> = true;

namespace
{
constexpr u32 k_ui32FontChunk = 0x199;

void TransferGlyph(CKBodyIo& a_rIo, gfx::Font::Glyph& a_rGlyph)
{
    a_rIo.Fields(a_rGlyph.m_cCode, a_rGlyph.m_pTexture, a_rGlyph.m_Uv, a_rGlyph.m_fWidth);
}
} // namespace

void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::Font>& a_rpFont)
{
    if (a_rIo.IsReading())
        a_rpFont.reset();
    else if (!a_rpFont)
        return;
    a_rIo.Chunk(k_ui32FontChunk,
                [&](CKBodyIo& r)
                {
                    std::vector<gfx::Font::Glyph> aGlyphs;
                    if (a_rpFont)
                        aGlyphs = a_rpFont->GetGlyphs();
                    r.CountedRecords<u16>(aGlyphs, TransferGlyph);
                    if (!r.IsReading())
                        return;
                    if (aGlyphs.empty() ||
                        !std::ranges::all_of(
                            aGlyphs, [](f32 a_f) { return a_f >= 0.0f && a_f < 100.0f; }, &gfx::Font::Glyph::m_fWidth))
                        return r.MarkDamaged("holds a font that can't be used");
                    a_rpFont = std::make_unique<gfx::Font>();
                    a_rpFont->SetGlyphs(std::move(aGlyphs));
                });
}
