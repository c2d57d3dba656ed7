#include "platform/Memory.h"

#include <malloc.h>
#include <sys/mman.h>

#include <cstdlib>

namespace platform
{

void* AllocateRegion(std::size_t a_size)
{
    constexpr std::size_t k_LargePage = 2 << 20;
    void* pRegion = nullptr;
    if (posix_memalign(&pRegion, k_LargePage, a_size) != 0)
        return nullptr;
    madvise(pRegion, a_size, MADV_HUGEPAGE); // small pages will do where this is refused
    return pRegion;
}

void FreeRegion(void* a_pRegion)
{
    std::free(a_pRegion);
}

void ReturnFreeMemory()
{
    malloc_trim(0);
}

} // namespace platform
