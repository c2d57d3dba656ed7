#pragma once

// A fixed set of objects in one array: the taken ones in front, the free ones behind them. A free place may be empty.

#include "core/CKBodyIo.h"

#include <algorithm>
#include <vector>

template <class T, class Reference = CKBaseObject>
class CKPartitionedList
{
public:
    // What a level's file lists is all taken.
    void TransferBody(CKBodyIo& a_rIo)
    {
        if (!a_rIo.IsIn(CKLoadContext::Level))
            return;
        u32 count = static_cast<u32>(m_apItems.size());
        a_rIo.Fields(count, m_pReference);
        a_rIo.Elements(m_apItems, count);
        if (a_rIo.IsReading())
            m_ui32Taken = count;
    }

    // Takes the free item, or an empty place that lies before it. False, and nothing changes, when there is neither.
    bool Take(const T* a_pItem)
    {
        const auto firstFree = m_apItems.begin() + m_ui32Taken;
        const auto place = std::find_if(firstFree, m_apItems.end(),
                                        [a_pItem](const T* a_pFree) { return a_pFree == a_pItem || !a_pFree; });
        if (place == m_apItems.end())
            return false;
        std::iter_swap(place, firstFree);
        ++m_ui32Taken;
        return true;
    }

    // Frees the item that was taken last; null when none is taken.
    T* PopTaken() { return m_ui32Taken != 0 ? m_apItems[--m_ui32Taken] : nullptr; }

    std::vector<T*> m_apItems;
    Reference* m_pReference = nullptr; // stored with the items, for the list's owner
    u32 m_ui32Taken = 0;
};
