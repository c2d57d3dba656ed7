#pragma once

// Somebody who lives on his own: a villager, a sheep, a bird. He wanders on the ground or in the air, or walks a path
// and waits at its stations; he pauses, runs from whoever scares him, minds being touched, and turns to the
// nearest player's hero or walks up to him. Whatever can be struck bursts.
//
// authoring/Creatures.h makes one of each kind. Its node hangs from something that stands at the world's origin, and
// faces along its `at`.

#include "core/CKApproach.h"
#include "core/CKStateSwitch.h"
#include "enemies/CKCharacterValues.h"
#include "engine/CKHkBase.h"
#include "events/CKEventList.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "world/CKPathFindingCpnt.h"

#include <optional>
#include <vector>

class CAnimatedNode;
class CAnimationDictionary;
class CKBonusData;
class CKBoundingVolumeBase;
class CKExplosionFxData;
class CKFlaggedPath;
class CKHeroAccess;
class CKInputIconFxData;
class CKInputIconNodeFx;
class CKPathStepCpnt;
class CKSekensLauncherCpnt;
class CKShadowCpnt;
class CKSoundList;

class CKHkMovableCharacter : public CKClass<CKHkMovableCharacter, CKHkBase, 2, 208>
{
public:
    enum Message : u16
    {
        k_MsgShow = 0x496,       // 1: fades in, 0: out
        k_MsgGoOn = 0x497,       // from a station, or past the next one
        k_MsgShowNow = 0x498,    // like the first
        k_MsgGoToStart = 0x499,  // of the path
        k_MsgHideUnseen = 0x49A, // as soon as nobody sees him
        k_MsgShadowOn = 0x49B,
        k_MsgShadowOff = 0x49C,
        k_MsgKeepBonus = 0x49D, // when he bursts
    };
    enum Behaviour : u32
    {
        k_OnGround = 1 << 0,
        k_MayPause = 1 << 1,
        k_MayFlee = 1 << 2,
        k_MindsTouch = 7 << 3, // any of these
        k_HasShadow = 1 << 6,
        k_AvoidsCells = 1 << 7, // that are closed; on a path: turns back at its end
        k_FacesToucher = 1 << 8,
        k_PlaysClips = 1 << 10, // and waits for their ends
        k_BeginsHidden = 1 << 11,
        k_SpinsAboutRight = 1 << 12,
        k_SpinsAboutUp = 2 << 12,
        k_SpinsAboutAt = 3 << 12,
        k_CanBeAimedAt = 1 << 14,
        k_Upright = 1 << 15,      // on slopes as well
        k_VariesClips = 1 << 16,  // while he stands
        k_KeepsToFloor = 1 << 17, // of his area, whatever the ground
        k_NoticesHeroes = 1 << 18,
        k_WalksUp = 1 << 19, // to him
        k_HumsStanding = 1 << 21,
        k_SolidWhenShown = 1 << 22,
    };
    enum State : u8
    {
        k_WandersOnGround,
        k_FollowsPath,
        k_WandersInAir,
        k_Pauses,
        k_Flees,
        k_Reacts,
        k_WatchesHero,
        k_StateCount,
    };
    enum Gait : u8 // the clips
    {
        k_Stand,
        k_Walk,
        k_Run,
        k_React,
        k_Watch,
    };
    enum Sound : u8
    {
        k_PauseSound,
        k_StartledSound,
        k_ReactSound,
        k_WalkSound, // a loop
        k_OtherPauseSound,
        k_RunSound, // another one
        k_SoundCount,
    };
    static constexpr u32 k_ui32IsShown = 12; // a condition for scripts

    CKHkMovableCharacter() : m_States(*this, k_aStates) {}
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 ApplyState(const CKStateRecord& a_rState) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    CKShadowCasterInfo* GetComponent(CKFullClassId a_FullId) override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void OnBirth() override { SetSolid(IsPresent()); }
    void OnDeath() override;
    void OnHold() override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    u8 GetState() const { return m_States.m_ui8Current; }
    Gait GetGait() const { return m_Run.m_eGait; }
    const CKVector3& GetTarget() const { return m_Run.m_vTarget; } // of his present leg
    bool IsShown() const;                                          // also while he fades
    bool IsPromptedFor() const { return m_pShownIcon != nullptr; }

    u8 m_ui8MoveMode = 0; // above 1, he may leave his area
    u32 m_ui32Behaviour = 0;
    CKBox m_Area;
    CKVector3 m_vPlacementLow; // their heights tell how far above him the ground may lie when he begins
    CKVector3 m_vPlacementHigh;
    CKVector3 m_vStartPosition;
    CKCharacterValues m_Values;

    CAnimationDictionary* m_pAnimations = nullptr;
    CKSoundList* m_pSounds = nullptr;
    CKBoundingVolumeBase* m_pVolume = nullptr;
    CKShadowCpnt* m_pShadow = nullptr; // his own, if it is told to fade
    std::vector<CKHkBase*> m_aRepellers;
    CKFlaggedPath* m_pPath = nullptr;
    CKPathStepCpnt* m_pPathSteps = nullptr;
    CKSekensLauncherCpnt* m_pSpeech = nullptr;
    CKEventList m_evOnAnimationEnd;
    CKEventList m_evOnWalkCycle;
    CKEventList m_evOnDestroyed;
    CKPathFindingCpnt m_PathFinding;
    CKExplosionFxData* m_pDestroyEffect = nullptr;
    CKBonusData* m_pBonus = nullptr;
    CKInputIconFxData* m_pPromptIcon = nullptr;

private:
    enum RunFlag : u32
    {
        k_IsPausing = 1 << 0,
        k_WillPause = 1 << 1,  // as soon as he stands
        k_HasDecided = 1 << 2, // whether to pause after this leg
        k_IsScared = 1 << 3,
        k_IsTouched = 1 << 4,
        k_HasToFace = 1 << 5, // whoever has touched him
        k_HasNoticed = 1 << 6,
        k_FadesOut = 1 << 7,
        k_HidesUnseen = 1 << 8,
        k_CastsShadow = 1 << 9,
        k_HasStartedClip = 1 << 10, // in the last frame
        k_HasBonus = 1 << 11,
        k_DropsBonus = 1 << 12, // now that he has burst
        k_GoesBack = 1 << 13,   // along the path
    };
    enum class Watch : u8
    {
        Looks,
        WalksUp,
        Returns,
    };
    // Begins anew with the level, and with every visit to his sector.
    struct Runtime
    {
        u32 m_ui32Flags = k_HasBonus;
        u8 m_ui8PassedSteps = 0; // stations of the path
        u8 m_ui8ReleasedSteps = 0;
        Gait m_eGait = k_Stand;
        Gait m_ePlayingGait = k_Stand;
        f32 m_fTimer = 0.0f;
        f32 m_fFadeLeft = 0.0f;
        f32 m_fShadowFade = 0.0f; // seconds left; below 0, until it is gone
        f32 m_fPathDistance = 0.0f;
        CKApproach m_Speed;
        CKVector3 m_vUp = k_vWorldUp;

        CKVector3 m_vLegStart;
        CKVector3 m_vTarget;
        CKVector3 m_vFlight; // away from who scares him

        CKHkBase* m_pToucher = nullptr;
        CKVector3 m_vRemembered; // where he looked before he was touched

        Watch m_eWatch = Watch::Looks;
        const CKHeroAccess* m_pWatched = nullptr;
        f32 m_fWatchTime = 0.0f;
        CKVector3 m_vHome;
        CKVector3 m_vHomeForward;
    };
    static const std::array<CKStateSwitch<CKHkMovableCharacter>::Handler, k_StateCount> k_aStates;

    bool Has(u32 a_ui32Behaviour) const { return m_ui32Behaviour & a_ui32Behaviour; }
    bool Is(u32 a_ui32Flags) const { return m_Run.m_ui32Flags & a_ui32Flags; }
    void Set(u32 a_ui32Flags, bool a_bOn = true);
    bool IsFree() const { return m_ui8MoveMode > 1; }
    bool IsPresent() const { return IsShown() && !Is(k_FadesOut); }

    // Begins and ends.
    void Restart();
    void PlaceInitially();
    void Quieten(); // neither heard nor prompted for
    void Vanish();
    void Show(bool a_bShown, f32 a_fFadeTime);
    void EndFade();
    void UpdateFade(f32 a_fFrameTime);
    void SetAlpha(f32 a_fShare);
    void SetSolid(bool a_bOn);
    void FadeShadow(bool a_bOn);
    void UpdateShadow(f32 a_fFrameTime);
    void RemoveShadow();

    // What he notices.
    const CKHeroAccess* FindHero() const; // the nearest whom a player drives; null without any
    const CKHeroAccess* GetWatchedHero();
    bool IsHeroWithin(f32 a_fDistance) const;
    u8 ChooseState() const;
    bool FeelContacts(); // false: he has burst
    void Burst();
    void DropBonus();
    void NoticeRepellers();
    bool ChooseFlight(const CKVector3& a_vThreat);
    void NoticeHeroes();
    void UpdatePrompt();
    void HidePrompt();
    void Speak();

    // How he looks and sounds.
    CAnimatedNode* GetFigure() const;
    void DriveAnimation(f32 a_fFrameTime);
    f32 GetClipStep(f32 a_fFrameTime) const;
    f32 ChooseClipStart() const;
    bool IsClipOver(f32 a_fFrameTime) const;
    void LoopMoveSound();
    void UpdateMoveSound();
    void Spin(f32 a_fFrameTime);
    void ApplyScale();

    // His states. Each answers its own number: only ChooseState leads to another one.
    u8 StateWanderGround(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8);
    u8 StateFollowPath(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8);
    u8 StateWanderAir(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8);
    u8 StatePause(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8);
    u8 StateRepelled(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8);
    u8 StateHitReaction(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8);
    u8 StateWatchHero(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8);
    void BeginOrEndWay(CKStatePhase a_ePhase);
    void Wander(f32 a_fFrameTime);
    void Idle(f32 a_fFrameTime);
    void Pause(f32 a_fFrameTime);
    void Flee(f32 a_fFrameTime);
    void React(f32 a_fFrameTime);
    void LookAtHero(f32 a_fFrameTime);
    void WalkUpToHero(f32 a_fFrameTime);
    void ReturnHome(f32 a_fFrameTime);
    void GoHome();

    // Moves.
    CKVector3 GetForward() const;
    void Face(const CKVector3& a_vForward);
    bool TurnTowards(const CKVector3& a_vDirection, f32 a_fRate, f32 a_fFrameTime); // true: he looks there
    f32 Accelerate(f32 a_fTarget, f32 a_fAcceleration, f32 a_fFrameTime);
    void StandStill() { m_Run.m_Speed = {}; }
    CKVector3 Advance(f32 a_fFrameTime); // answers what leads away from an obstacle, or nothing
    void Fly(f32 a_fFrameTime);
    CKVector3 FindBorder(const CKVector3& a_vFrom, const CKVector3& a_vTo) const;
    CKVector3 FindClosedCell(const CKVector3& a_vFrom, const CKVector3& a_vTo) const;
    bool FindGround(CKVector3& a_rvPoint, f32 a_fReach);
    bool HasRoom(const CKVector3& a_vWay) const;
    CKVector3 TurnAside(const CKVector3& a_vAway) const;
    bool FollowRoute(const CKVector3& a_vGoal, CKVector3& a_rvPosition, f32 a_fFrameTime);

    // Legs.
    static f32 RollBetween(f32 a_fLow, f32 a_fHigh);
    void SetTarget(const CKVector3& a_vTarget);
    void PickTarget(CKVector3 a_vDirection);
    CKVector3 KeepOnGround(const CKVector3& a_vTarget) const;
    CKVector3 KeepInSky(const CKVector3& a_vTarget) const;
    f32 GetTurnMargin() const;
    bool IsTargetWithin(f32 a_fDistance) const;
    bool HasArrived() const;
    void DecideToPause();

    // Paths.
    void GoOn();
    i32 CountReleased() const { return static_cast<i8>(m_Run.m_ui8ReleasedSteps - m_Run.m_ui8PassedSteps); } // ahead
    void StepAlongPath(f32 a_fSpeed, f32 a_fAcceleration, f32 a_fFrameTime);
    f32 MoveAlongPath(f32 a_fWay);
    bool HasStations() const;
    std::optional<f32> FindStation(f32 a_fFrom, f32 a_fTo, u32& a_rui32Met) const;
    void PlaceOnPath();

    Runtime m_Run;
    CKStateSwitch<CKHkMovableCharacter> m_States;
    CKShadowCasterInfo m_ShadowInfo;
    u8 m_ui8FullShadow = 0; // its opacity
    CKInputIconNodeFx* m_pShownIcon = nullptr;
    bool m_bFrozen = false; // by what has been done in the game: he isn't there
};
