#include "ui/movie/CKFlashText.h"

#include "core/CKClass.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "ui/CManager2d.h"
#include "ui/movie/CKFlashUI.h"

#include <algorithm>

static const CKClassDescriptor<CKFlashText> s_Descriptor;

using Justify = gfx::Movie::Justify;

void CKFlashText::Unload()
{
    Super::Unload();
    m_apObjects.clear();
    m_pTextSource = nullptr;
    m_pLocText = nullptr;
}

void CKFlashText::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u32 justification = u32(m_eJustification);
    a_rIo.Fields(m_pTextSource, m_bSetByCode, m_fWidthFactor, justification, m_i32FontIndex);
    m_eJustification = Justify(std::min(justification, u32(Justify::Right)));
}

void CKFlashText::SetText(std::u16string_view a_sText)
{
    m_pLocText = nullptr;
    m_bSetByCode = true;
    a_sText = a_sText.substr(0, k_LongestText);
    if (m_apObjects.empty() || m_apObjects.front()->m_Text->m_sText == a_sText)
        return;
    Write(a_sText);
    ApplySize();
}

void CKFlashText::SetTextA(std::string_view a_sText)
{
    std::array<char16_t, k_LongestText> acText;
    a_sText = a_sText.substr(0, k_LongestText);
    std::ranges::transform(a_sText, acText.begin(), [](char a_c) { return char16_t(u8(a_c)); });
    SetText({acText.data(), a_sText.size()});
}

void CKFlashText::Write(std::u16string_view a_sText)
{
    for (gfx::Movie::Object* pObject : m_apObjects)
        pObject->m_Text->m_sText = a_sText;
}

void CKFlashText::SetLocText(const CKLocText* a_pText)
{
    if (!a_pText || (a_pText == GetLocText() && !m_bSetByCode))
        return;
    m_bSetByCode = false;
    m_pLocText = a_pText;
    Refresh();
}

const CKLocText* CKFlashText::GetLocText() const
{
    if (m_pLocText || m_bSetByCode || !m_pTextSource)
        return m_pLocText;
    return m_pTextSource->GetText(0);
}

void CKFlashText::SetFontIndex(i32 a_i32Font)
{
    m_i32FontIndex = a_i32Font;
    const std::string& rsFont = Pages().m_pManager2d->GetFontName(a_i32Font);
    if (a_i32Font == k_i32MovieFont || rsFont.empty())
        return;
    for (gfx::Movie::Object* pObject : m_apObjects)
        pObject->m_Text->m_sFont = rsFont;
    Refresh();
    ApplySize();
}

void CKFlashText::Refresh()
{
    if (const CKLocText* pText = GetLocText())
        Write(std::u16string_view(pText->GetText()).substr(0, k_LongestText));
    else if (!m_bSetByCode)
    {
        const std::string sMissing = "NO_ID_" + m_sName;
        Write(std::u16string(sMissing.begin(), sMissing.end()));
    }
}

void CKFlashText::ApplySize()
{
    for (gfx::Movie::Object* pObject : m_apObjects)
    {
        pObject->m_Text->m_fWidth = m_pOwner->m_pMovie->m_vSize.x * m_fWidthFactor;
        pObject->m_Text->m_eJustify = m_eJustification;
    }
}

void CKFlashText::Reset()
{
    Super::Reset();
    m_apObjects.clear();
}

// Of the left end, the middle or the right end of its box, as it is justified.
bool CKFlashText::GetPlacement(CFlashPlacement& a_rPlacement) const
{
    for (const gfx::Movie::Object* pObject : m_apObjects)
        if (gfx::Movie::IsShown(*pObject))
        {
            a_rPlacement.m_Color = gfx::Movie::GetColour(*pObject);
            return m_pOwner->GetPlacement(*pObject, pObject->m_Text->m_fWidth * 0.5f * f32(m_eJustification),
                                          a_rPlacement);
        }
    return false;
}
