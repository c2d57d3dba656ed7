#pragma once

// Which event the players want, or all that are unlocked, one after the other.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuVarnithTest : public CKClass<CKQ4MenuVarnithTest, CKMenuInterfaceBase, 12, 432>
{
public:
    enum Button : u8
    {
        k_FirstEvent, // its target is the event's place
        k_Series = 9,
        k_Back,
    };

    CKQ4MenuVarnithTest();
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;
};
