#include "showcase/Visitors.h"

#include "camera/CKSrvCamera.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>

f32 GetDistanceToVisitors(const CKVector3& a_vPlace)
{
    f32 nearest = DistanceVector3(a_vPlace, Pages().m_pSrvCamera->GetTargetPosition());
    if (const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get())
        for (const CKHeroAccess* pHero : pTeam->GetControlledHeroes())
            nearest = std::min(nearest, DistanceVector3(a_vPlace, pHero->GetPosition()));
    return nearest;
}
