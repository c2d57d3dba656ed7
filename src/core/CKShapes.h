#pragma once

// Boxes, segments, distances, headings and curves.

#include "core/CKMath.h"

#include <span>

// The points start + t * direction, t from 0 to 1, in a plane: (x, z) of the world as a rule.
struct CKSegment2D
{
    CKVector2 start;
    CKVector2 direction;
};

struct CKSegment3D
{
    CKVector3 start;
    CKVector3 delta;
};

// Touching counts.
bool SegmentIntersectsBox(const CKBox& a_rBox, const CKSegment3D& a_rSegment);
constexpr bool BoxesTouch(const CKBox& a_rA, const CKBox& a_rB)
{
    return a_rA.minimum.x <= a_rB.maximum.x && a_rA.maximum.x >= a_rB.minimum.x && a_rA.minimum.z <= a_rB.maximum.z &&
           a_rA.maximum.z >= a_rB.minimum.z && a_rA.minimum.y <= a_rB.maximum.y && a_rA.maximum.y >= a_rB.minimum.y;
}
// Equal boxes lie inside each other.
bool BoxInsideBox(const CKBox& a_rInner, const CKBox& a_rOuter);
// Its faces belong to a box.
constexpr bool IsPointInBox(const CKBox& a_rBox, const CKVector3& a_vPoint)
{
    return a_vPoint.x >= a_rBox.minimum.x && a_vPoint.x <= a_rBox.maximum.x && a_vPoint.y >= a_rBox.minimum.y &&
           a_vPoint.y <= a_rBox.maximum.y && a_vPoint.z >= a_rBox.minimum.z && a_vPoint.z <= a_rBox.maximum.z;
}
constexpr void ClampPointToBox(const CKBox& a_rBox, const CKVector3& a_vPoint, CKVector3& a_rvOut)
{
    // The maximum has the last word: it counts alone where an empty box has it below the minimum.
    auto clamp = [](f32 a_f, f32 a_fMinimum, f32 a_fMaximum) {
        return a_f > a_fMaximum ? a_fMaximum : a_f < a_fMinimum ? a_fMinimum : a_f;
    };
    a_rvOut = {clamp(a_vPoint.x, a_rBox.minimum.x, a_rBox.maximum.x),
               clamp(a_vPoint.y, a_rBox.minimum.y, a_rBox.maximum.y),
               clamp(a_vPoint.z, a_rBox.minimum.z, a_rBox.maximum.z)};
}
// The box around the moved box. Both may be the same.
void TransformBox(CKBox& a_rOut, const CKBox& a_rBox, const CKMatrix& a_rMatrix);
void GrowBoxByPoints(CKBox& a_rBox, const CKVector3* a_pPoints, u32 a_ui32Count);
void SetBoxFromCentre(CKBox& a_rBox, const CKVector3& a_vCentre, const CKVector3& a_vHalfExtents);
// The smallest sphere around both.
CKSphere EncloseSpheres(const CKSphere& a_rA, const CKSphere& a_rB);

// True when they cross, at t along A and u along B. Parallel segments don't, and leave both as they were.
bool IntersectSegments2D(const CKSegment2D& a_rA, const CKSegment2D& a_rB, f32& a_rfT, f32& a_rfU);
// How often the segment crosses the circle (0 to 2), and where along it, in order. A tangent gives the same place
// twice.
u32 IntersectSegmentCircle2D(const CKSegment2D& a_rSegment, const CKVector2& a_vCentre, f32 a_fRadius, f32& a_rfT1,
                             f32& a_rfT2);

// As seen from above.
constexpr CKVector3 FlattenXZ(const CKVector3& a_v)
{
    return {a_v.x, 0.0f, a_v.z};
}
inline f32 DistanceXZ(const CKVector3& a_vA, const CKVector3& a_vB)
{
    return LengthVector3(FlattenXZ(a_vA - a_vB));
}

inline bool IsWithinBoxAndRadius(const CKVector3& a_vA, const CKVector3& a_vB, f32 a_fHalfSize, f32 a_fRadiusSquared)
{
    CKVector3 d = a_vA - a_vB;
    return std::abs(d.x) <= a_fHalfSize && std::abs(d.z) <= a_fHalfSize && std::abs(d.y) <= a_fHalfSize &&
           LengthSquaredVector3(d) <= a_fRadiusSquared;
}
inline bool IsWithinBoxAndRadiusXZ(const CKVector3& a_vA, const CKVector3& a_vB, f32 a_fHalfSize, f32 a_fRadiusSquared)
{
    f32 x = a_vA.x - a_vB.x;
    f32 z = a_vA.z - a_vB.z;
    return std::abs(x) <= a_fHalfSize && std::abs(z) <= a_fHalfSize && x * x + z * z <= a_fRadiusSquared;
}
inline bool IsWithinDistance(const CKVector3& a_vA, const CKVector3& a_vB, f32 a_fDistance)
{
    return IsWithinBoxAndRadius(a_vA, a_vB, a_fDistance, a_fDistance * a_fDistance);
}
inline bool IsWithinDistanceXZ(const CKVector3& a_vA, const CKVector3& a_vB, f32 a_fDistance)
{
    return IsWithinBoxAndRadiusXZ(a_vA, a_vB, a_fDistance, a_fDistance * a_fDistance);
}

// Angles of a vector's projection on a plane, from the first axis named towards the second: 0 to two pi. A vector
// without length gives 0, one that stands upright on the plane pi / 2.
f32 HeadingAngle(const CKVector3& a_v);      // x, z
f32 HeadingAngleFromZ(const CKVector3& a_v); // z, x
f32 AngleInXY(const CKVector3& a_v);
f32 AngleInYZ(const CKVector3& a_v);

// Samples a Bezier curve at evenly spaced parameters, both ends included. A single sample is the first control point.
void EvalBezierCurve(std::span<const CKVector3> a_aControlPoints, std::span<CKVector3> a_aSamples);
constexpr void CubicBezierPoint(CKVector3& a_rvOut, const CKVector3& a_v0, const CKVector3& a_v1, const CKVector3& a_v2,
                                const CKVector3& a_v3, f32 a_fT)
{
    f32 s = 1.0f - a_fT;
    a_rvOut = a_v0 * (s * s * s) + a_v1 * (3.0f * a_fT * s * s) + a_v2 * (3.0f * a_fT * a_fT * s) +
              a_v3 * (a_fT * a_fT * a_fT);
}
