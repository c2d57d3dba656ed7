#pragma once

// The enemy of this game: he walks to his place in the squad's formation, goes for heroes from there, and is struck,
// grabbed, lifted and thrown by them.
//
// In every frame he first feels what touches him, then decides, then his state acts. Decisions only set flags; what
// others do to him (a hold, a blow) changes his state at once. Whatever a state borrows (a place among those who
// attack, a ribbon, a sphere), it gives back as it is left, wherever it leads.
//
// A blow reaches him through the contacts of his volumes; one with k_Touches throws back a hero who slams into it.
// Whoever holds him has asked with SetHolder, and lets go exactly once: with ClearHolder, a throw, or
// EnterReleasedState.

#include "core/CKStateSwitch.h"
#include "enemies/CKEnemyRuntime.h"
#include "enemies/CKFormationRecord.h"
#include "enemies/CKHkEnemyBase.h"
#include "platform/gfx/Texture.h"
#include "world/CKTimedContacts.h"

class CKCameraBeacon;
class CKContactAccessorBase;
class CKExplosionFxData;
class CKGrpQ4Enemy;
class CKHeroAccess;
class CKProjectileAccessor;
class CKProjectileTypeBase;
class CKQuakeCpntUpdater;

class CKHkQ4Enemy : public CKClass<CKHkQ4Enemy, CKHkEnemyBase, 2, 25>
{
public:
    enum EnemyFlag : u32 // in the object's flag word, after the base's
    {
        k_HolderAnimates = 1 << 9,
        k_Jumps = 1 << 10,
        k_BurstFired = 1 << 11,
        k_Thrown = 1 << 12,
        k_Dropped = 1 << 13,
        k_Lifted = 1 << 14,
        k_FliesOff = 1 << 15,
        k_ChoseAttack = 1 << 16, // these three until the next decision
        k_TargetTooFar = 1 << 17,
        k_Engages = 1 << 18, // he goes where he can attack from
        k_Fidgets = 1 << 20,
        k_PlaysFidget = 1 << 21,
        k_Startled = 1 << 22,
        k_FlightLanded = 1 << 23,
        k_Armoured = 1 << 24,
        k_HasToGo = 1 << 25, // he has lost his place
    };
    enum State : u8
    {
        k_Appear,
        k_Move,
        k_HitReact,
        k_Recover,
        k_Stunned,
        k_Guard,
        k_Held,
        k_InFlight,  // thrown
        k_DroppedOn, // in an arc to a hero who catches him
        k_LetGo,
        k_Dying,
        k_Removed,
        k_Approach, // winds up
        k_Attack,
        k_AttackRecover,
        k_Alerted,
        k_Fall,
        k_SlideAfterDrop,
        k_SlideAfterThrow,
        k_Dodge,
        k_StateCount
    };
    enum Type : u8
    {
        k_Rake,
        k_Barrel,
        k_Thrower,
        k_LargeBarrel,
        k_Giant,
    };
    enum Message : u16
    {
        k_MsgSendGroupEvent = 0x950, // his group's first list
    };
    static constexpr u8 k_ui8NoAnimation = 255;
    static constexpr u32 k_ui32NoLight = 4;     // in m_ui32LightState
    static constexpr f32 k_fLeastTime = 0.001f; // where data say 0

    CKHkQ4Enemy();
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Update(const CKTimer& a_rTimer) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;

    // For his squad.
    void Spawn() override;
    void PlaceAt(const CKVector3& a_vPosition, const CKVector3& a_vDirection,
                 EnemyAppearance a_eHow = EnemyAppearance::OnHisSlot) override;
    void Despawn() override;
    CKFormationRecord& GetFormationRecord() override { return m_Formation; }

    // For his group.
    u8 GetState() const { return m_States.m_ui8Current; }
    bool IsEngaged() const { return GetState() >= k_Approach && GetState() <= k_AttackRecover; }
    bool IsApproaching() const { return GetState() == k_Approach; }
    void UpdateBeaconForLightState(u32 a_ui32LightState); // that the music asks for

    // For heroes.
    bool IsBarrel() const { return m_ui8Type == k_Barrel || m_ui8Type == k_LargeBarrel; }
    bool IsTargetable() const;
    bool CanBeGrabbed() const;
    bool IsGuarding() const; // also against a hero who leaps at him
    f32 GetCollisionRadius() const;
    HeroAttack GetLastAttack() const { return m_Run.m_Hit.m_eAttack; } // that he has taken
    CKHeroAccess* GetStriker() const; // whose attack that was, also with another enemy in his hands
    bool IsMoving() const { return m_vVelocity != CKVector3(); }

    // Held.
    CKHeroAccess* SetHolder(CKHeroAccess& a_rHero); // answers who holds him: the first one does
    void ClearHolder(const CKHeroAccess& a_rHero);
    void SetHeldAnimationDriven(bool a_bOn); // the holder moves his clips on
    void OnLiftedByHolder(const CKHeroAccess& a_rHero);
    void SetStrikesWhileCarried(bool a_bOn);      // whoever he is swung at
    void ResetPositionFromNode(bool a_bFliesOff); // thrown down in front of the hero
    CSGHotSpot* GetHoldAnchor() const;

    // Let go. Without a target he flies on until something stops him.
    void OnThrownAtTarget(CKHeroAccess& a_rThrower, CKBaseObject* a_pTarget);
    void OnThrownInDirection(CKHeroAccess& a_rThrower, const CKVector3& a_vDirection);
    void OnDroppedOn(CKHeroAccess& a_rThrower, CKBaseObject* a_pObject);
    void EnterReleasedState();

    // Animations that hero and held enemy play together.
    u8 GetAnimationIndex(u32 a_ui32Number) const { return u8(m_Run.m_ui8HeldClips + a_ui32Number); }
    void PlayListAnimation(u8 a_ui8Index, u32 a_ui32FadeMode, f32 a_fBlendTime, f32 a_fStartTime);
    void AdvanceHeldAnimation(f32 a_fStep);
    f32 GetAnimationTime() const { return m_Animation.GetTime(); }

    u32 m_ui32HitPoints = 0; // at 0 he can't hurt a hero any more
    u32 m_ui32GuardPoints = 0;
    u32 m_ui32LightState = k_ui32NoLight;
    CKHeroAccess* m_pHolder = nullptr;
    CKHeroAccess* m_pThrower = nullptr;
    CKHeroAccess* m_pTargetHero = nullptr;
    CKBaseObject* m_pThrowTarget = nullptr;
    CKBaseObject* m_pLastAttacker = nullptr;
    CKVector3 m_vKnockbackDir;

    // --- From the level's file
    CKQuakeCpntUpdater* m_pQuake = nullptr; // shakes his model when a blast hits him
    CKCameraBeacon* m_pBeacon = nullptr;
    CKProjectileAccessor* m_pDeathLauncher = nullptr;
    gfx::Ref<gfx::Texture> m_pTintTexture; // of the lamp on his hat, which shows his light state

protected:
    void ResetDefaults() override;
    bool CommitPosition() override;

private:
    enum HotSpot : std::size_t
    {
        k_ChestSpot = 1,
        k_MissileSpot = 4,
        k_ArmourSpot = 6,
    };
    enum VolumeGroup : std::size_t
    {
        k_SolidVolumes,
        k_BodyVolumes, // heroes push them
        k_StruckVolumes,
        k_StrikeVolumes,
    };
    enum AttackSphere : std::size_t
    {
        k_ThrownSphere,
        k_SwungSphere,
    };
    enum Trail : std::size_t
    {
        k_BodyTrail, // knocked out
        k_LiftTrail,
        k_FlightTrail,
    };
    enum Clip : i32 // in its group
    {
        k_WalkClip = 7,
        k_RecoverClip = 15,
        k_DizzyClip = 16,
        k_GuardClip = 17,

        k_CrouchClip = 0,
        k_FlyClip = 1,
        k_FallClip = 2,
        k_LandClip = 3,
        k_KnockedOutClip = 4,

        k_ThrownClip = 1,
        k_DroppedClip = 2,
    };
    static constexpr f32 k_fIdleFade = 0.2f;
    using Phase = CKStatePhase;
    using States = CKStateSwitch<CKHkQ4Enemy>;
    static std::span<const States::Handler> GetStates();

    // A frame.
    void StandOnGraph(); // where he appears
    void CheckBackOnGraph();
    void SyncNode();
    void TickCooldowns(f32 a_fFrameTime);
    void ProcessContacts();
    void YieldTo(const CKContactAccessorBase& a_rContact, const CKBoundingVolumeBase& a_rOwn);
    void TakeContact(const CKContactAccessorBase& a_rContact, const CKBoundingVolumeBase& a_rOwn);
    bool DescribeBlow(const CKBoundingVolumeBase& a_rVolume);
    void HitThrowTarget();
    void SetKnockback(const CKVector3& a_vFrom, const CKBaseObject* a_pOwner);
    EnemyReaction ChooseReaction() const;

    // Decisions.
    bool DecideForcedState();
    bool TakeBlow(bool a_bForced); // true: it has changed his state
    void ApplyHit();
    void PayGuard();
    void DecideState(f32 a_fFrameTime);
    static bool IsUnalerted(const CKGrpQ4Enemy& a_rGroup);
    bool ChooseHero();
    bool Sees(const CKHeroAccess& a_rHero, f32 a_fHalfAngle) const;
    CKVector3 GetFacing() const;
    void ChooseAttackClass();
    void ChooseAttack();
    bool CanAttackWith(std::size_t a_Attack) const;
    void ComputeAttackGoal();

    // States, in their order.
    u8 StateAppear(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateMove(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateHitReact(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateRecover(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateStunned(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateGuard(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateHeld(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateThrown(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateDroppedOn(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateReleased(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateDying(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateRemoved(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateApproach(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateAttack(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateAttackRecover(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateAlerted(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateFall(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateSlideAfterDrop(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateSlideAfterThrow(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);
    u8 StateDodge(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other);

    // Parts of states.
    u8 WalkIn(f32 a_fFrameTime);
    u8 Walk(f32 a_fFrameTime);
    void MoveToOrder(const CKMoveOrder& a_rOrder, f32 a_fFrameTime);
    void Fidget(f32 a_fFrameTime);
    u8 StandOnWay(f32 a_fFrameTime);
    void UpdateJump();
    u8 BlockBlow(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8State, i32 a_i32Clip);
    void BeginApproach();
    u8 WindUp(const CKTimer& a_rTimer);
    void BeginAttack();
    CKProjectileTypeBase* GetMissiles() const; // null: in this attack he throws nothing
    void LaunchProjectile();
    void GiveBackAttackPlace();
    void KeepBeforeHolder(f32 a_fFrameTime);
    void LieInHands();
    u8 GetStateAfterHold() const;
    u8 BeHeld(f32 a_fFrameTime);
    void LeaveHands(u8 a_ui8Next);
    void BeginFlight();
    u8 LandAfterFlight();
    f32 GetGroundHeight() const;
    f32 GetDropRate() const;
    u8 Slide(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8State, i32 a_i32Clip, f32 a_fSide,
             const CKSpeedProfile& a_rProfile);
    bool IsUnderWater() const;
    void LeaveFight();
    void CountDefeat();
    void LeaveHolder(CKHeroAccess& a_rThrower, u32 a_ui32Flag, CKBaseObject* a_pTarget);
    void ReleaseFromHolder();

    // Motion. These place the node as well.
    void SlideBack(f32 a_fFrameTime);
    bool StepBack(f32 a_fFrameTime); // also off an edge; false: he stands
    void Lunge(f32 a_fFrameTime);
    bool StepDeathFlight(f32 a_fFrameTime); // true: it is over, like the next
    bool StepDropFlight(f32 a_fFrameTime);
    bool StepFlight(f32 a_fFrameTime);
    CKVector3 GetThrowAim() const;
    bool FindDropEnd();
    void Bounce(f32 a_fFrameTime);
    bool ResolveFlightPosition();
    bool IsPathBlocked(const CKVector3& a_vFrom, const CKVector3& a_vTo) const;
    bool CanReachFormationSlot();
    void PlaceNode(const CKVector3& a_vFacing);
    void TakePlaceOfNode(const CKVector3& a_vPosition); // and its facing

    // Presentation.
    void UpdatePresentation(const CKTimer& a_rTimer);
    void UpdateAnimation(f32 a_fFrameTime);
    void PlayAnimation(i32 a_i32Clip, f32 a_fBlendTime, bool a_bAnew = false, f32 a_fStartTime = 0.0f);
    f32 GetClipLength(i32 a_i32Clip) const; // a second, without it
    bool AnimationEnds(const CKTimer& a_rTimer) const;
    void SelectIdleAnimation();
    i32 GetStandingClip() const;
    void SelectAnimationBases();
    void SetupTypeVisuals();
    void ScaleModel();
    void SetPartHidden(std::size_t a_Part, bool a_bHidden);
    void HideEquipment(bool a_bHidden);
    void HideMissile(bool a_bHidden);
    void ShowGrabMarker(f32 a_fTime);
    void WarnOfBlow(f32 a_fFrameTime);
    void ShakeModel(f32 a_fFrameTime);
    void SetLightState();
    void SetBeaconActive(bool a_bOn);
    std::size_t ChooseVoiceSound(bool a_bStrikes) const;
    static std::size_t GetOneOfFour();
    void PlayHitVoice();
    void PlayThrownSound();
    void PlayEffect(CKExplosionFxData* a_pEffect, const CKVector3& a_vPoint);
    std::array<CKVector3, 2> GetTrailPoints(std::size_t a_Trail) const;
    void SetTrail(Trail a_eTrail, bool a_bOn);
    void FollowTrail(Trail a_eTrail);
    void FlyOff();

    bool DescribeOwnBlow(CKHitQuery& a_rHit) const; // false: it hurts nobody
    const CKQ4EnemyCpnt& GetTuning() const;
    const CKEnemyAttackEntry* GetAttack() const; // that he has chosen; null without
    void EnableAttackVolumes();

    CKFormationRecord m_Formation;
    EnemyAppearance m_eAppearance = EnemyAppearance::OnHisSlot;
    States m_States;
    CKTimedContacts m_Attackers; // whose blow still touches him
    CKEnemyRuntime m_Run;
};
