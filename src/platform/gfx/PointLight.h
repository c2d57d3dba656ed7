#pragma once

#include "core/CKMath.h"
#include "platform/gfx/Lighting.h"

namespace gfx
{

// A lamp amid what has been drawn. It brightens each pixel by where its surface lies, and only what turns towards it.
// Of lit meshes, which have round shades already, only the place counts.
struct PointLight
{
    CKSphere m_Reach;
    CKColourF m_Colour; // in the middle; 1: twice as bright as without
};
bool DrawPointLight(const PointLight& a_rLight); // between a camera's Begin and End, which needs depths

void PreparePointLights(); // their shader now, instead of with the first one
void ClosePointLights();   // before the context goes

} // namespace gfx
