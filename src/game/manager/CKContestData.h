#pragma once

// What a level tells of the sports contests: their texts, goals, scenes and records, and the scripts that lead there.

#include "events/CKEventList.h"
#include "game/progress/CKQ4RecordTable.h"

#include <span>

class CKBaseObject;
class CKCinematicScene;
class CKGameSpawnPoint;
class CKHkVarnithGameBase;
class CKLocTextAccessor;

struct CKContestData
{
    static constexpr u32 k_ui32EventCount = CKQ4RecordTable::k_ui32EventCount;
    static constexpr u32 k_ui32AttemptCount = 3;
    enum EventListIndex : u8
    {
        k_FirstRequest,
        k_HealthGained,
        k_ContestOver, // the story goes on
        k_SeriesOver,
        k_SpecialItem,
        k_SecondRequest,
        k_EventListCount
    };
    template <class T>
    using ForEachEvent = std::array<T, k_ui32EventCount>;

    void TransferBody(CKBodyIo& a_rIo); // behind the event lists

    // What a result is worth, as far as pages show its values. 0 for what there isn't.
    u32 GetWeight(u32 a_ui32Event, u32 a_ui32Category) const;
    i32 GetScore(u32 a_ui32Event, std::span<const f32> a_afValues) const;

    ForEachEvent<CKEventList> m_aEventTriggerLists; // lead to the event's level
    std::array<CKEventList, k_EventListCount> m_aGameEventLists;
    ForEachEvent<CKLocTextAccessor*> m_apEventAttemptTexts = {}; // title, description; from 4 on the goals
    ForEachEvent<CKLocTextAccessor*> m_apCategoryNames = {};     // what a result counts
    std::array<u32, 50> m_aui32Weights = {};                     // of that, event after event
    CKQ4RecordTable m_DefaultRecords;
    ForEachEvent<CKGameSpawnPoint*> m_apEventRefsA = {}; // where the event takes place
    ForEachEvent<CKCinematicScene*> m_apEventCinematics = {};
    ForEachEvent<CKHkVarnithGameBase*> m_apEvents = {};
    ForEachEvent<std::array<f32, k_ui32AttemptCount>> m_afPointGoals = {};
    ForEachEvent<std::array<f32, k_ui32AttemptCount>> m_afDistanceGoals = {};
};
