#pragma once

#include "platform/gfx/Atomic.h"

#include <memory>
#include <vector>

namespace gfx
{

// Many copies of the same few atomics, drawn together.
class InstanceSet
{
public:
    struct Tint
    {
        const Material* m_pMaterial = nullptr;
        CKColour m_Colour;
    };
    struct Instance
    {
        enum Flag : u32
        {
            k_GivesWay = 1 << 0,    // thins out right before the lens, and where it hides whoever the camera watches
            k_AsAWhole = 1 << 1,    // vanishes there: a spectator
            k_CrossesView = 1 << 4, // the picture's edge
        };

        std::vector<u16> m_aui16Elements; // indices into the set's elements
        std::unique_ptr<Frame> m_pFrame;  // with a hierarchy when it is animated
        CKSphere m_Sphere;
        bool m_bActive = false;
        u32 m_ui32Stamp = 0; // the owner's
        u32 m_ui32Flags = 0;
        std::vector<Tint> m_aTints;

        void SetTint(const Material& a_rMaterial, CKColour a_Colour); // in place of the material's colour
    };

    InstanceSet();
    ~InstanceSet();

    // Every active instance; between a camera's Begin and End. Those that give way need the alpha test.
    void Draw();

    std::vector<std::unique_ptr<Atomic>> m_aElements;
    std::vector<Instance> m_aInstances;
};

} // namespace gfx
