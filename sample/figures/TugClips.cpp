#include "sample/figures/ContestClips.h"

// At the rope. The left hand is ahead; the right one holds it closer to his body.

namespace figure
{
namespace
{
constexpr f32 k_fRope = 0.94f; // above the ground

struct Pull
{
    f32 m_fBack = 0.0f; // degrees that he leans
    f32 m_fGive = 0.0f; // metres that the rope is away from where it rests
    f32 m_fHips = 0.0f; // metres that they are back
    f32 m_fLow = 0.05f;
    f32 m_fStep = 0.0f; // of the foot ahead, upwards
};

Stance Hold(const Pull& a_rPull)
{
    return {.m_vHips = {0, -a_rPull.m_fLow, -a_rPull.m_fHips},
            .m_vPelvis = {-0.55f * a_rPull.m_fBack, -14.0f, 0},
            .m_vChest = {-0.45f * a_rPull.m_fBack, -10.0f, 0},
            .m_vHead = {0.6f * a_rPull.m_fBack, 22.0f, 0},
            .m_LeftArm = {{-70.0f, 0, 0}, 30.0f, {0.0f, k_fRope, 0.4f + a_rPull.m_fGive}, 1.0f},
            .m_RightArm = {{-40.0f, 0, 10.0f}, 80.0f, {0.0f, k_fRope - 0.02f, 0.13f + a_rPull.m_fGive}, 1.0f},
            .m_LeftLeg = {{0.03f, a_rPull.m_fStep, 0.24f}, -8.0f},
            .m_RightLeg = {{0.06f, 0, -0.14f}, 6.0f}};
}

// Waist-deep, the rope still in one hand.
Stance Stand(f32 a_fArm)
{
    return {.m_vMove = {0, -0.62f, 0.5f},
            .m_vChest = {8.0f, 0, 0},
            .m_vHead = {16.0f, 0.3f * a_fArm, 0},
            .m_LeftArm = {{-40.0f, 0, a_fArm}, 70.0f},
            .m_RightArm = {{-34.0f, 0, 8.0f}, 20.0f}};
}
} // namespace

ContestClips MakeTugClips()
{
    const Stance rests = Hold({.m_fBack = 6.0f});
    const Stance breathes = Hold({.m_fBack = 9.0f, .m_fHips = 0.02f, .m_fLow = 0.07f});
    const Stance gathers = Hold({.m_fBack = 12.0f, .m_fGive = 0.04f, .m_fHips = 0.08f, .m_fLow = 0.1f});
    const Stance heaves = Hold({.m_fBack = 34.0f, .m_fGive = -0.06f, .m_fHips = 0.24f, .m_fLow = 0.2f});
    const Stance slips =
        Hold({.m_fBack = -16.0f, .m_fGive = 0.08f, .m_fHips = -0.04f, .m_fLow = 0.08f, .m_fStep = 0.12f});
    const Stance digsIn = Hold({.m_fBack = 18.0f, .m_fGive = 0.05f, .m_fHips = 0.18f, .m_fLow = 0.24f});

    Stance falls = slips;
    falls.m_vMove = {0, 0.1f, 0.26f};
    falls.m_vWhole = {38.0f, 0, 0};
    falls.m_LeftArm = {{-150.0f, 0, 30.0f}, 10.0f};
    falls.m_RightArm = {{-130.0f, 0, 40.0f}, 20.0f};
    falls.m_LeftLeg = {{0.04f, 0.1f, 0.0f}, 30.0f};
    Stance dips = Stand(60.0f);
    dips.m_vMove.y = -0.95f;
    Stance jumps = {.m_vMove = {0, 0.24f, -0.1f},
                    .m_vChest = {-12.0f, 0, 0},
                    .m_vHead = {-10.0f, 0, 0},
                    .m_LeftArm = {{-172.0f, 0, 18.0f}, 10.0f},
                    .m_RightArm = {{-24.0f, 0, 20.0f}, 30.0f},
                    .m_LeftLeg = {{0.06f, 0.22f, -0.12f}, 40.0f},
                    .m_RightLeg = {{0.06f, 0.26f, 0.04f}, 30.0f}};
    Stance lands = jumps;
    lands.m_vMove = {0, 0, -0.1f};
    lands.m_vHips = {0, -0.1f, 0};
    lands.m_LeftLeg = {{0.06f, 0, 0.02f}};
    lands.m_RightLeg = {{0.06f, 0, -0.02f}};

    const std::pair<f32, std::vector<Key>> aMoves[] = {
        {2.0f, {{0.0f, rests}, {0.5f, breathes}, {1.0f, rests}}},
        {0.8f, {{0.0f, gathers}, {0.4f, heaves}, {0.6f, heaves}, {1.0f, gathers}}},
        {0.8f, {{0.0f, gathers}, {0.3f, slips}, {0.7f, digsIn}, {1.0f, gathers}}},
        {2.4f,
         {{0.0f, gathers},
          {0.14f, heaves},
          {0.3f, jumps},
          {0.42f, lands},
          {0.56f, jumps},
          {0.68f, lands},
          {0.82f, jumps},
          {1.0f, lands}}},
        {2.4f,
         {{0.0f, slips},
          {0.1f, falls},
          {0.24f, dips},
          {0.4f, Stand(70.0f)},
          {0.7f, Stand(40.0f)},
          {1.0f, Stand(52.0f)}}},
    };
    ContestClips clips;
    for (const auto& [seconds, aKeys] : aMoves)
        clips.push_back(Move(seconds, aKeys));
    for (const auto& [seconds, aKeys] : aMoves) // of who stands on the other side
        clips.push_back(Move(seconds, Mirror(aKeys)));
    return clips;
}

} // namespace figure
