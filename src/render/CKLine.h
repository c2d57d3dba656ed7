#pragma once

// Straight segments.

#include "render/CKSplineBase.h"

#include <vector>

class CKLine : public CKClass<CKLine, CKSplineBase, 12, 30>
{
public:
    void SetPoints(std::vector<CKVector3> a_aPoints); // no two neighbours in the same place
    void TransferBody(CKBodyIo& a_rIo) override;
    // Before the start, the first segment goes on.
    void EvaluateAt(CKVector3& a_rvPoint, f32 a_fDistance, CKVector3* a_pvTangent = nullptr) const override;

    std::vector<CKVector3> m_Points;
    std::vector<f32> m_SegmentLengths;

private:
    void AddUpLengths();

    std::vector<f32> m_afSegmentEnds; // distances from the start
};
