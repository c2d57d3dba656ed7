#pragma once

#include "core/CKMath.h"

#include <optional>

class CNode;
class SampleLevel;
class Scenery;

namespace gfx
{
class Mesh;
}

namespace figure
{
// The colours of its parts go into one small picture, so that it is drawn in one go. One of them may stay by itself.
void PaintInOne(SampleLevel& a_rLevel, gfx::Mesh& a_rMesh, std::optional<CKColour> a_But = {});

// Thins out before what the camera wants to show, with all that hangs from it by now.
void LetGiveWay(Scenery& a_rScenery, CNode& a_rNode);
} // namespace figure
