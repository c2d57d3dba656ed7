#include "platform/gfx/Mesh.h"

#include "platform/gfx/Enclose.h"
#include "platform/gfx/MeshGl.h"
#include "platform/gfx/Shading.h"

#include <algorithm>
#include <cmath>
#include <cstddef>

namespace gfx
{

Mesh::Mesh() : m_pGl(std::make_unique<MeshGl>()) {}
Mesh::~Mesh() = default;

Ref<Mesh> Mesh::Create()
{
    return Ref<Mesh>::Adopt(new Mesh);
}

// Makes room for what the card gets, so that the frame in which somebody first sees the mesh takes no memory.
void Mesh::MarkChanged(u8 a_ui8Arrays)
{
    m_ui8Changed |= a_ui8Arrays;
    if (a_ui8Arrays & k_Structure)
        m_pGl->m_aParts.reserve(m_aParts.size());
}

CKSphere Mesh::ComputeSphere() const
{
    return EnclosePoints(u32(m_aPositions.size()), [this](u32 i) { return m_aPositions[i]; });
}

namespace
{

// An array of the mesh as a vertex input; one of the wrong length counts as empty.
template <class T>
bool UploadArray(gl::Name& a_rBuffer, const std::vector<T>& a_aData, std::size_t a_VertexCount, bool a_bDynamic)
{
    if (a_aData.empty() || a_aData.size() != a_VertexCount)
    {
        a_rBuffer.Retire();
        return false;
    }
    glBindBuffer(GL_ARRAY_BUFFER, a_rBuffer.GetOrMake(gl::Kind::Buffer));
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(a_aData.size() * sizeof(T)), a_aData.data(),
                 a_bDynamic ? GL_STREAM_DRAW : GL_STATIC_DRAW);
    return true;
}

void UploadVertices(const Mesh& a_rMesh, MeshGl& a_rGl, u8 a_ui8Arrays)
{
    const auto upload = [&](Mesh::Array a_eArray, gl::Name& a_rBuffer, const auto& a_aData, u32 a_ui32Attribute,
                            i32 a_i32Size, GLenum a_eType)
    {
        if (!(a_ui8Arrays & a_eArray))
            return;
        if (UploadArray(a_rBuffer, a_aData, a_rGl.m_VertexCount, a_rGl.m_ui8Dynamic & a_eArray))
            gl::SetAttribute(a_ui32Attribute, a_i32Size, a_eType, 0, 0);
        else
            glDisableVertexAttribArray(a_ui32Attribute);
    };
    upload(Mesh::k_Positions, a_rGl.m_Positions, a_rMesh.m_aPositions, shading::k_Position, 3, GL_FLOAT);
    upload(Mesh::k_Normals, a_rGl.m_Normals, a_rMesh.m_aNormals, shading::k_Normal, 3, GL_FLOAT);
    upload(Mesh::k_Uvs, a_rGl.m_Uvs, a_rMesh.m_aUvs, shading::k_Uv, 2, GL_FLOAT);
    upload(Mesh::k_Colours, a_rGl.m_Colours, a_rMesh.m_aColours, shading::k_Colour, 4, GL_UNSIGNED_BYTE);
}

void UploadIndices(const Mesh& a_rMesh, MeshGl& a_rGl)
{
    std::size_t total = 0;
    for (const Mesh::Part& rPart : a_rMesh.m_aParts)
        total += rPart.m_aIndices.size();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, a_rGl.m_Indices.GetOrMake(gl::Kind::Buffer));
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(total * sizeof(u16)), nullptr, GL_STATIC_DRAW);
    a_rGl.m_aParts.clear();
    u32 offset = 0;
    for (const Mesh::Part& rPart : a_rMesh.m_aParts)
    {
        const std::vector<u16>& aIndices = rPart.m_aIndices;
        u32 size = u32(aIndices.size() * sizeof(u16));
        bool sound =
            !aIndices.empty() && *std::max_element(aIndices.begin(), aIndices.end()) < a_rMesh.m_aPositions.size();
        if (sound)
            glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, offset, size, aIndices.data());
        a_rGl.m_aParts.push_back({offset, sound ? u32(aIndices.size()) : 0});
        offset += size;
    }
}

bool IsSound(const Skin& a_rSkin)
{
    return std::all_of(a_rSkin.m_aVertices.begin(), a_rSkin.m_aVertices.end(),
                       [nodes = a_rSkin.m_aInverseBind.size()](const Skin::Vertex& a_rVertex)
                       {
                           const auto& aBones = a_rVertex.m_aui8Bones;
                           return *std::max_element(aBones.begin(), aBones.end()) < nodes;
                       });
}

void UploadSkin(const Skin* a_pSkin, MeshGl& a_rGl)
{
    if (!a_pSkin || !IsSound(*a_pSkin) || !UploadArray(a_rGl.m_Skin, a_pSkin->m_aVertices, a_rGl.m_VertexCount, false))
    {
        a_rGl.m_Skin.Retire();
        glDisableVertexAttribArray(shading::k_Bones);
        glDisableVertexAttribArray(shading::k_Weights);
        return;
    }
    glEnableVertexAttribArray(shading::k_Bones);
    glVertexAttribIPointer(shading::k_Bones, 4, GL_UNSIGNED_BYTE, sizeof(Skin::Vertex),
                           gl::Offset(offsetof(Skin::Vertex, m_aui8Bones)));
    gl::SetAttribute(shading::k_Weights, 4, GL_FLOAT, sizeof(Skin::Vertex), offsetof(Skin::Vertex, m_afWeights));
}

} // namespace

MeshGl& MeshGl::Prepare(Mesh& a_rMesh)
{
    MeshGl& rGl = *a_rMesh.m_pGl;
    u8 changed = a_rMesh.m_ui8Changed;
    if (!rGl.m_VertexArray)
    {
        changed = Mesh::k_Everything;
        rGl.m_ui8Dynamic = 0;
        rGl.m_VertexArray.Make(gl::Kind::VertexArray);
    }
    else
    {
        rGl.m_ui8Dynamic |= changed;
    }
    gl::BindVertexArray(rGl.m_VertexArray.Get());
    if (!changed)
        return rGl;
    a_rMesh.m_ui8Changed = 0;

    std::size_t count = a_rMesh.m_aPositions.size();
    if ((changed & Mesh::k_Structure) || count != rGl.m_VertexCount)
        changed = Mesh::k_Everything;
    rGl.m_VertexCount = count;
    UploadVertices(a_rMesh, rGl, changed);
    if (changed & Mesh::k_Structure)
    {
        UploadSkin(a_rMesh.m_pSkin.get(), rGl);
        UploadIndices(a_rMesh, rGl);
    }
    return rGl;
}

void MeshGl::DrawPart(const Mesh& a_rMesh, u32 a_ui32Part, shading::MeshValues a_Object, u32 a_ui32Features,
                      u32 a_ui32Instances, const Figure* a_pFigure, const MeshSlice& a_rSlice) const
{
    const Part& rPart = m_aParts[a_ui32Part];
    if (rPart.m_ui32Count <= a_rSlice.m_ui32First)
        return;
    const u32 count = std::min(rPart.m_ui32Count - a_rSlice.m_ui32First, a_rSlice.m_ui32Count);
    const void* pFirst = gl::Offset(rPart.m_ui32Offset + a_rSlice.m_ui32First * sizeof(u16));

    const Material& rMaterial = shading::GetMaterialOrPlain(a_rMesh.m_aParts[a_ui32Part].m_pMaterial);
    const bool lit = a_rMesh.m_ui32Flags & Mesh::k_Lit;
    a_Object.m_Tint = shading::ToVec4(rMaterial.m_Colour);
    a_Object.m_fVertexColours = m_Colours && (a_rMesh.m_ui32Flags & Mesh::k_Prelit) ? 1.0f : 0.0f;
    a_Object.m_fAmbient = rMaterial.m_fAmbient;
    a_Object.m_fDiffuse = rMaterial.m_fDiffuse;
    a_Object.m_BaseColour = lit ? shading::Vec4{0, 0, 0, 1} : shading::Vec4{1, 1, 1, 1};
    shading::Surface surface(rMaterial);
    surface.m_pFigure = a_pFigure;
    surface.m_fMissing = a_rSlice.m_fMissing;
    surface.m_afHoles = a_rSlice.m_afHoles;
    surface.m_bFoot = a_rSlice.m_bFoot;
    shading::Use(a_Object, lit ? a_ui32Features | shading::k_Lit : a_ui32Features, GetState(), surface);

    // An input without an array has the value that was set last, by whatever was drawn before.
    if (!m_Normals)
        glVertexAttrib3f(shading::k_Normal, 0.0f, 0.0f, 0.0f);
    if (!m_Uvs)
        glVertexAttrib2f(shading::k_Uv, 0.0f, 0.0f);
    GLenum mode = a_rMesh.m_bStrip ? GL_TRIANGLE_STRIP : GL_TRIANGLES;
    if (a_ui32Instances)
        glDrawElementsInstanced(mode, GLsizei(count), GL_UNSIGNED_SHORT, pFirst, GLsizei(a_ui32Instances));
    else
        glDrawElements(mode, GLsizei(count), GL_UNSIGNED_SHORT, pFirst);
}

} // namespace gfx
