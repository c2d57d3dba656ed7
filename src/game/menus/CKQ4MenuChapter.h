#pragma once

// Begins the adventure in the middle: each place comes with what has been done by then. Nothing of it is saved.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuChapter : public CKClass<CKQ4MenuChapter, CKMenuInterfaceBase, 12, 424>
{
public:
    enum Button : u8
    {
        k_FirstChapter, // leads to a spawn point, and so do all others
        k_Back = 9,     // but this one
    };

    CKQ4MenuChapter();
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;
};
