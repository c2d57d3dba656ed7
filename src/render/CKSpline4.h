#pragma once

// Cubic Bezier segments, with a table that leads from distances to the segments' parameters.

#include "render/CKSplineBase.h"

#include <vector>

class CKSpline4 : public CKClass<CKSpline4, CKSplineBase, 12, 11>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void EvaluateAt(CKVector3& a_rvPoint, f32 a_fDistance, CKVector3* a_pvTangent = nullptr) const override;

    u8 m_ui8SegmentCount = 0;
    std::vector<CKVector3> m_ControlPoints; // four a segment
    // The table: samples at equal distances, from the curve's start to its end.
    std::vector<u8> m_SampleSegment;
    std::vector<f32> m_SampleT;
    std::vector<f32> m_SegmentEndFraction; // where, between two samples, each segment ends

    u8 m_ui8Mode = 0; // these are kept for the file
    f32 m_fStep = 0.0f;
    std::vector<u32> m_SegmentWords;

private:
    struct Place
    {
        u32 m_ui32Segment;
        f32 m_fParameter;
    };
    Place FindPlace(f32 a_fDistance) const;
    bool IsSound() const;
};
