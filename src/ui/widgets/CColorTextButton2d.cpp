#include "ui/widgets/CColorTextButton2d.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CColorTextButton2d> s_Descriptor;

void CColorTextButton2d::Unload()
{
    Release();
    Super::Unload();
    m_SelectedColor = {0, 0, 0, 0};
}

void CColorTextButton2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    CTextPart2d::TransferBody(a_rIo);
    a_rIo.Fields(m_SelectedColor);
}

void CColorTextButton2d::SetColor(CKColour a_Color)
{
    m_Color = a_Color;
    if (!IsSelected())
        m_DrawnColor = a_Color;
}

void CColorTextButton2d::SetSelectedColor(CKColour a_Color)
{
    m_SelectedColor = a_Color;
    if (IsSelected())
        m_DrawnColor = a_Color;
}

void CColorTextButton2d::SelectInGroup()
{
    if (IsVisible())
        m_DrawnColor = m_SelectedColor;
    Super::SelectInGroup();
}

void CColorTextButton2d::Deselect()
{
    m_DrawnColor = m_Color;
    Super::Deselect();
}

void CColorTextButton2d::Show()
{
    if (IsVisible())
        return;
    Super::Show();
    BuildLines();
}

void CColorTextButton2d::Render(const CKTimer& a_rTimer)
{
    if (IsDrawn())
        Draw(*this, a_rTimer);
}
