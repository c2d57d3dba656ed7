#include "tests/support/AllocationCount.h"

#include <atomic>
#include <cstddef>

// The address sanitizer's; programs without it don't have it.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*a_pAllocated)(const volatile void*, std::size_t),
                                                         void (*a_pFreed)(const volatile void*)) __attribute__((weak));

namespace
{
std::atomic<u32> s_ui32Allocations = 0;
std::atomic<bool> s_bCounting = false;

void CountAllocation(const volatile void*, std::size_t)
{
    s_ui32Allocations += s_bCounting;
}
void PassOver(const volatile void*) {}
} // namespace

bool AllocationCount::IsAvailable()
{
    static const bool s_bInstalled = __sanitizer_install_malloc_and_free_hooks &&
                                     __sanitizer_install_malloc_and_free_hooks(CountAllocation, PassOver) != 0;
    return s_bInstalled;
}

AllocationCount::AllocationCount()
{
    s_ui32Allocations = 0;
    s_bCounting = IsAvailable();
}

AllocationCount::~AllocationCount()
{
    s_bCounting = false;
}

u32 AllocationCount::Get() const
{
    return s_ui32Allocations;
}
