#pragma once

// Where things stand, and the chance that makes no two of them alike. Lengths are metres, angles degrees.

#include "authoring/Ease.h"
#include "camera/CKCameraPose.h"
#include "core/CKShapes.h"

constexpr CKVector3 k_vUpwards = {0.0f, 1.0f, 0.0f};

// The level unit vector of a heading, which counts from z towards x.
inline CKVector3 GetBearing(f32 a_fHeading)
{
    return GetHeadingVector(a_fHeading * k_fDegreesToRadians);
}

inline CKVector3 GetUnit(CKVector3 a_v)
{
    NormalizeVector3(a_v);
    return a_v;
}

CKBox MakeBoxBetween(const CKVector3& a_vCorner, const CKVector3& a_vOpposite); // whichever two they are

// A point and a heading. What stands there faces along its own z.
struct Place
{
    CKMatrix GetMatrix(f32 a_fScale = 1.0f) const;
    CKVector3 ToWorld(const CKVector3& a_vLocal) const { return TransformPoint(GetMatrix(), a_vLocal); }
    // Another place, as seen from this one.
    Place At(f32 a_fX, f32 a_fZ, f32 a_fTurn = 0.0f) const { return {ToWorld({a_fX, 0, a_fZ}), m_fHeading + a_fTurn}; }
    // So far away in a direction, looking back.
    Place Around(f32 a_fTurn, f32 a_fDistance) const { return At(0, 0, a_fTurn).At(0, a_fDistance, 180.0f); }
    Place Facing(const CKVector3& a_vTarget) const;

    CKVector3 m_vPoint;
    f32 m_fHeading = 0.0f;
};

// The same numbers in every run and on every machine.
class Dice
{
public:
    explicit Dice(u32 a_ui32Seed) : m_ui32State(a_ui32Seed * 7919u) {}

    f32 Roll(f32 a_fLow = 0.0f, f32 a_fHigh = 1.0f);
    f32 Spread(f32 a_fMost) { return Roll(-a_fMost, a_fMost); }
    bool OneIn(u32 a_ui32Count) { return Roll() * f32(a_ui32Count) < 1.0f; }
    CKVector3 RollDirection();
    template <class List>
    auto Pick(const List& a_rList)
    {
        return a_rList[std::size_t(Roll() * f32(std::size(a_rList)))];
    }

private:
    u32 m_ui32State;
};

// Soft ups and downs between -1 and 1, the largest about a unit wide. Each further octave is half as large.
f32 GetSwell(f32 a_fX, f32 a_fY, u32 a_ui32Octaves = 1);

// Red, green and blue from 0 to 1; light may be brighter.
using Tint = CKVector3;
constexpr Tint Rgb(u32 a_ui32Code)
{
    return Tint{f32(a_ui32Code >> 16), f32(a_ui32Code >> 8 & 255), f32(a_ui32Code & 255)} * (1.0f / 255.0f);
}
constexpr Tint Filter(const Tint& a_rA, const Tint& a_rB)
{
    return {a_rA.x * a_rB.x, a_rA.y * a_rB.y, a_rA.z * a_rB.z};
}
CKColour ToColour(const Tint& a_rTint, f32 a_fAlpha = 1.0f);
