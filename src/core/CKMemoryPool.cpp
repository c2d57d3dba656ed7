#include "core/CKMemoryPool.h"

#include "platform/Memory.h"

#include <new>
#include <utility>

u32 CKMemoryPool::Create(u32 a_ui32Size, u32 a_ui32Unit)
{
    Destroy();
    if (a_ui32Size < k_ui32HeaderSize + a_ui32Unit || a_ui32Size > k_ui32LargestRegion)
        return 0;
    m_pRegion = static_cast<u8*>(platform::AllocateRegion(a_ui32Size));
    if (!m_pRegion)
        return 0;
    m_ui32RegionSize = a_ui32Size;
    m_ui32UnitShift = std::countr_zero(a_ui32Unit);
    new (m_pRegion) Header{.m_ui32SizeWord = (a_ui32Size - k_ui32HeaderSize) / a_ui32Unit * a_ui32Unit};
    m_pFreeStarts = std::make_unique<FreeStarts>();
    AddFree(0);
    return a_ui32Size;
}

void CKMemoryPool::Destroy()
{
    platform::FreeRegion(std::exchange(m_pRegion, nullptr));
    m_ui32RegionSize = m_ui32BytesInUse = m_ui32BlocksInUse = 0;
    m_pFreeStarts.reset();
    m_FreeBlocks = {};
}

bool CKMemoryPool::Contains(const void* a_pPayload) const
{
    return reinterpret_cast<std::uintptr_t>(a_pPayload) - reinterpret_cast<std::uintptr_t>(m_pRegion) <
           m_ui32RegionSize;
}

std::size_t CKMemoryPool::RoundUp(std::size_t a_size) const
{
    const std::size_t mask = (std::size_t(1) << m_ui32UnitShift) - 1;
    return (a_size + mask) & ~mask;
}

void* CKMemoryPool::Alloc(std::size_t a_size)
{
    if (a_size > m_ui32RegionSize)
        return nullptr;
    const u32 size = static_cast<u32>(RoundUp(a_size));
    const u32 block = m_FreeBlocks.TakeBestFit(size >> m_ui32UnitShift);
    if (block == Header::k_ui32NoBlock)
        return nullptr;
    Prefetch(block + k_ui32HeaderSize + size); // a split writes there
    m_pFreeStarts->Clear(block / k_ui32HeaderSize);
    SplitBlock(block, size);

    Header& rBlock = At(block);
    m_ui32BytesInUse += rBlock.m_ui32SizeWord;
    ++m_ui32BlocksInUse;
    rBlock.m_ui32SizeWord |= Header::k_ui32InUse;
    return &rBlock + 1;
}

bool CKMemoryPool::Free(void* a_pPayload)
{
    Header& rBlock = Header::Of(a_pPayload);
    const u32 block = static_cast<u32>(reinterpret_cast<u8*>(&rBlock) - m_pRegion);
    m_pFreeStarts->Prefetch(block / k_ui32HeaderSize); // the neighbours' bits, while the header is on its way
    if (!rBlock.IsInUse())
        return false;
    rBlock.m_ui32SizeWord = rBlock.GetSize(); // also in a header that is merged away: a second Free finds it there
    m_ui32BytesInUse -= rBlock.m_ui32SizeWord;
    --m_ui32BlocksInUse;
    MergeFree(block);
    return true;
}

inline void CKMemoryPool::SplitBlock(u32 a_ui32Block, u32 a_ui32Size)
{
    Header& rBlock = At(a_ui32Block);
    if (rBlock.m_ui32SizeWord < a_ui32Size + k_ui32SplitThreshold)
        return;
    const u32 rest = a_ui32Block + k_ui32HeaderSize + a_ui32Size;
    new (m_pRegion + rest) Header{.m_ui32SizeWord = rBlock.m_ui32SizeWord - a_ui32Size - k_ui32HeaderSize};
    rBlock.m_ui32SizeWord = a_ui32Size;
    SetNext(rest, rBlock.m_ui32Next);
    SetNext(a_ui32Block, rest);
    AddFree(rest);
}

inline void CKMemoryPool::MergeFree(u32 a_ui32Block)
{
    const Header& rBlock = At(a_ui32Block);
    Prefetch(rBlock.m_ui32Next); // also when it is in use: the block is soon taken again, and a split writes there
    Prefetch(rBlock.m_ui32Previous);
    if (IsFree(rBlock.m_ui32Next))
    {
        Prefetch(At(rBlock.m_ui32Next).m_ui32Next); // it gets another neighbour
        m_FreeBlocks.Remove(At(rBlock.m_ui32Next).m_FreeEntry);
        m_pFreeStarts->Clear(rBlock.m_ui32Next / k_ui32HeaderSize);
        AbsorbNext(a_ui32Block);
    }
    if (IsFree(rBlock.m_ui32Previous))
    {
        const Header& rPrevious = At(rBlock.m_ui32Previous);
        AbsorbNext(rBlock.m_ui32Previous);
        m_FreeBlocks.Resize(rPrevious.m_FreeEntry, rPrevious.m_ui32SizeWord >> m_ui32UnitShift);
    }
    else
        AddFree(a_ui32Block);
}

inline void CKMemoryPool::Prefetch(u32 a_ui32Block) const
{
    if (a_ui32Block != Header::k_ui32NoBlock)
        __builtin_prefetch(&At(a_ui32Block));
}

inline bool CKMemoryPool::IsFree(u32 a_ui32Block) const
{
    return a_ui32Block != Header::k_ui32NoBlock && m_pFreeStarts->IsSet(a_ui32Block / k_ui32HeaderSize);
}

inline void CKMemoryPool::SetNext(u32 a_ui32Block, u32 a_ui32Next)
{
    At(a_ui32Block).m_ui32Next = a_ui32Next;
    if (a_ui32Next != Header::k_ui32NoBlock)
        At(a_ui32Next).m_ui32Previous = a_ui32Block;
}

inline void CKMemoryPool::AbsorbNext(u32 a_ui32Block)
{
    Header& rBlock = At(a_ui32Block);
    const Header& rNext = At(rBlock.m_ui32Next);
    rBlock.m_ui32SizeWord += k_ui32HeaderSize + rNext.m_ui32SizeWord;
    SetNext(a_ui32Block, rNext.m_ui32Next);
}

inline void CKMemoryPool::AddFree(u32 a_ui32Block)
{
    Header& rBlock = At(a_ui32Block);
    rBlock.m_FreeEntry = m_FreeBlocks.Add(a_ui32Block, rBlock.m_ui32SizeWord >> m_ui32UnitShift);
    m_pFreeStarts->Set(a_ui32Block / k_ui32HeaderSize);
}
