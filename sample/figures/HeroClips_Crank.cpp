#include "sample/figures/HeroMotion.h"

// At a crank before his belly, which he turns with both hands.

namespace figure
{
namespace
{
Stance Hold(f32 a_fAside = 0.0f, f32 a_fUp = 0.0f)
{
    Stance stance = {.m_vHips = {0.04f * a_fAside, -0.05f, 0},
                     .m_vPelvis = {8.0f, 14.0f * a_fAside, 0},
                     .m_vChest = {12.0f - 8.0f * a_fUp, 12.0f * a_fAside, 0},
                     .m_vHead = {-12.0f, -14.0f * a_fAside, 0}};
    stance.m_LeftArm = {{-52.0f - 20.0f * a_fUp - 14.0f * a_fAside, 0, -6.0f}, 48.0f};
    stance.m_RightArm = {{-52.0f - 20.0f * a_fUp + 14.0f * a_fAside, 0, -6.0f}, 48.0f};
    return stance;
}

// Back from a low board, to where he stands at the end.
gfx::Clip StepDown()
{
    Stance begins = Hold(), leaves = {.m_vMove = {0, 0.34f, 0.45f}, .m_vHips = {0, -0.02f, 0}}, lands = Stance();
    begins.m_vMove = {0, 0.18f, 0.75f};
    leaves.m_LeftLeg.m_vFoot = {0.04f, 0.08f, 0.1f};
    leaves.m_RightLeg.m_vFoot = {0.04f, 0.12f, -0.08f};
    leaves.m_LeftArm.m_vTurn = leaves.m_RightArm.m_vTurn = {-24.0f, 0, 34.0f};
    lands.m_vHips.y = -0.12f;
    return Move(0.6f, {{0.0f, begins}, {0.4f, leaves}, {0.75f, lands}, {1.0f, Stance()}});
}
} // namespace

CrankClips TurnCrank()
{
    return {Move(0.3f, {{0.0f, Stance()}, {1.0f, Hold()}}), StepDown(),
            Move(2.0f, [](f32 a_fPhase) { return Hold(0.1f * Sine(a_fPhase)); }),
            Move(0.9f, [](f32 a_fPhase) { return Hold(Sine(a_fPhase), 0.5f * Cosine(a_fPhase)); }),
            Move(0.9f, [](f32 a_fPhase) { return Hold(0.2f * Cosine(a_fPhase), Sine(a_fPhase)); })};
}
} // namespace figure
