#pragma once

#include "core/CKMath.h"

#include <array>

namespace gfx
{

// What lights the lit meshes drawn from now on. Black everywhere: no light.
struct Lighting
{
    struct Directional
    {
        CKColourF m_Colour = {0.0f, 0.0f, 0.0f, 1.0f};
        CKVector3 m_vDirection = {0.0f, -1.0f, 0.0f}; // the way the light goes, in the world

        bool operator==(const Directional&) const = default;
    };
    CKColourF m_Ambient = {0.0f, 0.0f, 0.0f, 1.0f};
    std::array<Directional, 4> m_aDirectional;

    bool operator==(const Lighting&) const = default;
};

void SetLighting(const Lighting& a_rLighting); // by the thread that has the context

} // namespace gfx
