#pragma once

#include <cstddef>

namespace platform
{

// Memory for a heap of one's own: in large pages where the system has them, and costing nothing until it is touched.
void* AllocateRegion(std::size_t a_size); // null when there is none
void FreeRegion(void* a_pRegion);         // null is allowed

// The system's heap keeps what has been freed between blocks that are still in use. This returns it to the system,
// which takes some milliseconds.
void ReturnFreeMemory();

} // namespace platform
