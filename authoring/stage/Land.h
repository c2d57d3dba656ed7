#pragma once

// The lie of the land: three valleys around a hill, ridges between them, and a road that joins them in a ring.

#include "authoring/stage/Place.h"

#include <vector>

enum Valley : u8 // in the order of the road
{
    k_Village,
    k_Fields,
    k_Lakeside,
    k_ValleyCount,
};

// Its middle. Its z leads away from the hill, and the road passes along its x.
Place GetValley(Valley a_eValley);
Valley FindValley(const CKVector3& a_vPoint); // the nearest

class Road
{
public:
    static constexpr f32 k_fHalfWidth = 1.5f;
    struct Nearest
    {
        f32 m_fAlong;
        f32 m_fAside; // below 0 towards the hill
    };

    Road();

    f32 GetLength() const { return m_fStep * f32(m_avPoints.size()); }
    Place At(f32 a_fAlong) const;                   // facing ahead, at height 0
    Place Beside(f32 a_fAlong, f32 a_fAside) const; // facing the road
    Nearest Find(const CKVector3& a_vPoint) const;
    f32 FindAlong(Valley a_eValley, f32 a_fX) const; // where it passes this x of the valley
    f32 GetPass(Valley a_eValley) const;             // where it leaves the valley for the next one

    std::vector<CKVector3> m_avControlPoints; // four for each piece of its curve

private:
    std::vector<CKVector3> m_avPoints; // evenly spaced
    f32 m_fStep = 0.0f;
};

// Heights on a square lattice, whose cells grow towards the horizon.
class Land
{
public:
    static constexpr u32 k_ui32Cells = 192; // each way
    static constexpr f32 k_fCellSize = 1.3f;
    static constexpr f32 k_fFineReach = 72 * k_fCellSize; // from the origin; they grow beyond it
    static constexpr f32 k_fWaterLevel = 0.0f;

    Land();

    static f32 ToWorld(f32 a_fLine); // x of a column, z of a row
    static f32 ToLattice(f32 a_fMetres);
    static Place GetKnoll(); // of the windmill
    CKVector3 GetPoint(u32 a_ui32Column, u32 a_ui32Row) const;

    f32 GetHeight(const CKVector3& a_vPoint) const { return Sample(&Knot::m_fHeight, a_vPoint); }
    CKVector3 Drop(const CKVector3& a_vPoint) const { return {a_vPoint.x, GetHeight(a_vPoint), a_vPoint.z}; }
    Place Drop(const Place& a_rPlace) const { return {Drop(a_rPlace.m_vPoint), a_rPlace.m_fHeading}; }
    CKVector3 GetNormal(const CKVector3& a_vPoint) const;
    f32 GetRoadDistance(const CKVector3& a_vPoint) const { return std::abs(Sample(&Knot::m_fAside, a_vPoint)); }
    // Roughly how far it is to where nobody may walk; below 0 out there.
    f32 GetLeeway(const CKVector3& a_vPoint) const { return Sample(&Knot::m_fLeeway, a_vPoint); }
    bool IsInSight(const CKVector3& a_vEye, const CKVector3& a_vPoint) const;

    const Road m_Road;

private:
    struct Knot
    {
        f32 m_fHeight;
        f32 m_fAside; // of the road
        f32 m_fLeeway;
    };

    Knot MakeKnot(const CKVector3& a_vPoint) const;
    f32 Sample(f32 Knot::*a_pField, const CKVector3& a_vPoint) const;

    std::vector<Knot> m_aKnots;
};
