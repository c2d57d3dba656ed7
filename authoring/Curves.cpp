#include "authoring/Curves.h"

#include "core/CKShapes.h"
#include "render/CKSpline4.h"
#include "render/CKSpline4L.h"

#include <algorithm>

void MakeCurve(CKSpline4& a_rCurve, std::span<const CKVector3> a_avControlPoints, u32 a_ui32Samples)
{
    constexpr u32 k_ui32Pieces = 256; // of each segment, as good as straight
    a_rCurve.m_ControlPoints.assign(a_avControlPoints.begin(), a_avControlPoints.end());
    a_rCurve.m_ui8SegmentCount = u8(a_avControlPoints.size() / 4);

    std::vector<f32> afDistances = {0.0f}; // after each piece
    for (u32 segment = 0; segment < a_rCurve.m_ui8SegmentCount; ++segment)
    {
        const CKVector3* p = &a_avControlPoints[4 * segment];
        CKVector3 vBefore = p[0];
        for (u32 i = 1; i <= k_ui32Pieces; ++i)
        {
            CKVector3 v;
            CubicBezierPoint(v, p[0], p[1], p[2], p[3], f32(i) / k_ui32Pieces);
            afDistances.push_back(afDistances.back() + DistanceVector3(vBefore, v));
            vBefore = v;
        }
    }
    a_rCurve.m_fLength = afDistances.back();

    const f32 step = a_rCurve.m_fLength / f32(a_ui32Samples - 1);
    u32 piece = 0;
    for (u32 i = 0; i < a_ui32Samples; ++i)
    {
        const f32 distance = f32(i) * step;
        while (piece + 2 < afDistances.size() && afDistances[piece + 1] < distance)
            ++piece;
        const f32 share = (distance - afDistances[piece]) / (afDistances[piece + 1] - afDistances[piece]);
        a_rCurve.m_SampleSegment.push_back(u8(piece / k_ui32Pieces));
        a_rCurve.m_SampleT.push_back((f32(piece % k_ui32Pieces) + share) / k_ui32Pieces);
    }
    for (u32 segment = 1; segment <= a_rCurve.m_ui8SegmentCount; ++segment)
    {
        const f32 steps = afDistances[segment * k_ui32Pieces] / step;
        a_rCurve.m_SegmentEndFraction.push_back(steps - std::floor(steps));
    }
}

void MakeCurveThrough(CKSpline4& a_rCurve, std::span<const CKVector3> a_avPoints)
{
    const std::size_t last = a_avPoints.size() - 1;
    const auto getSlope = [&](std::size_t i) // a sixth of the way between its neighbours
    { return (a_avPoints[std::min(i + 1, last)] - a_avPoints[i > 0 ? i - 1 : 0]) * (1.0f / 6.0f); };
    std::vector<CKVector3> avControlPoints;
    for (std::size_t i = 0; i < last; ++i)
        avControlPoints.insert(avControlPoints.end(), {a_avPoints[i], a_avPoints[i] + getSlope(i),
                                                       a_avPoints[i + 1] - getSlope(i + 1), a_avPoints[i + 1]});
    MakeCurve(a_rCurve, avControlPoints, u32(16 * last));
}

void MakeChain(CKSpline4L& a_rChain, const CKSpline4& a_rCurve, u32 a_ui32Points)
{
    std::vector<CKVector3> aPoints;
    for (u32 i = 0; i < a_ui32Points; ++i)
        aPoints.push_back(a_rCurve.GetPointAt(a_rCurve.GetLength() * f32(i) / f32(a_ui32Points - 1)));
    a_rChain.m_ControlPoints = a_rCurve.m_ControlPoints;
    a_rChain.m_ui8SegmentCount = a_rCurve.m_ui8SegmentCount;
    a_rChain.SetPoints(std::move(aPoints), a_rCurve.GetLength());
}

void MakeRoundTrip(CKSpline4& a_rCurve, std::span<const CKVector3> a_avCorners, f32 a_fBend)
{
    std::vector<CKVector3> aPoints;
    CKVector3 vEnd = a_avCorners.front();
    const auto addStraight = [&](const CKVector3& a_vTo)
    {
        const CKVector3 vThird = (a_vTo - vEnd) * (1.0f / 3.0f);
        aPoints.insert(aPoints.end(), {vEnd, vEnd + vThird, a_vTo - vThird, a_vTo});
    };
    for (std::size_t i = 1; i < a_avCorners.size(); ++i)
    {
        const CKVector3& vCorner = a_avCorners[i];
        const auto getLeg = [&](const CKVector3& a_vTo)
        { return (a_vTo - vCorner) * (a_fBend / DistanceVector3(a_vTo, vCorner)); };
        const CKVector3 vIn = getLeg(a_avCorners[i - 1]);
        const CKVector3 vOut = getLeg(a_avCorners[(i + 1) % a_avCorners.size()]);
        constexpr f32 k_fHandle = 0.45f; // of a leg: a right angle becomes a quarter circle
        addStraight(vCorner + vIn);
        vEnd = vCorner + vOut;
        aPoints.insert(aPoints.end(), {vCorner + vIn, vCorner + vIn * k_fHandle, vCorner + vOut * k_fHandle, vEnd});
    }
    addStraight(a_avCorners.front());
    MakeCurve(a_rCurve, aPoints, 1024);
}
