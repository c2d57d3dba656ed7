#pragma once

// What the land looks like. One large picture holds its colours and its light; a small one lies over it many times.

#include "authoring/stage/Daylight.h"
#include "authoring/stage/Land.h"

class Horizon;

// An area of another colour: a field, a path, a pavement.
struct Patch
{
    Place m_Place;
    CKVector2 m_vSize;
    Tint m_Tint;
    f32 m_fRounding = 1.0f;
    f32 m_fFurrows = 0.0f; // how far apart; they run along its z
    bool m_bPaved = false;
};

class Ground
{
public:
    explicit Ground(const Land& a_rLand) : m_rLand(a_rLand) {}

    void AddPatch(const Patch& a_rPatch) { m_aPatches.push_back({a_rPatch, a_rPatch.m_Place.GetMatrix()}); }
    bool IsBare(const CKVector3& a_vPoint, f32 a_fMargin) const; // no patch and no road is so near
    Tint GetMeadow(const CKVector3& a_vPoint) const;
    Tint GetTint(const CKVector3& a_vPoint) const; // with all patches that are there by now

    // Squares of the lattice, from a corner on.
    Model::Part MakeTile(u32 a_ui32Column, u32 a_ui32Row, u32 a_ui32Cells) const;
    void Build(SampleLevel& a_rLevel, const Daylight& a_rLight, u32 a_ui32PixelsPerCell, Horizon& a_rHorizon) const;

private:
    struct LaidPatch : Patch
    {
        f32 GetDistance(const CKVector3& a_vPoint) const; // from its edge; below 0 inside

        CKMatrix m_Matrix;
    };

    Tint GetWilderness(const CKVector3& a_vPoint, const CKVector3& a_vNormal) const;
    Tint AddWorks(Tint a_Tint, const CKVector3& a_vPoint) const;
    Model::Part MakePavement(Model::Part a_Tile) const;

    const Land& m_rLand;
    std::vector<LaidPatch> m_aPatches;
};
