#include "core/CKGrowBuffer.h"

#include "core/CKMemory.h"

#include <algorithm>
#include <cstring>
#include <limits>

bool CKGrowBuffer::Init(i32 a_i32Capacity, i32 a_i32Granularity)
{
    Free();
    i32 i32Capacity = std::max(a_i32Capacity, k_i32LeastCapacity);
    m_pData = static_cast<u8*>(MemCalloc(static_cast<std::size_t>(i32Capacity), 1));
    m_i32Capacity = m_pData ? i32Capacity : 0;
    m_i32Granularity = a_i32Granularity;
    return m_pData != nullptr;
}

void CKGrowBuffer::Attach(void* a_pMemory, i32 a_i32Size)
{
    Free();
    m_pData = static_cast<u8*>(a_pMemory);
    m_i32Capacity = m_i32Size = a_i32Size;
    m_bExternal = true;
}

void CKGrowBuffer::Free()
{
    if (!m_bExternal)
        MemFree(m_pData);
    m_pData = nullptr;
    m_i32Capacity = m_i32Size = 0;
    m_bExternal = false;
}

bool CKGrowBuffer::Reserve(i32 a_i32Capacity)
{
    if (a_i32Capacity <= m_i32Capacity)
        return true;
    i64 i64Capacity = (i64(a_i32Capacity) + m_i32Granularity - 1) & -i64(m_i32Granularity);
    if (m_bExternal || i64Capacity > std::numeric_limits<i32>::max())
        return false;
    u8* pData = static_cast<u8*>(MemRealloc(m_pData, static_cast<std::size_t>(i64Capacity)));
    if (!pData)
        return false;
    std::memset(pData + m_i32Capacity, 0, static_cast<std::size_t>(i64Capacity - m_i32Capacity));
    m_pData = pData;
    m_i32Capacity = static_cast<i32>(i64Capacity);
    return true;
}

bool CKGrowBuffer::SetSize(i32 a_i32Size)
{
    if (!Reserve(a_i32Size))
        return false;
    m_i32Size = a_i32Size;
    return true;
}
