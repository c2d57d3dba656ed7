#pragma once

// What animals are made of. All their bones hang from the first one.

#include "platform/gfx/Clip.h"
#include "platform/gfx/Hierarchy.h"
#include "platform/gfx/Mesh.h"

namespace animal
{

struct Parts
{
    gfx::Ref<gfx::Mesh> m_pMesh;
    std::vector<gfx::Hierarchy::Node> m_aBones;
    std::vector<gfx::Clip> m_aClips;
    std::array<u8, 5> m_aui8Gaits; // the clip of each gait of CKHkMovableCharacter
};

// Its feet keep pace at these speeds, in metres a second.
constexpr f32 k_fSheepWalk = 0.8f, k_fSheepRun = 3.5f;
Parts MakeSheep();
// In harness. It stands, gallops, gallops to its left and to its right, leaps, and stumbles.
Parts MakePony(CKColour a_Coat, CKColour a_Mane, CKColour a_Blanket);
Parts MakeSwallow();               // wings a metre wide, so that one sees them up there
constexpr f32 k_fPuffball = 0.34f; // its radius
Parts MakePuffball();

} // namespace animal
