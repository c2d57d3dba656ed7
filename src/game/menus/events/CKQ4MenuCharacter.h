#pragma once

// Who takes part in a contest of the story: it is for one player.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuCharacter : public CKClass<CKQ4MenuCharacter, CKMenuInterfaceBase, 12, 425>
{
public:
    enum Button : u8
    {
        k_Joss,
        k_Orla,
    };

    CKQ4MenuCharacter();
    u8 GetDefaultFocus(u32 a_ui32Pad) const override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;
};
