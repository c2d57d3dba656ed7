#include "core/CKApproach.h"

#include "core/CKMath.h"

#include <gtest/gtest.h>

#include <algorithm>

TEST(CKApproach, ValuesStopOnTheirTarget)
{
    CKApproach approach = {.target = 10.0f, .speed = 4.0f, .current = 9.0f};
    EXPECT_EQ(ApproachValue(approach, 0.125f), 9.5f);
    EXPECT_EQ(ApproachValue(approach, 0.5f), 10.0f);
    approach.target = 9.0f;
    EXPECT_EQ(ApproachValue(approach, 0.125f), 9.5f);
    EXPECT_EQ(ApproachValue(approach, 0.5f), 9.0f);
}

TEST(CKApproach, AnglesTakeTheShorterWay)
{
    struct
    {
        f32 current, target, step, expected;
    } cases[] = {
        {6.2f, 0.1f, 0.05f, 6.25f},
        {6.2f, 0.1f, 0.15f, 6.35f - k_fTwoPi},
        {6.2f, 0.1f, 1.0f, 0.1f},
        {0.1f, 6.2f, 0.05f, 0.05f},
        {0.1f, 6.2f, 0.15f, k_fTwoPi - 0.05f},
        {0.1f, 6.2f, 1.0f, 6.2f},
        {1.0f, 2.0f, 0.25f, 1.25f},
        {2.0f, 1.0f, 0.25f, 1.75f},
        {2.0f, 2.0f, 0.25f, 2.0f},
    };
    for (const auto& [current, target, step, expected] : cases)
    {
        CKApproach approach = {target, 1.0f, current};
        EXPECT_NEAR(ApproachAngle(approach, step), expected, 1e-5f) << current << " to " << target;
    }
}

TEST(CKApproach, AcceleratedValuesSettle)
{
    CKApproachAccel approach = {.target = 2.0f, .targetSpeed = 4.0f, .acceleration = 2.0f};
    EXPECT_EQ(ApproachValueAccelerated(approach, 0.5f), 0.5f);
    EXPECT_EQ(approach.speed, 1.0f);
    EXPECT_EQ(ApproachValueAccelerated(approach, 0.5f), 1.5f);
    EXPECT_EQ(ApproachValueAccelerated(approach, 0.5f), 2.0f);
    EXPECT_EQ(approach.speed, 2.0f); // 3 on arrival, and already slower
    approach.acceleration = 10.0f;
    EXPECT_EQ(ApproachValueAccelerated(approach, 0.5f), 2.0f);
    EXPECT_EQ(approach.speed, 0.0f);
}

// Frame by frame: never faster than allowed, never past the target, and there within a reasonable time.
TEST(CKApproach, SmoothValuesBrakeInTime)
{
    struct
    {
        f32 (*approach)(CKSmoothApproach&, f32);
        f32 from, to, velocity;
    } cases[] = {
        {ApproachValueSmooth, 0.0f, 10.0f, 0.0f},  {ApproachValueSmooth, 10.0f, 0.0f, 0.0f},
        {ApproachValueSmooth, 0.0f, 10.0f, -2.0f}, {ApproachValueSmooth, 10.0f, 0.0f, 3.0f},
        {ApproachAngleSmooth, 6.0f, 0.5f, 0.0f},   {ApproachAngleSmooth, 0.5f, 6.0f, 0.0f},
        {ApproachAngleSmooth, -1.0f, 1.0f, 0.0f},
    };
    for (const auto& [approach, from, to, velocity] : cases)
    {
        CKSmoothApproach value = {4.0f, 8.0f, 3.0f, from, velocity, to, 0.0f};
        f32 fastest = 0.0f;
        u32 frames = 0;
        while (value.current != to && frames < 600)
        {
            approach(value, 1.0f / 60.0f);
            fastest = std::max(fastest, std::abs(value.velocity));
            ++frames;
        }
        EXPECT_EQ(value.current, to) << from;
        EXPECT_LT(frames, 300u) << from;
        EXPECT_LE(fastest, 3.0f) << from;
        EXPECT_LT(std::abs(value.velocity), 1.0f) << from;
    }
    CKSmoothApproach atRest = {4.0f, 8.0f, 3.0f, 5.0f, 0.0f, 5.0f, 0.0f};
    EXPECT_EQ(ApproachValueSmooth(atRest, 1.0f), 5.0f);
    EXPECT_EQ(atRest.velocity, 0.0f);
}
