#pragma once

// Makes a fight from a few lines: where, who, how many, and when.
//
//     CKGrpPoolSquad& rRakes = AddEnemyPool(rLevel, rEnemies, apRakes, {&rTuning});
//     AddFight(rLevel, rEnemies, rHeroes, {.m_Place = clearing,
//                                          .m_aWho = {{.m_pPool = &rRakes, .m_i16Count = 12, .m_ui8AtOnce = 3}},
//                                          .m_aEntrances = {behindRock, behindBarn, lane, ditch}});
//
// They run in from the entrances that nobody sees, and round the heroes. Two players have enemies of their own.

#include "authoring/CKLevelDraft.h"
#include "authoring/stage/Place.h"
#include "enemies/CKGrpFightZone.h"
#include "enemies/CKQ4FightZoneCpnt.h"

#include <span>
#include <string>

class CKCinematicScene;
class CKGrpHeroBase;
class CKGrpPoolSquad;
class CKGrpQ4Enemy;
class CKHkBase;

struct FightSide // enemies of one kind
{
    CKGrpPoolSquad* m_pPool = nullptr;
    i16 m_i16Count = 6; // in all; below 0: without end
    u8 m_ui8AtOnce = 3;
    u8 m_ui8Tuning = 0;        // of the pool's
    f32 m_fDistance = 0.0f;    // from the hero, or the place where they stay; 0: as near as there is room
    f32 m_fEntersAfter = 1.0f; // seconds, when hardly any are left
    f32 m_fFirstAfter = 0.0f;  // seconds until the first of them come, to be met one kind after the other; 0: at once
    // Where they stay all the time, such as on a roof. There is one for each post from the beginning, and nobody else.
    std::vector<Place> m_aPosts = {};
};

struct FightPlan
{
    enum class When : u8
    {
        HeroComes, // and again, whenever he comes back. Won, it stays so until the level restarts
        Called,    // by a script: k_MsgArm to the zone. Whoever leaves finds it again
        Camped,    // they are there already, and notice a hero who comes near
    };

    Place m_Place = {};
    f32 m_fRadius = 10.0f; // where they may be
    std::vector<FightSide> m_aWho = {};
    std::vector<Place> m_aEntrances = {};
    EnemyAppearance m_eEntry = EnemyAppearance::OnHisSlot;
    CKFightSpawnPoint::Rule m_eView = CKFightSpawnPoint::k_OutOfView; // where the entrances have to lie
    When m_eWhen = When::HeroComes;
    f32 m_fNotice = 9.0f;                   // from the place, in a camp
    bool m_bStay = false;                   // round the place, and go for nobody: a squad for each kind
    f32 m_fArc = 360.0f;                    // of that circle, in degrees: before the place
    CKCinematicScene* m_pMeeting = nullptr; // while it plays, they gather at the place
    CKHkBase* m_pViewer = nullptr;          // nobody fights between a hero and his node; null: and the camera
    CKQ4FightZoneCpnt::Kind m_eKind = CKQ4FightZoneCpnt::k_PlainZone;
    u32 m_ui32Sector = 0;
};

// They wait there. As many are needed as fight at once, not as many as are beaten.
CKGrpPoolSquad& AddEnemyPool(CKLevelDraft& a_rLevel, CKGrpQ4Enemy& a_rEnemies,
                             std::span<CKHkEnemyBase* const> a_apEnemies, std::vector<CKQ4EnemyCpnt*> a_apTunings);

CKGrpFightZone& AddFight(CKLevelDraft& a_rLevel, CKGrpQ4Enemy& a_rEnemies, CKGrpHeroBase& a_rHeroes,
                         const FightPlan& a_rPlan);

// What would go wrong in the level's fights, once all paths are there. A line each.
std::vector<std::string> FindFightFaults(CKLevelDraft& a_rLevel, const CKGrpQ4Enemy& a_rEnemies);
