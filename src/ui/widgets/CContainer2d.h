#pragma once

// Widgets that are drawn, shown and scaled together. Of its buttons one is selected, and the selection moves among
// those that are visible.

#include "ui/CScene2d.h"
#include "ui/widgets/CWidget2dBase.h"

#include <string>

class CButton2dBase;

class CContainer2d : public CKClass<CContainer2d, CWidget2dBase, 13, 19>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    const char* GetDebugName() const override { return m_sName.c_str(); }

    i32 AddWidget(CWidget2dBase& a_rWidget); // answers its index in its list; a new button is selected
    CWidget2dBase* RemoveWidget(CWidget2dBase* a_pWidget);

    CWidget2dBase* GetFirstWidget() const; // the buttons, then the others
    CWidget2dBase* GetNextWidget(const CWidget2dBase* a_pWidget) const;
    CWidget2dBase* GetButtonAt(u32 a_ui32Index) const;
    CButton2dBase* GetSelectedButton() const;

    // False when nothing has changed.
    bool SelectButtonAt(u32 a_ui32Index);
    bool SelectPrevious() { return MoveSelection(&CWidget2dBase::m_pPrev, &CScene2d::m_pLastWidget); }
    bool SelectNext() { return MoveSelection(&CWidget2dBase::m_pNext, &CScene2d::m_pFirstWidget); }

    void ShowAll(bool a_bShow);

    void OnNotify(CEvent2d& a_rEvent) override;
    CRect2d GetRect() const override;
    void ScaleBy(const CKVector2& a_vFactor) override;
    void Render(const CKTimer& a_rTimer) override;

    std::string m_sName;
    CScene2d* m_pButtonList = nullptr;
    CScene2d* m_pOtherList = nullptr;
    bool m_bWrapSelection = false;

private:
    bool MoveSelection(CWidget2dBase* CWidget2dBase::*a_pAhead, CWidget2dBase* CScene2d::*a_pEnd);
};
