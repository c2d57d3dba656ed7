#pragma once

// The land with fewer triangles that look the same: large ones where it is even, and where nobody comes near.

#include "authoring/stage/Land.h"

#include <array>
#include <span>

class Relief
{
public:
    static constexpr u32 k_ui32TileCells = 32;

    explicit Relief(const Land& a_rLand);

    // Of a tile that begins there: three corners for each triangle, as they are numbered in the tile's whole lattice.
    std::vector<u32> ListCorners(u32 a_ui32Column, u32 a_ui32Row) const;

private:
    struct Knot
    {
        u32 m_ui32Column;
        u32 m_ui32Row;
    };
    using Corners = std::array<Knot, 3>; // the last one is opposite the longest side

    static constexpr u32 k_ui32Lines = Land::k_ui32Cells + 1;

    static Knot FindDiagonal(const Knot& a_rCentre, u32 a_ui32Half);
    f32 GetTolerance(const CKVector3& a_vPoint) const;
    // How far off the land would be, in tolerances.
    f32 GetError(const Knot& a_rMiddle, const Knot& a_rEnd) const;
    f32 GetTwist(u32 a_ui32Column, u32 a_ui32Row) const;
    f32& Need(u32 a_ui32Column, u32 a_ui32Row) { return m_afNeeds[a_ui32Row * k_ui32Lines + a_ui32Column]; }
    f32 FindNeedAround(const Knot& a_rKnot, std::span<const std::pair<i32, i32>> a_aSteps, u32 a_ui32Step) const;

    const Land& m_rLand;
    std::vector<f32> m_afNeeds; // by knot: above 1, the land would look different without it
};
