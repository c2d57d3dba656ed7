#pragma once

// What an attempt at an event has brought, and who has got among the best with it.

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
        First,   // the only one who counts
        Friends, // who have shared it
        Both,
        InTurn, // of whose turn it was: the contest goes on, and records wait for its end
    };

    explicit CKEventResults(CKQ4GameManager& a_rGame) : m_rGame(a_rGame) {}

    void Show(Whose a_eWhose);
    void Close(); // new records are kept
    Whose GetWhose() const { return m_eWhose; }
    bool AreShown() const { return m_eWhose != Whose::Nobodys; }
    u32 GetPlayer() const { return m_ui32Player; } // whose turn it was, or else the first one

    u8 GetEvent() const { return m_ui8Event; }
    bool HasValues() const { return m_bHasValues; }
    const Entry& GetEntry(u32 a_ui32Player) const { return m_aEntries[a_ui32Player]; }
    const std::array<i32, 2>& GetScores() const { return m_ai32Scores; }

    // Both results go into the table before anybody signs. False: nobody stays there, or all have signed.
    bool EnterRecords();
    bool HasRecord(u32 a_ui32Player) const { return m_aui32Ranks[a_ui32Player] != k_ui32NoRank; }
    u32 GetRank(u32 a_ui32Player) const { return m_aui32Ranks[a_ui32Player]; }
    const std::u16string& GetSignature(u32 a_ui32Player) const { return m_asSignatures[a_ui32Player]; }
    void Sign(u32 a_ui32Player, const std::u16string& a_rsName);

private:
    static constexpr u32 k_ui32NoRank = CKQ4RecordTable::k_ui32RankCount;

    void Take(u32 a_ui32Player);
    u32 FindRank(i32 a_i32Score) const;

    CKQ4GameManager& m_rGame;
    Whose m_eWhose = Whose::Nobodys;
    u32 m_ui32Player = 0;
    u8 m_ui8Event = 0;
    bool m_bHasValues = false;
    bool m_bEntered = false;
    std::array<Entry, 2> m_aEntries; // by player, as all that follows
    std::array<i32, 2> m_ai32Scores = {};
    std::array<u32, 2> m_aui32Ranks = {k_ui32NoRank, k_ui32NoRank};
    std::array<std::u16string, 2> m_asSignatures = {u"AAA", u"AAA"}; // each begins with his last one
};
