#pragma once

// Vectors, transforms, boxes and colours. Points are row vectors, y is up, frames are right-handed (right = up x at).

#include "core/CKTypes.h"

#include <limits>

struct CKVector2
{
    f32 x = 0.0f;
    f32 y = 0.0f;

    bool operator==(const CKVector2&) const = default;
};

struct CKVector3
{
    f32 x = 0.0f;
    f32 y = 0.0f;
    f32 z = 0.0f;

    bool operator==(const CKVector3&) const = default;
};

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
    static constexpr u32 k_ui32Orthonormal = 3;
    static constexpr u32 k_ui32Identity = 0x20000;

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

struct CKColourF
{
    f32 r = 1.0f;
    f32 g = 1.0f;
    f32 b = 1.0f;
    f32 a = 1.0f;

    bool operator==(const CKColourF&) const = default;
};
