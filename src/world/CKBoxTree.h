#pragma once

// Finds the few among many boxes that a query touches. The items stand with their owner, in the tree's order.

#include "core/CKMath.h"

#include <span>
#include <vector>

class CKBoxTree
{
public:
    // Gives the order: the index of the box that comes first, and so on.
    void Build(std::span<const CKBox> a_aBoxes, std::vector<u32>& a_raOrder);

    // Asks about ever smaller boxes (bool Touches(const CKBox&)) and hands over the few items in each of the smallest
    // that are touched: Found(place in the order).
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

    Node BuildNode(std::span<const CKBox> a_aBoxes, std::span<u32> a_aItems, u32 a_ui32First);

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
        for (u32 i = 0; i < pNode->m_ui32Count; ++i)
            a_Found(pNode->m_ui32First + i);
    }
}
