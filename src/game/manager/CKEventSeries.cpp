#include "game/manager/CKEventSeries.h"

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

void CKEventSeries::Count(u32 a_ui32Event, const Scores& a_raiScores)
{
    m_Before = m_Standings;
    m_Standings.m_aaiScores[a_ui32Event] = a_raiScores;
    for (u32 player = 0; player < 2; ++player)
    {
        m_Standings.m_ai32Points[player] += a_raiScores[player];
        m_Standings.m_aui32Wins[player] += a_raiScores[player] >= a_raiScores[1 - player];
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
