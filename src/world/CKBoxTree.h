#pragma once

// Finds the few among many boxes that a query touches. The items stand with their owner, in the tree's order.

#include "core/CKMath.h"

#include <span>
#include <vector>

class CKBoxTree
{
public:
    // Answers the order: the item that comes first, and so on.
    std::vector<u32> Build(std::span<const CKBox> a_aBoxes);

    // Asks about ever smaller boxes (bool Touches(const CKBox&)) and hands over the items of those that are touched,
    // as ranges: Found(first, end).
    template <class Touches, class Found>
    void Visit(Touches a_Touches, Found a_Found) const;

private:
    static constexpr u32 k_ui32LeafSize = 4;
    static constexpr u32 k_ui32MaxDepth = 32; // every level halves the items

    struct Node
    {
        CKBox m_Box;
        u32 m_ui32First = 0; // item, or the pair below
        u32 m_ui32Count = 0; // 0: not a leaf
    };
    struct alignas(64) Pair // in one line of the processor's cache
    {
        Node m_aNodes[2];
    };

    Node m_Root;
    std::vector<Pair> m_aPairs;
};

template <class Touches, class Found>
void CKBoxTree::Visit(Touches a_Touches, Found a_Found) const
{
    if ((m_Root.m_ui32Count == 0 && m_aPairs.empty()) || !a_Touches(m_Root.m_Box))
        return;
    const Node* stack[k_ui32MaxDepth];
    u32 depth = 0;
    for (const Node* pNode = &m_Root; pNode; pNode = depth != 0 ? stack[--depth] : nullptr)
    {
        while (pNode->m_ui32Count == 0)
        {
            const Pair& pair = m_aPairs[pNode->m_ui32First];
            const bool bFirst = a_Touches(pair.m_aNodes[0].m_Box);
            if (a_Touches(pair.m_aNodes[1].m_Box))
            {
                if (bFirst)
                    stack[depth++] = &pair.m_aNodes[1];
                else
                {
                    pNode = &pair.m_aNodes[1];
                    continue;
                }
            }
            else if (!bFirst)
                break;
            pNode = &pair.m_aNodes[0];
        }
        if (pNode->m_ui32Count != 0)
            a_Found(pNode->m_ui32First, pNode->m_ui32First + pNode->m_ui32Count);
    }
}
