#include "sample/figures/ContestClips.h"

// Up to the board, through the air, and into the straw.

namespace figure
{
namespace
{
// In the air: the arms are wings, the legs run on.
Stance Flap(f32 a_fWings, f32 a_fStride)
{
    return {.m_vMove = {0, 0.1f, 0},
            .m_vWhole = {10.0f, 0, 0},
            .m_vPelvis = {-8.0f, 0, 0},
            .m_vChest = {-10.0f, 0, 0},
            .m_vHead = {-12.0f, 0, 0},
            .m_LeftArm = {{-14.0f, 0, a_fWings}, 12.0f},
            .m_RightArm = {{-14.0f, 0, a_fWings}, 12.0f},
            .m_LeftLeg = {{0.03f, 0.2f, a_fStride}, 20.0f},
            .m_RightLeg = {{0.03f, 0.2f, -a_fStride}, 20.0f}};
}

// In the straw, on his seat.
Stance Sit(f32 a_fArms, f32 a_fBack)
{
    return {.m_vMove = {0, 0.02f, 0},
            .m_vHips = {0, -0.62f, -0.1f},
            .m_vPelvis = {-a_fBack, 0, 0},
            .m_vChest = {12.0f, 0, 0},
            .m_LeftArm = {{a_fArms, 0, 34.0f}, 14.0f},
            .m_RightArm = {{a_fArms, 0, 34.0f}, 14.0f},
            .m_LeftLeg = {{0.1f, 0.06f, 0.5f}, -40.0f},
            .m_RightLeg = {{0.1f, 0.06f, 0.46f}, -40.0f}};
}
} // namespace

ContestClips MakeLeapClips()
{
    Stance easy = k_Stands;
    easy.m_LeftArm = easy.m_RightArm = {{4.0f, 0, 20.0f}, 24.0f};
    Stance breathes = easy;
    breathes.m_vChest = {-4.0f, 0, 0};
    breathes.m_LeftArm.m_vTurn.z = breathes.m_RightArm.m_vTurn.z = 24.0f;

    // He rocks back, looks at the board, and leans into the run.
    Stance back = {.m_vHips = {0, -0.03f, -0.12f},
                   .m_vPelvis = {-8.0f, 0, 0},
                   .m_vChest = {-8.0f, 0, 0},
                   .m_LeftArm = {{-40.0f, 0, 16.0f}, 40.0f},
                   .m_RightArm = {{34.0f, 0, 16.0f}, 40.0f},
                   .m_LeftLeg = {{0.02f, 0.08f, 0.26f}, -20.0f},
                   .m_RightLeg = {{0.02f, 0, -0.14f}}};
    Stance leans = {.m_vHips = {0, -0.09f, 0.14f},
                    .m_vPelvis = {16.0f, 0, 0},
                    .m_vChest = {10.0f, 0, 0},
                    .m_vHead = {-16.0f, 0, 0},
                    .m_LeftArm = {{40.0f, 0, 14.0f}, 70.0f},
                    .m_RightArm = {{-40.0f, 0, 14.0f}, 80.0f},
                    .m_LeftLeg = {{0.02f, 0, 0.24f}},
                    .m_RightLeg = {{0.02f, 0, -0.2f}, 40.0f}};

    // Crouched on the board, arms behind him, ready to let go.
    Stance crouches = {.m_vHips = {0, -0.26f, -0.06f},
                       .m_vPelvis = {26.0f, 0, 0},
                       .m_vChest = {12.0f, 0, 0},
                       .m_vHead = {-34.0f, 0, 0},
                       .m_LeftArm = {{66.0f, 0, 20.0f}, 8.0f},
                       .m_RightArm = {{66.0f, 0, 20.0f}, 8.0f},
                       .m_LeftLeg = {{0.02f, 0, 0.12f}},
                       .m_RightLeg = {{0.02f, 0, -0.1f}, 24.0f}};
    Stance lands = crouches;
    lands.m_vHips = {0, -0.18f, 0.02f};

    Stance trips = {.m_vHips = {0, -0.14f, 0.2f},
                    .m_vPelvis = {34.0f, 10.0f, 0},
                    .m_vChest = {20.0f, 8.0f, 0},
                    .m_vHead = {-24.0f, 0, 0},
                    .m_LeftArm = {{-80.0f, 0, 60.0f}, 14.0f},
                    .m_RightArm = {{-20.0f, 0, 90.0f}, 14.0f},
                    .m_LeftLeg = {{0.06f, 0, 0.34f}},
                    .m_RightLeg = {{0.04f, 0.2f, -0.3f}, 50.0f}};
    Stance catches = trips;
    catches.m_vPelvis = {10.0f, -12.0f, 0};
    catches.m_LeftArm = {{-30.0f, 0, 90.0f}, 14.0f};
    catches.m_RightArm = {{-70.0f, 0, 60.0f}, 14.0f};
    catches.m_LeftLeg = {{0.06f, 0.14f, -0.16f}, 40.0f};
    catches.m_RightLeg = {{0.06f, 0, 0.26f}};
    Stance shrugs = {.m_vHead = {12.0f, 16.0f, 8.0f},
                     .m_LeftArm = {{-34.0f, 0, 40.0f}, 90.0f},
                     .m_RightArm = {{-34.0f, 0, 40.0f}, 90.0f}};

    Stance jumps = {.m_vMove = {0, 0.26f, 0},
                    .m_vChest = {-12.0f, 0, 0},
                    .m_LeftArm = {{-172.0f, 0, 24.0f}, 10.0f},
                    .m_RightArm = {{-172.0f, 0, 24.0f}, 10.0f},
                    .m_LeftLeg = {{0.06f, 0.26f, -0.14f}, 40.0f},
                    .m_RightLeg = {{0.06f, 0.3f, 0.06f}, 30.0f}};
    Stance stands = jumps;
    stands.m_vMove = {};
    stands.m_vHips = {0, -0.1f, 0};
    stands.m_LeftLeg = stands.m_RightLeg = {{0.06f, 0, 0}};

    Stance sulks = Sit(-26.0f, -12.0f);
    sulks.m_vHead = {34.0f, 0, 0};
    Stance shakes = sulks;
    shakes.m_vHead = {30.0f, 24.0f, 0};

    return {Move(2.0f, {{0.0f, easy}, {0.5f, breathes}, {1.0f, easy}}),
            Move(0.8f, {{0.0f, easy}, {0.5f, back}, {1.0f, leans}}),
            MakeRun(4.0f),
            MakeRun(7.0f),
            MakeRun(15.0f),
            Move(0.3f, {{0.0f, lands}, {1.0f, crouches}}),
            Move(0.8f, {{0.0f, Flap(84.0f, 0.2f)}, {0.5f, Flap(96.0f, -0.2f)}, {1.0f, Flap(84.0f, 0.2f)}}),
            Move(0.3f, {{0.0f, Flap(90.0f, 0.2f)},
                        {0.3f, Flap(150.0f, 0.34f)},
                        {0.7f, Flap(24.0f, -0.34f)},
                        {1.0f, Flap(84.0f, 0.2f)}}),
            Move(0.5f, {{0.0f, Flap(110.0f, 0.0f)}, {0.3f, Sit(-100.0f, 10.0f)}, {1.0f, Sit(-60.0f, 18.0f)}}),
            Move(0.6f, {{0.0f, leans}, {0.4f, trips}, {1.0f, catches}}),
            Move(1.0f, {{0.0f, easy}, {0.35f, shrugs}, {0.7f, shrugs}, {1.0f, easy}}),
            Move(1.5f, {{0.0f, Sit(-60.0f, 18.0f)},
                        {0.3f, stands},
                        {0.48f, jumps},
                        {0.64f, stands},
                        {0.82f, jumps},
                        {1.0f, stands}}),
            Move(1.5f, {{0.0f, Sit(-60.0f, 18.0f)}, {0.35f, sulks}, {0.6f, shakes}, {0.8f, sulks}, {1.0f, sulks}})};
}
} // namespace figure
