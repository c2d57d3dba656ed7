#pragma once

// Events that follow each other, and how both players stand. A single event that is played again and again counts, too.

#include "game/progress/CKQ4RecordTable.h"

#include <array>
#include <compare>

class CKEventSeries
{
public:
    static constexpr u32 k_ui32Shortest = 2;
    using Scores = std::array<i32, 2>; // of both players
    struct Next
    {
        u8 m_ui8Event;
        bool m_bFinished; // it would begin again from the first one
    };

    // Of the events that can be played, a bit for each.
    static u8 GetFirst(u16 a_ui16Events);
    static Next FindNext(u16 a_ui16Events, u8 a_ui8Event);

    void Reset() { *this = {}; }
    void SetOn(bool a_bOn) { m_bOn = a_bOn; } // off: a single event
    bool IsOn() const { return m_bOn; }

    void Count(u32 a_ui32Event, const Scores& a_raiScores); // both have won a tie
    void TakeBack();                                        // what was counted last is played again
    void BreakTie();                                        // there is none at the end

    u32 GetWins(u32 a_ui32Player) const { return m_Standings.m_aui32Wins[a_ui32Player]; }
    i32 GetPoints(u32 a_ui32Player) const { return m_Standings.m_ai32Points[a_ui32Player]; }
    const Scores& GetScores(u32 a_ui32Event) const { return m_Standings.m_aaiScores[a_ui32Event]; }
    std::strong_ordering Compare() const; // the first player to the second one. Points only count in a series

private:
    struct Standings
    {
        std::array<u32, 2> m_aui32Wins = {};
        std::array<i32, 2> m_ai32Points = {};
        std::array<Scores, CKQ4RecordTable::k_ui32EventCount> m_aaiScores = {};
    };

    bool m_bOn = false;
    Standings m_Standings;
    Standings m_Before; // the last event
};
