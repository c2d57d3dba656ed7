#pragma once

#include "platform/gfx/Texture.h"

namespace gfx
{

// What a part of a mesh is made of. An effect is on where its pointer is set.
class Material final : public Counted
{
public:
    static Ref<Material> Create() { return Ref<Material>::Adopt(new Material); }

    Ref<Texture> m_pTexture;
    CKColour m_Colour; // multiplies every pixel, lit or not
    f32 m_fAmbient = 1.0f;
    f32 m_fDiffuse = 1.0f;
    f32 m_fSpecular = 0.0f; // kept for its owner

    const CKMatrix* m_pUvTransform = nullptr; // (u, v, 0) goes through these; they belong to the owner
    const CKMatrix* m_pUvTransform2 = nullptr;
    Ref<Texture> m_pTexture2; // multiplied over the first
    Ref<Texture> m_pEnvironment;
    f32 m_fEnvironment = 1.0f; // how much of it is added

    bool m_bGivesWay = false; // to what the camera wants to show: thins out before the lens

    void* m_pOwner = nullptr; // the engine's material

private:
    Material() = default;
    ~Material() override = default;
};

} // namespace gfx
