#include "hero/CKHeroRecords.h"

void TransferBody(CKBodyIo& a_rIo, CKHeroStartRecord& a_rStart)
{
    a_rIo.Fields(a_rStart.m_vPosition, a_rStart.m_vDirection, a_rStart.m_ui8ControlledIndex, a_rStart.m_ui8Player,
                 a_rStart.m_bHoldsPosition, a_rStart.m_bSuspended);
}

void CKHeroSpeedRow::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_afFrom, m_afSpeeds, m_fTopSpeed, m_ui16GroundTurnRate, m_ui16AirTurnRate, m_ui8LeastStick,
                 m_bEnabledAtStart, m_aui8Leans);
}

void CKHeroJumpRow::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fLaunchSpeed, m_bEnabledAtStart);
}

void CKHeroOptions::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_bSelectable, m_bUseWantedMove, m_bCanJump, m_bTurnSlowdown, m_bSlopeSpeedColumns, m_bIdleVariants,
                 m_bWallCollision, m_bRideMovingGround, m_bLeanInTurns, m_bSlopeSlide, m_bSlipperySurfaceSlides,
                 m_aui8Spare, m_bCanSwim, m_bNodeOffsetOnPush, m_bCanHang, m_bHangMoves, m_bHangSideSteps,
                 m_bHangClimbUp, m_bEdgeBump, m_bCanFight, m_bAltAttackInput, m_bCanDive);
}

void CKHeroTuning::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_HazardImpulse, m_ComboMotion, m_DiveMotion);
    a_rIo.Fields(m_fHazardImpulseGrowth, m_fGroundSnap, m_fGroundAcceleration, m_fAirAcceleration, m_fGravityDefault,
                 m_fFallSpeed, m_fSnapReferenceSpeed, m_fJumpClearance, m_fJumpGraceTime, m_fIdleVariantInterval,
                 m_fWallProbeBase, m_fCollisionRadius, m_fLeanReferenceSpeed, m_fSlideDelay, m_fSlideSpeed,
                 m_fSlideSteerSpeed, m_fSlideAcceleration, m_fTiltSpeed, m_fNoSteeringTime, m_fFollowNear, m_fFollowFar,
                 m_afSpare, m_fPathJumpHeight, m_fCatchUpDistance, m_fArriveRadius, m_fArriveSlowRadius,
                 m_fFollowSlowDown, m_fFollowMinSpeed, m_fCatchUpRange, m_fSwimDepth, m_fBuoyancyRate, m_fBuoyancySpeed,
                 m_fStandingHeight, m_fCrowdRadius, m_fArriveDistanceSeen, m_fArriveDistanceUnseen,
                 m_fObstacleProbeHeight, m_fCorrectionSpeed, m_fLaunchAirControl, m_fStuckTime, m_fPlayerStepVolume,
                 m_fFollowerStepVolume, m_fSpare, m_fHangReach, m_fHangHandHeight, m_fHangMoveSpeed, m_fSideStepLength,
                 m_fPushOffSpeed, m_fPushOffLift, m_fLedgeLeaveBrake, m_fHigherLedgeStep, m_fReachUpTime,
                 m_fReachUpHopDelay, m_fHangPhaseThreshold, m_fHangPhaseStart, m_fUnmarkedLedgeTime,
                 m_fMovePushOffWindow, m_fSideDropTime, m_fHangRegrabDelay, m_fHangTimeLimitStart, m_fHangRefillTime,
                 m_fEdgeBumpDrop, m_fEdgeStopTime, m_fEdgeRecoilSpeed, m_fEdgeRecoilLift, m_fEdgeRecoilBrake,
                 m_fFallDamageHeight, m_fSweepMinHeightGap, m_fNudgeJumpDistance, m_fStopSpeedThreshold, m_fComboWindow,
                 m_fDiveMinHeight, m_fKnockBackBrake, m_fRejoinDelay, m_fRejoinDistance, m_fRejoinOnScreenTime,
                 m_fTargetSearchRadius, m_fHoldTurnFactor, m_ui32PathAgentKind);
    a_rIo.Fields(m_ui16Spare, m_ui16PitchRate, m_ui16RollRate, m_ui16SlideTurnRate, m_ui16ActionTurnRate,
                 m_ui16LaunchTurnRate, m_ui16TargetSearchAngle);
    a_rIo.Fields(m_ui8IdleVariantCount, m_ui8LeanPitch, m_ui8LeanRoll, m_ui8IdleVariantChance, m_ui8ClipRateTolerance,
                 m_ui8WallSpeedLossPercent, m_ui8SlopeColumnAngle, m_ui8MaxSlopeAngle, m_ui8StepPhaseA, m_ui8StepPhaseB,
                 m_ui8HandPhaseA, m_ui8HandPhaseB, m_ui8ComboLength, m_ui8VoiceChance, m_ui8FollowerSpeedPercent);
}

void CKHeroFightTuning::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_AirSlamMotion, m_AirAttackMotion, m_SweepMotion, m_SweepFinisherMotion);
    a_rIo.Fields(m_fFightSearchRadius, m_fFightWaitTime, m_fFightLookRadius, m_fGrabRadius, m_fAirSlamRadius,
                 m_fSweepRadius, m_fAirSlamStrikeRadius, m_fJumpSlamVerticalSpeed, m_fJumpSlamGravity,
                 m_fCounterFxDistance, m_fCounterFxHeight, m_fAttackRange, m_fPower1Duration, m_fPower1DamageScale,
                 m_fPower1ForceScale, m_fPower2Duration, m_fPower2DamageScale, m_fPower2ForceScale,
                 m_fPotionDamageScale, m_fPotionForceScale, m_fMarkerScale, m_fCursorSpeed, m_fCursorRadius,
                 m_fBeatStrikeTime1, m_fBeatStrikeTime2, m_fCatchDistance, m_fCatchStrikeRadius, m_fStreakWindow,
                 m_fAssistTapTime, m_fAssistRunTime, m_fAssistRetryTime);
    a_rIo.Fields(m_ui16TargetRefineAngle, m_ui16GrabAngle, m_ui16AirSlamAngle, m_ui16SweepAngle, m_ui16ThrowAngle,
                 m_ui16CounterFxAngle, m_ui16SwingAngle, m_ui16SwingConeAngle, m_ui16SwingConeAngleTrained);
    a_rIo.Fields(m_ui8Power1Charge, m_ui8Power2Charge, m_ui8FightHitsMin, m_ui8FightHitsMax, m_ui8StreakMinTypes,
                 m_ui8StreakStep);
}
