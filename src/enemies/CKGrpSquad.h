#pragma once

// Some enemies who fight together. The squad has a frame, which may follow a hero, and a formation around it; whoever
// is missing comes from the pools of its fight zone, which is its parent.
//
// A step says how the frame moves, which formation there is, and when others follow those who are beaten.

#include "enemies/CKGrpEnemyBase.h"
#include "enemies/CKHkEnemyBase.h"
#include "engine/CKGrpBase.h"
#include "events/CKEventList.h"

#include <array>
#include <span>
#include <vector>

class CKChoreoKey;
class CKChoreography;
class CKGrpFightZone;
struct CKFormationRecord;

struct CKChoreoSlot;

struct CKSquadStep
{
    enum Turn : u32 // what the frame faces
    {
        k_TurnsToHero = 1,
        k_TurnsToPoint = 2,
        k_TurnsToObject = 3,
        k_TurnsToCamera = 4,
        k_TurnsLikeSource = 5, // like whatever it follows
        k_TurnsToFollower = 6, // the nearest hero whom nobody drives
    };
    enum HeroIndex : u8 // whom it follows without an object
    {
        k_FirstHero = 0,
        k_HeroOfPlayer0 = 1,
        k_HeroOfPlayer1 = 2,
        k_Companion = 3,
    };
    static constexpr i8 k_i8NoRules = -1;

    void TransferBody(CKBodyIo& a_rIo);

    CKMatrix m_StepFrame; // where it begins, and stays unless it follows
    u8 m_ui8FollowMode = 0;
    CKHkBase* m_pFollowObject = nullptr;
    u8 m_ui8FollowIndex = k_FirstHero;
    bool m_bFaceHero = false; // the members, instead of the slots' directions
    i8 m_i8SpawnRuleSet = k_i8NoRules;
    u32 m_ui32Type = 0; // Turn
    CKVector3 m_vLookPoint;
    CKHkBase* m_pLookObject = nullptr;
    u8 m_ui8WalkStyle = 0; // 1: they stand as in the first clip, else as in the second
    CKChoreography* m_pChoreography = nullptr;
    bool m_bDeadZone = false; // it follows only whoever has gone farther than this
    f32 m_fDeadZoneSq = 0.0f;
};

struct CKSquadSpawnRule
{
    static constexpr f32 k_fNever = 3600.0f; // a delay

    enum Mode : u8
    {
        k_Wave = 1,    // as soon as few enough are left, all at once
        k_Trickle = 2, // one by one
    };

    void TransferBody(CKBodyIo& a_rIo);

    u8 m_ui8Mode = 0;
    u8 m_ui8Threshold = 0;
    std::vector<f32> m_afDelays; // in seconds, by the zone's level
};
using CKSquadSpawnRuleSet = std::vector<CKSquadSpawnRule>; // by spawn type

struct CKSquadTypeCounter
{
    i32 GetTotal() const { return m_i32Present + m_i32Pending + m_i32Arriving + m_i32Transferring; }

    i32 m_i32Present = 0;
    i32 m_i32Pending = 0;      // owed, from the pool
    i32 m_i32Arriving = 0;     // announced by the zone
    i32 m_i32Transferring = 0; // from another squad; below 0: to one
};

struct CKSquadSpawnTimer
{
    u8 m_ui8Kind = 0; // CKSquadSpawnRule::Mode
    u8 m_ui8Type = 0;
    f32 m_fRemaining = 0.0f;
};

class CKGrpSquad : public CKClass<CKGrpSquad, CKGrpTreeBase, 4, 24>
{
public:
    enum Value : u32 // conditions for scripts
    {
        k_IsInStep = 0,
        k_TypeTotal = 1,
        k_Total = 2,
        k_SlotCount = 3,
        k_HeroDistance = 4,
        k_PointDistance = 13,
    };

    CKGrpSquad();

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Notify(u32 a_ui32Kind) override { m_ui8NextStep = 0; }
    i32 ApplyState(const CKStateRecord& a_rState) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    bool AcceptMember(const CKSectorObjectBase* a_pObject) const override;
    void Update(const CKTimer& a_rTimer) override;
    void OnBirth() override;
    void OnDeath() override;
    bool HoldsMembers() const override { return true; }

    void StartStep(u8 a_ui8Step);
    void SetNextStep(u8 a_ui8Step); // with which it starts
    const CKSquadStep& GetStep() const;
    bool IsInStep(u32 a_ui32Step) const { return a_ui32Step == m_ui8CurrentStep && a_ui32Step < m_aSteps.size(); }
    CKChoreoKey* GetKey() const; // the formation; null without one
    CKGrpFightZone* GetZone() const;

    // Whom it has and whom it lacks, by spawn type.
    i32 GetTypeTotal(u32 a_ui32Type) const;
    i32 GetTypePresent(u32 a_ui32Type) const;
    CKSquadTypeCounter* GetCounter(u32 a_ui32Type); // null for a type that there isn't
    i32 GetTotal() const;
    i32 GetSlotCount(u32 a_ui32Type) const;
    i32 GetShortfall(u32 a_ui32Type) const { return GetSlotCount(a_ui32Type) - GetTypeTotal(a_ui32Type); }
    bool HasPending() const;
    bool HasTimers() const { return !m_aSpawnTimers.empty(); }
    f32 GetHeroDistance() const;
    f32 GetPointDistance(u32 a_ui32Point) const;

    // The zone fills it.
    void RequestRefill(u32 a_ui32Type);
    void RequestOne(u32 a_ui32Type);
    void SpawnForSlots();
    void ScheduleReinforcements();
    CKHkEnemyBase* SpawnMember(u32 a_ui32Type); // still to be placed; null: the pool is empty
    void CountSpawned(u32 a_ui32Type);          // once he is placed
    bool PassMemberTo(u32 a_ui32Type, CKGrpSquad& a_rSquad);
    void ReleaseAllMembers();

    // --- From the level's file
    std::vector<CKSquadStep> m_aSteps;
    std::vector<CKSquadSpawnRuleSet> m_aSpawnRuleSets;
    std::vector<u8> m_aui8SpawnPointFlags; // 1: at this one of the zone's points they like to come in
    std::vector<CKSquadTypeCounter> m_aTypeCounters;
    CKEventList m_MemberKilledEvents;
    CKEventList m_KeyElapsedEvents;
    CKEventList m_CycleEvents; // the formations begin anew

    // --- From frame to frame
    CKMatrix m_Frame;
    u8 m_ui8CurrentStep = 0;
    u8 m_ui8NextStep = 0;
    std::vector<CKSquadSpawnTimer> m_aSpawnTimers;

private:
    static constexpr u32 k_ui32MostTypes = 32;

    template <class Function>
    void ForEachMember(Function a_Function); // who has come first, first. Members may leave, and others come, meanwhile
    void ClearCounts();
    void UpdateChoreography(const CKTimer& a_rTimer);
    void MoveFrame();
    bool GetSourceFrame(CKMatrix& a_rFrame) const;
    void TurnFrame();
    bool FindPointToFace(CKVector3& a_rvPoint) const;

    CKHkEnemyBase* TakeFromPool(u32 a_ui32Type);
    void SpawnPending();
    i32 SpawnSome(u32 a_ui32Type, i32 a_i32Count, bool a_bAtSpawnPoints);
    void PlaceAndSpawn(CKHkEnemyBase& a_rMember);
    void UpdateSpawnTimers(const CKTimer& a_rTimer);

    void PlaceMember(CKHkEnemyBase& a_rMember);
    i32 ChooseSlot(CKFormationRecord& a_rRecord, std::span<const CKChoreoSlot> a_aSlots);
    static void BeginSlot(CKFormationRecord& a_rRecord);
    void LeaveSlot(CKFormationRecord& a_rRecord);

    void UpdateDeadMembers();
    void CountOut(CKHkEnemyBase& a_rMember);
    void ReleaseMember(CKHkEnemyBase& a_rMember);
};

template <class Function>
void CKGrpSquad::ForEachMember(Function a_Function)
{
    std::array<CKHkEnemyBase*, CKGrpEnemyBase::k_MostActive> apMembers;
    std::size_t count = 0;
    for (CKHkBase* pObject : GetMemberList())
        if (auto* pMember = CastTo<CKHkEnemyBase>(pObject); pMember && count < apMembers.size())
            apMembers[count++] = pMember;
    while (count-- > 0)
        if (apMembers[count]->m_pSquad == this)
            a_Function(*apMembers[count]);
}
