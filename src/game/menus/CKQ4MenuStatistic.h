#pragma once

// What the player has reached in the adventure.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuStatistic : public CKClass<CKQ4MenuStatistic, CKMenuInterfaceBase, 12, 445>
{
public:
    enum Button : u8
    {
        k_Back,
    };

    CKQ4MenuStatistic(); // its bound objects are the lines of a CKProfileSummary
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;
};
