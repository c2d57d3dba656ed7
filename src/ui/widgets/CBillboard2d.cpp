#include "ui/widgets/CBillboard2d.h"

#include "core/CKClass.h"
#include "ui/CEvent2d.h"

static const CKClassDescriptor<CBillboard2d> s_Descriptor;

void CBillboard2d::Unload()
{
    Release();
    Super::Unload();
    m_pVisibilityMaster = nullptr;
}

void CBillboard2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    CBillboardPart2d::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pVisibilityMaster);
}

void CBillboard2d::OnNotify(CEvent2d& a_rEvent)
{
    if (a_rEvent.m_eKind == CEvent2d::k_TextureRemoved && a_rEvent.m_pTexture == GetTexture())
        SetTexture(nullptr);
}

void CBillboard2d::Render(const CKTimer&)
{
    if (m_pVisibilityMaster)
        m_pVisibilityMaster->IsVisible() ? Show() : Hide();
    if (IsDrawn())
        Draw(*this);
}

void CBillboard2d::SetAlpha(u8 a_ui8Alpha)
{
    CKColour color = m_Color;
    color.a = a_ui8Alpha;
    SetColor(color);
}
