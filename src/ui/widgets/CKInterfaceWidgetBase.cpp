#include "ui/widgets/CKInterfaceWidgetBase.h"

#include "core/CKClass.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/widgets/CWidget2dBase.h"

void CKInterfaceWidgetBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8WidgetFlags, m_fPressTime);
    a_rIo.Reversed(m_aui8Neighbours);
    a_rIo.Fields(m_pOwnerMenu, m_pLayout);
}

void CKInterfaceWidgetBase::Open(bool)
{
    m_ui8WidgetFlags &= ~(k_Live | k_Disabled | k_Skipped);
    m_ui8WidgetFlags |= k_Animating;
    m_vPosition = {};
    SetFade(1.0f, 1.0f, true);
}

void CKInterfaceWidgetBase::Close()
{
    m_ui8WidgetFlags &= ~(k_Live | k_Disabled);
}

void CKInterfaceWidgetBase::Update(f32)
{
    SetFlag(k_Live, true);
}

u8 CKInterfaceWidgetBase::GetNeighbour(u32 a_ui32Direction) const
{
    return a_ui32Direction < m_aui8Neighbours.size() ? m_aui8Neighbours[a_ui32Direction] : k_ui8NoNeighbour;
}

void CKInterfaceWidgetBase::SetDisabled(bool a_bDisabled)
{
    SetFlag(k_Disabled, a_bDisabled);
}

void CKInterfaceWidgetBase::SetFade(f32 a_fTarget, f32 a_fSpeed, bool a_bImmediate)
{
    m_Fade = {a_fTarget, a_fSpeed, a_bImmediate ? a_fTarget : m_Fade.current};
    Show();
    ApplyFade(a_bImmediate);
}

void CKInterfaceWidgetBase::PlaceOnLayout(const CWidget2dBase* a_pWidget, const CKVector2& a_vPosition) const
{
    if (m_pLayout && a_pWidget)
        for (CFlashHotSpot::Widget& rEntry : m_pLayout->m_aWidgets)
            if (rEntry.m_pWidget == a_pWidget)
                rEntry.m_vOffset = a_vPosition;
}

bool CKInterfaceWidgetBase::IsOn(const CWidget2dBase* a_pWidget, const CKVector2& a_vPointer)
{
    if (!a_pWidget || !a_pWidget->IsDrawn())
        return false;
    const CRect2d rect = a_pWidget->GetRect();
    return a_vPointer.x >= rect.m_fLeft && a_vPointer.x <= rect.m_fRight && a_vPointer.y >= rect.m_fBottom &&
           a_vPointer.y <= rect.m_fTop;
}

void CKInterfaceWidgetBase::ShowWidgets(std::span<CWidget2dBase* const> a_apWidgets, bool a_bShow)
{
    for (CWidget2dBase* pWidget : a_apWidgets)
        if (pWidget)
            a_bShow ? pWidget->Show() : pWidget->Hide();
}
