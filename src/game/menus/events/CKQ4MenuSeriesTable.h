#pragma once

// After the feast of a series: who has won it, and both players' points in each of its events.

#include "game/menus/events/CKQ4MenuSeriesProgress.h"
#include "game/progress/CKQ4RecordTable.h"

class CKQ4MenuSeriesTable : public CKClass<CKQ4MenuSeriesTable, CKQ4MenuSeriesProgress, 12, 606>
{
public:
    enum Button : u8
    {
        k_Leave, // first: whoever only presses on doesn't play them all again
        k_OnceMore,
    };
    enum Bound : u8
    {
        k_Portrait, // the winner's
        k_BoundCount
    };
    enum OutMessage : u8 // texts of the movie
    {
        k_WinnerText = 1,
        k_FirstRow, // the players' names, a row for each event, then the wins and the points
    };
    enum Cell : u8
    {
        k_Label,
        k_Players, // one each
        k_CellCount = k_Players + 2
    };
    static constexpr u32 k_ui32RowCount = CKQ4RecordTable::k_ui32EventCount + 3;

    CKQ4MenuSeriesTable();
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

private:
    void WriteRow(u32 a_ui32Row, std::u16string_view a_sLabel, const std::array<i32, 2>& a_raiNumbers) const;
};
