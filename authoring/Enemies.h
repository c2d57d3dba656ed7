#pragma once

// What every enemy needs, however he looks: the volumes that he is struck at and strikes with, and his numbers.
//
//     CKHkQ4Enemy& rEnemy = AddEnemy(rLevel, CKHkQ4Enemy::k_Rake);
//     rPool.AddMember(&rEnemy);
//     rPool.m_apTuningComponents = {&AddEnemyTuning(rLevel, CKHkQ4Enemy::k_Rake, 0)};

#include "authoring/CKLevelDraft.h"
#include "enemies/CKHkQ4Enemy.h"

class CKGrpEnemyBase;

// Waits below the scene's root, hidden. What is seen of him is for others to add, as his first resource set.
void SetUpEnemy(CKLevelDraft& a_rLevel, CKHkQ4Enemy& a_rEnemy, u8 a_ui8Type);
template <class Enemy = CKHkQ4Enemy>
Enemy& AddEnemy(CKLevelDraft& a_rLevel, u8 a_ui8Type)
{
    Enemy& rEnemy = *a_rLevel.New<Enemy>();
    SetUpEnemy(a_rLevel, rEnemy, a_ui8Type);
    return rEnemy;
}

// How near a blow has to come to his middle; nobody is kept farther away.
void WidenTarget(CKHkQ4Enemy& a_rEnemy, f32 a_fRadius);

// Many can share it. Without attacks he only takes blows, and stays in his place.
CKQ4EnemyCpnt& AddEnemyTuning(CKLevelDraft& a_rLevel, u8 a_ui8Type, u32 a_ui32Variant, bool a_bAttacks = true);

// What the attacks of AddEnemyTuning do to heroes, as their group has it.
void AddEnemyHits(CKGrpEnemyBase& a_rGroup);
