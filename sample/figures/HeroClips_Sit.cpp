#include "sample/figures/HeroMotion.h"

// On a bench. Their feet stay where the hero is, so it stands behind him.

namespace figure
{
namespace
{
constexpr ArmStance k_OnKnee = {{-42.0f, 0, 6.0f}, 34.0f, {0.13f, 0.55f, 0.02f}, 1.0f};

// How far he leans ahead, and towards his left.
Stance Sit(f32 a_fAhead = 0.0f, f32 a_fAside = 0.0f)
{
    return {.m_vHips = {0, -0.29f, -0.36f},
            .m_vPelvis = {2.0f, 0, 0},
            .m_vChest = {4.0f + a_fAhead, 0, -a_fAside},
            .m_vHead = {-4.0f - 0.5f * a_fAhead, 0, 0},
            .m_LeftArm = k_OnKnee,
            .m_RightArm = k_OnKnee,
            .m_LeftLeg = {{0.04f, 0, 0.05f}},
            .m_RightLeg = {{0.04f, 0, 0.0f}}};
}
} // namespace

// The lamp is on his right.
gfx::Clip SitAndLight()
{
    Stance lowers = Sit(24.0f), reaches = Sit(6.0f, -8.0f), flinches = Sit(-6.0f, 5.0f);
    lowers.m_vHips = {0, -0.16f, -0.26f};
    reaches.m_RightArm = {{-70.0f, 0, 50.0f}, 20.0f, {0.47f, 1.02f, -0.06f}, 1.0f};
    reaches.m_vHead = {8.0f, -48.0f, 0};
    flinches.m_RightArm = {{-80.0f, 0, 40.0f}, 60.0f};
    flinches.m_vHead = {-6.0f, -40.0f, 0};
    Stance looks = Sit();
    looks.m_vHead = {-6.0f, -34.0f, 0};
    return Move(2.4f, {{0.0f, k_Stands},
                       {0.1f, lowers},
                       {0.2f, Sit()},
                       {0.36f, reaches},
                       {0.5f, reaches},
                       {0.62f, flinches},
                       {0.85f, looks},
                       {1.0f, looks}});
}

// And on her left.
gfx::Clip SitAndWatch()
{
    Stance lowers = Sit(24.0f), looks = Sit(5.0f, 6.0f), delighted = Sit(-7.0f, 2.0f);
    lowers.m_vHips = {0, -0.16f, -0.26f};
    looks.m_vHead = {6.0f, 44.0f, 0};
    delighted.m_vHead = {-8.0f, 38.0f, 0};
    delighted.m_LeftArm = delighted.m_RightArm = {{-62.0f, 0, -12.0f}, 92.0f, {0.04f, 0.98f, -0.02f}, 1.0f};
    return Move(2.4f, {{0.0f, k_Stands},
                       {0.1f, lowers},
                       {0.2f, Sit()},
                       {0.34f, looks},
                       {0.5f, looks},
                       {0.62f, delighted},
                       {0.85f, delighted},
                       {1.0f, looks}});
}

} // namespace figure
