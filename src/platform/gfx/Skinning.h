#pragma once

#include "platform/gfx/Hierarchy.h"
#include "platform/gfx/Mesh.h"
#include "platform/gfx/Shading.h"

namespace gfx
{

// Three vectors a node that take a vertex from the bind pose to the current one. Valid until the next call.
std::span<const shading::Vec4> GetSkinVectors(const Skin& a_rSkin, const Hierarchy& a_rHierarchy);
// Without a hierarchy the vertices stay in the bind pose.
void AppendSkinVectors(const Skin& a_rSkin, const Hierarchy* a_pHierarchy, std::vector<shading::Vec4>& a_raVectors);

// The same on the processor, for one vertex.
void PlaceSkinned(const Skin::Vertex& a_rVertex, std::span<const shading::Vec4> a_aVectors, CKVector3& a_rvPosition,
                  CKVector3& a_rvNormal);

} // namespace gfx
