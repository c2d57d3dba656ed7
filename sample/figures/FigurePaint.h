#pragma once

#include "core/CKMath.h"

#include <optional>

class SampleLevel;

namespace gfx
{
class Mesh;
}

namespace figure
{
// The colours of its parts go into one small picture, so that it is drawn in one go. One of them may stay by itself.
void PaintInOne(SampleLevel& a_rLevel, gfx::Mesh& a_rMesh, std::optional<CKColour> a_But = {});
} // namespace figure
