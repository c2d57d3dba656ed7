#pragma once

// Values that move towards a target at a bounded rate. The records are embedded in the objects that own them; each
// function moves one on by the seconds of a frame and answers where it stands then. Angles are in radians.

#include "core/CKMath.h"

#include <algorithm>

// Between the two, also where a damaged file has them the wrong way round.
template <class T>
constexpr T Confine(T a_Value, T a_Low, T a_High)
{
    return std::max(std::min(a_Value, a_High), a_Low);
}

struct CKApproach
{
    f32 target = 0.0f;
    f32 speed = 0.0f; // units per second
    f32 current = 0.0f;
};

struct CKApproachAccel
{
    f32 target = 0.0f;
    f32 targetSpeed = 0.0f;
    f32 speed = 0.0f;
    f32 acceleration = 0.0f;
    f32 current = 0.0f;
};

struct CKSmoothedPoint
{
    const CKVector3& Advance(f32 a_fFrameTime);

    CKVector3 target;
    CKVector3 current;
    f32 speed = 0.0f;
};

struct CKSmoothApproach
{
    f32 acceleration = 0.0f;
    f32 deceleration = 0.0f;
    f32 maximumSpeed = 0.0f;
    f32 current = 0.0f;
    f32 velocity = 0.0f; // signed
    f32 target = 0.0f;
    f32 arrivalSpeed = 0.0f;
};

// The value stops on its target.
constexpr f32 MoveTowards(f32 a_fCurrent, f32 a_fTarget, f32 a_fStep)
{
    if (a_fCurrent < a_fTarget)
        return std::min(a_fCurrent + a_fStep, a_fTarget);
    return a_fCurrent > a_fTarget ? std::max(a_fCurrent - a_fStep, a_fTarget) : a_fCurrent;
}
inline CKVector3 MoveTowards(const CKVector3& a_vCurrent, const CKVector3& a_vTarget, f32 a_fStep)
{
    const CKVector3 vWay = a_vTarget - a_vCurrent;
    const f32 distance = LengthVector3(vWay);
    return distance <= a_fStep ? a_vTarget : a_vCurrent + vWay * (a_fStep / distance);
}
constexpr f32 ApproachValue(CKApproach& a_rApproach, f32 a_fFrameTime)
{
    return a_rApproach.current = MoveTowards(a_rApproach.current, a_rApproach.target, a_fFrameTime * a_rApproach.speed);
}
// The shorter way around the circle. Target and current lie in 0 to two pi.
f32 ApproachAngle(CKApproach& a_rApproach, f32 a_fFrameTime);
// The speed itself moves towards a target speed; on the target it decays.
f32 ApproachValueAccelerated(CKApproachAccel& a_rApproach, f32 a_fFrameTime);
// Speeds up, and brakes in time for the arrival speed.
f32 ApproachValueSmooth(CKSmoothApproach& a_rApproach, f32 a_fFrameTime);
f32 ApproachAngleSmooth(CKSmoothApproach& a_rApproach, f32 a_fFrameTime);

inline const CKVector3& CKSmoothedPoint::Advance(f32 a_fFrameTime)
{
    return current = MoveTowards(current, target, a_fFrameTime * speed);
}
