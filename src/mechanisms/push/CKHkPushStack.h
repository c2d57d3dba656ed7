#pragma once

// A block that a hero pushes, pulls and moves aside over the ground, one cell at a time and along the world's axes.
// Blocks can stand on each other and go together then; over an edge they fall. Where one has to go up, the hero calls a
// friend.
//
// Each state is an operation, so a kind of block that does something else there overrides it. A move is planned as a
// whole (PlanMove), and whatever ends it, EndMove gives back what it had reserved.

#include "core/CKApproach.h"
#include "core/CKStateSwitch.h"
#include "events/CKEventList.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "mechanisms/CKHkMecaBase.h"
#include "mechanisms/push/CKGrpPushStack.h"
#include "mechanisms/push/CKHeroReach.h"
#include "render/CAnimBlendDriver.h"
#include "world/CKGroundHit.h"
#include "world/CKPFPosition.h"

#include <optional>

class CCollisionMeshBase;
class CKHkPressionStone;
class CKInputIconNodeFx;
class CKLocTextAccessor;
class CKSekensLauncherCpnt;
class CKShadowCpnt;

class CKHkPushStack : public CKClass<CKHkPushStack, CKHkMecaBase, 2, 12>
{
public:
    enum StackFlag : u32
    {
        k_HeldByButton = 1 << 3, // he lets go with the button, else by pressing it again
        k_CallTurns = 1 << 4,    // while friends come, the stick may choose another way
        k_HomeAtRestart = 1 << 5,
        k_TwoHigh = 1 << 6,   // a friend helps to lift it
        k_ThreeHigh = 1 << 7, // beside the one before: it takes two friends, and goes two blocks up
        k_HiddenWhenUndone = 1 << 8,
        k_HiddenWhenDone = 1 << 9,
        k_ExactGround = 1 << 10, // nobody strains at kerbs
    };
    enum Message : u16
    {
        k_MsgCarry = 0x905, // the sender takes it
        k_MsgCarried = 0x906,
        k_MsgPutDown = 0x907,
        k_MsgHide = 0x996,
        k_MsgShow = 0x997,
        k_MsgGoHome = 0x998,
    };
    enum Condition : u32
    {
        k_IsHeldByPlayer = 155,
        k_IsHeld = 156,
        k_GoesToX = 157,
        k_GoesFromX,
        k_GoesToZ,
        k_GoesFromZ,
        k_CanBeLifted = 168, // onto another block
    };
    enum Event : u32
    {
        k_MoveEvent,
        k_MovedEvent,
        k_SwallowedEvent, // by ground without a bottom
        k_TwoNeededEvent, // once for each friend
        k_LiftedTwoEvent, // so many blocks up
        k_LiftedOneEvent,
        k_TeamMovedEvent,
        k_CallEvent,
        k_FallEvent,
        k_TakenEvent,
        k_LetGoEvent,
        k_EventCount
    };
    enum Prompt : u32 // where a text is missing, the first one shows
    {
        k_HoldPrompt,
        k_LiftPrompt,        // while somebody holds it
        k_LiftByThreePrompt, // two blocks up
    };
    enum Sound : u32
    {
        k_ScrapeSound,
        k_ThudSound,
    };
    enum State : u8
    {
        k_Idle,
        k_Grab,
        k_Ready,
        k_Slide,
        k_GatherTeam,
        k_TeamPush,
        k_Blocked,
        k_Strain,
        k_Fall,
        k_Carried,
        k_Wobble,
        k_Refuse,
        k_Glide,
        k_StateCount
    };

    CKHkPushStack() = default;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    CAnimBlendDriver* GetNodeTransform() override { return &m_AnimBlend; }
    void Notify(u32 a_ui32Kind) override;
    void SetEnabled(bool a_bDone) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void OnHold() override;
    void AttachSounds(CNode* a_pNode) override;
    void Update(const CKTimer& a_rTimer) override;
    u32 GetKeyCount() const override { return 1; }
    const CKBaseObject* GetKeyAt(u32 a_ui32Index) const override { return GetKey(); }
    const CKBaseObject* GetKey() const override; // the ground that it stands on

    State GetState() const { return State(m_StateSwitch.m_ui8Current); }
    const CKVector3& GetFoot() const { return m_v3CurrentPosition; }
    f32 GetHeight() const;
    virtual bool IsHidden() const;
    bool IsHeld() const { return m_pHero; }
    bool IsHeldByPlayer() const;
    CKHeroAccess* GetHero() const { return m_pHero; }
    CKHkPushStack* GetBelow() const { return m_pBelow; }
    CKHkPushStack* GetAbove() const { return m_pAbove; }
    bool CanBeLifted() const { return m_pLiftTarget; }
    template <i32 X, i32 Z>
    bool Goes() const // along this axis
    {
        return (GetState() == k_Slide || GetState() == k_TeamPush) && m_Move.m_vWay == CKVector3{f32(X), 0.0f, f32(Z)};
    }
    // One of the path cells that are closed for the others' sake.
    bool HoldsCell(const CKVector3& a_vPoint) const;

    // --- From the level's file. Lengths are in metres, speeds in metres or whole moves a second.
    u8 m_ui8StickThreshold = 100;
    CKLocTextAccessor* m_pPromptSet = nullptr; // Prompt
    f32 m_fAnimationRangeSq = 900.0f;
    f32 m_fIdleVariantRangeSq = 9.0f;
    f32 m_fFallSpeed = 12.0f;
    f32 m_fFallAcceleration = 20.0f;
    f32 m_fWobbleAmplitude = 0.08f;
    f32 m_fWobbleRate = 0.8f;
    f32 m_fWobbleBounce = 0.5f;
    f32 m_fRigAnimSpeed = 1.0f;
    f32 m_fPushMoveRate = 4.0f;
    f32 m_fBlockHeight = 1.0f;
    f32 m_fTopHeight = 1.3f; // of the sign that it could go up, above its foot
    f32 m_fTeamEndRatio = 0.95f;
    f32 m_fTeamPressGain = 0.5f; // so far the players lift it; then it goes on by itself
    u8 m_ui8TeamDivisor = 6;     // of that way, for one press
    f32 m_fTeamClipRate = 2.0f;
    f32 m_fTeamMoveSpeed = 0.4f; // at which it sinks back
    f32 m_fTeamMoveRate = 1.0f;
    f32 m_fRespawnDelay = 2.0f;
    CKGrpPushStack* m_pGroup = nullptr;
    CKSoundList* m_pSounds = nullptr;
    CAnimationDictionary* m_pAnimationSet = nullptr; // its own; plain blocks have none
    CCollisionMeshBase* m_pCollisionMesh = nullptr;  // follows the node
    CParticlesNodeFx* m_pMoveFx = nullptr;
    CParticlesNodeFx* m_pImpactFx = nullptr;
    CParticlesNodeFx* m_pAppearFx = nullptr;
    CKHkPushStack* m_pInitialBelow = nullptr;
    CKBaseObject* m_pCollisionNode = nullptr;
    CKBaseObject* m_pLinkedObject = nullptr; // the hot spot on its top
    CAnimBlendDriver m_AnimBlend;
    std::array<CKEventList, k_EventCount> m_aEvents;
    CKVector3 m_v3HomePosition;
    CKVector3 m_v3SolvedPosition;
    CKVector3 m_v3RightHint = {1.0f, 0.0f, 0.0f};
    CKShadowCpnt* m_pShadow = nullptr;
    CKSekensLauncherCpnt* m_pSekensLauncher = nullptr; // by hero: pushes; + 2: comes; + 4: can't help

protected:
    using Handler = CKStateSwitch<CKHkPushStack>::Handler;
    // As the hero sees it, who looks at the block.
    enum Side : u8
    {
        k_Ahead,
        k_Back,
        k_ToX, // of his rig
        k_FromX,
    };
    // What the ground means for a push that leads there.
    enum class Footing : u8
    {
        Free,
        Edge,  // it falls
        Drop,  // he only pulls it down there
        Step,  // he strains
        Closed // nothing moves
    };
    struct Move
    {
        CKVector3 m_vWay = {1.0f, 0.0f, 0.0f}; // one of the world's axes
        Side m_eSide = k_Ahead;
        CKVector3 m_vGoal = {}; // of its foot
        CKVector3 m_vStep = {}; // where he goes himself
        CKHkPushStack* m_pOnto = nullptr;
        CKHkPressionStone* m_pStone = nullptr;
        bool m_bFalls = false;     // at the end
        bool m_bHeaves = false;    // with a block above or below
        bool m_bHeroStays = false; // there is no room for him beside it: he goes behind it
        bool m_bLetsGo = false;    // after this cell
    };
    // Of whom the team's move consists.
    struct Helper
    {
        CKHeroAccess* m_pHero = nullptr;
        bool m_bReady = false; // he has hold of it
        CKHeroReach m_Reach = {};
    };
    enum class Lift : u8
    {
        OneUp, // so many blocks
        TwoUp,
        Over, // it comes down again in the next cell
        FarOver,
        SlidesBack, // from a kerb
        None
    };

    // --- States
    virtual u8 StateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateGrab(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateReady(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateSlide(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateGatherTeam(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateTeamPush(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateBlocked(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateStrain(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateFall(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateCarried(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateWobble(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateRefuse(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateGlide(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);

    // --- What kinds of blocks do in their own way
    virtual void Hide();
    virtual void Show();
    virtual void UpdateOwnAnimation(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8State);
    virtual void AnimateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase);
    virtual void AnimateReady(CKStatePhase a_ePhase);
    virtual bool IsAnimationBusy() const;
    virtual bool ReactsToStepOn() const { return !m_bStoodOn; }
    virtual void PlayStepOnSound();
    virtual u32 GetGrabClip() const { return CKGrpPushStack::k_HoldClip; }
    virtual bool CanPullOffStep() const { return true; }
    virtual bool StandsFast() const { return false; } // whoever pushes it
    virtual CKBaseObject* GetLinkedObject() const { return m_pLinkedObject; }
    virtual f32 GetHeroOffset() const { return m_pGroup->GetHeroOffset(*m_pHero); } // towards it
    f32 GetNearestHeroDistanceSq(f32 a_fSeconds, u32 a_ui32NextClip); // -1: nobody. Who stands on it is noticed
    void FadeToClip(u32 a_ui32Clip, bool a_bAnywhere);                // from its start, or from any time of it
    bool PlaysClip(u32 a_ui32Clip) const;
    static constexpr u32 k_ui32RestClip = 0, k_ui32NoticeClip = 1, k_ui32StoodOnClip = 2;

    // --- Its place on the grid
    class ColumnGone;                         // while it lives, queries see neither the block nor those above it
    static CKVector3 GetAxis(u32 a_ui32Side); // that he pushes along who stands on this side
    f32 GetTolerance() const;
    CKVector3 Snap(const CKVector3& a_vPoint) const;
    CKVector3 GetTop() const;
    // The highest ground not far above the point, which goes there. False: there is none.
    bool FindGround(CKVector3& a_rvPoint, f32 a_fAbove, CKGroundHit& a_rHit) const;
    bool FindGround(CKVector3& a_rvPoint, CKGroundHit& a_rHit) const; // as high as it reaches itself
    bool IsWayFree(const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fHeight) const;
    bool IsCellFree(const CKVector3& a_vGround) const;
    bool IsRoomAt(CKVector3 a_vPlace) const; // for a hero who holds on to it
    bool IsHeroAt(const CKVector3& a_vGround) const;
    CKHkPressionStone* FindStone(const CKVector3& a_vGround) const;
    // Only if it is that ground.
    CKHkPressionStone* FindStone(const CKVector3& a_vGround, const CKGroundHit& a_rHit) const;
    bool IsPressedByOther(const CKHkPressionStone& a_rStone) const; // of its group
    void HoldCells(std::initializer_list<CKVector3> a_avPoints);    // and no others any more
    void PlaceNode(const CKMatrix& a_rPlace);                       // with all that stand on it
    void PlaceUpright(const CKVector3& a_vFoot);                    // on the grid
    void PlaceAtStart();
    void GoHome(); // with its next update
    void ShowAsTold();
    void StandOn(CKHkPushStack* a_pBelow); // null: on the ground
    void Rest(const CKVector3& a_vGround, const CKGroundHit& a_rHit);
    bool Settle(); // false: the ground lies deeper
    void LoseSupport();
    void DropLoad();
    bool HasLostGround() const;
    bool IsAwaited() const; // another one is on its way onto it
    void PutHeroesAside();  // who is inside

    // --- Moves
    static CKVector3 SnapWay(const CKVector3& a_vWay); // to one of the world's axes
    Footing JudgeAhead(f32 a_fRise, const CKGroundHit& a_rGround) const;
    CKVector3 ChooseWay() const; // that the stick asks for; null: none
    // These answer the state that a push comes to, and fill m_Move.
    u8 PlanMove(const CKVector3& a_vWay);
    u8 PlanPull();
    u8 PlanPush();
    bool CanStandOn(const CKHkPushStack& a_rStack) const;
    bool HasRoomForColumn() const;
    void BeginSlide(f32 a_fTime);
    u8 EndSlide(const CKTimer& a_rTimer, f32 a_fTimeLeft);
    void EndMove(); // nothing is reserved any more but where it stands
    u8 Land(const CKVector3& a_vGround, const CKGroundHit& a_rHit);
    u8 Vanish(); // and appears at home
    void Scrape(f32 a_fForce);

    // --- Heroes
    void OfferToHeroes();
    u8 FindSide(const CKHeroAccess& a_rHero) const; // where he could take hold
    CKVector3 GetSideCell(u32 a_ui32Side) const;
    u8 TakeHero();
    void HearHero(f32 a_fSeconds);
    bool HearsStick() const;
    bool LoosensGrip() const;
    bool WantsToLetGo() const;
    void ReleaseHero(); // and all who help him
    void LoseHero();    // somebody else has him
    void PlayHeroClip(u32 a_ui32Clip);
    void SetUpRig(); // behind the block as he sees it
    void SetRig(u32 a_ui32Clip, f32 a_fTime);
    f32 GetRigDuration() const;
    void MoveWithRig(); // block and hero
    CKMatrix GetHeroPlace() const;
    void Speak(const CKHeroAccess& a_rHero, u32 a_ui32Line);
    void ShowIcon(CKInputIconNodeFx*& a_rpIcon, CKInputIconFxData* a_pData, const CKHeroAccess& a_rHero,
                  const CKVector3& a_vPlace);
    void HideIcon(CKInputIconNodeFx*& a_rpIcon);
    void HideIcons();

    // --- Friends
    Lift JudgeLift(const CKVector3& a_vWay, CKVector3& a_rvGoal) const;
    void OfferLift();
    void OfferHandles(); // to another player
    void PointOut(const CKVector3& a_vGoal) const;
    CKHkPushStack* FindLiftTarget(CKVector3 a_vGoal) const;
    void AskToTap(const CKHeroAccess& a_rHero);
    bool IsTeamCalled() const;
    CKVector3 ChooseLiftWay() const;
    void PlanLift(const CKVector3& a_vWay);
    u32 CountNeeded() const;
    bool HasRoomForFriends(const CKVector3& a_vWay, Lift a_eLift) const;
    void SetLiftSide(const CKVector3& a_vWay);
    CKGrpPushStack::Spot GetHandle(std::size_t a_Helper) const;
    std::size_t FindHandle(const CKHeroAccess& a_rHero) const; // the nearest free one, or as many as there are
    void CallFriends();
    bool TakeHelper(CKHeroAccess& a_rHero);
    bool HasLeft(const Helper& a_rHelper) const;
    bool AdvanceHelper(std::size_t a_Helper, f32 a_fSeconds);
    void ReleaseHelper(Helper& a_rHelper);
    void ReleaseHelpers();
    void CallOut(const CKHeroAccess& a_rHero) const;
    void StopCalls() const;
    CKHeroAccess& GetTapper() const;
    bool IsTapped(const CKHeroAccess& a_rHero) const;
    void BeginLift();
    bool GoesUp() const;
    f32 GetPlayersPart() const; // of the lift, in seconds
    Prompt GetPrompt() const;
    CKHeroAccess* GetHeroBehind() const; // as the lift goes
    void MoveTeam();
    u8 EndLift();

    CKStateSwitch<CKHkPushStack> m_StateSwitch{*this, k_aStates};

    // Its place
    CKVector3 m_v3CurrentPosition;
    CKHkPushStack* m_pBelow = nullptr;
    CKHkPushStack* m_pAbove = nullptr;
    CKGroundHit m_Support; // under it, also when it stands on another one
    CKHkPressionStone* m_pStone = nullptr;
    CKBaseObject* m_pCarrier = nullptr;
    std::array<CKPFPosition, 4> m_aHeldCells;
    u8 m_ui8HeldCells = 0;
    bool m_bToBePlaced = false;
    bool m_bAtHome = false; // then
    bool m_bBegins = false; // then, with the level: where progress has put it
    bool m_bGoesHome = false;
    bool m_bDone = false;              // by the game's progress
    std::optional<bool> m_bToldHidden; // by a message, until it goes home
    f32 m_fStateTimer = 0.0f;

    // Its move
    Move m_Move;
    CKApproach m_Profile; // of whatever the state moves
    CKMatrix m_RigPlace;
    CKMatrix m_Turn; // from the rig to the block
    const gfx::Clip* m_pRigClip = nullptr;
    f32 m_fRigTime = 0.0f;

    // Its hero
    CKHeroAccess* m_pHero = nullptr;
    CKHeroAccess* m_pGrabRequest = nullptr;
    std::array<u8, 2> m_aui8Sides = {}; // where each player's hero would take hold
    CKHeroReach m_Reach;
    f32 m_fHoldTime = 0.0f;
    f32 m_fLetGoTime = 0.0f;      // since he wants to
    bool m_bPressedAgain = false; // until he stands ready
    bool m_bToggled = false;
    u8 m_ui8Side = 0; // where he stands
    CKInputIconNodeFx* m_pGrabIcon = nullptr;
    CKInputIconNodeFx* m_pTeamIcon = nullptr;

    // Its team
    std::array<Helper, 2> m_aHelpers;
    Lift m_eLift = Lift::None;
    CKVector3 m_vLiftWay;                   // that could be chosen; null: none
    CKHkPushStack* m_pLiftTarget = nullptr; // in this frame
    f32 m_fTeamProgress = 0.0f;
    bool m_bSlidesBack = false;

    bool m_bStoodOn = false;
    CKShadowCasterInfo m_ShadowRecord;

private:
    static const Handler k_aStates[k_StateCount];
};
