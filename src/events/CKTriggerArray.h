#pragma once

// A list that is read from a level file into the trigger service's pool. It is empty once the level is gone. Read
// again, as with every visit of its sector, it keeps its place. A list that is made by code has memory of its own.

#include "events/CKTriggerPool.h"

#include <memory>
#include <type_traits>
#include <vector>

template <class T>
class CKTriggerArray
{
    static_assert(sizeof(T) % 8 == 0 && alignof(T) <= 8 && std::is_trivially_destructible_v<T>);

public:
    using value_type = T;

    std::size_t size() const { return m_pPooled ? (IsInPool() ? m_ui32Count : 0) : m_aOwn.size(); }
    T* data() { return m_pPooled ? m_pPooled : m_aOwn.data(); }
    const T* data() const { return m_pPooled ? m_pPooled : m_aOwn.data(); }
    T& operator[](std::size_t a_Index) { return data()[a_Index]; }
    const T& operator[](std::size_t a_Index) const { return data()[a_Index]; }

    void push_back(const T& a_rElement)
    {
        if (m_pPooled)
            m_aOwn.assign(m_pPooled, m_pPooled + size());
        m_pPooled = nullptr;
        m_aOwn.push_back(a_rElement);
    }

    // For reading: the elements don't keep their values.
    void resize(std::size_t a_Count)
    {
        CKTriggerPool* pPool = CKTriggerPool::Get();
        if (!IsInPool() || a_Count > m_ui32Capacity)
        {
            m_pPooled = pPool && a_Count != 0 ? static_cast<T*>(pPool->Take(a_Count * sizeof(T))) : nullptr;
            m_ui32Capacity = static_cast<u32>(a_Count);
            m_ui32PoolId = pPool ? pPool->GetId() : 0;
        }
        m_ui32Count = static_cast<u32>(a_Count);
        m_aOwn.clear();
        if (m_pPooled)
            std::uninitialized_value_construct_n(m_pPooled, a_Count);
        else
            m_aOwn.resize(a_Count);
    }

private:
    bool IsInPool() const
    {
        const CKTriggerPool* pPool = CKTriggerPool::Get();
        return m_pPooled && pPool && pPool->GetId() == m_ui32PoolId;
    }

    std::vector<T> m_aOwn;
    T* m_pPooled = nullptr;
    u32 m_ui32Count = 0;
    u32 m_ui32Capacity = 0;
    u32 m_ui32PoolId = 0;
};
