#pragma once

// Asks for the language when the game starts for the first time. Whoever doesn't answer keeps the system's.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuLanguage : public CKClass<CKQ4MenuLanguage, CKMenuInterfaceBase, 12, 427>
{
public:
    enum Widget : u8
    {
        k_Language, // a selector of the option
        k_Done,
    };

    CKQ4MenuLanguage();
    u8 GetDefaultFocus(u32) const override { return k_Done; }
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

private:
    f32 m_fIdleTime = 0.0f; // seconds
};
