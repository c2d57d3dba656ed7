#include "ui/CScene2d.h"

#include "core/CKClass.h"
#include "ui/widgets/CWidget2dBase.h"

static const CKClassDescriptor<CScene2d> s_Descriptor;

void CScene2d::Unload() {}
void CScene2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pFirstWidget, m_pLastWidget, m_ui32NumWidgets, m_bEnabled);
}
void CScene2d::Draw(const CKTimer& a_rTimer) {}
i32 CScene2d::AddWidget(CWidget2dBase& a_rWidget)
{
    return k_i32NotAdded;
}
CWidget2dBase* CScene2d::RemoveWidget(CWidget2dBase* a_pWidget)
{
    return nullptr;
}
CWidget2dBase* CScene2d::RemoveAt(u32 a_ui32Index)
{
    return nullptr;
}
CWidget2dBase* CScene2d::GetWidget(u32 a_ui32Index) const
{
    return nullptr;
}
bool CScene2d::MoveUp(CWidget2dBase& a_rWidget)
{
    return false;
}
bool CScene2d::MoveDown(CWidget2dBase& a_rWidget)
{
    return false;
}
void CScene2d::MoveToFront(CWidget2dBase& a_rWidget) {}
void CScene2d::MoveToBack(CWidget2dBase& a_rWidget) {}
void CScene2d::ShowAll() {}
void CScene2d::HideAll() {}
void CScene2d::TellWidgets(CEvent2d& a_rEvent) {}
