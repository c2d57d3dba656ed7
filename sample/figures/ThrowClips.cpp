#include "sample/figures/ContestClips.h"

#include <cmath>

// Round and round with a heavy clapper, and what becomes of the judge.

namespace figure
{
namespace
{
// Both hands on the shaft, at a point of the ground on which he stands.
void Hold(Stance& a_rStance, const CKVector3& a_vGrip)
{
    a_rStance.m_LeftArm = {{-60.0f, 0, 0}, 20.0f, a_vGrip, 1.0f};
    a_rStance.m_RightArm = {{-60.0f, 0, 0}, 20.0f, {-a_vGrip.x, a_vGrip.y, a_vGrip.z}, 1.0f};
}

// He leans away from the weight, on his toes, one foot after the other.
Stance Whirl(f32 a_fPhase)
{
    const f32 turn = -k_fTwoPi * a_fPhase;
    Stance stance = {.m_vWhole = {0, -360.0f * a_fPhase, 0},
                     .m_vHips = {0, -0.08f, -0.1f},
                     .m_vPelvis = {-12.0f, 0, 0},
                     .m_vChest = {-8.0f, 0, 0},
                     .m_vHead = {8.0f, 0, 0},
                     .m_LeftLeg = {{0.07f, 0.09f * std::max(Sine(2.0f * a_fPhase), 0.0f), 0.06f}, 12.0f},
                     .m_RightLeg = {{0.07f, 0.09f * std::max(-Sine(2.0f * a_fPhase), 0.0f), 0.02f}, 12.0f}};
    Hold(stance, {0.52f * std::sin(turn), 1.02f, 0.52f * std::cos(turn)});
    return stance;
}

Stance Swing(f32 a_fAside, f32 a_fHeight)
{
    Stance stance = {.m_vHips = {-0.06f * a_fAside, -0.08f, -0.02f},
                     .m_vPelvis = {4.0f, 24.0f * a_fAside, 0},
                     .m_vChest = {8.0f, 26.0f * a_fAside, 0},
                     .m_vHead = {0, -30.0f * a_fAside, 0},
                     .m_LeftLeg = {{0.09f, 0, 0.06f}},
                     .m_RightLeg = {{0.09f, 0, -0.04f}}};
    Hold(stance, {0.3f * a_fAside, a_fHeight, 0.42f});
    return stance;
}
} // namespace

ContestClips MakeThrowClips()
{
    constexpr f32 k_fClear = 0.98f; // where his hands keep the clapper off the ground
    Stance waits = k_Stands;
    waits.m_vHead = {14.0f, 0, 0};
    Stance rubsHands = waits;
    rubsHands.m_vChest = {6.0f, 0, 0};
    Hold(rubsHands, {0.02f, 0.98f, 0.3f});

    Stance bends = {.m_vHips = {0, -0.3f, -0.1f},
                    .m_vPelvis = {44.0f, 0, 0},
                    .m_vChest = {24.0f, 0, 0},
                    .m_vHead = {-20.0f, 0, 0},
                    .m_LeftLeg = {{0.08f, 0, 0.05f}},
                    .m_RightLeg = {{0.08f, 0, -0.05f}}};
    Hold(bends, {0.0f, 0.2f, 0.5f});
    const Stance lifts = Swing(0.0f, k_fClear);

    // Up with it, and after it on his toes.
    Stance letsGo = {.m_vHips = {0, 0.03f, 0.1f},
                     .m_vPelvis = {-6.0f, 0, 0},
                     .m_vChest = {-12.0f, 0, 0},
                     .m_vHead = {-10.0f, 0, 0},
                     .m_LeftArm = {{-140.0f, 0, 16.0f}, 6.0f},
                     .m_RightArm = {{-140.0f, 0, 16.0f}, 6.0f},
                     .m_LeftLeg = {{0.05f, 0, 0.16f}, 10.0f},
                     .m_RightLeg = {{0.05f, 0, -0.1f}, 34.0f}};
    Stance heaves = Swing(-0.9f, 0.7f);

    // With a hand above his eyes.
    Stance looks = {.m_vHips = {0, -0.02f, 0.04f},
                    .m_vChest = {6.0f, 0, 0},
                    .m_vHead = {-12.0f, 0, 0},
                    .m_LeftArm = {{8.0f, 0, 34.0f}, 80.0f},
                    .m_RightArm = {{-60.0f, 0, 40.0f}, 100.0f, {0.12f, 1.5f, 0.24f}, 1.0f}};
    Stance cranes = looks;
    cranes.m_vHips = {0, 0.05f, 0.06f};
    cranes.m_LeftLeg.m_fRoll = cranes.m_RightLeg.m_fRoll = 20.0f;

    return {Move(2.4f, {{0.0f, waits}, {0.3f, rubsHands}, {0.6f, rubsHands}, {1.0f, waits}}),
            Move(0.5f, {{0.0f, waits}, {0.8f, bends}, {1.0f, bends}}),
            Move(0.7f, {{0.0f, bends}, {0.5f, lifts}, {1.0f, Swing(0.9f, k_fClear)}}),
            Move(0.6f, {{0.0f, Swing(0.9f, k_fClear)}, {0.55f, Swing(-0.9f, k_fClear)}, {1.0f, Whirl(0.0f)}}),
            Move(0.6f, Whirl),
            Move(0.4f, {{0.0f, Whirl(0.0f)}, {0.4f, heaves}, {1.0f, letsGo}}),
            Move(1.6f, {{0.0f, looks}, {0.5f, cranes}, {1.0f, looks}})};
}

ContestClips MakeGongJudgeClips()
{
    Stance looksUp = {.m_vChest = {-14.0f, 0, 0}, .m_vHead = {-34.0f, 0, 0}};
    Stance ducks = {.m_vHips = {0, -0.2f, 0},
                    .m_vPelvis = {16.0f, 0, 0},
                    .m_vChest = {20.0f, 0, 0},
                    .m_LeftArm = {{-150.0f, 0, 20.0f}, 90.0f},
                    .m_RightArm = {{-150.0f, 0, 20.0f}, 90.0f}};
    const auto sit = [](f32 a_fLeans) -> Stance
    {
        return {.m_vHips = {0, -0.62f, -0.1f},
                .m_vPelvis = {-10.0f, 0, a_fLeans},
                .m_vChest = {8.0f, 0, a_fLeans},
                .m_vHead = {10.0f, 0, 2.0f * a_fLeans},
                .m_LeftArm = {{20.0f, 0, 34.0f}, 14.0f},
                .m_RightArm = {{20.0f, 0, 34.0f}, 14.0f},
                .m_LeftLeg = {{0.1f, 0.06f, 0.5f}, -40.0f},
                .m_RightLeg = {{0.1f, 0.06f, 0.46f}, -40.0f}};
    };
    Stance nods = k_Stands;
    nods.m_vHead = {24.0f, 0, 0};
    const Stance& rStands = k_Stands;
    return {MakeIdle(), MakeIdle(), MakeWave(), Move(0.7f, {{0.0f, rStands}, {0.4f, nods}, {1.0f, rStands}}),
            Move(2.6f, {{0.0f, rStands},
                        {0.2f, looksUp},
                        {0.4f, looksUp},
                        {0.46f, ducks},
                        {0.6f, sit(0.0f)},
                        {0.73f, sit(10.0f)},
                        {0.86f, sit(-10.0f)},
                        {1.0f, sit(4.0f)}})};
}
} // namespace figure
