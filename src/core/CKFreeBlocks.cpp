#include "core/CKFreeBlocks.h"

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
    DeleteNode(a_Handle);
}

void CKFreeBlocks::AddUnusedNode()
{
    m_FirstUnused = static_cast<Handle>(m_aNodes.size());
    m_aNodes.emplace_back();
}

void CKFreeBlocks::Link(Handle a_Handle)
{
    const u32 bin = m_aNodes[a_Handle].m_ui32Size;
    if (bin >= k_ui32BinCount)
        m_aLarge.push_back(a_Handle);
    else
        SetRoot(bin, m_aBins[bin] != k_None ? Join(m_aBins[bin], a_Handle) : a_Handle);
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
    if (m_aBins[bin] == a_Handle)
    {
        UnlinkRoot(bin);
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
    Node& rBefore = m_aNodes[rNode.m_Before];
    (rBefore.m_FirstChild == a_Handle ? rBefore.m_FirstChild : rBefore.m_Next) = heir;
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
    m_aNodes[root].m_Next = k_None;
    return root;
}

u32 CKFreeBlocks::FindFilledBinInGroups(u32 a_ui32FirstGroup)
{
    for (u32 group = a_ui32FirstGroup; group < k_ui32GroupCount;)
    {
        const u64 groups = m_FilledGroups.GetRestOfWord(group);
        if (groups == 0)
        {
            group += k_ui32GroupSize - group % k_ui32GroupSize;
            continue;
        }
        group += std::countr_zero(groups);
        if (const u64 bins = m_FilledBins.GetRestOfWord(group * k_ui32GroupSize))
            return group * k_ui32GroupSize + std::countr_zero(bins);
        m_FilledGroups.Clear(group);
    }
    return k_ui32BinCount;
}

u32 CKFreeBlocks::TakeLarge(u32 a_ui32Size)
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
    if (best == k_None)
        return k_ui32NoBlock;
    Remove(best);
    return m_aNodes[best].m_ui32Block;
}
