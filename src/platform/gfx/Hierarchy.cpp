#include "platform/gfx/Hierarchy.h"

#include "core/CKQuaternion.h"
#include "platform/gfx/Frame.h"

#include <algorithm>

namespace gfx
{

Hierarchy::Hierarchy(std::span<const Node> a_aNodes)
    : m_aMatrices(a_aNodes.size()), m_Own(u32(a_aNodes.size())), m_aNodes(a_aNodes.begin(), a_aNodes.end())
{
    std::vector<i32> aOpen; // parents that have more children to come
    i32 parent = -1;
    for (i32 i = 0; i < i32(m_aNodes.size()); ++i)
    {
        m_ai32Parents.push_back(parent);
        if (m_aNodes[i].m_bPush)
            aOpen.push_back(parent);
        if (!m_aNodes[i].m_bPop)
        {
            parent = i;
        }
        else if (!aOpen.empty())
        {
            parent = aOpen.back();
            aOpen.pop_back();
        }
        else
        {
            parent = -1;
        }
    }
}

std::unique_ptr<Frame> Hierarchy::CreateFrame(std::span<const Node> a_aNodes)
{
    auto pFrame = std::make_unique<Frame>();
    pFrame->m_pHierarchy = std::make_unique<Hierarchy>(a_aNodes);
    pFrame->m_pHierarchy->m_pFrame = pFrame.get();
    return pFrame;
}

void Hierarchy::UpdateMatrices(const Interpolator& a_rPose)
{
    u32 first = a_rPose.m_ui32FirstNode;
    u32 end = std::min(first + u32(a_rPose.m_aPose.size()), GetNodeCount());
    for (u32 i = first; i < end; ++i)
    {
        const KeyFrame& rPose = a_rPose.m_aPose[i - first];
        CKMatrix own;
        UnitQuatToMatrix(rPose.rotation, own);
        SetMatrixPosition(own, rPose.translation);
        if (m_ai32Parents[i] < 0)
            m_aMatrices[i] = own;
        else
            MultiplyMatrices(m_aMatrices[i], own, m_aMatrices[m_ai32Parents[i]]);
    }
}

} // namespace gfx
