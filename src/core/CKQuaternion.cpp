#include "core/CKQuaternion.h"

#include <algorithm>

static constexpr f32 k_fNearlyOne = 0.9999f; // of cosines and sines

static CKVector3 VectorPart(const CKQuaternion& a_rQuat)
{
    return {a_rQuat.x, a_rQuat.y, a_rQuat.z};
}

static CKQuaternion MakeQuat(const CKVector3& a_v, f32 a_fW)
{
    return {a_v.x, a_v.y, a_v.z, a_fW};
}

static f32 DotQuat(const CKQuaternion& a_rA, const CKQuaternion& a_rB)
{
    return a_rA.x * a_rB.x + a_rA.y * a_rB.y + a_rA.z * a_rB.z + a_rA.w * a_rB.w;
}

static CKQuaternion CombineQuats(const CKQuaternion& a_rA, f32 a_fA, const CKQuaternion& a_rB, f32 a_fB)
{
    return MakeQuat(VectorPart(a_rA) * a_fA + VectorPart(a_rB) * a_fB, a_rA.w * a_fA + a_rB.w * a_fB);
}

void NormalizeQuat(CKQuaternion& a_rQuat)
{
    f32 lengthSquared = DotQuat(a_rQuat, a_rQuat);
    if (lengthSquared > 0.001f)
    {
        f32 factor = FastInvSqrt(lengthSquared);
        a_rQuat = MakeQuat(VectorPart(a_rQuat) * factor, a_rQuat.w * factor);
    }
    else
    {
        a_rQuat = CKQuaternion();
    }
}

void MultiplyQuat(CKQuaternion& a_rOut, const CKQuaternion& a_rA, const CKQuaternion& a_rB)
{
    CKVector3 a = VectorPart(a_rA);
    CKVector3 b = VectorPart(a_rB);
    a_rOut = MakeQuat(b * a_rA.w + a * a_rB.w + CrossVector3(a, b), a_rA.w * a_rB.w - DotVector3(a, b));
}

void RotateQuat(CKQuaternion& a_rQuat, CKVector3 a_vAxis, f32 a_fDegrees)
{
    if (NormalizeVector3(a_vAxis) == 0.0f)
        return;
    f32 half = a_fDegrees * k_fDegreesToRadians * 0.5f;
    MultiplyQuat(a_rQuat, a_rQuat, MakeQuat(a_vAxis * std::sin(half), std::cos(half)));
}

void SlerpQuat(CKQuaternion& a_rOut, const CKQuaternion& a_rA, const CKQuaternion& a_rB, f32 a_fT)
{
    f32 cosine = DotQuat(a_rA, a_rB);
    f32 side = cosine < 0.0f ? -1.0f : 1.0f; // b and -b are the same rotation; the nearer one gives the shorter way
    cosine *= side;
    f32 weightA = 1.0f - a_fT;
    f32 weightB = a_fT;
    if (cosine < k_fNearlyOne)
    {
        f32 angle = std::acos(cosine);
        f32 sine = std::sin(angle);
        weightA = std::sin(weightA * angle) / sine;
        weightB = std::sin(weightB * angle) / sine;
    }
    a_rOut = CombineQuats(a_rA, weightA, a_rB, weightB * side);
}

void QuatFromEulerDegrees(CKQuaternion& a_rOut, const CKVector3& a_vDegrees)
{
    CKVector3 half = a_vDegrees * k_fDegreesToRadians * 0.5f;
    f32 cx = std::cos(half.x), sx = std::sin(half.x);
    f32 cy = std::cos(half.y), sy = std::sin(half.y);
    f32 cz = std::cos(half.z), sz = std::sin(half.z);
    a_rOut = {sx * cy * cz - cx * sy * sz, cx * sy * cz + sx * cy * sz, cx * cy * sz - sx * sy * cz,
              cx * cy * cz + sx * sy * sz};
}

void QuatToEulerDegrees(const CKQuaternion& a_rQuat, CKVector3& a_rvOut)
{
    const auto [x, y, z, w] = a_rQuat;
    f32 sineY = 2.0f * (w * y - x * z);
    CKVector3 angles;
    if (std::abs(sineY) < k_fNearlyOne)
    {
        angles.x = std::atan2(2.0f * (y * z + w * x), 1.0f - 2.0f * (x * x + y * y));
        angles.y = std::atan2(sineY, FastSqrt(1.0f - sineY * sineY));
        angles.z = std::atan2(2.0f * (x * y + z * w), 1.0f - 2.0f * (y * y + z * z));
    }
    else
    {
        angles.x = std::atan2(2.0f * (w * x - y * z), 1.0f - 2.0f * (x * x + z * z));
        angles.y = std::copysign(k_fPi / 2.0f, sineY);
    }
    a_rvOut = angles * k_fRadiansToDegrees;
}

void QuatFromMatrix(CKQuaternion& a_rOut, const CKMatrix& a_rMatrix)
{
    const CKVector3& right = a_rMatrix.right;
    const CKVector3& up = a_rMatrix.up;
    const CKVector3& at = a_rMatrix.at;
    // Four times the squares of x, y, z and w; the largest one is safe to divide by.
    f32 xx = 1.0f + right.x - up.y - at.z;
    f32 yy = 1.0f - right.x + up.y - at.z;
    f32 zz = 1.0f - right.x - up.y + at.z;
    f32 ww = 1.0f + right.x + up.y + at.z;
    f32 largest = std::max({xx, yy, zz, ww});
    CKQuaternion quat;
    if (largest == ww)
        quat = {up.z - at.y, at.x - right.z, right.y - up.x, ww};
    else if (largest == xx)
        quat = {xx, right.y + up.x, at.x + right.z, up.z - at.y};
    else if (largest == yy)
        quat = {right.y + up.x, yy, up.z + at.y, at.x - right.z};
    else
        quat = {at.x + right.z, up.z + at.y, zz, right.y - up.x};
    f32 factor = 0.5f * FastInvSqrt(largest);
    a_rOut = MakeQuat(VectorPart(quat) * factor, quat.w * factor);
}

void QuatFromMatrixNormalized(CKQuaternion& a_rOut, const CKMatrix& a_rMatrix)
{
    QuatFromMatrix(a_rOut, a_rMatrix);
    NormalizeQuat(a_rOut);
}

// Scale: 2 divided by the quaternion's squared length.
static void ScaledQuatToMatrix(const CKQuaternion& a_rQuat, CKMatrix& a_rOut, f32 a_fScale)
{
    const auto [x, y, z, w] = a_rQuat;
    const f32 k = a_fScale;
    a_rOut = CKMatrix();
    a_rOut.right = {1.0f - k * (y * y + z * z), k * (x * y + z * w), k * (x * z - y * w)};
    a_rOut.up = {k * (x * y - z * w), 1.0f - k * (x * x + z * z), k * (y * z + x * w)};
    a_rOut.at = {k * (x * z + y * w), k * (y * z - x * w), 1.0f - k * (x * x + y * y)};
    a_rOut.flags = CKMatrix::k_ui32Orthonormal;
}

void QuatToMatrix(const CKQuaternion& a_rQuat, CKMatrix& a_rOut)
{
    f32 lengthSquared = DotQuat(a_rQuat, a_rQuat);
    ScaledQuatToMatrix(a_rQuat, a_rOut, lengthSquared > 0.0f ? 2.0f / lengthSquared : 0.0f);
}

void UnitQuatToMatrix(const CKQuaternion& a_rQuat, CKMatrix& a_rOut)
{
    ScaledQuatToMatrix(a_rQuat, a_rOut, 2.0f);
}

void QuatToAxisAngle(const CKQuaternion& a_rQuat, CKVector3& a_rvAxis, f32& a_rfDegrees)
{
    a_rvAxis = VectorPart(a_rQuat);
    f32 sine = NormalizeVector3(a_rvAxis);
    if (sine == 0.0f)
        a_rvAxis = {1.0f, 0.0f, 0.0f};
    a_rfDegrees = 2.0f * std::atan2(sine, a_rQuat.w) * k_fRadiansToDegrees;
}
