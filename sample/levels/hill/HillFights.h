#pragma once

// The fights on the castle hill. Each is won once for all, and a net bars the way on until then. Whoever flees finds
// the wave from which he fled.

#include "sample/levels/ChaffFights.h"

class CKTriggerDomain;

struct HillFight
{
    const char* m_szTask; // its name never changes
    CKBox m_Around;       // while a player's hero is there, they fight
    Place m_Net;          // over the way on
    CKVector2 m_vNet;
};

class HillFights
{
public:
    HillFights(World& a_rWorld, Workshop& a_rShop) : m_rWorld(a_rWorld), m_Chaff(a_rShop.GetChaff()) {}

    // One wave after the other: the meeting of one is played when the one before is beaten.
    // Answers the triggers that are asked until it is won.
    CKTriggerDomain& AddFight(const HillFight& a_rFight, std::span<FightPlan> a_aWaves);
    // Said again and again while a wave of the fight that was added last still has somebody of this kind, and as soon
    // as he is the last one.
    void AddHint(CKTriggerDomain& a_rWhile, u32 a_ui32Wave, u32 a_ui32Type, CKSekens& a_rHint);
    // In a wall across the terrace, so far along the way. A net can hang between its posts.
    Place AddGateway(f32 a_fAlong, f32 a_fWidth, f32 a_fOuterWall = 3.3f);

    World& m_rWorld;
    ChaffFights& m_Chaff;
    std::vector<CKGrpFightZone*> m_apWaves; // of the fight that was added last

    // They fight in one place after the other, so all fights share them.
    CKGrpPoolSquad& m_rRakes = m_Chaff.AddPool(CKHkQ4Enemy::k_Rake, 6, {0, 1}); // some have a lid for a shield
    CKGrpPoolSquad& m_rBarrels = m_Chaff.AddPool(CKHkQ4Enemy::k_Barrel, 2);
    CKGrpPoolSquad& m_rThrowers = m_Chaff.AddPool(CKHkQ4Enemy::k_Thrower, 2);
    CKGrpPoolSquad& m_rGiants = m_Chaff.AddPool(CKHkQ4Enemy::k_Giant, 1, {1});
};

void AddCampFight(HillFights& a_rFights);  // round a fire, before the second slope
void AddStoreFight(HillFights& a_rFights); // before the shed where barrels are kept
void AddCourtFight(HillFights& a_rFights); // before the keep
