#pragma once

// Who has won a sports event, and what both results are made of, side by side.

#include "game/menus/events/CKQ4MenuResult.h"
#include "game/progress/CKQ4RecordTable.h"

class CKQ4MenuBothResults : public CKClass<CKQ4MenuBothResults, CKQ4MenuResult, 12, 605>
{
public:
    enum Button : u8
    {
        k_GoOn,
    };
    enum Bound : u8 // one for each player
    {
        k_FirstPortrait,
        k_FirstName = 2,
        k_BoundCount = 4
    };
    enum OutMessage : u8 // texts of the movie
    {
        k_WinnerText = 1,
        k_EventText,
        k_FirstScore,   // one for each player
        k_FirstRow = 5, // a row for each category
    };
    enum Cell : u8
    {
        k_FirstPoints, // one for each player
        k_Label = 2,
        k_CellCount
    };

    CKQ4MenuBothResults();
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

private:
    void Enter() const;
    void WriteWinner() const;
    void WritePlayer(u32 a_ui32Player) const;
    void WriteRow(u32 a_ui32Row, u32 a_ui32Category) const;
};
