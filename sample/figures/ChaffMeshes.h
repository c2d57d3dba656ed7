#pragma once

// What the Chaff are made of: a sack of straw on a post, and what they fight with.

#include "sample/figures/FigureParts.h"

namespace figure
{

constexpr CKColour k_ChaffCoat = {140, 66, 116, 255};
// Moves with a villager's bones, all but the legs. The band of the hat is of the lamp's texture.
gfx::Ref<gfx::Mesh> MakeChaffBody(const gfx::Ref<gfx::Texture>& a_pLamp, CKColour a_Coat = k_ChaffCoat);

// Where a thing hangs. What is held points away from the forearm, along -y.
struct ChaffThing
{
    gfx::Ref<gfx::Mesh> m_pMesh;
    Bone m_eBone;
    CKVector3 m_vPlace;
    f32 m_fTilt = 0.0f; // degrees, forwards
};
// As enemies of this type count them. The first one are the stars around his hat that say: grab me.
std::vector<ChaffThing> MakeChaffThings(u8 a_ui8Type);

gfx::Ref<gfx::Mesh> MakeTurnip(f32 a_fHeight = 0.0f); // of its middle

} // namespace figure
