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
// Where the hollow way is widest, looking on along the road.
Place GetClearing();
constexpr f32 k_fClearingRadius = 6.8f;
Land::Knot GetLieOfValleys(const CKVector3& a_vPoint);
