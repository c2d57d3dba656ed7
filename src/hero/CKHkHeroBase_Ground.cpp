#include "hero/CKHkHeroBase.h"

void CKHkHeroBase::UpdateGroundFilter(f32 a_fVerticalDisplacement, f32 a_fSpeed) {}
void CKHkHeroBase::ApplyMove(CKVector3 a_vWanted) {}
bool CKHkHeroBase::FindGround(CKVector3& a_rvWanted, const CKVector3& a_vOld, bool a_bKeepHeight)
{
    return false;
}
void CKHkHeroBase::RideMovingGround(bool a_bLandedLastFrame) {}
void CKHkHeroBase::CollideWithWalls(CKVector3& a_rvDisplacement, CKVector3& a_rvWanted) {}
void CKHkHeroBase::KeepOnPathGraph(CKVector3& a_rvDisplacement, CKVector3& a_rvWanted) {}
bool CKHkHeroBase::CanCrossNodes(u16 a_ui16New, u16 a_ui16Old) const
{
    return false;
}
bool CKHkHeroBase::GroundPointBelow(const CKPFPosition& a_rPosition, CKVector3& a_rvPoint)
{
    return false;
}
void CKHkHeroBase::ConstrainToCameraView() {}
