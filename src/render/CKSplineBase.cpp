#include "render/CKSplineBase.h"

CKVector3 CKSplineBase::GetPointAt(f32 a_fDistance, CKVector3* a_pvTangent) const
{
    CKVector3 vPoint;
    EvaluateAt(vPoint, a_fDistance, a_pvTangent);
    return vPoint;
}

void CKSplineBase::FollowSegment(const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fShare, CKVector3& a_rvPoint,
                                 CKVector3* a_pvTangent)
{
    CKVector3 vWay = a_vTo - a_vFrom;
    a_rvPoint = a_vFrom + vWay * a_fShare;
    if (!a_pvTangent)
        return;
    NormalizeVector3(vWay);
    *a_pvTangent = vWay;
}
