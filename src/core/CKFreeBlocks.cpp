#include "core/CKFreeBlocks.h"

#include <utility>

CKFreeBlocks::Handle CKFreeBlocks::Add(u32 a_ui32Block, u32 a_ui32Size)
{
    if (m_FirstUnused == k_None)
    {
        m_FirstUnused = static_cast<Handle>(m_aNodes.size());
        m_aNodes.emplace_back();
    }
    const Handle handle = std::exchange(m_FirstUnused, m_aNodes[m_FirstUnused].m_Next);
    m_aNodes[handle] = {++m_ui64AddedCount, a_ui32Block, a_ui32Size};
    Link(handle);
    return handle;
}

void CKFreeBlocks::Resize(Handle a_Handle, u32 a_ui32Size)
{
    Unlink(a_Handle);
    Node& rNode = m_aNodes[a_Handle];
    rNode = {rNode.m_ui64Added, rNode.m_ui32Block, a_ui32Size};
    Link(a_Handle);
}

void CKFreeBlocks::Remove(Handle a_Handle)
{
    Unlink(a_Handle);
    m_aNodes[a_Handle].m_Next = std::exchange(m_FirstUnused, a_Handle);
}

CKFreeBlocks::Handle CKFreeBlocks::FindBestFit(u32 a_ui32Size) const
{
    const u32 bin = a_ui32Size < k_ui32BinCount ? FindFilledBin(a_ui32Size) : k_ui32BinCount;
    return bin < k_ui32BinCount ? m_aBins[bin] : FindLarge(a_ui32Size);
}

inline void CKFreeBlocks::Link(Handle a_Handle)
{
    const u32 bin = m_aNodes[a_Handle].m_ui32Size;
    if (bin >= k_ui32BinCount)
        m_aLarge.push_back(a_Handle);
    else if (m_aBins[bin] != k_None)
        m_aBins[bin] = Join(m_aBins[bin], a_Handle);
    else
    {
        m_aBins[bin] = a_Handle;
        MarkFilled(bin);
    }
}

// The youngest of its children takes its place.
inline void CKFreeBlocks::Unlink(Handle a_Handle)
{
    const Node& rNode = m_aNodes[a_Handle];
    const u32 bin = rNode.m_ui32Size;
    if (bin >= k_ui32BinCount)
    {
        std::erase(m_aLarge, a_Handle);
        return;
    }

    Handle heir = rNode.m_Next;
    if (rNode.m_FirstChild != k_None)
    {
        heir = JoinSiblings(rNode.m_FirstChild);
        m_aNodes[heir].m_Next = rNode.m_Next;
        m_aNodes[rNode.m_Next].m_Before = heir;
    }
    m_aNodes[heir].m_Before = rNode.m_Before;

    if (rNode.m_Before != k_None)
    {
        Node& rBefore = m_aNodes[rNode.m_Before];
        (rBefore.m_FirstChild == a_Handle ? rBefore.m_FirstChild : rBefore.m_Next) = heir;
        return;
    }
    m_aBins[bin] = heir;
    if (heir == k_None)
        MarkEmpty(bin);
}

// The older of two trees becomes the first child of the younger, which is returned.
inline CKFreeBlocks::Handle CKFreeBlocks::Join(Handle a_First, Handle a_Second)
{
    const bool bFirstIsOlder = m_aNodes[a_First].m_ui64Added < m_aNodes[a_Second].m_ui64Added;
    const Handle parent = bFirstIsOlder ? a_Second : a_First;
    const Handle child = bFirstIsOlder ? a_First : a_Second;
    const Handle sibling = std::exchange(m_aNodes[parent].m_FirstChild, child);
    m_aNodes[child].m_Before = parent;
    m_aNodes[child].m_Next = sibling;
    m_aNodes[sibling].m_Before = child;
    return parent;
}

// In pairs first, then the pairs from the last to the first: that keeps the trees from growing wide.
CKFreeBlocks::Handle CKFreeBlocks::JoinSiblings(Handle a_First)
{
    Handle pairs = k_None;
    for (Handle rest = a_First; rest != k_None;)
    {
        Handle pair = std::exchange(rest, m_aNodes[rest].m_Next);
        if (rest != k_None)
            pair = Join(pair, std::exchange(rest, m_aNodes[rest].m_Next));
        m_aNodes[pair].m_Next = std::exchange(pairs, pair);
    }
    Handle root = std::exchange(pairs, m_aNodes[pairs].m_Next);
    while (pairs != k_None)
        root = Join(root, std::exchange(pairs, m_aNodes[pairs].m_Next));
    return root;
}

inline void CKFreeBlocks::MarkFilled(u32 a_ui32Bin)
{
    const u32 word = a_ui32Bin / k_ui32WordBits;
    m_aFilledBins[word] |= u64(1) << a_ui32Bin % k_ui32WordBits;
    m_aFilledWords[word / k_ui32WordBits] |= u64(1) << word % k_ui32WordBits;
}

inline void CKFreeBlocks::MarkEmpty(u32 a_ui32Bin)
{
    const u32 word = a_ui32Bin / k_ui32WordBits;
    m_aFilledBins[word] &= ~(u64(1) << a_ui32Bin % k_ui32WordBits);
    m_aFilledWords[word / k_ui32WordBits] &= ~(u64(m_aFilledBins[word] == 0) << word % k_ui32WordBits);
}

inline u32 CKFreeBlocks::FindFilledBin(u32 a_ui32From) const
{
    u32 word = a_ui32From / k_ui32WordBits;
    if (const u64 bins = m_aFilledBins[word] >> a_ui32From % k_ui32WordBits)
        return a_ui32From + std::countr_zero(bins);

    for (++word; word < m_aFilledBins.size(); word += k_ui32WordBits - word % k_ui32WordBits)
        if (const u64 words = m_aFilledWords[word / k_ui32WordBits] >> word % k_ui32WordBits)
        {
            word += std::countr_zero(words);
            return word * k_ui32WordBits + std::countr_zero(m_aFilledBins[word]);
        }
    return k_ui32BinCount;
}

CKFreeBlocks::Handle CKFreeBlocks::FindLarge(u32 a_ui32Size) const
{
    Handle best = k_None;
    for (const Handle handle : m_aLarge)
    {
        const Node& rNode = m_aNodes[handle];
        const Node& rBest = m_aNodes[best];
        const bool bBetter = best == k_None || rNode.m_ui32Size < rBest.m_ui32Size ||
                             (rNode.m_ui32Size == rBest.m_ui32Size && rNode.m_ui64Added > rBest.m_ui64Added);
        if (rNode.m_ui32Size >= a_ui32Size && bBetter)
            best = handle;
    }
    return best;
}
