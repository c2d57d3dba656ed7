#pragma once

// What an attempt at an event has brought: it is shown player by player, and may be a new record.

#include "game/progress/CKQ4RecordTable.h"

#include <array>

class CKQ4GameManager;

class CKEventResults
{
public:
    using Entry = CKQ4RecordTable::Entry;
    enum class Whose : u8
    {
        Nobodys,
        First,  // the only one who counts
        Both,   // one after the other
        InTurn, // of whose turn it was: the contest goes on, and records wait for its end
    };

    explicit CKEventResults(CKQ4GameManager& a_rGame) : m_rGame(a_rGame) {}

    void Show(Whose a_eWhose);
    bool ShowNext(); // false: all have been seen
    void Close() { m_eWhose = Whose::Nobodys; }
    Whose GetWhose() const { return m_eWhose; }
    bool AreShown() const { return m_eWhose != Whose::Nobodys; }
    const std::array<i32, 2>& GetScores() const { return m_ai32Scores; }

    // Of the player whose result is shown:
    u32 GetPlayer() const { return m_ui32Player; }
    u8 GetEvent() const { return m_ui8Event; }
    bool HasValues() const { return m_bHasValues; }
    const Entry& GetEntry() const { return m_Entry; }
    bool IsNewRecord() const { return m_ui32NewRank != k_ui32NoRank; } // until it is signed
    void Sign(std::u16string a_sName);
    const std::u16string& GetLastSignature() const
    {
        return m_asSignatures[m_ui32Player];
    } // empty: he has never signed

private:
    static constexpr u32 k_ui32NoRank = CKQ4RecordTable::k_ui32RankCount;

    void Take(u32 a_ui32Player);
    u32 FindNewRank() const;

    CKQ4GameManager& m_rGame;
    Whose m_eWhose = Whose::Nobodys;
    u32 m_ui32Player = 0;
    u8 m_ui8Event = 0;
    bool m_bHasValues = false;
    Entry m_Entry;
    u32 m_ui32NewRank = k_ui32NoRank; // in the table
    std::array<i32, 2> m_ai32Scores = {};
    std::array<std::u16string, 2> m_asSignatures; // by player
};
