#include "game/progress/CKQ4RecordTable.h"

#include "core/CKBodyIo.h"
#include "core/CKText.h"

#include <algorithm>
#include <ranges>

CKQ4RecordTable::CKQ4RecordTable()
{
    constexpr std::array<u8, k_ui32RankCount> k_aui8Holders = {4, 0, 8, 3, 11};
    for (u32 rank = 0; rank < k_ui32RankCount; ++rank)
        for (u32 event = 0; event < k_ui32EventCount; ++event)
        {
            Entry& rEntry = m_aRanks[rank][event];
            rEntry.m_sName.assign(3, static_cast<char16_t>(u'A' + rank));
            rEntry.m_ui8Character = k_aui8Holders[rank];
            std::fill_n(rEntry.m_afValues.begin(), k_aui8CategoryCounts[event],
                        static_cast<f32>(k_ui32RankCount - rank) * 10.0f);
        }
}

// A length of -1 leaves the name as it is.
static void TransferName(CKBodyIo& a_rIo, std::u16string& a_rsName)
{
    i32 i32Length = static_cast<i32>(a_rsName.size());
    a_rIo.Fields(i32Length);
    if (i32Length == -1)
        return;
    a_rIo.Elements(a_rsName, static_cast<u32>(i32Length));
    if (a_rsName.size() > CKQ4RecordTable::k_NameLength)
        a_rsName.resize(CKQ4RecordTable::k_NameLength);
}

// The last rank first.
void CKQ4RecordTable::TransferBody(CKBodyIo& a_rIo, const CategoryCounts& a_raui8Counts)
{
    for (auto& raRank : m_aRanks | std::views::reverse)
    {
        std::array<Entry, k_ui32EventCount> aSaved = raRank;
        for (Entry& rEntry : aSaved | std::views::reverse)
            TransferName(a_rIo, rEntry.m_sName);
        for (Entry& rEntry : aSaved)
            a_rIo.Fields(rEntry.m_ui8Character);
        for (u32 i = 0; i < k_ui32EventCount; ++i)
        {
            for (u32 j = 0; j < a_raui8Counts[i]; ++j)
                j < k_ui32MostCategories ? a_rIo.Fields(aSaved[i].m_afValues[j]) : a_rIo.Unused<f32>();
            if (a_raui8Counts[i] == k_aui8CategoryCounts[i])
                raRank[i] = std::move(aSaved[i]);
        }
    }
}

f32 CKQ4RecordTable::GetValue(u32 a_ui32Event, u32 a_ui32Rank, u32 a_ui32Category) const
{
    const bool bThere = a_ui32Event < k_ui32EventCount && a_ui32Rank < k_ui32RankCount &&
                        a_ui32Category < k_aui8CategoryCounts[a_ui32Event];
    return bThere ? m_aRanks[a_ui32Rank][a_ui32Event].m_afValues[a_ui32Category] : 0.0f;
}

void CKQ4RecordTable::SetValue(u32 a_ui32Event, u32 a_ui32Rank, u32 a_ui32Category, f32 a_fValue)
{
    if (a_ui32Event < k_ui32EventCount && a_ui32Rank < k_ui32RankCount &&
        a_ui32Category < k_aui8CategoryCounts[a_ui32Event])
        m_aRanks[a_ui32Rank][a_ui32Event].m_afValues[a_ui32Category] = a_fValue;
}

std::string CKQ4RecordTable::WriteValue(u32 a_ui32Event, u32 a_ui32Category, f32 a_fValue)
{
    constexpr u8 k_aaui8Decimals[k_ui32EventCount][k_ui32MostCategories] = {
        {0, 2, 2, 0, 0},          {0, 0, 2, 2, 2, 0}, {0, 0, 2, 2, 2},    {},
        {0, 0, 0, 2, 0, 0, 0, 0}, {0, 2, 0, 2},       {0, 2, 0, 0, 0, 0}, {},
        {0, 2, 0, 0, 0}};
    const bool bThere = a_ui32Event < k_ui32EventCount && a_ui32Category < k_ui32MostCategories;
    std::array<char, 64> acText;
    FormatBounded(acText, "%.*f", bThere ? k_aaui8Decimals[a_ui32Event][a_ui32Category] : 0, f64(a_fValue));
    return acText.data();
}

void CKQ4RecordTable::Insert(u32 a_ui32Event, u32 a_ui32Rank, Entry a_Entry)
{
    if (a_ui32Event >= k_ui32EventCount || a_ui32Rank >= k_ui32RankCount)
        return;
    for (u32 rank = k_ui32RankCount - 1; rank > a_ui32Rank; --rank)
        m_aRanks[rank][a_ui32Event] = std::move(m_aRanks[rank - 1][a_ui32Event]);
    m_aRanks[a_ui32Rank][a_ui32Event] = std::move(a_Entry);
}
