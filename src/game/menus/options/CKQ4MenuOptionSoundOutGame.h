#pragma once

// The options of the sound. Its selectors do everything.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuOptionSoundOutGame : public CKClass<CKQ4MenuOptionSoundOutGame, CKMenuInterfaceBase, 12, 468>
{
public:
    enum Widget : u8
    {
        k_Music, // these are selectors
        k_Speech,
        k_Effects,
        k_Speakers,
        k_Back,
    };

    CKQ4MenuOptionSoundOutGame();
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;
};
