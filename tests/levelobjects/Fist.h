#pragma once

// A hero's blow at a place in the world, as long as it lives.

#include "core/CKYellowPages.h"
#include "hero/CKHeroAccess.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CSGRootNode.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

class Fist
{
public:
    Fist(CKHeroAccess& a_rHero, const CKVector3& a_vPoint)
    {
        Pages().m_pSceneRoot->AddChild(m_rSphere);
        m_rSphere.SetPosition(a_vPoint);
        m_rSphere.UpdateWorldMatrix();
        m_rSphere.ResetMotion();
        m_rSphere.m_fRadius = 0.3f;
        m_rSphere.m_ui16VolumeMask = VolumeMask::k_Strikes | VolumeMask::k_Touches | VolumeMask::k_Attacks;
        m_rSphere.m_pOwner = &a_rHero;
        m_rSphere.m_ui8VolumeFlags |= CKBoundingVolumeBase::k_Target;
    }
    ~Fist()
    {
        Pages().m_pSceneRoot->RemoveChild(m_rSphere);
        Pages().m_pSrvCollision->ReleaseProjectileSphere(&m_rSphere);
    }
    Fist(const Fist&) = delete;
    Fist& operator=(const Fist&) = delete;

private:
    CKDynBSphereProjectile& m_rSphere = *Pages().m_pSrvCollision->TakeProjectileSphere();
};
