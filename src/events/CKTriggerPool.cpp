#include "events/CKTriggerPool.h"

#include "core/CKMemory.h"
#include "core/CKYellowPages.h"
#include "events/CKSrvTrigger.h"

#include <algorithm>

void CKTriggerPool::Reserve(std::size_t a_Size)
{
    m_pCursor = static_cast<u8*>(MemAlloc(a_Size));
    m_pEnd = m_pCursor ? m_pCursor + a_Size : nullptr;
    if (m_pCursor)
        m_apBlocks.push_back(m_pCursor);
}

void* CKTriggerPool::Take(std::size_t a_Size)
{
    constexpr std::size_t k_LeastBlock = 4096;
    if (static_cast<std::size_t>(m_pEnd - m_pCursor) < a_Size)
        Reserve(std::max(a_Size, k_LeastBlock));
    if (!m_pCursor)
        return nullptr;
    void* pTaken = m_pCursor;
    m_pCursor += a_Size;
    return pTaken;
}

void CKTriggerPool::Clear()
{
    static u32 s_ui32LastId = 0;
    for (void* pBlock : m_apBlocks)
        MemFree(pBlock);
    m_apBlocks.clear();
    m_pCursor = m_pEnd = nullptr;
    m_ui32Id = ++s_ui32LastId;
}

CKTriggerPool* CKTriggerPool::Get()
{
    CKSrvTrigger* pService = Pages().m_pSrvTrigger;
    return pService ? &pService->m_Pool : nullptr;
}
