#include "authoring/MenuFonts.h"

#include "ui/CManager2d.h"

#include <cstdio>

MenuFonts::MenuFonts()
{
    if (m_Outline.empty())
        std::fputs("neither fonts-dosis nor fonts-dejavu-core is installed: texts will be empty\n", stderr);
}

void MenuFonts::AddTo(CManager2d& a_rManager) const
{
    a_rManager.m_pLetters = std::make_unique<gfx::TextureDictionary>();
    const std::tuple<Index, const char*, const GlyphSheet*> aFonts[] = {
        {k_Menu, "Menu", &m_Menu}, {k_Title, "Title", &m_Title}, {k_Outlined, "Outlined", &m_Outlined}};
    for (const auto& [eIndex, szName, pLetters] : aFonts)
    {
        std::vector<gfx::Font::Glyph> aGlyphs;
        pLetters->AddTo(*a_rManager.m_pLetters, aGlyphs);
        m_Buttons.AddTo(*a_rManager.m_pLetters, aGlyphs);
        auto pFont = std::make_unique<gfx::Font>();
        pFont->SetGlyphs(std::move(aGlyphs));
        a_rManager.SetFont(eIndex, szName, std::move(pFont));
    }
}

// The letters may be passed on as long as their licence goes along.
void MenuFonts::WriteLicence(const std::filesystem::path& a_rFolder)
{
    const std::filesystem::path font = FindOutlineFont();
    const char* szPackage = font.native().find("dosis") != std::string::npos ? "fonts-dosis" : "fonts-dejavu-core";
    std::error_code error;
    std::filesystem::copy_file(std::filesystem::path("/usr/share/doc") / szPackage / "copyright",
                               a_rFolder / "Font licence.txt", std::filesystem::copy_options::overwrite_existing,
                               error);
    if (error)
        std::fprintf(stderr, "the licence of the letters can't be copied: %s\n", error.message().c_str());
}
