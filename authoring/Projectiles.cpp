#include "authoring/Projectiles.h"

#include "enemies/CKQ4EnemyCpnt.h"
#include "levelobjects/projectiles/CKProjectileAccessor.h"
#include "levelobjects/projectiles/CKProjectileTypeBallisticPFX.h"
#include "world/CKVolumeMask.h"

void ListProjectiles(CKLevelDraft& a_rLevel, CKProjectileTypeBase& a_rType, std::span<CNode* const> a_apNodes)
{
    for (CNode* pNode : a_apNodes)
        a_rType.Add(*pNode);
    a_rLevel.GetService<CKSrvProjectiles>()->m_apTypes.push_back(&a_rType);
}

CKProjectileAccessor* NameProjectiles(CKLevelDraft& a_rLevel, CKProjectileTypeBase& a_rType)
{
    auto* pName = a_rLevel.New<CKProjectileAccessor>();
    pName->m_pType = &a_rType;
    return pName;
}

CKProjectileTypeBallisticPFX& AddTurnips(CKLevelDraft& a_rLevel, std::span<CNode* const> a_apNodes)
{
    using Type = CKProjectileTypeBallisticPFX;
    Type& rTurnips = AddProjectiles<Type>(a_rLevel, a_apNodes);
    rTurnips.m_ui32Flags = Type::k_EndsWithAge | Type::k_ImpactParticles | Type::k_EndsAtThing | Type::k_EndsAtHero |
                           Type::k_SpinsAboutRight;
    rTurnips.m_fGravity = 6.0f;
    rTurnips.m_fLifetime = 4.0f;
    rTurnips.m_fGroundOffset = 0.12f;
    rTurnips.m_fRadius = 0.2f;
    rTurnips.m_ui8VolumeKind = VolumeKind::k_Enemy;
    rTurnips.m_ui16VolumeMask = VolumeMask::k_HurtsHeroes;
    return rTurnips;
}

void LetThrow(CKQ4EnemyCpnt& a_rTuning, CKProjectileTypeBase& a_rWhat)
{
    constexpr f32 k_fSpeed = 14.0f;
    for (CKEnemyAttackEntry& rAttack : a_rTuning.m_aAttacks)
    {
        rAttack.m_ui8Class = CKEnemyAttackEntry::k_ui8Throws;
        rAttack.m_pLauncher = &a_rWhat;
        rAttack.m_fLaunchSpeed = k_fSpeed;
    }
}
