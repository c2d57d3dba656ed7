#include "ui/widgets/CKInterfaceWidgetBase.h"

#include "core/CKClass.h"

void CKInterfaceWidgetBase::TransferBody(CKBodyIo& a_rIo) {}
void CKInterfaceWidgetBase::Open() {}
void CKInterfaceWidgetBase::Close() {}
void CKInterfaceWidgetBase::Update(const CKTimer& a_rTimer) {}
u8 CKInterfaceWidgetBase::GetNeighbour(u32 a_ui32Direction) const
{
    return a_ui32Direction < m_aui8Neighbours.size() ? m_aui8Neighbours[a_ui32Direction] : 0;
}
void CKInterfaceWidgetBase::SetDisabled(bool a_bDisabled) {}
void CKInterfaceWidgetBase::SetFade(f32 a_fTarget, f32 a_fSpeed, bool a_bImmediate) {}
