#include "core/CKMemory.h"

#include <algorithm>
#include <cstdlib>

void* MemAlloc(std::size_t a_size)
{
    return std::malloc(std::max<std::size_t>(a_size, 1));
}

void* MemCalloc(std::size_t a_count, std::size_t a_size)
{
    return std::calloc(std::max<std::size_t>(a_count, 1), std::max<std::size_t>(a_size, 1));
}

void* MemRealloc(void* a_pPayload, std::size_t a_size)
{
    return std::realloc(a_pPayload, std::max<std::size_t>(a_size, 1));
}

void MemFree(void* a_pPayload)
{
    std::free(a_pPayload);
}
