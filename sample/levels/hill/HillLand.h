#pragma once

// The castle hill: terraces lead in a square once around it, from its foot up to the castle's court. Whoever looks
// along z has x on his left.

#include "authoring/stage/Land.h"

struct Hill
{
    static constexpr f32 k_fInner = 28.0f, k_fOuter = 44.0f;    // of the terraces, from the hill's middle
    static constexpr f32 k_fMargin = 1.0f;                      // of theirs, where nobody walks
    static constexpr f32 k_fWay = 0.5f * (k_fInner + k_fOuter); // runs along their middle
    static constexpr f32 k_fCourtSize = 13.0f;                  // each way
    static constexpr f32 k_fCliff = -15.0f;                     // z where the last terrace ends, high above the first

    // Heights, in the order of the way.
    static constexpr f32 k_fFoot = 2.5f, k_fYards = 6.5f, k_fStore = 10.5f, k_fChapel = 15.25f, k_fCourt = 19.5f;

    static constexpr f32 k_fCutFrom = -35.0f, k_fCutTo = -33.4f; // x of the rock across the first terrace

    // Across the terrace behind the hill. Between its inner edge and the castle's wall one gets out again.
    static constexpr f32 k_fGapFrom = -2.0f, k_fGapTo = -11.0f, k_fGapDepth = 3.5f;
    static constexpr f32 k_fGapWayOut = 33.5f;                             // z up to there
    static constexpr f32 k_fPlanksZ = 41.4f, k_fPlanks = k_fChapel + 3.2f; // lead over it

    // The ramp up to the court.
    static constexpr f32 k_fRampFrom = -34.0f, k_fRampTo = -13.0f, k_fRampZ = -9.5f, k_fRampHalfWidth = 4.5f;
};

constexpr CKVector3 k_vKeep = {2.0f, 0, 8.2f}; // its middle; it faces the court's front edge
constexpr CKVector3 k_vBasketToBeacon = {9.2f, 0, -2.2f};

Place GetHillWay(f32 a_fAlong); // so many metres from the foot, facing ahead, at height 0
f32 GetHillWayLength();
Land::Knot GetLieOfHill(const CKVector3& a_vPoint);
