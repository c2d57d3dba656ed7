#pragma once

// The hero of this game: he fights, and shows what he does.

#include "hero/CKHkHeroBase.h"

class CKGrpQ4Hero;
class CKHkQ4Enemy;
class CKInputBlockSequential;
class CKInputIconNodeFx;
class CKQ4GameManager;
class CKQ4HeroTwisterCpnt;
class CKTargetCursorNodeFx;

// How far a follower has got in a fight.
enum class HeroFightStep : u8
{
    FindSpot,
    GoToSpot,
    Wait,
    Approach,
    Strike,
};

// What his fights leave from frame to frame. It begins anew with the rest of him.
struct CKHeroFightRuntime
{
    struct RecentHit
    {
        f32 m_fTime;
        HeroAttack m_eAttack;
    };

    // Input.
    f32 m_fAimHeldTime = 0.0f;
    f32 m_fTwisterHeldTime = 0.0f;
    f32 m_fCursorHeldTime = 0.0f;
    f32 m_fAssistHeldTime = 0.0f;
    f32 m_fPreviousAssistHeldTime = 0.0f;
    CKVector2 m_vCursor = {0.5f, 0.5f}; // on the screen
    i16 m_i16CursorStickX = 0;
    i16 m_i16CursorStickY = 0;

    // The enemy in his hands.
    CKBaseObject* m_pSwingTarget = nullptr;
    u8 m_ui8LastHeldEnemyAnim = 255;

    CKBoundingVolumeBase* m_pAttackVolume = nullptr;
    f32 m_fPulseTime = k_fNoTime; // of the powered combo's last push
    f32 m_fPowerTime = k_fNoTime;
    f32 m_fAssistStartTime = k_fNoTime;
    f32 m_fAssistLeapTime = 0.0f;

    // A follower among enemies.
    HeroFightStep m_eFightStep = HeroFightStep::FindSpot;
    CKVector3 m_vReservedSpot;            // that he goes to, and waits at
    CKHkQ4Enemy* m_pSpotObject = nullptr; // whom he looks at from there, and leaves alone
    CKHkQ4Enemy* m_pFightTarget = nullptr;
    CKHkQ4Enemy* m_pFightAttacker = nullptr; // whom he strikes
    f32 m_fFightWaitStart = k_fNoTime;
    bool m_bFightsAtBar = false;

    // Signs over an aim's target.
    CKTargetCursorNodeFx* m_pAimCursor = nullptr;
    CKInputIconNodeFx* m_pPlayerIcon = nullptr;
    CKBaseObject* m_pShownAimTarget = nullptr;

    // Different attacks one after the other are rewarded.
    i32 m_i32StreakLevel = -1;
    u32 m_ui32StreakCounter = 0;
};

class CKHkQ4Hero : public CKClass<CKHkQ4Hero, CKHkHeroBase, 2, 117>, public CKHeroFightRuntime
{
public:
    static constexpr std::size_t k_AttackCount = 25;
    static constexpr std::size_t k_ShadowCount = 5;
    static constexpr std::size_t k_ExplosionCount = 6;
    static constexpr std::size_t k_MostRecentHits = 64;
    // What the current profile must have learned.
    enum class FightMove : u8
    {
        Compass = 0,
        SweepFinish = 1,
        Spin = 2,
        Swing = 3,
        WiderSwing = 4,
        JumpSlam = 5,
        Twister = 6,
        Power1 = 7,
        Power2 = 8,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void Freeze() override;
    void OnRestartBegin() override;
    void OnHold() override;
    void OnRelease() override;
    void Update(const CKTimer& a_rTimer) override;

    // --- Roles
    HeroKind GetHeroKind() const override { return m_eHeroKind; }
    void SuspendAndHide(CKBaseObject& a_rWho, bool a_bSuspended) override;
    bool CanAttachTo(const CKBaseObject& a_rOwner, u8 a_ui8Mode) const override;
    void TakeAttachRequest() override;
    void OnAttached() override;
    void OnDetached() override;
    void OnControlRoleChanged() override;
    bool CanBecomeControlledImpl() const override;
    bool IsSpecialPressed() const override;
    bool IsInLastJump() const override;
    void CheckDeadlyGround() override;

    // --- Control
    bool ShouldFight();
    void ControlFight(CKStatePhase a_ePhase); // a follower
    bool ChooseFightSpot(const CKVector3& a_vOrigin, const CKVector3& a_vDirection, bool a_bShallow, bool a_bOffset,
                         CKVector3& a_rvSpot) const;

    // --- Actions
    bool CanSpinMove();
    void ActionSpinMove(CKStatePhase a_ePhase);
    bool CanAssist();
    void ActionAssist(CKStatePhase a_ePhase);
    bool CanPoweredCombo();
    void ActionPoweredCombo(CKStatePhase a_ePhase);
    bool CanSweep();
    void ActionSweep(CKStatePhase a_ePhase);
    bool CanAirSlam();
    void ActionAirSlam(CKStatePhase a_ePhase);
    bool CanGrab();
    void ActionGrab(CKStatePhase a_ePhase);
    bool CanAirAttack();
    void ActionAirAttack(CKStatePhase a_ePhase);
    bool CanCatch();
    void ActionCatch(CKStatePhase a_ePhase);
    bool CanCarry();
    void ActionCarry(CKStatePhase a_ePhase);
    bool CanJumpSlam();
    void ActionJumpSlam(CKStatePhase a_ePhase);
    bool CanCursorTarget();
    void ActionCursorTarget(CKStatePhase a_ePhase);
    bool CanTwister();
    void ActionTwister(CKStatePhase a_ePhase);
    bool IsKnockedOut();
    bool FallsWithoutBlow() const;
    void ActionKnockedOut(CKStatePhase a_ePhase);
    void PreActionLayer() override;
    bool MayFight() const { return MayAct() && m_eHeroKind != HeroKind::Companion; }
    bool IsMovedByAction() const override;
    void StartKnockOut(bool a_bSwallowed);

    // --- Fighting
    struct TargetSearch
    {
        f32 m_fRadius = 0.0f;
        u16 m_ui16Angle = 360;                   // the full aperture
        const CKVector3* m_pOrigin = nullptr;    // null: where he is
        const CKVector3* m_pDirection = nullptr; // null: where he wants to go
        bool m_bClosest = false;                 // not the best aligned
        bool m_bGrabbableOnly = false;
        bool m_bSkipOthersTargets = false;
        bool m_bSkipType1 = false;
    };
    CKHkQ4Enemy* FindEnemy(const TargetSearch& a_rSearch) const; // among those in the picture
    CKBaseObject* FindTarget(f32 a_fRadius, u16 a_ui16Angle) const override;
    CKHkQ4Enemy* FindFreeFoe(f32 a_fRadius) const override;
    CKBaseObject* FindThrowAimTarget() const;
    CKHkQ4Enemy* FindPartnerThrownEnemy() const;
    CKHkHeroBase* GetPartner() const; // the other one of the two who fight
    void TakeHoldOfTarget();
    void DetachHeldNode();
    void ReleaseHeldTarget();
    void ReleaseActionTarget(CKBaseObject* a_pTarget) override;
    void SetCarrySpeedRows(bool a_bCarries);
    bool IsFightMoveLearned(FightMove a_eMove) const;
    bool KnowsTwister() const; // or has drunk what grants it
    static bool IsPotionActive();
    bool CanStartTwister(bool a_bWhileTwisting) const;
    void LatchFightInputs() override;
    void DescribeAttack(CKHitRecord& a_rRecord, HeroAttack a_eAttack = HeroAttack::None) override;
    f32 GetAttackRange() const override { return m_FightTuning.m_fAttackRange; }
    bool HasPower() const override { return m_Flags.HasAny(HeroFight::Power1, HeroFight::Power2); }
    void ConfigureVolumes() override;
    void UpdateAttackVolumes() override;
    void SetAttackVolume(bool a_bOn, i8 a_i8Anchor = 0, f32 a_fRadius = 0.0f);
    bool CanBeHitBy(const CKBoundingVolumeBase& a_rVolume) override;
    bool KeepKnockedBack() const override;

    // --- Animation
    void PostAnimationLayer() override;
    bool IsKnockedDown();
    void AnimateKnockedDown(CKStatePhase a_ePhase);
    void AnimateAct(CKStatePhase a_ePhase); // these have their clips in the order of the acts
    void AnimateJumpSlam(CKStatePhase a_ePhase);
    void AnimateCarrying(CKStatePhase a_ePhase);
    void AnimateCatch(CKStatePhase a_ePhase);
    void AnimateGrab(CKStatePhase a_ePhase);
    void AnimatePoweredCombo(CKStatePhase a_ePhase);
    bool IsSpinning();
    void AnimateSpin(CKStatePhase a_ePhase);
    void PlayHeldEnemyClip(i32 a_i32Clip, f32 a_fStartTime, f32 a_fBlendTime);
    void AdvanceHeldEnemyClip(f32 a_fStep);

    // --- What is seen and heard of it
    void UpdateHeroEffects() override;
    void UpdateHeroTrails() override;
    void UpdateHeroSounds() override;
    void UpdateHeroPresentation() override;
    void ResetHeroPresentation() override;
    bool IsOwnerClipPlaying() const override;
    void SelectCameraSet();
    void SpawnExplosion(const CKVector3& a_vPoint, u8 a_ui8Kind, bool a_bPlayerColoured) override;
    void ShowCursorMarker(bool a_bVisible);
    void SetShadowCasters(bool a_bOn);
    void ShowModel(); // unless somebody hides it
    void UpdateShadowRecords();
    void SetModelHidden(CKBaseObject& a_rWho, bool a_bHidden) override;
    void SetLandingMarkVisible(bool a_bVisible) override;
    void SetLandingMarkPosition(const CKVector3& a_vPosition) override;
    void SetCarriesCompanion(bool a_bCarries) override;

    // --- From the level's file
    std::array<CKHeroAttack, k_AttackCount> m_aAttackTable;
    CKHeroFightTuning m_FightTuning;
    HeroKind m_eHeroKind = HeroKind::First;
    std::array<CKShadowCpnt*, k_ShadowCount> m_apShadowCasters = {};
    CKFxDataBase* m_pAimCursorFx = nullptr;
    CKFxDataBase* m_pCounterFx = nullptr;
    CKFxDataBase* m_pReboundFx = nullptr;
    CKFxDataBase* m_pHitSparkFx = nullptr;
    std::array<CKFxDataBase*, k_ExplosionCount> m_apExplosionFx = {};
    CKFxDataBase* m_pJumpSlamFx = nullptr;
    CKFxDataBase* m_pCatchFx = nullptr;
    CKFxDataBase* m_pPlayerIconFx = nullptr;

    // --- What his frames run on
    CKInputBlockSequential* m_pInputBlockA = nullptr; // the combined spin, and its boost; null for most heroes
    CKInputBlockSequential* m_pInputBlockB = nullptr;
    std::vector<RecentHit> m_aRecentHits;
    std::array<CKShadowCasterInfo, k_ShadowCount> m_aShadowRecords;

protected:
    std::span<const CKHeroStateRow> GetControlRows() const override;
    std::span<const CKHeroStateRow> GetActionRows() const override;
    std::span<const CKHeroStateRow> GetMovementRows() const override;
    std::span<const CKHeroStateRow> GetAnimationRows() const override;

private:
    static constexpr std::size_t k_SecondAttackVolume = 7;
    static constexpr f32 k_fAnyDistance = 1e6f;
    struct PowerScale
    {
        f32 m_fDamage = 1.0f;
        f32 m_fForce = 1.0f;
    };

    // Actions.
    void UpdatePoweredCombo();
    void UpdateAirSlam();
    void Dash(const CKVector3& a_vWay, const CKHeroMotion& a_rMotion, f32 a_fSeconds);
    void UpdateCatch();
    void CelebrateCatch();
    void SweepTo(CKBaseObject* a_pTarget); // null: ahead
    void Sweep();
    void UpdateSweep();
    void FollowUpSweep();
    void SetOutOnSweep();
    void TurnSideTo(const CKVector3& a_vWay, bool a_bRight);
    bool FindAssistTarget();
    void UpdateAssist();
    void RunToAssist(const CKHkQ4Enemy& a_rEnemy);
    void LeapToAssist(const CKHkQ4Enemy& a_rEnemy);
    void EndAssist();
    void BeginTwister();
    void UpdateTwister();
    void EndTwister();
    void StandWithPartner();
    CKQ4HeroTwisterCpnt* GetTwister() const;
    void LookAlong(const CKVector3& a_vWay);
    void UpdateGrab();
    void EndGrab();
    void BeginCarry();
    void UpdateCarry();
    void BeginSwing();
    void ThrowCarried();
    void DropCarried();
    void ForgetHeldTarget();
    void TurnHeldEnemy();

    // Strikes and hits.
    bool IsPossibleTarget(const CKHkQ4Enemy& a_rEnemy, const TargetSearch& a_rSearch) const;
    bool CanStrike(CKBaseObject& a_rObject) const;
    bool HasGoalAhead() const override;
    u32 GetReelDirection(HeroAttack a_eAttack) const;
    PowerScale GetPowerScale() const;
    std::size_t GetVolumeCount() const { return m_apCollisionVolumes.size(); }
    f32 GetAttackRadius() const;
    bool StandsFirm() const;
    void ArmVolume(CKBoundingVolumeBase* a_pVolume, i8 a_i8Anchor, f32 a_fRadius);
    void PlaceAttackVolume();
    void WidenAttackVolume();
    void UpdateBeatStrike(bool a_bUnfelt); // the volume has met nobody yet
    void UpdatePoweredStrike();
    bool IsBusyWithOwner() const;
    void Counter(CKHkQ4Enemy& a_rEnemy, const CKVector3& a_vFromEnemy);

    i32 GetGrabClip() const;
    i32 GetCarryClip() const;
    CKHkQ4Enemy* GetHeldEnemy() const;
    i32 AnswerEnemy(u16 a_ui16Message, const CKMessagePayload& a_rPayload);
    bool AreHandsFull() const;
    void ResetGameHeroState();
    void BeginShadows();
    CNode* GetLandingMark() const;
    bool HasLimbShadows() const;
    const CKGrpQ4Hero& GetGroup() const;

    // A follower in a fight.
    void FightBeside(const CKHkQ4Hero& a_rLeader);
    void MeetEnemy(const CKHkQ4Hero& a_rLeader);
    void ForgetBeatenEnemies(const CKHkQ4Hero& a_rLeader);
    void EndStrikes();
    void MakeRoom();
    bool MustLeaveSpot(const CKHkQ4Hero& a_rLeader, const CKVector3& a_vCentre, bool a_bAtBar) const;
    void LeaveSpot();
    void WaitForTurn(const CKHkQ4Hero& a_rLeader);
    CKVector3 LookForFight(f32 a_fRadius, const CKHkQ4Hero& a_rLeader) const;
    CKVector3 GetWayTo(const CKVector3& a_vPoint) const;
    bool HasActionCandidate() const; // he is busy with somebody

    // What is seen.
    void EmitAt(std::size_t a_Effect, bool a_bOn, std::initializer_list<HeroAnchor> a_aeAnchors);
    void Burst(std::size_t a_Effect, const CKVector3& a_vPoint);
    void ShowBlasts();
    void ShowCounter();
    void PlayBlast(CKFxDataBase* a_pBlast, const CKMatrix& a_rPlace, bool a_bStrikes = false);
    void PlayBlast(CKFxDataBase* a_pBlast, const CKVector3& a_vPlace, bool a_bStrikes = false);
    enum class Felt : u8 // in whose pads
    {
        ByAll,
        ByHisPlayer, // nowhere without one
        ByNobody,
    };
    void SetEffectPlayer(CKFxDataBase* a_pBlast, Felt a_eFelt) const;
    void ShowAim();
    void ReleaseThrowIcon();
    void ReleaseAimSigns();
    bool HasPlayerIcon() const { return m_pPlayerIcon; }
    void OfferCompass() const;
    void UpdateStreak();
    u32 CountRecentAttacks() const; // different ones

    // Power.
    void UpdatePower();
    void UpdateSprint(bool a_bPotion);
    void UpdateSpinInput(bool a_bPotion);
    u32 GetKnockOutsInARow(const CKQ4GameManager& a_rGame) const;
    void EarnPower(u32 a_ui32KnockOuts);
    void SetPower(u32 a_ui32Level); // 0: none

    void EndFight();
};
