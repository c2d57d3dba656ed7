#pragma once

// Curves from control points, for the sample data and the tests.

#include "core/CKMath.h"

#include <span>

class CKSpline4;
class CKSpline4L;

// Four control points a segment. The table gets so many samples.
void MakeCurve(CKSpline4& a_rCurve, std::span<const CKVector3> a_avControlPoints, u32 a_ui32Samples = 64);

// Smoothly from point to point.
void MakeCurveThrough(CKSpline4& a_rCurve, std::span<const CKVector3> a_avPoints);

// The same curve as a chain of points.
void MakeChain(CKSpline4L& a_rChain, const CKSpline4& a_rCurve, u32 a_ui32Points);

// A round trip from the first point on: straight from one to the next, and around each of the others in a bend that
// begins so far before it. The first point lies on a straight.
void MakeRoundTrip(CKSpline4& a_rCurve, std::span<const CKVector3> a_avCorners, f32 a_fBend);
