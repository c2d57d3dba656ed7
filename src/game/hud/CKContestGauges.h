#pragma once

// Two bars of a contest's display, the second behind the first, beside a player's portrait.

#include "game/hud/CKBarGaugeSetting.h"

class CKMenuInterfaceBase;

class CKContestGauges
{
public:
    struct Parts // of the display's tables
    {
        u8 m_ui8Bars;
        u8 m_ui8Portrait;
        u8 m_ui8Show;
        u8 m_ui8Hide;
        bool m_bFromRight = false;
    };

    CKContestGauges(CKMenuInterfaceBase& a_rDisplay, const Parts& a_rParts);
    void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_aSettings, m_fPortraitScale); }

    void Reset(); // the display opens
    void Show();
    void Hide();
    void Set(f32 a_fFirst, f32 a_fSecond); // 0 to 1

    const Parts m_Parts;
    std::array<CKBarGaugeSetting, 2> m_aSettings;
    f32 m_fPortraitScale = 1.0f;

private:
    CKMenuInterfaceBase& m_rDisplay;
};
