#include "render/CKLine.h"

#include "core/CKClass.h"

#include <algorithm>
#include <numeric>

static const CKClassDescriptor<CKLine> s_Descriptor;

void CKLine::SetPoints(std::vector<CKVector3> a_aPoints)
{
    m_Points = std::move(a_aPoints);
    m_SegmentLengths.clear();
    for (std::size_t i = 1; i < m_Points.size(); ++i)
        m_SegmentLengths.push_back(DistanceVector3(m_Points[i - 1], m_Points[i]));
    AddUpLengths();
    m_fLength = m_afSegmentEnds.empty() ? 0.0f : m_afSegmentEnds.back();
}

void CKLine::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    u8 ui8Segments = u8(m_SegmentLengths.size());
    a_rIo.Fields(ui8Segments, m_fLength);
    a_rIo.Elements(m_Points, ui8Segments + 1);
    a_rIo.Elements(m_SegmentLengths, ui8Segments);
    if (!a_rIo.IsReading())
        return;
    bool bLong = std::all_of(m_SegmentLengths.begin(), m_SegmentLengths.end(), [](f32 f) { return f > 0.0f; });
    if (!bLong || m_SegmentLengths.empty() || m_Points.size() != m_SegmentLengths.size() + 1)
    {
        a_rIo.MarkDamaged("has a segment without length");
        return SetPoints({});
    }
    AddUpLengths();
}

void CKLine::AddUpLengths()
{
    m_afSegmentEnds.resize(m_SegmentLengths.size());
    std::partial_sum(m_SegmentLengths.begin(), m_SegmentLengths.end(), m_afSegmentEnds.begin());
}

void CKLine::EvaluateAt(CKVector3& a_rvPoint, f32 a_fDistance, CKVector3* a_pvTangent) const
{
    if (m_afSegmentEnds.empty())
        return FollowSegment({}, {}, 0.0f, a_rvPoint, a_pvTangent);
    a_fDistance = std::min(a_fDistance, m_fLength);
    auto itEnd = std::lower_bound(m_afSegmentEnds.begin(), m_afSegmentEnds.end() - 1, a_fDistance);
    const std::size_t segment = std::size_t(itEnd - m_afSegmentEnds.begin());
    const f32 start = segment == 0 ? 0.0f : m_afSegmentEnds[segment - 1];
    FollowSegment(m_Points[segment], m_Points[segment + 1], (a_fDistance - start) / m_SegmentLengths[segment],
                  a_rvPoint, a_pvTangent);
}
