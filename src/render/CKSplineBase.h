#pragma once

// A curve through the world, asked by the distance along it.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CKSplineBase : public CKClass<CKSplineBase, CKBaseObject, 12, 28>
{
public:
    // The tangent is a unit vector. A damaged curve is a point at the origin.
    virtual void EvaluateAt(CKVector3& a_rvPoint, f32 a_fDistance, CKVector3* a_pvTangent = nullptr) const = 0;
    CKVector3 GetPointAt(f32 a_fDistance, CKVector3* a_pvTangent = nullptr) const;
    f32 GetLength() const { return m_fLength; }

    f32 m_fLength = 0.0f;

protected:
    static void FollowSegment(const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fShare, CKVector3& a_rvPoint,
                              CKVector3* a_pvTangent);
};
