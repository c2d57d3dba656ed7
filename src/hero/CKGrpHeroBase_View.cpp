#include "hero/CKGrpHeroBase.h"

void CKGrpHeroBase::SetLeader(CKHkHeroBase* a_pHero, bool a_bForce) {}
void CKGrpHeroBase::FocusCameraOnHero(const CKVector3& a_vFrom, const CKVector3& a_vTo, CNode* a_pNode, bool a_bBlend,
                                      bool a_bCut)
{
}
