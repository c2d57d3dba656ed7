#pragma once

// A grid of cells at its place in the world. Heights play no part here; points that are moved keep theirs.

#include "world/CKPFCellGrid.h"

#include <optional>

class CKPFArea
{
public:
    void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_fOriginX, m_fOriginZ, m_Grid); }

    // Cut towards zero, and maybe outside the grid.
    CKPFCell WorldToCell(const CKVector3& a_vPoint) const;
    CKPFCell GetNearestCell(const CKVector3& a_vPoint) const; // of the grid
    CKVector3 GetCellCentre(CKPFCell a_Cell, f32 a_fHeight = 0.0f) const;
    // Calls the function with every cell of the grid that the box touches.
    template <class Function>
    void ForCells(const CKBox& a_rBox, Function a_Function) const;

    // No closed cell lies within half the agent's width. Without a width, blocked cells don't count either: whoever
    // finds the cell under him blocked can walk off it.
    bool IsWalkable(const CKVector3& a_vPoint, const CKPFPassability& a_rAgent) const;
    // The way keeps the agent's distance from closed cells. Whoever starts too near to one may go away from it.
    bool IsWalkFree(const CKVector3& a_vFrom, const CKVector3& a_vTo, const CKPFPassability& a_rAgent) const;

    // By the shortest way. These three look no farther than a hundred cells.
    bool MoveToWalkable(CKVector3& a_rvPoint, const CKPFPassability& a_rAgent) const;
    std::optional<CKPFCell> FindNearestOpenCell(const CKVector3& a_vPoint, const CKPFPassability& a_rAgent) const;
    // By the grid's costs: the point itself on an open cell, otherwise a cell's centre.
    bool FindNearestWalkableCell(const CKVector3& a_vPoint, CKVector3& a_rvFound) const;

    // Block cells or free them. A rectangle takes those that it covers by more than a hair, and at least one.
    void MarkCellsInRectangle(const CKVector3& a_vA, const CKVector3& a_vB, bool a_bOn);
    void MarkCellsInCircle(const CKVector3& a_vCentre, f32 a_fRadius, bool a_bOn);

    f32 m_fOriginX = 0.0f; // of the first cell's corner
    f32 m_fOriginZ = 0.0f;
    CKPFCellGrid m_Grid;

private:
    bool Touches(const CKBox& a_rBox) const;
    CKBox GetCellBox(CKPFCell a_Cell) const;
    CKVector3 ClampIntoCell(CKVector3 a_vPoint, CKPFCell a_Cell, const CKPFPassability& a_rAgent) const;
    // The function answers the point that a cell offers, if any.
    template <class Function>
    std::optional<CKVector3> FindNearest(const CKVector3& a_vPoint, Function a_GetOffer) const;
};

template <class Function>
void CKPFArea::ForCells(const CKBox& a_rBox, Function a_Function) const
{
    if (!Touches(a_rBox))
        return;
    const CKPFCell first = GetNearestCell(a_rBox.minimum);
    const CKPFCell last = GetNearestCell(a_rBox.maximum);
    for (i32 row = first.m_i32Row; row <= last.m_i32Row; ++row)
        for (i32 column = first.m_i32Column; column <= last.m_i32Column; ++column)
            a_Function(CKPFCell{column, row});
}
