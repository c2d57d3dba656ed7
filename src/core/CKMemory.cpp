#include "core/CKMemory.h"

#include "core/CKMemoryManager.h"
#include "core/CKSpinLock.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <utility>

namespace
{
constinit CKSpinLock s_Lock;
constinit CKMemoryManager* s_pManager = nullptr; // no static destructor may end it before those who still have blocks
} // namespace

void CreateMemoryManager()
{
    s_pManager = new CKMemoryManager;
}

void DestroyMemoryManager()
{
    delete std::exchange(s_pManager, nullptr);
}

CKMemoryManager& GetMemoryManager()
{
    return *s_pManager;
}

void* MemAlloc(std::size_t a_size)
{
    return MemAllocFromPool(a_size, 0, true);
}

void* MemAllocFromPool(std::size_t a_size, u8 a_ui8Pool, bool a_bFallback)
{
    const std::size_t size = std::max<std::size_t>(a_size, 1);
    if (k_bSystemHeap)
        return std::malloc(size);
    const std::scoped_lock lock(s_Lock);
    return s_pManager->Alloc(size, a_ui8Pool, a_bFallback);
}

void* MemCalloc(std::size_t a_count, std::size_t a_size)
{
    if (a_size != 0 && a_count > SIZE_MAX / a_size)
        return nullptr;
    void* pPayload = MemAlloc(a_count * a_size);
    return pPayload ? std::memset(pPayload, 0, a_count * a_size) : nullptr;
}

void* MemRealloc(void* a_pPayload, std::size_t a_size)
{
    if (k_bSystemHeap)
        return std::realloc(a_pPayload, std::max<std::size_t>(a_size, 1));
    const std::scoped_lock lock(s_Lock);
    return s_pManager->Realloc(a_pPayload, a_size);
}

void MemFree(void* a_pPayload)
{
    if (k_bSystemHeap)
        std::free(a_pPayload);
    else if (a_pPayload)
    {
        __builtin_prefetch(&CKMemoryBlockHeader::Of(a_pPayload)); // seldom in the cache; on its way during the lock
        const std::scoped_lock lock(s_Lock);
        s_pManager->Free(a_pPayload);
    }
}
