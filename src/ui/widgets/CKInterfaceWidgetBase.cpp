#include "ui/widgets/CKInterfaceWidgetBase.h"

#include "core/CKClass.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/movie/CFlashHotSpot.h"

void CKInterfaceWidgetBase::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8WidgetFlags, m_fPressTime);
    a_rIo.Reversed(m_aui8Neighbours);
    a_rIo.Fields(m_pOwnerMenu, m_pLayout);
}

void CKInterfaceWidgetBase::Open()
{
    m_ui8WidgetFlags &= ~(k_Live | k_Disabled | k_ClearedByOpen);
    m_ui8WidgetFlags |= k_Animating;
    m_vPosition = {};
    SetFade(1.0f, 1.0f, true);
}

void CKInterfaceWidgetBase::Close()
{
    m_ui8WidgetFlags &= ~(k_Live | k_Disabled);
}

void CKInterfaceWidgetBase::Update(const CKTimer&)
{
    m_ui8WidgetFlags |= k_Live;
}

u8 CKInterfaceWidgetBase::GetNeighbour(u32 a_ui32Direction) const
{
    return a_ui32Direction < m_aui8Neighbours.size() ? m_aui8Neighbours[a_ui32Direction] : 0;
}

void CKInterfaceWidgetBase::SetDisabled(bool a_bDisabled)
{
    m_ui8WidgetFlags = a_bDisabled ? m_ui8WidgetFlags | k_Disabled : m_ui8WidgetFlags & ~k_Disabled;
}

void CKInterfaceWidgetBase::SetFade(f32 a_fTarget, f32 a_fSpeed, bool a_bImmediate)
{
    m_fFadeTarget = a_fTarget;
    m_fFadeSpeed = a_fSpeed;
    if (a_bImmediate)
        m_fFade = a_fTarget;
    Show();
    ApplyFade(a_bImmediate);
}
