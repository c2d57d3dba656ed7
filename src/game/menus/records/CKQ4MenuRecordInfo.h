#pragma once

// What one result is made of: that of the attempt which is just over, or one that was picked in the table of records.
// Each player reads his own, and then goes on from here.

#include "game/progress/CKQ4RecordTable.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuRecordInfo : public CKClass<CKQ4MenuRecordInfo, CKMenuInterfaceBase, 12, 439>
{
public:
    enum Button : u8
    {
        k_GoOn,
    };
    enum Bound : u8
    {
        k_Portrait,
        k_FirstMark, // one for each player
        k_BoundCount = 3
    };
    enum OutMessage : u8 // texts of the movie
    {
        k_HeroText = 1,
        k_EventText,
        k_FirstRow, // a row for each category
        k_TotalLabel = 43,
        k_TotalText,
        k_UnitText,
        k_OutCount
    };
    enum Cell : u8
    {
        k_Label,
        k_Value,
        k_Times,
        k_Weight,
        k_Unit,
        k_CellCount
    };
    static_assert(k_FirstRow + CKQ4RecordTable::k_ui32MostCategories * k_CellCount == k_TotalLabel);

    CKQ4MenuRecordInfo();
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

private:
    void Enter();
    void WriteAll(u32 a_ui32Player) const;
    void WriteNames() const;
    void WriteRow(u32 a_ui32Category) const;
    void GoOn();

    bool m_bFromTable = false;
    bool m_bHasValues = false;
    u8 m_ui8Event = 0;
    CKQ4RecordTable::Entry m_Entry;
};
