#include "sample/figures/ChaffClips.h"

#include "authoring/Ease.h"
#include "sample/figures/HeroMotion.h"

#include <bit>
#include <cmath>

namespace figure
{
namespace
{
constexpr f32 k_fPost = 0.8f; // from its foot to the hips

// Leans on the foot of his post. Degrees forwards and to his left.
Stance Lean(Stance a_Stance, f32 a_fForwards, f32 a_fLeft = 0.0f)
{
    const f32 forwards = a_fForwards * k_fDegreesToRadians, left = a_fLeft * k_fDegreesToRadians;
    a_Stance.m_vWhole.x += a_fForwards;
    a_Stance.m_vWhole.z -= a_fLeft;
    a_Stance.m_vMove += {k_fPost * std::sin(left), k_fPost * (std::cos(forwards) * std::cos(left) - 1.0f),
                         k_fPost * std::sin(forwards)};
    return a_Stance;
}

Stance Raise(Stance a_Stance, f32 a_fHeight)
{
    a_Stance.m_vMove.y += a_fHeight;
    return a_Stance;
}

Stance Turn(Stance a_Stance, f32 a_fDegrees)
{
    a_Stance.m_vWhole.y += a_fDegrees;
    return a_Stance;
}

// --- How he holds himself, by what he holds

struct Manner
{
    Stance m_Rests;  // with his head askew
    Stance m_Lurks;  // ready to go for somebody
    Stance m_Guards; // behind what he has
};

constexpr Stance k_Scarecrow = {.m_vChest = {2.0f, 0, 0},
                                .m_vHead = {6.0f, 0, 10.0f},
                                .m_LeftArm = {{-12.0f, 0, 74.0f}, 24.0f},
                                .m_RightArm = {{-30.0f, 0, 42.0f}, 66.0f}};
constexpr Stance k_Crouched = {.m_vChest = {20.0f, -12.0f, 0},
                               .m_vHead = {-14.0f, 10.0f, 0},
                               .m_LeftArm = {{-54.0f, 0, 44.0f}, 46.0f},
                               .m_RightArm = {{-48.0f, 0, 30.0f}, 62.0f}};
constexpr Stance k_Hidden = {.m_vChest = {14.0f, 8.0f, 0},
                             .m_vHead = {16.0f, 0, 0},
                             .m_LeftArm = {{-96.0f, 24.0f, 4.0f}, 60.0f},
                             .m_RightArm = {{-92.0f, 24.0f, 4.0f}, 66.0f}};

Manner GetManner(ChaffWeapon a_eWeapon)
{
    Manner manner = {k_Scarecrow, k_Crouched, k_Hidden};
    if (a_eWeapon == ChaffWeapon::Pitchfork) // the lid is before him
        for (Stance* pStance : {&manner.m_Rests, &manner.m_Lurks})
            pStance->m_LeftArm = {{-70.0f, 20.0f, 8.0f}, 50.0f};
    if (a_eWeapon == ChaffWeapon::Flails || a_eWeapon == ChaffWeapon::Fists)
        for (Stance* pStance : {&manner.m_Rests, &manner.m_Lurks})
            pStance->m_LeftArm = pStance->m_RightArm;
    if (a_eWeapon == ChaffWeapon::Rake) // beside his face
        manner.m_Rests.m_RightArm.m_vTurn.z = manner.m_Lurks.m_RightArm.m_vTurn.z = 76.0f;
    if (a_eWeapon == ChaffWeapon::Turnip)
        manner.m_Rests.m_RightArm = {{-46.0f, 0, 20.0f}, 100.0f};
    return manner;
}

// --- Blows. The wind-up is what the player has to see: large, slow, and with a stop at its end.

struct Blow
{
    Stance m_WindsUp;
    Stance m_Strikes;
    Stance m_Follows;
};

constexpr Stance k_OverHead = {.m_vChest = {-24.0f, 0, 0},
                               .m_vHead = {20.0f, 0, 0},
                               .m_LeftArm = {{-120.0f, 0, 40.0f}, 40.0f},
                               .m_RightArm = {{-176.0f, 0, -10.0f}, 12.0f}};
constexpr Stance k_Down = {.m_vChest = {46.0f, 6.0f, 0},
                           .m_vHead = {-34.0f, 0, 0},
                           .m_LeftArm = {{30.0f, 0, 40.0f}, 30.0f},
                           .m_RightArm = {{-76.0f, 0, 0}, 4.0f}};
constexpr Stance k_LetsFly = {.m_vChest = {10.0f, 8.0f, 0},
                              .m_vHead = {-8.0f, 0, 0},
                              .m_LeftArm = {{30.0f, 0, 40.0f}, 30.0f},
                              .m_RightArm = {{-134.0f, 0, 0}, 4.0f}};
constexpr Stance k_DrawnBack = {.m_vChest = {-6.0f, -58.0f, 0},
                                .m_vHead = {0, 52.0f, 0},
                                .m_LeftArm = {{-88.0f, 0, 10.0f}, 10.0f},
                                .m_RightArm = {{52.0f, 0, 38.0f}, 92.0f}};
constexpr Stance k_ThrustOut = {.m_vChest = {24.0f, 48.0f, 0},
                                .m_vHead = {-18.0f, -40.0f, 0},
                                .m_LeftArm = {{36.0f, 0, 40.0f}, 40.0f},
                                .m_RightArm = {{-94.0f, 0, 0}, 2.0f}};
constexpr Stance k_Wide = {.m_vChest = {-8.0f, -84.0f, 0},
                           .m_vHead = {0, 66.0f, 0},
                           .m_LeftArm = {{-60.0f, 0, 20.0f}, 60.0f},
                           .m_RightArm = {{-20.0f, 0, 96.0f}, 6.0f}};
constexpr Stance k_SweptRound = {.m_vChest = {14.0f, 88.0f, 0},
                                 .m_vHead = {-10.0f, -60.0f, 0},
                                 .m_LeftArm = {{20.0f, 0, 60.0f}, 40.0f},
                                 .m_RightArm = {{-78.0f, 0, 30.0f}, 4.0f}};

Stance WithBothArms(Stance a_Stance)
{
    a_Stance.m_LeftArm = a_Stance.m_RightArm;
    return a_Stance;
}

Blow GetBlow(ChaffWeapon a_eWeapon, u32 a_ui32Number)
{
    const Blow chop = {Lean(k_OverHead, -16.0f), Lean(k_Down, 20.0f), Lean(k_Down, 26.0f)};
    const Blow thrust = {Lean(k_DrawnBack, -12.0f), Lean(k_ThrustOut, 24.0f), Lean(k_ThrustOut, 28.0f)};
    const Blow pitch = {Lean(k_OverHead, -16.0f), Lean(k_LetsFly, 8.0f), Lean(k_LetsFly, 10.0f)}; // it flies off then
    const Blow sweep = {Lean(k_Wide, -4.0f, -10.0f), Lean(k_SweptRound, 12.0f), Lean(k_SweptRound, 12.0f, 8.0f)};
    const Blow slam = {Lean(WithBothArms(k_OverHead), -20.0f), Lean(WithBothArms(k_Down), 22.0f),
                       Lean(WithBothArms(k_Down), 28.0f)};
    if (a_eWeapon == ChaffWeapon::Fists || a_eWeapon == ChaffWeapon::Flails)
        return a_ui32Number == 0 ? slam : thrust;
    return a_ui32Number == 0 ? chop : a_ui32Number == 1 ? thrust : a_eWeapon == ChaffWeapon::Turnip ? pitch : sweep;
}

// Up and down while he hops on the spot.
f32 GetHop(f32 a_fPhase, f32 a_fHeight)
{
    constexpr f32 k_fOnGround = 0.3f;
    const f32 flight = (a_fPhase - k_fOnGround) / (1.0f - k_fOnGround);
    return flight <= 0.0f ? 0.0f : 4.0f * a_fHeight * flight * (1.0f - flight);
}

Stance Blend(const Stance& a_rA, const Stance& a_rB, f32 a_fShare)
{
    using Numbers = std::array<f32, sizeof(Stance) / sizeof(f32)>;
    Numbers a = std::bit_cast<Numbers>(a_rA);
    const Numbers b = std::bit_cast<Numbers>(a_rB);
    for (std::size_t i = 0; i < a.size(); ++i)
        a[i] += (b[i] - a[i]) * a_fShare;
    return std::bit_cast<Stance>(a);
}

// Strike, wind-up standing and walking, recovery.
void AddBlow(std::vector<gfx::Clip>& a_raClips, const Manner& a_rManner, const Blow& a_rBlow)
{
    constexpr f32 k_fWindUp = 0.7f;
    a_raClips.push_back(Move(
        0.45f,
        {{0.0f, a_rBlow.m_WindsUp}, {0.34f, a_rBlow.m_Strikes}, {0.6f, a_rBlow.m_Follows}, {1.0f, a_rBlow.m_Follows}}));
    const auto windUp = [&](f32 a_fPhase)
    {
        const f32 up = Ease(0.0f, 0.55f, a_fPhase);
        Stance stance = Blend(a_rManner.m_Lurks, a_rBlow.m_WindsUp, up);
        stance.m_vHead.z += 7.0f * up * Sine(6.0f * a_fPhase); // he trembles with anger
        return stance;
    };
    a_raClips.push_back(Move(k_fWindUp, windUp));
    a_raClips.push_back(Move(k_fWindUp, [&](f32 a_fPhase)
                             { return Raise(windUp(a_fPhase), GetHop(std::fmod(2.0f * a_fPhase, 1.0f), 0.1f)); }));
    a_raClips.push_back(Move(0.6f, {{0.0f, a_rBlow.m_Follows},
                                    {0.35f, a_rBlow.m_Follows},
                                    {0.75f, Lean(a_rManner.m_Lurks, -6.0f)},
                                    {1.0f, a_rManner.m_Lurks}}));
}

// --- Standing and hopping

gfx::Clip MakeSway(const Stance& a_rStance, f32 a_fSeconds, f32 a_fDegrees)
{
    return Move(a_fSeconds,
                [&](f32 a_fPhase)
                {
                    Stance stance =
                        Lean(a_rStance, 0.4f * a_fDegrees * Sine(2.0f * a_fPhase), a_fDegrees * Sine(a_fPhase));
                    stance.m_vHead.y += 2.5f * a_fDegrees * Sine(a_fPhase - 0.1f);
                    return stance;
                });
}

// One hop in the clip, which begins on the ground.
gfx::Clip MakeHops(const Stance& a_rStance, f32 a_fSeconds, f32 a_fHeight, f32 a_fLean)
{
    return Move(a_fSeconds,
                [&](f32 a_fPhase)
                {
                    const f32 height = GetHop(a_fPhase, a_fHeight);
                    const f32 down = a_fPhase < 0.3f ? Sine(a_fPhase / 0.6f) : 0.0f;
                    Stance stance = Lean(a_rStance, a_fLean * (0.4f + 0.6f * Sine(0.5f * a_fPhase)));
                    stance.m_vChest.x += 14.0f * down;
                    stance.m_vHead.x -= 10.0f * Sine(a_fPhase);
                    for (ArmStance* pArm : {&stance.m_LeftArm, &stance.m_RightArm})
                        pArm->m_vTurn.z += 90.0f * height;
                    return Raise(stance, height);
                });
}

// By the places that they have in a group of clips.
void AddStanding(std::vector<gfx::Clip>& a_raClips, const Manner& a_rManner)
{
    const Stance& rLurks = a_rManner.m_Lurks;
    a_raClips.push_back(MakeSway(a_rManner.m_Rests, 2.4f, 3.0f));
    a_raClips.push_back(MakeSway(rLurks, 1.1f, 4.0f));
    a_raClips.push_back(
        Move(0.3f, {{0.0f, rLurks}, {0.6f, Lean(rLurks, 12.0f)}, {1.0f, Raise(Lean(rLurks, 10.0f), 0.08f)}}));
    for (const f32 seconds : {0.3f, 0.5f, 0.4f, 0.4f}) // turns
        a_raClips.push_back(MakeHops(rLurks, seconds, 0.08f, 4.0f));
    a_raClips.push_back(MakeHops(rLurks, 0.42f, 0.16f, 10.0f));
    a_raClips.push_back(MakeHops(rLurks, 0.36f, 0.26f, 22.0f));
}

// --- Struck

constexpr Stance k_Reels = {.m_vChest = {-34.0f, 0, 0},
                            .m_vHead = {-30.0f, 0, 14.0f},
                            .m_LeftArm = {{-96.0f, 0, 60.0f}, 20.0f},
                            .m_RightArm = {{-96.0f, 0, 60.0f}, 20.0f}};

void AddStruck(std::vector<gfx::Clip>& a_raClips, const Manner& a_rManner)
{
    const Stance& rLurks = a_rManner.m_Lurks;
    const auto reel = [&](f32 a_fSeconds, const Stance& a_rStance)
    {
        a_raClips.push_back(
            Move(a_fSeconds, {{0.0f, Blend(rLurks, a_rStance, 0.6f)}, {0.25f, a_rStance}, {1.0f, rLurks}}));
    };
    Stance aside = k_Reels;
    aside.m_vChest = {0, 50.0f, 24.0f};
    Stance forwards = k_Reels;
    forwards.m_vChest = {48.0f, 0, 0};
    forwards.m_vHead = {30.0f, 0, 0};
    Stance flat = forwards;
    flat.m_vChest.x = 66.0f;
    reel(0.42f, Lean(k_Reels, -24.0f));
    reel(0.55f, Raise(Lean(k_Reels, -30.0f), 0.5f));
    reel(0.42f, Lean(aside, -8.0f, 24.0f));
    reel(0.42f, Lean(Mirror(aside), -8.0f, -24.0f));
    reel(0.42f, Lean(forwards, 24.0f));
    reel(0.7f, Lean(flat, 16.0f));
    a_raClips.push_back(
        Move(0.5f, {{0.0f, rLurks}, {0.3f, Lean(rLurks, 0, 9.0f)}, {0.6f, Lean(rLurks, 0, -9.0f)}, {1.0f, rLurks}}));
    Stance dizzy = k_Scarecrow; // round and round
    dizzy.m_vHead = {20.0f, 0, 0};
    dizzy.m_LeftArm = dizzy.m_RightArm = {{-8.0f, 0, 22.0f}, 16.0f};
    a_raClips.push_back(Move(0.9f,
                             [&](f32 a_fPhase)
                             {
                                 Stance stance = Lean(dizzy, 13.0f * Sine(a_fPhase), 13.0f * Cosine(a_fPhase));
                                 stance.m_vHead.z += 24.0f * Sine(a_fPhase + 0.2f);
                                 return stance;
                             }));
    a_raClips.push_back(Move(
        0.45f, {{0.0f, a_rManner.m_Guards}, {0.2f, Lean(a_rManner.m_Guards, -10.0f)}, {1.0f, a_rManner.m_Guards}}));
}

// --- In the air, and in somebody's hands

void AddJumps(std::vector<gfx::Clip>& a_raClips)
{
    Stance crouches = k_Crouched;
    crouches.m_vChest.x = 44.0f;
    Stance flies = k_Scarecrow;
    flies.m_LeftArm = flies.m_RightArm = {{-10.0f, 0, 110.0f}, 10.0f};
    a_raClips.push_back(Move(0.2f, {{0.0f, k_Crouched}, {1.0f, crouches}}));
    a_raClips.push_back(Move(0.5f, {{0.0f, crouches}, {0.4f, Lean(flies, 14.0f)}, {1.0f, flies}}));
    a_raClips.push_back(MakeSway(flies, 0.5f, 8.0f));
    a_raClips.push_back(Move(0.2f, {{0.0f, crouches}, {1.0f, k_Crouched}}));
    a_raClips.push_back(Move(0.5f, [&](f32 a_fPhase) { return Turn(flies, 360.0f * a_fPhase); })); // knocked out
}

// Lies with his middle where his node is. Heroes hold that in their hands.
Stance Lie(f32 a_fRoll, f32 a_fHeight = 0.1f)
{
    Stance stance = k_Reels;
    stance.m_vChest = {-14.0f, 0, 0};
    stance.m_vHead = {-20.0f, 0, 0};
    stance.m_vWhole = {a_fRoll, 0, 90.0f};
    stance.m_vMove = {0, a_fHeight - k_fPost, 0};
    return stance;
}

void AddHeld(std::vector<gfx::Clip>& a_raClips)
{
    // Thrown, from above the thrower's feet down to the height of those in his way; then whirling.
    a_raClips.push_back(Move(0.6f,
                             [](f32 a_fPhase)
                             {
                                 Stance stance = Lie(0.0f, 1.6f - 0.8f * Ease(0.0f, 0.5f, a_fPhase));
                                 stance.m_vWhole = {90.0f, 360.0f * a_fPhase, 0};
                                 return stance;
                             }));
    a_raClips.push_back(Move(0.5f, [](f32 a_fPhase) { return Lie(360.0f * a_fPhase, 0.8f); }));
    for (const f32 side : {1.0f, -1.0f}) // slides, and gets up
    {
        Stance lies = k_Reels;
        lies.m_vWhole = {84.0f * side, 0, 0};
        lies.m_vMove = {0, 0.3f - k_fPost, 0};
        a_raClips.push_back(
            Move(1.1f, {{0.0f, lies}, {0.55f, lies}, {0.85f, Lean(k_Crouched, 14.0f)}, {1.0f, k_Crouched}}));
    }
    // Grabbed, held, led, thrown down, beaten, lifted.
    Stance held = k_Reels;
    held.m_vChest = {10.0f, 0, 0};
    held.m_vHead = {-10.0f, 0, 0};
    held.m_LeftArm = held.m_RightArm = {{-50.0f, 0, 40.0f}, 50.0f};
    const Stance hangs = Lean(held, 10.0f);
    a_raClips.push_back(Move(0.3f, {{0.0f, k_Scarecrow}, {0.5f, Lean(k_Reels, 16.0f)}, {1.0f, hangs}}));
    const auto wriggle = [&](f32 a_fDegrees, f32 a_fSeconds)
    {
        a_raClips.push_back(Move(a_fSeconds,
                                 [&](f32 a_fPhase)
                                 {
                                     Stance stance = Lean(held, 10.0f, a_fDegrees * Sine(a_fPhase));
                                     stance.m_LeftArm.m_vTurn.x += 24.0f * Sine(2.0f * a_fPhase);
                                     stance.m_RightArm.m_vTurn.x -= 24.0f * Sine(2.0f * a_fPhase);
                                     return stance;
                                 }));
    };
    wriggle(5.0f, 0.7f);
    wriggle(10.0f, 0.5f);
    Stance swung = Lie(0.0f, 1.1f);
    swung.m_vMove.x = 0.7f;
    Stance away = Lie(180.0f, 2.2f);
    away.m_vMove.z = -2.6f;
    a_raClips.push_back(
        Move(0.45f, {{0.0f, hangs}, {0.35f, swung}, {0.6f, Raise(Lean(k_Reels, -60.0f), 0.8f)}, {1.0f, away}}));
    const Stance beaten = Lean(k_Reels, -18.0f);
    a_raClips.push_back(Move(0.5f, {{0.0f, hangs}, {0.25f, beaten}, {0.5f, hangs}, {0.7f, beaten}, {1.0f, hangs}}));
    Stance lifted = Lie(0.0f, 2.0f); // over the head of who stands before him
    lifted.m_vMove.z = 0.8f;
    a_raClips.push_back(Move(0.5f, {{0.0f, hangs}, {0.4f, Raise(hangs, 0.2f)}, {1.0f, lifted}}));
    // Carried; down with the hero, out of his leap; swung.
    a_raClips.push_back(Move(0.8f, [](f32 a_fPhase) { return Lie(9.0f * Sine(a_fPhase)); }));
    a_raClips.push_back(Move(0.4f, [](f32 a_fPhase) { return Lie(20.0f * Sine(a_fPhase), 0.0f); }));
    a_raClips.push_back(Move(0.35f, {{0.0f, Lie(0.0f)}, {0.5f, Lie(40.0f)}, {1.0f, Lie(0.0f)}}));
    a_raClips.push_back(Move(0.5f, {{0.0f, Lie(0.0f)}, {0.5f, Lie(-20.0f)}, {1.0f, Lie(0.0f)}}));
    // Let go, he staggers back.
    a_raClips.push_back(
        Move(0.6f, {{0.0f, hangs}, {0.3f, Lean(k_Reels, -26.0f)}, {0.7f, Lean(k_Crouched, 8.0f)}, {1.0f, k_Crouched}}));
}

// Parries with nothing, is pressed flat, plays with his hat, is startled in two ways.
void AddOthers(std::vector<gfx::Clip>& a_raClips)
{
    a_raClips.push_back(Move(0.45f, {{0.0f, k_Hidden}, {0.25f, Lean(k_Hidden, -14.0f)}, {1.0f, k_Crouched}}));
    Stance flat = k_Crouched;
    flat.m_vChest.x = 74.0f;
    flat.m_vMove.y = -0.3f;
    a_raClips.push_back(Move(1.2f, {{0.0f, k_Crouched}, {0.1f, flat}, {0.75f, flat}, {1.0f, k_Crouched}}));
    Stance hat = k_Scarecrow;
    hat.m_LeftArm = {{-150.0f, 0, 0}, 70.0f};
    a_raClips.push_back(Move(1.8f, {{0.0f, k_Scarecrow},
                                    {0.25f, hat},
                                    {0.5f, Lean(hat, 0, 8.0f)},
                                    {0.75f, Lean(hat, 0, -8.0f)},
                                    {1.0f, k_Scarecrow}}));
    for (const f32 side : {1.0f, -1.0f})
        a_raClips.push_back(Move(0.7f, {{0.0f, k_Scarecrow},
                                        {0.25f, Raise(Lean(k_Reels, -10.0f, 12.0f * side), 0.3f)},
                                        {0.6f, Lean(k_Reels, 0, -10.0f * side)},
                                        {1.0f, k_Crouched}}));
}
} // namespace

// --- Rows

ChaffClips MakeChaffClips(u8 a_ui8Type)
{
    struct Variant
    {
        ChaffWeapon m_eWeapon;
        std::vector<u32> m_aui32Blows; // their first rows
        u32 m_ui32Main;
    };
    struct Type
    {
        std::vector<Variant> m_aVariants;
        u32 m_ui32Jumps, m_ui32Held, m_ui32Others, m_ui32Rows;
    };
    using enum ChaffWeapon;
    static const Type k_Rakes = {
        {{Rake, {0, 4, 8}, 12}, {Pitchfork, {30, 34, 38}, 42}, {Flails, {60, 64}, 68}}, 86, 91, 116, 118};
    static const Type k_Barrels = {{{Fists, {0, 4}, 8}, {Rake, {26, 30, 34}, 38}}, 56, 61, 86, 88};
    static const Type k_Throwers = {{{Turnip, {0, 4, 8}, 12}}, 30, 39, 38, 42};
    const Type& rType = a_ui8Type == 2 ? k_Throwers : a_ui8Type % 2 == 1 ? k_Barrels : k_Rakes;

    ChaffClips clips;
    clips.m_aui32Rows.resize(rType.m_ui32Rows);
    std::vector<gfx::Clip>& raClips = clips.m_aClips;
    // What is added is shown from this row on.
    const auto place = [&](u32 a_ui32Row, auto a_Add)
    {
        const std::size_t first = raClips.size();
        a_Add();
        for (std::size_t i = first; i < raClips.size() && a_ui32Row < clips.m_aui32Rows.size(); ++i)
            clips.m_aui32Rows[a_ui32Row++] = static_cast<u32>(i);
    };
    for (const Variant& rVariant : rType.m_aVariants)
    {
        const Manner manner = GetManner(rVariant.m_eWeapon);
        for (u32 i = 0; i < rVariant.m_aui32Blows.size(); ++i)
            place(rVariant.m_aui32Blows[i], [&] { AddBlow(raClips, manner, GetBlow(rVariant.m_eWeapon, i)); });
        place(rVariant.m_ui32Main,
              [&]
              {
                  AddStanding(raClips, manner);
                  AddStruck(raClips, manner);
              });
    }
    place(rType.m_ui32Jumps, [&] { AddJumps(raClips); });

    // In the order in which AddHeld makes them, by the number that heroes ask for.
    static constexpr u32 k_aHeld[] = {0, 0, 1, 2, 3, 4,  5,  6,  7,  8,  9,  10, 4,
                                      6, 6, 7, 8, 9, 10, 14, 14, 10, 11, 12, 13};
    const u32 held = static_cast<u32>(raClips.size());
    AddHeld(raClips);
    for (u32 i = 0; i < std::size(k_aHeld) && rType.m_ui32Held + i < rType.m_ui32Rows; ++i)
        clips.m_aui32Rows[rType.m_ui32Held + i] = held + k_aHeld[i];

    const u32 others = static_cast<u32>(raClips.size());
    AddOthers(raClips);
    if (a_ui8Type == 2)
        for (u32 i = 0; i < 4; ++i) // plays, is startled twice, is pressed flat
            clips.m_aui32Rows[35 + i] = others + std::array{2u, 3u, 4u, 1u}[i];
    else
        for (u32 i = 0; i < 2; ++i)
            clips.m_aui32Rows[rType.m_ui32Others + i] = others + i;
    return clips;
}

} // namespace figure
