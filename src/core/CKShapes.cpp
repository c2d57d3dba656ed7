#include "core/CKShapes.h"

#include <algorithm>
#include <utility>
#include <vector>

static CKVector3 Smaller(const CKVector3& a_vA, const CKVector3& a_vB)
{
    return {std::min(a_vA.x, a_vB.x), std::min(a_vA.y, a_vB.y), std::min(a_vA.z, a_vB.z)};
}

static CKVector3 Larger(const CKVector3& a_vA, const CKVector3& a_vB)
{
    return {std::max(a_vA.x, a_vB.x), std::max(a_vA.y, a_vB.y), std::max(a_vA.z, a_vB.z)};
}

// Looks for an axis that separates the two: the box's axes, then those across the segment and each of them. Every test
// is written so that NaN doesn't separate.
bool SegmentIntersectsBox(const CKBox& a_rBox, const CKSegment3D& a_rSegment)
{
    const CKVector3& s = a_rSegment.start;
    const CKVector3& d = a_rSegment.delta;
    auto isApart = [](f32 a_fStart, f32 a_fDelta, f32 a_fMinimum, f32 a_fMaximum)
    {
        f32 end = a_fStart + a_fDelta;
        return (a_fDelta < 0.0f ? a_fStart : end) < a_fMinimum || (a_fDelta < 0.0f ? end : a_fStart) > a_fMaximum;
    };
    if (isApart(s.x, d.x, a_rBox.minimum.x, a_rBox.maximum.x) ||
        isApart(s.z, d.z, a_rBox.minimum.z, a_rBox.maximum.z) || isApart(s.y, d.y, a_rBox.minimum.y, a_rBox.maximum.y))
        return false;
    CKVector3 offset = s * 2.0f + d - (a_rBox.minimum + a_rBox.maximum); // between the centres, doubled
    CKVector3 extent = a_rBox.maximum - a_rBox.minimum;
    CKVector3 across = CrossVector3(offset, d);
    CKVector3 length = {std::abs(d.x), std::abs(d.y), std::abs(d.z)};
    return !(std::abs(across.x) > length.z * extent.y + length.y * extent.z ||
             std::abs(across.y) > length.z * extent.x + length.x * extent.z ||
             std::abs(across.z) > length.x * extent.y + length.y * extent.x);
}

bool BoxInsideBox(const CKBox& a_rInner, const CKBox& a_rOuter)
{
    return Larger(a_rInner.maximum, a_rOuter.maximum) == a_rOuter.maximum &&
           Smaller(a_rInner.minimum, a_rOuter.minimum) == a_rOuter.minimum;
}

void TransformBox(CKBox& a_rOut, const CKBox& a_rBox, const CKMatrix& a_rMatrix)
{
    CKBox moved;
    moved.minimum = moved.maximum = a_rMatrix.position;
    auto addAxis = [&](const CKVector3& a_vAxis, f32 a_fMinimum, f32 a_fMaximum)
    {
        moved.minimum += Smaller(a_vAxis * a_fMinimum, a_vAxis * a_fMaximum);
        moved.maximum += Larger(a_vAxis * a_fMinimum, a_vAxis * a_fMaximum);
    };
    addAxis(a_rMatrix.right, a_rBox.minimum.x, a_rBox.maximum.x);
    addAxis(a_rMatrix.up, a_rBox.minimum.y, a_rBox.maximum.y);
    addAxis(a_rMatrix.at, a_rBox.minimum.z, a_rBox.maximum.z);
    a_rOut = moved;
}

void GrowBoxByPoints(CKBox& a_rBox, const CKVector3* a_pPoints, u32 a_ui32Count)
{
    for (u32 i = 0; i < a_ui32Count; ++i)
    {
        a_rBox.minimum = Smaller(a_rBox.minimum, a_pPoints[i]);
        a_rBox.maximum = Larger(a_rBox.maximum, a_pPoints[i]);
    }
}

void SetBoxFromCentre(CKBox& a_rBox, const CKVector3& a_vCentre, const CKVector3& a_vHalfExtents)
{
    const CKVector3 corners[] = {a_vCentre + a_vHalfExtents, a_vCentre - a_vHalfExtents};
    a_rBox = CKBox();
    GrowBoxByPoints(a_rBox, corners, 2);
}

CKSphere EncloseSpheres(const CKSphere& a_rA, const CKSphere& a_rB)
{
    CKVector3 vOffset = a_rB.centre - a_rA.centre;
    f32 distance = LengthVector3(vOffset);
    if (distance + a_rB.radius <= a_rA.radius)
        return a_rA;
    if (distance + a_rA.radius <= a_rB.radius)
        return a_rB;
    f32 radius = 0.5f * (distance + a_rA.radius + a_rB.radius);
    return {a_rA.centre + vOffset * ((radius - a_rA.radius) / distance), radius};
}

static f32 Cross(const CKVector2& a_vA, const CKVector2& a_vB)
{
    return a_vA.x * a_vB.y - a_vA.y * a_vB.x;
}

// Segments that meet at their ends cross, whatever rounding says.
static bool IsOnSegment(f32 a_fT)
{
    return a_fT >= -0.00001f && a_fT <= 1.00001f;
}

bool IntersectSegments2D(const CKSegment2D& a_rA, const CKSegment2D& a_rB, f32& a_rfT, f32& a_rfU)
{
    f32 denominator = Cross(a_rA.direction, a_rB.direction);
    if (denominator == 0.0f)
        return false;
    CKVector2 between = a_rB.start - a_rA.start;
    a_rfT = Cross(between, a_rB.direction) / denominator;
    if (!IsOnSegment(a_rfT))
        return false;
    a_rfU = Cross(between, a_rA.direction) / denominator;
    return IsOnSegment(a_rfU);
}

u32 IntersectSegmentCircle2D(const CKSegment2D& a_rSegment, const CKVector2& a_vCentre, f32 a_fRadius, f32& a_rfT1,
                             f32& a_rfT2)
{
    // The places where a t^2 + b t + c = 0.
    CKVector2 fromCentre = a_rSegment.start - a_vCentre;
    f32 a = DotVector2(a_rSegment.direction, a_rSegment.direction);
    f32 b = 2.0f * DotVector2(fromCentre, a_rSegment.direction);
    f32 c = DotVector2(fromCentre, fromCentre) - a_fRadius * a_fRadius;
    f32 discriminant = b * b - 4.0f * a * c;
    if (a == 0.0f || discriminant < 0.0f)
        return 0;
    f32 root = FastSqrt(discriminant);
    f32 factor = 0.5f / a;
    a_rfT1 = (-b - root) * factor;
    a_rfT2 = (root - b) * factor;
    if (IsOnSegment(a_rfT1) && IsOnSegment(a_rfT2))
        return 2;
    if (IsOnSegment(a_rfT2))
        a_rfT1 = a_rfT2;
    return IsOnSegment(a_rfT1) ? 1 : 0;
}

// From the first coordinate's axis towards the second's.
static f32 AngleInPlane(const CKVector3& a_v, f32 a_fFirst, f32 a_fSecond)
{
    if (a_v == CKVector3())
        return 0.0f;
    f32 length = FastSqrt(a_fFirst * a_fFirst + a_fSecond * a_fSecond);
    f32 cosine = length > 0.0f ? a_fFirst / length : 0.0f;
    if (cosine >= 1.0f)
        return 0.0f;
    if (cosine <= -1.0f)
        return k_fPi;
    f32 angle = std::acos(cosine);
    return a_fSecond < 0.0f ? k_fTwoPi - angle : angle;
}

f32 HeadingAngle(const CKVector3& a_v)
{
    return AngleInPlane(a_v, a_v.x, a_v.z);
}

f32 HeadingAngleFromZ(const CKVector3& a_v)
{
    return AngleInPlane(a_v, a_v.z, a_v.x);
}

f32 AngleInXY(const CKVector3& a_v)
{
    return AngleInPlane(a_v, a_v.x, a_v.y);
}

f32 AngleInYZ(const CKVector3& a_v)
{
    return AngleInPlane(a_v, a_v.y, a_v.z);
}

void EvalBezierCurve(std::span<const CKVector3> a_aControlPoints, std::span<CKVector3> a_aSamples)
{
    // Kept between calls, so that effects that draw curves every frame don't allocate.
    static thread_local std::vector<CKVector3> s_aPoints;
    if (a_aControlPoints.empty())
        return;
    for (std::size_t i = 0; i < a_aSamples.size(); ++i)
    {
        f32 t = i == 0 ? 0.0f : static_cast<f32>(i) / static_cast<f32>(a_aSamples.size() - 1);
        s_aPoints.assign(a_aControlPoints.begin(), a_aControlPoints.end());
        for (std::size_t count = s_aPoints.size() - 1; count > 0; --count)
            for (std::size_t j = 0; j < count; ++j)
                s_aPoints[j] = s_aPoints[j] * (1.0f - t) + s_aPoints[j + 1] * t;
        a_aSamples[i] = s_aPoints[0];
    }
}
