#pragma once

// One colour and direction: of a light in the scene, or what a light set has made of several.

#include "core/CKBaseObject.h"
#include "render/curves/CKColorGradient.h"

namespace gfx
{
class Frame;
}

class CLightComponent : public CKClass<CLightComponent, CKBaseObject, 12, 41>
{
public:
    enum Flag : u32
    {
        k_Animated = 1 << 3,    // the colour runs through the gradient
        k_ColorCounts = 1 << 4, // without it, the light gives darkness
    };
    struct ColorAnimation
    {
        f32 m_fPeriod = 1.0f; // seconds
        f32 m_fTime = 0.0f;
        CKColorGradient m_Gradient; // over the share of the period
    };

    void Unload() override { m_ColorAnim = {}; }
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    void Update(const CKTimer& a_rTimer); // in every frame in which the scene reaches its light

    u32 m_ui32Flags = 0;  // Flag
    CKColour m_Color;     // alpha is the strength
    u32 m_ui32ParamA = 0; // kept from the file, used by nobody
    u32 m_ui32ParamB = 0;
    const gfx::Frame* m_pFrame = nullptr; // the light's
    ColorAnimation m_ColorAnim;
    CKVector3 m_vVector = {0.0f, 0.0f, 1.0f}; // the way the light goes, in the world
};
