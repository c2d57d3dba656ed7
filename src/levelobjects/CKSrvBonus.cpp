#include "levelobjects/CKSrvBonus.h"

#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameManagerBase.h"
#include "levelobjects/CKGrpBonus.h"
#include "levelobjects/CKHkBasicBonus.h"

static const CKClassDescriptor<CKSrvBonus> s_Descriptor;

static const CKGrpBonus* GetBonuses()
{
    const CKGameManagerBase* pGame = Pages().m_pGameManager;
    return pGame ? CastTo<CKGrpBonus>(pGame->m_pBonusGroup) : nullptr;
}

static CKHkBasicBonus* TakeBonus(u32 a_ui32Kind, const CKVector3& a_vStart, bool a_bPlaySound)
{
    const CKGrpBonus* pBonuses = GetBonuses();
    return pBonuses ? pBonuses->TakeBonus(a_ui32Kind, a_vStart, a_bPlaySound) : nullptr;
}

bool CKSrvBonus::HasFreeBonus(u32 a_ui32Kind) const
{
    const CKGrpBonus* pBonuses = GetBonuses();
    return pBonuses && pBonuses->HasFreeBonus(a_ui32Kind);
}

void CKSrvBonus::SpawnBonus(u32 a_ui32Kind, const CKVector3& a_vStart, const CKVector3& a_vLaunch, bool a_bPlaySound)
{
    if (CKHkBasicBonus* pBonus = TakeBonus(a_ui32Kind, a_vStart, a_bPlaySound))
        pBonus->Launch(a_vLaunch);
}

void CKSrvBonus::SpawnBonusFlying(u32 a_ui32Kind, const CKVector3& a_vStart, const CKVector3& a_vVelocity,
                                  CKHeroAccess& a_rCollector, bool a_bPlaySound)
{
    if (CKHkBasicBonus* pBonus = TakeBonus(a_ui32Kind, a_vStart, a_bPlaySound))
        pBonus->FlyTo(a_vVelocity, a_rCollector);
}
