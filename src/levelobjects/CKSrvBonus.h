#pragma once

// Throws the bonuses that wait in the level's pools.

#include "levelobjects/CKSrvBonusBase.h"

class CKSrvBonus : public CKClass<CKSrvBonus, CKSrvBonusBase, 1, 7>
{
public:
    void SpawnBonus(u32 a_ui32Kind, const CKVector3& a_vStart, const CKVector3& a_vLaunch, bool a_bPlaySound) override;
    void SpawnBonusFlying(u32 a_ui32Kind, const CKVector3& a_vStart, const CKVector3& a_vVelocity,
                          CKHeroAccess& a_rCollector, bool a_bPlaySound) override;
    bool HasFreeBonus(u32 a_ui32Kind) const override;
};
