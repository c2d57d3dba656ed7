#pragma once

#include "sample/figures/FigureParts.h"

namespace figure
{
// For those who are seldom seen from near: the same colours, and a fraction of the triangles of a body with few
// details.
gfx::Ref<gfx::Mesh> MakeFarBody(const Look& a_rLook);
} // namespace figure
