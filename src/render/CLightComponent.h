#pragma once

// One colour and direction of a light.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

namespace gfx
{
class Frame;
}

class CLightComponent : public CKClass<CLightComponent, CKBaseObject, 12, 41>
{
public:
    void Update(const CKTimer& a_rTimer) {} // in every frame in which the scene reaches its light

    const gfx::Frame* m_pFrame = nullptr; // the light's
};
