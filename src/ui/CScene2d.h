#pragma once

// A list of widgets, drawn in this order.

#include "render/CGraphicSubManagerBase.h"

class CWidget2dBase;
struct CEvent2d;

class CScene2d : public CKClass<CScene2d, CGraphicSubManagerBase, 13, 20>
{
public:
    static constexpr i32 k_i32NotAdded = -1;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    void Draw(const CKTimer& a_rTimer) override;

    i32 AddWidget(CWidget2dBase& a_rWidget); // at the end, from whatever list it was in; answers its index
    CWidget2dBase* RemoveWidget(CWidget2dBase* a_pWidget); // null for one that isn't here
    CWidget2dBase* RemoveAt(u32 a_ui32Index) { return RemoveWidget(GetWidget(a_ui32Index)); }
    CWidget2dBase* GetWidget(u32 a_ui32Index) const; // null past the end
    CWidget2dBase* GetFirstWidget() const { return m_pFirstWidget; }

    // Up: towards the first one, which is drawn first. False at the end of the list, and for widgets that aren't here.
    bool MoveUp(CWidget2dBase& a_rWidget);
    bool MoveDown(CWidget2dBase& a_rWidget);
    void MoveToFront(CWidget2dBase& a_rWidget); // of the list, unless it is the last one
    void MoveToBack(CWidget2dBase& a_rWidget);  // unless it is the first one

    // Not those that are pinned.
    void ShowAll();
    void HideAll();
    void TellWidgets(CEvent2d& a_rEvent);

    CWidget2dBase* m_pFirstWidget = nullptr;
    CWidget2dBase* m_pLastWidget = nullptr;
    u32 m_ui32NumWidgets = 0;
    bool m_bEnabled = true;

private:
    bool Holds(const CWidget2dBase& a_rWidget) const;
    void Swap(CWidget2dBase& a_rFirst, CWidget2dBase& a_rSecond);
};
