#pragma once

// For what mustn't allocate in a steady frame:
//
//     const AllocationCount count;
//     RunFrame();
//     EXPECT_EQ(count.Get(), 0u);

#include "core/CKTypes.h"

class AllocationCount
{
public:
    AllocationCount();
    ~AllocationCount();
    AllocationCount(const AllocationCount&) = delete;
    AllocationCount& operator=(const AllocationCount&) = delete;

    static bool IsAvailable(); // only the address sanitizer counts
    u32 Get() const;           // since it began, on all threads
};
