#pragma once

// The free blocks of a heap, found by size without a search. Of those that fit, the smallest is chosen, and of equal
// ones the one that was added last.
//
// Every size has a bin of its own, with a bit that tells whether it holds anything; a bin is a pairing heap by age.
// Only the very large blocks, of which a region can't hold many, share a list.

#include "core/CKTypes.h"

#include <array>
#include <vector>

class CKFreeBlocks
{
public:
    using Handle = u32;
    static constexpr Handle k_None = 0;

    // Sizes count in the heap's units; what a block's number means is the heap's business.
    Handle Add(u32 a_ui32Block, u32 a_ui32Size);
    void Resize(Handle a_Handle, u32 a_ui32Size); // the block keeps its age
    void Remove(Handle a_Handle);

    Handle FindBestFit(u32 a_ui32Size) const;
    u32 GetBlock(Handle a_Handle) const { return m_aNodes[a_Handle].m_ui32Block; }

private:
    static constexpr u32 k_ui32WordBits = 64;
    static constexpr u32 k_ui32BinCount = 4 * k_ui32WordBits * k_ui32WordBits;

    struct Node
    {
        u64 m_ui64Added = 0;
        u32 m_ui32Block = 0;
        u32 m_ui32Size = 0;
        Handle m_FirstChild = k_None; // children are older than their parent
        Handle m_Next = k_None;       // sibling, or the next unused node
        Handle m_Before = k_None;     // the sibling before it, the parent of a first child, none for a root
    };

    void Link(Handle a_Handle);
    void Unlink(Handle a_Handle);
    Handle Join(Handle a_First, Handle a_Second);
    Handle JoinSiblings(Handle a_First);

    void MarkFilled(u32 a_ui32Bin);
    void MarkEmpty(u32 a_ui32Bin);
    u32 FindFilledBin(u32 a_ui32From) const; // k_ui32BinCount when there is none
    Handle FindLarge(u32 a_ui32Size) const;

    std::vector<Node> m_aNodes = std::vector<Node>(1); // k_None has a node too, which may be written to
    Handle m_FirstUnused = k_None;
    u64 m_ui64AddedCount = 0;
    std::vector<Handle> m_aLarge;
    std::array<u64, k_ui32BinCount / k_ui32WordBits / k_ui32WordBits> m_aFilledWords{};
    std::array<u64, k_ui32BinCount / k_ui32WordBits> m_aFilledBins{};
    std::array<Handle, k_ui32BinCount> m_aBins{};
};
