#include "render/HierarchyIo.h"

namespace
{
constexpr u32 k_ui32HierarchyChunk = 0x0E;
constexpr u8 k_ui8Pop = 1;
constexpr u8 k_ui8Push = 2;

void TransferNode(CKBodyIo& a_rIo, gfx::Hierarchy::Node& a_rNode)
{
    u8 flags = (a_rNode.m_bPop ? k_ui8Pop : 0) | (a_rNode.m_bPush ? k_ui8Push : 0);
    a_rIo.Fields(a_rNode.m_i32Id, flags);
    a_rNode.m_bPop = flags & k_ui8Pop;
    a_rNode.m_bPush = flags & k_ui8Push;
}

} // namespace

void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::Frame>& a_rpSkeleton)
{
    std::vector<gfx::Hierarchy::Node> aNodes;
    if (a_rIo.IsReading())
        a_rpSkeleton.reset();
    else if (!a_rpSkeleton || !a_rpSkeleton->m_pHierarchy)
        return;
    else
        aNodes = a_rpSkeleton->m_pHierarchy->GetNodes();
    bool present =
        a_rIo.Chunk(k_ui32HierarchyChunk, [&aNodes](CKBodyIo& r) { r.CountedRecords<u16>(aNodes, TransferNode); });
    if (a_rIo.IsReading() && present && !aNodes.empty())
        a_rpSkeleton = gfx::Hierarchy::CreateFrame(aNodes);
}
