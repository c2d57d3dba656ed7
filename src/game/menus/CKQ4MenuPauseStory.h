#pragma once

// The pause of the adventure.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuPauseStory : public CKClass<CKQ4MenuPauseStory, CKMenuInterfaceBase, 12, 436>
{
public:
    enum Button : u8
    {
        k_Alone, // goes on with one player
        k_Statistic,
        k_Options,
        k_StartAgain,
        k_Continue,
        k_TwoPlayers,
        k_Skills,
        k_Leave,
        k_Records,
        k_PauseAgain, // leads where the level says
        k_ButtonCount
    };

    CKQ4MenuPauseStory();
    u8 GetDefaultFocus(u32 a_ui32Pad) const override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

private:
    void OnPressed(u8 a_ui8Button);
};
