#pragma once

#include "platform/gfx/Budget.h"
#include "platform/gfx/Material.h"
#include "platform/gfx/State.h"

#include <array>
#include <optional>
#include <vector>

namespace gfx
{

// Many small quads drawn at once. They stand in the world and face the camera, or lie as their matrices say. What has
// no array is the same for all of them. Corners run top left, top right, bottom right, bottom left.
class ParticleTank
{
public:
    enum Array : u32
    {
        k_Positions = 1 << 0,
        k_Colours = 1 << 1,
        k_Sizes = 1 << 2,
        k_Matrices = 1 << 3, // in place of positions, sizes and rotations: the quad spans right and up, seen from `at`
        k_Normals = 1 << 4,
        k_Rotations = 1 << 5,
        k_CornerColours = 1 << 6, // in place of colours
        k_UvRects = 1 << 7,
        k_CornerUvs = 1 << 8, // in place of rectangles
    };

    ParticleTank(u32 a_ui32Capacity, u32 a_ui32Arrays);

    u32 GetCapacity() const { return m_ui32Capacity; }

    CKSphere ComputeSphere() const; // around the places of those that are alive
    void Draw();                    // between a camera's Begin and End

    // Each array holds one element a particle for the whole capacity. Write them in place, at any time.
    std::vector<CKVector3> m_aPositions;
    std::vector<CKColour> m_aColours;
    std::vector<CKVector2> m_aSizes;
    std::vector<CKMatrix> m_aMatrices;
    std::vector<CKVector3> m_aNormals;
    std::vector<f32> m_afRotations;
    std::vector<std::array<CKColour, 4>> m_aCornerColours;
    std::vector<UvRect> m_aUvRects;
    std::vector<std::array<CKVector2, 4>> m_aCornerUvs;
    u32 m_ui32Active = 0; // the first so many are alive

    CKVector2 m_vSize = {1.0f, 1.0f}; // full width and height
    f32 m_fRotation = 0.0f;           // radians, counter-clockwise in the picture
    std::optional<CKMatrix> m_Matrix; // the quads lie along its right and up instead of facing the camera
    std::array<CKColour, 4> m_aCornerColour;
    std::array<CKVector2, 4> m_aCornerUv = {{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};
    void SetColour(CKColour a_Colour) { m_aCornerColour.fill(a_Colour); }
    void SetUvRect(const UvRect& a_rRect) { m_aCornerUv = GetCorners(a_rRect); }

    Ref<Material> m_pMaterial;
    Blend m_eSource = Blend::SourceAlpha; // used in place of the State's
    Blend m_eDestination = Blend::InverseSourceAlpha;
    CKColour m_Tint;                    // multiplies every colour
    const CKMatrix* m_pSpace = nullptr; // the particles stand in this space instead of the world

private:
    u32 m_ui32Capacity = 0;
    Expense m_Expense{GetParticleCost(m_ui32Capacity)};
};

} // namespace gfx
