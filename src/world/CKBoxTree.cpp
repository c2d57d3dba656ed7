#include "world/CKBoxTree.h"

#include "core/CKGeometry.h"

#include <algorithm>
#include <numeric>

std::vector<u32> CKBoxTree::Build(std::span<const CKBox> a_aBoxes)
{
    std::vector<u32> order(a_aBoxes.size());
    std::iota(order.begin(), order.end(), 0);
    m_aPairs.clear();
    m_Root = Node();
    if (order.empty())
        return order;

    struct Work
    {
        u32 pair; // in whose half the node lies; none for the root
        u32 half;
        u32 first;
        u32 end;
    };
    constexpr u32 k_ui32Root = 0xFFFFFFFF;
    std::vector<Work> open = {{k_ui32Root, 0, 0, u32(order.size())}};
    while (!open.empty())
    {
        const Work work = open.back();
        open.pop_back();
        CKBox bounds;
        CKBox centres; // doubled
        for (u32 i = work.first; i < work.end; ++i)
        {
            const CKBox& box = a_aBoxes[order[i]];
            const CKVector3 corners[] = {box.minimum, box.maximum};
            const CKVector3 centre = box.minimum + box.maximum;
            GrowBoxByPoints(bounds, corners, 2);
            GrowBoxByPoints(centres, &centre, 1);
        }
        Node& rNode = work.pair == k_ui32Root ? m_Root : m_aPairs[work.pair].m_aNodes[work.half];
        rNode = {bounds, work.first, work.end - work.first};
        if (rNode.m_ui32Count <= k_ui32LeafSize)
            continue;

        // Halves, across the longest side.
        const CKVector3 size = centres.maximum - centres.minimum;
        f32 CKVector3::*pAxis = size.x >= size.y && size.x >= size.z ? &CKVector3::x
                                : size.z >= size.y                   ? &CKVector3::z
                                                                     : &CKVector3::y;
        const u32 middle = (work.first + work.end) / 2;
        std::nth_element(order.begin() + work.first, order.begin() + middle, order.begin() + work.end,
                         [&](u32 a_ui32A, u32 a_ui32B)
                         {
                             const CKBox& a = a_aBoxes[a_ui32A];
                             const CKBox& b = a_aBoxes[a_ui32B];
                             return a.minimum.*pAxis + a.maximum.*pAxis < b.minimum.*pAxis + b.maximum.*pAxis;
                         });
        const u32 pair = u32(m_aPairs.size());
        rNode.m_ui32First = pair;
        rNode.m_ui32Count = 0;
        m_aPairs.emplace_back();
        open.push_back({pair, 1, middle, work.end});
        open.push_back({pair, 0, work.first, middle});
    }
    return order;
}
