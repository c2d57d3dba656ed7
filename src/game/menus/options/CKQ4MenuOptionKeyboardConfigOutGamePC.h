#pragma once

// Both players' keys, to change. Whoever presses one of these buttons is asked for a new key; until it comes, the page
// hears nothing else but "back", which gives up.

#include "game/menus/options/CKKeyTable.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKLocTextAccessor;

class CKQ4MenuOptionKeyboardConfigOutGamePC
    : public CKClass<CKQ4MenuOptionKeyboardConfigOutGamePC, CKMenuInterfaceBase, 12, 513>
{
public:
    enum Button : u8
    {
        k_FirstPlayer, // a key for each row
        k_SecondPlayer = k_FirstPlayer + CKKeyTable::k_ui8Rows,
        k_Back = k_SecondPlayer + CKKeyTable::k_ui8Rows,
        k_FirstPage,
        k_SecondPage,
    };
    enum Text : u8 // the first ones are the actions' names
    {
        k_KeyIsTaken = CKKeyTable::k_ui8NameCount,
        k_TextCount
    };

    CKQ4MenuOptionKeyboardConfigOutGamePC(); // its bound objects are the names, a text for each row
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    CKLocTextAccessor* m_pTexts = nullptr;

private:
    void ShowPage(u8 a_ui8Page);
    void ShowKey(u8 a_ui8Button, std::u16string_view a_sKey) const;
    void BeginCapture(u8 a_ui8Button);
    void Capture();
    void EndCapture();

    u8 m_ui8Page = 0;
    u8 m_ui8Captured = k_ui8NoWidget; // the button that waits for its key
};
