#pragma once

// The engine's heap, for every object, array and buffer of the engine. It serves all threads, from the start of the
// core to its end. Payloads are 16-byte aligned; null means that the heap is full.

#include "core/CKTypes.h"

// The system's allocator serves instead, so that a sanitizer sees every block.
#ifdef GAME_SYSTEM_HEAP
constexpr bool k_bSystemHeap = true;
#else
constexpr bool k_bSystemHeap = false;
#endif

void* MemAlloc(std::size_t a_size);
void* MemAllocFromPool(std::size_t a_size, u8 a_ui8Pool, bool a_bFallback);
void* MemCalloc(std::size_t a_count, std::size_t a_size); // filled with zeros
void* MemRealloc(void* a_pPayload, std::size_t a_size);   // null when it fails: the old block then stays as it is
void MemFree(void* a_pPayload);                           // null is allowed
