#include "authoring/PathMap.h"

PathMap::PathMap(CKLevelDraft& a_rLevel) : m_rLevel(a_rLevel), m_rGraph(*a_rLevel.GetService<CKSrvPathFinding>())
{
    CKPFCellGrid::SetCellSize(m_rGraph.m_fCellSize);
}

u16 PathMap::AddArea(const CKVector3& a_vLow, const CKVector3& a_vHigh)
{
    auto* pNode = Add(m_rGraph.m_apNodes);
    auto& [rvHigh, rvLow] = pNode->m_Box;
    rvLow = {std::floor(a_vLow.x), a_vLow.y - CKPFGraphNode::k_fBelowFloor, std::floor(a_vLow.z)};
    rvHigh = {std::ceil(a_vHigh.x), a_vHigh.y, std::ceil(a_vHigh.z)};
    pNode->m_Area.m_fOriginX = rvLow.x;
    pNode->m_Area.m_fOriginZ = rvLow.z;
    pNode->m_Area.m_Grid.Resize(u16(rvHigh.x - rvLow.x), u16(rvHigh.z - rvLow.z));
    return u16(m_rGraph.m_apNodes.size() - 1);
}

void PathMap::AddBlock(const CKVector3& a_vCentre, f32 a_fWidth, f32 a_fDepth, f32 a_fHeading)
{
    CKMatrix frame;
    SetMatrixRotation(frame, {0.0f, 1.0f, 0.0f}, a_fHeading);
    const f32 margin = k_fReach * (std::abs(frame.at.x) + std::abs(frame.at.z));
    CloseWhere(
        [&](const CKVector3& a_vCell)
        {
            const CKVector3 vLocal = InverseRotateVector(frame, a_vCell - a_vCentre);
            return std::abs(vLocal.x) < a_fWidth * 0.5f + margin && std::abs(vLocal.z) < a_fDepth * 0.5f + margin;
        });
}

void PathMap::CloseIslands(u16 a_ui16Area, std::size_t a_FewestCells)
{
    CKPFGraphNode& rNode = *m_rGraph.m_apNodes.at(a_ui16Area);
    CKPFCellGrid& rGrid = rNode.m_Area.m_Grid;
    CKPFPassability walker;
    walker.m_ui32Flags = CKPFPassability::k_Kinds;
    std::vector<bool> abSeen(rGrid.GetCellCount());
    rNode.m_Area.ForCells(
        rNode.m_Box,
        [&](CKPFCell a_Cell)
        {
            std::vector<CKPFCell> aGroup;
            const auto reach = [&](CKPFCell a_To)
            {
                if (!abSeen[rGrid.GetIndex(a_To)])
                    aGroup.push_back(a_To);
                abSeen[rGrid.GetIndex(a_To)] = true;
            };
            if (rGrid.IsOpen(a_Cell, walker))
                reach(a_Cell);
            for (std::size_t i = 0; i < aGroup.size(); ++i)
                for (i32 side = 0; side < 9; ++side)
                    if (const CKPFCell to = {aGroup[i].m_i32Column + side % 3 - 1, aGroup[i].m_i32Row + side / 3 - 1};
                        rGrid.CanStep(aGroup[i], to, walker))
                        reach(to);
            if (aGroup.size() < a_FewestCells)
                for (const CKPFCell cell : aGroup)
                    rGrid.CloseCell(cell, CKPFPassability::k_Kinds);
        });
}

void PathMap::AddPost(const CKVector3& a_vCentre, f32 a_fRadius)
{
    CloseWhere([&](const CKVector3& a_vCell) { return IsWithinDistanceXZ(a_vCell, a_vCentre, a_fRadius + k_fReach); });
}

CKPFGraphTransition* PathMap::Join(u16 a_ui16A, u16 a_ui16B, u8 a_ui8Moves, f32 a_fRunUp)
{
    constexpr f32 k_fDepth = 1.5f; // into either node
    constexpr f32 k_fWidestAgent = 0.5f;
    const CKBox& a = m_rGraph.m_apNodes.at(a_ui16A)->m_Box;
    const CKBox& b = m_rGraph.m_apNodes.at(a_ui16B)->m_Box;
    auto* pTransition = Add(m_rGraph.m_apTransitions);
    CKBox& rBox = pTransition->m_Box;
    for (f32 CKVector3::*pAxis : {&CKVector3::x, &CKVector3::z})
    {
        const f32 low = std::max(a.minimum.*pAxis, b.minimum.*pAxis);
        const f32 high = std::min(a.maximum.*pAxis, b.maximum.*pAxis);
        rBox.minimum.*pAxis = (low < high ? low : high - k_fDepth) - a_fRunUp;
        rBox.maximum.*pAxis = (low < high ? high : low + k_fDepth) + a_fRunUp;
    }
    rBox.minimum.y = std::min(a.minimum.y, b.minimum.y);
    rBox.maximum.y = std::max(a.maximum.y, b.maximum.y);
    pTransition->m_ui16NodeA = a_ui16A;
    pTransition->m_ui16NodeB = a_ui16B;
    pTransition->m_Passability.SetMoves(a_ui8Moves);
    pTransition->m_Passability.m_fWidth = k_fWidestAgent;
    return pTransition;
}
