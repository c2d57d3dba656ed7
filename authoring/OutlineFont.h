#pragma once

// An outline font of the system, drawn at one size.

#include "platform/gfx/Image.h"

#include <filesystem>
#include <string_view>

struct FT_LibraryRec_;
struct FT_FaceRec_;

class OutlineFont
{
public:
    OutlineFont(const std::filesystem::path& a_rFile, u32 a_ui32LineHeight); // in pixels
    ~OutlineFont();
    OutlineFont(const OutlineFont&) = delete;
    OutlineFont& operator=(const OutlineFont&) = delete;

    bool Has(char16_t a_cCode) const;
    i32 GetAdvance(char16_t a_cCode) const;
    i32 GetWidth(std::u16string_view a_sText) const;
    // Leaves its mark in the alpha of a picture as high as a line, or with the line's top lower down.
    void Draw(gfx::Image& a_rInk, char16_t a_cCode, i32 a_i32Left, i32 a_i32Top = 0) const;
    void Draw(gfx::Image& a_rInk, std::u16string_view a_sText, i32 a_i32Left, i32 a_i32Top) const;

private:
    FT_LibraryRec_* m_pLibrary = nullptr;
    FT_FaceRec_* m_pFace = nullptr; // null: there is no such file, and it has no letters
    i32 m_i32Baseline = 0;          // from the top of a line
};
