#include "sample/figures/ContestClips.h"

#include <cmath>

// On a cart that jolts over the ground: knees bent, reins in both hands.

namespace figure
{
namespace
{
struct Ride
{
    f32 m_fJolt = 0.0f;  // metres down
    f32 m_fAside = 0.0f; // degrees to his left
    f32 m_fAhead = 12.0f;
    f32 m_fReins = 0.0f; // metres that he holds them higher
};

Stance Hold(const Ride& a_rRide)
{
    const f32 height = 0.98f + a_rRide.m_fReins;
    return {.m_vHips = {0.003f * a_rRide.m_fAside, -0.14f - a_rRide.m_fJolt, -0.06f},
            .m_vPelvis = {0.5f * a_rRide.m_fAhead, 0, -0.6f * a_rRide.m_fAside},
            .m_vChest = {0.5f * a_rRide.m_fAhead, 0, -0.6f * a_rRide.m_fAside},
            .m_vHead = {-0.7f * a_rRide.m_fAhead, 0.8f * a_rRide.m_fAside, 0.5f * a_rRide.m_fAside},
            .m_LeftArm = {{-40.0f, 0, 8.0f}, 70.0f, {0.14f, height, 0.44f}, 1.0f},
            .m_RightArm = {{-40.0f, 0, 8.0f}, 70.0f, {-0.14f, height, 0.44f}, 1.0f},
            .m_LeftLeg = {{0.12f, 0, 0.12f}},
            .m_RightLeg = {{0.12f, 0, -0.1f}}};
}

gfx::Clip Jolt(f32 a_fSeconds, f32 a_fAside, f32 a_fAhead)
{
    return Move(a_fSeconds,
                [=](f32 a_fPhase)
                {
                    const f32 wave = std::sin(k_fTwoPi * 2.0f * a_fPhase), slow = std::sin(k_fTwoPi * a_fPhase);
                    return Hold({0.03f * wave, a_fAside + 2.0f * slow, a_fAhead + 2.0f * wave, 0.03f * slow});
                });
}

// A long stick held across, against whoever comes.
Stance Guard(f32 a_fLow)
{
    Stance guard = Hold({.m_fJolt = a_fLow, .m_fAhead = 4.0f});
    guard.m_LeftArm = {{-100.0f, 0, 40.0f}, 30.0f};
    guard.m_RightArm = {{-100.0f, 0, 40.0f}, 30.0f};
    return guard;
}

// He faces the other cart; the whip is in his right hand.
Stance Swing(f32 a_fArm, f32 a_fBack)
{
    Stance swing = Hold({.m_fAhead = -a_fBack});
    swing.m_vChest.y = -a_fBack;
    swing.m_LeftArm = {{-20.0f, 0, 30.0f}, 60.0f};
    swing.m_RightArm = {{a_fArm, 0, 12.0f}, 25.0f};
    return swing;
}
} // namespace

ContestClips MakeDriverClips()
{
    const Stance drives = Hold({}), ducks = Hold({.m_fJolt = 0.16f, .m_fAhead = 26.0f});
    Stance flies = Hold({.m_fJolt = -0.06f, .m_fAhead = -4.0f, .m_fReins = 0.22f});
    Stance shaken = Hold({.m_fJolt = 0.1f, .m_fAside = 24.0f, .m_fAhead = -16.0f, .m_fReins = 0.14f});
    shaken.m_LeftArm = {{-120.0f, 0, 50.0f}, 20.0f};
    Stance lashed = Hold({.m_fJolt = 0.12f, .m_fAhead = 34.0f});
    lashed.m_LeftArm = lashed.m_RightArm = {{-150.0f, 0, 10.0f}, 110.0f}; // over his head
    Stance thrown = flies;
    thrown.m_vMove = {0, 0.9f, -0.5f};
    thrown.m_vWhole = {-70.0f, 0, 0};
    thrown.m_LeftArm = thrown.m_RightArm = {{-150.0f, 0, 40.0f}, 10.0f};
    Stance sits = {.m_vMove = {0, -0.42f, -1.1f},
                   .m_vChest = {14.0f, 0, 0},
                   .m_vHead = {10.0f, 0, 0},
                   .m_LeftArm = {{-30.0f, 0, 20.0f}, 40.0f},
                   .m_RightArm = {{-150.0f, 0, 4.0f}, 110.0f}, // scratches his head
                   .m_LeftLeg = {{0.1f, 0.38f, 0.5f}},
                   .m_RightLeg = {{0.1f, 0.38f, 0.5f}}};
    Stance looks = sits;
    looks.m_vHead = {0, 30.0f, 0};
    return {Move(2.0f, {{0.0f, drives}, {0.5f, Hold({.m_fJolt = 0.02f, .m_fAhead = 8.0f})}, {1.0f, drives}}),
            Jolt(0.64f, 0.0f, 12.0f),
            Jolt(0.64f, 16.0f, 16.0f),
            Jolt(0.64f, -16.0f, 16.0f),
            Move(0.6f, {{0.0f, ducks}, {0.3f, flies}, {0.7f, flies}, {1.0f, ducks}}),
            Move(0.6f, {{0.0f, ducks}, {0.3f, shaken}, {0.6f, shaken}, {1.0f, drives}}),
            Move(0.6f, {{0.0f, Guard(0.06f)}, {0.5f, Guard(0.1f)}, {1.0f, Guard(0.06f)}}),
            Move(0.5f, {{0.0f, Guard(0.1f)}, {0.3f, ducks}, {1.0f, drives}}),
            Move(0.5f, {{0.0f, Swing(-115.0f, 10.0f)}, {0.5f, Swing(-130.0f, 14.0f)}, {1.0f, Swing(-115.0f, 10.0f)}}),
            Move(0.4f, {{0.0f, Swing(-190.0f, 20.0f)}, {0.5f, Swing(-80.0f, -24.0f)}, {1.0f, Swing(-115.0f, 10.0f)}}),
            Move(0.6f, {{0.0f, drives}, {0.25f, lashed}, {0.7f, lashed}, {1.0f, drives}}),
            Move(2.0f, {{0.0f, shaken}, {0.2f, thrown}, {0.42f, sits}, {0.7f, looks}, {1.0f, sits}})};
}
} // namespace figure
