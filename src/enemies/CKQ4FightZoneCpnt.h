#pragma once

// The rules of a fight: what it is about, and how many may strike at once. The enemy group keeps them while the fight
// zone is engaged.

#include "core/CKCpntBase.h"

#include <array>
#include <vector>

class CKCounterFxData;
class CKGrpSquad;
class CKHeroAccess;
class CKHkQ4Enemy;
class CKHkVarnithGameArena;
class CKIntegerCounter;

class CKFightZoneCpntBase : public CKClass<CKFightZoneCpntBase, CKCpntBase, 6, 55>
{
public:
    // The zone tells of squads that come and go.
    virtual void AddSquadShares(CKGrpSquad& a_rSquad) {}
    virtual void RemoveSquadShares(CKGrpSquad& a_rSquad) {}
};

class CKQ4FightZoneCpnt : public CKClass<CKQ4FightZoneCpnt, CKFightZoneCpntBase, 6, 56>
{
public:
    enum Kind : u32
    {
        k_AlertZone = 0, // they calm down when nobody is hit for a while
        k_PlainZone = 1,
        k_CountZone = 2, // so many have to be beaten
        k_TimedZone = 3, // likewise, before the time runs out that begins when they spot a hero
        k_LightZone = 4,
        k_MusicZone = 5, // who is lit is told by the music
        k_ArenaZone = 6, // a contest scores it
    };
    static constexpr u32 k_ui32LightStateCount = 5; // four colours, and none
    static constexpr u32 k_ui32AttackKindCount = 3;
    using StateShares = std::array<u8, k_ui32LightStateCount>; // of the fighters, in percent
    struct SquadShares
    {
        void TransferBody(CKBodyIo& a_rIo);

        CKGrpSquad* m_pSquad = nullptr;
        StateShares m_aui8StateShares = {0, 0, 0, 0, 100};
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void AddSquadShares(CKGrpSquad& a_rSquad) override;
    void RemoveSquadShares(CKGrpSquad& a_rSquad) override;

    StateShares GetStateShares(const CKGrpSquad* a_pSquad) const;
    bool DecreaseCounter(u32 a_ui32Amount); // true: it is used up
    bool OnEnemyKilled(const CKHkQ4Enemy& a_rEnemy, bool a_bAlarmed);
    CKHkVarnithGameArena* GetArena() const { return m_ui32Kind == k_ArenaZone ? m_pArena : nullptr; }
    void OnEnemyHit(const CKHkQ4Enemy& a_rEnemy) const;
    void OnEnemyThrownOnTarget(const CKHeroAccess& a_rThrower) const;

    u32 m_ui32Kind = k_PlainZone;
    f32 m_fAlertDuration = 5.0f;
    bool m_bSecondAlert = true; // heroes are on guard, and their gauges are shown
    CKBaseObject* m_pAfterLoadTarget = nullptr;
    CKIntegerCounter* m_pCounter = nullptr;
    CKGrpSquad* m_pTimedSquad = nullptr;
    CKCounterFxData* m_pGauge = nullptr;
    f32 m_fSpotRange = 9.0f;
    f32 m_fSpotHalfAngle = 50.0f; // degrees
    f32 m_fFidgetInterval = 8.0f;
    f32 m_fDuration = 30.0f;
    bool m_bLightStates = false;
    bool m_bSharesPerSquad = false;
    StateShares m_aui8StateShares = {25, 25, 25, 25, 0};
    std::vector<SquadShares> m_aSquadShares;
    CKHkVarnithGameArena* m_pArena = nullptr;
    f32 m_fAttackInterval = 2.0f;
    u32 m_ui32MaxAttackers = 2;
    std::array<u32, k_ui32AttackKindCount> m_aui32MaxAttackersByKind = {2, 1, 1};

    // Only stored: one of them was to lead the others.
    CKBaseObject* m_pMessageTarget = nullptr;
    CKGrpSquad* m_pSquadGroup = nullptr;
    CKBaseObject* m_pLinked = nullptr;
    f32 m_fLeaderInterval = 0.0f;
    std::array<u32, 3> m_aui32Reserved = {};
};
