#pragma once

// What an attempt at an event has brought. One player's result is shown after the other's, and whoever gets among the
// best with his signs it at once.

#include "game/progress/CKQ4RecordTable.h"

#include <array>

class CKQ4GameManager;

class CKEventResults
{
public:
    using Entry = CKQ4RecordTable::Entry;

    explicit CKEventResults(CKQ4GameManager& a_rGame) : m_rGame(a_rGame) {}

    void Show();     // the first player's
    void ShowTurn(); // of whose turn it was: the contest goes on, and records wait for its end
    void ShowSecond();
    void Close();
    bool AreShown() const { return m_bShown; }
    bool AreOfTurn() const { return m_bOfTurn; }

    u32 GetPlayer() const { return m_ui32Player; }
    u8 GetEvent() const { return m_ui8Event; }
    bool HasValues() const { return m_bHasValues; }
    const Entry& GetEntry() const { return m_aEntries[m_ui32Player]; }
    const std::array<i32, 2>& GetScores() const { return m_ai32Scores; }

    bool IsNewRecord() const { return m_ui32Rank != k_ui32NoRank; } // which nobody has signed yet
    bool IsSigned() const { return m_bSigned; }                     // and stands in the table
    std::u16string& GetSignature() { return m_aEntries[m_ui32Player].m_sName; }
    void Sign();
    void SignAll(); // what nobody has signed yet, as it stands: the program ends

private:
    static constexpr u32 k_ui32NoRank = CKQ4RecordTable::k_ui32RankCount;

    void Take(u32 a_ui32Player);
    void ShowPlayer(u32 a_ui32Player);
    u32 FindRank() const;

    CKQ4GameManager& m_rGame;
    bool m_bShown = false;
    bool m_bOfTurn = false;
    bool m_bHasValues = false;
    bool m_bSigned = false;
    u32 m_ui32Player = 0;
    u32 m_ui32Rank = k_ui32NoRank;
    u8 m_ui8Event = 0;
    std::array<Entry, 2> m_aEntries; // by player
    std::array<i32, 2> m_ai32Scores = {};
};
