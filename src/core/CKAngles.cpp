#include "core/CKAngles.h"

#include "core/CKShapes.h"

f32 WrapAnglePositive(f32 a_fAngle)
{
    const f32 angle = std::fmod(a_fAngle, k_fTwoPi);
    const f32 positive = angle < 0.0f ? angle + k_fTwoPi : angle;
    return positive < k_fTwoPi ? positive : 0.0f;
}

f32 WrapAngleSigned(f32 a_fAngle)
{
    const f32 angle = std::remainder(a_fAngle, k_fTwoPi);
    return angle < k_fPi ? angle : -k_fPi;
}

CKVector3 GetLevelWay(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    CKVector3 vWay = FlattenXZ(a_vTo - a_vFrom);
    NormalizeVector3(vWay);
    return vWay;
}

f32 GetHeadingDelta(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    return WrapAnglePositive(HeadingAngle(a_vTo) - HeadingAngle(a_vFrom));
}

void RotateAboutY(CKVector3& a_rvDirection, f32 a_fAngle)
{
    if (a_rvDirection == CKVector3() || a_fAngle == 0.0f)
        return;
    const f32 c = std::cos(a_fAngle);
    const f32 s = std::sin(a_fAngle);
    a_rvDirection = {a_rvDirection.x * c - a_rvDirection.z * s, 0.0f, a_rvDirection.z * c + a_rvDirection.x * s};
    NormalizeVector3(a_rvDirection);
}

CKVector3 MakePointFan(const CKVector3& a_vCentre, CKVector3 a_vDirection, f32 a_fStep, f32 a_fRadius,
                       std::span<CKVector3> a_avPoints)
{
    for (CKVector3& rvPoint : a_avPoints)
    {
        RotateAboutY(a_vDirection, a_fStep);
        rvPoint = a_vCentre + FlattenXZ(a_vDirection) * a_fRadius;
    }
    return a_vDirection;
}
