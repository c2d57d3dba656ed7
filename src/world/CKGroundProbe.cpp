#include "world/CKGroundProbe.h"

#include "core/CKYellowPages.h"
#include "world/CKSrvCollision.h"

bool ProbeGround(CKGroundHit& a_rHit, CKVector3& a_rvPoint, const CKCollisionFilter& a_rFilter)
{
    constexpr f32 k_fIntoGround = 0.01f;
    Pages().m_pSrvCollision->FindGroundBelowPoints(a_rFilter, &a_rHit, &a_rvPoint, 1);
    if (a_rHit.m_ui32Status == CKGroundHit::k_AboveWithin2 || a_rHit.m_ui32Status == CKGroundHit::k_None)
        return false;
    a_rvPoint = GetGroundHitPoint(a_rHit, a_rvPoint) - k_vWorldUp * k_fIntoGround;
    return true;
}

CKVector3 GetGroundHitPoint(const CKGroundHit& a_rHit, const CKVector3& a_vDefault)
{
    CKVector3 vPoint = a_vDefault;
    if (a_rHit.m_pMesh)
        a_rHit.GetWorldPoint(vPoint);
    return vPoint;
}
