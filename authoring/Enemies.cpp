#include "authoring/Enemies.h"

#include "enemies/CKGrpEnemyBase.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "render/CKAACylinder.h"
#include "render/CKBoundingSphere.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "world/CKVolumeMask.h"

namespace
{
using Code = CKEnemyAttachCode;

constexpr i32 k_i32Blow = 0, k_i32HeavyBlow = 1; // of the group's hits

// Strikes hang from his node, not from his bones: who isn't seen has none.
void AddVolumes(CKLevelDraft& a_rLevel, CKHkQ4Enemy& a_rEnemy, f32 a_fSize)
{
    constexpr CKEnemyVolumeGroup k_aGroups[] = {{1, 0}, {1, 3}, {2, 1}, {6, 4}};
    constexpr f32 k_fHalfHeight = 0.85f;
    const auto add = [&](CKBoundingVolumeBase& a_rVolume, f32 a_fRadius, const CKVector3& a_vPlace, u16 a_ui16Mask)
    {
        a_rVolume.m_fRadius = a_fRadius * a_fSize;
        a_rVolume.m_ui8VolumeKind = VolumeKind::k_Enemy;
        a_rVolume.m_ui16VolumeMask = a_ui16Mask;
        a_rVolume.m_pOwner = &a_rEnemy;
        a_rEnemy.m_aVolumes.push_back({&a_rVolume, {Code::k_Enemy}, a_vPlace * a_fSize});
    };
    const auto addBody = [&](u16 a_ui16Mask)
    {
        auto& rBody = *a_rLevel.New<CKAACylinder>();
        rBody.m_fHalfHeight = k_fHalfHeight * a_fSize;
        add(rBody, 0.4f, {0, k_fHalfHeight, 0}, a_ui16Mask);
        rBody.m_fCylinderRadius = rBody.m_fRadius;
    };
    addBody(VolumeMask::k_Solid | VolumeMask::k_Touches);
    add(*a_rLevel.New<CKBoundingSphere>(), 0.4f, {0, 1.1f, 0}, 0);
    add(*a_rLevel.New<CKBoundingSphere>(), 0.5f, {0, 0.45f, 0}, 0);
    addBody(0);
    for (u32 i = 0; i < 6; ++i)
        add(*a_rLevel.New<CKBoundingSphere>(), 0.45f, {0, 1.0f, 0.9f}, VolumeMask::k_HurtsHeroes);
    a_rEnemy.m_aVolumeGroups.assign(std::begin(k_aGroups), std::end(k_aGroups));
}

CKEnemyAttackEntry MakeAttack(u32 a_ui32Clip, u8 a_ui8Class, i32 a_i32Hit)
{
    CKEnemyAttackEntry attack = {.m_ui8Class = a_ui8Class, .m_i32HitDefinition = a_i32Hit, .m_ui32Clip = a_ui32Clip};
    if (a_ui8Class == CKEnemyAttackEntry::k_ui8Lunges)
        attack.m_Lunge = {0.0f, 0.15f, 0.2f, 7.0f, 0.0f, 35.0f};
    return attack;
}

// Their clips begin in these rows.
std::vector<CKEnemyAttackEntry> MakeAttacks(u8 a_ui8Type, u32 a_ui32Variant)
{
    using Entry = CKEnemyAttackEntry;
    const i32 hit = a_ui8Type == CKHkQ4Enemy::k_Giant ? k_i32HeavyBlow : k_i32Blow;
    const auto make = [&](u32 a_ui32First, std::initializer_list<u8> a_aClasses)
    {
        std::vector<Entry> aAttacks;
        for (const u8 ui8Class : a_aClasses)
            aAttacks.push_back(MakeAttack(a_ui32First + 4 * u32(aAttacks.size()), ui8Class, hit));
        return aAttacks;
    };
    switch (a_ui8Type)
    {
    case CKHkQ4Enemy::k_Barrel:
    case CKHkQ4Enemy::k_LargeBarrel:
        return a_ui32Variant == 0 ? make(0, {Entry::k_ui8Near, Entry::k_ui8Lunges})
                                  : make(26, {Entry::k_ui8Near, Entry::k_ui8Lunges, Entry::k_ui8Near});
    case CKHkQ4Enemy::k_Thrower:
        return make(0, {Entry::k_ui8Near});
    default:
        return a_ui32Variant == 2 ? make(60, {Entry::k_ui8Near, Entry::k_ui8Lunges})
                                  : make(30 * a_ui32Variant, {Entry::k_ui8Near, Entry::k_ui8Lunges, Entry::k_ui8Near});
    }
}
} // namespace

void SetUpEnemy(CKLevelDraft& a_rLevel, CKHkQ4Enemy& a_rEnemy, u8 a_ui8Type)
{
    constexpr f32 k_fGiant = 1.75f;
    a_rEnemy.m_ui8Type = a_ui8Type;
    a_rEnemy.m_pNode = a_rLevel.New<CNode>();
    a_rEnemy.m_pNode->SetHidden(true);
    a_rLevel.m_pSceneRoot->AddChild(*a_rEnemy.m_pNode);
    a_rEnemy.m_PathFinding.m_Passability.m_ui32Flags |= CKPFPassability::k_AvoidsBlocked;
    a_rEnemy.m_Avoider.m_fRadius = 0.6f;
    AddVolumes(a_rLevel, a_rEnemy, a_ui8Type == CKHkQ4Enemy::k_Giant ? k_fGiant : 1.0f);
    if (a_ui8Type != CKHkQ4Enemy::k_Thrower)
        a_rEnemy.m_aAttackSpheres.assign(2, {.m_ui16Mask = VolumeMask::k_Strikes | VolumeMask::k_Attacks,
                                             .m_ui8VolumeKind = VolumeKind::k_Enemy,
                                             .m_Where = {Code::k_Enemy},
                                             .m_vOffset = {0, 1.0f, 0}});
}

void WidenTarget(CKHkQ4Enemy& a_rEnemy, f32 a_fRadius)
{
    for (const CKEnemyVolume& rVolume : a_rEnemy.m_aVolumes)
    {
        if (rVolume.m_pVolume->m_ui16VolumeMask != 0)
            continue;
        rVolume.m_pVolume->m_fRadius = a_fRadius;
        if (auto* pBody = CastTo<CKAACylinder>(rVolume.m_pVolume))
            pBody->m_fCylinderRadius = a_fRadius;
    }
}

CKQ4EnemyCpnt& AddEnemyTuning(CKLevelDraft& a_rLevel, u8 a_ui8Type, u32 a_ui32Variant, bool a_bAttacks)
{
    constexpr u32 k_aHitPoints[] = {6, 8, 4, 8, 20}, k_ui32GiantsGuard = 10;
    auto& rTuning = *a_rLevel.New<CKQ4EnemyCpnt>();
    rTuning.m_ui32Kind = a_ui8Type;
    rTuning.m_ui32Variant = a_ui32Variant;
    rTuning.m_ui32HitPoints = k_aHitPoints[a_ui8Type];
    if (a_ui8Type == CKHkQ4Enemy::k_Giant)
        rTuning.m_ui32GuardPoints = k_ui32GiantsGuard;
    if (a_bAttacks)
        rTuning.m_aAttacks = MakeAttacks(a_ui8Type, a_ui32Variant);
    else
        rTuning.m_afAttackRanges = {};
    return rTuning;
}

void AddEnemyHits(CKGrpEnemyBase& a_rGroup)
{
    a_rGroup.m_aHitDefinitions = {{3.0f, 4.0f, 1.0f, 1}, {6.0f, 6.0f, 1.0f, 3}};
}
