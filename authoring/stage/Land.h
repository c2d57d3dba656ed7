#pragma once

// The lie of the land: heights on a square lattice, whose cells grow towards the horizon. Its shape is the level's.

#include "authoring/stage/Place.h"

#include <functional>
#include <vector>

// Ups and downs about so wide, between -1 and 1.
f32 GetRoughness(const CKVector3& a_vPoint, f32 a_fSize, u32 a_ui32Octaves);
// They rise from the end of the fine land on.
f32 GetFarHills(const CKVector3& a_vPoint);

class Land
{
public:
    static constexpr u32 k_ui32Cells = 192; // each way
    static constexpr f32 k_fCellSize = 1.3f;
    static constexpr f32 k_fFineReach = 72 * k_fCellSize; // from the origin; they grow beyond it
    static constexpr f32 k_fWaterLevel = 0.0f;
    static constexpr f32 k_fRoadHalfWidth = 1.5f;

    struct Knot
    {
        f32 m_fHeight = 0.0f;
        f32 m_fAside = 1000.0f; // of the nearest road's middle; below 0 on its other side
        f32 m_fLeeway = 0.0f;   // roughly how far it is to where nobody may walk; below 0 out there
    };
    using Shape = std::function<Knot(const CKVector3&)>;

    explicit Land(const Shape& a_rShape);

    static f32 ToWorld(f32 a_fLine); // x of a column, z of a row
    static f32 ToLattice(f32 a_fMetres);
    CKVector3 GetPoint(u32 a_ui32Column, u32 a_ui32Row) const;

    f32 GetHeight(const CKVector3& a_vPoint) const { return Sample(&Knot::m_fHeight, a_vPoint); }
    CKVector3 Drop(const CKVector3& a_vPoint) const { return {a_vPoint.x, GetHeight(a_vPoint), a_vPoint.z}; }
    Place Drop(const Place& a_rPlace) const { return {Drop(a_rPlace.m_vPoint), a_rPlace.m_fHeading}; }
    CKVector3 GetNormal(const CKVector3& a_vPoint) const;
    f32 GetRoadDistance(const CKVector3& a_vPoint) const { return std::abs(Sample(&Knot::m_fAside, a_vPoint)); }
    f32 GetLeeway(const CKVector3& a_vPoint) const { return Sample(&Knot::m_fLeeway, a_vPoint); }
    bool IsInSight(const CKVector3& a_vEye, const CKVector3& a_vPoint) const;

private:
    f32 Sample(f32 Knot::*a_pField, const CKVector3& a_vPoint) const;

    std::vector<Knot> m_aKnots;
};
