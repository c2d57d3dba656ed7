#include "world/CKBoxTree.h"

#include "core/CKShapes.h"

#include <algorithm>
#include <numeric>

void CKBoxTree::Build(std::span<const CKBox> a_aBoxes, std::vector<u32>& a_raOrder)
{
    a_raOrder.resize(a_aBoxes.size());
    std::iota(a_raOrder.begin(), a_raOrder.end(), 0);
    m_aPairs.clear();
    m_Root = BuildNode(a_aBoxes, a_raOrder, 0);
}

CKBoxTree::Node CKBoxTree::BuildNode(std::span<const CKBox> a_aBoxes, std::span<u32> a_aItems, u32 a_ui32First)
{
    const auto getCentre = [&](u32 a_ui32Item) { return a_aBoxes[a_ui32Item].minimum + a_aBoxes[a_ui32Item].maximum; };
    CKBox bounds;
    CKBox centres; // doubled
    for (u32 item : a_aItems)
    {
        const CKVector3 corners[] = {a_aBoxes[item].minimum, a_aBoxes[item].maximum};
        const CKVector3 vCentre = getCentre(item);
        GrowBoxByPoints(bounds, corners, 2);
        GrowBoxByPoints(centres, &vCentre, 1);
    }
    const u32 count = u32(a_aItems.size());
    if (count <= k_ui32LeafSize)
        return {bounds, a_ui32First, count};

    // Halves, across the longest side.
    const CKVector3 size = centres.maximum - centres.minimum;
    f32 CKVector3::*pAxis = size.x >= size.y && size.x >= size.z ? &CKVector3::x
                            : size.z >= size.y                   ? &CKVector3::z
                                                                 : &CKVector3::y;
    const u32 half = count / 2;
    std::ranges::nth_element(a_aItems, a_aItems.begin() + half, {},
                             [&](u32 a_ui32Item) { return getCentre(a_ui32Item).*pAxis; });
    const u32 pair = u32(m_aPairs.size());
    m_aPairs.emplace_back();
    const Node first = BuildNode(a_aBoxes, a_aItems.first(half), a_ui32First);
    const Node second = BuildNode(a_aBoxes, a_aItems.subspan(half), a_ui32First + half);
    m_aPairs[pair] = {{first, second}};
    return {bounds, pair, 0};
}
