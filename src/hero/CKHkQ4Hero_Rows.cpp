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
        {&CKHkQ4Hero::AnimateStanding, &CKHkQ4Hero::IsAlways, 5},
    };
    return k_aRows;
}
