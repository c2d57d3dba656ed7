#include "world/CKBoxTree.h"

#include "core/CKGeometry.h"

#include <algorithm>
#include <numeric>

std::vector<u32> CKBoxTree::Build(std::span<const CKBox> a_aBoxes)
{
    std::vector<u32> order(a_aBoxes.size());
    std::iota(order.begin(), order.end(), 0);
    m_aNodes.clear();
    if (order.empty())
        return order;

    struct Work
    {
        u32 node;
        u32 first;
        u32 end;
    };
    std::vector<Work> open = {{0, 0, u32(order.size())}};
    m_aNodes.emplace_back();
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
        m_aNodes[work.node].m_Box = bounds;
        if (work.end - work.first <= k_ui32LeafSize)
        {
            m_aNodes[work.node].m_ui32First = work.first;
            m_aNodes[work.node].m_ui32Count = work.end - work.first;
            continue;
        }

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
        const u32 child = u32(m_aNodes.size());
        m_aNodes[work.node].m_ui32First = child;
        m_aNodes.resize(child + 2);
        open.push_back({child, work.first, middle});
        open.push_back({child + 1, middle, work.end});
    }
    return order;
}
