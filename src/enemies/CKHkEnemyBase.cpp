#include "enemies/CKHkEnemyBase.h"

#include "enemies/CKGrpEnemyBase.h"
#include "render/CNode.h"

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

bool CKHkEnemyBase::IsInPicture() const
{
    return m_pNode && m_pNode->IsInPicture();
}
