#pragma once

#include "platform/gfx/Material.h"

#include <array>
#include <memory>
#include <vector>

namespace gfx
{

// Binds vertices to the nodes of a skeleton.
struct Skin
{
    struct Vertex
    {
        std::array<u8, 4> m_aui8Bones = {};
        std::array<f32, 4> m_afWeights = {}; // sum 1
    };
    std::vector<CKMatrix> m_aInverseBind; // one a node
    std::vector<Vertex> m_aVertices;      // one a vertex of the mesh
};

// Triangles, shared by the atomics that show them. Edit the arrays in place, then say what changed. Arrays other than
// the positions may be empty; one of another length than the positions counts as empty.
class Mesh final : public Counted
{
public:
    enum Flag : u32
    {
        k_Prelit = 0x08,
        k_Lit = 0x20,
        k_ModulateColour = 0x40,
    };
    enum Array : u8
    {
        k_Positions = 1,
        k_Normals = 2,
        k_Uvs = 4,
        k_Colours = 8,
        k_Structure = 16, // parts, indices, skin, or any array's length
        k_Everything = 31,
    };
    struct Part
    {
        Ref<Material> m_pMaterial;
        std::vector<u16> m_aIndices;
    };

    static Ref<Mesh> Create();

    void MarkChanged(u8 a_ui8Arrays = k_Everything);
    CKSphere ComputeSphere() const;

    u32 m_ui32Flags = 0;
    bool m_bStrip = false; // each part is one triangle strip; else a list
    std::vector<CKVector3> m_aPositions;
    std::vector<CKVector3> m_aNormals;
    std::vector<CKVector2> m_aUvs;
    std::vector<CKColour> m_aColours; // used with k_Prelit
    std::vector<Part> m_aParts;
    std::unique_ptr<Skin> m_pSkin;

private:
    friend struct MeshGl;
    Mesh();
    ~Mesh() override;

    u8 m_ui8Changed = k_Everything;
    const std::unique_ptr<struct MeshGl> m_pGl;
};

} // namespace gfx
