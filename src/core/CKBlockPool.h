#pragma once

// Elements of one size, for nodes that come and go every frame: taking one and giving it back moves a pointer. A pool
// grows by blocks from the heap and never shrinks. Any thread may use it: sectors are read beside the play.

#include "core/CKSpinLock.h"
#include "core/CKTypes.h"

#include <array>

class CKBlockPool
{
public:
    struct Layout
    {
        u32 m_ui32ElementSize = 0;
        u32 m_ui32ElementsPerBlock = 0;
    };

    constexpr CKBlockPool() = default;
    constexpr explicit CKBlockPool(Layout a_Layout) : m_Layout(a_Layout) {}

    void* Alloc(); // the element that was given back last; null when the heap is full
    void Free(void* a_pElement);
    void FreeAll(); // also the elements that are in use

private:
    struct Link
    {
        Link* m_pNext;
    };

    void AddBlock();
    void PutBack(void* a_pElement);

    CKSpinLock m_Lock;
    Link* m_pBlocks = nullptr;
    Link* m_pFreeElements = nullptr;
    Layout m_Layout;
};

// The pools that everybody shares.
constexpr std::array<CKBlockPool::Layout, 10> k_aBlockPoolLayouts = {
    {{8, 2047}, {16, 1024}, {24, 512}, {32, 128}, {40, 512}, {48, 512}, {56, 512}, {64, 512}, {80, 128}, {88, 8}}};

void InitBlockPools();
void FreeBlockPools(); // nobody may hold an element any more
CKBlockPool& GetBlockPool(u32 a_ui32Index);
