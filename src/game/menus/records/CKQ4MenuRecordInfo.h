#pragma once

// What a result is made of: a record's, or the one of the attempt that is just over. Between the pages of an event it
// also decides what comes next.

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

    // The record that the player may sign now.
    const CKQ4RecordTable::Entry& GetResult() const { return m_Result; }
    u32 GetPlayer() const { return m_ui32Player; }
    void EnterRecord(std::u16string a_sName);

private:
    static constexpr u32 k_ui32NoRank = CKQ4RecordTable::k_ui32RankCount;

    void Enter();
    void Leave(u8 a_ui8Next) const;
    void TakeResult();
    void LetPlayerDrive() const;
    void WriteAll() const;
    void WriteRow(u32 a_ui32Category) const;
    void Clear() const;
    u32 FindNewRank() const;
    void GoOn();
    void CountSeries() const;

    u8 m_ui8Event = 0; // of the result
    u32 m_ui32Player = 0;
    CKQ4RecordTable::Entry m_Result;
    bool m_bHasResult = false;
    std::array<i32, 2> m_ai32Scores = {}; // of this attempt
    u32 m_ui32NewRank = k_ui32NoRank;     // that the result takes in the table
    bool m_bPassing = false;              // nobody sees the page: it only leads on
    bool m_bTurnsOver = false;            // comes again, with the second player's result
};
