#pragma once

// Vectors, transforms, boxes and colours. Points are row vectors, y is up, frames are right-handed (right = up x at).

#include "core/CKTypes.h"

#include <cmath>
#include <limits>

constexpr f32 k_fPi = 3.1415927f;
constexpr f32 k_fTwoPi = 6.2831855f;
constexpr f32 k_fDegreesToRadians = 0.017453292f;
constexpr f32 k_fRadiansToDegrees = 57.29578f;

inline f32 FastSqrt(f32 a_f)
{
    return std::sqrt(a_f);
}
// 0 gives 0, so that a vector without length normalises to itself.
inline f32 FastInvSqrt(f32 a_f)
{
    return a_f == 0.0f ? 0.0f : 1.0f / std::sqrt(a_f);
}

struct CKVector2
{
    f32 x = 0.0f;
    f32 y = 0.0f;

    bool operator==(const CKVector2&) const = default;
};

constexpr CKVector2 operator+(const CKVector2& a_vA, const CKVector2& a_vB)
{
    return {a_vA.x + a_vB.x, a_vA.y + a_vB.y};
}
constexpr CKVector2 operator-(const CKVector2& a_vA, const CKVector2& a_vB)
{
    return {a_vA.x - a_vB.x, a_vA.y - a_vB.y};
}
constexpr CKVector2 operator*(const CKVector2& a_v, f32 a_fFactor)
{
    return {a_v.x * a_fFactor, a_v.y * a_fFactor};
}
constexpr f32 DotVector2(const CKVector2& a_vA, const CKVector2& a_vB)
{
    return a_vA.x * a_vB.x + a_vA.y * a_vB.y;
}
inline f32 LengthVector2(const CKVector2& a_v)
{
    return FastSqrt(DotVector2(a_v, a_v));
}

struct CKVector3
{
    f32 x = 0.0f;
    f32 y = 0.0f;
    f32 z = 0.0f;

    bool operator==(const CKVector3&) const = default;
};

constexpr CKVector3 k_vWorldUp = {0.0f, 1.0f, 0.0f};

constexpr CKVector3 operator+(const CKVector3& a_vA, const CKVector3& a_vB)
{
    return {a_vA.x + a_vB.x, a_vA.y + a_vB.y, a_vA.z + a_vB.z};
}
constexpr CKVector3 operator-(const CKVector3& a_vA, const CKVector3& a_vB)
{
    return {a_vA.x - a_vB.x, a_vA.y - a_vB.y, a_vA.z - a_vB.z};
}
constexpr CKVector3 operator-(const CKVector3& a_v)
{
    return {-a_v.x, -a_v.y, -a_v.z};
}
constexpr CKVector3 operator*(const CKVector3& a_v, f32 a_fFactor)
{
    return {a_v.x * a_fFactor, a_v.y * a_fFactor, a_v.z * a_fFactor};
}
constexpr CKVector3 operator*(f32 a_fFactor, const CKVector3& a_v)
{
    return a_v * a_fFactor;
}
constexpr CKVector3& operator+=(CKVector3& a_rv, const CKVector3& a_vOther)
{
    return a_rv = a_rv + a_vOther;
}
constexpr CKVector3& operator-=(CKVector3& a_rv, const CKVector3& a_vOther)
{
    return a_rv = a_rv - a_vOther;
}
constexpr CKVector3& operator*=(CKVector3& a_rv, f32 a_fFactor)
{
    return a_rv = a_rv * a_fFactor;
}

// A at a share of 0, B at 1.
constexpr CKVector3 MixVector3(const CKVector3& a_vA, const CKVector3& a_vB, f32 a_fShare)
{
    return a_vA + (a_vB - a_vA) * a_fShare;
}
constexpr f32 DotVector3(const CKVector3& a_vA, const CKVector3& a_vB)
{
    return a_vA.x * a_vB.x + a_vA.y * a_vB.y + a_vA.z * a_vB.z;
}
constexpr CKVector3 CrossVector3(const CKVector3& a_vA, const CKVector3& a_vB)
{
    return {a_vA.y * a_vB.z - a_vA.z * a_vB.y, a_vA.z * a_vB.x - a_vA.x * a_vB.z, a_vA.x * a_vB.y - a_vA.y * a_vB.x};
}
constexpr f32 LengthSquaredVector3(const CKVector3& a_v)
{
    return DotVector3(a_v, a_v);
}
inline f32 LengthVector3(const CKVector3& a_v)
{
    return FastSqrt(LengthSquaredVector3(a_v));
}
inline f32 DistanceVector3(const CKVector3& a_vA, const CKVector3& a_vB)
{
    return LengthVector3(a_vA - a_vB);
}
// Returns the former length; a vector without length stays as it is.
inline f32 NormalizeVector3(CKVector3& a_rv)
{
    f32 length = LengthVector3(a_rv);
    if (length > 0.0f)
        a_rv *= 1.0f / length;
    return length;
}

struct CKQuaternion
{
    f32 x = 0.0f;
    f32 y = 0.0f;
    f32 z = 0.0f;
    f32 w = 1.0f;

    bool operator==(const CKQuaternion&) const = default;
};

// 64 bytes, in memory as in files. A fresh one is the identity.
struct CKMatrix
{
    static constexpr u32 k_ui32UnitAxes = 1;
    static constexpr u32 k_ui32PerpendicularAxes = 2;
    static constexpr u32 k_ui32Orthonormal = k_ui32UnitAxes | k_ui32PerpendicularAxes;
    static constexpr u32 k_ui32Identity = 0x20000; // known to be the identity; whoever writes a field clears it
    static constexpr u32 k_ui32AllFlags = k_ui32Orthonormal | k_ui32Identity;

    CKVector3 right = {1.0f, 0.0f, 0.0f};
    u32 flags = k_ui32Identity | k_ui32Orthonormal;
    CKVector3 up = {0.0f, 1.0f, 0.0f};
    u32 pad0 = 0;
    CKVector3 at = {0.0f, 0.0f, 1.0f};
    u32 pad1 = 0;
    CKVector3 position;
    u32 pad2 = 0;
};
static_assert(sizeof(CKMatrix) == 64);

// Matrices on the heap, for owners that keep a pointer. Null when there is no memory.
CKMatrix* CreateMatrix();
void DestroyMatrix(CKMatrix* a_pMatrix);

constexpr void ClearMatrixFlags(CKMatrix& a_rMatrix, u32 a_ui32Flags)
{
    a_rMatrix.flags &= ~a_ui32Flags;
}
constexpr void SetMatrixRight(CKMatrix& a_rMatrix, const CKVector3& a_vRight)
{
    a_rMatrix.right = a_vRight;
    ClearMatrixFlags(a_rMatrix, CKMatrix::k_ui32AllFlags);
}
constexpr void SetMatrixUp(CKMatrix& a_rMatrix, const CKVector3& a_vUp)
{
    a_rMatrix.up = a_vUp;
    ClearMatrixFlags(a_rMatrix, CKMatrix::k_ui32AllFlags);
}
constexpr void SetMatrixAtAxis(CKMatrix& a_rMatrix, const CKVector3& a_vAt)
{
    a_rMatrix.at = a_vAt;
    ClearMatrixFlags(a_rMatrix, CKMatrix::k_ui32AllFlags);
}
constexpr void SetMatrixPosition(CKMatrix& a_rMatrix, const CKVector3& a_vPosition)
{
    a_rMatrix.position = a_vPosition;
    ClearMatrixFlags(a_rMatrix, CKMatrix::k_ui32Identity);
}
// Scale the axes where they stand: the scale applies before the rest of the transform.
constexpr void ScaleMatrixAxesXYZ(CKMatrix& a_rMatrix, f32 a_fRight, f32 a_fUp, f32 a_fAt)
{
    a_rMatrix.right *= a_fRight;
    a_rMatrix.up *= a_fUp;
    a_rMatrix.at *= a_fAt;
    ClearMatrixFlags(a_rMatrix, CKMatrix::k_ui32AllFlags);
}
constexpr void ScaleMatrixAxes(CKMatrix& a_rMatrix, f32 a_fFactor)
{
    ScaleMatrixAxesXYZ(a_rMatrix, a_fFactor, a_fFactor, a_fFactor);
}

// Recomputes the flags from the fields.
void UpdateMatrixFlags(CKMatrix& a_rMatrix);
void OrthonormalizeMatrix(CKMatrix& a_rMatrix);

// Products, inverses and turns. A result may be one of the operands.
void MultiplyMatrices(CKMatrix& a_rOut, const CKMatrix& a_rFirst, const CKMatrix& a_rThen);
inline void ConcatMatrixAfter(CKMatrix& a_rMatrix, const CKMatrix& a_rOther)
{
    MultiplyMatrices(a_rMatrix, a_rMatrix, a_rOther);
}
inline void ConcatMatrixBefore(CKMatrix& a_rMatrix, const CKMatrix& a_rOther)
{
    MultiplyMatrices(a_rMatrix, a_rOther, a_rMatrix);
}
void AddMatrices(CKMatrix& a_rOut, const CKMatrix& a_rA, const CKMatrix& a_rB);
// A matrix that flattens space has no inverse; the result then moves every point to the origin.
void InvertMatrix(CKMatrix& a_rOut, const CKMatrix& a_rMatrix);

enum CKRotationAxis : u32
{
    k_AxisZ = 0,
    k_AxisY = 1,
    k_AxisX = 2,
};
// Writes the axes and keeps the position. Radians.
void MakeAxisRotation(CKMatrix& a_rMatrix, u32 a_ui32Axis, f32 a_fAngle);
// The matrix becomes the rotation. An axis of any length; one without length turns nothing.
void SetMatrixRotation(CKMatrix& a_rMatrix, CKVector3 a_vAxis, f32 a_fDegrees);
void RotateMatrixAboutPoint(CKMatrix& a_rMatrix, CKVector3 a_vPoint, CKVector3 a_vAxis, f32 a_fDegrees);
void RotateMatrixInPlace(CKMatrix& a_rMatrix, CKVector3 a_vAxis, f32 a_fDegrees);
// About the matrix's own axis. About `at`, a positive angle turns against the sense of the rotations above.
void RotateMatrixAboutAt(CKMatrix& a_rMatrix, f32 a_fDegrees);
void RotateMatrixAboutUp(CKMatrix& a_rMatrix, f32 a_fDegrees);

// Axes from one unit vector and a hint that is not parallel to it. If it is nearly parallel: false, nothing changes.
bool MakeFrameFromRight(CKMatrix& a_rMatrix, CKVector3 a_vRight, CKVector3 a_vUpHint);
bool MakeFrameFromUp(CKMatrix& a_rMatrix, CKVector3 a_vUp, CKVector3 a_vRightHint);
bool MakeFrameFromUpByRight(CKMatrix& a_rMatrix, CKVector3 a_vUp, CKVector3 a_vAtHint);
bool MakeFrameFromAtByUp(CKMatrix& a_rMatrix, CKVector3 a_vAt, CKVector3 a_vRightHint);
bool MakeFrameFromAt(CKMatrix& a_rMatrix, CKVector3 a_vAt, CKVector3 a_vUpHint);

constexpr CKVector3 TransformVector(const CKMatrix& a_rMatrix, const CKVector3& a_v)
{
    return a_rMatrix.right * a_v.x + a_rMatrix.up * a_v.y + a_rMatrix.at * a_v.z;
}
constexpr CKVector3 TransformPoint(const CKMatrix& a_rMatrix, const CKVector3& a_vPoint)
{
    return TransformVector(a_rMatrix, a_vPoint) + a_rMatrix.position;
}
// The inverse of an orthonormal matrix.
constexpr CKVector3 InverseRotateVector(const CKMatrix& a_rMatrix, const CKVector3& a_v)
{
    return {DotVector3(a_v, a_rMatrix.right), DotVector3(a_v, a_rMatrix.up), DotVector3(a_v, a_rMatrix.at)};
}
constexpr CKVector3 InverseTransformPoint(const CKMatrix& a_rMatrix, const CKVector3& a_vPoint)
{
    return InverseRotateVector(a_rMatrix, a_vPoint - a_rMatrix.position);
}

// The same for arrays; an array may be transformed in place. Strides in bytes.
void MatrixTransformPoints(const CKMatrix& a_rMatrix, CKVector3* a_pOut, const CKVector3* a_pIn, u32 a_ui32Count);
void MatrixTransformVectors(const CKMatrix& a_rMatrix, CKVector3* a_pOut, const CKVector3* a_pIn, u32 a_ui32Count);
void InverseTransformPoints(const CKMatrix& a_rMatrix, CKVector3* a_pOut, const CKVector3* a_pIn, u32 a_ui32Count);
void InverseRotateVectors(const CKMatrix& a_rMatrix, CKVector3* a_pOut, const CKVector3* a_pIn, u32 a_ui32Count);
void TransformPointsStrided(const CKMatrix& a_rMatrix, void* a_pOut, u32 a_ui32OutStride, const void* a_pIn,
                            u32 a_ui32InStride, u32 a_ui32Count);
void TransformVectorsStrided(const CKMatrix& a_rMatrix, void* a_pOut, u32 a_ui32OutStride, const void* a_pIn,
                             u32 a_ui32InStride, u32 a_ui32Count);

struct CKSphere
{
    CKVector3 centre;
    f32 radius = 0.0f;
};

// A fresh one is empty.
struct CKBox
{
    static constexpr f32 k_fLargest = std::numeric_limits<f32>::max();

    CKVector3 maximum = {-k_fLargest, -k_fLargest, -k_fLargest};
    CKVector3 minimum = {k_fLargest, k_fLargest, k_fLargest};
};

struct CKColour
{
    u8 r = 255;
    u8 g = 255;
    u8 b = 255;
    u8 a = 255;

    bool operator==(const CKColour&) const = default;
};

// Channels stay within 0 to 255.
void ScaleColour(CKColour& a_rColour, f32 a_fFactor);
void AddScaledColour(CKColour& a_rColour, CKColour a_Other, f32 a_fFactor);

struct CKColourF
{
    f32 r = 1.0f;
    f32 g = 1.0f;
    f32 b = 1.0f;
    f32 a = 1.0f;

    bool operator==(const CKColourF&) const = default;
};
