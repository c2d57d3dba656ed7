#include "game/manager/CKEventSeries.h"

#include "game/progress/CKQ4RecordTable.h"

static constexpr u8 k_ui8EventCount = CKQ4RecordTable::k_ui32EventCount;

u8 CKEventSeries::GetFirst(u16 a_ui16Events)
{
    return FindNext(a_ui16Events, k_ui8EventCount - 1).m_ui8Event;
}

CKEventSeries::Next CKEventSeries::FindNext(u16 a_ui16Events, u8 a_ui8Event)
{
    Next next = {a_ui8Event, false};
    for (u8 i = 0; i < k_ui8EventCount; ++i)
    {
        if (++next.m_ui8Event >= k_ui8EventCount)
            next = {0, true};
        if ((a_ui16Events >> next.m_ui8Event & 1) != 0)
            break;
    }
    return next;
}

void CKEventSeries::Count(const std::array<i32, 2>& a_rai32Scores)
{
    m_Before = m_Standings;
    for (u32 player = 0; player < 2; ++player)
    {
        m_Standings.m_ai32Points[player] += a_rai32Scores[player];
        m_Standings.m_aui32Wins[player] += a_rai32Scores[player] >= a_rai32Scores[1 - player];
    }
}

void CKEventSeries::TakeBack()
{
    m_Standings = m_Before;
}

void CKEventSeries::BreakTie()
{
    if (m_bOn && Compare() == 0)
        ++m_Standings.m_ai32Points[0];
}

std::strong_ordering CKEventSeries::Compare() const
{
    const auto& raWins = m_Standings.m_aui32Wins;
    const auto& raPoints = m_Standings.m_ai32Points;
    return raWins[0] != raWins[1] || !m_bOn ? raWins[0] <=> raWins[1] : raPoints[0] <=> raPoints[1];
}
