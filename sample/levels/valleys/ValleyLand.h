#pragma once

// The lie of the land: three valleys around a hill, ridges between them, and a road that joins them in a ring.

#include "authoring/stage/Land.h"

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
    static constexpr f32 k_fHalfWidth = Land::k_fRoadHalfWidth;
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

const Road& GetRoad();

Place GetMill();                     // on its knoll; it faces whoever comes up to it
constexpr f32 k_fMillGallery = 5.0f; // the highest place that one gets to there
// Level, with the mill on its left as one comes from the road.
Place GetMillYard();
constexpr f32 k_fMillYardSize = 16.0f; // each way
Place GetPasture();                    // where sheep graze beside the road; it faces the road
// Where the hollow way is widest, looking on along the road.
Place GetClearing();
constexpr f32 k_fClearingRadius = 6.8f;

// A gully off the road through the gorge. Its z leads into it, from the middle of the road: down into a hollow and up
// three terraces. Where its floor has a step, a slab of rock hides the land below.
struct Gully
{
    static Place GetPlace();                     // at height 0
    static f32 GetHalfWidth(f32 a_fX, f32 a_fZ); // its mouth is wide towards the fields
    static CKBox GetZone();                      // from its mouth on

    static constexpr f32 k_fHalfWidth = 5.5f;
    static constexpr f32 k_fBrink = 4.0f, k_fHollow = 12.0f; // where the ground begins to fall, and is level again
    static constexpr f32 k_fLowerTerrace = 17.0f, k_fTerrace = 24.0f, k_fUpperTerrace = 30.5f, k_fEnd = 38.5f;

    static constexpr f32 k_fRoad = 5.2f; // a height, also of the lower terrace
    static constexpr f32 k_fBottom = 3.5f, k_fStep = 2.3f;
    static constexpr f32 k_fFloor = k_fRoad + 2.0f * k_fStep; // of the upper terrace
    static constexpr f32 k_fPerch = 3.45f;                    // of the shaft above it, four steps up
    static constexpr f32 k_fSlab = 3.2f;                      // deep enough to hide a step
    static constexpr f32 k_fLip = 0.1f;                       // of a slab, above the land behind it
    // The last one lies half on its slab, and has to be above it.
    static constexpr CKVector3 k_avPlates[] = {
        {3.6f, k_fRoad, 22.0f}, {-3.6f, k_fRoad + k_fStep, 28.8f}, {3.6f, k_fFloor + k_fLip, 34.3f}};
};
Land::Knot GetLieOfValleys(const CKVector3& a_vPoint);
