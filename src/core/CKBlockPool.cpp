#include "core/CKBlockPool.h"

#include "core/CKMemory.h"

#include <memory>
#include <mutex>
#include <new>
#include <utility>

static constinit std::array<CKBlockPool, k_aBlockPoolLayouts.size()> s_aPools;

void* CKBlockPool::Alloc()
{
    const std::scoped_lock lock(m_Lock);
    if (!m_pFreeElements)
        AddBlock();
    return m_pFreeElements ? std::exchange(m_pFreeElements, m_pFreeElements->m_pNext) : nullptr;
}

void CKBlockPool::Free(void* a_pElement)
{
    const std::scoped_lock lock(m_Lock);
    PutBack(a_pElement);
}

void CKBlockPool::PutBack(void* a_pElement)
{
    m_pFreeElements = new (a_pElement) Link{m_pFreeElements};
}

void CKBlockPool::FreeAll()
{
    const std::scoped_lock lock(m_Lock);
    while (m_pBlocks)
        MemFree(std::exchange(m_pBlocks, m_pBlocks->m_pNext));
    m_pFreeElements = nullptr;
}

// Its elements are taken in the order of their addresses.
void CKBlockPool::AddBlock()
{
    constexpr std::size_t k_BlockHead = 16; // holds the link and keeps the elements aligned
    const std::size_t elementSize = m_Layout.m_ui32ElementSize;
    u8* pBlock = static_cast<u8*>(MemAlloc(k_BlockHead + m_Layout.m_ui32ElementsPerBlock * elementSize));
    if (!pBlock)
        return;
    m_pBlocks = new (pBlock) Link{m_pBlocks};
    for (u32 i = m_Layout.m_ui32ElementsPerBlock; i-- > 0;)
        PutBack(pBlock + k_BlockHead + i * elementSize);
}

void InitBlockPools()
{
    for (std::size_t i = 0; i < s_aPools.size(); ++i)
        std::construct_at(&s_aPools[i], k_aBlockPoolLayouts[i]);
}

void FreeBlockPools()
{
    for (CKBlockPool& rPool : s_aPools)
        rPool.FreeAll();
}

CKBlockPool& GetBlockPool(u32 a_ui32Index)
{
    return s_aPools[a_ui32Index];
}
