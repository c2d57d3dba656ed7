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
    explicit PathMap(CKLevelDraft& a_rLevel);

    // From the lowest floor to the ceiling, grown to whole cells. Areas may touch but not overlap. Answers the node.
    u16 AddArea(const CKVector3& a_vLow, const CKVector3& a_vHigh);

    // Every cell, of all areas or of one, for whose centre the function answers true.
    template <class Function>
    void CloseWhere(Function a_IsInTheWay, u8 a_ui8Kinds = CKPFPassability::k_Kinds)
    {
        for (CKPFGraphNode* pNode : m_rGraph.m_apNodes)
            CloseWhereIn(*pNode, a_IsInTheWay, a_ui8Kinds);
    }
    template <class Function>
    void CloseWhereIn(u16 a_ui16Area, Function a_IsInTheWay)
    {
        CloseWhereIn(*m_rGraph.m_apNodes.at(a_ui16Area), a_IsInTheWay, CKPFPassability::k_Kinds);
    }
    // Groups of fewer cells that nobody walks out of: whoever leapt there would stay.
    void CloseIslands(u16 a_ui16Area, std::size_t a_FewestCells);
    // These close what the obstacle reaches into, whatever its height. The heading is in degrees, as for scenery.
    void AddBlock(const CKVector3& a_vCentre, f32 a_fWidth, f32 a_fDepth, f32 a_fHeading = 0.0f);
    void AddPost(const CKVector3& a_vCentre, f32 a_fRadius);

    // Wherever the two face each other: across their common border for a walk, across a gap for a jump. If one stands
    // in the other, the jump begins up to a run-up away from it.
    CKPFGraphTransition* Join(u16 a_ui16A, u16 a_ui16B, u8 a_ui8Moves = CKPFPassability::k_Walk, f32 a_fRunUp = 0.0f);

private:
    static constexpr f32 k_fReach = 0.45f; // from a cell's centre: an obstacle that only grazes it leaves it open

    template <class Function>
    static void CloseWhereIn(CKPFGraphNode& a_rNode, Function a_IsInTheWay, u8 a_ui8Kinds)
    {
        a_rNode.m_Area.ForCells(a_rNode.m_Box,
                                [&](CKPFCell a_Cell)
                                {
                                    if (a_IsInTheWay(a_rNode.GetCellCentre(a_Cell)))
                                        a_rNode.m_Area.m_Grid.CloseCell(a_Cell, a_ui8Kinds);
                                });
    }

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
