#include "ui/widgets/CText2d.h"

#include "core/CKClass.h"
#include "engine/CKLocText.h"

static const CKClassDescriptor<CText2d> s_Descriptor;

void CText2d::Unload()
{
    Release();
    Super::Unload();
    m_pAlternate = nullptr;
    m_pTrigger = nullptr;
}

void CText2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    CTextPart2d::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pAlternate, m_pTrigger);
}

void CText2d::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level && m_pAlternate)
        m_pAlternate->CWidget2dBase::Hide();
}

// The texts that take over call nobody in turn: files may have them do so in a circle.
CTextPart2d& CText2d::GetShownPart()
{
    const bool alternate = m_pTrigger && m_pAlternate && m_pAlternate->IsVisible();
    return alternate ? *m_pAlternate : static_cast<CTextPart2d&>(*this);
}

void CText2d::SetLocText(const CKLocText* a_pText)
{
    GetShownPart().CTextPart2d::SetLocText(a_pText);
}

void CText2d::SetString(std::u16string_view a_sText)
{
    GetShownPart().CTextPart2d::SetString(a_sText);
}

void CText2d::Show()
{
    if (IsVisible() || (m_pAlternate && m_pAlternate->IsVisible()))
        return;
    if (!m_pTrigger || !m_pAlternate || !m_pTrigger->IsVisible())
    {
        Super::Show();
        BuildLines();
        return;
    }
    m_pAlternate->CWidget2dBase::Show();
    if (const CKLocText* pText = GetLocText())
        m_pAlternate->CTextPart2d::SetLocText(pText);
    else
        m_pAlternate->CTextPart2d::SetString(GetString());
}

void CText2d::Hide()
{
    Super::Hide();
    if (m_pAlternate)
        m_pAlternate->CWidget2dBase::Hide();
}

void CText2d::Render(const CKTimer& a_rTimer)
{
    if (IsDrawn())
        Draw(*this, a_rTimer);
}

void CText2d::SetAlpha(u8 a_ui8Alpha)
{
    CKColour color = m_Color;
    color.a = a_ui8Alpha;
    SetColor(color);
}
