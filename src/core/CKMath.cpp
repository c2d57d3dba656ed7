#include "core/CKMath.h"

#include <algorithm>
#include <cstring>
#include <new>

CKMatrix* CreateMatrix()
{
    return new (std::nothrow) CKMatrix();
}

void DestroyMatrix(CKMatrix* a_pMatrix)
{
    delete a_pMatrix;
}

void UpdateMatrixFlags(CKMatrix& a_rMatrix)
{
    constexpr f32 k_fTolerance = 0.001f; // on squared lengths and on cosines
    const CKVector3 axes[] = {a_rMatrix.right, a_rMatrix.up, a_rMatrix.at};
    bool unit = true;
    bool perpendicular = true;
    for (u32 i = 0; i < 3; ++i)
    {
        const CKVector3& next = axes[(i + 1) % 3];
        f32 lengthSquared = LengthSquaredVector3(axes[i]);
        f32 dot = DotVector3(axes[i], next);
        unit &= std::abs(lengthSquared - 1.0f) <= k_fTolerance;
        perpendicular &= dot * dot <= k_fTolerance * k_fTolerance * lengthSquared * LengthSquaredVector3(next);
    }
    const CKMatrix fresh;
    bool identity =
        axes[0] == fresh.right && axes[1] == fresh.up && axes[2] == fresh.at && a_rMatrix.position == fresh.position;

    ClearMatrixFlags(a_rMatrix, CKMatrix::k_ui32AllFlags);
    a_rMatrix.flags |= (unit ? CKMatrix::k_ui32UnitAxes : 0) | (perpendicular ? CKMatrix::k_ui32PerpendicularAxes : 0) |
                       (identity ? CKMatrix::k_ui32Identity : 0);
}

// `at` keeps its direction, `up` its plane with `at`, and a mirrored matrix stays mirrored.
void OrthonormalizeMatrix(CKMatrix& a_rMatrix)
{
    CKVector3& right = a_rMatrix.right;
    CKVector3& up = a_rMatrix.up;
    CKVector3& at = a_rMatrix.at;
    NormalizeVector3(at);
    up -= at * DotVector3(up, at);
    NormalizeVector3(up);
    right -= at * DotVector3(right, at) + up * DotVector3(right, up);
    NormalizeVector3(right);
    UpdateMatrixFlags(a_rMatrix);
}

// Rotations stay rotations under products and inversion; of other axes nothing is known afterwards.
static u32 FlagsOfResult(u32 a_ui32Flags)
{
    bool orthonormal = (a_ui32Flags & CKMatrix::k_ui32Orthonormal) == CKMatrix::k_ui32Orthonormal;
    return orthonormal ? CKMatrix::k_ui32Orthonormal : 0;
}

void MultiplyMatrices(CKMatrix& a_rOut, const CKMatrix& a_rFirst, const CKMatrix& a_rThen)
{
    CKMatrix product;
    product.right = TransformVector(a_rThen, a_rFirst.right);
    product.up = TransformVector(a_rThen, a_rFirst.up);
    product.at = TransformVector(a_rThen, a_rFirst.at);
    product.position = TransformPoint(a_rThen, a_rFirst.position);
    product.flags = FlagsOfResult(a_rFirst.flags & a_rThen.flags);
    a_rOut = product;
}

void AddMatrices(CKMatrix& a_rOut, const CKMatrix& a_rA, const CKMatrix& a_rB)
{
    a_rOut.right = a_rA.right + a_rB.right;
    a_rOut.up = a_rA.up + a_rB.up;
    a_rOut.at = a_rA.at + a_rB.at;
    a_rOut.position = a_rA.position + a_rB.position;
    ClearMatrixFlags(a_rOut, CKMatrix::k_ui32UnitAxes | CKMatrix::k_ui32Identity);
}

void InvertMatrix(CKMatrix& a_rOut, const CKMatrix& a_rMatrix)
{
    // The columns of the inverse are the cross products of the axes, divided by the volume that they span.
    CKVector3 columnX = CrossVector3(a_rMatrix.up, a_rMatrix.at);
    CKVector3 columnY = CrossVector3(a_rMatrix.at, a_rMatrix.right);
    CKVector3 columnZ = CrossVector3(a_rMatrix.right, a_rMatrix.up);
    f32 volume = DotVector3(a_rMatrix.right, columnX);
    f32 factor = volume == 0.0f ? 0.0f : 1.0f / volume;

    CKMatrix inverse;
    inverse.right = CKVector3{columnX.x, columnY.x, columnZ.x} * factor;
    inverse.up = CKVector3{columnX.y, columnY.y, columnZ.y} * factor;
    inverse.at = CKVector3{columnX.z, columnY.z, columnZ.z} * factor;
    inverse.position = -TransformVector(inverse, a_rMatrix.position);
    inverse.flags = FlagsOfResult(a_rMatrix.flags);
    a_rOut = inverse;
}

void MakeAxisRotation(CKMatrix& a_rMatrix, u32 a_ui32Axis, f32 a_fAngle)
{
    f32 c = std::cos(a_fAngle);
    f32 s = std::sin(a_fAngle);
    a_rMatrix.flags = CKMatrix::k_ui32Orthonormal;
    switch (a_ui32Axis)
    {
    case k_AxisZ:
        a_rMatrix.right = {c, s, 0.0f};
        a_rMatrix.up = {-s, c, 0.0f};
        a_rMatrix.at = {0.0f, 0.0f, 1.0f};
        break;
    case k_AxisY:
        a_rMatrix.right = {c, 0.0f, -s};
        a_rMatrix.up = {0.0f, 1.0f, 0.0f};
        a_rMatrix.at = {s, 0.0f, c};
        break;
    case k_AxisX:
        a_rMatrix.right = {1.0f, 0.0f, 0.0f};
        a_rMatrix.up = {0.0f, c, s};
        a_rMatrix.at = {0.0f, -s, c};
        break;
    }
}

void SetMatrixRotation(CKMatrix& a_rMatrix, CKVector3 a_vAxis, f32 a_fDegrees)
{
    a_rMatrix = CKMatrix();
    if (NormalizeVector3(a_vAxis) == 0.0f)
        return;
    f32 c = std::cos(a_fDegrees * k_fDegreesToRadians);
    f32 s = std::sin(a_fDegrees * k_fDegreesToRadians);
    auto turn = [&](CKVector3& a_rv)
    { a_rv = a_rv * c + CrossVector3(a_vAxis, a_rv) * s + a_vAxis * (DotVector3(a_vAxis, a_rv) * (1.0f - c)); };
    turn(a_rMatrix.right);
    turn(a_rMatrix.up);
    turn(a_rMatrix.at);
    a_rMatrix.flags = CKMatrix::k_ui32Orthonormal;
}

void RotateMatrixAboutPoint(CKMatrix& a_rMatrix, CKVector3 a_vPoint, CKVector3 a_vAxis, f32 a_fDegrees)
{
    CKMatrix rotation;
    SetMatrixRotation(rotation, a_vAxis, a_fDegrees);
    a_rMatrix.right = TransformVector(rotation, a_rMatrix.right);
    a_rMatrix.up = TransformVector(rotation, a_rMatrix.up);
    a_rMatrix.at = TransformVector(rotation, a_rMatrix.at);
    a_rMatrix.position = TransformVector(rotation, a_rMatrix.position - a_vPoint) + a_vPoint;
    ClearMatrixFlags(a_rMatrix, CKMatrix::k_ui32Identity);
}

void RotateMatrixInPlace(CKMatrix& a_rMatrix, CKVector3 a_vAxis, f32 a_fDegrees)
{
    CKVector3 position = a_rMatrix.position;
    RotateMatrixAboutPoint(a_rMatrix, position, a_vAxis, a_fDegrees);
    a_rMatrix.position = position;
}

// First' = c first - s second, second' = s first + c second.
static void TurnAxes(CKMatrix& a_rMatrix, CKVector3& a_rvFirst, CKVector3& a_rvSecond, f32 a_fDegrees)
{
    f32 c = std::cos(a_fDegrees * k_fDegreesToRadians);
    f32 s = std::sin(a_fDegrees * k_fDegreesToRadians);
    CKVector3 first = a_rvFirst;
    a_rvFirst = first * c - a_rvSecond * s;
    a_rvSecond = first * s + a_rvSecond * c;
    ClearMatrixFlags(a_rMatrix, CKMatrix::k_ui32Identity);
}

void RotateMatrixAboutAt(CKMatrix& a_rMatrix, f32 a_fDegrees)
{
    TurnAxes(a_rMatrix, a_rMatrix.right, a_rMatrix.up, a_fDegrees);
}

void RotateMatrixAboutUp(CKMatrix& a_rMatrix, f32 a_fDegrees)
{
    TurnAxes(a_rMatrix, a_rMatrix.right, a_rMatrix.at, a_fDegrees);
}

// The unit vector along a x b; false if the two are too nearly parallel to tell.
static bool UnitCross(CKVector3& a_rvOut, const CKVector3& a_vA, const CKVector3& a_vB)
{
    constexpr f32 k_fParallel = 0.0175f;
    CKVector3 cross = CrossVector3(a_vA, a_vB);
    f32 lengthSquared = LengthSquaredVector3(cross);
    if (lengthSquared < k_fParallel)
        return false;
    a_rvOut = cross * FastInvSqrt(lengthSquared);
    return true;
}

static bool SetMatrixAxes(CKMatrix& a_rMatrix, const CKVector3& a_vRight, const CKVector3& a_vUp,
                          const CKVector3& a_vAt)
{
    a_rMatrix.right = a_vRight;
    a_rMatrix.up = a_vUp;
    a_rMatrix.at = a_vAt;
    a_rMatrix.flags = CKMatrix::k_ui32Orthonormal;
    return true;
}

bool MakeFrameFromRight(CKMatrix& a_rMatrix, CKVector3 a_vRight, CKVector3 a_vUpHint)
{
    CKVector3 at;
    return UnitCross(at, a_vRight, a_vUpHint) && SetMatrixAxes(a_rMatrix, a_vRight, CrossVector3(at, a_vRight), at);
}

bool MakeFrameFromUp(CKMatrix& a_rMatrix, CKVector3 a_vUp, CKVector3 a_vRightHint)
{
    CKVector3 at;
    return UnitCross(at, a_vRightHint, a_vUp) && SetMatrixAxes(a_rMatrix, CrossVector3(a_vUp, at), a_vUp, at);
}

bool MakeFrameFromUpByRight(CKMatrix& a_rMatrix, CKVector3 a_vUp, CKVector3 a_vAtHint)
{
    CKVector3 right;
    return UnitCross(right, a_vUp, a_vAtHint) && SetMatrixAxes(a_rMatrix, right, a_vUp, CrossVector3(right, a_vUp));
}

bool MakeFrameFromAtByUp(CKMatrix& a_rMatrix, CKVector3 a_vAt, CKVector3 a_vRightHint)
{
    CKVector3 up;
    return UnitCross(up, a_vAt, a_vRightHint) && SetMatrixAxes(a_rMatrix, CrossVector3(up, a_vAt), up, a_vAt);
}

bool MakeFrameFromAt(CKMatrix& a_rMatrix, CKVector3 a_vAt, CKVector3 a_vUpHint)
{
    CKVector3 right;
    return UnitCross(right, a_vUpHint, a_vAt) && SetMatrixAxes(a_rMatrix, right, CrossVector3(a_vAt, right), a_vAt);
}

void MatrixTransformPoints(const CKMatrix& a_rMatrix, CKVector3* a_pOut, const CKVector3* a_pIn, u32 a_ui32Count)
{
    std::transform(a_pIn, a_pIn + a_ui32Count, a_pOut,
                   [&](const CKVector3& a_v) { return TransformPoint(a_rMatrix, a_v); });
}

void MatrixTransformVectors(const CKMatrix& a_rMatrix, CKVector3* a_pOut, const CKVector3* a_pIn, u32 a_ui32Count)
{
    std::transform(a_pIn, a_pIn + a_ui32Count, a_pOut,
                   [&](const CKVector3& a_v) { return TransformVector(a_rMatrix, a_v); });
}

void InverseTransformPoints(const CKMatrix& a_rMatrix, CKVector3* a_pOut, const CKVector3* a_pIn, u32 a_ui32Count)
{
    std::transform(a_pIn, a_pIn + a_ui32Count, a_pOut,
                   [&](const CKVector3& a_v) { return InverseTransformPoint(a_rMatrix, a_v); });
}

void InverseRotateVectors(const CKMatrix& a_rMatrix, CKVector3* a_pOut, const CKVector3* a_pIn, u32 a_ui32Count)
{
    std::transform(a_pIn, a_pIn + a_ui32Count, a_pOut,
                   [&](const CKVector3& a_v) { return InverseRotateVector(a_rMatrix, a_v); });
}

template <class Function>
static void TransformStrided(void* a_pOut, u32 a_ui32OutStride, const void* a_pIn, u32 a_ui32InStride, u32 a_ui32Count,
                             Function a_Function)
{
    u8* out = static_cast<u8*>(a_pOut);
    const u8* in = static_cast<const u8*>(a_pIn);
    for (u32 i = 0; i < a_ui32Count; ++i, out += a_ui32OutStride, in += a_ui32InStride)
    {
        CKVector3 v;
        std::memcpy(&v, in, sizeof(v));
        v = a_Function(v);
        std::memcpy(out, &v, sizeof(v));
    }
}

void TransformPointsStrided(const CKMatrix& a_rMatrix, void* a_pOut, u32 a_ui32OutStride, const void* a_pIn,
                            u32 a_ui32InStride, u32 a_ui32Count)
{
    TransformStrided(a_pOut, a_ui32OutStride, a_pIn, a_ui32InStride, a_ui32Count,
                     [&](const CKVector3& a_v) { return TransformPoint(a_rMatrix, a_v); });
}

void TransformVectorsStrided(const CKMatrix& a_rMatrix, void* a_pOut, u32 a_ui32OutStride, const void* a_pIn,
                             u32 a_ui32InStride, u32 a_ui32Count)
{
    TransformStrided(a_pOut, a_ui32OutStride, a_pIn, a_ui32InStride, a_ui32Count,
                     [&](const CKVector3& a_v) { return TransformVector(a_rMatrix, a_v); });
}

void ScaleColour(CKColour& a_rColour, f32 a_fFactor)
{
    CKColour former = a_rColour;
    a_rColour = {0, 0, 0, 0};
    AddScaledColour(a_rColour, former, a_fFactor);
}

void AddScaledColour(CKColour& a_rColour, CKColour a_Other, f32 a_fFactor)
{
    auto add = [&](u8& a_rChannel, u8 a_ui8Other)
    {
        f32 change = std::min(255.0f, std::max(-255.0f, a_ui8Other * a_fFactor)); // in this order NaN becomes -255
        a_rChannel = static_cast<u8>(std::clamp(a_rChannel + static_cast<i32>(change), 0, 255));
    };
    add(a_rColour.r, a_Other.r);
    add(a_rColour.g, a_Other.g);
    add(a_rColour.b, a_Other.b);
    add(a_rColour.a, a_Other.a);
}
