#pragma once

#include "core/CKMath.h"

#include <algorithm>
#include <cmath>

namespace gfx
{

class Camera;

enum class Overlap : u8
{
    Outside = 0,
    Crossing = 1,
    Inside = 2,
};

// What a camera sees from where it stands now, made ready for many tests.
class Frustum
{
public:
    Frustum(const Camera& a_rCamera);

    Overlap Test(const CKSphere& a_rSphere) const
    {
        const f32 depth = GetDepthInside(a_rSphere.centre);
        if (depth < -a_rSphere.radius)
            return Overlap::Outside;
        return depth >= a_rSphere.radius ? Overlap::Inside : Overlap::Crossing;
    }

private:
    // The distance to the nearest of the six planes; negative outside.
    f32 GetDepthInside(const CKVector3& a_vPoint) const
    {
        const CKVector3 vSeen = InverseRotateVector(m_Place, a_vPoint - m_Place.position);
        const f32 x = m_vSine.x * vSeen.z - m_vCosine.x * std::fabs(vSeen.x);
        const f32 y = m_vSine.y * vSeen.z - m_vCosine.y * std::fabs(vSeen.y);
        return std::min(std::min(x, y), std::min(vSeen.z - m_fNear, m_fFar - vSeen.z));
    }

    CKMatrix m_Place;
    CKVector2 m_vSine; // of half the angles of view
    CKVector2 m_vCosine;
    f32 m_fNear;
    f32 m_fFar;
};

} // namespace gfx
