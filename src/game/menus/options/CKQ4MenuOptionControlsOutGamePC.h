#pragma once

// Which pad each player holds, and the ways to his keys.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKLocTextAccessor;

class CKQ4MenuOptionControlsOutGamePC : public CKClass<CKQ4MenuOptionControlsOutGamePC, CKMenuInterfaceBase, 12, 512>
{
public:
    enum Widget : u8
    {
        k_FirstPad, // these two are selectors
        k_SecondPad,
        k_Keys,
        k_FirstDefaultKeys,
        k_AllKeys,
        k_Back,
        k_SecondDefaultKeys,
        k_TakePads,
    };
    enum Bound : u8
    {
        k_Hint, // a text that shows buttons
        k_BoundCount
    };

    CKQ4MenuOptionControlsOutGamePC();
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;
    std::u16string_view GetNoDeviceText() const override;

    CKLocTextAccessor* m_pNoPadText = nullptr;
};
