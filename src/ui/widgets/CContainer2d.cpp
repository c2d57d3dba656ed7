#include "ui/widgets/CContainer2d.h"

#include "core/CKClass.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CButton2dBase.h"

#include <algorithm>
#include <cstdio>
#include <vector>

static const CKClassDescriptor<CContainer2d> s_Descriptor;

void CContainer2d::Unload()
{
    Super::Unload();
    m_sName.clear();
    m_bWrapSelection = false;
}

void CContainer2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_sName, m_pButtonList, m_pOtherList, m_bWrapSelection);
}

// A damaged file may put a container into itself.
void CContainer2d::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    std::vector<const CContainer2d*> apInner = {this};
    for (std::size_t i = 0; i < apInner.size(); ++i)
        for (const CWidget2dBase* p = apInner[i]->GetFirstWidget(); p; p = apInner[i]->GetNextWidget(p))
            if (p == this)
            {
                std::fprintf(stderr, "the container \"%s\" holds itself, and is emptied\n", m_sName.c_str());
                m_pButtonList = m_pOtherList = nullptr;
                return;
            }
            else if (const auto* pInner = CastTo<CContainer2d>(p); pInner && !std::ranges::count(apInner, pInner))
                apInner.push_back(pInner);
}

i32 CContainer2d::AddWidget(CWidget2dBase& a_rWidget)
{
    auto* pButton = a_rWidget.m_eKind == k_GroupButton ? CastTo<CButton2dBase>(&a_rWidget) : nullptr;
    CScene2d* pList = pButton ? m_pButtonList : m_pOtherList;
    const i32 i32Index = pList ? pList->AddWidget(a_rWidget) : CScene2d::k_i32NotAdded;
    if (pButton && i32Index != CScene2d::k_i32NotAdded)
        pButton->SelectInGroup();
    return i32Index;
}

CWidget2dBase* CContainer2d::RemoveWidget(CWidget2dBase* a_pWidget)
{
    for (CScene2d* pList : {m_pButtonList, m_pOtherList})
        if (pList && a_pWidget && a_pWidget->m_pOwner == pList)
            return pList->RemoveWidget(a_pWidget);
    return nullptr;
}

CWidget2dBase* CContainer2d::GetFirstWidget() const
{
    if (m_pButtonList && m_pButtonList->GetFirstWidget())
        return m_pButtonList->GetFirstWidget();
    return m_pOtherList ? m_pOtherList->GetFirstWidget() : nullptr;
}

CWidget2dBase* CContainer2d::GetNextWidget(const CWidget2dBase* a_pWidget) const
{
    if (!a_pWidget || !a_pWidget->m_pOwner ||
        (a_pWidget->m_pOwner != m_pButtonList && a_pWidget->m_pOwner != m_pOtherList))
        return nullptr;
    if (a_pWidget->m_pNext || a_pWidget->m_pOwner == m_pOtherList)
        return a_pWidget->m_pNext;
    return m_pOtherList ? m_pOtherList->GetFirstWidget() : nullptr;
}

CWidget2dBase* CContainer2d::GetButtonAt(u32 a_ui32Index) const
{
    return m_pButtonList ? m_pButtonList->GetWidget(a_ui32Index) : nullptr;
}

CButton2dBase* CContainer2d::GetSelectedButton() const
{
    CWidget2dBase* pWidget = GetButtonAt(0);
    while (pWidget && !pWidget->IsSelected())
        pWidget = pWidget->m_pNext;
    return CastTo<CButton2dBase>(pWidget);
}

bool CContainer2d::SelectButtonAt(u32 a_ui32Index)
{
    auto* pButton = CastTo<CButton2dBase>(GetButtonAt(a_ui32Index));
    if (pButton)
        pButton->SelectInGroup();
    return pButton;
}

// Hidden buttons are passed over.
bool CContainer2d::MoveSelection(CWidget2dBase* CWidget2dBase::*a_pAhead, CWidget2dBase* CScene2d::*a_pEnd)
{
    const CWidget2dBase* pSelected = GetSelectedButton();
    CWidget2dBase* pNext = pSelected ? pSelected->*a_pAhead : nullptr;
    for (; pSelected; pNext = pNext->*a_pAhead)
    {
        const bool bWraps = !pNext && m_bWrapSelection;
        if (bWraps)
            pNext = m_pButtonList->*a_pEnd;
        if (!pNext || (pNext == pSelected && !(bWraps && pSelected->IsVisible())))
            return false;
        if (auto* pButton = CastTo<CButton2dBase>(pNext); pButton && pButton->IsVisible())
        {
            pButton->SelectInGroup();
            return true;
        }
    }
    return false;
}

void CContainer2d::ShowAll(bool a_bShow)
{
    for (CScene2d* pList : {m_pButtonList, m_pOtherList})
        if (pList)
            a_bShow ? pList->ShowAll() : pList->HideAll();
}

void CContainer2d::OnNotify(CEvent2d& a_rEvent)
{
    for (CScene2d* pList : {m_pButtonList, m_pOtherList})
        if (pList)
            pList->TellWidgets(a_rEvent);
}

CRect2d CContainer2d::GetRect() const
{
    CRect2d rect = {1.0f, 1.0f, 0.0f, 0.0f};
    for (const CWidget2dBase* pWidget = GetFirstWidget(); pWidget; pWidget = GetNextWidget(pWidget))
    {
        const CRect2d other = pWidget->GetRect();
        rect = {std::min(rect.m_fLeft, other.m_fLeft), std::min(rect.m_fBottom, other.m_fBottom),
                std::max(rect.m_fRight, other.m_fRight), std::max(rect.m_fTop, other.m_fTop)};
    }
    return rect;
}

void CContainer2d::ScaleBy(const CKVector2& a_vFactor)
{
    for (CWidget2dBase* pWidget = GetFirstWidget(); pWidget; pWidget = GetNextWidget(pWidget))
        pWidget->ScaleBy(a_vFactor);
}

void CContainer2d::Render(const CKTimer& a_rTimer)
{
    if (!IsDrawn())
        return;
    for (CScene2d* pList : {m_pOtherList, m_pButtonList})
        if (pList)
            pList->Draw(a_rTimer);
}
