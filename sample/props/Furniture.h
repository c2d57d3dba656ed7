#pragma once

// The small things that people put up. Unless they are given points, they stand on the origin and face along z.

#include "sample/props/Palette.h"

Model MakeStall(const Tint& a_rStripes, Dice& a_rDice);
Model MakeFightersStall(); // has room for its keeper behind the counter
constexpr CKVector3 k_vStallKeeper = {0.0f, 0.0f, -0.55f};
Model MakeBarrel();
Model MakeCrates();
Model MakeOpenChest(); // with straw for what lies in it
Model MakeBench();
Model MakeCart(); // with hay
Model MakeHaystack();

Model MakeFence(const CKVector3& a_vFrom, const CKVector3& a_vTo); // one field of it, with the first post
Model MakeRopeBridge(const CKVector3& a_vFrom, const CKVector3& a_vTo);
Model MakeBunting(const CKVector3& a_vFrom, const CKVector3& a_vTo);
Model MakeLanternString(const CKVector3& a_vFrom, const CKVector3& a_vTo);

Model MakeBanner(const Tint& a_rCloth); // hangs from the origin
Model MakeFlagpole(f32 a_fHeight, const Tint& a_rFlag);
Model MakeLampPost();
constexpr CKVector3 k_vLampHook = {0.0f, 3.2f, 0.9f};
Model MakeLantern(const Tint& a_rLight); // hangs from the origin
constexpr Tint k_Candlelight = Rgb(0xFFDC88);

Model MakeSignpost(); // points along its x

Model MakeTent(const Tint& a_rStripes);
// Steps that rise against z from the origin, under a canopy.
Model MakeStand(f32 a_fWidth, u32 a_ui32Steps);
constexpr CKVector3 k_vStandStep = {0.0f, 0.5f, -1.0f};

Model MakeJetty(f32 a_fLength);
Model MakeBoat(const Tint& a_rSail);
Model MakeBalloon();

// A round stone with a coloured ring, let into the ground: something happens to whoever steps on it.
Model MakePlate(const Tint& a_rRing);
constexpr f32 k_fPlateRadius = 0.8f;
