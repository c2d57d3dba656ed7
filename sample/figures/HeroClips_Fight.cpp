#include "sample/figures/HeroMotion.h"

// Strikes and grips. Each gathers itself, is quick where it meets, and comes to rest.

namespace figure
{
namespace
{
constexpr Stance k_Guards = {.m_vHips = {0, -0.07f, 0},
                             .m_vPelvis = {6.0f, -12.0f, 0},
                             .m_vChest = {6.0f, 0, 0},
                             .m_vHead = {-10.0f, 10.0f, 0},
                             .m_LeftArm = {{-42.0f, 0, 20.0f}, 90.0f},
                             .m_RightArm = {{-26.0f, 0, 24.0f}, 100.0f},
                             .m_LeftLeg = {{0.05f, 0, 0.14f}},
                             .m_RightLeg = {{0.06f, 0, -0.14f}, 10.0f}};
// The right shoulder is back, and then ahead.
constexpr Stance k_WindsUp = {.m_vHips = {0, -0.1f, -0.06f},
                              .m_vPelvis = {2.0f, -28.0f, 0},
                              .m_vChest = {2.0f, -24.0f, 0},
                              .m_vHead = {-4.0f, 44.0f, 0},
                              .m_LeftArm = {{-60.0f, 0, 14.0f}, 80.0f},
                              .m_RightArm = {{44.0f, 0, 30.0f}, 104.0f},
                              .m_LeftLeg = {{0.05f, 0.03f, 0.16f}},
                              .m_RightLeg = {{0.06f, 0, -0.16f}}};
constexpr Stance k_Hits = {.m_vHips = {0, -0.13f, 0.12f},
                           .m_vPelvis = {12.0f, 22.0f, 0},
                           .m_vChest = {10.0f, 28.0f, 0},
                           .m_vHead = {-14.0f, -44.0f, 0},
                           .m_LeftArm = {{30.0f, 0, 30.0f}, 90.0f},
                           .m_RightArm = {{-112.0f, 4.0f, 0}, 4.0f},
                           .m_LeftLeg = {{0.05f, 0, 0.3f}},
                           .m_RightLeg = {{0.06f, 0, -0.16f}, 34.0f}};
constexpr Stance k_RaisesBoth = {.m_vHips = {0, 0.02f, -0.04f},
                                 .m_vPelvis = {-10.0f, 0, 0},
                                 .m_vChest = {-16.0f, 0, 0},
                                 .m_vHead = {8.0f, 0, 0},
                                 .m_LeftArm = {{-170.0f, 0, -24.0f}, 30.0f},
                                 .m_RightArm = {{-170.0f, 0, -24.0f}, 30.0f},
                                 .m_LeftLeg = {{0.05f, 0, 0.12f}, 20.0f},
                                 .m_RightLeg = {{0.05f, 0, -0.1f}, 24.0f}};
constexpr Stance k_SlamsBoth = {.m_vHips = {0, -0.28f, 0.04f},
                                .m_vPelvis = {34.0f, 0, 0},
                                .m_vChest = {34.0f, 0, 0},
                                .m_vHead = {-40.0f, 0, 0},
                                .m_LeftArm = {{-62.0f, -6.0f, 0}, 8.0f},
                                .m_RightArm = {{-62.0f, -6.0f, 0}, 8.0f},
                                .m_LeftLeg = {{0.08f, 0, 0.2f}},
                                .m_RightLeg = {{0.08f, 0, -0.14f}, 20.0f}};
constexpr Stance k_Holds = {.m_vHips = {0, -0.09f, -0.03f},
                            .m_vPelvis = {-4.0f, 0, 0},
                            .m_vChest = {8.0f, 0, 0},
                            .m_vHead = {-6.0f, 0, 0},
                            .m_LeftArm = {{-78.0f, -4.0f, 0}, 26.0f},
                            .m_RightArm = {{-78.0f, -4.0f, 0}, 26.0f},
                            .m_LeftLeg = {{0.06f, 0, 0.12f}},
                            .m_RightLeg = {{0.07f, 0, -0.12f}}};
constexpr Stance k_Carries = {.m_vHips = {0, -0.05f, 0},
                              .m_vPelvis = {-3.0f, 0, 0},
                              .m_vChest = {-5.0f, 0, 0},
                              .m_LeftArm = {{-172.0f, 0, -26.0f}, 14.0f},
                              .m_RightArm = {{-172.0f, 0, -26.0f}, 14.0f},
                              .m_LeftLeg = {{0.06f, 0, 0.06f}},
                              .m_RightLeg = {{0.06f, 0, -0.06f}}};
constexpr Stance k_Dives = {.m_vWhole = {66.0f, 0, 0},
                            .m_vChest = {-12.0f, 0, 0},
                            .m_vHead = {-30.0f, 0, 0},
                            .m_LeftArm = {{-168.0f, 0, -22.0f}, 10.0f},
                            .m_RightArm = {{-168.0f, 0, -22.0f}, 10.0f},
                            .m_LeftLeg = {{0, 0.01f, -0.08f}, 50.0f},
                            .m_RightLeg = {{0, 0.06f, -0.14f}, 50.0f}};

Stance Turned(Stance a_Stance, f32 a_fDegrees)
{
    a_Stance.m_vWhole.y += a_fDegrees;
    return a_Stance;
}

Stance InAir(Stance a_Stance)
{
    a_Stance.m_LeftLeg = {{0.03f, 0.34f, 0.16f}, 20.0f};
    a_Stance.m_RightLeg = {{0.04f, 0.2f, -0.22f}, 50.0f};
    return a_Stance;
}

// Small steps under what his arms do.
gfx::Clip MakeLoadedWalk(const Stance& a_rStance, f32 a_fSeconds)
{
    return Move(a_fSeconds,
                [&](f32 a_fPhase)
                {
                    Stance stance = a_rStance;
                    stance.m_vHips.x += 0.03f * Sine(a_fPhase);
                    stance.m_vHips.y -= 0.02f + 0.018f * Cosine(2.0f * a_fPhase);
                    stance.m_vChest.z -= 3.0f * Sine(a_fPhase);
                    const auto step = [](LegStance& a_rLeg, f32 a_fPhase)
                    {
                        a_rLeg.m_vFoot.z = 0.22f * Cosine(a_fPhase);
                        a_rLeg.m_vFoot.y = 0.09f * std::max(0.0f, -Sine(a_fPhase));
                    };
                    step(stance.m_LeftLeg, a_fPhase);
                    step(stance.m_RightLeg, a_fPhase + 0.5f);
                    return stance;
                });
}

// Each begins with the fist drawn back, since he strikes whatever it meets on its way, and rests where it has met.
void AddStrikes(HeroClips& a_rClips)
{
    Stance follows = k_Hits; // through
    follows.m_vChest.y += 7.0f;
    follows.m_vHips.z += 0.03f;
    const std::vector<Key> aPunch = {
        {0.0f, k_WindsUp}, {0.18f, k_WindsUp}, {0.4f, k_Hits}, {0.64f, follows}, {1.0f, k_Guards}};
    a_rClips[34] = Move(0.36f, aPunch);
    a_rClips[35] = Move(0.36f, Mirror(aPunch));

    // From his knees up to the chin.
    Stance low = k_WindsUp;
    low.m_vHips = {0, -0.24f, 0.02f};
    low.m_vPelvis = {20.0f, -30.0f, 0};
    low.m_RightArm = {{26.0f, 0, 22.0f}, 66.0f};
    Stance high = k_Hits;
    high.m_vHips = {0, 0.03f, 0.16f};
    high.m_vPelvis = {-8.0f, 26.0f, 0};
    high.m_vChest = {-12.0f, 30.0f, 0};
    high.m_vHead = {6.0f, -40.0f, 0};
    high.m_RightArm = {{-122.0f, 0, 4.0f}, 40.0f};
    high.m_LeftLeg = {{0.05f, 0, 0.24f}, 16.0f};
    high.m_RightLeg = {{0.06f, 0.03f, -0.1f}, 40.0f};
    a_rClips[36] = Move(0.4f, {{0.0f, low}, {0.2f, low}, {0.45f, high}, {0.68f, high}, {1.0f, k_Guards}});
    a_rClips[37] = Move(
        0.5f,
        {{0.0f, k_RaisesBoth}, {0.28f, k_RaisesBoth}, {0.48f, k_SlamsBoth}, {0.76f, k_SlamsBoth}, {1.0f, k_Guards}});
    a_rClips[53] = Move(0.45f, {{0.0f, k_Guards},
                                {0.15f, k_WindsUp},
                                {0.4f, Turned(k_Hits, 180.0f)},
                                {0.75f, Turned(Mirror(k_Hits), 360.0f)},
                                {1.0f, Turned(k_Guards, 360.0f)}});

    // Arms out, round and round.
    Stance spins = k_Guards;
    spins.m_LeftArm = spins.m_RightArm = {{0, 0, 92.0f}, 6.0f};
    spins.m_LeftLeg.m_vFoot = spins.m_RightLeg.m_vFoot = {0.04f, 0.01f, 0};
    a_rClips[70] = Move(0.3f, {{0.0f, k_Guards}, {0.3f, Turned(k_WindsUp, -40.0f)}, {1.0f, Turned(spins, 360.0f)}});
    a_rClips[71] = Move(0.4f, [&](f32 a_fPhase) { return Turned(spins, 360.0f * a_fPhase); });
    a_rClips[72] = Move(0.35f, {{0.0f, k_Guards}, {0.5f, Turned(k_Hits, 180.0f)}, {1.0f, Turned(spins, 360.0f)}});
    a_rClips[55] = Move(
        1.0f,
        {{0.0f, k_Guards}, {0.3f, k_SlamsBoth}, {0.6f, Turned(k_RaisesBoth, 360.0f)}, {1.0f, Turned(spins, 1080.0f)}});

    // Sweeps: the enemy is on his left, where the back of his fist meets him on the way; then both hands come down.
    Stance crosses = k_Guards;
    crosses.m_vHips = {0.04f, -0.2f, 0};
    crosses.m_vPelvis = {8.0f, -34.0f, 0};
    crosses.m_vChest = {8.0f, -34.0f, 0};
    crosses.m_vHead = {-6.0f, 100.0f, 0};
    crosses.m_LeftArm = {{-82.0f, 0, -10.0f}, 78.0f};
    crosses.m_LeftLeg = {{0.26f, 0.05f, 0.05f}, 10.0f};
    Stance sweeps = crosses;
    sweeps.m_vHips = {0.12f, -0.24f, 0};
    sweeps.m_vPelvis = {4.0f, 16.0f, 6.0f};
    sweeps.m_vChest = {4.0f, 22.0f, 4.0f};
    sweeps.m_vHead = {-6.0f, 44.0f, 0};
    sweeps.m_LeftArm = {{-8.0f, 0, 92.0f}, 4.0f};
    sweeps.m_RightArm = {{10.0f, 0, 60.0f}, 40.0f};
    sweeps.m_LeftLeg = {{0.34f, 0, 0.04f}};
    sweeps.m_RightLeg = {{0.08f, 0, -0.04f}, 30.0f};
    const auto aside = [](const Stance& a_rStance) { return Turned(a_rStance, 78.0f); };
    const std::vector<Key> aBegin = {{0.0f, crosses}, {0.3f, crosses}, {0.55f, sweeps}, {0.8f, sweeps}, {1.0f, sweeps}};
    const std::vector<Key> aOn = {{0.0f, sweeps}, {0.4f, sweeps}, {1.0f, k_Guards}};
    const std::vector<Key> aFinish = {{0.0f, aside(k_RaisesBoth)},
                                      {0.26f, aside(k_RaisesBoth)},
                                      {0.48f, aside(k_SlamsBoth)},
                                      {0.76f, aside(k_SlamsBoth)},
                                      {1.0f, k_Guards}};
    for (const auto& [clip, seconds, pKeys] :
         {std::tuple{45u, 0.35f, &aBegin}, std::tuple{46u, 0.3f, &aOn}, std::tuple{47u, 0.45f, &aFinish}})
    {
        a_rClips[clip] = Move(seconds, *pKeys);
        a_rClips[clip + 3] = Move(seconds, Mirror(*pKeys));
    }
}

void AddAirStrikes(HeroClips& a_rClips)
{
    a_rClips[39] = Move(0.5f,
                        [](f32 a_fPhase)
                        {
                            Stance stance = k_Dives;
                            stance.m_LeftLeg.m_vFoot.z += 0.05f * Sine(a_fPhase);
                            stance.m_RightLeg.m_vFoot.z -= 0.05f * Sine(a_fPhase);
                            return stance;
                        });
    Stance rolls = k_SlamsBoth;
    rolls.m_vWhole = {200.0f, 0, 0};
    rolls.m_vMove = {0, -0.26f, 0};
    rolls.m_vChest.x = 58.0f;
    rolls.m_vHead.x = 36.0f;
    rolls.m_LeftLeg.m_vFoot = rolls.m_RightLeg.m_vFoot = {0.03f, 0.36f, 0.16f};
    Stance squats = k_SlamsBoth;
    squats.m_vWhole = {360.0f, 0, 0};
    Stance stands = k_Stands;
    stands.m_vWhole = {360.0f, 0, 0};
    a_rClips[40] = Move(0.5f, {{0.0f, k_Dives}, {0.35f, rolls}, {0.65f, squats}, {1.0f, stands}});

    // Down with the left foot first, and the left hand beside it.
    Stance heel = k_Guards;
    heel.m_vWhole = {-38.0f, 0, 0};
    heel.m_vPelvis = {0, 14.0f, 0};
    heel.m_vHead = {24.0f, -10.0f, 0};
    heel.m_LeftArm = {{-74.0f, 0, 6.0f}, 8.0f};
    heel.m_RightArm = {{30.0f, 0, 60.0f}, 40.0f};
    heel.m_LeftLeg = {{0.02f, 0.34f, 0.56f}, -20.0f};
    heel.m_RightLeg = {{0.04f, 0.36f, 0.04f}, 40.0f};
    Stance thrown = k_Guards;
    thrown.m_vWhole = {-44.0f, 0, 0};
    thrown.m_LeftArm = thrown.m_RightArm = {{-100.0f, 0, 30.0f}, 20.0f};
    a_rClips[41] = Move(0.25f, {{0.0f, k_Guards}, {0.3f, InAir(k_Guards)}, {1.0f, heel}});
    a_rClips[42] = Move(0.3f, {{0.0f, heel}, {1.0f, k_SlamsBoth}});
    a_rClips[43] = Move(0.4f, {{0.0f, heel}, {0.3f, thrown}, {1.0f, k_Guards}});

    // With the left fist.
    const Stance draws = InAir(Mirror(k_WindsUp)), hits = InAir(Mirror(k_Hits));
    a_rClips[44] = Move(0.4f, {{0.0f, draws}, {0.2f, draws}, {0.42f, hits}, {0.72f, hits}, {1.0f, InAir(k_Guards)}});
    Stance kicks = InAir(k_WindsUp);
    kicks.m_vWhole = {-30.0f, 0, 0};
    kicks.m_RightArm = {{-96.0f, 0, 20.0f}, 4.0f};
    kicks.m_RightLeg = {{0, 0.56f, 0.6f}, -20.0f};
    a_rClips[51] = Move(0.34f, {{0.0f, draws}, {0.2f, draws}, {0.45f, kicks}, {1.0f, kicks}});
    Stance cheers = InAir(k_RaisesBoth);
    cheers.m_LeftArm = cheers.m_RightArm = {{-160.0f, 0, 34.0f}, 10.0f};
    a_rClips[52] = Move(0.5f, {{0.0f, InAir(k_Guards)}, {0.4f, cheers}, {1.0f, cheers}});
    a_rClips[92] = Move(0.4f,
                        [](f32 a_fPhase)
                        {
                            Stance stance = k_Holds;
                            stance.m_vPelvis.z = 12.0f * Sine(a_fPhase);
                            stance.m_LeftLeg.m_vFoot = {0.1f, 0.3f, 0.2f + 0.06f * Sine(a_fPhase)};
                            stance.m_RightLeg.m_vFoot = {0.1f, 0.3f, 0.2f - 0.06f * Sine(a_fPhase)};
                            return stance;
                        });
}

// With somebody in his hands.
void AddHolding(HeroClips& a_rClips)
{
    Stance reaches = k_Hits;
    reaches.m_LeftArm = reaches.m_RightArm;
    reaches.m_vChest.y = reaches.m_vPelvis.y = reaches.m_vHead.y = 0.0f;
    Stance swings = Turned(k_Holds, -60.0f);
    swings.m_vHips.y = -0.2f;
    Stance lets = k_Hits;
    lets.m_LeftArm = {{-100.0f, 0, 10.0f}, 4.0f};
    a_rClips[56] = Move(0.3f, {{0.0f, k_Guards}, {0.45f, reaches}, {1.0f, k_Holds}});
    a_rClips[57] = Move(1.2f,
                        [](f32 a_fPhase)
                        {
                            Stance stance = k_Holds;
                            stance.m_vHips = {0.025f * Sine(a_fPhase), -0.09f, 0.02f * Cosine(2.0f * a_fPhase)};
                            return stance;
                        });
    a_rClips[58] = MakeLoadedWalk(k_Holds, 0.6f);
    a_rClips[59] = Move(0.45f, {{0.0f, k_Holds}, {0.35f, swings}, {0.6f, lets}, {0.75f, lets}, {1.0f, k_Guards}});
    Stance strikes = k_Hits;
    strikes.m_LeftArm = k_Holds.m_LeftArm;
    Stance draws = k_WindsUp;
    draws.m_LeftArm = k_Holds.m_LeftArm;
    a_rClips[60] = Move(
        0.5f, {{0.0f, k_Holds}, {0.12f, draws}, {0.25f, strikes}, {0.5f, draws}, {0.7f, strikes}, {1.0f, k_Holds}});
    Stance stoops = k_SlamsBoth;
    stoops.m_vHips.y = -0.32f;
    a_rClips[61] = Move(0.5f, {{0.0f, k_Holds}, {0.35f, stoops}, {0.8f, k_RaisesBoth}, {1.0f, k_Carries}});

    a_rClips[62] = Move(1.6f,
                        [](f32 a_fPhase)
                        {
                            Stance stance = k_Carries;
                            stance.m_vHips.x = 0.02f * Sine(a_fPhase);
                            stance.m_vHips.y -= 0.012f * Cosine(2.0f * a_fPhase);
                            return stance;
                        });
    a_rClips[63] = MakeLoadedWalk(k_Carries, 0.55f);
    Stance floats = k_Carries;
    floats.m_LeftLeg = {{0.05f, 0.2f, 0.14f}, 10.0f};
    floats.m_RightLeg = {{0.05f, 0.1f, -0.14f}, 40.0f};
    a_rClips[65] = Move(0.55f, {{0.0f, floats}, {0.5f, Mirror(floats)}, {1.0f, floats}});
    a_rClips[66] = Move(0.5f, {{0.0f, k_Carries},
                               {0.25f, Turned(k_Carries, -50.0f)},
                               {0.5f, Turned(k_SlamsBoth, 180.0f)},
                               {1.0f, Turned(k_Carries, 360.0f)}});
    a_rClips[67] = Move(0.35f, {{0.0f, k_SlamsBoth}, {0.4f, floats}, {1.0f, floats}});
    a_rClips[68] = Move(0.4f, {{0.0f, floats}, {0.5f, Mirror(floats)}, {1.0f, floats}});
    a_rClips[69] = Move(0.5f, {{0.0f, k_SlamsBoth}, {0.4f, k_SlamsBoth}, {1.0f, k_Stands}});
}
} // namespace

void AddFightClips(HeroClips& a_rClips)
{
    AddStrikes(a_rClips);
    AddAirStrikes(a_rClips);
    AddHolding(a_rClips);
}

} // namespace figure
