#include "sample/figures/HeroMotion.h"

// Jumps: one from the ground, with his arms thrown up, and one in the air, over his own head.

namespace figure
{
namespace
{
constexpr Stance k_Crouches = {.m_vHips = {0, -0.2f, -0.03f},
                               .m_vPelvis = {18.0f, 0, 0},
                               .m_vChest = {14.0f, 0, 0},
                               .m_vHead = {-22.0f, 0, 0},
                               .m_LeftArm = {{52.0f, 0, 22.0f}, 16.0f},
                               .m_RightArm = {{52.0f, 0, 22.0f}, 16.0f}};
constexpr Stance k_Springs = {.m_vHips = {0, 0.04f, 0.03f},
                              .m_vPelvis = {-2.0f, -10.0f, 0},
                              .m_vChest = {-6.0f, 6.0f, 0},
                              .m_vHead = {-3.0f, 4.0f, 0},
                              .m_LeftArm = {{-142.0f, 0, -22.0f}, 22.0f},
                              .m_RightArm = {{-104.0f, 26.0f, 0}, 36.0f},
                              .m_LeftLeg = {{0.03f, 0.02f, -0.14f}, 46.0f},
                              .m_RightLeg = {{0.03f, 0.3f, 0.14f}, 12.0f}};
constexpr Stance k_Floats = {.m_vPelvis = {8.0f, -8.0f, 0},
                             .m_vChest = {6.0f, 6.0f, 0},
                             .m_vHead = {-4.0f, 2.0f, 0},
                             .m_LeftArm = {{-70.0f, 30.0f, 24.0f}, 34.0f},
                             .m_RightArm = {{-44.0f, 0, 58.0f}, 38.0f},
                             .m_LeftLeg = {{0.04f, 0.14f, -0.16f}, 42.0f},
                             .m_RightLeg = {{0.04f, 0.26f, 0.12f}, 14.0f}};
constexpr Stance k_Tucked = {.m_vHips = {0, 0.02f, 0},
                             .m_vPelvis = {22.0f, 0, 0},
                             .m_vChest = {34.0f, 0, 0},
                             .m_vHead = {24.0f, 0, 0},
                             .m_LeftArm = {{-62.0f, 0, 8.0f}, 70.0f},
                             .m_RightArm = {{-62.0f, 0, 8.0f}, 70.0f},
                             .m_LeftLeg = {{0.03f, 0.42f, 0.16f}, 10.0f},
                             .m_RightLeg = {{0.03f, 0.42f, 0.16f}, 10.0f}};

// The legs reach for the ground, the arms row.
Stance Fall(f32 a_fPhase)
{
    const f32 row = Sine(a_fPhase);
    return {.m_vPelvis = {4.0f, 0, 0},
            .m_vChest = {8.0f, 4.0f * row, 0},
            .m_vHead = {14.0f, 0, 0},
            .m_LeftArm = {{-40.0f + 16.0f * row, 0, 84.0f + 10.0f * Cosine(a_fPhase)}, 26.0f},
            .m_RightArm = {{-40.0f - 16.0f * row, 0, 84.0f - 10.0f * Cosine(a_fPhase)}, 26.0f},
            .m_LeftLeg = {{0.04f, 0.09f + 0.025f * row, 0.06f}, 20.0f},
            .m_RightLeg = {{0.04f, 0.15f - 0.025f * row, -0.08f}, 34.0f}};
}

gfx::Clip MakeLanding(bool a_bHard)
{
    Stance meets = k_Crouches;
    meets.m_vHips = {0, a_bHard ? -0.1f : -0.06f, 0};
    meets.m_vPelvis.x = 6.0f;
    meets.m_LeftArm = meets.m_RightArm = {{-24.0f, 0, 70.0f}, 24.0f};
    Stance gives = k_Crouches;
    gives.m_vHips.y = a_bHard ? -0.34f : -0.22f;
    gives.m_vHead.x = -14.0f;
    gives.m_LeftArm = {{-16.0f, 0, 38.0f}, 40.0f};
    gives.m_RightArm = {{-8.0f, 0, 42.0f}, 44.0f};
    Stance rises = k_Stands;
    rises.m_vHips.y = 0.008f;
    rises.m_LeftArm = rises.m_RightArm = {{12.0f, 0, 22.0f}, 24.0f};
    return Move(0.34f, {{0.0f, meets}, {0.3f, gives}, {0.8f, rises}, {1.0f, k_Stands}});
}

// He comes down on his left foot and goes on with the right one.
gfx::Clip MakeRunOn()
{
    const Stance lands = {.m_vHips = {0, -0.07f, 0},
                          .m_vPelvis = {10.0f, -8.0f, 0},
                          .m_vChest = {10.0f, 8.0f, 0},
                          .m_vHead = {-8.0f, 0, 0},
                          .m_LeftArm = {{-10.0f, 0, 56.0f}, 50.0f},
                          .m_RightArm = {{-40.0f, 0, 48.0f}, 60.0f},
                          .m_LeftLeg = {{0, 0, 0.2f}, -8.0f},
                          .m_RightLeg = {{0.02f, 0.26f, -0.18f}, 40.0f}};
    const Stance gives = {.m_vHips = {0, -0.15f, 0.03f},
                          .m_vPelvis = {16.0f, 0, 0},
                          .m_vChest = {12.0f, 0, 0},
                          .m_vHead = {-14.0f, 0, 0},
                          .m_LeftArm = {{10.0f, 0, 30.0f}, 70.0f},
                          .m_RightArm = {{-20.0f, 0, 30.0f}, 76.0f},
                          .m_LeftLeg = {{0, 0, -0.14f}, 10.0f},
                          .m_RightLeg = {{0.01f, 0.22f, 0.06f}, 12.0f}};
    const Stance pushes = {.m_vHips = {0, -0.03f, 0.03f},
                           .m_vPelvis = {9.0f, 8.0f, 0},
                           .m_vChest = {7.0f, -10.0f, 0},
                           .m_vHead = {-8.0f, 0, 0},
                           .m_LeftArm = {{-44.0f, 0, 18.0f}, 92.0f},
                           .m_RightArm = {{50.0f, 0, 18.0f}, 72.0f},
                           .m_LeftLeg = {{0, 0.08f, -0.36f}, 46.0f},
                           .m_RightLeg = {{0, 0.1f, 0.26f}, -10.0f}};
    return Move(0.24f, {{0.0f, lands}, {0.45f, gives}, {1.0f, pushes}});
}
} // namespace

void AddAirClips(HeroClips& a_rClips)
{
    for (const u32 row : {17u, 22u})
    {
        a_rClips[row + 1] = Move(0.25f, {{0.0f, k_Floats}, {1.0f, Fall(0.0f)}});
        a_rClips[row + 2] = Move(0.55f, Fall);
        a_rClips[row + 3] = MakeLanding(row == 22);
        a_rClips[row + 4] = MakeRunOn();
    }
    // The ground is left at once: what he gathers his strength with is over in two pictures.
    a_rClips[17] = Move(0.34f, {{0.0f, k_Crouches}, {0.3f, k_Springs}, {1.0f, k_Floats}});

    Stance turns = k_Tucked;
    turns.m_vWhole = {200.0f, 0, 0};
    Stance opens = k_Floats;
    opens.m_vWhole = {360.0f, 0, 0};
    a_rClips[22] = Move(0.42f, {{0.0f, k_Floats}, {0.2f, k_Tucked}, {0.6f, turns}, {1.0f, opens}});
}

} // namespace figure
