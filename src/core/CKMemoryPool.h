#pragma once

// One region of memory, handed out by best fit. Blocks fill it without gaps, and no two free ones are neighbours.

#include "core/CKFreeBlocks.h"

#include <memory>

// In front of every payload. Links are offsets into the region, so that it has 16 bytes.
struct CKMemoryBlockHeader
{
    static constexpr u32 k_ui32NoBlock = CKFreeBlocks::k_ui32NoBlock;
    static constexpr u32 k_ui32InUse = 1u << 31;

    static CKMemoryBlockHeader& Of(void* a_pPayload) { return static_cast<CKMemoryBlockHeader*>(a_pPayload)[-1]; }
    u32 GetSize() const { return m_ui32SizeWord & ~k_ui32InUse; } // of the payload
    bool IsInUse() const { return (m_ui32SizeWord & k_ui32InUse) != 0; }

    u32 m_ui32Previous = k_ui32NoBlock;
    u32 m_ui32Next = k_ui32NoBlock;
    CKFreeBlocks::Handle m_FreeEntry = CKFreeBlocks::k_None;
    u32 m_ui32SizeWord = 0; // just the size while the block is free
};
static_assert(sizeof(CKMemoryBlockHeader) == 16);

class CKMemoryPool
{
public:
    static constexpr u32 k_ui32LargestRegion = 256 << 20;
    static constexpr u32 k_ui32Alignment = 16;

    CKMemoryPool() = default;
    CKMemoryPool(const CKMemoryPool&) = delete;
    CKMemoryPool& operator=(const CKMemoryPool&) = delete;
    ~CKMemoryPool() { Destroy(); }

    // Answers the size, or 0. Requests are rounded up to the unit, a power of two from 4 to k_ui32Alignment.
    u32 Create(u32 a_ui32Size, u32 a_ui32Unit = k_ui32Alignment);
    void Destroy();
    bool Contains(const void* a_pPayload) const;
    std::size_t RoundUp(std::size_t a_size) const;

    void* Alloc(std::size_t a_size); // null when no free block is large enough
    bool Free(void* a_pPayload);     // false for a block that isn't in use

    u32 GetBlocksInUse() const { return m_ui32BlocksInUse; }
    u32 GetBytesInUse() const { return m_ui32BytesInUse; }
    u32 GetBytesInUseWithHeaders() const { return m_ui32BytesInUse + m_ui32BlocksInUse * k_ui32HeaderSize; }

private:
    using Header = CKMemoryBlockHeader;
    static constexpr u32 k_ui32HeaderSize = sizeof(Header);
    static constexpr u32 k_ui32SplitThreshold = k_ui32HeaderSize + 4; // a smaller rest stays with its block
    using FreeStarts = CKBitArray<k_ui32LargestRegion / k_ui32HeaderSize>;

    void SplitBlock(u32 a_ui32Block, u32 a_ui32Size);
    void MergeFree(u32 a_ui32Block);

    Header& At(u32 a_ui32Block) const { return *reinterpret_cast<Header*>(m_pRegion + a_ui32Block); }
    void Prefetch(u32 a_ui32Block) const; // its header is seldom in the cache
    bool IsFree(u32 a_ui32Block) const;
    void SetNext(u32 a_ui32Block, u32 a_ui32Next);
    void AbsorbNext(u32 a_ui32Block);
    void AddFree(u32 a_ui32Block);

    u8* m_pRegion = nullptr;
    u32 m_ui32RegionSize = 0;
    u32 m_ui32UnitShift = 0;
    u32 m_ui32BytesInUse = 0;
    u32 m_ui32BlocksInUse = 0;
    // Where free blocks begin, a bit for every 16 bytes. The headers say so too, but a neighbour's is seldom in the
    // cache.
    std::unique_ptr<FreeStarts> m_pFreeStarts;
    CKFreeBlocks m_FreeBlocks;
};
