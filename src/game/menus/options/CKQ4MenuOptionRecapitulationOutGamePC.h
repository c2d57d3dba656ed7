#pragma once

// All keys of both players, to look at.

#include "game/menus/options/CKKeyTable.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKLocTextAccessor;

class CKQ4MenuOptionRecapitulationOutGamePC
    : public CKClass<CKQ4MenuOptionRecapitulationOutGamePC, CKMenuInterfaceBase, 12, 515>
{
public:
    enum Button : u8
    {
        k_SecondPage,
        k_FirstPage,
        k_Back,
    };
    enum Bound : u8 // a text for each row
    {
        k_FirstPlayer,
        k_SecondPlayer = k_FirstPlayer + CKKeyTable::k_ui8Rows,
        k_Names = k_SecondPlayer + CKKeyTable::k_ui8Rows,
        k_BoundCount = k_Names + CKKeyTable::k_ui8Rows,
    };

    CKQ4MenuOptionRecapitulationOutGamePC();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    CKLocTextAccessor* m_pActionNames = nullptr;

private:
    void ShowPage(u8 a_ui8Page) const;
};
