#include "enemies/CKGrpEnemyBase.h"

#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKHkEnemyBase.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKUpdateOrder.h"

#include <algorithm>

CKGrpEnemyBase::CKGrpEnemyBase()
{
    m_ui32Priority = k_GroupEnemies;
    m_apActiveEnemies.reserve(k_MostActive);
}

CKGrpEnemyBase* CKGrpEnemyBase::Get()
{
    return Pages().m_pGameManager ? CastTo<CKGrpEnemyBase>(Pages().m_pGameManager->m_pEnemyGroup) : nullptr;
}

void CKGrpEnemyBase::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    m_apActiveEnemies.clear();
}

void CKGrpEnemyBase::Unload()
{
    Super::Unload();
    m_apActiveEnemies.clear();
}

void CKGrpEnemyBase::RegisterActive(CKHkEnemyBase* a_pEnemy)
{
    if (m_apActiveEnemies.size() < k_MostActive &&
        std::ranges::find(m_apActiveEnemies, a_pEnemy) == m_apActiveEnemies.end())
        m_apActiveEnemies.push_back(a_pEnemy);
}

void CKGrpEnemyBase::UnregisterActive(CKHkEnemyBase* a_pEnemy)
{
    std::erase(m_apActiveEnemies, a_pEnemy);
}

bool CKGrpEnemyBase::IsMemberNearXZ(const CKVector3& a_vPoint, f32 a_fRadius) const
{
    return std::ranges::any_of(m_apActiveEnemies, [&](const CKHkEnemyBase* pEnemy)
                               { return DistanceXZ(pEnemy->m_vPosition, a_vPoint) < a_fRadius; });
}
