#include "hero/CKHkHeroBase.h"

bool CKHkHeroBase::SweepBody(const CKVector3& a_vStart, const CKVector3& a_vMove, bool a_bCornersCount,
                             CKVector3* a_pvNormal, CKVector3* a_pvDisplacement) const
{
    return false;
}
bool CKHkHeroBase::FindWallAhead(const CKVector3& a_vBody, const CKVector3& a_vDirection, CKVector3& a_rvFacing,
                                 CKVector3* a_pvDisplacement) const
{
    return false;
}
void CKHkHeroBase::AimAtWall(const CKVector3& a_vHangPoint, CKVector3& a_rvFacing) const {}
CKVector3 CKHkHeroBase::HangPointFromBody(const CKVector3& a_vBody, const CKVector3& a_vFacing) const
{
    return {};
}
CKVector3 CKHkHeroBase::BodyFromHangPoint(const CKVector3& a_vHangPoint, const CKVector3& a_vFacing) const
{
    return {};
}
bool CKHkHeroBase::FindLedgeTop(CKVector3& a_rvPoint, CKGroundHit& a_rHit, bool a_bMarkedOnly)
{
    return false;
}
bool CKHkHeroBase::TryGrabLedge(const CKVector3& a_vFacing, CKVector3& a_rvHangPoint, CKGroundHit& a_rHit,
                                bool a_bMarkedOnly)
{
    return false;
}
bool CKHkHeroBase::KeepHandsOnLedge(const CKVector3& a_vSide, CKVector3& a_rvMove, bool* a_pbEndToRight)
{
    return false;
}
void CKHkHeroBase::SetHangPose(const CKVector3& a_vHangPoint, const CKVector3& a_vFacing, const CKGroundHit& a_rHit) {}
void CKHkHeroBase::RememberLedgeGround(const CKGroundHit& a_rHit) {}
bool CKHkHeroBase::StartClimbDown(bool a_bApply)
{
    return false;
}
bool CKHkHeroBase::FindStandPoint(CKVector3* a_pvPoint)
{
    return false;
}
bool CKHkHeroBase::FindHigherLedge(bool a_bApply)
{
    return false;
}
bool CKHkHeroBase::TryInnerCorner(bool a_bToRight, bool a_bApply, CKVector3& a_rvMove, CKVector3* a_pvHangPoint,
                                  CKVector3* a_pvFacing)
{
    return false;
}
bool CKHkHeroBase::TryOuterCorner(bool a_bToRight, bool a_bApply, CKVector3& a_rvMove, CKVector3* a_pvHangPoint,
                                  CKVector3* a_pvFacing)
{
    return false;
}
void CKHkHeroBase::ShiftHangPoint(f32 a_fDistance, bool a_bToRight, bool a_bApply, CKVector3* a_pvBody) {}
HeroHang CKHkHeroBase::ChooseSideStep(const CKVector3& a_vMove, bool a_bToRight, bool a_bStampStart)
{
    return {};
}
void CKHkHeroBase::PushOffLedge() {}
void CKHkHeroBase::DropOffLedgeSideways(bool a_bToRight) {}
void CKHkHeroBase::LetGoOfLedge() {}
