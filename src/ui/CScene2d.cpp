#include "ui/CScene2d.h"

#include "core/CKClass.h"
#include "render/COverlayStates.h"
#include "ui/widgets/CWidget2dBase.h"

#include <utility>

static const CKClassDescriptor<CScene2d> s_Descriptor;

void CScene2d::Unload()
{
    Super::Unload();
    m_pFirstWidget = m_pLastWidget = nullptr;
    m_ui32NumWidgets = 0;
    m_bEnabled = false;
}

void CScene2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pFirstWidget, m_pLastWidget, m_ui32NumWidgets, m_bEnabled);
}

// The list goes as far as both ends of every link agree, so it can't lead back.
void CScene2d::CheckLinks()
{
    CWidget2dBase* pLast = nullptr;
    CWidget2dBase* pWidget = m_pFirstWidget;
    m_ui32NumWidgets = 0;
    for (; pWidget && pWidget->m_pOwner == this && pWidget->m_pPrev == pLast; pWidget = pWidget->m_pNext)
    {
        pLast = pWidget;
        ++m_ui32NumWidgets;
    }
    m_pLastWidget = pLast;
    (pLast ? pLast->m_pNext : m_pFirstWidget) = nullptr;
}

void CScene2d::Draw(const CKTimer& a_rTimer)
{
    if (!m_bEnabled)
        return;
    const COverlayStates states(GetBlendFactors(CDrawMode::Blended));
    for (CWidget2dBase* pWidget = m_pFirstWidget; pWidget; pWidget = pWidget->m_pNext)
        pWidget->Render(a_rTimer);
}

i32 CScene2d::AddWidget(CWidget2dBase& a_rWidget)
{
    if (a_rWidget.m_pOwner)
        a_rWidget.m_pOwner->RemoveWidget(&a_rWidget);
    if (a_rWidget.m_pOwner)
        return k_i32NotAdded;
    a_rWidget.SetPrev(m_pLastWidget);
    a_rWidget.SetNext(nullptr);
    a_rWidget.SetOwner(this);
    if (m_pLastWidget)
        m_pLastWidget->SetNext(&a_rWidget);
    else
        m_pFirstWidget = &a_rWidget;
    m_pLastWidget = &a_rWidget;
    return i32(m_ui32NumWidgets++);
}

// A damaged file may have widgets that name a list which doesn't reach them.
bool CScene2d::Holds(const CWidget2dBase& a_rWidget) const
{
    return a_rWidget.m_pOwner == this &&
           (a_rWidget.m_pPrev ? a_rWidget.m_pPrev->m_pNext : m_pFirstWidget) == &a_rWidget &&
           (a_rWidget.m_pNext ? a_rWidget.m_pNext->m_pPrev : m_pLastWidget) == &a_rWidget;
}

CWidget2dBase* CScene2d::RemoveWidget(CWidget2dBase* a_pWidget)
{
    if (!a_pWidget || !Holds(*a_pWidget))
        return nullptr;
    if (a_pWidget->m_pPrev)
        a_pWidget->m_pPrev->SetNext(a_pWidget->m_pNext);
    else
        m_pFirstWidget = a_pWidget->m_pNext;
    if (a_pWidget->m_pNext)
        a_pWidget->m_pNext->SetPrev(a_pWidget->m_pPrev);
    else
        m_pLastWidget = a_pWidget->m_pPrev;
    a_pWidget->SetPrev(nullptr);
    a_pWidget->SetNext(nullptr);
    a_pWidget->SetOwner(nullptr);
    --m_ui32NumWidgets;
    return a_pWidget;
}

CWidget2dBase* CScene2d::GetWidget(u32 a_ui32Index) const
{
    CWidget2dBase* pWidget = m_pFirstWidget;
    for (; pWidget && a_ui32Index != 0; --a_ui32Index)
        pWidget = pWidget->m_pNext;
    return pWidget;
}

// Both are neighbours here.
void CScene2d::Swap(CWidget2dBase& a_rFirst, CWidget2dBase& a_rSecond)
{
    CWidget2dBase* pBefore = a_rFirst.m_pPrev;
    CWidget2dBase* pAfter = a_rSecond.m_pNext;
    a_rSecond.SetPrev(pBefore);
    a_rSecond.SetNext(&a_rFirst);
    a_rFirst.SetPrev(&a_rSecond);
    a_rFirst.SetNext(pAfter);
    if (pBefore)
        pBefore->SetNext(&a_rSecond);
    else
        m_pFirstWidget = &a_rSecond;
    if (pAfter)
        pAfter->SetPrev(&a_rFirst);
    else
        m_pLastWidget = &a_rFirst;
}

bool CScene2d::MoveUp(CWidget2dBase& a_rWidget)
{
    if (!Holds(a_rWidget) || !a_rWidget.m_pPrev)
        return false;
    Swap(*a_rWidget.m_pPrev, a_rWidget);
    return true;
}

bool CScene2d::MoveDown(CWidget2dBase& a_rWidget)
{
    if (!Holds(a_rWidget) || !a_rWidget.m_pNext)
        return false;
    Swap(a_rWidget, *a_rWidget.m_pNext);
    return true;
}

void CScene2d::MoveToFront(CWidget2dBase& a_rWidget)
{
    while (&a_rWidget != m_pLastWidget && MoveUp(a_rWidget))
        ;
}

void CScene2d::MoveToBack(CWidget2dBase& a_rWidget)
{
    while (&a_rWidget != m_pFirstWidget && MoveDown(a_rWidget))
        ;
}

void CScene2d::ShowAll()
{
    for (CWidget2dBase* pWidget = m_pFirstWidget; pWidget; pWidget = pWidget->m_pNext)
        if (!pWidget->IsPinned())
            pWidget->Show();
}

void CScene2d::HideAll()
{
    for (CWidget2dBase* pWidget = m_pFirstWidget; pWidget; pWidget = pWidget->m_pNext)
        if (!pWidget->IsPinned())
            pWidget->Hide();
}

void CScene2d::TellWidgets(CEvent2d& a_rEvent)
{
    for (CWidget2dBase* pWidget = m_pFirstWidget; pWidget; pWidget = pWidget->m_pNext)
        pWidget->OnNotify(a_rEvent);
}
