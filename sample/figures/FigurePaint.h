#pragma once

class SampleLevel;

namespace gfx
{
class Mesh;
}

namespace figure
{
// The colours of its parts go into one small picture, so that it is drawn in one go.
void PaintInOne(SampleLevel& a_rLevel, gfx::Mesh& a_rMesh);
} // namespace figure
