#pragma once

// The pause of the events.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuPauseVarnith : public CKClass<CKQ4MenuPauseVarnith, CKMenuInterfaceBase, 12, 435>
{
public:
    enum Button : u8
    {
        k_Continue,
        k_Explanation,
        k_Statistic,
        k_Options,
        k_Records,
        k_StartAgain, // in a story: leaves the event for another one
        k_AlsoContinue,
        k_Leave,
        k_PauseAgain,
    };

    CKQ4MenuPauseVarnith();
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

private:
    void CallLeaving(u8 a_ui8Button) const;
    void OnPressed(u8 a_ui8Button);
    void AskToStartAgain();

    f32 m_fDeafTime = 0.0f; // left after a question, in seconds
};
