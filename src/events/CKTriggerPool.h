#pragma once

// Memory for the events and actions of a level's scripts, given back all at once when the level goes.

#include "core/CKTypes.h"

#include <vector>

class CKTriggerPool
{
public:
    CKTriggerPool() { Clear(); }
    CKTriggerPool(const CKTriggerPool&) = delete;
    CKTriggerPool& operator=(const CKTriggerPool&) = delete;
    ~CKTriggerPool() { Clear(); }

    void Reserve(std::size_t a_Size);
    // In multiples of 8 bytes. Takes another block when the reserved one is used up; null: the heap is full.
    void* Take(std::size_t a_Size);
    void Clear();

    // No other pool has the same id, nor this one after Clear.
    u32 GetId() const { return m_ui32Id; }

    // The pool of the level that is loaded; null without a trigger service.
    static CKTriggerPool* Get();

private:
    std::vector<void*> m_apBlocks;
    u8* m_pCursor = nullptr;
    u8* m_pEnd = nullptr;
    u32 m_ui32Id = 0;
};
