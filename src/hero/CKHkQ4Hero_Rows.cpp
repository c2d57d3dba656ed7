#include "hero/CKHkQ4Hero.h"

// The most urgent row first.

std::span<const CKHeroStateRow> CKHkQ4Hero::GetControlRows() const
{
    static const CKHeroStateRow k_aRows[] = {
        {&CKHkQ4Hero::ControlOrder, &CKHkQ4Hero::HasPendingOrder},
        {&CKHkQ4Hero::ControlFight, &CKHkQ4Hero::ShouldFight},
        {&CKHkQ4Hero::ControlHold, &CKHkQ4Hero::IsHolding},
        {&CKHkQ4Hero::ControlFollow, &CKHkQ4Hero::IsFollower},
        {&CKHkQ4Hero::ControlRejoin, &CKHkQ4Hero::ShouldRejoin},
        {&CKHkQ4Hero::ControlPlayer, &CKHkQ4Hero::IsPlayerDriven},
        {&CKHkQ4Hero::ControlNone, &CKHkQ4Hero::IsAlways},
    };
    return k_aRows;
}

std::span<const CKHeroStateRow> CKHkQ4Hero::GetActionRows() const
{
    static const CKHeroStateRow k_aRows[] = {
        {&CKHkQ4Hero::ActionKnockedOut, &CKHkQ4Hero::IsKnockedOut},
        {&CKHkQ4Hero::ActionTwister, &CKHkQ4Hero::CanTwister},
        {&CKHkQ4Hero::ActionCursorTarget, &CKHkQ4Hero::CanCursorTarget},
        {&CKHkQ4Hero::ActionJumpSlam, &CKHkQ4Hero::CanJumpSlam},
        {&CKHkQ4Hero::ActionKnockedBack, &CKHkQ4Hero::IsKnockedBack},
        {&CKHkQ4Hero::ActionCarry, &CKHkQ4Hero::CanCarry},
        {&CKHkQ4Hero::ActionCatch, &CKHkQ4Hero::CanCatch},
        {&CKHkQ4Hero::ActionAirAttack, &CKHkQ4Hero::CanAirAttack},
        {&CKHkQ4Hero::ActionGrab, &CKHkQ4Hero::CanGrab},
        {&CKHkQ4Hero::ActionDiveAttack, &CKHkQ4Hero::CanDiveAttack},
        {&CKHkQ4Hero::ActionAirSlam, &CKHkQ4Hero::CanAirSlam},
        {&CKHkQ4Hero::ActionSweep, &CKHkQ4Hero::CanSweep},
        {&CKHkQ4Hero::ActionPoweredCombo, &CKHkQ4Hero::CanPoweredCombo},
        {&CKHkQ4Hero::ActionComboAttack, &CKHkQ4Hero::CanComboAttack},
        {&CKHkQ4Hero::ActionAssist, &CKHkQ4Hero::CanAssist},
        {&CKHkQ4Hero::ActionSpinMove, &CKHkQ4Hero::CanSpinMove},
        {&CKHkQ4Hero::ActionIdle, &CKHkQ4Hero::IsAlways},
    };
    return k_aRows;
}

std::span<const CKHeroStateRow> CKHkQ4Hero::GetMovementRows() const
{
    static const CKHeroStateRow k_aRows[] = {
        {&CKHkQ4Hero::MoveHang, &CKHkQ4Hero::CanHang},
        {&CKHkQ4Hero::MoveSwim, &CKHkQ4Hero::IsInDeepWater},
        {&CKHkQ4Hero::MoveOwnerTrajectory, &CKHkQ4Hero::IsOwnerTrajectoryActive},
        {&CKHkQ4Hero::MoveLaunch, &CKHkQ4Hero::IsLaunched},
        {&CKHkQ4Hero::MoveSlopeSlide, &CKHkQ4Hero::IsSlideDue},
        {&CKHkQ4Hero::MoveEdgeStop, &CKHkQ4Hero::IsEdgeStopDue},
        {&CKHkQ4Hero::MoveDash, &CKHkQ4Hero::IsDashRunning},
        {&CKHkQ4Hero::MoveForcedSlide, &CKHkQ4Hero::IsForcedSlideDue},
        {&CKHkQ4Hero::MoveFree, &CKHkQ4Hero::IsAlways},
    };
    return k_aRows;
}

std::span<const CKHeroStateRow> CKHkQ4Hero::GetAnimationRows() const
{
    static const CKHeroStateRow k_aRows[] = {
        {&CKHkQ4Hero::AnimateKnockedDown, &CKHkQ4Hero::IsKnockedDown, 31},
        {&CKHkQ4Hero::AnimateHanging, &CKHkQ4Hero::Hangs, 73},
        {&CKHkQ4Hero::AnimateThrownBack, &CKHkQ4Hero::IsThrownBack, 31},
        {&CKHkQ4Hero::AnimateClip, &CKHkQ4Hero::IsDoing<HeroAct::TwisterStart>, 55, 0.04f},
        {&CKHkQ4Hero::AnimateSliding, &CKHkQ4Hero::IsSliding, 27},
        {&CKHkQ4Hero::AnimateJumpSlam, &CKHkQ4Hero::IsDoing<HeroAct::JumpSlam>, 67},
        {&CKHkQ4Hero::AnimateDive, &CKHkQ4Hero::IsDoing<HeroAct::Dive>, 39},
        {&CKHkQ4Hero::AnimateCarrying, &CKHkQ4Hero::IsDoing<HeroAct::Carry, HeroAct::Swing>, 62},
        {&CKHkQ4Hero::AnimateCatch, &CKHkQ4Hero::IsDoing<HeroAct::Catch, HeroAct::CatchFall>, 51},
        {&CKHkQ4Hero::AnimateClip, &CKHkQ4Hero::IsDoing<HeroAct::AirAttack>, 44, 0.04f},
        {&CKHkQ4Hero::AnimateGrab, &CKHkQ4Hero::IsDoing<HeroAct::Grab, HeroAct::Lift>, 56},
        {&CKHkQ4Hero::AnimateAct, &CKHkQ4Hero::IsDoing<HeroAct::AirSlam, HeroAct::AirSlamRebound>, 41},
        {&CKHkQ4Hero::AnimatePoweredCombo, &CKHkQ4Hero::IsDoing<HeroAct::PoweredCombo>, 53},
        {&CKHkQ4Hero::AnimateCombo, &CKHkQ4Hero::IsDoing<HeroAct::Combo>, 34},
        {&CKHkQ4Hero::AnimateTeetering, &CKHkQ4Hero::IsTeetering, 29},
        {&CKHkQ4Hero::AnimateAct, &CKHkQ4Hero::IsDoing<HeroAct::SweepLeft, HeroAct::SweepRightFinish>, 45},
        {&CKHkQ4Hero::AnimateClip, &CKHkQ4Hero::IsDoing<HeroAct::AssistCling>, 92, 0.04f},
        {&CKHkQ4Hero::AnimateSpin, &CKHkQ4Hero::IsSpinning, 70},
        {&CKHkQ4Hero::AnimateJump, &CKHkQ4Hero::IsJumping, 17},
        {&CKHkQ4Hero::AnimateBraking, &CKHkQ4Hero::IsBraking, 16, 0.12f},
        {&CKHkQ4Hero::AnimateWalking, &CKHkQ4Hero::IsWalking, 7},
        {&CKHkQ4Hero::AnimateClip, &CKHkQ4Hero::IsTurningOnSpot, 6, 0.2f},
        {&CKHkQ4Hero::AnimateClip, &CKHkQ4Hero::IsRelaxing, 38, 0.12f},
        {&CKHkQ4Hero::AnimateClip, &CKHkQ4Hero::AreEnemiesAlert, 33, 0.2f},
        {&CKHkQ4Hero::AnimateIdleVariant, &CKHkQ4Hero::WantsIdleVariant, 0},
        {&CKHkQ4Hero::AnimateStanding, &CKHkQ4Hero::IsAlways, k_i32StandClip, 0.2f},
    };
    return k_aRows;
}
