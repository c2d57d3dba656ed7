#include "enemies/CKHkEnemyBase.h"

#include "enemies/CKGrpEnemyBase.h"

void CKHkEnemyBase::Activate()
{
    if (CKGrpEnemyBase* pGroup = CKGrpEnemyBase::Get())
        pGroup->RegisterActive(this);
}

void CKHkEnemyBase::Deactivate()
{
    if (CKGrpEnemyBase* pGroup = CKGrpEnemyBase::Get())
        pGroup->UnregisterActive(this);
}
