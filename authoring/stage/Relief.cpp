#include "authoring/stage/Relief.h"

#include <map>

// Triangles are halved again and again through the middle of their longest side. What a knot is needed for includes all
// the smaller ones that can't be there without it, so neighbours always meet corner to corner.
Relief::Relief(const Land& a_rLand) : m_rLand(a_rLand), m_afNeeds(k_ui32Lines * k_ui32Lines)
{
    constexpr std::pair<i32, i32> k_aBeside[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    constexpr std::pair<i32, i32> k_aAcross[] = {{1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
    for (u32 row = 0; row < Land::k_ui32Cells; ++row)
        for (u32 column = 0; column < Land::k_ui32Cells; ++column)
            for (const u32 side : {0u, 1u}) // the two corners that halve whatever is larger than the cell
            {
                f32& rfNeed = Need(column + side, row + ((column + row + side + 1) & 1));
                rfNeed = std::max(rfNeed, GetTwist(column, row));
            }
    for (u32 step = 1; step < k_ui32TileCells; step *= 2)
    {
        for (u32 row = 0; row < k_ui32Lines; row += step)
            for (u32 column = row / step % 2 ? 0 : step; column < k_ui32Lines; column += 2 * step)
            {
                const Knot end = row / step % 2 ? Knot{column, row - step} : Knot{column - step, row};
                f32& rfNeed = Need(column, row);
                rfNeed = std::max({rfNeed, GetError({column, row}, end),
                                   step > 1 ? FindNeedAround({column, row}, k_aAcross, step / 2) : 0.0f});
            }
        for (u32 row = step; row < k_ui32Lines; row += 2 * step)
            for (u32 column = step; column < k_ui32Lines; column += 2 * step)
                Need(column, row) = std::max(GetError({column, row}, FindDiagonal({column, row}, step)),
                                             FindNeedAround({column, row}, k_aBeside, step));
    }
}

// The corner of a square that its diagonal comes from: the middle of the next larger square.
Relief::Knot Relief::FindDiagonal(const Knot& a_rCentre, u32 a_ui32Half)
{
    const auto choose = [=](u32 a_ui32Line)
    { return (a_ui32Line - a_ui32Half) / (2 * a_ui32Half) % 2 ? a_ui32Line - a_ui32Half : a_ui32Line + a_ui32Half; };
    return {choose(a_rCentre.m_ui32Column), choose(a_rCentre.m_ui32Row)};
}

f32 Relief::GetTolerance(const CKVector3& a_vPoint) const
{
    constexpr f32 k_fClose = 0.012f, k_fAfar = 0.0015f; // the second one for each metre from where people walk
    return k_fClose + k_fAfar * std::max(-m_rLand.GetLeeway(a_vPoint), 0.0f);
}

// Of the land from a straight line between two ends.
f32 Relief::GetError(const Knot& a_rMiddle, const Knot& a_rEnd) const
{
    constexpr f32 k_fAside = 0.15f; // colours may shift more than heights
    const CKVector3 vMiddle = m_rLand.GetPoint(a_rMiddle.m_ui32Column, a_rMiddle.m_ui32Row);
    const CKVector3 vLine = (m_rLand.GetPoint(a_rEnd.m_ui32Column, a_rEnd.m_ui32Row) +
                             m_rLand.GetPoint(2 * a_rMiddle.m_ui32Column - a_rEnd.m_ui32Column,
                                              2 * a_rMiddle.m_ui32Row - a_rEnd.m_ui32Row)) *
                            0.5f;
    return LengthVector3(Filter(vMiddle - vLine, {k_fAside, 1.0f, k_fAside})) / GetTolerance(vMiddle);
}

// Of a cell's one diagonal from the other.
f32 Relief::GetTwist(u32 a_ui32Column, u32 a_ui32Row) const
{
    const auto get = [&](u32 a_ui32Right, u32 a_ui32Down)
    { return m_rLand.GetPoint(a_ui32Column + a_ui32Right, a_ui32Row + a_ui32Down); };
    return std::abs(get(0, 0).y + get(1, 1).y - get(1, 0).y - get(0, 1).y) * 0.5f / GetTolerance(get(0, 0));
}

f32 Relief::FindNeedAround(const Knot& a_rKnot, std::span<const std::pair<i32, i32>> a_aSteps, u32 a_ui32Step) const
{
    f32 need = 0.0f;
    for (const auto& [right, down] : a_aSteps)
    {
        const i32 column = i32(a_rKnot.m_ui32Column) + right * i32(a_ui32Step);
        const i32 row = i32(a_rKnot.m_ui32Row) + down * i32(a_ui32Step);
        if (std::min(column, row) >= 0 && std::max(column, row) < i32(k_ui32Lines))
            need = std::max(need, m_afNeeds[u32(row) * k_ui32Lines + u32(column)]);
    }
    return need;
}

std::vector<u32> Relief::ListCorners(u32 a_ui32Column, u32 a_ui32Row) const
{
    std::vector<u32> aui32Corners;
    const auto add = [&](Corners a_Corners)
    {
        const auto& [a, b, c] = a_Corners;
        const auto getArea = [](const Knot& o, const Knot& p, const Knot& q)
        {
            return (i32(p.m_ui32Column) - i32(o.m_ui32Column)) * (i32(q.m_ui32Row) - i32(o.m_ui32Row)) -
                   (i32(p.m_ui32Row) - i32(o.m_ui32Row)) * (i32(q.m_ui32Column) - i32(o.m_ui32Column));
        };
        if (getArea(a, b, c) > 0) // its front looks down
            std::swap(a_Corners[0], a_Corners[1]);
        for (const Knot& r : a_Corners)
            aui32Corners.push_back((r.m_ui32Row - a_ui32Row) * (k_ui32TileCells + 1) + r.m_ui32Column - a_ui32Column);
    };

    constexpr u32 k_ui32Half = k_ui32TileCells / 2;
    const Knot from = FindDiagonal({a_ui32Column + k_ui32Half, a_ui32Row + k_ui32Half}, k_ui32Half);
    const Knot to = {2 * (a_ui32Column + k_ui32Half) - from.m_ui32Column,
                     2 * (a_ui32Row + k_ui32Half) - from.m_ui32Row};
    std::vector<Corners> aOpen = {{from, to, {from.m_ui32Column, to.m_ui32Row}},
                                  {from, to, {to.m_ui32Column, from.m_ui32Row}}};
    std::map<std::pair<u32, u32>, Corners> halves; // of single cells
    while (!aOpen.empty())
    {
        const Corners corners = aOpen.back();
        aOpen.pop_back();
        const auto& [a, b, c] = corners;
        const u32 column = a.m_ui32Column + b.m_ui32Column, row = a.m_ui32Row + b.m_ui32Row;
        if (column % 2 == 1)
        {
            const auto [it, bFirst] = halves.try_emplace({column / 2, row / 2}, corners);
            if (bFirst)
                continue;
            halves.erase(it); // whole cells are halved like those of the ground that carries people
            const Knot first = {column / 2, row / 2}, last = {column / 2 + 1, row / 2 + 1};
            add({first, last, {first.m_ui32Column, last.m_ui32Row}});
            add({first, last, {last.m_ui32Column, first.m_ui32Row}});
        }
        else if (const Knot middle = {column / 2, row / 2};
                 m_afNeeds[middle.m_ui32Row * k_ui32Lines + middle.m_ui32Column] > 1.0f)
            aOpen.insert(aOpen.end(), {{c, a, middle}, {b, c, middle}});
        else
            add(corners);
    }
    for (const auto& [cell, corners] : halves)
        add(corners);
    return aui32Corners;
}
