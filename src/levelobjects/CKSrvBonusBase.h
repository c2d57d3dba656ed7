#pragma once

// Throws bonuses into the world.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CKBonusData;

class CKSrvBonusBase : public CKClass<CKSrvBonusBase, CKSrvBase, 1, 8>
{
public:
    CKSrvBonusBase();
    ~CKSrvBonusBase() override;

    virtual void SpawnBonusesAt(CKBonusData& a_rBonuses, const CKVector3& a_vPosition, const CKVector3& a_vDirection) {}
};
