#include "contests/CKContestResults.h"

#include "game/CKQ4GameManager.h"

void CKContestResults::Clear()
{
    *this = CKContestResults(m_ui32Event);
}

i32 CKContestResults::Count(const Row& a_rRow) const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame ? pGame->GetEventScore(m_ui32Event, a_rRow) : 0;
}

void CKContestResults::KeepBest(u32 a_ui32Player)
{
    if (GetPoints(a_ui32Player) >= GetBestPoints(a_ui32Player))
        m_aBestRows[a_ui32Player] = m_aRows[a_ui32Player];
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
