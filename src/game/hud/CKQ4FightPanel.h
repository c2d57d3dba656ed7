#pragma once

// A side of the adventure's display: what a player sees of his fights. Left is the first player's, right the second's.

#include "game/hud/CKHudGauge.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4FightPanel : public CKMenuInterfaceBase
{
public:
    struct Combo // places in the display's table for the movie
    {
        u8 m_ui8Show;
        u8 m_ui8Hide;
        u8 m_ui8Changed;
        u8 m_ui8Text;
    };

    CKQ4FightPanel(CKMenuCounts a_Counts, u8 a_ui8Player, const CKHudGauge::Parts& a_rGauge, const Combo& a_rCombo);

    void PopUpGauge(); // the player's upgrades are applied as soon as it is there
    bool IsGaugeLent() const { return m_bGaugeLent; }
    void ShowCombo(u32 a_ui32Count);
    void HideCombo() { Send(m_Combo.m_ui8Hide); }

    CKHudGauge m_Gauge;

protected:
    void ResetFights();
    void UpdateFights(bool a_bGaugeIsThere);

    bool m_bGaugeLent = false; // it shows something else

private:
    void RaiseGauge();

    const u8 m_ui8Player;
    const Combo m_Combo;
    bool m_bRaisePending = false;
};
