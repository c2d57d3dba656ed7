#pragma once

// The adventure between two levels: where it goes on, alone or with a friend.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuStory : public CKClass<CKQ4MenuStory, CKMenuInterfaceBase, 12, 446>
{
public:
    enum Button : u8
    {
        k_Alone, // its target is where the player's game goes on
        k_Statistic,
        k_Skills,
        k_Options,
        k_Bonus,
        k_Leave,
        k_AlsoLeave,
        k_TwoPlayers,
    };

    CKQ4MenuStory();
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;
};
