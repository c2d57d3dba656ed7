#pragma once

// Kinds of things that fly in a level. Each has a node for every one that can be in the air at the same time.
//
//     CKProjectileTypeBallisticPFX& rTurnips = AddTurnips(rLevel, apNodes);
//     LetThrow(rLevel, rTuningOfSomeEnemies, rTurnips);

#include "authoring/CKLevelDraft.h"
#include "levelobjects/projectiles/CKSrvProjectiles.h"

#include <span>

class CKBomb;
class CKFxDataBase;
class CKProjectileAccessor;
class CKProjectileTypeBallisticPFX;
class CKProjectileTypeBase;
class CKProjectileTypeFromExplosion;
class CKProjectileTypeScrap;
class CKProjectileTypeSplineLock;
class CKProjectileTypeTargetLock;
class CKQ4EnemyCpnt;
class CKSandal;
class CNode;

using ProjectileNodes = std::span<CNode* const>;

void ListProjectiles(CKLevelDraft& a_rLevel, CKProjectileTypeBase& a_rType, ProjectileNodes a_apNodes);
template <class Type>
Type& AddProjectiles(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes)
{
    Type& rType = *a_rLevel.New<Type>();
    ListProjectiles(a_rLevel, rType, a_apNodes);
    return rType;
}
// For who asks for a name in place of the kind itself.
CKProjectileAccessor* NameProjectiles(CKLevelDraft& a_rLevel, CKProjectileTypeBase& a_rType);

// Thrown by enemies at chest height, they land some nine metres ahead and hurt heroes.
CKProjectileTypeBallisticPFX& AddTurnips(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes);
// From where his other attacks don't reach.
void LetThrow(CKLevelDraft& a_rLevel, CKQ4EnemyCpnt& a_rTuning, CKProjectileTypeBase& a_rWhat);

// Of the heroes: each falls on its enemy, and strikes him.
CKProjectileTypeTargetLock& AddVolley(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes, CKFxDataBase* a_pBurst);
// From above, always as fast: they hurt heroes.
CKProjectileTypeBallisticPFX& AddStones(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes, CKFxDataBase* a_pCrash);
CKBomb& AddBombs(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes, CKFxDataBase* a_pBlast);

// Harmless.
CKProjectileTypeSplineLock& AddCoins(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes); // over the picture
CKProjectileTypeFromExplosion& AddStraw(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes);
CKProjectileTypeScrap& AddDebris(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes);
CKSandal& AddHats(CKLevelDraft& a_rLevel, ProjectileNodes a_apNodes); // that lie there for a while
