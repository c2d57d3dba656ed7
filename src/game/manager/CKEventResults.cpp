#include "game/manager/CKEventResults.h"

#include "contests/CKHkVarnithGameBase.h"
#include "game/CKQ4GameManager.h"
#include "game/manager/StoryTurns.h"
#include "game/progress/CKQ4Player.h"

#include <algorithm>

void CKEventResults::Show(Whose a_eWhose)
{
    const CKHkVarnithGameBase* pContest = m_rGame.m_pCurrentEvent;
    Close();
    m_eWhose = a_eWhose;
    m_ui32Player = a_eWhose == Whose::InTurn && pContest && pContest->GetResultMode() ? 1 : 0;
    m_ui8Event = m_rGame.m_EventWay.GetEvent();
    m_bHasValues = pContest && m_ui8Event < CKQ4RecordTable::k_ui32EventCount;
    for (const u32 player : {0, 1})
        Take(player);
}

void CKEventResults::Take(u32 a_ui32Player)
{
    const bool bFriend = a_ui32Player == 1 && m_eWhose == Whose::Friends;
    Entry& rEntry = m_aEntries[a_ui32Player] = {.m_sName = {},
                                                .m_ui8Character = bFriend ? StoryTurns::GetFriend(m_rGame)
                                                                          : m_rGame.GetHeroNumber(a_ui32Player)};
    for (u32 i = 0; m_bHasValues && i < CKQ4RecordTable::k_aui8CategoryCounts[m_ui8Event]; ++i)
        rEntry.m_afValues[i] = m_rGame.m_pCurrentEvent->GetResult(bFriend ? 0 : a_ui32Player, i);
    m_ai32Scores[a_ui32Player] = m_bHasValues ? m_rGame.GetEventScore(m_ui8Event, rEntry.m_afValues) : 0;
}

void CKEventResults::Close()
{
    if (HasRecord(0) || HasRecord(1))
        m_rGame.m_SavedGames.RequestOptionSave(true);
    m_aui32Ranks.fill(k_ui32NoRank);
    m_bEntered = false;
    m_eWhose = Whose::Nobodys;
}

// The first one that the result beats.
u32 CKEventResults::FindRank(i32 a_i32Score) const
{
    const auto& raRanks = m_rGame.GetCurrentPlayer()->m_Records.m_aRanks;
    const auto isBeaten = [&](const auto& a_raRank)
    { return m_rGame.GetEventScore(m_ui8Event, a_raRank[m_ui8Event].m_afValues) < a_i32Score; };
    return static_cast<u32>(std::ranges::find_if(raRanks, isBeaten) - raRanks.begin());
}

// Only people have records. Whoever is pushed out by his friend has none, either.
bool CKEventResults::EnterRecords()
{
    if (!m_bHasValues || m_eWhose == Whose::InTurn || std::exchange(m_bEntered, true))
        return false;
    const u32 ui32Players = m_eWhose == Whose::Both ? m_rGame.GetPlayerCount() : 1;
    for (u32 player = 0; player < ui32Players; ++player)
    {
        const u32 ui32Rank = FindRank(m_ai32Scores[player]);
        if (ui32Rank == k_ui32NoRank)
            continue;
        m_aEntries[player].m_sName = m_asSignatures[player];
        m_rGame.GetCurrentPlayer()->m_Records.Insert(m_ui8Event, ui32Rank, m_aEntries[player]);
        for (u32& rui32Before : m_aui32Ranks)
            rui32Before += rui32Before != k_ui32NoRank && rui32Before >= ui32Rank;
        m_aui32Ranks[player] = ui32Rank;
    }
    return HasRecord(0) || HasRecord(1);
}

void CKEventResults::Sign(u32 a_ui32Player, const std::u16string& a_rsName)
{
    if (!HasRecord(a_ui32Player))
        return;
    m_asSignatures[a_ui32Player] = a_rsName;
    m_rGame.GetCurrentPlayer()->m_Records.m_aRanks[m_aui32Ranks[a_ui32Player]][m_ui8Event].m_sName = a_rsName;
}
