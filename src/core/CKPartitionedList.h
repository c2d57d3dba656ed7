#pragma once

// A fixed set of objects in one array: the idle ones in front, those that are lent out behind them. The place of one
// that is lent out may be empty.

#include "core/CKBodyIo.h"

#include <algorithm>
#include <span>
#include <vector>

template <class T, class Reference = CKBaseObject>
class CKPartitionedList
{
public:
    // What a level's file lists is all idle.
    void TransferBody(CKBodyIo& a_rIo)
    {
        if (!a_rIo.IsIn(CKLoadContext::Level))
            return;
        u32 count = static_cast<u32>(m_apItems.size());
        a_rIo.Fields(count, m_pReference);
        a_rIo.Elements(m_apItems, count);
        if (!a_rIo.IsReading())
            return;
        std::erase(m_apItems, nullptr); // of a damaged file
        m_ui32Idle = static_cast<u32>(m_apItems.size());
    }

    // False, and nothing changes, when the item isn't lent out. An empty place that lies before it counts as the item.
    bool GiveBack(const T* a_pItem)
    {
        const auto firstLent = m_apItems.begin() + m_ui32Idle;
        const auto place = std::find_if(firstLent, m_apItems.end(),
                                        [a_pItem](const T* a_pLent) { return a_pLent == a_pItem || !a_pLent; });
        if (place == m_apItems.end())
            return false;
        std::iter_swap(place, firstLent);
        ++m_ui32Idle;
        return true;
    }

    // The last idle item; null when none is idle.
    T* Lend() { return m_ui32Idle != 0 ? m_apItems[--m_ui32Idle] : nullptr; }

    std::span<T* const> GetLent() const { return std::span(m_apItems).subspan(m_ui32Idle); }

    std::vector<T*> m_apItems;
    Reference* m_pReference = nullptr; // stored with the items, for the list's owner
    u32 m_ui32Idle = 0;
};
