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
        bool m_bStays = false; // where the rest of its figure thins out
    };
    struct Instance
    {
        std::vector<u16> m_aui16Elements; // indices into the set's elements
        std::unique_ptr<Frame> m_pFrame;  // with a hierarchy when it is animated
        CKSphere m_Sphere;
        bool m_bActive = false;
        bool m_bHarmless = false; // nothing of it stays where the camera clears its view
        u32 m_ui32Stamp = 0;      // the owner's
        u32 m_ui32Flags = 0;      // the owner's
        std::vector<Tint> m_aTints;

        // In place of the material's colour.
        void SetTint(const Material& a_rMaterial, CKColour a_Colour, bool a_bStays = false);
    };

    InstanceSet();
    ~InstanceSet();

    void Draw(); // every active instance; between a camera's Begin and End

    std::vector<std::unique_ptr<Atomic>> m_aElements;
    std::vector<Instance> m_aInstances;
};

} // namespace gfx
