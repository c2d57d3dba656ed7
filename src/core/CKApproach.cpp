#include "core/CKApproach.h"

#include <algorithm>
#include <cmath>

f32 ApproachAngle(CKApproach& a_rApproach, f32 a_fFrameTime)
{
    f32& current = a_rApproach.current;
    if (current == a_rApproach.target)
        return current;
    f32 step = a_fFrameTime * a_rApproach.speed;
    f32 upwards = a_rApproach.target - current;
    upwards += upwards < 0.0f ? k_fTwoPi : 0.0f;
    bool goesUp = upwards <= k_fPi;
    if ((goesUp ? upwards : k_fTwoPi - upwards) < step)
    {
        current = a_rApproach.target;
    }
    else if (goesUp)
    {
        current += step;
        current -= current >= k_fTwoPi ? k_fTwoPi : 0.0f;
    }
    else
    {
        current -= step;
        current += current < 0.0f ? k_fTwoPi : 0.0f;
    }
    return current;
}

f32 ApproachValueAccelerated(CKApproachAccel& a_rApproach, f32 a_fFrameTime)
{
    auto& [target, targetSpeed, speed, acceleration, current] = a_rApproach;
    if (current != target)
    {
        speed = MoveTowards(speed, targetSpeed, a_fFrameTime * acceleration);
        current = MoveTowards(current, target, a_fFrameTime * speed);
    }
    if (current == target && speed > 0.0f)
        speed = std::max(speed - a_fFrameTime * acceleration, 0.0f);
    return current;
}

// The velocity of the next step towards a target at this distance.
static f32 NextVelocity(const CKSmoothApproach& a_rApproach, f32 a_fDistance, bool a_bDownwards, f32 a_fFrameTime)
{
    const auto& [acceleration, deceleration, maximumSpeed, current, velocity, target, arrivalSpeed] = a_rApproach;
    f32 allowed = maximumSpeed;
    f32 brakingDistance = maximumSpeed * maximumSpeed / (2.0f * deceleration);
    if (a_fDistance < brakingDistance)
    {
        // The margin keeps the last steps from creeping.
        allowed = FastSqrt(2.0f * deceleration * a_fDistance) + 0.01f * deceleration;
    }

    // Seen along the direction of travel.
    f32 direction = a_bDownwards ? -1.0f : 1.0f;
    f32 speed = direction * velocity;
    f32 limit = std::min(allowed + direction * arrivalSpeed, maximumSpeed);
    if (speed < 0.0f)
        speed = std::min(limit, speed + a_fFrameTime * deceleration);
    else if (speed <= limit)
        speed = std::min(limit, speed + a_fFrameTime * acceleration);
    else
        speed = std::max(limit, speed - a_fFrameTime * deceleration);
    return direction * speed;
}

static bool IsAtRest(const CKSmoothApproach& a_rApproach, f32 a_fDistance)
{
    return a_fDistance == 0.0f && a_rApproach.velocity == 0.0f && a_rApproach.arrivalSpeed == 0.0f;
}

f32 ApproachValueSmooth(CKSmoothApproach& a_rApproach, f32 a_fFrameTime)
{
    f32& current = a_rApproach.current;
    f32 distance = std::abs(current - a_rApproach.target);
    if (IsAtRest(a_rApproach, distance))
        return current;
    bool downwards = a_rApproach.target < current;
    a_rApproach.velocity = NextVelocity(a_rApproach, distance, downwards, a_fFrameTime);
    current += a_fFrameTime * a_rApproach.velocity;
    current = downwards ? std::max(current, a_rApproach.target) : std::min(current, a_rApproach.target);
    return current;
}

static f32 WrapAngle(f32 a_fAngle)
{
    f32 wrapped = std::fmod(a_fAngle, k_fTwoPi);
    return wrapped < 0.0f ? wrapped + k_fTwoPi : wrapped;
}

f32 ApproachAngleSmooth(CKSmoothApproach& a_rApproach, f32 a_fFrameTime)
{
    f32 current = WrapAngle(a_rApproach.current);
    f32 target = WrapAngle(a_rApproach.target);
    f32 distance = std::abs(target - current);
    distance = distance > k_fPi ? std::abs(distance - k_fTwoPi) : distance;
    if (IsAtRest(a_rApproach, distance))
        return current;
    bool downwards = WrapAngle(target - current) > k_fPi;
    a_rApproach.velocity = NextVelocity(a_rApproach, distance, downwards, a_fFrameTime);
    f32 step = a_fFrameTime * a_rApproach.velocity;
    a_rApproach.current = std::abs(step) < distance ? current + step : target;
    return a_rApproach.current;
}
