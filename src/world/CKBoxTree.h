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
    void Clear() { m_aNodes.clear(); }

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
        u32 m_ui32First = 0; // item, or the first of two nodes
        u32 m_ui32Count = 0; // 0: not a leaf
    };

    std::vector<Node> m_aNodes;
};

template <class Touches, class Found>
void CKBoxTree::Visit(Touches a_Touches, Found a_Found) const
{
    if (m_aNodes.empty() || !a_Touches(m_aNodes[0].m_Box))
        return;
    u32 stack[k_ui32MaxDepth];
    u32 depth = 0;
    const Node* pNode = &m_aNodes[0];
    for (;;)
    {
        if (pNode->m_ui32Count != 0)
            a_Found(pNode->m_ui32First, pNode->m_ui32First + pNode->m_ui32Count);
        else
        {
            const Node* pChild = &m_aNodes[pNode->m_ui32First];
            const bool second = a_Touches(pChild[1].m_Box);
            if (a_Touches(pChild[0].m_Box))
            {
                if (second)
                    stack[depth++] = pNode->m_ui32First + 1;
                pNode = pChild;
                continue;
            }
            if (second)
            {
                pNode = pChild + 1;
                continue;
            }
        }
        if (depth == 0)
            return;
        pNode = &m_aNodes[stack[--depth]];
    }
}
