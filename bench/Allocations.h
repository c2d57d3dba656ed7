#pragma once

// How often some work calls `new`, as the standard containers do.

#include "core/CKTypes.h"

u64 GetAllocationCount(); // of this thread, so far

template <class Work>
u64 CountAllocations(Work&& a_Work)
{
    const u64 before = GetAllocationCount();
    a_Work();
    return GetAllocationCount() - before;
}
