#pragma once

// What a hero is and does right now, in flags. Most live for one frame: CKHkHeroBase::BeginFrame and EndFrame list
// which.
//
// Half of a flag's meaning is the word that it stands in, so each word is a type of its own.
//
// A flag that lasts has one writer: the row that sets it clears it, and nobody else does. IgnoresWish, Busy and
// ActionLeads are the actions', Holding the control's, NoFooting the movement's, OwnerMoves the owner's.

#include "core/CKTypes.h"

#include <array>

// His body.
enum class HeroState : u8
{
    InAir = 0,
    JumpStarted = 1,
    Landed = 2,
    WasInAir = 3,    // when this frame's movement began
    IgnoresWish = 4, // stands, whatever direction and speed are wished for
    Leaps = 5,       // a follower, over a gap of his path
    Holding = 6,     // stays where he was told to
    ForcedMove = 7,
    KeepsHeight = 8,  // neither falls nor steps over an edge
    NoMoreJumps = 9,  // until he lands
    KeepsGround = 10, // doesn't leave the mesh under him
    Busy = 11,        // doesn't jump
    Restarted = 12,
    ClipStarted = 13,
    NoIdleVariants = 14,
    ClipEnds = 15,
    LandsStanding = 16, // that clip plays
    LandsRunning = 17,
    TouchesWall = 18,
    TouchesEnemy = 19,
    TouchesThing = 20,
    TouchesHero = 21,
    NoSlopeSpeeds = 22,
    OnSteepSlope = 23,
    KnockedBack = 24,
    Bumped = 25, // into something that strikes
    Twisting = 26,
    LeftStep = 27, // the foot is set down
    RightStep = 28,
    WalkClip = 29, // his feet keep pace with the ground
    Hit = 30,
    HeldOnMovingGround = 31,
};

// Who drives him, and what he stands on.
enum class HeroMode : u8
{
    Attached = 0, // to an owner
    OwnerAnimates = 1,
    OwnerPlaces = 2,
    OwnerMoves = 3,
    JumpRequested = 5,
    PutOnPath = 7, // the path graph has corrected his move
    InWater = 8,
    EnteredWater = 9,
    Sliding = 10,
    StartedMoving = 13,
    AttachRequested = 14,
    Placed = 15,
    RoleChanged = 16, // from follower to leader or back
    OffPath = 17,     // moved freely in the last frame
    OwnerTrajectory = 18,
    NodeOffset = 19, // the model catches up with him
    JumpPressed = 20,
    HitPressed = 21,
    BeganSuspended = 22,
    GroundHidesShadow = 23, // and nobody is switched to there
    GroundSlips = 24,
    GroundBounces = 25,
    GroundKills = 26,
    GroundHurts = 27,
    Launched = 28,
    OwnerPathMove = 29,
    NoNodeOffset = 30,
};

enum class HeroBehaviour : u8
{
    TurningLocked = 0,
    JumpsLocked = 1,
    ShadowHidden = 3,
    HitQueued = 4,
    OrderedMove = 5,
    ToldToHold = 6,
    NoCollision = 7,
    Swimming = 8,
    AtSurface = 9,
    SwimRows = 10, // only the speeds for swimming count
    PlacedByAnchor = 11,
    RowPaused = 12, // the movement's row isn't updated
    LeftWater = 13,
    ActionLanded = 14, // an action is over; a landing clip follows
    OwnerDirectMove = 15,
    AgainstWall = 16,
    Lost = 17, // is put near the view as soon as nobody sees him
    NoGround = 18,
    LaunchBegan = 19,
    NoPitch = 20,
    ContactsOff = 21,
    Hanging = 22,
    HandsCorrected = 23,
    HangBegan = 24,
    HangEnded = 25,
    HangsToRight = 26, // the way he moves along the ledge, or moved last
    PushedOff = 27,
    OwnerSkipsWalls = 28,
    OrderedToHero = 29,
    HitUsed = 30, // by an owner: its release is no attack
    NoEdgeStop = 31,
};

enum class HeroSystem : u8
{
    AtEdge = 1,
    EdgeStop = 2,
    EdgeRecoil = 3,
    EdgeStopOver = 4,
    InputRead = 6,
    Tilted = 9, // as the slope
    HeldAtEdge = 10,
    OwnerClip = 11, // the owner has steered the clip in this frame
    GroundSwallows = 13,
    SparedByKillingGround = 14,
    SparedBySwallowingGround = 15,
    VolumesRemoved = 16,
    SwitchPressed = 17,
    MarkedLedgesOnly = 18,
    HitBlocked = 19,         // the button
    KeepsOwnerWhenHurt = 20, // unless it is his last
    LedgeEnds = 21,          // where he moves to
    LeftHandStep = 22,
    RightHandStep = 23,
    TakesHold = 24,
    LetGo = 25,      // of a ledge, sideways or straight down
    NoSteering = 26, // for a while after a slide
    HangSkipsWalls = 27,
    NoRoll = 28,
    HitReleased = 29,
    OrderedToPlace = 30,
};

enum class HeroAction : u8
{
    GripRecovers = 0,
    GripPaused = 1,
    SingleShadowOff = 2, // each limb casts its own
    Braking = 3,
    NoBraking = 4,
    KeepsFollowing = 5, // doesn't stay put near the leader
    QuietSwitch = 6,    // of control
    DivesInAir = 7,     // ground that hurts takes all his health
    CutsClips = 8,      // without a fade
    OutOfFormation = 9,
    FellOffLedge = 10,
    CornerBegan = 11,
    VolumesYield = 12, // don't push others
    FellToDeath = 13,
    LeavesPath = 14,
    GroundTooHigh = 15,
    Dives = 16,
    DiveLanded = 17,
    DiveRequested = 18,
    DiveBegan = 19,
    SpecialPressed = 20,
    GrabPressed = 21,
    AttackEnded = 22,
    Rejoins = 23,
    DashRequested = 24,
    Struck = 25, // somebody
    OwnerAllowsActions = 26,
    ComboRequested = 27,
    RowChanged = 28,
    LeadTaken = 29,
    WantsToRejoin = 30,
    Carries = 31,
};

enum class HeroAux : u8
{
    ActionsDisabled = 0,
    SeenAtTakeOff = 1,
    Weighs = 2,  // on a pressure stone
    Attacks = 3, // a follower
    HandsFull = 4,
    KeepsSmallStick = 5, // also below the slowest speed
    ActionLeads = 6,     // his action leads him, and neither his player nor his leader
    NoFooting = 7,       // he can't jump from where he is
};

// The game's heroes: input and requests of this frame, and what their fight has come to.
enum class HeroFight : u8
{
    GrabPressed = 0,
    AttackPressed = 1,
    AimPressed = 2,
    CallPressed = 3,
    TargetPressed = 4,
    Power1 = 5,
    Power2 = 6,
    HadPower = 7, // in the last frame
    TakesOverHeld = 8,
    GrabBegan = 9,
    CarriesCompanion = 10,
    Counters = 11, // by himself
    CounterBegan = 12,
    SpinUsed = 13,
    Beats = 14, // the held one
    Holds = 15,
    AirSlamRequested = 16, // by an owner, as all up to the throw
    GrabRequested = 17,
    BeatRequested = 18,
    LiftRequested = 19,
    AirAttackRequested = 20,
    SweepRequested = 21,
    SweepFinishRequested = 22,
    SwingRequested = 23,
    ThrowRequested = 24,
    ChoosesSweepSide = 25,
    SweepFinishBegan = 26,
    SlamsCarried = 27,
    AttackLanded = 28,
    Rebounds = 29,
    VolumeArmed = 30, // strikes, and nobody has felt it yet
    BeatStrikes = 31,
};

enum class HeroFightState : u8
{
    ComboPulse = 0,
    SpinInput = 1,
    BoostInput = 2,
    LeadsTwister = 3,
    AssistArmed = 4,
    AssistFoundTarget = 5,
    AssistFoundNone = 6,
    AssistLanded = 7,
    AssistFailed = 8,
    KnockedOut = 9,
    LiftBegan = 10,
    KnockOutTold = 11, // to the game
};

// Takes flags of all words; several are cleared at once.
//
//     if (m_Flags.Has(HeroState::InAir))
//         m_Flags.Clear(HeroState::Landed, HeroMode::Placed);
class CKHeroFlags
{
public:
    template <class Flag>
    constexpr bool Has(Flag a_eFlag) const
    {
        return (m_aui32Words[GetWord(a_eFlag)] & GetMask(a_eFlag)) != 0;
    }
    template <class... Flag>
    constexpr bool HasAny(Flag... a_eFlags) const
    {
        return (Has(a_eFlags) || ...);
    }

    template <class Flag>
    constexpr void Set(Flag a_eFlag, bool a_bOn = true)
    {
        u32& rWord = m_aui32Words[GetWord(a_eFlag)];
        rWord = a_bOn ? rWord | GetMask(a_eFlag) : rWord & ~GetMask(a_eFlag);
    }
    template <class... Flag>
    constexpr void Clear(Flag... a_eFlags)
    {
        (Set(a_eFlags, false), ...);
    }
    // One that is set stays so only if this holds.
    template <class Flag>
    constexpr void KeepIf(bool a_bHolds, Flag a_eFlag)
    {
        if (!a_bHolds)
            Clear(a_eFlag);
    }
    constexpr void ClearAll() { m_aui32Words = {}; }

private:
    static constexpr u32 GetWord(HeroState) { return 0; }
    static constexpr u32 GetWord(HeroMode) { return 1; }
    static constexpr u32 GetWord(HeroBehaviour) { return 2; }
    static constexpr u32 GetWord(HeroSystem) { return 3; }
    static constexpr u32 GetWord(HeroAction) { return 4; }
    static constexpr u32 GetWord(HeroAux) { return 5; }
    static constexpr u32 GetWord(HeroFight) { return 6; }
    static constexpr u32 GetWord(HeroFightState) { return 7; }
    template <class Flag>
    static constexpr u32 GetMask(Flag a_eFlag)
    {
        return u32{1} << static_cast<u32>(a_eFlag);
    }

    std::array<u32, 8> m_aui32Words = {};
};
