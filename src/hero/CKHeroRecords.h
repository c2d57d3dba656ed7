#pragma once

// What a level says about a hero. Metres, seconds, degrees; fresh values are those of a hero who moves well.

#include "core/CKBodyIo.h"
#include "hero/CKHeroStartRecord.h"

// In a hero's body; spawn points have a form of their own.
void TransferBody(CKBodyIo& a_rIo, CKHeroStartRecord& a_rStart);

// The ground that a speed row speaks of.
enum class HeroSlope : u8
{
    Flat,
    Downhill,
    Uphill,
    Count
};

// A gait.
struct CKHeroSpeedRow
{
    static constexpr std::size_t k_SlopeCount = static_cast<std::size_t>(HeroSlope::Count);

    void TransferBody(CKBodyIo& a_rIo);
    bool IsUsable() const { return m_bEnabled && !m_bBlocked; }

    std::array<f32, k_SlopeCount> m_afFrom = {}; // the speeds at which the gait begins
    std::array<f32, k_SlopeCount> m_afSpeeds = {};
    f32 m_fTopSpeed = 0.0f; // of those who catch up
    u16 m_ui16GroundTurnRate = 720;
    u16 m_ui16AirTurnRate = 540;
    u8 m_ui8LeastStick = 0; // of 255
    bool m_bEnabledAtStart = true;
    std::array<u8, k_SlopeCount> m_aui8Leans = {}; // the body leans against the slope

    bool m_bEnabled = true;
    bool m_bBlocked = false; // while he swims
};

struct CKHeroJumpRow
{
    void TransferBody(CKBodyIo& a_rIo);

    f32 m_fLaunchSpeed = 0.0f;
    bool m_bEnabledAtStart = true;

    bool m_bEnabled = true;
};

// A push that an action gives its hero.
struct CKHeroMotion
{
    void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_fSpeed, m_fVerticalSpeed, m_fBrake); }

    f32 m_fSpeed = 0.0f;
    f32 m_fVerticalSpeed = 0.0f;
    f32 m_fBrake = 0.0f;
};

// What he can do at all.
struct CKHeroOptions
{
    void TransferBody(CKBodyIo& a_rIo);

    bool m_bSelectable = true; // players can have him
    bool m_bUseWantedMove = true;
    bool m_bCanJump = true; // and walk off edges
    bool m_bTurnSlowdown = true;
    bool m_bSlopeSpeedColumns = true;
    bool m_bIdleVariants = true;
    bool m_bWallCollision = true;
    bool m_bRideMovingGround = true;
    bool m_bLeanInTurns = true;
    bool m_bSlopeSlide = true;
    bool m_bSlipperySurfaceSlides = true;
    std::array<u8, 3> m_aui8Spare = {}; // nobody has a use for them
    bool m_bCanSwim = false;
    bool m_bNodeOffsetOnPush = false; // corrections are smoothed on the model
    bool m_bCanHang = true;
    bool m_bHangMoves = true;
    bool m_bHangSideSteps = true;
    bool m_bHangClimbUp = true;
    bool m_bEdgeBump = true; // stops at deep drops
    bool m_bCanFight = true;
    bool m_bAltAttackInput = false; // a combo begins when the button is let go
    bool m_bCanDive = true;
};

// How he does it.
struct CKHeroTuning
{
    void TransferBody(CKBodyIo& a_rIo);

    CKHeroMotion m_HazardImpulse = {3.0f, 8.0f, 1.0f}; // its brake is a factor
    CKHeroMotion m_ComboMotion = {4.0f, 0.0f, 16.0f};
    CKHeroMotion m_DiveMotion = {3.0f, -14.0f, 2.0f}; // faster, it would land before it is seen

    f32 m_fHazardImpulseGrowth = 0.2f; // a hurt
    f32 m_fGroundSnap = 0.35f;         // ground so far below the feet is followed
    f32 m_fGroundAcceleration = 12.0f;
    f32 m_fAirAcceleration = 8.0f;
    f32 m_fGravityDefault = 25.0f;
    f32 m_fFallSpeed = -20.0f;
    f32 m_fSnapReferenceSpeed = 6.0f; // above it, the ground is followed further down
    f32 m_fJumpClearance = 2.0f;      // there must be no other ground so far above him
    f32 m_fJumpGraceTime = 0.12f;     // after an edge, a jump still counts as one from the ground
    f32 m_fIdleVariantInterval = 8.0f;
    f32 m_fWallProbeBase = 0.3f; // the highest step
    f32 m_fCollisionRadius = 0.4f;
    f32 m_fLeanReferenceSpeed = 5.5f;

    f32 m_fSlideDelay = 0.25f;
    f32 m_fSlideSpeed = 6.0f;
    f32 m_fSlideSteerSpeed = 2.5f;
    f32 m_fSlideAcceleration = 12.0f;
    f32 m_fTiltSpeed = 180.0f;
    f32 m_fNoSteeringTime = 0.3f; // after a slide, he can't be steered so long

    f32 m_fFollowNear = 3.0f; // a follower who stands stays put this near
    f32 m_fFollowFar = 1.4f;  // but not nearer than this
    std::array<f32, 4> m_afSpare = {};
    f32 m_fPathJumpHeight = 1.3f;
    f32 m_fCatchUpDistance = 0.8f;
    f32 m_fArriveRadius = 0.3f;
    f32 m_fArriveSlowRadius = 1.2f;
    f32 m_fFollowSlowDown = 1.0f;
    f32 m_fFollowMinSpeed = 1.0f;
    f32 m_fCatchUpRange = 4.0f;

    f32 m_fSwimDepth = 1.0f;
    f32 m_fBuoyancyRate = 4.0f;
    f32 m_fBuoyancySpeed = 2.0f;

    f32 m_fStandingHeight = 1.7f;
    f32 m_fCrowdRadius = 0.4f;
    f32 m_fArriveDistanceSeen = 0.5f;
    f32 m_fArriveDistanceUnseen = 1.5f;
    f32 m_fObstacleProbeHeight = 1.0f; // a follower jumps over what is lower
    f32 m_fCorrectionSpeed = 10.0f;
    f32 m_fLaunchAirControl = 3.0f;
    f32 m_fStuckTime = 3.0f;
    f32 m_fPlayerStepVolume = 1.0f;
    f32 m_fFollowerStepVolume = 0.4f;
    f32 m_fSpare = 0.0f;

    f32 m_fHangReach = 0.25f;      // of the hands, beyond the body's radius
    f32 m_fHangHandHeight = 1.45f; // above the feet
    f32 m_fHangMoveSpeed = 1.2f;
    f32 m_fSideStepLength = 0.9f;
    f32 m_fPushOffSpeed = 5.0f;
    f32 m_fPushOffLift = 6.5f;
    f32 m_fLedgeLeaveBrake = 2.0f;
    f32 m_fHigherLedgeStep = 1.0f;
    f32 m_fReachUpTime = 1.0f;
    f32 m_fReachUpHopDelay = 0.25f;
    f32 m_fHangPhaseThreshold = 0.35f; // a shuffle that has got so far
    f32 m_fHangPhaseStart = 0.1f;      // ends with its clip from here
    f32 m_fUnmarkedLedgeTime = 0.0f;   // how long they hold him; 0: not at all
    f32 m_fMovePushOffWindow = 0.3f;
    f32 m_fSideDropTime = 0.35f;
    f32 m_fHangRegrabDelay = 0.35f;
    f32 m_fHangTimeLimitStart = 0.0f; // 0: for ever
    f32 m_fHangRefillTime = 3.0f;

    f32 m_fEdgeBumpDrop = 5.0f;
    f32 m_fEdgeStopTime = 0.5f;
    f32 m_fEdgeRecoilSpeed = 1.5f;
    f32 m_fEdgeRecoilLift = 2.0f;
    f32 m_fEdgeRecoilBrake = 6.0f;
    f32 m_fFallDamageHeight = 0.0f; // deadly beyond it; 0: never

    f32 m_fSweepMinHeightGap = 0.8f;
    f32 m_fNudgeJumpDistance = 1.5f;
    f32 m_fStopSpeedThreshold = 0.3f;
    f32 m_fComboWindow = 0.35f;
    f32 m_fDiveMinHeight = 1.0f;
    f32 m_fKnockBackBrake = 5.0f;
    f32 m_fRejoinDelay = 3.0f; // of the second player, out of the picture
    f32 m_fRejoinDistance = 15.0f;
    f32 m_fRejoinOnScreenTime = 1.0f;
    f32 m_fTargetSearchRadius = 6.0f;
    f32 m_fHoldTurnFactor = 2.0f;   // of the turn rate, while a follower crosses a gap
    u32 m_ui32PathAgentKind = 0x77; // the moves of CKPFPassability that he can make

    u16 m_ui16Spare = 0;
    u16 m_ui16PitchRate = 120;
    u16 m_ui16RollRate = 180;
    u16 m_ui16SlideTurnRate = 180;
    u16 m_ui16ActionTurnRate = 720;
    u16 m_ui16LaunchTurnRate = 540;
    u16 m_ui16TargetSearchAngle = 200;

    u8 m_ui8IdleVariantCount = 2;
    u8 m_ui8LeanPitch = 6;
    u8 m_ui8LeanRoll = 10;
    u8 m_ui8IdleVariantChance = 40; // per cent, as all down to the follower's speed but the angles and the combo
    u8 m_ui8ClipRateTolerance = 25;
    u8 m_ui8WallSpeedLossPercent = 8;
    u8 m_ui8SlopeColumnAngle = 12;
    u8 m_ui8MaxSlopeAngle = 48;
    u8 m_ui8StepPhaseA = 20;
    u8 m_ui8StepPhaseB = 70;
    u8 m_ui8HandPhaseA = 25;
    u8 m_ui8HandPhaseB = 75;
    u8 m_ui8ComboLength = 4;
    u8 m_ui8VoiceChance = 40;
    u8 m_ui8FollowerSpeedPercent = 8; // faster than the leader
};

// What an attack does to whom it meets.
struct CKHeroAttack
{
    void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_fStun, m_fStrength, m_fKnockBackSpeed, m_ui16Damage); }

    f32 m_fStun = 0.0f;
    f32 m_fStrength = 0.0f;
    f32 m_fKnockBackSpeed = 0.0f;
    u16 m_ui16Damage = 0;
};

// How the game's heroes fight. Angles are full apertures.
struct CKHeroFightTuning
{
    void TransferBody(CKBodyIo& a_rIo);

    CKHeroMotion m_AirSlamMotion = {6.0f, -4.0f, 0.0f};
    CKHeroMotion m_AirAttackMotion = {5.0f, 0.0f, 4.0f};
    CKHeroMotion m_SweepMotion = {11.0f, 0.0f, 24.0f};
    CKHeroMotion m_SweepFinisherMotion = {8.0f, 0.0f, 18.0f};

    f32 m_fFightSearchRadius = 8.0f; // a follower's
    f32 m_fFightWaitTime = 4.0f;
    f32 m_fFightLookRadius = 6.0f;
    f32 m_fGrabRadius = 1.5f;
    f32 m_fAirSlamRadius = 6.0f;
    f32 m_fSweepRadius = 3.5f;
    f32 m_fAirSlamStrikeRadius = 0.6f; // of the air slam
    f32 m_fJumpSlamVerticalSpeed = 6.0f;
    f32 m_fJumpSlamGravity = 30.0f;
    f32 m_fCounterFxDistance = 0.6f;
    f32 m_fCounterFxHeight = 1.0f;
    f32 m_fAttackRange = 4.0f; // of a swing

    f32 m_fPower1Duration = 15.0f;
    f32 m_fPower1DamageScale = 1.5f;
    f32 m_fPower1ForceScale = 1.3f;
    f32 m_fPower2Duration = 20.0f;
    f32 m_fPower2DamageScale = 2.0f;
    f32 m_fPower2ForceScale = 1.6f;
    f32 m_fPotionDamageScale = 2.5f;
    f32 m_fPotionForceScale = 2.0f;

    f32 m_fMarkerScale = 0.06f; // of the screen, like all of the cursor
    f32 m_fCursorSpeed = 0.8f;
    f32 m_fCursorRadius = 0.08f;
    f32 m_fBeatStrikeTime1 = 0.12f; // into the beating of a held enemy
    f32 m_fBeatStrikeTime2 = 0.35f;
    f32 m_fCatchDistance = 2.0f;
    f32 m_fCatchStrikeRadius = 0.6f; // of a catch
    f32 m_fStreakWindow = 3.0f;
    f32 m_fAssistTapTime = 0.25f;
    f32 m_fAssistRunTime = 5.0f;
    f32 m_fAssistRetryTime = 2.0f;

    u16 m_ui16TargetRefineAngle = 60;
    u16 m_ui16GrabAngle = 100;
    u16 m_ui16AirSlamAngle = 90;
    u16 m_ui16SweepAngle = 120;
    u16 m_ui16ThrowAngle = 60;
    u16 m_ui16CounterFxAngle = 30;
    u16 m_ui16SwingAngle = 90;
    u16 m_ui16SwingConeAngle = 60;
    u16 m_ui16SwingConeAngleTrained = 100;

    u8 m_ui8Power1Charge = 10;
    u8 m_ui8Power2Charge = 25;
    u8 m_ui8FightHitsMin = 2; // that a follower takes before he turns to another enemy
    u8 m_ui8FightHitsMax = 4;
    u8 m_ui8StreakMinTypes = 3;
    u8 m_ui8StreakStep = 5;
};
