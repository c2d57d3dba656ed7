#pragma once

#include "platform/gfx/Gl.h"
#include "platform/gfx/Mesh.h"
#include "platform/gfx/Shading.h"

#include <array>

namespace gfx
{

struct Figure;

// What of a part is drawn, in indices, and how.
struct MeshSlice
{
    u32 m_ui32First = 0;
    u32 m_ui32Count = ~0u;
    f32 m_fMissing = 0.0f; // this share of its pixels
    std::array<f32, 2> m_afHoles = {};
    bool m_bFoot = false; // only what is below the height that the camera keeps
};

// What a mesh has on the card. Brought up to date at its draws; everything here needs the context.
struct MeshGl
{
    struct Part
    {
        u32 m_ui32Offset = 0; // in bytes, of its first index
        u32 m_ui32Count = 0;  // 0: nothing to draw
    };

    static MeshGl& Prepare(Mesh& a_rMesh); // also binds its vertices
    // The object brings its place and its first bone; mesh and material tell the rest. 0 instances: not instanced.
    void DrawPart(const Mesh& a_rMesh, u32 a_ui32Part, shading::MeshValues a_Object, u32 a_ui32Features,
                  u32 a_ui32Instances = 0, const Figure* a_pFigure = nullptr, const MeshSlice& a_rSlice = {}) const;

    gl::Name m_VertexArray;
    gl::Name m_Positions; // none for an array that the mesh lacks, like the next four
    gl::Name m_Normals;
    gl::Name m_Uvs;
    gl::Name m_Colours;
    gl::Name m_Skin;
    gl::Name m_Indices;
    std::vector<Part> m_aParts; // as the mesh has them
    std::size_t m_VertexCount = 0;
    u8 m_ui8Dynamic = 0; // arrays that changed after their first upload
};

} // namespace gfx
