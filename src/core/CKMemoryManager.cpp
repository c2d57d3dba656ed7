#include "core/CKMemoryManager.h"

#include "core/CKMemory.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <utility>

u32 CKMemoryManager::AddHeap(u32 a_ui32Size, u32 a_ui32Unit)
{
    m_bReady = true;
    const u32 size = m_aPools[0].Create(a_ui32Size, a_ui32Unit);
    if (size == 0)
        ReportFailure(k_NoRegion, a_ui32Size);
    return size;
}

void CKMemoryManager::Release()
{
    m_aPools[0].Destroy();
    m_bReady = false;
}

void* CKMemoryManager::AllocElsewhere(std::size_t a_size, u8 a_ui8FullPool, bool a_bFallback)
{
    for (u8 i = 0; a_bFallback && i < k_ui8PoolCount; ++i)
        if (void* pPayload = i != a_ui8FullPool ? m_aPools[i].Alloc(a_size) : nullptr)
            return pPayload;
    ReportFailure(k_OutOfMemory, a_size);
    return nullptr;
}

void* CKMemoryManager::Realloc(void* a_pPayload, std::size_t a_size)
{
    if (!a_pPayload)
        return Alloc(a_size);
    const u8 pool = FindPool(a_pPayload);
    const std::size_t oldSize = CKMemoryBlockHeader::Of(a_pPayload).GetSize();
    if (a_size <= oldSize && m_aPools[pool].RoundUp(a_size) == oldSize)
        return a_pPayload;
    void* pMoved = Alloc(a_size, pool);
    if (pMoved)
    {
        std::memcpy(pMoved, a_pPayload, std::min(m_aPools[pool].RoundUp(a_size), oldSize));
        FreeInPool(a_pPayload, pool);
    }
    return pMoved;
}

void CKMemoryManager::ReserveLevelBlock(u32 a_ui32Size)
{
    constexpr u32 k_ui32LargestReserve = CKMemoryPool::k_ui32LargestRegion / 4; // the size comes from a file
    ReleaseLevelBlock();
    m_bLevelLoadActive = true;
    if (a_ui32Size <= k_ui32LargestReserve)
        m_pReserveBlock = MemAlloc(a_ui32Size);
}

void CKMemoryManager::ReleaseLevelBlock()
{
    MemFree(std::exchange(m_pReserveBlock, nullptr));
}

std::optional<CKColour> CKMemoryManager::TakeFailureSignal()
{
    const CKColour* pSignal = m_pFailureSignal.exchange(nullptr);
    return pSignal ? std::optional(*pSignal) : std::nullopt;
}

// Of failures that follow each other the first is the cause.
void CKMemoryManager::ReportFailure(const CKColour& a_rSignal, std::size_t a_size)
{
    const CKColour* pNone = nullptr;
    if (m_pFailureSignal.compare_exchange_strong(pNone, &a_rSignal))
        std::fprintf(stderr, "There is no memory for %zu bytes%s; %u are in use, in %u blocks.\n", a_size,
                     m_bLevelLoadActive ? " of a level" : "", m_aPools[0].GetBytesInUseWithHeaders(),
                     m_aPools[0].GetBlocksInUse());
}
