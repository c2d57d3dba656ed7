#pragma once

// What the rows of a hero's movement hand to each other. Speeds per second, rates in degrees per second, and times of
// the game clock.

#include "core/CKMath.h"

#include <algorithm>
#include <array>

constexpr f32 k_fNoTime = -1000.0f; // it hasn't happened, or doesn't count

// Cuts a long frame up, so that what speeds up or slows down comes out the same in all.
template <class Function>
void ForSubSteps(f32 a_fFrameTime, Function a_Step)
{
    constexpr f32 k_fLongest = 1.0f / 45.0f;
    for (f32 left = a_fFrameTime; left > 0.0f; left -= k_fLongest)
        a_Step(std::min(left, k_fLongest));
}

// What the hero's legs are to do in this frame.
struct CKLocomotionRequest
{
    CKVector3 m_vDirection;
    CKVector3 m_vWantedDirection;
    f32 m_fWantedSpeed = 0.0f;
    f32 m_fAcceleration = 0.0f;
    f32 m_fVerticalRate = 0.0f;
    f32 m_fVerticalTarget = 0.0f;
    f32 m_fTurnRate = 0.0f;
    f32 m_fArriveDistance = 0.0f; // no further in this frame; 0: as far as he gets
    bool m_bFollowGround = false;
    bool m_bUseWantedDirection = false; // walks there at once, and turns on the way
};

// Where a follower, a returning hero or an owner's one walks to.
struct CKHeroMoveOrder
{
    CKVector3 m_vTarget;
    CKVector3 m_vTargetGround;
    f32 m_fWantedSpeed = 0.0f;
};

// A push that slows down, while he may turn another way.
struct CKHeroForcedSlide
{
    CKVector3 m_vDirection;
    CKVector3 m_vWantedDirection;
    f32 m_fBrake = 0.0f;
    f32 m_fTurnRate = 0.0f;
    bool m_bFollowGround = false;
};

// Speeds up, runs on, and slows down.
struct CKHeroDash
{
    std::array<f32, 3> m_afDurations = {};
    f32 m_fStartSpeed = 0.0f;
    f32 m_fAcceleration = 0.0f;
    f32 m_fBrake = 0.0f;
    CKVector3 m_vDirection;
    CKVector3 m_vWantedDirection;
    f32 m_fStart = k_fNoTime;
};

struct CKHeroSlopeSlide
{
    CKVector3 m_vVelocity;
    std::array<CKVector3, 10> m_avHeadings; // of the last frames, round and round: he faces their mean
    u8 m_ui8Next = 0;
    CKVector3 m_vHeadingSum;
    f32 m_fHeadingAngle = 0.0f;
    CKVector3 m_vGroundNormal = k_vWorldUp;
};

// An owner lets the hero fly along a curve.
struct CKHeroTrajectory
{
    static constexpr f32 k_fNoTurn = -1.0f;

    std::array<CKVector3, 4> m_avPoints; // of a Bezier curve
    CKVector3 m_vEndDirection;
    f32 m_fDuration = 1.0f;
    f32 m_fTurnStart = k_fNoTurn; // from this share of the way on, he turns to the end direction
    bool m_bJump = false;
    bool m_bPlaceAtEnd = false;

    f32 m_fProgress = 0.0f; // 1 at the end
    f32 m_fTurnAngle = k_fNoTurn;
};

// An owner lets him walk somewhere.
struct CKHeroOwnerMove
{
    CKVector3 m_vTarget;
    CKVector3 m_vDirection;
    f32 m_fTimeLimit = 0.0f; // then he is put there; 0: never
    f32 m_fStart = k_fNoTime;
    bool m_bArriveFacing = false;
};
