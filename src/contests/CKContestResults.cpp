#include "contests/CKContestResults.h"

#include "game/CKQ4GameManager.h"

#include <algorithm>
#include <cmath>

void CKContestResults::Clear()
{
    *this = CKContestResults(m_ui32Event);
}

i32 CKContestResults::Count(const Row& a_rRow) const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame ? pGame->GetEventScore(m_ui32Event, a_rRow) : 0;
}

void CKContestResults::TakeRecord(u32 a_ui32Player, f32 a_fRank)
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame)
        return;
    const CKQ4RecordTable& rRecords = pGame->m_Contests.m_DefaultRecords;
    const u32 better = u32(a_fRank), worse = std::min(better + 1, CKQ4RecordTable::k_ui32RankCount - 1);
    for (u32 i = 0; i < Row().size(); ++i)
        m_aRows[a_ui32Player][i] = std::lerp(rRecords.GetValue(m_ui32Event, better, i),
                                             rRecords.GetValue(m_ui32Event, worse, i), a_fRank - f32(better));
}

bool CKContestResults::KeepBest(u32 a_ui32Player)
{
    if (m_abHasBest[a_ui32Player] && GetPoints(a_ui32Player) < GetBestPoints(a_ui32Player))
        return false;
    m_abHasBest[a_ui32Player] = true;
    m_aBestRows[a_ui32Player] = m_aRows[a_ui32Player];
    return true;
}

i32 CKContestResults::GetLead() const
{
    const auto& raRows = m_bShowsBest ? m_aBestRows : m_aRows;
    return Count(raRows[0]) - Count(raRows[1]);
}

f32 CKContestResults::Get(u32 a_ui32Player, u32 a_ui32Category) const
{
    const auto& raRows = m_bShowsBest ? m_aBestRows : m_aRows;
    return a_ui32Player < raRows.size() && a_ui32Category < Row().size() ? raRows[a_ui32Player][a_ui32Category] : 0.0f;
}
