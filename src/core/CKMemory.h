#pragma once

// The engine's heap, for every object, array and buffer of the engine. It serves all threads, from the first static
// initialisation to the end of the process. Payloads are 16-byte aligned; null means that the heap is full.

#include "core/CKTypes.h"

void* MemAlloc(std::size_t a_size);
void* MemCalloc(std::size_t a_count, std::size_t a_size); // filled with zeros
void* MemRealloc(void* a_pPayload, std::size_t a_size);   // null when it fails: the old block then stays as it is
void MemFree(void* a_pPayload);                           // null is allowed
