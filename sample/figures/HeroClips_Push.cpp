#include "authoring/Ease.h"
#include "authoring/PushBlocks.h"
#include "sample/figures/HeroMotion.h"

#include <algorithm>

// At a block as high as his hips. His hands stay on it; the hero moves with it, so his feet go the other way under him.

namespace figure
{
namespace
{
constexpr f32 k_fReach = 0.4f; // metres from him to the block
constexpr f32 k_fHands = 0.82f;

class Block
{
public:
    explicit Block(const Build& a_rBuild) : m_vSize(a_rBuild.m_vSize) {}

    // Leans into it (1) or hangs back from it (-1).
    Stance Hold(f32 a_fLean, f32 a_fUp = 0.0f) const
    {
        const f32 into = std::max(a_fLean, 0.0f), away = std::max(-a_fLean, 0.0f);
        Stance stance = {.m_vHips = {0, -0.08f - 0.12f * into - 0.07f * away, -0.06f - 0.1f * into - 0.13f * away},
                         .m_vPelvis = {12.0f + 22.0f * into - 16.0f * away, 0, 0},
                         .m_vChest = {10.0f + 14.0f * into - 2.0f * away, 0, 0},
                         .m_vHead = {-16.0f - 22.0f * into + 8.0f * away, 0, 0}};
        const ArmStance arm = {
            {-70.0f, 0, 12.0f}, 34.0f, {0.22f / m_vSize.x, (k_fHands + a_fUp) / m_vSize.y, k_fReach / m_vSize.z}, 1.0f};
        stance.m_LeftArm = stance.m_RightArm = arm;
        return stance;
    }

    // The feet keep to the ground while the body goes on by as much as the block, so far along its way. One after the
    // other is lifted and put down ahead.
    void Walk(Stance& a_rStance, f32 a_fPhase, const CKVector2& a_vWay, f32 a_fPairs) const
    {
        const auto place = [&](LegStance& a_rLeg, f32 a_fSign, f32 a_fLifts)
        {
            const f32 step = std::fmod(a_fPhase * a_fPairs - a_fLifts + 2.0f, 1.0f);
            const f32 length = 1.0f / a_fPairs; // of a cell
            const f32 began = a_fPhase - step / a_fPairs;
            const f32 gone = GetPushed(a_fPhase) - GetPushed(began); // since it was lifted
            const f32 ahead = length * Ease(0.0f, 0.5f, step) - gone - 0.25f * length;
            const f32 lift = step < 0.5f ? 0.07f * Sine(step) : 0.0f;
            a_rLeg.m_vFoot.x += a_fSign * a_vWay.x * ahead / m_vSize.x;
            a_rLeg.m_vFoot.z += a_vWay.y * ahead / m_vSize.z;
            a_rLeg.m_vFoot.y += lift;
            a_rLeg.m_fRoll = 20.0f * std::max(-ahead * a_vWay.y, 0.0f) / length + 60.0f * lift;
        };
        place(a_rStance.m_LeftLeg, 1.0f, 0.0f);
        place(a_rStance.m_RightLeg, -1.0f, 0.5f);
    }

    const CKVector3 m_vSize;
};

// From side to side with every step.
void Sway(Stance& a_rStance, f32 a_fPhase, f32 a_fAmount)
{
    a_rStance.m_vHips.x += 0.03f * a_fAmount * Sine(a_fPhase);
    a_rStance.m_vHips.y += 0.02f * a_fAmount * Cosine(2.0f * a_fPhase);
    a_rStance.m_vPelvis.y += 6.0f * a_fAmount * Cosine(a_fPhase);
    a_rStance.m_vChest.y -= 5.0f * a_fAmount * Cosine(a_fPhase);
    a_rStance.m_vHead.z += 3.0f * a_fAmount * Sine(a_fPhase - 0.1f);
}

// Ahead, back, to his left, to his right.
struct Way
{
    CKVector2 m_vStep;
    f32 m_fLean;
    f32 m_fPairs; // of steps for a cell
};
constexpr Way k_aWays[] = {{{0, 1}, 1.0f, 1.0f}, {{0, -1}, -0.9f, 1.0f}, {{1, 0}, 0.3f, 2.0f}, {{-1, 0}, 0.3f, 2.0f}};

gfx::Clip MakeMove(const Block& a_rBlock, const Way& a_rWay)
{
    return Move(k_fPushSeconds,
                [&](f32 a_fPhase)
                {
                    Stance stance = a_rBlock.Hold(a_rWay.m_fLean + 0.12f * Cosine(2.0f * a_fPhase));
                    a_rBlock.Walk(stance, a_fPhase, a_rWay.m_vStep, a_rWay.m_fPairs);
                    Sway(stance, a_fPhase, 1.0f);
                    stance.m_vChest.z -= 9.0f * a_rWay.m_vStep.x;
                    stance.m_vHead.y += 16.0f * a_rWay.m_vStep.x;
                    return stance;
                });
}

// His feet slip: it doesn't move.
gfx::Clip MakeVainMove(const Block& a_rBlock, const Way& a_rWay, f32 a_fForce, f32 a_fSeconds = k_fPushSeconds)
{
    return Move(a_fSeconds,
                [&](f32 a_fPhase)
                {
                    const f32 effort = Sine(0.5f * a_fPhase);
                    Stance stance = a_rBlock.Hold(a_rWay.m_fLean * (0.7f + a_fForce * effort));
                    const auto slip = [&](LegStance& a_rLeg, f32 a_fSign, f32 a_fLater)
                    {
                        const f32 back = 0.14f * std::max(Sine(a_fPhase - a_fLater), 0.0f);
                        a_rLeg.m_vFoot.x -= a_fSign * a_rWay.m_vStep.x * back;
                        a_rLeg.m_vFoot.z -= a_rWay.m_vStep.y * (0.16f + back);
                        a_rLeg.m_fRoll = 26.0f * std::max(a_rWay.m_vStep.y, 0.0f);
                    };
                    slip(stance.m_LeftLeg, 1.0f, 0.0f);
                    slip(stance.m_RightLeg, -1.0f, 0.5f);
                    Sway(stance, 2.0f * a_fPhase, 0.7f);
                    stance.m_vChest.z -= 12.0f * a_rWay.m_vStep.x * effort;
                    stance.m_vHead.x += 14.0f * effort;
                    stance.m_vHead.y += 5.0f * Sine(5.0f * a_fPhase) * effort; // with all his might
                    return stance;
                });
}

// One shove, and it goes on without him.
gfx::Clip MakeHeave(const Block& a_rBlock, const Way& a_rWay)
{
    const Stance holds = a_rBlock.Hold(0.0f);
    Stance gathers = a_rBlock.Hold(-0.35f * a_rWay.m_fLean);
    gathers.m_LeftLeg.m_vFoot.z = 0.12f;
    gathers.m_RightLeg.m_vFoot.z = -0.2f;
    Stance heaves = a_rBlock.Hold(1.5f * a_rWay.m_fLean);
    heaves.m_LeftLeg.m_vFoot.z = 0.14f;
    heaves.m_RightLeg = {{0.02f, 0, -0.42f}, 34.0f};
    heaves.m_vChest.z = -18.0f * a_rWay.m_vStep.x;
    Stance stands;
    stands.m_vChest = {14.0f, 0, 0};
    stands.m_vHips.y = -0.05f;
    if (a_rWay.m_vStep.y < 0.0f) // he goes with it
        stands = holds;
    return Move(k_fPushSeconds, {{0.0f, holds}, {0.16f, gathers}, {0.55f, heaves}, {1.0f, stands}});
}

// Down to its foot, and up over his head. Whoever is behind it takes a step with each foot, to where it stood.
gfx::Clip MakeLift(const Block& a_rBlock, f32 a_fSeconds, f32 a_fTurn)
{
    return Move(a_fSeconds,
                [&](f32 a_fPhase)
                {
                    const f32 up = Ease(0.0f, 0.55f, a_fPhase), rests = Ease(0.9f, 1.0f, a_fPhase);
                    Stance stance = a_rBlock.Hold(0.35f - 0.5f * up, -0.5f + 1.3f * up - 0.5f * rests);
                    stance.m_vHips.y -= 0.16f * (1.0f - up);
                    stance.m_vHead.x -= 20.0f * up;
                    stance.m_vChest.y = a_fTurn * Ease(0.5f, 0.9f, a_fPhase);
                    stance.m_LeftLeg.m_vFoot.z += 0.12f;
                    stance.m_RightLeg.m_vFoot.z -= 0.14f;
                    const auto step = [&](LegStance& a_rLeg, f32 a_fFrom, f32 a_fTo)
                    {
                        const f32 gone = Ease(a_fFrom, a_fTo, a_fPhase);
                        a_rLeg.m_vFoot.z += (gone - Ease(0.5f, 0.9f, a_fPhase)) / a_rBlock.m_vSize.z;
                        a_rLeg.m_vFoot.y += 0.4f * gone * (1.0f - gone);
                    };
                    if (a_fTurn == 0.0f)
                    {
                        step(stance.m_RightLeg, 0.48f, 0.72f);
                        step(stance.m_LeftLeg, 0.68f, 0.92f);
                    }
                    Sway(stance, 2.0f * a_fPhase, 0.8f);
                    return stance;
                });
}
} // namespace

PushClips MovePushing(const Build& a_rBuild)
{
    using Group = CKGrpPushStack;
    const Block block(a_rBuild);
    PushClips clips;
    clips[Group::k_HoldClip] = clips[Group::k_HoldFleeingClip] =
        Move(1.8f,
             [&](f32 a_fPhase)
             {
                 Stance stance = block.Hold(0.12f + 0.05f * Sine(a_fPhase));
                 Sway(stance, a_fPhase, 0.25f);
                 stance.m_vHead.y = 5.0f * Sine(a_fPhase - 0.2f);
                 return stance;
             });
    constexpr f32 k_fLoadRocks = 0.5f; // with each cell; then he pulls on
    for (u32 i = 0; i < std::size(k_aWays); ++i)
    {
        const Way& rWay = k_aWays[i];
        clips[Group::k_MoveClip + i] = MakeMove(block, rWay);
        clips[Group::k_BlockedClip + i] = MakeVainMove(block, rWay, 0.25f);
        clips[Group::k_StrainClip + i] = MakeVainMove(block, rWay, 0.6f);
        clips[Group::k_HeaveClip + i] = MakeHeave(block, rWay);
        clips[Group::k_BlockedHeaveClip + i] = MakeVainMove(block, rWay, 0.45f, k_fLoadRocks);
    }
    for (u32 i = 0; i < 2; ++i)
        clips[Group::k_AsideAloneClip + i] = MakeHeave(block, k_aWays[2 + i]);
    for (u32 i = 0; i < 6; ++i) // ahead; from either side, for one block and for two
        clips[Group::k_TeamClip + i] = MakeLift(block, i % 2 == 0 ? 1.2f : 1.6f,
                                                i < 2        ? 0.0f
                                                : i % 2 == 0 ? 24.0f
                                                             : -24.0f);

    // He leans on it, and waves for help.
    clips[Group::k_BraceClip] =
        Move(1.2f,
             [&](f32 a_fPhase)
             {
                 Stance stance = block.Hold(0.1f);
                 stance.m_vPelvis.y = 14.0f;
                 stance.m_vChest.y = 12.0f;
                 stance.m_vHead = {-10.0f, 24.0f, 0};
                 stance.m_LeftArm = {
                     {-150.0f + 8.0f * Cosine(2.0f * a_fPhase), 0, -14.0f + 24.0f * Sine(2.0f * a_fPhase)}, 24.0f};
                 return stance;
             });
    // After one that runs away, until it stops and he gets his breath back.
    constexpr f32 k_fRuns = 5.0f;
    for (u32 i = 0; i < 4; ++i)
        clips[Group::k_ChaseClip + i] = RunHoldingOn(k_fRuns, block.Hold(0.0f).m_LeftArm.m_vGrip, a_rBuild);
    Stance bumps = block.Hold(1.3f);
    bumps.m_LeftLeg.m_vFoot.z = 0.16f;
    bumps.m_RightLeg = {{0.02f, 0, -0.4f}, 34.0f};
    Stance pants = block.Hold(0.5f);
    pants.m_vHead.x += 26.0f;
    pants.m_RightLeg.m_vFoot.z = -0.12f;
    Stance breathes = block.Hold(0.2f);
    clips[Group::k_RecoverClip] =
        Move(1.3f, {{0.0f, bumps}, {0.2f, bumps}, {0.4f, pants}, {0.6f, breathes}, {0.8f, pants}, {1.0f, breathes}});
    // Shakes his head.
    Stance no = {.m_vHips = {0, -0.02f, 0}, .m_vChest = {4.0f, 0, 0}};
    no.m_LeftArm = no.m_RightArm = {{-24.0f, 0, 34.0f}, 60.0f};
    Stance left = no, right = no;
    left.m_vHead = {4.0f, 26.0f, 0};
    right.m_vHead = {4.0f, -26.0f, 0};
    clips[Group::k_RefuseClip] =
        Move(0.9f, {{0.0f, k_Stands}, {0.2f, left}, {0.4f, right}, {0.6f, left}, {0.8f, right}, {1.0f, k_Stands}});
    return clips;
}

} // namespace figure
