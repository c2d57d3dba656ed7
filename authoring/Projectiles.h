#pragma once

// Kinds of things that fly in a level. Each has a node for every one that can be in the air at the same time.
//
//     CKProjectileTypeBallisticPFX& rTurnips = AddTurnips(rLevel, apNodes);
//     LetThrow(rTuningOfSomeEnemies, rTurnips);

#include "authoring/CKLevelDraft.h"
#include "levelobjects/projectiles/CKSrvProjectiles.h"

#include <span>

class CKProjectileAccessor;
class CKProjectileTypeBallisticPFX;
class CKProjectileTypeBase;
class CKQ4EnemyCpnt;
class CNode;

void ListProjectiles(CKLevelDraft& a_rLevel, CKProjectileTypeBase& a_rType, std::span<CNode* const> a_apNodes);
template <class Type>
Type& AddProjectiles(CKLevelDraft& a_rLevel, std::span<CNode* const> a_apNodes)
{
    Type& rType = *a_rLevel.New<Type>();
    ListProjectiles(a_rLevel, rType, a_apNodes);
    return rType;
}
// For who asks for a name in place of the kind itself.
CKProjectileAccessor* NameProjectiles(CKLevelDraft& a_rLevel, CKProjectileTypeBase& a_rType);

// Thrown by enemies at chest height, they land some nine metres ahead.
CKProjectileTypeBallisticPFX& AddTurnips(CKLevelDraft& a_rLevel, std::span<CNode* const> a_apNodes);
// In place of all his other attacks. He comes no nearer than he must.
void LetThrow(CKQ4EnemyCpnt& a_rTuning, CKProjectileTypeBase& a_rWhat);
