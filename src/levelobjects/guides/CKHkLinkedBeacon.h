#pragma once

// A place that takes one hero over for a while: he goes there, acts and speaks. Then he may go on to the next one, or
// back to the one before.
//
// A follower who is led from beacon to beacon is a guide. He waits until the player's hero comes near, and goes back
// for him when he stays behind.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <vector>

class CKCameraSector;
class CKDetectorBase;
class CKHeroAccess;
class CKInputIconFxData;
class CKInputIconNodeFx;
class CKLinkedBeaconSeq;
class CKSekensLauncherCpnt;
class CKSoundList;

class CKHkLinkedBeacon : public CKClass<CKHkLinkedBeacon, CKHkMecaBase, 2, 64>
{
public:
    // It takes heroes only while it is armed, as it is when its level starts.
    enum BeaconFlag : u32
    {
        k_Once = 1 << 3,       // disarmed by letting him go
        k_LeadsHim = 1 << 4,   // otherwise he counts as being there
        k_Repeats = 1 << 5,    // its sequences, until the time limit
        k_ForPlayers = 1 << 6, // heroes whom a player drives; otherwise only followers
        k_OnlyInView = 1 << 7,
        k_LooksAtPlayer = 1 << 8, // a guide, once he is there
        k_ArmedWhenUndone = 1 << 9,
        k_ArmedWhenDone = 1 << 10,
        k_ActsOnHisWay = 1 << 11, // the first sequence has clips to set off, to walk and to arrive with
        k_ArmedByRestart = 1 << 12,
        k_TurnsFirst = 1 << 13,   // while he sets off
        k_TakesHimBack = 1 << 14, // from whoever has taken him away
        k_StandsFirm = 1 << 15,
        k_ShowsIcon = 1 << 16, // all the time, not just when he arrives
        k_IconFollowsHim = 1 << 17,
    };
    enum Message : u16
    {
        k_MsgEngage = 0x996,
        k_MsgLetGo,
        k_MsgNextSequence,
        k_MsgGoOn, // to the next armed beacon
        k_MsgGoBack,
        k_MsgDisarm,    // lets him go, too
        k_MsgDisarmAll, // that are linked
        k_MsgArm,
        k_MsgArmAll,
        k_MsgTakeOver,     // from another beacon
        k_MsgPlaySequence, // a number, from 1 on
    };
    enum Condition : u32
    {
        k_SequenceNumber = 166, // -1: nobody is there; 0: the first sequence, which isn't counted
        k_HasArrived = 167,
    };
    enum Move : u8 // any other one: along the paths
    {
        k_WalksFacing = 2, // and stands as the beacon does
        k_Straight = 3,
        k_Placed = 4,
        k_StraightThroughWalls = 5,
    };
    // Does what a message does, when something happens in a zone.
    struct Trigger
    {
        enum Mode : u8
        {
            k_Enters,
            k_Leaves,
            k_IsInside, // in each frame after he has come in
            k_IsOutside,
        };
        enum Action : u8
        {
            k_Engage,
            k_GoOn,
            k_GoBack,
            k_NextSequence,
            k_LetGo,
            k_Disarm,
            k_DisarmAll,
            k_Arm,
            k_ArmAll,
            k_TakeOver,
            k_PlaySequence,
            k_ActionCount
        };
        static constexpr u8 k_ui8AnyHero = 254; // and above
        void TransferBody(CKBodyIo& a_rIo);

        CKDetectorBase* m_pZone = nullptr;
        u8 m_ui8Mode = k_Enters;
        bool m_bForPlayers = true;
        u8 m_ui8HeroSlot = k_ui8AnyHero;
        u8 m_ui8Action = k_Engage;
        u8 m_ui8Sequence = 0; // from 1 on
        bool m_bInside = false;
    };

    void UnloadMecaData() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void Notify(u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnHold() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void SetEnabled(bool a_bDone) override;

    bool IsArmed() const { return m_bArmed; }
    bool IsEngaged() const { return m_bEngaged; }
    bool HasArrived() const { return m_bArrived; }
    i32 GetSequenceNumber() const;

    // --- From the level's file
    CKVector3 m_vPosition;
    CKVector3 m_vDirection = {0.0f, 0.0f, 1.0f};
    f32 m_fTimeLimit = 0.0f; // seconds until he goes on; 0: none
    u8 m_ui8HeroSlot = 0;
    u8 m_ui8MoveKind = 0;
    CKHkLinkedBeacon* m_pPrevBeacon = nullptr; // links may lead in a circle
    CKHkLinkedBeacon* m_pNextBeacon = nullptr;
    f32 m_fTriggerRadius = 0.0f; // whoever comes so near is taken
    f32 m_fNearDistance = 0.0f;  // from here to the player: a guide goes on. 0: never
    f32 m_fFarDistance = 0.0f;   // a guide goes back
    f32 m_fConeAngle = 360.0f;   // degrees, behind the beacon: from elsewhere nobody is noticed
    f32 m_fChance = 100.0f;      // per cent
    CKEventList m_EngageEvents;
    CKEventList m_AbortEvents; // a guide goes on or back, or he is taken away
    CKEventList m_SequenceEndEvents;
    CKEventList m_ArriveEvents;
    CKEventList m_ReleaseEvents;
    CKCameraSector* m_pCameraSector = nullptr;
    CKLinkedBeaconSeq* m_pFirstSequence = nullptr; // on his way; only of one that leads him, like the next two
    u8 m_ui8WalkLoops = 0;                         // of its second clip; 0: until the third one
    f32 m_fThirdClipRadius = 0.8f;
    std::vector<CKLinkedBeaconSeq*> m_apSequences; // when he is there
    std::vector<Trigger> m_aTriggers;
    u8 m_ui8Priority = 0;    // above 0, only the highest of all beacons has a hero
    f32 m_fMoveSpeed = 0.0f; // of a straight move
    CKVector3 m_vLookPoint;
    f32 m_fArrivalRadius = 0.0f; // 0: exactly there
    CKInputIconFxData* m_pIconData = nullptr;
    CKSoundList* m_pSounds = nullptr; // 0: he arrives

private:
    enum class HandOn : u8
    {
        None,
        Next,
        Previous
    };
    using Link = CKHkLinkedBeacon* CKHkLinkedBeacon::*;

    CKHeroAccess* GetHero() const;
    const CKHeroAccess* FindNearestPlayer() const;
    bool Has(u32 a_ui32Flag) const { return m_ui32Flags & a_ui32Flag; }
    bool Serves(const CKHeroAccess& a_rHero) const;
    bool IsInCone(const CKVector3& a_vPoint) const;
    void Reset();

    // Beacons that are linked. The function answers true to stop.
    template <class Function>
    void ForEachAlong(Link a_pLink, Function a_Function);
    template <class Function>
    void ForAllLinked(Function a_Function);
    void HandHimOn(Link a_pLink);

    // Whoever triggers or sends it.
    void Do(Trigger::Action a_eAction, u32 a_ui32Sequence);
    void HearTriggers();
    void WatchZone(const CKHeroAccess& a_rHero);
    void WatchPlayer(); // whom he guides

    // Having him.
    bool Engage();
    bool IsInView() const;
    bool OutranksOthers();
    void Leave(HandOn a_eHandOn);
    void Release(); // he finishes his line first
    void ReleaseAtOnce();
    void GiveUp();  // at once, and he goes nowhere else
    void LetGo();
    void TakeOver();
    void Disarm();

    // His way there.
    void SetOff();
    bool GoesStraight() const;
    void StartMove();
    void MoveOn();
    CKVector3 FindWay() const; // where he turns before he sets off
    void Arrive();
    void Face();

    // What he does.
    const CKLinkedBeaconSeq* GetSequence() const;
    void StartSequence(i32 a_i32Index);
    void NextSequence();
    void UpdateSequence();
    bool ActsOnHisWay() const { return Has(k_LeadsHim) && Has(k_ActsOnHisWay) && m_i32Sequence == k_i32First; }
    // These are true once it is over.
    bool PlaySequence();
    bool PlayWay();
    bool PlaySteps(const CKLinkedBeaconSeq& a_rSequence);
    void PlayStep(i32 a_i32Step);
    void EndSteps();
    f32 GetClipTime() const;
    void StopSpeech();

    void ShowIcon(bool a_bOn);

    static constexpr i32 k_i32First = -1, k_i32None = -1;

    bool m_bArmed = false;
    bool m_bEngaged = false;
    bool m_bArrived = false;
    bool m_bLeaving = false;     // as soon as he has finished his line
    bool m_bEngagesNext = false; // in the next update
    bool m_bMayEnter = true;     // he has been outside
    HandOn m_eHandOn = HandOn::None;
    f32 m_fStayTime = 0.0f;
    f32 m_fNearest = 0.0f; // on his way there, and when that was
    f32 m_fNearestTime = 0.0f;

    i32 m_i32Sequence = k_i32First;
    i32 m_i32Queued = k_i32None;
    f32 m_fSequenceTime = 0.0f;
    bool m_bSequenceOver = false;
    bool m_bCountedOver = false; // its number stays until the next one has begun
    i32 m_i32Step = 0;
    f32 m_fStepTime = 0.0f;
    bool m_bStepsRun = false;
    bool m_bWaitsToSpeak = false;
    bool m_bTurns = false;                     // he hasn't set off yet
    u8 m_ui8Path = 0;                          // that shows him where to turn
    CKSekensLauncherCpnt* m_pSpeech = nullptr; // that he has begun
    CKInputIconNodeFx* m_pIcon = nullptr;
};
