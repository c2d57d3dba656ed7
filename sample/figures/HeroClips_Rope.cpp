#include "sample/figures/HeroMotion.h"

// On a bar that hangs from a rope. His hands stay on it; his feet dangle where the hero is.

namespace figure
{
namespace
{
constexpr f32 k_fBar = 1.9f;    // metres above his feet
constexpr f32 k_fReach = 1.62f; // of hands that are held up

class Rope
{
public:
    explicit Rope(const Build& a_rBuild) : m_vBar{0.17f, k_fBar / a_rBuild.m_vSize.y, 0} {}

    // Legs to the left (1) or right (-1), and ahead; and how far he has pulled himself up.
    Stance Hang(f32 a_fSide = 0.0f, f32 a_fAhead = 0.0f, f32 a_fUp = 0.0f) const
    {
        const f32 up = m_vBar.y - k_fReach + 0.24f * a_fUp;
        const ArmStance arm = {{-165.0f, 0, -20.0f - 26.0f * a_fUp}, 12.0f + 90.0f * a_fUp, m_vBar, 1.0f};
        Stance stance = {.m_vHips = {0.07f * a_fSide, up, 0.05f * a_fAhead},
                         .m_vPelvis = {-12.0f * a_fAhead, 0, 9.0f * a_fSide},
                         .m_vChest = {8.0f * a_fAhead, 0, -9.0f * a_fSide},
                         .m_vHead = {-16.0f - 8.0f * a_fUp, 0, 0},
                         .m_LeftArm = arm,
                         .m_RightArm = arm,
                         .m_LeftLeg = {{0.0f, up + 0.03f, 0.03f + 0.2f * a_fAhead}, 30.0f},
                         .m_RightLeg = {{0.0f, up + 0.09f, -0.06f + 0.2f * a_fAhead}, 44.0f}};
        stance.m_LeftLeg.m_vFoot.x += 0.16f * a_fSide;
        stance.m_RightLeg.m_vFoot.x -= 0.16f * a_fSide;
        return stance;
    }

private:
    const CKVector3 m_vBar;
};
} // namespace

RopeClips MoveOnRope(const Build& a_rBuild)
{
    const Rope rope(a_rBuild);
    // Knees up, and down with all his weight.
    Stance gathers = rope.Hang(-0.7f, 0.5f, 0.9f);
    gathers.m_LeftLeg.m_vFoot.y += 0.24f;
    gathers.m_RightLeg.m_vFoot.y += 0.2f;
    const std::vector<Key> pump = {
        {0.0f, rope.Hang()}, {0.34f, gathers}, {0.62f, rope.Hang(1.0f, -0.6f)}, {1.0f, rope.Hang()}};
    return {Move(0.45f, pump), Move(0.45f, Mirror(pump)),
            Move(2.4f,
                 [&](f32 a_fPhase)
                 {
                     Stance stance = rope.Hang(0.35f * Sine(a_fPhase), 0.25f * Cosine(a_fPhase));
                     stance.m_vHead.y = 12.0f * Sine(a_fPhase - 0.15f);
                     return stance;
                 }),
            Move(0.4f, {{0.0f, rope.Hang(0.0f, -0.9f, 0.3f)},
                        {0.3f, rope.Hang(0.0f, -0.3f)},
                        {0.65f, rope.Hang(0.0f, 1.2f)},
                        {1.0f, rope.Hang()}})};
}

} // namespace figure
