#pragma once

// What lies about in a level to be picked up, and what is thrown there: a pool for each kind, and their places.

#include "levelobjects/CKBonusData.h"
#include "sample/levels/Workshop.h"

#include <span>

class CKGrpBonusPool;

// How thrown ones land: the number of the layout.
enum BonusLayout : u32
{
    k_ThrownAround,
    k_ThrownAhead,
    k_HandedOver, // right before whoever stands there
};

// For a level with heroes, once they are there. Then they drop some for their deeds.
void AddBonuses(Workshop& a_rShop);
CKGrpBonusPool& GetBonusPool(const SampleLevel& a_rLevel, u8 a_ui8Kind);

// They float over these points of the ground. Kinds are those of CKQ4GameManager; upgrades lie there once in a game,
// and saved games know each by the name and its number.
void PutBonuses(Stage& a_rStage, u8 a_ui8Kind, std::span<const CKVector3> a_avPlaces);
void PutUpgrade(World& a_rWorld, Stage& a_rStage, u8 a_ui8Kind, const char* a_szName, const CKVector3& a_vPlace);

CKBonusData* AddBonusData(SampleLevel& a_rLevel, std::vector<CKBonusData::Entry> a_aEntries, f32 a_fDelay = 0.05f);
