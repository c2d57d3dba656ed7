#pragma once

// An array of plain data in the engine's heap, which grows by the steps that its user chooses. Operations that allocate
// answer false when the heap is full, and change nothing then.

#include "core/CKMemory.h"

#include <algorithm>
#include <type_traits>
#include <utility>

template <class T>
class CKDynArray
{
    static_assert(std::is_trivially_copyable_v<T>, "the heap moves the elements as bytes");

public:
    CKDynArray() = default;
    CKDynArray(const CKDynArray&) = delete;
    CKDynArray& operator=(const CKDynArray&) = delete;
    ~CKDynArray() { Free(); }

    u32 GetCount() const { return m_ui32Count; }
    u32 GetCapacity() const { return m_ui32Capacity; }
    T& operator[](u32 a_ui32Index) const { return m_pData[a_ui32Index]; }
    T* begin() const { return m_pData; }
    T* end() const { return m_pData + m_ui32Count; }

    // 0 is taken as 1, 5 and 8.
    bool SetCapacity(u32 a_ui32Capacity) { return Reallocate(a_ui32Capacity != 0 ? a_ui32Capacity : 1); }
    bool SetCapacityOr5(u32 a_ui32Capacity) { return Reallocate(a_ui32Capacity != 0 ? a_ui32Capacity : 5); }
    bool SetCapacityOr8(u32 a_ui32Capacity) { return Reallocate(a_ui32Capacity != 0 ? a_ui32Capacity : 8); }

    // New elements have their default value.
    bool SetCount(u32 a_ui32Count)
    {
        if (a_ui32Count > GetRoom() && !Reallocate(u64(a_ui32Count) + 1))
            return false;
        for (; m_ui32Count < a_ui32Count; ++m_ui32Count)
            m_pData[m_ui32Count] = T{};
        m_ui32Count = a_ui32Count;
        return true;
    }

    bool Append(T a_Value, u32 a_ui32GrowthStep = 8)
    {
        if (m_ui32Count == GetRoom() && !Reallocate(u64(m_ui32Count) + std::max(a_ui32GrowthStep, 1u)))
            return false;
        m_pData[m_ui32Count++] = a_Value;
        return true;
    }

    // The last element takes its place.
    void RemoveAt(u32 a_ui32Index) { m_pData[a_ui32Index] = m_pData[--m_ui32Count]; }

    // The capacity keeps its value, for whoever sets the array up again.
    void Free()
    {
        MemFree(std::exchange(m_pData, nullptr));
        m_ui32Count = 0;
    }

private:
    u32 GetRoom() const { return m_pData ? m_ui32Capacity : 0; }

    bool Reallocate(u64 a_ui64Capacity)
    {
        void* pData = std::in_range<u32>(a_ui64Capacity) ? MemRealloc(m_pData, a_ui64Capacity * sizeof(T)) : nullptr;
        if (!pData)
            return false;
        m_pData = static_cast<T*>(pData);
        m_ui32Capacity = static_cast<u32>(a_ui64Capacity);
        m_ui32Count = std::min(m_ui32Count, m_ui32Capacity);
        return true;
    }

    T* m_pData = nullptr;
    u32 m_ui32Capacity = 0;
    u32 m_ui32Count = 0;
};
