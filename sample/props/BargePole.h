#pragma once

#include "platform/gfx/Image.h"
#include "platform/gfx/Mesh.h"

// With its iron tip at the origin, and its other end along z. One bone moves it.
gfx::Ref<gfx::Mesh> MakeBargePole();
constexpr f32 k_fBargePole = 2.7f;
constexpr f32 k_fBargeGrip = 1.25f; // from the tip

gfx::Image PaintWreath(bool a_bFlowers); // or of thorns
