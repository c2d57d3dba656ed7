#pragma once

// How both players stand after an event, and what comes next.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuVarnithProgress : public CKClass<CKQ4MenuVarnithProgress, CKMenuInterfaceBase, 12, 431>
{
public:
    enum Button : u8
    {
        k_StartAgain,
        k_GoOn,
        k_Leave,
    };
    enum Bound : u8 // of either player
    {
        k_Portrait,
        k_Name = 2,
        k_InSeries = 4, // only shown there
        k_BoundCount = 6
    };
    enum Out : u8 // texts, of either player
    {
        k_Verdict = 1,
        k_WinsText = 3,
        k_PointsText = 5,
        k_OutCount = 7
    };

    CKQ4MenuVarnithProgress();
    u8 GetDefaultFocus(u32) const override { return k_GoOn; }
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

private:
    void WritePlayer(u32 a_ui32Player) const;
};
