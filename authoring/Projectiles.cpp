#include "authoring/Projectiles.h"

#include "authoring/Signs.h"
#include "enemies/CKHkQ4Enemy.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "levelobjects/projectiles/CKBomb.h"
#include "levelobjects/projectiles/CKProjectileAccessor.h"
#include "levelobjects/projectiles/CKProjectileTypeFromExplosion.h"
#include "levelobjects/projectiles/CKProjectileTypeScrap.h"
#include "levelobjects/projectiles/CKProjectileTypeSplineLock.h"
#include "levelobjects/projectiles/CKProjectileTypeTargetLock.h"
#include "levelobjects/projectiles/CKSandal.h"
#include "world/CKVolumeMask.h"

using Ballistic = CKProjectileTypeBallisticPFX;

void ListProjectiles(CKLevelDraft& a_rLevel, CKProjectileTypeBase& a_rType, ProjectileNodes a_apNodes)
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

// --- What strikes

CKProjectileTypeBallisticPFX& AddTurnips(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes)
{
    Ballistic& rTurnips = AddProjectiles<Ballistic>(a_rLevel, a_apNodes);
    rTurnips.m_ui32Flags = Ballistic::k_EndsWithAge | Ballistic::k_ImpactParticles | Ballistic::k_EndsAtThing |
                           Ballistic::k_EndsAtHero | Ballistic::k_SpinsAboutRight;
    rTurnips.m_fGravity = 6.0f;
    rTurnips.m_fLifetime = 4.0f;
    rTurnips.m_fGroundOffset = 0.12f;
    rTurnips.m_fRadius = 0.2f;
    rTurnips.m_ui8VolumeKind = VolumeKind::k_Enemy;
    rTurnips.m_ui16VolumeMask = VolumeMask::k_HurtsHeroes;
    return rTurnips;
}

void LetThrow(CKLevelDraft& a_rLevel, CKQ4EnemyCpnt& a_rTuning, CKProjectileTypeBase& a_rWhat)
{
    constexpr f32 k_fSpeed = 14.0f;
    constexpr f32 k_fPatience = 0.1f; // or those in the front row are always first
    constexpr u32 k_ui32Clip = 8;     // he has it in his hand
    a_rTuning.m_aAttacks.push_back({.m_ui8Class = CKEnemyAttackEntry::k_ui8Throws,
                                    .m_ui32Clip = k_ui32Clip,
                                    .m_pLauncher = NameProjectiles(a_rLevel, a_rWhat),
                                    .m_fLaunchSpeed = k_fSpeed});
    a_rTuning.m_fDecisionPeriod = k_fPatience;
    auto& rafRanges = a_rTuning.m_afAttackRanges; // he never lunges: whoever isn't near is thrown at
    rafRanges[CKEnemyAttackEntry::k_ui8Lunges] = rafRanges[CKEnemyAttackEntry::k_ui8Near];
    if (a_rTuning.m_ui32Kind != CKHkQ4Enemy::k_Thrower)
        return;
    // His basket guards him unless he walks or strikes. So he comes near, nobody has to chase him for long, and one
    // blow is enough.
    constexpr f32 k_fRoom = 0.2f, k_fSlow = 2.4f;
    a_rTuning.m_ui32HitPoints = 1;
    a_rTuning.m_afEngageDistances[CKEnemyAttackEntry::k_ui8Throws] = rafRanges[CKEnemyAttackEntry::k_ui8Near] + k_fRoom;
    a_rTuning.m_Move.m_fRunSpeed = a_rTuning.m_Move.m_fJogSpeed = k_fSlow;
}

CKProjectileTypeTargetLock& AddVolley(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes, CKFxDataBase* a_pBurst)
{
    auto& rShots = AddProjectiles<CKProjectileTypeTargetLock>(a_rLevel, a_apNodes);
    rShots.m_ui32Flags = Ballistic::k_EndsWithAge | Ballistic::k_ExplodesAtEnd | Ballistic::k_EndsAtEnemy;
    rShots.m_fLifetime = 3.0f;
    rShots.m_fRadius = 0.3f;
    rShots.m_pExplosionFx = a_pBurst;
    rShots.m_ui8VolumeKind = VolumeKind::k_Hero;
    rShots.m_ui16VolumeMask = VolumeMask::k_Attacks;
    return rShots;
}

CKProjectileTypeBallisticPFX& AddStones(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes, CKFxDataBase* a_pCrash)
{
    Ballistic& rStones = AddProjectiles<Ballistic>(a_rLevel, a_apNodes);
    rStones.m_ui32Flags = Ballistic::k_ExplodesAtEnd | Ballistic::k_SpinsAboutRight;
    rStones.m_fGravity = 0.0f;
    rStones.m_fSpinRate = 150.0f;
    rStones.m_fRadius = 0.5f;
    rStones.m_pExplosionFx = a_pCrash;
    rStones.m_ui8VolumeKind = VolumeKind::k_Thing;
    rStones.m_ui16VolumeMask = VolumeMask::k_HurtsHeroes;
    return rStones;
}

CKBomb& AddBombs(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes, CKFxDataBase* a_pBlast)
{
    auto& rBombs = AddProjectiles<CKBomb>(a_rLevel, a_apNodes);
    rBombs.m_ui32Flags = CKBomb::k_ui32ExplodesAtThings;
    rBombs.m_pExplosionFx = a_pBlast;
    return rBombs;
}

// --- What is only seen

CKProjectileTypeSplineLock& AddCoins(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes)
{
    auto& rCoins = AddProjectiles<CKProjectileTypeSplineLock>(a_rLevel, a_apNodes);
    rCoins.m_ui32Flags = CKProjectileTypeSplineLock::k_DrawnFlat;
    rCoins.m_fScreenScale = 0.12f;
    GetFlatRoot(a_rLevel);
    rCoins.m_ui8CollisionMode = 0;
    rCoins.m_bGroundTest = false;
    return rCoins;
}

CKProjectileTypeFromExplosion& AddStraw(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes)
{
    using Type = CKProjectileTypeFromExplosion;
    Type& rStraw = AddProjectiles<Type>(a_rLevel, a_apNodes);
    rStraw.m_ui32Flags = u32(Ballistic::k_EndsWithAge) | Type::k_OwnSpeed | Type::k_AimsAtHero |
                         Ballistic::k_SpinsAboutUp | Ballistic::k_SpinsAboutRight;
    rStraw.m_fLifetime = 2.5f;
    rStraw.m_fGravity = 1.5f; // it floats
    rStraw.m_fDrag = 2.5f;
    rStraw.m_ui8CollisionMode = 0;
    return rStraw;
}

CKProjectileTypeScrap& AddDebris(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes)
{
    using Type = CKProjectileTypeScrap;
    Type& rDebris = AddProjectiles<Type>(a_rLevel, a_apNodes);
    rDebris.m_ui32Flags = Type::k_Bounces | Type::k_Spins | Type::k_Shrinks | Type::k_RandomTurn | Type::k_MeetsGround;
    return rDebris;
}

CKSandal& AddHats(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes)
{
    auto& rHats = AddProjectiles<CKSandal>(a_rLevel, a_apNodes);
    rHats.m_ui32Flags = CKSandal::k_Fades;
    return rHats;
}
