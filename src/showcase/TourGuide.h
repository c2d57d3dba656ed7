#pragma once

// Leads somebody who moves by himself to a closed curve, and round and round along it. Where the straight way to the
// curve is barred, it takes him back the way he came. Heights don't count.

#include "core/CKMath.h"

#include <vector>

class CKSplineBase;

class TourGuide
{
public:
    TourGuide(const CKSplineBase& a_rCurve, const CKVector3& a_vPosition);

    // One of these in every frame.
    void Watch(const CKVector3& a_vPosition);                       // he goes where he likes
    CKVector3 Lead(const CKVector3& a_vPosition, f32 a_fFrameTime); // the way to go, 1 long

    bool IsLost() const;       // he gets on neither way
    CKVector3 GetGoal() const; // on the curve

private:
    void ChooseNearestGoal(const CKVector3& a_vPosition);
    void MoveGoalAhead(const CKVector3& a_vPosition);
    bool ExtendTrail(const CKVector3& a_vPosition); // false: he hasn't gone a stride yet
    void ShortenTrail(const CKVector3& a_vPosition);

    const CKSplineBase& m_rCurve;
    f32 m_fGoal = 0.0f;               // along the curve
    std::vector<CKVector3> m_avTrail; // from where he last was on the curve; never empty
    bool m_bRetracing = false;
    u32 m_ui32Retreats = 0; // since he last was on the curve
    f32 m_fStalled = 0.0f;  // seconds without getting on
};
