#include "authoring/Ease.h"
#include "sample/figures/HeroMotion.h"

#include <algorithm>

// At a ledge. His hands stay where they hold; the rest of him hangs from them. A hop and the climbs carry the figure
// from the one place where the hero is to the next one.

namespace figure
{
namespace
{
constexpr f32 k_fHandHeight = 1.45f; // metres, as heroes hang
constexpr f32 k_fToEdge = 0.42f;
constexpr f32 k_fHigher = 1.0f; // the next ledge
constexpr f32 k_fOntoLedge = 0.8f;
constexpr f32 k_fOffLedge = 0.4f;

// Measures of one figure, counted as its stances are.
class Ledge
{
public:
    explicit Ledge(const Build& a_rBuild)
        : m_fHeight(k_fHandHeight / a_rBuild.m_vSize.y)
        , m_fHigher(k_fHigher / a_rBuild.m_vSize.y)
        , m_fOnto(k_fOntoLedge / a_rBuild.m_vSize.z)
        , m_fOff(k_fOffLedge / a_rBuild.m_vSize.z)
        , m_vEdge{0.2f, m_fHeight, k_fToEdge / a_rBuild.m_vSize.z}
    {
    }

    // The legs dangle: to the left (1) or right (-1), and away from the wall.
    Stance Hang(f32 a_fSide = 0.0f, f32 a_fAway = 0.0f) const
    {
        const f32 up = m_fHeight - k_fHandHeight;
        Stance stance = {.m_vHips = {0.05f * a_fSide, -0.07f + up, 0.1f - 0.05f * a_fAway},
                         .m_vPelvis = {-4.0f - 14.0f * a_fAway, 0, 5.0f * a_fSide},
                         .m_vChest = {8.0f + 6.0f * a_fAway, 0, -5.0f * a_fSide},
                         .m_vHead = {-20.0f, 0, 0},
                         .m_LeftArm = {{-130.0f, 0, -44.0f}, 30.0f, m_vEdge, 1.0f},
                         .m_RightArm = {{-130.0f, 0, -44.0f}, 30.0f, m_vEdge, 1.0f},
                         .m_LeftLeg = {{0.03f, 0.06f + up, 0.07f - 0.1f * a_fAway}, 24.0f},
                         .m_RightLeg = {{0.03f, -0.08f + up, 0.01f - 0.14f * a_fAway}, 40.0f}};
        stance.m_LeftLeg.m_vFoot.x += 0.1f * a_fSide;
        stance.m_RightLeg.m_vFoot.x -= 0.1f * a_fSide;
        return stance;
    }

    const f32 m_fHeight;
    const f32 m_fHigher;
    const f32 m_fOnto;
    const f32 m_fOff;
    const CKVector3 m_vEdge;
};

void SetGrips(Stance& a_rStance, const CKVector3& a_vGrip, f32 a_fHold)
{
    for (ArmStance* pArm : {&a_rStance.m_LeftArm, &a_rStance.m_RightArm})
    {
        pArm->m_vGrip = a_vGrip;
        pArm->m_fHold = a_fHold;
    }
}

// A hand holds for half the time, while he moves past it, and reaches ahead in the other half.
gfx::Clip MakeShuffle(const Ledge& a_rLedge, f32 a_fWay)
{
    constexpr f32 k_fReach = 0.17f;
    return Move(0.7f,
                [&](f32 a_fPhase)
                {
                    Stance stance = a_rLedge.Hang(0.7f * a_fWay * Sine(a_fPhase - 0.1f), 0.1f);
                    const auto moveHand = [&](ArmStance& a_rArm, f32 a_fSign, f32 a_fLands)
                    {
                        const f32 phase = std::fmod(a_fPhase - a_fLands + 1.0f, 1.0f);
                        const f32 ahead = phase < 0.5f ? 1.0f - 4.0f * phase : 2.0f * Ease(0.5f, 1.0f, phase) - 1.0f;
                        a_rArm.m_vGrip.x += a_fSign * a_fWay * k_fReach * ahead;
                        a_rArm.m_vGrip.y += 0.07f * std::max(0.0f, -Sine(phase));
                    };
                    moveHand(stance.m_LeftArm, 1.0f, a_fWay > 0.0f ? 0.25f : 0.75f);
                    moveHand(stance.m_RightArm, -1.0f, a_fWay > 0.0f ? 0.75f : 0.25f);
                    return stance;
                });
}

// To the left; the other way is the same in a mirror.
void AddSideways(HeroClips& a_rClips, const Ledge& a_rLedge)
{
    const Stance hangs = a_rLedge.Hang();
    const auto add = [&](u32 a_ui32Clip, f32 a_fSeconds, const std::vector<Key>& a_aKeys)
    {
        a_rClips[a_ui32Clip] = Move(a_fSeconds, a_aKeys);
        a_rClips[a_ui32Clip + 1] = Move(a_fSeconds, Mirror(a_aKeys));
    };
    a_rClips[75] = MakeShuffle(a_rLedge, 1.0f);
    a_rClips[76] = MakeShuffle(a_rLedge, -1.0f);
    add(77, 0.2f, {{0.0f, a_rLedge.Hang(0.6f, 0.1f)}, {0.5f, a_rLedge.Hang(-0.5f)}, {1.0f, hangs}});

    // Swings his legs the other way, and throws himself after his hand.
    Stance throws = a_rLedge.Hang(1.4f, 0.4f);
    throws.m_vHips.y += 0.08f;
    throws.m_LeftArm.m_vGrip = a_rLedge.m_vEdge + CKVector3{0.22f, 0.06f, 0};
    throws.m_RightArm.m_fHold = 0.3f;
    throws.m_vHead.y = 30.0f;
    Stance catches = a_rLedge.Hang(-1.3f, 0.5f);
    catches.m_vHips.y -= 0.05f;
    add(79, 0.5f, {{0.0f, hangs}, {0.2f, a_rLedge.Hang(-1.2f, 0.2f)}, {0.5f, throws}, {0.8f, catches}, {1.0f, hangs}});
    add(81, 0.2f, {{0.0f, hangs}, {1.0f, a_rLedge.Hang(0.6f, 0.1f)}});

    // Round a corner he looks first, and feels for the other side.
    Stance feels = a_rLedge.Hang(0.9f, 0.6f);
    feels.m_vHead.y = 44.0f;
    feels.m_vChest.y = 16.0f;
    feels.m_LeftArm.m_vGrip = a_rLedge.m_vEdge + CKVector3{0.16f, 0.04f, 0.05f};
    Stance follows = a_rLedge.Hang(-0.9f, 0.5f);
    follows.m_vChest.y = -12.0f;
    follows.m_RightArm.m_vGrip = a_rLedge.m_vEdge + CKVector3{0.1f, 0.06f, -0.04f};
    add(83, 0.6f, {{0.0f, hangs}, {0.3f, feels}, {0.7f, follows}, {1.0f, hangs}});
    Stance turns = a_rLedge.Hang(0.6f, 0.9f);
    turns.m_vHead.y = 36.0f;
    turns.m_LeftArm.m_vGrip = a_rLedge.m_vEdge + CKVector3{0.06f, 0.04f, -0.12f};
    add(85, 0.4f, {{0.0f, hangs}, {0.45f, turns}, {1.0f, hangs}});
}

void AddUpwards(HeroClips& a_rClips, const Ledge& a_rLedge)
{
    const Stance hangs = a_rLedge.Hang();
    // There is no room up there. He looks, pulls himself up and sinks back.
    Stance pulls = a_rLedge.Hang(0.0f, 0.3f);
    pulls.m_vHips.y += 0.2f;
    pulls.m_vHips.z -= 0.04f;
    pulls.m_vHead.x = -34.0f;
    pulls.m_LeftLeg.m_vFoot.y += 0.22f;
    pulls.m_RightLeg.m_vFoot.y += 0.2f;
    Stance feels = pulls;
    feels.m_RightArm.m_vGrip = a_rLedge.m_vEdge + CKVector3{0, 0.2f, -0.03f};
    feels.m_vHead.y = -12.0f;
    a_rClips[87] = Move(1.0f, {{0.0f, hangs}, {0.26f, pulls}, {0.5f, feels}, {0.72f, pulls}, {1.0f, hangs}});

    Stance sinks = a_rLedge.Hang(0.0f, 0.3f);
    sinks.m_vHips.y -= 0.05f;
    Stance flies = pulls;
    flies.m_vMove.y = a_rLedge.m_fHigher * 0.62f;
    flies.m_LeftLeg = {{0.03f, 0.03f, 0}, 46.0f};
    flies.m_RightLeg = {{0.03f, 0.2f, 0.12f}, 20.0f};
    SetGrips(flies, a_rLedge.m_vEdge + CKVector3{0, a_rLedge.m_fHigher, 0}, 0.5f);
    Stance arrives = a_rLedge.Hang(0.0f, 0.9f);
    arrives.m_vMove.y = a_rLedge.m_fHigher;
    SetGrips(arrives, a_rLedge.m_vEdge + CKVector3{0, a_rLedge.m_fHigher, 0}, 1.0f);
    a_rClips[88] = Move(0.45f, {{0.0f, hangs}, {0.2f, sinks}, {0.42f, pulls}, {0.74f, flies}, {1.0f, arrives}});
}

// Here the edge is behind the place where he will stand.
void AddClimbUp(HeroClips& a_rClips, const Ledge& a_rLedge)
{
    const CKVector3 vEdge = a_rLedge.m_vEdge + CKVector3{0, -a_rLedge.m_fHeight, -a_rLedge.m_fOnto};
    const auto at = [&](Stance a_Stance, f32 a_fUp, f32 a_fAhead, f32 a_fHold)
    {
        a_Stance.m_vMove = {0, a_fUp, a_fAhead};
        SetGrips(a_Stance, vEdge, a_fHold);
        return a_Stance;
    };
    const Stance hangs = at(a_rLedge.Hang(), -a_rLedge.m_fHeight, -a_rLedge.m_fOnto, 1.0f);
    Stance sinks = at(a_rLedge.Hang(0.0f, 0.4f), -a_rLedge.m_fHeight - 0.04f, -a_rLedge.m_fOnto, 1.0f);
    const Stance leans = at({.m_vPelvis = {16.0f, 0, 0},
                             .m_vChest = {26.0f, 0, 0},
                             .m_vHead = {-34.0f, 0, 0},
                             .m_LeftArm = {{10.0f, 0, 40.0f}, 60.0f},
                             .m_RightArm = {{10.0f, 0, 40.0f}, 60.0f},
                             .m_LeftLeg = {{0.05f, 0.26f, 0.1f}, 10.0f},
                             .m_RightLeg = {{0.03f, 0.04f, -0.08f}, 30.0f}},
                            -0.78f, -0.62f, 1.0f);
    const Stance kneels = at({.m_vHips = {0.02f, -0.04f, 0},
                              .m_vPelvis = {34.0f, 0, 6.0f},
                              .m_vChest = {24.0f, 0, -6.0f},
                              .m_vHead = {-40.0f, 0, 0},
                              .m_LeftArm = {{-20.0f, 0, 20.0f}, 20.0f},
                              .m_RightArm = {{-14.0f, 0, 24.0f}, 14.0f},
                              .m_LeftLeg = {{0.05f, 0.42f, 0.2f}, 8.0f},
                              .m_RightLeg = {{0.03f, 0.34f, -0.3f}, 60.0f}}, // clear of the edge
                             -0.42f, -0.36f, 0.7f);
    const Stance crouches = at({.m_vHips = {0, -0.26f, -0.02f},
                                .m_vPelvis = {30.0f, 0, 0},
                                .m_vChest = {14.0f, 0, 0},
                                .m_vHead = {-26.0f, 0, 0},
                                .m_LeftArm = {{-34.0f, 0, 18.0f}, 24.0f},
                                .m_RightArm = {{-20.0f, 0, 22.0f}, 30.0f},
                                .m_LeftLeg = {{0.03f, 0, 0.1f}},
                                .m_RightLeg = {{0.03f, 0.02f, -0.16f}, 30.0f}},
                               0.0f, -0.06f, 0.0f);
    a_rClips[89] = Move(
        0.7f, {{0.0f, hangs}, {0.12f, sinks}, {0.42f, leans}, {0.6f, kneels}, {0.78f, crouches}, {1.0f, k_Stands}});
}

// Begins with his face to the drop, and ends below the edge, with his face to the wall.
void AddClimbDown(HeroClips& a_rClips, const Ledge& a_rLedge)
{
    const CKVector3 vEdge = {-a_rLedge.m_vEdge.x, 0, a_rLedge.m_fOff - a_rLedge.m_vEdge.z};
    Stance turns = {.m_vMove = {0, -0.02f, 0},
                    .m_vWhole = {0, 95.0f, 0},
                    .m_vHips = {0, -0.26f, 0},
                    .m_vPelvis = {24.0f, 0, 0},
                    .m_vChest = {20.0f, 10.0f, 0},
                    .m_LeftArm = {{-40.0f, 0, 24.0f}, 20.0f},
                    .m_RightArm = {{10.0f, 0, 30.0f}, 30.0f}};
    SetGrips(turns, vEdge, 0.0f);
    Stance lowers = {.m_vMove = {0, -0.6f, 0.2f},
                     .m_vWhole = {0, 180.0f, 0},
                     .m_vPelvis = {22.0f, 0, 0},
                     .m_vChest = {24.0f, 0, 0},
                     .m_vHead = {-20.0f, 16.0f, 0},
                     .m_LeftArm = {{-30.0f, 0, 40.0f}, 60.0f},
                     .m_RightArm = {{-30.0f, 0, 40.0f}, 60.0f},
                     .m_LeftLeg = {{0.03f, 0.2f, 0.06f}, 20.0f},
                     .m_RightLeg = {{0.03f, 0.02f, -0.1f}, 30.0f}};
    SetGrips(lowers, vEdge, 1.0f);
    const auto hang = [&](f32 a_fAway, f32 a_fLower)
    {
        Stance stance = a_rLedge.Hang(0.0f, a_fAway);
        stance.m_vMove = {0, -a_rLedge.m_fHeight - a_fLower, a_rLedge.m_fOff};
        stance.m_vWhole = {0, 180.0f, 0};
        SetGrips(stance, vEdge, 1.0f);
        return stance;
    };
    Stance begins = k_Stands;
    SetGrips(begins, vEdge, 0.0f);
    a_rClips[90] = Move(
        0.7f, {{0.0f, begins}, {0.3f, turns}, {0.58f, lowers}, {0.84f, hang(0.5f, 0.05f)}, {1.0f, hang(0.0f, 0.0f)}});
}
} // namespace

void AddLedgeClips(HeroClips& a_rClips, const Build& a_rBuild)
{
    const Ledge ledge(a_rBuild);
    // His weight arrives after his hands.
    Stance drops = ledge.Hang(0.0f, 0.9f);
    Stance swings = ledge.Hang(0.0f, -0.5f);
    drops.m_vHips.y -= 0.04f;
    a_rClips[73] = Move(0.25f, {{0.0f, ledge.Hang(0.0f, 0.9f)}, {0.3f, drops}, {0.7f, swings}, {1.0f, ledge.Hang()}});
    a_rClips[74] = Move(2.4f,
                        [&](f32 a_fPhase)
                        {
                            Stance stance = ledge.Hang(0.22f * Sine(a_fPhase), 0.12f - 0.12f * Cosine(2.0f * a_fPhase));
                            stance.m_vHead.y = 10.0f * Sine(a_fPhase - 0.15f);
                            return stance;
                        });
    AddSideways(a_rClips, ledge);
    AddUpwards(a_rClips, ledge);
    AddClimbUp(a_rClips, ledge);
    AddClimbDown(a_rClips, ledge);
}

} // namespace figure
