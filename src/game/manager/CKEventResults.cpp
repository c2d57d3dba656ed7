#include "game/manager/CKEventResults.h"

#include "contests/CKHkVarnithGameBase.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"

#include <algorithm>

void CKEventResults::Show()
{
    m_bShown = true;
    m_bOfTurn = false;
    m_ui8Event = m_rGame.m_EventWay.GetEvent();
    m_bHasValues = m_rGame.m_pCurrentEvent && m_ui8Event < CKQ4RecordTable::k_ui32EventCount;
    for (const u32 player : {0, 1})
        Take(player);
    ShowPlayer(0);
}

void CKEventResults::ShowTurn()
{
    Show();
    m_bOfTurn = true;
    ShowPlayer(m_bHasValues && m_rGame.m_pCurrentEvent->GetResultMode() ? 1 : 0);
}

void CKEventResults::ShowSecond()
{
    ShowPlayer(1);
}

void CKEventResults::Close()
{
    m_bShown = m_bSigned = false;
    m_ui32Rank = k_ui32NoRank;
}

void CKEventResults::ShowPlayer(u32 a_ui32Player)
{
    m_ui32Player = a_ui32Player;
    m_bSigned = false;
    const bool bMaySign = m_bHasValues && !m_bOfTurn && a_ui32Player < m_rGame.GetPlayerCount(); // only people have any
    m_ui32Rank = bMaySign ? FindRank() : k_ui32NoRank;
}

void CKEventResults::Take(u32 a_ui32Player)
{
    Entry& rEntry =
        m_aEntries[a_ui32Player] = {.m_sName = u"AAA", .m_ui8Character = m_rGame.GetHeroNumber(a_ui32Player)};
    for (u32 i = 0; m_bHasValues && i < CKQ4RecordTable::k_aui8CategoryCounts[m_ui8Event]; ++i)
        rEntry.m_afValues[i] = m_rGame.m_pCurrentEvent->GetResult(a_ui32Player, i);
    m_ai32Scores[a_ui32Player] = m_bHasValues ? m_rGame.GetEventScore(m_ui8Event, rEntry.m_afValues) : 0;
}

// The first one that the result beats.
u32 CKEventResults::FindRank() const
{
    const auto& raRanks = m_rGame.GetCurrentPlayer()->m_Records.m_aRanks;
    const auto isBeaten = [&](const auto& a_raRank)
    { return m_rGame.GetEventScore(m_ui8Event, a_raRank[m_ui8Event].m_afValues) < m_ai32Scores[m_ui32Player]; };
    return static_cast<u32>(std::ranges::find_if(raRanks, isBeaten) - raRanks.begin());
}

void CKEventResults::Sign()
{
    if (!IsNewRecord())
        return;
    m_rGame.GetCurrentPlayer()->m_Records.Insert(m_ui8Event, std::exchange(m_ui32Rank, k_ui32NoRank), GetEntry());
    m_rGame.m_SavedGames.RequestOptionSave(true);
    m_bSigned = true;
}

void CKEventResults::SignAll()
{
    Sign();
    if (!m_bShown || m_bOfTurn || m_ui32Player != 0)
        return;
    ShowSecond();
    Sign();
}
