#include "render/CKSpline4L.h"

#include "core/CKClass.h"

#include <algorithm>

static const CKClassDescriptor<CKSpline4L> s_Descriptor;

void CKSpline4L::SetPoints(std::vector<CKVector3> a_aPoints, f32 a_fLength)
{
    m_Points = std::move(a_aPoints);
    m_fLength = a_fLength;
    m_ui32LastNearest = 0;
    m_fLongestStep = 0.0f;
    for (std::size_t i = 1; i < m_Points.size(); ++i)
        m_fLongestStep = std::max(m_fLongestStep, DistanceVector3(m_Points[i - 1], m_Points[i]));
}

void CKSpline4L::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_ui8SegmentCount, m_fLength, m_fStep, m_ui8Mode);
    a_rIo.Counted<u32>(m_ControlPoints);
    a_rIo.Counted<u32>(m_Points);
    if (!a_rIo.IsReading())
        return;
    if (m_Points.size() < 2 || !(m_fLength > 0.0f))
    {
        a_rIo.MarkDamaged("has a curve without length");
        m_Points.clear();
        m_fLength = 0.0f;
    }
    SetPoints(std::move(m_Points), m_fLength);
}

void CKSpline4L::EvaluateAt(CKVector3& a_rvPoint, f32 a_fDistance, CKVector3* a_pvTangent) const
{
    if (m_Points.size() < 2)
        return FollowSegment({}, {}, 0.0f, a_rvPoint, a_pvTangent);
    const u32 last = u32(m_Points.size()) - 2;
    const f32 steps = std::min(std::max(0.0f, a_fDistance / m_fLength), 1.0f) * f32(last + 1);
    const u32 i = std::min(u32(steps), last);
    FollowSegment(m_Points[i], m_Points[i + 1], steps - f32(i), a_rvPoint, a_pvTangent);
}

// Squared, or the sum of the ways along the axes.
static f32 Measure(const CKVector3& a_vA, const CKVector3& a_vB, bool a_bEuclidean)
{
    const CKVector3 vWay = a_vB - a_vA;
    return a_bEuclidean ? LengthSquaredVector3(vWay) : std::abs(vWay.x) + std::abs(vWay.y) + std::abs(vWay.z);
}

// The first one of equally near points.
u32 CKSpline4L::FindNearestPoint(const CKVector3& a_vPoint, bool a_bEuclidean) const
{
    constexpr f32 k_fSqrt3 = 1.7320508f; // the sum of the ways along the axes is at most so many times the distance
    const f32 longestStep = a_bEuclidean ? m_fLongestStep : m_fLongestStep * k_fSqrt3;
    const u32 count = u32(m_Points.size());
    auto toDistance = [&](f32 a_fMeasure) { return a_bEuclidean ? FastSqrt(a_fMeasure) : a_fMeasure; };

    u32 nearest = m_ui32LastNearest;
    f32 least = Measure(m_Points[nearest], a_vPoint, a_bEuclidean);
    f32 leastDistance = toDistance(least);
    for (u32 i = 0; i < count;)
    {
        const f32 measure = Measure(m_Points[i], a_vPoint, a_bEuclidean);
        const f32 distance = toDistance(measure);
        if (measure < least || (measure == least && i < nearest))
        {
            nearest = i;
            least = measure;
            leastDistance = distance;
        }
        // The curve can't come near any faster than this.
        const f32 tooFar = 0.999f * (distance - leastDistance) / longestStep;
        i += tooFar < f32(count) ? 1 + u32(std::max(0.0f, tooFar)) : count;
    }
    return m_ui32LastNearest = nearest;
}

f32 CKSpline4L::GetDistanceNearestTo(const CKVector3& a_vPoint, bool a_bEuclidean) const
{
    if (m_Points.size() < 2)
        return 0.0f;
    const u32 last = u32(m_Points.size()) - 1;
    const f32 step = m_fLength / f32(last);
    const u32 nearest = FindNearestPoint(a_vPoint, a_bEuclidean);

    // How far the point lies on the way from one point to a neighbour, in steps; negative: on the other side.
    auto getShare = [&](u32 a_ui32From, u32 a_ui32To)
    {
        const CKVector3 vWay = m_Points[a_ui32To] - m_Points[a_ui32From];
        const f32 lengthSquared = LengthSquaredVector3(vWay);
        return lengthSquared > 0.0f ? DotVector3(vWay, a_vPoint - m_Points[a_ui32From]) / lengthSquared : 0.0f;
    };
    if (nearest < last)
        if (const f32 share = getShare(nearest, nearest + 1); share > 0.0f)
            return (f32(nearest) + share) * step;
    if (nearest > 0)
        if (const f32 share = getShare(nearest, nearest - 1); share > 0.0f)
            return (f32(nearest) - share) * step;
    // A closed curve ends where it starts.
    if (nearest == 0 && Measure(m_Points[0], a_vPoint, a_bEuclidean) == Measure(m_Points[last], a_vPoint, a_bEuclidean))
        if (const f32 share = getShare(last, last - 1); share > 0.0f)
            return (f32(last) - share) * step;
    return f32(nearest) * step;
}
