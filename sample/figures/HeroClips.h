#pragma once

// All that heroes can be seen doing, by the numbers under which they play it.

#include "sample/figures/FigureParts.h"

namespace figure
{

// What makes a hero of a villager's figure. Every measure counts from the villager's.
struct Build
{
    CKVector3 m_vSize = {1.0f, 1.0f, 1.0f};
    f32 m_fHead = 1.0f;
    f32 m_fHands = 1.0f;
    f32 m_fGirth = 1.0f;
};
constexpr Build k_Slim;
constexpr Build k_Broad = {{1.14f, 1.06f, 1.06f}, 0.98f, 1.15f, 1.12f};
constexpr Build k_Puppet = {{0.46f, 0.42f, 0.42f}, 1.25f, 1.7f, 1.0f}; // not made of flesh

using HeroClips = std::array<gfx::Clip, 95>;
HeroClips MakeHeroClips(const Build& a_rBuild);
// On a bar that hangs from a rope, as CKHkBar::HeroClip counts them.
using RopeClips = std::array<gfx::Clip, 4>;
RopeClips MakeRopeClips(const Build& a_rBuild);
// At the crank of a mirror, as CKHkOrientableMirror::HeroClip counts them.
using CrankClips = std::array<gfx::Clip, 5>;
CrankClips MakeCrankClips(const Build& a_rBuild);
// At a block that he pushes about, as CKGrpPushStack::HeroClip counts them.
using PushClips = std::array<gfx::Clip, 37>;
PushClips MakePushClips(const Build& a_rBuild);
// In a cable car, as CKHkTelepher::HeroClip counts them.
using RideClips = std::array<gfx::Clip, 2>;
RideClips MakeRideClips(const Build& a_rBuild);
// With a rope over the shoulder, by row of speed.
using TowClips = std::array<gfx::Clip, 6>;
TowClips MakeTowClips(const Build& a_rBuild);
// On a bench, with a lamp between them: Joss lights it, and Orla watches him.
std::array<gfx::Clip, 1> MakeLampLighter(const Build& a_rBuild);
std::array<gfx::Clip, 1> MakeSitter(const Build& a_rBuild);
// Holds up in both hands what he has found.
std::array<gfx::Clip, 1> MakeFinder(const Build& a_rBuild);
// For whom holds a friend up on his right hand, whatever else he does.
gfx::Clip MakeRaisedArm(const Build& a_rBuild);
// As CKHkQ4Compass::CarrierClip and RiderClip count them.
std::array<gfx::Clip, 3> MakeCompassCarrier(const Build& a_rBuild);
std::array<gfx::Clip, 2> MakeCompassRider(const Build& a_rBuild);
// Calls somebody whom he looks at, and then points behind himself.
std::array<gfx::Clip, 2> MakeGuideClips(const Build& a_rBuild);
// For a striker of bells who has woken without his hammer.
gfx::Clip MakeEmptyHand(const Build& a_rBuild);
// With it, he winds up, strikes what is on his right, and draws back.
std::array<gfx::Clip, 3> MakeBellStriker(const Build& a_rBuild);

// Makes a villager's clip one of this build.
void Fit(gfx::Clip& a_rClip, const Build& a_rBuild);
// Makes a villager's body one of this build.
void Reshape(gfx::Mesh& a_rBody, const Build& a_rBuild);

} // namespace figure
