#pragma once

// The heap behind MemAlloc. It takes no lock: the functions of core/CKMemory.h do.

#include "core/CKMath.h"
#include "core/CKMemoryPool.h"

#include <atomic>
#include <optional>

class CKMemoryManager
{
public:
    static constexpr CKColour k_OutOfMemory = {255, 0, 0, 255};
    static constexpr CKColour k_NoRegion = {0, 255, 0, 255};

    u32 AddHeap(u32 a_ui32Size, u32 a_ui32Unit = CKMemoryPool::k_ui32Alignment); // answers the size, or 0
    void Release();                                                              // all blocks end with it

    // With the fallback, the other pools are asked when this one is full.
    void* Alloc(std::size_t a_size, u8 a_ui8Pool = 0, bool a_bFallback = true);
    void* Realloc(void* a_pPayload, std::size_t a_size); // null when it fails: the old block then stays as it is
    void Free(void* a_pPayload) { FreeInPool(a_pPayload, FindPool(a_pPayload)); }
    void FreeInPool(void* a_pPayload, u8 a_ui8Pool);
    u8 FindPool(const void* a_pPayload) const; // the last one for a pointer that is in none
    const CKMemoryPool& GetPool(u8 a_ui8Pool) const { return m_aPools[a_ui8Pool]; }

    // Memory that a level keeps free for as long as it is loaded; nothing is placed in it. For the main thread.
    void ReserveLevelBlock(u32 a_ui32Size);
    void EndLevelLoad() { m_bLevelLoadActive = false; }
    void ReleaseLevelBlock();

    // The colour that tells the player of a failure since the last call. The heap can't show it itself: drawing
    // allocates, and only the main thread may draw.
    std::optional<CKColour> TakeFailureSignal();

private:
    static constexpr u8 k_ui8PoolCount = 1;

    void* AllocElsewhere(std::size_t a_size, u8 a_ui8FullPool, bool a_bFallback);
    void ReportFailure(const CKColour& a_rSignal, std::size_t a_size);

    bool m_bReady = false;
    std::atomic<bool> m_bLevelLoadActive = false;
    std::atomic<const CKColour*> m_pFailureSignal = nullptr;
    void* m_pReserveBlock = nullptr;
    std::array<CKMemoryPool, k_ui8PoolCount> m_aPools;
};

inline void* CKMemoryManager::Alloc(std::size_t a_size, u8 a_ui8Pool, bool a_bFallback)
{
    void* pPayload = m_aPools[a_ui8Pool].Alloc(a_size);
    return pPayload ? pPayload : AllocElsewhere(a_size, a_ui8Pool, a_bFallback);
}

inline void CKMemoryManager::FreeInPool(void* a_pPayload, u8 a_ui8Pool)
{
    if (m_bReady)
        m_aPools[a_ui8Pool].Free(a_pPayload);
}

inline u8 CKMemoryManager::FindPool(const void* a_pPayload) const
{
    u8 pool = 0;
    while (pool + 1 < k_ui8PoolCount && !m_aPools[pool].Contains(a_pPayload))
        ++pool;
    return pool;
}

// The one that MemAlloc asks, from the start of the core to its end.
void CreateMemoryManager();
void DestroyMemoryManager();
CKMemoryManager& GetMemoryManager();
