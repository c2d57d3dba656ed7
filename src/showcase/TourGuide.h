#pragma once

// Leads somebody who moves by himself to a closed curve, and round and round along it. Heights don't count.

#include "core/CKMath.h"

class CKSplineBase;

class TourGuide
{
public:
    TourGuide(const CKSplineBase& a_rCurve, const CKVector3& a_vPosition);

    CKVector3 Lead(const CKVector3& a_vPosition, f32 a_fFrameTime); // the way to go, 1 long
    bool IsLost() const;                                            // he hasn't reached the curve for a long time
    CKVector3 GetGoal() const;

private:
    const CKSplineBase& m_rCurve;
    f32 m_fGoal = 0.0f; // along the curve
    f32 m_fWaited = 0.0f;
};
