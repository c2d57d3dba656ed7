#pragma once

#include <cstddef>

namespace platform
{

// Memory for a heap of one's own: in large pages where the system has them, and costing nothing until it is touched.
void* AllocateRegion(std::size_t a_size); // null when there is none
void FreeRegion(void* a_pRegion);         // null is allowed

} // namespace platform
