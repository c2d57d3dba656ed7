#pragma once

// Rounded, lit meshes in plain colours. Every shape is turned about the y axis as on a lathe, and then bent into place.

#include "authoring/Ease.h"
#include "platform/gfx/Mesh.h"

#include <functional>

class Sculptor
{
public:
    struct Ring
    {
        f32 m_fHeight;
        f32 m_fRadius; // 0 closes the shape
    };
    using Outline = std::vector<Ring>;                                // from the top down
    using Bend = std::function<CKVector3(const CKVector3&)>;          // where a point goes; it mustn't mirror the shape
    using Bones = std::function<gfx::Skin::Vertex(const CKVector3&)>; // what moves a point that is in its place

    explicit Sculptor(f32 a_fDetail = 1.0f); // shapes get this part of their sides
    gfx::Ref<gfx::Mesh> GetMesh() const { return m_pMesh; }

    // For the shapes from now on. A mesh with a skin needs this before its first one.
    void MoveWith(Bones a_Bones);
    void MoveWith(u8 a_ui8Bone);

    void AddShape(CKColour a_Colour, const Outline& a_rOutline, const Bend& a_rBend, u32 a_ui32Sides = 12);
    void AddBall(CKColour a_Colour, const Bend& a_rBend, u32 a_ui32Sides = 10); // of radius 1 before it is bent
    // Stands upright at a place, as wide as the outline and so many times as deep.
    void AddColumn(CKColour a_Colour, const Outline& a_rOutline, const CKVector3& a_vPlace = {}, f32 a_fDepth = 1.0f,
                   u32 a_ui32Sides = 12);
    void AddEgg(CKColour a_Colour, const CKVector3& a_vCentre, const CKVector3& a_vRadii, u32 a_ui32Sides = 10);
    // Half a hoop that hangs with its top at the origin, its ends along z.
    void AddHandle(CKColour a_Colour, f32 a_fHalfWidth, f32 a_fHeight, f32 a_fThickness);

private:
    u32 CountSides(u32 a_ui32Wanted) const;
    std::vector<u16>& GetIndices(CKColour a_Colour);
    void AddTriangle(std::vector<u16>& a_raIndices, const std::array<u16, 3>& a_aui16Corners);

    gfx::Ref<gfx::Mesh> m_pMesh;
    Bones m_Bones;
    f32 m_fDetail;
};

// Gives a share of the vertex to one more bone.
gfx::Skin::Vertex Share(gfx::Skin::Vertex a_Vertex, u8 a_ui8Bone, f32 a_fShare);
