#include "ui/widgets/CBillboardButton2d.h"

#include "core/CKClass.h"
#include "ui/CEvent2d.h"

static const CKClassDescriptor<CBillboardButton2d> s_Descriptor;

void CBillboardButton2d::Unload()
{
    Release();
    Super::Unload();
    m_SelectedColor = {0, 0, 0, 0};
}

void CBillboardButton2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    CBillboardPart2d::TransferBody(a_rIo);
    a_rIo.Fields(m_SelectedColor);
}

void CBillboardButton2d::SetColor(CKColour a_Color)
{
    m_Color = a_Color;
    if (!IsSelected())
        m_Brush.SetColour(a_Color);
}

void CBillboardButton2d::SetSelectedColor(CKColour a_Color)
{
    m_SelectedColor = a_Color;
    if (IsSelected())
        m_Brush.SetColour(a_Color);
}

void CBillboardButton2d::SelectInGroup()
{
    if (IsVisible())
        m_Brush.SetColour(m_SelectedColor);
    Super::SelectInGroup();
}

void CBillboardButton2d::Deselect()
{
    if (IsSelected())
        m_Brush.SetColour(m_Color);
    Super::Deselect();
}

void CBillboardButton2d::OnNotify(CEvent2d& a_rEvent)
{
    if (a_rEvent.m_eKind == CEvent2d::k_TextureRemoved && a_rEvent.m_pTexture == GetTexture())
        SetTexture(nullptr);
}

void CBillboardButton2d::Render(const CKTimer&)
{
    if (IsDrawn())
        Draw(*this);
}
