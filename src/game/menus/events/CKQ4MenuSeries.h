#pragma once

// The events that the story has opened, and those that are won.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuSeries : public CKClass<CKQ4MenuSeries, CKMenuInterfaceBase, 12, 442>
{
public:
    static constexpr u8 k_ui8EventCount = 9; // also the marks that are bound
    enum Button : u8
    {
        k_FirstEvent,
        k_Leave = k_ui8EventCount,
    };

    CKQ4MenuSeries();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;
};
