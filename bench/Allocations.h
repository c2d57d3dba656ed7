#pragma once

// How often some work calls `new`, as the standard containers do.

#include "core/CKTypes.h"

u64 GetAllocationCount(); // of this thread, so far

// While it lives, nothing counts.
class UncountedAllocations
{
public:
    UncountedAllocations();
    ~UncountedAllocations();
    UncountedAllocations(const UncountedAllocations&) = delete;
    UncountedAllocations& operator=(const UncountedAllocations&) = delete;

private:
    const u64 m_ui64Before;
};

template <class Work>
u64 CountAllocations(Work&& a_Work)
{
    const u64 before = GetAllocationCount();
    a_Work();
    return GetAllocationCount() - before;
}
