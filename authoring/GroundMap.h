#pragma once

// Collision meshes from a map of square cells, for the sample level and the tests. Where the ground of two cells
// doesn't meet, a wall joins them.

#include "world/CCollisionMeshBase.h"

#include <array>
#include <functional>
#include <vector>

class GroundMap
{
public:
    struct Area
    {
        u32 m_ui32Column = 0; // along x
        u32 m_ui32Row = 0;    // along z
        u32 m_ui32Columns = 1;
        u32 m_ui32Rows = 1;
    };
    enum class Cell : u8
    {
        Ground,
        Solid, // a house or a pillar: walls rise around it
        Open,  // an abyss: the ground around it just ends
    };

    // Flat ground; what lies around the map is solid or open. The origin is the corner with the smallest x and z.
    GroundMap(u32 a_ui32Columns, u32 a_ui32Rows, f32 a_fCellSize = 1.0f, const CKVector3& a_vOrigin = {},
              Cell a_eAround = Cell::Solid);

    // Heights by the column and row of a lattice point.
    void SetHeights(const Area& a_rArea, const std::function<f32(u32, u32)>& a_rHeight);
    void SetBlock(const Area& a_rArea, f32 a_fHeight);
    // From one height at the smallest x to the other at the largest.
    void SetRamp(const Area& a_rArea, f32 a_fFrom, f32 a_fTo);
    void SetKind(const Area& a_rArea, Cell a_eKind);

    // Replaces the mesh's ground and walls. Walls around solid things are as high as given.
    void Build(CCollisionMeshBase& a_rMesh, f32 a_fWallHeight = 4.0f) const;

private:
    class Mesher;
    struct GroundCell
    {
        Cell m_eKind = Cell::Ground;
        std::array<f32, 4> m_afHeights = {}; // at its corners: (0, 0), (1, 0), (0, 1), (1, 1) in x and z
    };

    GroundCell GetCell(u32 a_ui32Column, u32 a_ui32Row) const;

    u32 m_ui32Columns;
    u32 m_ui32Rows;
    f32 m_fCellSize;
    CKVector3 m_vOrigin;
    Cell m_eAround;
    std::vector<GroundCell> m_aCells;
};
