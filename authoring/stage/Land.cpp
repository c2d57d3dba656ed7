#include "authoring/stage/Land.h"

static constexpr f32 k_fGrowth = 0.6f; // of the lattice's outer cells

f32 GetRoughness(const CKVector3& a_vPoint, f32 a_fSize, u32 a_ui32Octaves)
{
    return GetSwell(a_vPoint.x / a_fSize + 40.0f, a_vPoint.z / a_fSize + 9.0f, a_ui32Octaves);
}

f32 GetFarHills(const CKVector3& a_vPoint)
{
    const f32 radius = LengthVector3(a_vPoint);
    return Ease(84.0f, 170.0f, radius) * (7.0f + 13.0f * GetRoughness(a_vPoint, 62.0f, 2)) +
           Ease(170.0f, 420.0f, radius) * (24.0f + 30.0f * GetRoughness(a_vPoint, 130.0f, 2));
}

Land::Land(const Shape& a_rShape)
{
    for (u32 row = 0; row <= k_ui32Cells; ++row)
        for (u32 column = 0; column <= k_ui32Cells; ++column)
            m_aKnots.push_back(a_rShape({ToWorld(f32(column)), 0, ToWorld(f32(row))}));
}

f32 Land::ToWorld(f32 a_fLine)
{
    const f32 fromMiddle = a_fLine - k_ui32Cells / 2;
    const f32 beyond = std::max(std::abs(fromMiddle) - k_fFineReach / k_fCellSize, 0.0f);
    return fromMiddle * k_fCellSize + std::copysign(k_fGrowth * beyond * beyond, fromMiddle);
}

f32 Land::ToLattice(f32 a_fMetres)
{
    const f32 beyond = std::abs(a_fMetres) - k_fFineReach;
    if (beyond <= 0.0f)
        return k_ui32Cells / 2 + a_fMetres / k_fCellSize;
    const f32 grown = (std::sqrt(k_fCellSize * k_fCellSize + 4.0f * k_fGrowth * beyond) - k_fCellSize) / k_fGrowth;
    return k_ui32Cells / 2 + std::copysign(k_fFineReach / k_fCellSize + grown * 0.5f, a_fMetres);
}

CKVector3 Land::GetPoint(u32 a_ui32Column, u32 a_ui32Row) const
{
    return {ToWorld(f32(a_ui32Column)), m_aKnots[a_ui32Row * (k_ui32Cells + 1) + a_ui32Column].m_fHeight,
            ToWorld(f32(a_ui32Row))};
}

f32 Land::Sample(f32 Knot::*a_pField, const CKVector3& a_vPoint) const
{
    constexpr f32 k_fLast = k_ui32Cells - 0.001f;
    const f32 x = std::clamp(ToLattice(a_vPoint.x), 0.0f, k_fLast),
              z = std::clamp(ToLattice(a_vPoint.z), 0.0f, k_fLast);
    const f32 across = x - f32(u32(x)), down = z - f32(u32(z));
    const auto getRow = [&](const Knot* a_pLeft)
    { return a_pLeft[0].*a_pField * (1.0f - across) + a_pLeft[1].*a_pField * across; };
    const Knot* pCorner = &m_aKnots[u32(z) * (k_ui32Cells + 1) + u32(x)];
    return getRow(pCorner) * (1.0f - down) + getRow(pCorner + k_ui32Cells + 1) * down;
}

CKVector3 Land::GetNormal(const CKVector3& a_vPoint) const
{
    const f32 step = k_fCellSize + 0.08f * std::max(LengthVector3(FlattenXZ(a_vPoint)) - k_fFineReach, 0.0f);
    const auto getFall = [&](const CKVector3& a_v) { return GetHeight(a_vPoint - a_v) - GetHeight(a_vPoint + a_v); };
    return GetUnit({getFall({step, 0, 0}), 2.0f * step, getFall({0, 0, step})});
}

bool Land::IsInSight(const CKVector3& a_vEye, const CKVector3& a_vPoint) const
{
    const f32 step = 3.0f / DistanceVector3(a_vEye, a_vPoint);
    for (f32 share = step; share < 1.0f; share += step)
        if (const CKVector3 v = MixVector3(a_vEye, a_vPoint, share); GetHeight(v) > v.y)
            return false;
    return true;
}
