#pragma once

// The free blocks of a heap, found by size without a search. Of those that fit, the smallest is chosen, and of equal
// ones the one that was added last.
//
// Every size has a bin of its own, with a bit that tells whether it holds anything; a bin is a pairing heap by age.
// Only the very large blocks, of which a region can't hold many, share a list.

#include "core/CKBitArray.h"

#include <bit>
#include <utility>
#include <vector>

class CKFreeBlocks
{
public:
    using Handle = u32;
    static constexpr Handle k_None = 0;
    static constexpr u32 k_ui32NoBlock = 0xFFFFFFFF;

    // Sizes count in the heap's units; what a block's number means is the heap's business.
    Handle Add(u32 a_ui32Block, u32 a_ui32Size);
    u32 TakeBestFit(u32 a_ui32Size);              // k_ui32NoBlock when none is large enough
    void Resize(Handle a_Handle, u32 a_ui32Size); // the block keeps its age
    void Remove(Handle a_Handle);

private:
    static constexpr u32 k_ui32BinCount = 16384;
    static constexpr u32 k_ui32GroupSize = CKBitArray<k_ui32BinCount>::k_ui32WordBits;
    static constexpr u32 k_ui32GroupCount = k_ui32BinCount / k_ui32GroupSize;

    struct Node
    {
        u64 m_ui64Added = 0;
        u32 m_ui32Block = 0;
        u32 m_ui32Size = 0;
        Handle m_FirstChild = k_None; // children are older than their parent
        Handle m_Next = k_None;       // sibling, or the next unused node
        Handle m_Before = k_None;     // the sibling before it, or the parent of a first child; a root's is not read
    };

    Handle NewNode();
    void DeleteNode(Handle a_Handle) { m_aNodes[a_Handle].m_Next = std::exchange(m_FirstUnused, a_Handle); }
    void AddUnusedNode();

    void Link(Handle a_Handle);
    void Unlink(Handle a_Handle);
    void SetRoot(u32 a_ui32Bin, Handle a_Root);
    void UnlinkRoot(u32 a_ui32Bin);
    Handle Join(Handle a_First, Handle a_Second);
    Handle JoinSiblings(Handle a_First);

    u32 FindFilledBin(u32 a_ui32From); // k_ui32BinCount when there is none
    u32 FindFilledBinInGroups(u32 a_ui32FirstGroup);
    u32 TakeLarge(u32 a_ui32Size);

    std::vector<Node> m_aNodes = std::vector<Node>(1); // k_None has a node too, whose m_Before may be written to
    Handle m_FirstUnused = k_None;
    u64 m_ui64AddedCount = 0;
    std::vector<Handle> m_aLarge;
    CKBitArray<k_ui32GroupCount> m_FilledGroups; // an emptied group keeps its bit until a search comes by
    CKBitArray<k_ui32BinCount> m_FilledBins;
    std::array<Handle, k_ui32BinCount> m_aBins{};
};

// What follows is the path of nearly every allocation and release.

inline CKFreeBlocks::Handle CKFreeBlocks::Add(u32 a_ui32Block, u32 a_ui32Size)
{
    const Handle handle = NewNode();
    Node& rNode = m_aNodes[handle];
    rNode = {++m_ui64AddedCount, a_ui32Block, a_ui32Size};
    if (a_ui32Size < k_ui32BinCount) // the youngest of all is its bin's new root
    {
        rNode.m_FirstChild = m_aBins[a_ui32Size];
        m_aNodes[rNode.m_FirstChild].m_Before = handle;
        SetRoot(a_ui32Size, handle);
    }
    else
        Link(handle);
    return handle;
}

inline u32 CKFreeBlocks::TakeBestFit(u32 a_ui32Size)
{
    const u32 bin = FindFilledBin(a_ui32Size);
    if (bin == k_ui32BinCount)
        return TakeLarge(a_ui32Size);
    const Handle youngest = m_aBins[bin];
    UnlinkRoot(bin);
    DeleteNode(youngest);
    return m_aNodes[youngest].m_ui32Block;
}

inline CKFreeBlocks::Handle CKFreeBlocks::NewNode()
{
    if (m_FirstUnused == k_None)
        AddUnusedNode();
    return std::exchange(m_FirstUnused, m_aNodes[m_FirstUnused].m_Next);
}

inline void CKFreeBlocks::SetRoot(u32 a_ui32Bin, Handle a_Root)
{
    m_aBins[a_ui32Bin] = a_Root;
    m_FilledBins.Set(a_ui32Bin);
    m_FilledGroups.Set(a_ui32Bin / k_ui32GroupSize);
}

// The youngest of its children takes its place. Mostly there is one at the most.
inline void CKFreeBlocks::UnlinkRoot(u32 a_ui32Bin)
{
    Handle heir = m_aNodes[m_aBins[a_ui32Bin]].m_FirstChild;
    if (m_aNodes[heir].m_Next != k_None)
        heir = JoinSiblings(heir);
    m_aBins[a_ui32Bin] = heir;
    m_FilledBins.ClearIf(a_ui32Bin, heir == k_None);
}

inline u32 CKFreeBlocks::FindFilledBin(u32 a_ui32From)
{
    if (a_ui32From >= k_ui32BinCount)
        return k_ui32BinCount;
    const u64 bins = m_FilledBins.GetRestOfWord(a_ui32From);
    return bins != 0 ? a_ui32From + std::countr_zero(bins) : FindFilledBinInGroups(a_ui32From / k_ui32GroupSize + 1);
}
