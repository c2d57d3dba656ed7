#include "core/CKUtils.h"

static thread_local u32 s_ui32RandState = 1;

i32 RandInt()
{
    s_ui32RandState = s_ui32RandState * 1664525u + 1013904223u;
    return static_cast<i32>(s_ui32RandState >> 17); // the upper bits are the random ones
}

void SeedRand(u32 a_ui32Seed)
{
    s_ui32RandState = a_ui32Seed;
}
