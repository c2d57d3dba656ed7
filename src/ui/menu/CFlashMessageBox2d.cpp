#include "ui/menu/CFlashMessageBox2d.h"

#include "engine/CKLocText.h"

#include <cstdio>

namespace
{
// Of Latin, Greek and Cyrillic letters.
std::string ToUtf8(std::u16string_view a_sText)
{
    std::string sBytes;
    for (const char16_t character : a_sText)
        if (character < 0x80)
            sBytes += static_cast<char>(character);
        else if (character < 0x800)
            sBytes += {static_cast<char>(0xC0 | character >> 6), static_cast<char>(0x80 | (character & 0x3F))};
        else
            sBytes += '?';
    return sBytes;
}
} // namespace

CFlashMessageBox2d::Answer CFlashMessageBox2d::ShowLocMessage(const CKLocText* a_pText, Type a_eType,
                                                              Answer a_ePreselected, Condition a_pCondition,
                                                              f32 a_fSeconds)
{
    return ShowMessage(a_pText ? std::u16string_view(a_pText->m_sText) : std::u16string_view(), a_eType, a_ePreselected,
                       a_pCondition, a_fSeconds);
}

CFlashMessageBox2d::Answer CFlashMessageBox2d::ShowMessage(std::u16string_view a_sText, Type a_eType, Answer, Condition,
                                                           f32, bool)
{
    if (a_eType == k_YesNo)
        return k_Yes;
    if (!a_sText.empty())
        std::fprintf(stderr, "%s\n", ToUtf8(a_sText).c_str());
    return k_Ok;
}

void CFlashMessageBox2d::Hold() {}

bool CFlashMessageBox2d::IsShowing() const
{
    return false;
}

void CFlashMessageBox2d::Render(const CKTimer&) {}

CKFlashUI* CFlashMessageBox2d::GetFlashUI() const
{
    return nullptr;
}
