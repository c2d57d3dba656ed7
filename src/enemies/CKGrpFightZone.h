#pragma once

// A fight in one place. Its squads are its child groups; it knows the pools that their members come from, how many may
// come, and where they come in without being seen.
//
// It runs while it is armed and a player's hero is near. When the last one leaves, all enemies vanish, and the fight
// begins anew with the next one who comes.

#include "core/CKMath.h"
#include "enemies/CKGrpSquad.h"

#include <vector>

class CKGrpPoolSquad;
class CKQ4FightZoneCpnt;

struct CKFightZoneType // of enemies
{
    void TransferBody(CKBodyIo& a_rIo);
    bool IsExhausted() const { return m_i16Max >= 0 && m_i16Spawned >= m_i16Max; }

    CKGrpPoolSquad* m_pPool = nullptr;
    u8 m_ui8TuningIndex = 0; // of the pool's
    i16 m_i16Max = -1;       // below 0: without end
    i16 m_i16Spawned = 0;
};

struct CKFightSpawnPoint
{
    enum Rule : u8 // in the first three bits of the flags; EnemyAppearance follows
    {
        k_Always,
        k_OutOfView,
        k_FacingView,
        k_OutOfOrFacingView,
        k_InView,
    };
    static constexpr u8 MakeFlags(Rule a_eRule, EnemyAppearance a_eHow)
    {
        return static_cast<u8>(static_cast<u32>(a_eRule) | static_cast<u32>(a_eHow) << 3);
    }

    void TransferBody(CKBodyIo& a_rIo);
    Rule GetRule() const { return static_cast<Rule>(m_ui8Flags & 7); }
    EnemyAppearance GetAppearance() const { return static_cast<EnemyAppearance>(m_ui8Flags >> 3 & 7); }

    CKVector3 m_vPosition;
    CKVector3 m_vDirection = {0.0f, 0.0f, 1.0f};
    u8 m_ui8Flags = 0;
    f32 m_fCooldown = 0.0f; // the one that waits for the longest time is next
};

// Some who come when a script says so.
struct CKFightArrivalGroup
{
    void TransferBody(CKBodyIo& a_rIo);

    CKVector3 m_vPosition;
    CKVector3 m_vDirection = {0.0f, 0.0f, 1.0f};
    EnemyAppearance m_eAppearance = {};
    u8 m_ui8Type = 0;
    u8 m_ui8Count = 0;
    bool m_bAtPlace = false;        // or from the spawn points, like all others
    CKGrpSquad* m_pSquad = nullptr; // null: whichever squad lacks them
};

// Members who change squads when a script says so.
struct CKFightTransferRule
{
    enum Mode : u8
    {
        k_OneType,
        k_All, // types, and all of them
    };

    void TransferBody(CKBodyIo& a_rIo);

    u8 m_ui8Mode = k_OneType;
    u8 m_ui8Type = 0;
    u8 m_ui8Max = 0;
    CKGrpSquad* m_pSource = nullptr; // either may be null: then whoever has them, or lacks them
    CKGrpSquad* m_pDestination = nullptr;
};

struct CKFightArrival
{
    u8 m_ui8Group = 0;
    u8 m_ui8Type = 0;
    u32 m_ui32Left = 0;
    CKGrpSquad* m_pSquad = nullptr;
};

struct CKFightTransfer
{
    u8 m_ui8Type = 0;
    u32 m_ui32Left = 0;
    CKGrpSquad* m_pSource = nullptr;
    CKGrpSquad* m_pDestination = nullptr;
};

class CKGrpFightZone : public CKClass<CKGrpFightZone, CKGrpTreeBase, 4, 95>
{
public:
    enum ZoneFlag : u32
    {
        k_Running = 1 << 5,
        k_Armed = 1 << 6,
        k_HeroInside = 1 << 8,
    };
    enum Value : u32 // conditions for scripts
    {
        k_IsArmed = 1,
        k_IsHeroInZone = 2,
        k_TypeTotal = 3,
        k_Total = 4,
        k_TypeSpawned = 5,
        k_Spawned = 6,
        k_TypeLeft = 7, // still to be beaten
        k_Left = 8,     // 0 in a fight that has no end
        k_TypeMax = 9,
        k_Max = 10,
        k_PointDistance = 11,
        k_HasTimers = 27,
        k_IsEmpty = 28, // and nobody is to come
    };

    CKGrpFightZone();

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    bool AcceptMember(const CKSectorObjectBase* a_pObject) const override;
    void AttachObject(CKBaseObject* a_pSquad) override;
    void DetachObject(CKBaseObject* a_pSquad) override;
    void OnLevelStart() override;
    void OnLevelRestart() override { OnLevelStart(); }
    void Update(const CKTimer& a_rTimer) override;
    void OnDeath() override { StopRunning(); }
    void OnHold() override;

    bool IsRunning() const { return m_ui32Flags & k_Running; }
    bool IsArmed() const { return m_ui32Flags & k_Armed; }
    void SetArmed(bool a_bArmed);
    void StopRunning(); // with an event, if it runs

    // For its squads.
    bool IsTypeExhausted(u32 a_ui32Type) const;
    i32 AddSpawned(u32 a_ui32Type, i32 a_i32Count); // how many of them were still allowed. Below 0: they weren't beaten
    bool PlaceAtSpawnPoint(CKHkEnemyBase& a_rEnemy);

    // For scripts.
    i32 GetTypeTotal(u32 a_ui32Type) const;
    i32 GetTotal() const;
    i32 GetTypeSpawned(u32 a_ui32Type) const;
    i32 GetSpawned() const;
    i32 GetTypeLeft(u32 a_ui32Type) const;
    i32 GetLeft() const;
    i32 GetTypeMax(u32 a_ui32Type) const;
    i32 GetMax() const;
    bool IsHeroInZone() const { return IsPlayerIn(m_ZoneBox); }
    f32 GetPointDistance(u32 a_ui32Point) const;
    bool HasTimers() const;
    bool IsEmpty() const { return !HasTimers() && GetTotal() == 0; }

    // --- From the level's file
    CKQ4FightZoneCpnt* m_pComponent = nullptr;
    CKBox m_ZoneBox;       // where enemies may be
    CKBox m_ActivationBox; // reaches farther: from its border, nobody sees them vanish
    u32 m_ui32ResourceSet = 0;
    std::vector<CKGrpSquad*> m_apSquads; // that arrivals and transfers are for
    std::vector<CKFightZoneType> m_aTypes;
    u32 m_ui32LevelCount = 1; // of waves
    u32 m_ui32StartLevel = 0;
    std::vector<CKFightSpawnPoint> m_aSpawnPoints;
    std::vector<CKFightArrivalGroup> m_aArrivalGroups;
    i32 m_i32MaxSpawns = -1; // below 0: without end
    std::vector<CKFightTransferRule> m_aTransferRules;
    std::vector<CKVector3> m_av3Points; // that scripts measure from
    bool m_bAutoArm = false;            // whenever a hero comes
    CKEventList m_StartEvents;
    CKEventList m_KillEvents;
    CKEventList m_StopEvents; // won, or left
    CKEventList m_HeroEnterEvents;
    CKEventList m_HeroLeaveEvents;

    // --- From frame to frame
    u32 m_ui32Level = 0;
    i32 m_i32Spawned = 0;
    std::vector<u8> m_aSpawnCandidates;
    std::vector<CKFightArrival> m_aArrivals;
    std::vector<CKFightTransfer> m_aTransfers;

private:
    template <class Function>
    void ForEachSquad(Function a_Function) const;
    template <class Function>
    i32 SumTypes(Function a_Function) const;
    i32 GetTypePresent(u32 a_ui32Type) const;
    bool HasEnd() const;
    u32 GetLastLevel() const { return m_ui32LevelCount > 0 ? m_ui32LevelCount - 1 : 0; }
    bool ChangeLevel(u16 a_ui16Message, u32 a_ui32Value);

    void Arm(bool a_bArmed);
    void StartRunning();
    void ResetCounts();
    void Recount();
    void UpdateActivation();
    bool IsFinished() const;
    static bool IsPlayerIn(const CKBox& a_rBox);

    void SelectSpawnCandidates();
    static bool IsCandidate(const CKFightSpawnPoint& a_rPoint);
    CKGrpSquad* FindSquadMissing(u32 a_ui32Type, i32 a_i32Count, const CKGrpSquad* a_pExcluded) const;
    CKGrpSquad* FindSquadHolding(u32 a_ui32Type, i32 a_i32Count, const CKGrpSquad* a_pExcluded) const;
    void TriggerArrivalGroup(u8 a_ui8Group);
    bool ProcessArrival(CKFightArrival& a_rArrival);
    void ProcessArrivals();
    void TriggerTransfer(u8 a_ui8Rule);
    void QueueTransfers(u32 a_ui32Type, i32 a_i32Most, const CKFightTransferRule& a_rRule);
    bool ProcessTransfer(CKFightTransfer& a_rTransfer);
    void ProcessTransfers();
};

template <class Function>
void CKGrpFightZone::ForEachSquad(Function a_Function) const
{
    for (CKGrpBase* pChild : GetChildGroups())
        if (auto* pSquad = CastTo<CKGrpSquad>(pChild))
            a_Function(*pSquad);
}
