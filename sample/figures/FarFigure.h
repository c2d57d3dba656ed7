#pragma once

#include "sample/figures/FigureParts.h"

namespace figure
{
// For those who are never seen from near: a fifth of the triangles of a body with few details, and the same colours.
gfx::Ref<gfx::Mesh> MakeFarBody(const Look& a_rLook);
} // namespace figure
