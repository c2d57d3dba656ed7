#pragma once

// What the players have reached.

#include "game/progress/CKQ4RecordTable.h"

// Values by category, as the pages show them. Points are what the pages count, also for goals and for the best attempt.
class CKContestResults
{
public:
    using Row = std::array<f32, CKQ4RecordTable::k_ui32MostCategories>;

    explicit CKContestResults(u32 a_ui32Event) : m_ui32Event(a_ui32Event) {}

    void Clear();
    void BeginAttempt(u32 a_ui32Player) { m_aRows[a_ui32Player] = {}; }
    f32& At(u32 a_ui32Player, u32 a_ui32Category) { return m_aRows[a_ui32Player][a_ui32Category]; }
    i32 GetPoints(u32 a_ui32Player) const { return Count(m_aRows[a_ui32Player]); }

    void KeepBest(u32 a_ui32Player); // unless an earlier one was better
    i32 GetBestPoints(u32 a_ui32Player) const { return Count(m_aBestRows[a_ui32Player]); }
    i32 GetLead() const;                     // the first player's, by what whoever asks is shown
    void ShowBest() { m_bShowsBest = true; } // from now on, to whoever asks

    f32 Get(u32 a_ui32Player, u32 a_ui32Category) const; // 0 for what there isn't

private:
    i32 Count(const Row& a_rRow) const;

    u32 m_ui32Event;
    std::array<Row, 2> m_aRows = {};
    std::array<Row, 2> m_aBestRows = {};
    bool m_bShowsBest = false;
};
