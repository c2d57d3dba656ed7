#pragma once

// How strong the other side of the events is.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuVarnithMode : public CKClass<CKQ4MenuVarnithMode, CKMenuInterfaceBase, 12, 430>
{
public:
    enum Widget : u8
    {
        k_Difficulty, // a selector
        k_Back,
        k_GoOn,
    };

    CKQ4MenuVarnithMode();
    u8 GetDefaultFocus(u32) const override { return k_GoOn; }
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
};
