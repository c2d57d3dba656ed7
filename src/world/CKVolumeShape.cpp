#include "world/CKVolumeShape.h"

#include "core/CKShapes.h"
#include "render/CKAACylinder.h"
#include "render/CKBoxVolumeBase.h"
#include "render/CKDynamicBoundingSphere.h"

#include <algorithm>

static const CKVector3 k_vAside = {1.0f, 0.0f, 0.0f}; // for what stands in the middle of something

CKVolumeShape::CKVolumeShape(const CKBoundingVolumeBase& a_rVolume)
    : m_vCentre(a_rVolume.GetWorldPosition()), m_fRadius(a_rVolume.m_fRadius)
{
    using Shape = CKBoundingVolumeBase::Shape;
    switch (a_rVolume.GetVolumeKind())
    {
    case Shape::Sphere:
        break;
    case Shape::SweptSphere:
        if (a_rVolume.HasVolumeFlags(CKBoundingVolumeBase::k_Moving)) // or nobody keeps its positions up to date
        {
            const auto& rSphere = static_cast<const CKDynamicBoundingSphere&>(a_rVolume);
            m_vMotion = rSphere.m_vMotion;
            m_vCentre = rSphere.m_vPreviousPosition + m_vMotion;
        }
        break;
    case Shape::OrientedBox:
    {
        const CKMatrix& rWorld = a_rVolume.GetWorldMatrix();
        m_avAxes = {rWorld.right, rWorld.up, rWorld.at};
        for (CKVector3& rvAxis : m_avAxes)
            NormalizeVector3(rvAxis);
        [[fallthrough]];
    }
    case Shape::Box:
    case Shape::MovingBox:
    {
        const CKVector3& vHalf = static_cast<const CKBoxVolumeBase&>(a_rVolume).m_vHalfExtents;
        m_eKind = Kind::Box;
        m_afHalfSizes = {vHalf.x, vHalf.y, vHalf.z};
        break;
    }
    case Shape::Cylinder:
        m_eKind = Kind::Cylinder;
        m_fRadius = static_cast<const CKAACylinder&>(a_rVolume).m_fCylinderRadius;
        m_afHalfSizes[1] = static_cast<const CKAACylinder&>(a_rVolume).m_fHalfHeight;
        break;
    }
}

f32 CKVolumeShape::GetExtent(const CKVector3& a_vDirection) const
{
    if (m_eKind == Kind::Sphere)
        return m_fRadius;
    f32 extent = 0.0f;
    for (u32 i = 0; i < 3; ++i)
        extent += std::abs(DotVector3(m_avAxes[i], a_vDirection)) * m_afHalfSizes[i];
    if (m_eKind == Kind::Cylinder)
        extent += LengthVector3(FlattenXZ(a_vDirection)) * m_fRadius;
    return extent;
}

CKBox CKVolumeShape::GetBox() const
{
    const CKVector3 vExtents = {GetExtent({1.0f, 0.0f, 0.0f}), GetExtent({0.0f, 1.0f, 0.0f}),
                                GetExtent({0.0f, 0.0f, 1.0f})};
    const CKVector3 corners[] = {m_vCentre - vExtents, m_vCentre + vExtents, m_vCentre - m_vMotion - vExtents,
                                 m_vCentre - m_vMotion + vExtents};
    CKBox box;
    GrowBoxByPoints(box, corners, 4);
    return box;
}

f32 CKVolumeShape::GetDistance(const CKVector3& a_vPoint, CKVector3& a_rvNormal) const
{
    const CKVector3 vOffset = a_vPoint - m_vCentre;
    if (m_eKind == Kind::Sphere)
    {
        a_rvNormal = vOffset;
        const f32 distance = NormalizeVector3(a_rvNormal);
        if (distance == 0.0f)
            a_rvNormal = k_vAside;
        return distance - m_fRadius;
    }

    // Seen from the point, a cylinder is as good as a box whose first side faces it.
    std::array<CKVector3, 3> axes = m_avAxes;
    std::array<f32, 3> halves = m_afHalfSizes;
    if (m_eKind == Kind::Cylinder)
    {
        const CKVector3 vFlat = FlattenXZ(vOffset);
        if (LengthSquaredVector3(vFlat) > 0.0f)
            axes[0] = vFlat;
        NormalizeVector3(axes[0]);
        axes[2] = CrossVector3(axes[0], axes[1]);
        halves[0] = halves[2] = m_fRadius;
    }
    CKVector3 vOutside;
    f32 nearest = -CKBox::k_fLargest;
    for (u32 i = 0; i < 3; ++i)
    {
        const f32 along = DotVector3(vOffset, axes[i]);
        const f32 beyond = std::abs(along) - halves[i];
        const CKVector3 vAxis = along < 0.0f ? -axes[i] : axes[i];
        if (beyond > 0.0f)
            vOutside += vAxis * beyond;
        if (beyond > nearest)
        {
            nearest = beyond;
            a_rvNormal = vAxis;
        }
    }
    if (nearest <= 0.0f)
        return nearest;
    a_rvNormal = vOutside;
    return NormalizeVector3(a_rvNormal);
}

CKVector3 CKVolumeShape::GetNearestPoint(const CKVector3& a_vPoint) const
{
    CKVector3 vNormal;
    const f32 distance = GetDistance(a_vPoint, vNormal);
    return distance > 0.0f ? a_vPoint - vNormal * distance : a_vPoint;
}

bool CKVolumeShape::FindTouch(const CKVolumeShape& a_rFirst, const CKVolumeShape& a_rSecond, Touch& a_rTouch)
{
    if (a_rFirst.m_eKind == Kind::Sphere)
        return a_rFirst.FindTouchOfSphere(a_rSecond, a_rTouch);
    if (a_rSecond.m_eKind != Kind::Sphere)
        return a_rFirst.FindOverlap(a_rSecond, a_rTouch);
    if (!a_rSecond.FindTouchOfSphere(a_rFirst, a_rTouch))
        return false;
    a_rTouch.m_vNormal = -a_rTouch.m_vNormal;
    return true;
}

bool CKVolumeShape::FindTouchOfSphere(const CKVolumeShape& a_rSecond, Touch& a_rTouch) const
{
    // Seen from the second shape, which stands where it is now.
    const CKVector3 vMotion = m_vMotion - a_rSecond.m_vMotion;
    const CKVector3 vStart = m_vCentre - vMotion;
    CKVector3 vNormal;
    const auto getDistance = [&](f32 a_fFraction)
    { return a_rSecond.GetDistance(vStart + vMotion * a_fFraction, vNormal) - m_fRadius; };

    f32 distance = getDistance(0.0f);
    if (distance <= 0.0f || vMotion == CKVector3())
    {
        const f32 now = getDistance(1.0f);
        a_rTouch = {false, -now, vNormal, m_vCentre - vNormal * (now + m_fRadius)};
        if (now < 0.0f)
            return true;
        // What overlapped before and is free now has left, or has gone right through.
        distance = getDistance(0.0f);
        if (DotVector3(vMotion, vNormal) >= 0.0f)
            return false;
    }

    // The distance to a convex shape shrinks ever more slowly on the way, so these steps never go too far.
    constexpr u32 k_ui32Steps = 16;
    constexpr f32 k_fTouching = 0.0001f;
    f32 fraction = 0.0f;
    for (u32 i = 0; i < k_ui32Steps && distance > k_fTouching; ++i)
    {
        const f32 approach = -DotVector3(vMotion, vNormal);
        if (approach <= 0.0f)
            return false;
        fraction += distance / approach;
        if (fraction > 1.0f)
            return false;
        distance = getDistance(fraction);
    }
    const CKVector3 vSecondThen = a_rSecond.m_vMotion * (fraction - 1.0f); // from where it is now
    a_rTouch = {true, fraction, vNormal, vStart + vMotion * fraction - vNormal * (distance + m_fRadius) + vSecondThen};
    return true;
}

// Looks for the direction in which the two overlap least; where they don't, they are apart.
bool CKVolumeShape::FindOverlap(const CKVolumeShape& a_rSecond, Touch& a_rTouch) const
{
    const CKVector3 vBetween = m_vCentre - a_rSecond.m_vCentre;
    a_rTouch = {false, CKBox::k_fLargest, {}, {}};
    const auto overlapsAlong = [&](CKVector3 a_vDirection)
    {
        if (NormalizeVector3(a_vDirection) < 0.001f) // of two edges that run the same way
            return true;
        const f32 distance = DotVector3(vBetween, a_vDirection);
        const f32 depth = GetExtent(a_vDirection) + a_rSecond.GetExtent(a_vDirection) - std::abs(distance);
        if (depth < a_rTouch.m_fDepth)
        {
            a_rTouch.m_fDepth = depth;
            a_rTouch.m_vNormal = distance < 0.0f ? -a_vDirection : a_vDirection;
        }
        return depth > 0.0f;
    };

    for (const CKVolumeShape* pShape : {this, &a_rSecond})
        for (u32 i = 0; i < 3; ++i)
            if ((pShape->m_eKind == Kind::Box || i == 1) && !overlapsAlong(pShape->m_avAxes[i]))
                return false;
    for (const CKVector3& vAxis : m_avAxes)
        for (const CKVector3& vOther : a_rSecond.m_avAxes)
            if (!overlapsAlong(CrossVector3(vAxis, vOther)))
                return false;
    // A cylinder's side faces whatever is nearest to it, or what stands in it.
    for (const auto& [pCylinder, pOther] : {std::pair(this, &a_rSecond), std::pair(&a_rSecond, this)})
        if (pCylinder->m_eKind == Kind::Cylinder)
        {
            const CKVector3 vSide = pOther->GetNearestPoint(pCylinder->m_vCentre) - pCylinder->m_vCentre;
            if (!overlapsAlong(FlattenXZ(vSide)) || !overlapsAlong(FlattenXZ(vBetween)))
                return false;
        }
    const CKVector3 vInSecond = a_rSecond.GetNearestPoint(m_vCentre);
    a_rTouch.m_vPoint = (vInSecond + GetNearestPoint(vInSecond)) * 0.5f;
    return true;
}
