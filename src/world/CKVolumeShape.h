#pragma once

// What the collision service takes a volume for: its place in the world in this frame, and how two of them touch.

#include "core/CKMath.h"

#include <array>

class CKBoundingVolumeBase;

class CKVolumeShape
{
public:
    struct Touch
    {
        bool m_bSwept = false; // on the way; otherwise the shapes overlap where they are now
        f32 m_fDepth = 0.0f;   // of the overlap; swept: how much of the way was free, 0 to 1
        CKVector3 m_vNormal;   // unit, out of the second shape
        CKVector3 m_vPoint;    // when the first is a sphere, on the second
    };

    explicit CKVolumeShape(const CKBoundingVolumeBase& a_rVolume);

    CKBox GetBox() const;                                    // around all of its way
    const CKVector3& GetMotion() const { return m_vMotion; } // since the last frame, of what is swept

    static bool FindTouch(const CKVolumeShape& a_rFirst, const CKVolumeShape& a_rSecond, Touch& a_rTouch);

private:
    enum class Kind : u8
    {
        Sphere,
        Box,
        Cylinder,
    };

    bool FindTouchOfSphere(const CKVolumeShape& a_rSecond, Touch& a_rTouch) const;
    bool FindOverlap(const CKVolumeShape& a_rSecond, Touch& a_rTouch) const;
    // Below 0 inside. The normal leads away from the shape.
    f32 GetDistance(const CKVector3& a_vPoint, CKVector3& a_rvNormal) const;
    CKVector3 GetNearestPoint(const CKVector3& a_vPoint) const;
    f32 GetExtent(const CKVector3& a_vDirection) const; // from the centre

    Kind m_eKind = Kind::Sphere;
    CKVector3 m_vCentre; // where it is now
    CKVector3 m_vMotion;
    f32 m_fRadius = 0.0f; // of spheres and cylinders
    // Of boxes; cylinders stand along the second one.
    std::array<CKVector3, 3> m_avAxes = {CKVector3{1.0f, 0.0f, 0.0f}, {0.0f, 1.0f, 0.0f}, {0.0f, 0.0f, 1.0f}};
    std::array<f32, 3> m_afHalfSizes = {};
};
