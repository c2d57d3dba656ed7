#pragma once

// The fonts of the sample world. All of them have the pictures of keys and buttons.

#include "authoring/FontWriter.h"

class CManager2d;

class MenuFonts
{
public:
    enum Index : i32 // in the 2D manager; movies know them by name
    {
        k_Menu,     // on paper
        k_Title,    // capitals
        k_Outlined, // in front of the world
    };

    MenuFonts(); // says on standard error when no font is installed that it could draw
    void AddTo(CManager2d& a_rManager) const;
    static void WriteLicence(const std::filesystem::path& a_rFolder);

private:
    const std::filesystem::path m_Outline = FindOutlineFont();
    const GlyphSheet m_Menu{"MenuLetters", DrawOutlineLetters(m_Outline, 72)};
    const GlyphSheet m_Title{"TitleLetters", DrawPenLetters(96)};
    const GlyphSheet m_Outlined{"OutlinedLetters", DrawOutlineLetters(m_Outline, 64, 3.0f)};
    const GlyphSheet m_Buttons{"Buttons", DrawButtons(m_Outline, 56)};
};
