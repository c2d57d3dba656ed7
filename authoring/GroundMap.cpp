#include "authoring/GroundMap.h"

#include <algorithm>
#include <map>

class GroundMap::Mesher
{
    using Point = std::array<u32, 2>; // column and row
    using Ends = std::array<Point, 2>;
    using Heights = std::array<f32, 2>;

public:
    Mesher(const GroundMap& a_rMap, CCollisionMeshBase& a_rMesh, f32 a_fWallHeight)
        : m_rMap(a_rMap), m_rMesh(a_rMesh), m_fWallHeight(a_fWallHeight)
    {
    }

    void AddGround(u32 a_ui32Column, u32 a_ui32Row);
    // The way between the ends faces the second cell. Both cells' corners there are given in the order of the ends.
    void AddBorder(u32 a_ui32Column1, u32 a_ui32Row1, u32 a_ui32Column2, u32 a_ui32Row2, const Ends& a_aEnds,
                   std::array<u32, 2> a_aCorners1, std::array<u32, 2> a_aCorners2);

private:
    u16 AddVertex(f32 a_fColumn, f32 a_fRow, f32 a_fHeight);
    // Where the ground of this cell ends at a neighbour.
    void AddEdge(const Ends& a_aEnds, Cell a_eThis, Heights a_afThis, Cell a_eOther, Heights a_afOther);
    void AddWall(const Ends& a_aEnds, const Heights& a_afHeights, const Heights& a_afExtents, f32 a_fFrom, f32 a_fTo);

    const GroundMap& m_rMap;
    CCollisionMeshBase& m_rMesh;
    const f32 m_fWallHeight;
    std::map<std::tuple<f32, f32, f32>, u16> m_Vertices;
};

u16 GroundMap::Mesher::AddVertex(f32 a_fColumn, f32 a_fRow, f32 a_fHeight)
{
    const auto [it, bNew] =
        m_Vertices.emplace(std::tuple(a_fColumn, a_fRow, a_fHeight), u16(m_rMesh.m_aVertices.size()));
    if (bNew)
        m_rMesh.m_aVertices.push_back(
            m_rMap.m_vOrigin + CKVector3{a_fColumn * m_rMap.m_fCellSize, a_fHeight, a_fRow * m_rMap.m_fCellSize});
    return it->second;
}

void GroundMap::Mesher::AddGround(u32 a_ui32Column, u32 a_ui32Row)
{
    const GroundCell cell = m_rMap.GetCell(a_ui32Column, a_ui32Row);
    if (cell.m_eKind != Cell::Ground)
        return;
    std::array<u16, 4> corners;
    for (u32 i = 0; i < 4; ++i)
        corners[i] = AddVertex(f32(a_ui32Column + (i & 1)), f32(a_ui32Row + (i >> 1)), cell.m_afHeights[i]);
    m_rMesh.m_aTriangles.push_back({corners[0], corners[2], corners[1]});
    m_rMesh.m_aTriangles.push_back({corners[1], corners[2], corners[3]});
}

void GroundMap::Mesher::AddBorder(u32 a_ui32Column1, u32 a_ui32Row1, u32 a_ui32Column2, u32 a_ui32Row2,
                                  const Ends& a_aEnds, std::array<u32, 2> a_aCorners1, std::array<u32, 2> a_aCorners2)
{
    const GroundCell first = m_rMap.GetCell(a_ui32Column1, a_ui32Row1);
    const GroundCell second = m_rMap.GetCell(a_ui32Column2, a_ui32Row2);
    const auto pick = [](const GroundCell& a_rCell, u32 a_ui32A, u32 a_ui32B) {
        return Heights{a_rCell.m_afHeights[a_ui32A], a_rCell.m_afHeights[a_ui32B]};
    };
    const auto [a1, b1] = a_aCorners1;
    const auto [a2, b2] = a_aCorners2;
    AddEdge(a_aEnds, first.m_eKind, pick(first, a1, b1), second.m_eKind, pick(second, a2, b2));
    AddEdge({a_aEnds[1], a_aEnds[0]}, second.m_eKind, pick(second, b2, a2), first.m_eKind, pick(first, b1, a1));
}

void GroundMap::Mesher::AddEdge(const Ends& a_aEnds, Cell a_eThis, Heights a_afThis, Cell a_eOther, Heights a_afOther)
{
    if (a_eThis != Cell::Ground)
        return;
    if (a_eOther == Cell::Solid)
        AddWall({a_aEnds[1], a_aEnds[0]}, {a_afThis[1], a_afThis[0]}, {m_fWallHeight, m_fWallHeight}, 0.0f, 1.0f);
    else if (a_eOther == Cell::Open)
        AddWall(a_aEnds, a_afThis, {}, 0.0f, 1.0f);
    else
    {
        // Only where this ground is the higher one.
        constexpr f32 k_fFlush = 0.0001f;
        const Heights drops = {a_afThis[0] - a_afOther[0], a_afThis[1] - a_afOther[1]};
        const f32 crossing = drops[0] / (drops[0] - drops[1]);
        if (std::max(drops[0], drops[1]) > k_fFlush)
            AddWall(a_aEnds, a_afThis, {-drops[0], -drops[1]}, drops[0] < 0.0f ? crossing : 0.0f,
                    drops[1] < 0.0f ? crossing : 1.0f);
    }
}

void GroundMap::Mesher::AddWall(const Ends& a_aEnds, const Heights& a_afHeights, const Heights& a_afExtents,
                                f32 a_fFrom, f32 a_fTo)
{
    const auto mix = [](f32 a_fA, f32 a_fB, f32 a_fPlace) { return a_fA + (a_fB - a_fA) * a_fPlace; };
    const auto addEnd = [&](f32 a_fPlace)
    {
        return AddVertex(mix(f32(a_aEnds[0][0]), f32(a_aEnds[1][0]), a_fPlace),
                         mix(f32(a_aEnds[0][1]), f32(a_aEnds[1][1]), a_fPlace),
                         mix(a_afHeights[0], a_afHeights[1], a_fPlace));
    };
    const u16 a = addEnd(a_fFrom);
    const u16 b = addEnd(a_fTo);
    m_rMesh.m_aEdges.push_back(
        {a, b, mix(a_afExtents[0], a_afExtents[1], a_fFrom), mix(a_afExtents[0], a_afExtents[1], a_fTo)});
}

GroundMap::GroundMap(u32 a_ui32Columns, u32 a_ui32Rows, f32 a_fCellSize, const CKVector3& a_vOrigin, Cell a_eAround)
    : m_ui32Columns(a_ui32Columns)
    , m_ui32Rows(a_ui32Rows)
    , m_fCellSize(a_fCellSize)
    , m_vOrigin(a_vOrigin)
    , m_eAround(a_eAround)
    , m_aCells(std::size_t(a_ui32Columns) * a_ui32Rows)
{
}

void GroundMap::SetHeights(const Area& a_rArea, const std::function<f32(u32, u32)>& a_rHeight)
{
    for (u32 row = a_rArea.m_ui32Row; row < a_rArea.m_ui32Row + a_rArea.m_ui32Rows; ++row)
        for (u32 column = a_rArea.m_ui32Column; column < a_rArea.m_ui32Column + a_rArea.m_ui32Columns; ++column)
            m_aCells.at(row * m_ui32Columns + column) = {Cell::Ground,
                                                         {a_rHeight(column, row), a_rHeight(column + 1, row),
                                                          a_rHeight(column, row + 1), a_rHeight(column + 1, row + 1)}};
}

void GroundMap::SetBlock(const Area& a_rArea, f32 a_fHeight)
{
    SetHeights(a_rArea, [&](u32, u32) { return a_fHeight; });
}

void GroundMap::SetRamp(const Area& a_rArea, f32 a_fFrom, f32 a_fTo)
{
    SetHeights(a_rArea,
               [&](u32 a_ui32Column, u32) {
                   return a_fFrom +
                          (a_fTo - a_fFrom) * f32(a_ui32Column - a_rArea.m_ui32Column) / f32(a_rArea.m_ui32Columns);
               });
}

void GroundMap::SetKind(const Area& a_rArea, Cell a_eKind)
{
    SetBlock(a_rArea, 0.0f);
    for (u32 row = a_rArea.m_ui32Row; row < a_rArea.m_ui32Row + a_rArea.m_ui32Rows; ++row)
        for (u32 column = a_rArea.m_ui32Column; column < a_rArea.m_ui32Column + a_rArea.m_ui32Columns; ++column)
            m_aCells.at(row * m_ui32Columns + column).m_eKind = a_eKind;
}

void GroundMap::Build(CCollisionMeshBase& a_rMesh, f32 a_fWallHeight) const
{
    Mesher mesher(*this, a_rMesh, a_fWallHeight);
    a_rMesh.Unload();
    for (u32 row = 0; row < m_ui32Rows; ++row)
        for (u32 column = 0; column < m_ui32Columns; ++column)
            mesher.AddGround(column, row);
    // The borders before the first column and row count from outside the map.
    for (u32 row = 0; row < m_ui32Rows; ++row)
        for (u32 column = 0; column <= m_ui32Columns; ++column)
            mesher.AddBorder(column - 1, row, column, row, {{{column, row}, {column, row + 1}}}, {1, 3}, {0, 2});
    for (u32 row = 0; row <= m_ui32Rows; ++row)
        for (u32 column = 0; column < m_ui32Columns; ++column)
            mesher.AddBorder(column, row - 1, column, row, {{{column + 1, row}, {column, row}}}, {3, 2}, {1, 0});
    a_rMesh.BuildIndex();
}

GroundMap::GroundCell GroundMap::GetCell(u32 a_ui32Column, u32 a_ui32Row) const
{
    if (a_ui32Column >= m_ui32Columns || a_ui32Row >= m_ui32Rows)
        return {m_eAround, {}};
    return m_aCells[a_ui32Row * m_ui32Columns + a_ui32Column];
}
