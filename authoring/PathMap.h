#pragma once

// The path graph of a level, for the sample world and the tests: areas first, then what stands in them and what joins
// them. Several maps may add to one level. Cells are a metre wide.

#include "authoring/CKLevelDraft.h"
#include "core/CKShapes.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>

class PathMap
{
public:
    explicit PathMap(CKLevelDraft& a_rLevel) : m_rLevel(a_rLevel), m_rGraph(*a_rLevel.GetService<CKSrvPathFinding>())
    {
        CKPFCellGrid::SetCellSize(m_rGraph.m_fCellSize);
    }

    // From the lowest floor to the ceiling, grown to whole cells. Areas may touch but not overlap. Answers the node.
    u16 AddArea(const CKVector3& a_vLow, const CKVector3& a_vHigh)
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

    // Every cell, of all areas, for whose centre the function answers true.
    template <class Function>
    void CloseWhere(Function a_IsInTheWay, u8 a_ui8Kinds = CKPFPassability::k_Kinds)
    {
        for (CKPFGraphNode* pNode : m_rGraph.m_apNodes)
            pNode->m_Area.ForCells(pNode->m_Box,
                                   [&](CKPFCell a_Cell)
                                   {
                                       if (a_IsInTheWay(pNode->GetCellCentre(a_Cell)))
                                           pNode->m_Area.m_Grid.CloseCell(a_Cell, a_ui8Kinds);
                                   });
    }
    // These close what the obstacle reaches into, whatever its height. The heading is in degrees, as for scenery.
    void AddBlock(const CKVector3& a_vCentre, f32 a_fWidth, f32 a_fDepth, f32 a_fHeading = 0.0f)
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
    void AddPost(const CKVector3& a_vCentre, f32 a_fRadius)
    {
        CloseWhere([&](const CKVector3& a_vCell)
                   { return IsWithinDistanceXZ(a_vCell, a_vCentre, a_fRadius + k_fReach); });
    }

    // Wherever the two face each other: across their common border for a walk, across a gap for a jump.
    CKPFGraphTransition* Join(u16 a_ui16A, u16 a_ui16B, u8 a_ui8Moves = CKPFPassability::k_Walk)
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
            rBox.minimum.*pAxis = low < high ? low : high - k_fDepth;
            rBox.maximum.*pAxis = low < high ? high : low + k_fDepth;
        }
        rBox.minimum.y = std::min(a.minimum.y, b.minimum.y);
        rBox.maximum.y = std::max(a.maximum.y, b.maximum.y);
        pTransition->m_ui16NodeA = a_ui16A;
        pTransition->m_ui16NodeB = a_ui16B;
        pTransition->m_Passability.SetMoves(a_ui8Moves);
        pTransition->m_Passability.m_fWidth = k_fWidestAgent;
        return pTransition;
    }

private:
    static constexpr f32 k_fReach = 0.45f; // from a cell's centre: an obstacle that only grazes it leaves it open

    template <class T>
    T* Add(std::vector<T*>& a_rapList)
    {
        T* pElement = a_rapList.emplace_back(m_rLevel.New<T>());
        pElement->AfterLoad(CKLoadContext::Level);
        return pElement;
    }

    CKLevelDraft& m_rLevel;
    CKSrvPathFinding& m_rGraph;
};
