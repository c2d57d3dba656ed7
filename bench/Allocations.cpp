#include "bench/Allocations.h"

#include <cstdlib>
#include <new>

static thread_local u64 s_ui64Allocations = 0;

u64 GetAllocationCount()
{
    return s_ui64Allocations;
}

UncountedAllocations::UncountedAllocations() : m_ui64Before(s_ui64Allocations) {}

UncountedAllocations::~UncountedAllocations()
{
    s_ui64Allocations = m_ui64Before;
}

// The forms for arrays and without exceptions come here as well.
void* operator new(std::size_t a_Size)
{
    ++s_ui64Allocations;
    if (void* pBlock = std::malloc(a_Size ? a_Size : 1))
        return pBlock;
    throw std::bad_alloc();
}

void operator delete(void* a_pBlock) noexcept
{
    std::free(a_pBlock);
}

void operator delete(void* a_pBlock, std::size_t) noexcept
{
    std::free(a_pBlock);
}
