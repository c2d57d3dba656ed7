#include "render/CKSpline4.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"

#include <algorithm>

static const CKClassDescriptor<CKSpline4> s_Descriptor;

void CKSpline4::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_ui8SegmentCount, m_fLength, m_fStep, m_ui8Mode);
    a_rIo.Counted<u32>(m_ControlPoints);
    a_rIo.Counted<u32>(m_SegmentWords);
    a_rIo.Counted<u32>(m_SampleSegment);
    a_rIo.Counted<u32>(m_SampleT);
    a_rIo.Counted<u32>(m_SegmentEndFraction);
    if (!a_rIo.IsReading() || IsSound())
        return;
    a_rIo.MarkDamaged("has a curve whose tables don't fit");
    m_ui8SegmentCount = 0;
    m_fLength = 0.0f;
}

bool CKSpline4::IsSound() const
{
    return m_fLength > 0.0f && m_ui8SegmentCount != 0 && m_ControlPoints.size() >= 4u * m_ui8SegmentCount &&
           m_SegmentEndFraction.size() >= m_ui8SegmentCount && m_SampleT.size() >= 2 &&
           m_SampleSegment.size() == m_SampleT.size() &&
           *std::max_element(m_SampleSegment.begin(), m_SampleSegment.end()) < m_ui8SegmentCount;
}

CKSpline4::Place CKSpline4::FindPlace(f32 a_fDistance) const
{
    if (a_fDistance >= m_fLength)
        return {m_ui8SegmentCount - 1u, 1.0f};
    if (!(a_fDistance > 0.0f))
        return {0, 0.0f};
    const u32 last = u32(m_SampleT.size()) - 1;
    const f32 steps = a_fDistance / m_fLength * f32(last);
    const u32 sample = std::min(u32(steps), last - 1);
    const f32 share = steps - f32(sample);
    const u32 segment = m_SampleSegment[sample];
    const u32 nextSegment = m_SampleSegment[sample + 1];
    const f32 from = m_SampleT[sample];
    const f32 to = m_SampleT[sample + 1];
    if (segment == nextSegment)
        return {segment, from + (to - from) * share};
    const f32 end = m_SegmentEndFraction[segment];
    if (share < end)
        return {segment, from + (1.0f - from) * (share / end)};
    return {nextSegment, end < 1.0f ? to * (share - end) / (1.0f - end) : to};
}

void CKSpline4::EvaluateAt(CKVector3& a_rvPoint, f32 a_fDistance, CKVector3* a_pvTangent) const
{
    if (m_ui8SegmentCount == 0)
        return FollowSegment({}, {}, 0.0f, a_rvPoint, a_pvTangent);
    const Place place = FindPlace(a_fDistance);
    const f32 t = place.m_fParameter;
    const CKVector3* pPoints = &m_ControlPoints[4 * place.m_ui32Segment];
    CubicBezierPoint(a_rvPoint, pPoints[0], pPoints[1], pPoints[2], pPoints[3], t);
    if (!a_pvTangent)
        return;
    auto mix = [t](const CKVector3& a, const CKVector3& b) { return MixVector3(a, b, t); };
    const CKVector3 vMiddle = mix(pPoints[1], pPoints[2]);
    *a_pvTangent = mix(vMiddle, mix(pPoints[2], pPoints[3])) - mix(mix(pPoints[0], pPoints[1]), vMiddle);
    NormalizeVector3(*a_pvTangent);
}
