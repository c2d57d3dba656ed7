#include "game/manager/CKContestData.h"

#include "contests/CKHkVarnithGameBase.h"
#include "core/CKBodyIo.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKLocTextAccessor.h"
#include "script/cinematics/CKCinematicScene.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numeric>

void CKContestData::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Reversed(m_aEventTriggerLists);
    a_rIo.Fields(m_aGameEventLists);
    a_rIo.Reversed(m_apEventAttemptTexts);
    a_rIo.Reversed(m_apCategoryNames);
    a_rIo.Fields(m_aui32Weights);
    a_rIo.Unused<std::array<u32, 3 * (5 + 4 + 6)>>(); // nobody reads them
    a_rIo.Fields(m_DefaultRecords, m_apEventRefsA);
    a_rIo.Reversed(m_apEventCinematics);
    a_rIo.Reversed(m_apEvents);
    a_rIo.Fields(m_afPointGoals, m_afDistanceGoals);
}

u32 CKContestData::GetWeight(u32 a_ui32Event, u32 a_ui32Category) const
{
    constexpr auto& k_aui8Counts = CKQ4RecordTable::k_aui8CategoryCounts;
    if (a_ui32Event >= k_ui32EventCount || a_ui32Category >= k_aui8Counts[a_ui32Event])
        return 0;
    return m_aui32Weights[std::accumulate(k_aui8Counts.begin(), k_aui8Counts.begin() + a_ui32Event, a_ui32Category)];
}

i32 CKContestData::GetScore(u32 a_ui32Event, std::span<const f32> a_afValues) const
{
    constexpr f32 k_fMost = 1e8f; // in one category, so that the sum always fits
    f32 score = 0.0f;
    i32 i32Score = 0;
    for (u32 i = 0; i < std::min<std::size_t>(a_afValues.size(), CKQ4RecordTable::k_ui32MostCategories); ++i)
    {
        const std::string sShown = CKQ4RecordTable::WriteValue(a_ui32Event, i, a_afValues[i]);
        std::from_chars(sShown.data(), sShown.data() + sShown.size(), score);
        score *= static_cast<f32>(GetWeight(a_ui32Event, i));
        if (std::isfinite(score))
            i32Score += static_cast<i32>(std::nearbyint(std::clamp(score, -k_fMost, k_fMost)));
    }
    return i32Score;
}
