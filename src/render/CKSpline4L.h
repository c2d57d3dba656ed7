#pragma once

// A curve as a chain of points at equal distances.

#include "render/CKSplineBase.h"

#include <vector>

class CKSpline4L : public CKClass<CKSpline4L, CKSplineBase, 12, 31>
{
public:
    void SetPoints(std::vector<CKVector3> a_aPoints, f32 a_fLength);
    void TransferBody(CKBodyIo& a_rIo) override;
    void EvaluateAt(CKVector3& a_rvPoint, f32 a_fDistance, CKVector3* a_pvTangent = nullptr) const override;

    // How far along the curve its point nearest to this one lies. Not euclidean: by the sum of the ways along the axes.
    f32 GetDistanceNearestTo(const CKVector3& a_vPoint, bool a_bEuclidean) const;

    u8 m_ui8SegmentCount = 0; // these are kept for the file
    u8 m_ui8Mode = 0;
    f32 m_fStep = 0.0f;
    std::vector<CKVector3> m_ControlPoints;

    std::vector<CKVector3> m_Points; // changed through SetPoints

private:
    u32 FindNearestPoint(const CKVector3& a_vPoint, bool a_bEuclidean) const;

    f32 m_fLongestStep = 0.0f;         // from one point to the next
    mutable u32 m_ui32LastNearest = 0; // who asks again hasn't gone far
};
