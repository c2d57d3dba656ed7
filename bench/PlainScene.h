#pragma once

// What a frame of any scene has to do at the least: find out what is in the picture, and sort it.

#include "core/CKMath.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Frame.h"

#include <algorithm>
#include <array>
#include <functional>
#include <vector>

// Spheres in one array, six planes, a standard sort.
class PlainScene
{
public:
    void Look(const gfx::Camera& a_rCamera)
    {
        const CKVector3 vEye = m_vEye = a_rCamera.m_pFrame->m_World.position; // it looks along z
        const auto through = [&](CKVector3 a_vNormal)
        {
            NormalizeVector3(a_vNormal);
            return Plane{a_vNormal, DotVector3(a_vNormal, vEye)};
        };
        const CKVector2 vWindow = a_rCamera.m_vWindow;
        m_aPlanes = {Plane{{0, 0, 1}, vEye.z + a_rCamera.m_fNear},
                     through({1, 0, vWindow.x}),
                     through({-1, 0, vWindow.x}),
                     through({0, 1, vWindow.y}),
                     through({0, -1, vWindow.y}),
                     Plane{{0, 0, -1}, -vEye.z - a_rCamera.m_fFar}};
    }
    bool Sees(const CKSphere& a_rSphere) const
    {
        for (const Plane& rPlane : m_aPlanes)
            if (DotVector3(rPlane.m_vInwards, a_rSphere.centre) - rPlane.m_fOffset < -a_rSphere.radius)
                return false;
        return true;
    }
    // Answers how many there are to draw.
    std::size_t RunFrame()
    {
        m_aSeen.clear();
        for (const CKSphere& rSphere : m_aSpheres)
            if (Sees(rSphere))
                m_aSeen.push_back({LengthSquaredVector3(rSphere.centre - m_vEye), &rSphere});
        std::ranges::sort(m_aSeen, std::greater(), &Seen::m_fKey);
        return m_aSeen.size();
    }

    std::vector<CKSphere> m_aSpheres;

private:
    struct Plane
    {
        CKVector3 m_vInwards;
        f32 m_fOffset;
    };
    struct Seen
    {
        f32 m_fKey;
        const CKSphere* m_pSphere;
    };

    CKVector3 m_vEye;
    std::array<Plane, 6> m_aPlanes;
    std::vector<Seen> m_aSeen;
};
