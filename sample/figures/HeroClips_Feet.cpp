#include "authoring/Ease.h"
#include "sample/figures/HeroMotion.h"

#include <algorithm>

// On the ground: standing, walking, teetering, sliding, falling down and getting up.

namespace figure
{
namespace
{
constexpr Stance k_Alert = {.m_vHips = {0, -0.06f, 0},
                            .m_vPelvis = {6.0f, -14.0f, 0},
                            .m_vChest = {6.0f, 4.0f, 0},
                            .m_vHead = {-10.0f, 10.0f, 0},
                            .m_LeftArm = {{-34.0f, 0, 20.0f}, 84.0f},
                            .m_RightArm = {{-18.0f, 0, 24.0f}, 92.0f},
                            .m_LeftLeg = {{0.05f, 0, 0.12f}},
                            .m_RightLeg = {{0.06f, 0, -0.13f}}};
// On his back; his feet lead.
constexpr Stance k_Lies = {.m_vMove = {0, -0.66f, 0},
                           .m_vWhole = {-88.0f, 0, 0},
                           .m_vChest = {4.0f, 0, 0},
                           .m_vHead = {8.0f, 14.0f, 0},
                           .m_LeftArm = {{-6.0f, 0, 58.0f}, 24.0f},
                           .m_RightArm = {{-12.0f, 0, 40.0f}, 40.0f},
                           .m_LeftLeg = {{0.07f, 0.04f, 0.05f}},
                           .m_RightLeg = {{0.06f, 0.16f, 0.14f}}};

// Breathes, with his weight on one leg.
Stance StandEasily(f32 a_fPhase)
{
    const f32 breath = Sine(2.0f * a_fPhase);
    const f32 weight = Sine(a_fPhase);
    return {.m_vHips = {0.02f * weight, -0.012f + 0.003f * breath, 0},
            .m_vPelvis = {0, 0, 2.0f * weight},
            .m_vChest = {-1.5f * breath, 0, -3.0f * weight},
            .m_vHead = {1.0f + breath, 4.0f * Sine(a_fPhase - 0.1f), weight},
            .m_LeftArm = {{3.0f + 2.0f * breath, 0, 16.0f + breath}, 20.0f},
            .m_RightArm = {{4.0f + 2.0f * breath, 0, 16.0f + breath}, 22.0f}};
}

// Small steps on the spot.
Stance TurnOnSpot(f32 a_fPhase)
{
    const auto step = [a_fPhase](f32 a_fLater) { return 0.07f * std::max(0.0f, Sine(a_fPhase - a_fLater)); };
    const f32 onRight = Sine(a_fPhase);
    return {.m_vHips = {-0.025f * onRight, -0.03f - 0.01f * Cosine(2.0f * a_fPhase), 0},
            .m_vPelvis = {2.0f, 5.0f * Cosine(a_fPhase), -2.0f * onRight},
            .m_LeftArm = {{-8.0f * onRight, 0, 20.0f}, 34.0f},
            .m_RightArm = {{8.0f * onRight, 0, 20.0f}, 34.0f},
            .m_LeftLeg = {{0.03f, step(0.0f), 0.02f}, 80.0f * step(0.0f)},
            .m_RightLeg = {{0.03f, step(0.5f), -0.02f}, 80.0f * step(0.5f)}};
}

void AddIdleClips(HeroClips& a_rClips)
{
    a_rClips[5] = Move(3.6f, StandEasily);
    a_rClips[6] = Move(0.5f, TurnOnSpot);
    a_rClips[33] = Move(1.2f,
                        [](f32 a_fPhase)
                        {
                            Stance stance = k_Alert;
                            stance.m_vHips.y += 0.012f * Cosine(a_fPhase);
                            stance.m_LeftArm.m_vTurn.x += 4.0f * Sine(a_fPhase - 0.1f);
                            stance.m_RightArm.m_vTurn.x += 4.0f * Sine(a_fPhase - 0.2f);
                            return stance;
                        });

    // Looks about, first with his eyes.
    Stance easy = StandEasily(0.0f);
    easy.m_LeftArm.m_vGrip = {0.13f, 1.63f, 0.06f};  // the side of his head
    easy.m_RightArm.m_vGrip = {0.07f, 1.56f, 0.22f}; // his brow
    Stance left = easy;
    left.m_vHead = {-4.0f, 46.0f, 4.0f};
    left.m_vChest = {0, 16.0f, 0};
    Stance shades = easy; // his eyes
    shades.m_vHips = {-0.03f, -0.015f, 0.01f};
    shades.m_vHead = {-4.0f, -20.0f, -2.0f};
    shades.m_vChest = {0, -22.0f, 0};
    shades.m_RightArm.m_vTurn = {-60.0f, 0, 60.0f}; // with the elbow up
    shades.m_RightArm.m_fHold = 1.0f;
    shades.m_RightArm.m_vGrip = {0.13f, 1.56f, 0.18f};
    a_rClips[0] =
        Move(3.6f, {{0.0f, easy}, {0.16f, left}, {0.36f, left}, {0.54f, shades}, {0.8f, shades}, {1.0f, easy}});
    // Stretches, up to his toes and out to his elbows: hands above the head would look like joy.
    Stance breathesIn = easy;
    breathesIn.m_vHips.y = -0.06f;
    breathesIn.m_vChest = {14.0f, 0, 0};
    Stance reaches = {.m_vHips = {0, 0.045f, 0.02f},
                      .m_vPelvis = {-4.0f, 0, 0},
                      .m_vChest = {-12.0f, 0, 5.0f},
                      .m_vHead = {-20.0f, 0, 0},
                      .m_LeftArm = {{-24.0f, 0, 82.0f}, 118.0f},
                      .m_RightArm = {{-14.0f, 0, 70.0f}, 128.0f},
                      .m_LeftLeg = {{0.02f, 0, 0.03f}, 24.0f},
                      .m_RightLeg = {{0.02f, 0, -0.03f}, 24.0f}};
    a_rClips[1] = Move(3.0f, {{0.0f, easy},
                              {0.14f, breathesIn},
                              {0.36f, reaches},
                              {0.62f, Mirror(reaches)},
                              {0.84f, breathesIn},
                              {1.0f, easy}});
    // Tries his ankles.
    Stance foot = easy;
    foot.m_vHips = {-0.05f, -0.02f, 0};
    foot.m_vHead = {16.0f, 8.0f, 0};
    foot.m_LeftLeg = {{0.06f, 0.03f, 0.12f}, 34.0f};
    Stance heel = foot;
    heel.m_LeftLeg = {{0.12f, 0.01f, 0.17f}, -22.0f};
    const std::vector<Key> aAnkle = {{0.0f, easy},  {0.16f, foot}, {0.34f, heel}, {0.5f, foot},
                                     {0.66f, heel}, {0.84f, foot}, {1.0f, easy}};
    a_rClips[2] = Move(2.4f, aAnkle);
    a_rClips[3] = Move(2.4f, Mirror(aAnkle));
    // Scratches his head.
    Stance scratches = easy;
    scratches.m_vHead = {10.0f, -12.0f, 14.0f};
    scratches.m_vHips = {0.03f, -0.015f, 0};
    scratches.m_LeftArm.m_vTurn = {-40.0f, 0, 80.0f};
    scratches.m_LeftArm.m_fHold = 1.0f;
    Stance again = scratches;
    again.m_LeftArm.m_vGrip += {0.02f, 0.06f, -0.04f};
    a_rClips[4] = Move(2.6f, {{0.0f, easy},
                              {0.2f, scratches},
                              {0.3f, again},
                              {0.4f, scratches},
                              {0.5f, again},
                              {0.6f, scratches},
                              {0.75f, scratches},
                              {1.0f, easy}});
}

// --- Gaits

struct Run
{
    f32 m_fSpeed; // metres a second
    f32 m_fTime;  // for two steps
    f32 m_fReach; // how far a foot travels on the ground
    Gait m_Gait;
};

using PoseArms = std::function<void(Pose&)>;

gfx::Clip RecordRun(Run a_Run, const Build& a_rBuild, const PoseArms& a_rPoseArms = {})
{
    constexpr f32 k_fLeftLands = 0.2f;
    Gait& rGait = a_Run.m_Gait;
    const f32 size = a_rBuild.m_vSize.y;
    const f32 time = a_Run.m_fTime * (0.35f + 0.65f * size); // short legs are quick
    rGait.m_fStride = a_Run.m_fSpeed * time / size;
    rGait.m_fContact = a_Run.m_fReach / rGait.m_fStride;
    rGait.m_fLowest = rGait.m_fContact * 0.45f;
    rGait.m_fClimb *= rGait.m_fStride;
    const auto getPose = [&](f32 a_fPhase)
    {
        const f32 phase = a_fPhase + 1.0f - k_fLeftLands;
        const f32 leftAhead = Cosine(phase);
        const f32 onLeft = Sine(phase);
        const f32 bounce = 2.0f * (phase - rGait.m_fLowest);
        Pose pose;
        pose.Shift({0.018f * onLeft, -rGait.m_fCrouch - rGait.m_fBounce * Cosine(bounce), 0});
        pose.Turn(k_Pelvis, {rGait.m_fLean * 0.5f, -9.0f * leftAhead, 3.0f * onLeft});
        pose.Aim(k_Chest, {rGait.m_fLean + 1.5f * Cosine(bounce - 0.1f), 11.0f * leftAhead, -2.0f * onLeft});
        pose.Aim(k_Head, {rGait.m_fLean * 0.25f + 2.0f * Cosine(bounce - 0.2f), 0, -1.5f * Sine(phase - 0.1f)});
        for (const Side& rSide : {k_Left, k_Right})
        {
            const f32 back = rSide.m_fSign * Cosine(phase - 0.02f);
            const f32 swing = rSide.m_fSign * Cosine(phase - 0.1f);
            pose.Turn(rSide.m_Arm.m_eUpper, {6.0f + rGait.m_fArmSwing * back, 0, rSide.m_fSign * 15.0f});
            pose.Turn(rSide.m_Arm.m_eLower, {-rGait.m_fElbow + 16.0f * swing, 0, rSide.m_fSign * -6.0f});
            Step(pose, rGait, rSide, std::fmod(phase + (rSide.m_fSign > 0.0f ? 0.0f : 0.5f), 1.0f));
        }
        if (a_rPoseArms)
            a_rPoseArms(pose);
        return pose;
    };
    return Record(time, getPose, 32);
}

constexpr Gait k_Walk = {.m_fCrouch = 0.035f,
                         .m_fBounce = 0.018f,
                         .m_fFootLift = 0.06f,
                         .m_fLean = 4.0f,
                         .m_fArmSwing = 30.0f,
                         .m_fElbow = 30.0f};
constexpr Gait k_Run = {.m_fCrouch = 0.05f,
                        .m_fBounce = 0.045f,
                        .m_fFootLift = 0.24f,
                        .m_fLean = 14.0f,
                        .m_fArmSwing = 52.0f,
                        .m_fElbow = 84.0f};
constexpr Gait k_Sprint = {.m_fCrouch = 0.07f,
                           .m_fBounce = 0.05f,
                           .m_fFootLift = 0.3f,
                           .m_fLean = 24.0f,
                           .m_fArmSwing = 68.0f,
                           .m_fElbow = 92.0f};

void AddGaits(HeroClips& a_rClips, const Build& a_rBuild)
{
    // On the flat, downhill, uphill.
    constexpr Run k_aRuns[] = {
        {2.0f, 0.62f, 0.6f, k_Walk},    {2.2f, 0.6f, 0.58f, k_Walk},    {1.7f, 0.64f, 0.56f, k_Walk},
        {5.5f, 0.46f, 0.58f, k_Run},    {5.9f, 0.46f, 0.56f, k_Run},    {4.8f, 0.46f, 0.56f, k_Run},
        {8.0f, 0.42f, 0.58f, k_Sprint}, {8.4f, 0.42f, 0.56f, k_Sprint}, {7.0f, 0.42f, 0.56f, k_Sprint},
    };
    constexpr f32 k_afClimbs[] = {0.0f, -0.2f, 0.2f};
    for (u32 i = 0; i < std::size(k_aRuns); ++i)
    {
        Run run = k_aRuns[i];
        run.m_Gait.m_fClimb = k_afClimbs[i % 3];
        run.m_Gait.m_fLean += 30.0f * run.m_Gait.m_fClimb;
        run.m_Gait.m_fCrouch += 0.1f * std::abs(run.m_Gait.m_fClimb);
        a_rClips[7 + i] = RecordRun(run, a_rBuild);
    }
}

// --- What the ground does to him

void AddBraking(HeroClips& a_rClips)
{
    // Leans back over his heels, then his weight comes after him.
    Stance digs = {.m_vHips = {0, -0.13f, -0.1f},
                   .m_vPelvis = {-12.0f, -16.0f, 0},
                   .m_vChest = {-4.0f, 6.0f, 0},
                   .m_vHead = {12.0f, 8.0f, 0},
                   .m_LeftArm = {{-50.0f, 0, 40.0f}, 40.0f},
                   .m_RightArm = {{26.0f, 0, 46.0f}, 46.0f},
                   .m_LeftLeg = {{0.03f, 0, 0.24f}, -16.0f},
                   .m_RightLeg = {{0.04f, 0, -0.12f}, 14.0f}};
    Stance sways = {.m_vHips = {0, -0.05f, 0.05f},
                    .m_vPelvis = {8.0f, -6.0f, 0},
                    .m_vChest = {8.0f, 4.0f, 0},
                    .m_LeftArm = {{8.0f, 0, 24.0f}, 40.0f},
                    .m_RightArm = {{-18.0f, 0, 24.0f}, 44.0f},
                    .m_LeftLeg = {{0.03f, 0, 0.12f}},
                    .m_RightLeg = {{0.03f, 0, -0.05f}}};
    a_rClips[16] = Move(0.4f, {{0.0f, digs}, {0.4f, digs}, {0.75f, sways}, {1.0f, k_Stands}});
}

void AddTeetering(HeroClips& a_rClips)
{
    const auto totter = [](f32 a_fPhase)
    {
        const f32 ahead = Ease(0.0f, 0.3f, a_fPhase);
        const f32 wave = Sine(2.0f * a_fPhase);
        return Stance{.m_vHips = {0.02f * wave, -0.05f, 0.07f * ahead + 0.015f * wave},
                      .m_vPelvis = {16.0f * ahead + 5.0f * wave, 0, 4.0f * wave},
                      .m_vChest = {10.0f * ahead - 8.0f * wave, 0, -6.0f * wave},
                      .m_vHead = {16.0f * ahead, 0, 0},
                      .m_LeftArm = {{-30.0f * Cosine(2.0f * a_fPhase), 0, 30.0f + 60.0f * ahead + 16.0f * wave}, 16.0f},
                      .m_RightArm = {{30.0f * Cosine(2.0f * a_fPhase), 0, 30.0f + 60.0f * ahead - 16.0f * wave}, 16.0f},
                      .m_LeftLeg = {{0.03f, 0, 0.03f}, 22.0f * ahead},
                      .m_RightLeg = {{0.03f, 0, -0.01f}, 22.0f * ahead}};
    };
    a_rClips[29] = Move(0.5f, totter);
    Stance hops = {.m_vHips = {0, -0.1f, -0.08f},
                   .m_vPelvis = {-10.0f, 0, 0},
                   .m_vChest = {16.0f, 0, 0},
                   .m_LeftArm = {{-64.0f, 0, 34.0f}, 20.0f},
                   .m_RightArm = {{-64.0f, 0, 34.0f}, 20.0f},
                   .m_LeftLeg = {{0.02f, 0.06f, 0.1f}, -10.0f},
                   .m_RightLeg = {{0.02f, 0.02f, -0.1f}, 12.0f}};
    a_rClips[30] = Move(0.4f, {{0.0f, totter(1.0f)}, {0.35f, hops}, {1.0f, k_Stands}});
}

void AddSliding(HeroClips& a_rClips)
{
    const auto slide = [](f32 a_fPhase)
    {
        const f32 wave = Sine(a_fPhase);
        return Stance{.m_vHips = {0, -0.2f + 0.01f * Cosine(2.0f * a_fPhase), -0.1f},
                      .m_vPelvis = {-6.0f, -26.0f, 3.0f * wave},
                      .m_vChest = {14.0f, 10.0f, -5.0f * wave},
                      .m_vHead = {-4.0f, 16.0f, 0},
                      .m_LeftArm = {{-40.0f, 0, 54.0f + 12.0f * wave}, 30.0f},
                      .m_RightArm = {{24.0f, 0, 62.0f - 12.0f * wave}, 34.0f},
                      .m_LeftLeg = {{0.04f, 0, 0.26f}, -8.0f},
                      .m_RightLeg = {{0.05f, 0, -0.14f}, 10.0f}};
    };
    Stance slips = k_Stands;
    slips.m_vHips = {0, -0.04f, -0.06f};
    slips.m_vPelvis = {-18.0f, 0, 0};
    slips.m_LeftArm = slips.m_RightArm = {{-70.0f, 0, 70.0f}, 20.0f};
    slips.m_LeftLeg = {{0.03f, 0.03f, 0.22f}, -18.0f};
    a_rClips[27] = Move(0.3f, {{0.0f, k_Stands}, {0.4f, slips}, {1.0f, slide(0.0f)}});
    a_rClips[28] = Move(0.8f, slide);
}

void AddFalling(HeroClips& a_rClips)
{
    const auto fly = [](f32 a_fPhase)
    {
        const f32 wave = Sine(a_fPhase);
        return Stance{.m_vMove = {0, 0.1f, 0},
                      .m_vWhole = {-38.0f, 0, 4.0f * wave},
                      .m_vChest = {22.0f, 0, 0},
                      .m_vHead = {20.0f, 0, 0},
                      .m_LeftArm = {{-92.0f + 14.0f * wave, 12.0f, 30.0f}, 20.0f},
                      .m_RightArm = {{-92.0f - 14.0f * wave, 12.0f, 30.0f}, 20.0f},
                      .m_LeftLeg = {{0.05f, 0.12f + 0.04f * wave, 0.26f}},
                      .m_RightLeg = {{0.05f, 0.12f - 0.04f * wave, 0.2f}}};
    };
    a_rClips[31] = Move(0.5f, fly);

    Stance sits = {.m_vMove = {0, -0.58f, 0},
                   .m_vWhole = {-34.0f, 0, 0},
                   .m_vChest = {40.0f, 0, 0},
                   .m_vHead = {12.0f, 0, 0},
                   .m_LeftArm = {{34.0f, 0, 24.0f}, 10.0f},
                   .m_RightArm = {{34.0f, 0, 24.0f}, 10.0f},
                   .m_LeftLeg = {{0.05f, 0.42f, 0.3f}},
                   .m_RightLeg = {{0.05f, 0.38f, 0.24f}}};
    Stance kneels = {.m_vHips = {0, -0.34f, -0.04f},
                     .m_vPelvis = {20.0f, 0, 0},
                     .m_vChest = {18.0f, 0, 0},
                     .m_vHead = {-20.0f, 0, 0},
                     .m_LeftArm = {{-40.0f, 0, 10.0f}, 30.0f},
                     .m_RightArm = {{10.0f, 0, 26.0f}, 40.0f},
                     .m_LeftLeg = {{0.04f, 0, 0.12f}},
                     .m_RightLeg = {{0.04f, 0, -0.12f}, 26.0f}};
    a_rClips[32] = Move(0.6f, {{0.0f, k_Lies}, {0.3f, sits}, {0.62f, kneels}, {1.0f, k_Stands}});

    // His knees give way, then the rest of him.
    Stance reels = {.m_vHips = {0.04f, -0.06f, -0.05f},
                    .m_vPelvis = {-8.0f, 12.0f, 5.0f},
                    .m_vChest = {-10.0f, 8.0f, 6.0f},
                    .m_vHead = {-16.0f, 0, 10.0f},
                    .m_LeftArm = {{20.0f, 0, 44.0f}, 20.0f},
                    .m_RightArm = {{-50.0f, 0, 40.0f}, 60.0f}};
    Stance sinks = kneels;
    sinks.m_vHead = {22.0f, 0, 8.0f};
    sinks.m_LeftArm = sinks.m_RightArm = {{-4.0f, 0, 12.0f}, 8.0f};
    Stance bounces = k_Lies;
    bounces.m_vMove.y += 0.05f;
    bounces.m_vHead.x = 20.0f;
    // Half round: the view from above comes from behind him, and sees his face the right way up.
    const auto turn = [](Stance a_Stance, f32 a_fDegrees)
    {
        a_Stance.m_vWhole.y += a_fDegrees;
        return a_Stance;
    };
    const Stance lies = turn(k_Lies, 180.0f);
    a_rClips[93] = Move(1.2f, {{0.0f, k_Stands},
                               {0.18f, turn(reels, 70.0f)},
                               {0.45f, turn(sinks, 180.0f)},
                               {0.62f, turn(sits, 180.0f)},
                               {0.76f, lies},
                               {0.84f, turn(bounces, 180.0f)},
                               {0.92f, lies},
                               {1.0f, lies}});
    a_rClips[94] = Move(2.4f,
                        [lies](f32 a_fPhase)
                        {
                            Stance stance = lies;
                            stance.m_vChest.x += 2.0f * Sine(a_fPhase);
                            return stance;
                        });
}
} // namespace

void AddFeetClips(HeroClips& a_rClips, const Build& a_rBuild)
{
    AddIdleClips(a_rClips);
    AddGaits(a_rClips, a_rBuild);
    AddBraking(a_rClips);
    AddTeetering(a_rClips);
    AddSliding(a_rClips);
    AddFalling(a_rClips);

    a_rClips[38] = Move(0.5f, {{0.0f, k_Alert}, {1.0f, k_Stands}});
    a_rClips[91] = Move(
        0.6f,
        [](f32 a_fPhase)
        {
            Stance stance;
            stance.m_vHead = {4.0f * Sine(a_fPhase) + 2.0f * Sine(3.0f * a_fPhase), 0, 3.0f * Sine(a_fPhase - 0.2f)};
            return stance;
        });
}

gfx::Clip MakeRun(f32 a_fSpeed)
{
    const f32 haste = std::clamp((a_fSpeed - 4.0f) / 5.0f, 0.0f, 1.0f);
    const auto mix = [=](f32 Gait::*a_pPart) { return std::lerp(k_Run.*a_pPart, k_Sprint.*a_pPart, haste); };
    const Gait gait = {.m_fCrouch = mix(&Gait::m_fCrouch),
                       .m_fBounce = mix(&Gait::m_fBounce),
                       .m_fFootLift = mix(&Gait::m_fFootLift),
                       .m_fLean = mix(&Gait::m_fLean),
                       .m_fArmSwing = mix(&Gait::m_fArmSwing),
                       .m_fElbow = mix(&Gait::m_fElbow)};
    return RecordRun({a_fSpeed, std::lerp(0.5f, 0.4f, haste), 0.57f, gait}, k_Slim);
}

gfx::Clip RunHoldingOn(f32 a_fSpeed, const CKVector3& a_vLeftHand, const Build& a_rBuild)
{
    Gait gait = k_Run;
    gait.m_fLean = 34.0f;
    gait.m_fCrouch += 0.1f;
    return RecordRun({a_fSpeed, 0.46f, 0.58f, gait}, a_rBuild,
                     [&](Pose& a_rPose)
                     {
                         a_rPose.PlaceHand(k_Left, a_vLeftHand, 1.0f);
                         a_rPose.PlaceHand(k_Right, {-a_vLeftHand.x, a_vLeftHand.y, a_vLeftHand.z}, 1.0f);
                     });
}

// Both hands hold the rope before his shoulder, over which it runs back.
static void HoldRope(Pose& a_rPose)
{
    a_rPose.PlaceHand(k_Right, {-0.13f, 1.13f, 0.36f}, 1.0f);
    a_rPose.PlaceHand(k_Left, {-0.03f, 1.04f, 0.42f}, 1.0f);
}

TowClips HaulRope(const Build& a_rBuild)
{
    const auto haul = [&](f32 a_fSpeed, f32 a_fTime, Gait a_Gait, f32 a_fLean)
    {
        a_Gait.m_fLean = a_fLean;
        a_Gait.m_fCrouch += 0.05f;
        return RecordRun({a_fSpeed, a_fTime, 0.58f, a_Gait}, a_rBuild, HoldRope);
    };
    const auto brace = [](f32 a_fPhase)
    {
        Stance stance = {.m_vHips = {0, -0.11f + 0.008f * Sine(a_fPhase), 0.06f},
                         .m_vPelvis = {14.0f, 6.0f, 0},
                         .m_vChest = {22.0f + 1.5f * Sine(a_fPhase), -4.0f, 0},
                         .m_vHead = {-22.0f, 6.0f * Sine(a_fPhase - 0.2f), 0},
                         .m_LeftLeg = {{0.04f, 0, 0.2f}},
                         .m_RightLeg = {{0.05f, 0, -0.24f}, 26.0f}};
        stance.m_RightArm = {{-60.0f, 0, 10.0f}, 90.0f, {-0.13f, 1.1f, 0.36f}, 1.0f};
        stance.m_LeftArm = {{-60.0f, 0, 6.0f}, 80.0f, {0.03f, 1.02f, 0.42f}, 1.0f}; // outwards on either side
        return stance;
    };
    const gfx::Clip walk = haul(2.0f, 0.62f, k_Walk, 26.0f), run = haul(5.5f, 0.46f, k_Run, 30.0f);
    return {Move(1.6f, brace), walk, run, haul(8.0f, 0.42f, k_Sprint, 34.0f), walk, run};
}

// Holds on to the rim, and looks down to either side.
RideClips RideCableCar()
{
    constexpr ArmStance k_OnRim = {{-40.0f, 0, 14.0f}, 30.0f, {0.27f, 0.99f, 0.4f}, 1.0f};
    const auto ride = [=](f32 a_fPhase)
    {
        const f32 side = Sine(a_fPhase);
        return Stance{.m_vHips = {0.03f * side, -0.05f + 0.012f * Cosine(2.0f * a_fPhase), 0.03f},
                      .m_vPelvis = {6.0f, 0, 3.0f * side},
                      .m_vChest = {8.0f, 10.0f * side, -4.0f * side},
                      .m_vHead = {8.0f + 6.0f * Cosine(2.0f * a_fPhase), 34.0f * side, 0},
                      .m_LeftArm = k_OnRim,
                      .m_RightArm = k_OnRim,
                      .m_LeftLeg = {{0.05f, 0, 0.07f}},
                      .m_RightLeg = {{0.05f, 0, -0.05f}}};
    };
    Stance steps = k_Stands;
    steps.m_vHips.y = -0.08f;
    steps.m_RightLeg = {{0.03f, 0.08f, -0.1f}, 20.0f};
    return {Move(4.0f, ride), Move(0.8f, {{0.0f, ride(0.0f)}, {0.5f, steps}, {1.0f, k_Stands}})};
}

} // namespace figure
