#include "hero/CKHkHeroBase.h"

bool CKHkHeroBase::PlaceOnGround(const CKVector3& a_vPosition, const CKVector3& a_vDirection, bool a_bReleaseFromOwner,
                                 bool a_bSnap, bool a_bKeepMovementRow)
{
    return false;
}
bool CKHkHeroBase::SnapToGroundAt(CKGroundHit& a_rHit, CKPFPosition& a_rPosition, const CKPFPassability& a_rAgent,
                                  bool a_bSameNodeOnly) const
{
    return false;
}
bool CKHkHeroBase::LocateWalkable(CKPFPosition& a_rPosition, const CKPFPassability& a_rAgent, bool a_bSameNodeOnly)
{
    return false;
}
void CKHkHeroBase::PlaceHero(const CKVector3* a_pPosition, const CKVector3* a_pDirection) {}
void CKHkHeroBase::PlaceAtAnchor(const CKVector3* a_pPosition, const CKVector3* a_pDirection) {}
void CKHkHeroBase::PlaceNodeAtHero() {}
void CKHkHeroBase::PlaceNode() {}
void CKHkHeroBase::MoveNodeToSceneRoot() {}
void CKHkHeroBase::HoldInForcedSlide() {}
