#include "world/CKPFArea.h"

#include "core/CKShapes.h"

#include <algorithm>

namespace
{
constexpr f32 k_fHair = 0.01f;
constexpr f32 k_fSlack = 0.001f;       // more than rounding errors come to
constexpr f32 k_fMostClearance = 0.4f; // in cells: from centre to centre there is always room
constexpr i32 k_i32MostRings = 100;

// What is no number, or too large for any grid, lies outside all of them.
i32 CountCells(f32 a_fLength)
{
    constexpr f32 k_fFar = 1e6f;
    const f32 cells = a_fLength * CKPFCellGrid::GetInverseCellSize();
    return static_cast<i32>(cells > -k_fFar ? std::min(cells, k_fFar) : -k_fFar);
}

CKBox GetBoxAround(const CKVector3& a_vA, const CKVector3& a_vB, f32 a_fMargin)
{
    return {{std::max(a_vA.x, a_vB.x) + a_fMargin, 0.0f, std::max(a_vA.z, a_vB.z) + a_fMargin},
            {std::min(a_vA.x, a_vB.x) - a_fMargin, 0.0f, std::min(a_vA.z, a_vB.z) - a_fMargin}};
}

f32 GetDistance(const CKBox& a_rCell, const CKVector3& a_vPoint)
{
    CKVector3 vNearest;
    ClampPointToBox(a_rCell, a_vPoint, vNearest);
    return DistanceXZ(vNearest, a_vPoint);
}

f32 GetDistance(const CKSegment3D& a_rWay, const CKVector3& a_vPoint)
{
    const f32 lengthSquared = LengthSquaredVector3(a_rWay.delta);
    const f32 along = lengthSquared > 0.0f ? DotVector3(a_vPoint - a_rWay.start, a_rWay.delta) / lengthSquared : 0.0f;
    return DistanceXZ(a_rWay.start + a_rWay.delta * std::clamp(along, 0.0f, 1.0f), a_vPoint);
}

// The way lies at height 0.
bool Passes(const CKSegment3D& a_rWay, const CKBox& a_rCell, f32 a_fClearance)
{
    const f32 atStart = GetDistance(a_rCell, a_rWay.start);
    if (atStart == 0.0f)
        return true;
    if (SegmentIntersectsBox(a_rCell, a_rWay))
        return false;
    f32 nearest = GetDistance(a_rCell, a_rWay.start + a_rWay.delta);
    for (f32 x : {a_rCell.minimum.x, a_rCell.maximum.x})
        for (f32 z : {a_rCell.minimum.z, a_rCell.maximum.z})
            nearest = std::min(nearest, GetDistance(a_rWay, {x, 0.0f, z}));
    return nearest >= std::min(a_fClearance, atStart) - k_fSlack;
}
} // namespace

CKPFCell CKPFArea::WorldToCell(const CKVector3& a_vPoint) const
{
    return {CountCells(a_vPoint.x - m_fOriginX), CountCells(a_vPoint.z - m_fOriginZ)};
}

CKPFCell CKPFArea::GetNearestCell(const CKVector3& a_vPoint) const
{
    const auto [column, row] = WorldToCell(a_vPoint);
    return {std::max(std::min(column, m_Grid.GetColumns() - 1), 0), std::max(std::min(row, m_Grid.GetRows() - 1), 0)};
}

CKVector3 CKPFArea::GetCellCentre(CKPFCell a_Cell, f32 a_fHeight) const
{
    const f32 size = CKPFCellGrid::GetCellSize();
    return {m_fOriginX + (f32(a_Cell.m_i32Column) + 0.5f) * size, a_fHeight,
            m_fOriginZ + (f32(a_Cell.m_i32Row) + 0.5f) * size};
}

CKBox CKPFArea::GetCellBox(CKPFCell a_Cell) const
{
    const f32 half = CKPFCellGrid::GetHalfCellSize();
    CKBox box;
    SetBoxFromCentre(box, GetCellCentre(a_Cell), {half, half, half});
    return box;
}

bool CKPFArea::Touches(const CKBox& a_rBox) const
{
    const f32 size = CKPFCellGrid::GetCellSize();
    return m_Grid.GetCellCount() != 0 && a_rBox.maximum.x >= m_fOriginX && a_rBox.maximum.z >= m_fOriginZ &&
           a_rBox.minimum.x <= m_fOriginX + f32(m_Grid.GetColumns()) * size &&
           a_rBox.minimum.z <= m_fOriginZ + f32(m_Grid.GetRows()) * size;
}

bool CKPFArea::IsWalkable(const CKVector3& a_vPoint, const CKPFPassability& a_rAgent) const
{
    const f32 radius = a_rAgent.m_fWidth * 0.5f;
    if (!(radius > 0.0f))
        return m_Grid.IsOpen(GetNearestCell(a_vPoint), {a_rAgent.GetKinds()});
    bool bWalkable = true;
    ForCells(GetBoxAround(a_vPoint, a_vPoint, radius),
             [&](CKPFCell a_Cell)
             {
                 if (!m_Grid.IsOpen(a_Cell, a_rAgent) && GetDistance(GetCellBox(a_Cell), a_vPoint) < radius)
                     bWalkable = false;
             });
    return bWalkable;
}

bool CKPFArea::IsWalkFree(const CKVector3& a_vFrom, const CKVector3& a_vTo, const CKPFPassability& a_rAgent) const
{
    const f32 size = CKPFCellGrid::GetCellSize();
    const f32 clearance = std::min(a_rAgent.m_fWidth, k_fMostClearance * size);
    const CKSegment3D way = {FlattenXZ(a_vFrom), FlattenXZ(a_vTo - a_vFrom)};

    // Piece by piece, so that only the cells along the way are looked at, and the first obstacle ends it.
    const i32 pieces = CountCells(LengthVector3(way.delta) * 0.5f) + 1;
    const CKVector3 vPiece = way.delta * (1.0f / f32(pieces));
    bool bFree = true;
    for (i32 i = 0; i < pieces && bFree; ++i)
        ForCells(GetBoxAround(way.start + vPiece * f32(i), way.start + vPiece * f32(i + 1), clearance),
                 [&](CKPFCell a_Cell)
                 { bFree = bFree && (m_Grid.IsOpen(a_Cell, a_rAgent) || Passes(way, GetCellBox(a_Cell), clearance)); });
    return bFree;
}

template <class Function>
std::optional<CKVector3> CKPFArea::FindNearest(const CKVector3& a_vPoint, Function a_GetOffer) const
{
    const CKPFCell middle = GetNearestCell(a_vPoint);
    const i32 lastRing = std::min(k_i32MostRings, std::max(m_Grid.GetColumns(), m_Grid.GetRows()));
    std::optional<CKVector3> vBest;
    f32 best = CKBox::k_fLargest;
    for (i32 ring = 0; ring <= lastRing && f32(ring - 1) * CKPFCellGrid::GetCellSize() < best; ++ring)
        for (i32 row = -ring; row <= ring; ++row)
            for (i32 column = -ring; column <= ring; column += std::abs(row) == ring ? 1 : 2 * ring)
            {
                const CKPFCell cell = {middle.m_i32Column + column, middle.m_i32Row + row};
                const std::optional<CKVector3> vOffer = m_Grid.Contains(cell) ? a_GetOffer(cell) : std::nullopt;
                if (vOffer && DistanceXZ(*vOffer, a_vPoint) < best)
                {
                    best = DistanceXZ(*vOffer, a_vPoint);
                    vBest = {vOffer->x, a_vPoint.y, vOffer->z};
                }
            }
    return vBest;
}

// The cell's nearest point that keeps the agent off the sides and corners of closed neighbours.
CKVector3 CKPFArea::ClampIntoCell(CKVector3 a_vPoint, CKPFCell a_Cell, const CKPFPassability& a_rAgent) const
{
    const f32 half = CKPFCellGrid::GetHalfCellSize();
    const f32 radius = std::min(a_rAgent.m_fWidth * 0.5f + k_fSlack, half);
    const auto isClosed = [&](i32 a_i32X, i32 a_i32Z)
    {
        const CKPFCell neighbour = {a_Cell.m_i32Column + a_i32X, a_Cell.m_i32Row + a_i32Z};
        return m_Grid.Contains(neighbour) && !m_Grid.IsOpen(neighbour, a_rAgent);
    };
    const auto getRoom = [&](i32 a_i32X, i32 a_i32Z) { return half - (isClosed(a_i32X, a_i32Z) ? radius : k_fSlack); };

    const CKVector3 vCentre = GetCellCentre(a_Cell);
    CKVector3 vOffset = {std::max(std::min(a_vPoint.x - vCentre.x, getRoom(1, 0)), -getRoom(-1, 0)), 0.0f,
                         std::max(std::min(a_vPoint.z - vCentre.z, getRoom(0, 1)), -getRoom(0, -1))};
    const i32 x = vOffset.x < 0.0f ? -1 : 1;
    const i32 z = vOffset.z < 0.0f ? -1 : 1;
    const CKVector3 vCorner = {f32(x) * half, 0.0f, f32(z) * half};
    CKVector3 vAway = vOffset - vCorner;
    if (isClosed(x, z) && NormalizeVector3(vAway) < radius)
        vOffset = vCorner + vAway * radius;
    return vCentre + vOffset;
}

bool CKPFArea::MoveToWalkable(CKVector3& a_rvPoint, const CKPFPassability& a_rAgent) const
{
    if (Touches({a_rvPoint, a_rvPoint}) && IsWalkable(a_rvPoint, a_rAgent))
        return true;
    const auto getOffer = [&](CKPFCell a_Cell) -> std::optional<CKVector3>
    {
        if (!m_Grid.IsOpen(a_Cell, a_rAgent))
            return std::nullopt;
        const CKVector3 vOffer = ClampIntoCell(a_rvPoint, a_Cell, a_rAgent);
        return IsWalkable(vOffer, a_rAgent) ? std::optional(vOffer) : std::nullopt;
    };
    const std::optional<CKVector3> vFound = FindNearest(a_rvPoint, getOffer);
    a_rvPoint = vFound.value_or(a_rvPoint);
    return vFound.has_value();
}

std::optional<CKPFCell> CKPFArea::FindNearestOpenCell(const CKVector3& a_vPoint, const CKPFPassability& a_rAgent) const
{
    if (const CKPFCell own = GetNearestCell(a_vPoint); m_Grid.IsOpen(own, a_rAgent))
        return own;
    const auto getOffer = [&](CKPFCell a_Cell)
    { return m_Grid.IsOpen(a_Cell, a_rAgent) ? std::optional(GetCellCentre(a_Cell)) : std::nullopt; };
    const std::optional<CKVector3> vFound = FindNearest(a_vPoint, getOffer);
    return vFound ? std::optional(GetNearestCell(*vFound)) : std::nullopt;
}

bool CKPFArea::FindNearestWalkableCell(const CKVector3& a_vPoint, CKVector3& a_rvFound) const
{
    const auto isOpen = [&](CKPFCell a_Cell) { return m_Grid.GetCost(a_Cell) == CKPFCellGrid::k_CostOpen; };
    const auto getOffer = [&](CKPFCell a_Cell)
    { return isOpen(a_Cell) ? std::optional(GetCellCentre(a_Cell)) : std::nullopt; };
    const bool bOnOpenCell = Touches({a_vPoint, a_vPoint}) && isOpen(GetNearestCell(a_vPoint));
    const std::optional<CKVector3> vFound = bOnOpenCell ? a_vPoint : FindNearest(a_vPoint, getOffer);
    a_rvFound = vFound.value_or(a_rvFound);
    return vFound.has_value();
}

void CKPFArea::MarkCellsInRectangle(const CKVector3& a_vA, const CKVector3& a_vB, bool a_bOn)
{
    CKBox box = GetBoxAround(a_vA, a_vB, -k_fHair);
    for (f32 CKVector3::*pAxis : {&CKVector3::x, &CKVector3::z})
        if (box.minimum.*pAxis > box.maximum.*pAxis)
            box.minimum.*pAxis = box.maximum.*pAxis = (a_vA.*pAxis + a_vB.*pAxis) * 0.5f;
    ForCells(box, [&](CKPFCell a_Cell) { m_Grid.SetCellBlocked(a_Cell, a_bOn); });
}

void CKPFArea::MarkCellsInCircle(const CKVector3& a_vCentre, f32 a_fRadius, bool a_bOn)
{
    ForCells(GetBoxAround(a_vCentre, a_vCentre, a_fRadius),
             [&](CKPFCell a_Cell)
             {
                 if (IsWithinDistanceXZ(GetCellCentre(a_Cell), a_vCentre, a_fRadius))
                     m_Grid.SetCellBlocked(a_Cell, a_bOn);
             });
}
