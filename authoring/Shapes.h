#pragma once

// Meshes made of flat pieces, for the sample data and the tests.

#include "platform/gfx/Mesh.h"

#include <algorithm>
#include <array>
#include <span>

class ShapeBuilder
{
public:
    // Every vertex gets the light that falls on it, so that shapes look solid without lights in the level.
    static constexpr CKVector3 k_vToSun = {0.48f, 0.72f, -0.5f};

    explicit ShapeBuilder(gfx::Ref<gfx::Texture> a_pTexture = nullptr);

    gfx::Ref<gfx::Mesh> GetMesh() const { return m_pMesh; }

    // Any flat outline without dents, counter-clockwise as seen from its front.
    void AddFace(std::span<const CKVector3> a_avCorners, std::span<const CKVector2> a_avUvs);

    // Top left, bottom left, bottom right, top right, as seen from the front. The texture lies on it so many times.
    void AddQuad(const std::array<CKVector3, 4>& a_avCorners, CKVector2 a_vTimes = {1.0f, 1.0f});

    // An upright picture that faces against z.
    void AddPicture(const CKVector3& a_vCentre, f32 a_fWidth, f32 a_fHeight);

    // Four walls and what lies on top; the texture is so many metres large.
    void AddBlock(const CKVector3& a_vLow, const CKVector3& a_vHigh, f32 a_fTextureSize, bool a_bTop = true);

    // Round, as far as its normals go.
    void AddBall(const CKVector3& a_vCentre, f32 a_fRadius, u32 a_ui32Rings = 16);

private:
    void AddVertex(const CKVector3& a_vPosition, const CKVector3& a_vNormal, const CKVector2& a_vUv);

    gfx::Ref<gfx::Mesh> m_pMesh;
};
