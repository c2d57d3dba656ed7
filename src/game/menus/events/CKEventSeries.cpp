#include "game/menus/events/CKEventSeries.h"

#include "game/CKQ4GameManager.h"

#include <bit>

static constexpr u8 k_ui8EventCount = CKQ4GameManager::k_ui32EventCount;

u32 CKEventSeries::CountEvents() const
{
    return static_cast<u32>(std::popcount(u32(m_ui16Unlocked) & ((1u << k_ui8EventCount) - 1)));
}

u8 CKEventSeries::GetFirst() const
{
    return FindNext(k_ui8EventCount - 1).m_ui8Event;
}

CKEventSeries::Next CKEventSeries::FindNext(u8 a_ui8Event) const
{
    Next next = {a_ui8Event, false};
    for (u8 i = 0; i < k_ui8EventCount; ++i)
    {
        if (++next.m_ui8Event >= k_ui8EventCount)
            next = {0, true};
        if (Has(next.m_ui8Event))
            break;
    }
    return next;
}
