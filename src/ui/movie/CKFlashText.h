#pragma once

// A text of a movie, which the game writes.

#include "platform/gfx/Movie.h"
#include "ui/movie/CKFlashObjectBase.h"

#include <string_view>

class CKLocText;
class CKLocTextAccessor;

class CKFlashText : public CKClass<CKFlashText, CKFlashObjectBase, 13, 31>
{
public:
    static constexpr std::size_t k_LongestText = 349;
    static constexpr i32 k_i32MovieFont = -1;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    void SetText(std::u16string_view a_sText);
    void SetTextA(std::string_view a_sText);
    void SetLocText(const CKLocText* a_pText); // follows the language; null changes nothing
    const CKLocText* GetLocText() const;
    void SetFontIndex(i32 a_i32Font);
    void ApplyFont() { SetFontIndex(m_i32FontIndex); }
    void Refresh(); // after the language has changed
    void ApplySize();

    void Reset() override;
    bool GetPlacement(CFlashPlacement& a_rPlacement) const override;

    std::vector<gfx::Movie::Object*> m_apObjects; // of the movie, all of this name
    CKLocTextAccessor* m_pTextSource = nullptr;
    bool m_bSetByCode = false;
    f32 m_fWidthFactor = 1.0f; // of the stage
    gfx::Movie::Justify m_eJustification = gfx::Movie::Justify::Left;
    i32 m_i32FontIndex = k_i32MovieFont; // in the 2D manager

private:
    void Write(std::u16string_view a_sText);

    const CKLocText* m_pLocText = nullptr;
};
