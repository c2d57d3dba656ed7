#include "game/manager/CKEventResults.h"

#include "contests/CKHkVarnithGameBase.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"

#include <algorithm>

void CKEventResults::Show(Whose a_eWhose)
{
    const CKHkVarnithGameBase* pContest = m_rGame.m_pCurrentEvent;
    m_eWhose = a_eWhose;
    m_ai32Scores = {};
    Take(a_eWhose == Whose::InTurn && pContest && pContest->GetResultMode() ? 1 : 0);
}

bool CKEventResults::ShowNext()
{
    if (m_eWhose != Whose::Both || m_ui32Player != 0)
        return false;
    Take(1);
    return true;
}

void CKEventResults::Take(u32 a_ui32Player)
{
    const CKHkVarnithGameBase* pContest = m_rGame.m_pCurrentEvent;
    m_ui32Player = a_ui32Player;
    m_ui8Event = m_rGame.m_EventWay.GetEvent();
    m_bHasValues = pContest && m_ui8Event < CKQ4RecordTable::k_ui32EventCount;
    m_Entry = {.m_sName = {}, .m_ui8Character = m_rGame.GetHeroNumber(a_ui32Player)};
    for (u32 i = 0; m_bHasValues && i < CKQ4RecordTable::k_aui8CategoryCounts[m_ui8Event]; ++i)
        m_Entry.m_afValues[i] = pContest->GetResult(a_ui32Player, i);
    m_ai32Scores[a_ui32Player] = m_bHasValues ? m_rGame.GetEventScore(m_ui8Event, m_Entry.m_afValues) : 0;
    m_ui32NewRank = FindNewRank();
}

// The first one that the result beats. Only people have records.
u32 CKEventResults::FindNewRank() const
{
    if (!m_bHasValues || m_eWhose == Whose::InTurn || m_ui32Player >= m_rGame.GetPlayerCount())
        return k_ui32NoRank;
    const auto& raRanks = m_rGame.GetCurrentPlayer()->m_Records.m_aRanks;
    const auto isBeaten = [&](const auto& a_raRank)
    { return m_rGame.GetEventScore(m_ui8Event, a_raRank[m_ui8Event].m_afValues) < m_ai32Scores[m_ui32Player]; };
    return static_cast<u32>(std::ranges::find_if(raRanks, isBeaten) - raRanks.begin());
}

void CKEventResults::Sign(std::u16string a_sName)
{
    if (!IsNewRecord())
        return;
    m_asSignatures[m_ui32Player] = a_sName;
    m_Entry.m_sName = std::move(a_sName);
    m_rGame.GetCurrentPlayer()->m_Records.Insert(m_ui8Event, std::exchange(m_ui32NewRank, k_ui32NoRank), m_Entry);
    m_rGame.m_SavedGames.RequestOptionSave(true);
}
