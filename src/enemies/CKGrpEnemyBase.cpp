#include "enemies/CKGrpEnemyBase.h"

#include "core/CKBodyIo.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKHkEnemyBase.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKUpdateOrder.h"
#include "hero/CKHitRecords.h"
#include "render/CSGBranch.h"

#include <algorithm>

void CKEnemyHitDefinition::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fSpeed, m_fUpSpeed, m_fBrake, m_ui8Damage, m_ui32Unused);
}

void CKEnemyHitDefinition::Describe(CKHitQuery& a_rHit) const
{
    a_rHit.m_fSpeed = m_fSpeed;
    a_rHit.m_fVerticalSpeed = m_fUpSpeed;
    a_rHit.m_fBrakeFactor = m_fBrake;
    a_rHit.m_ui8Damage = m_ui8Damage;
}

CKGrpEnemyBase::CKGrpEnemyBase()
{
    m_ui32Priority = k_GroupEnemies;
    m_apActiveEnemies.reserve(k_MostActive);
}

CKGrpEnemyBase* CKGrpEnemyBase::Get()
{
    return Pages().m_pGameManager ? CastTo<CKGrpEnemyBase>(Pages().m_pGameManager->m_pEnemyGroup) : nullptr;
}

void CKGrpEnemyBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_aHitDefinitions);
    a_rIo.Fields(m_pLinkedObject);
    a_rIo.Counted<u32>(m_apHeldObjects);
    a_rIo.Counted<u32>(m_apSceneRoots);
    if (a_rIo.IsReading())
        std::erase_if(m_apHeldObjects,
                      [this](const CKSectorObjectBase* a_pObject) { return !a_pObject || a_pObject == this; });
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
    m_aHitDefinitions.clear();
    m_apHeldObjects.clear();
    m_apSceneRoots.clear();
}

void CKGrpEnemyBase::OnHold()
{
    for (CKSectorObjectBase* pObject : m_apHeldObjects)
        Pages().m_pCoreManager->SetObjectHeld(*this, pObject, true);
}

void CKGrpEnemyBase::RegisterActive(CKHkEnemyBase* a_pEnemy)
{
    if (!IsFull() && std::ranges::find(m_apActiveEnemies, a_pEnemy) == m_apActiveEnemies.end())
        m_apActiveEnemies.push_back(a_pEnemy);
}

void CKGrpEnemyBase::UnregisterActive(CKHkEnemyBase* a_pEnemy)
{
    const auto found = std::ranges::find(m_apActiveEnemies, a_pEnemy);
    if (found == m_apActiveEnemies.end())
        return;
    *found = m_apActiveEnemies.back();
    m_apActiveEnemies.pop_back();
}

bool CKGrpEnemyBase::IsMemberNearXZ(const CKVector3& a_vPoint, f32 a_fRadius) const
{
    return std::ranges::any_of(m_apActiveEnemies, [&](const CKHkEnemyBase* pEnemy)
                               { return DistanceXZ(pEnemy->m_vPosition, a_vPoint) < a_fRadius; });
}

bool CKGrpEnemyBase::IsMemberInCone(const CKVector3& a_vOrigin, const CKVector3& a_vDirection, f32 a_fHalfAngle,
                                    f32 a_fRange) const
{
    const f32 edge = std::cos(a_fHalfAngle);
    return std::ranges::any_of(m_apActiveEnemies,
                               [&](const CKHkEnemyBase* pEnemy)
                               {
                                   CKVector3 vWay = pEnemy->m_vPosition - a_vOrigin;
                                   const f32 distance = NormalizeVector3(vWay);
                                   return distance < a_fRange && DotVector3(vWay, a_vDirection) >= edge;
                               });
}

const CKEnemyHitDefinition* CKGrpEnemyBase::GetHitDefinition(i32 a_i32Index) const
{
    const auto index = static_cast<std::size_t>(a_i32Index);
    return index < m_aHitDefinitions.size() ? &m_aHitDefinitions[index] : nullptr;
}
