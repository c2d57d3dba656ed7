#include "platform/gfx/Mesh.h"

#include "platform/gfx/Enclose.h"
#include "platform/gfx/MeshGl.h"
#include "platform/gfx/Shading.h"

#include <algorithm>
#include <cmath>
#include <cstddef>

namespace gfx
{

Mesh::Mesh() = default;
Mesh::~Mesh() = default;

Ref<Mesh> Mesh::Create()
{
    return Ref<Mesh>::Adopt(new Mesh);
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
    glBindBuffer(GL_ARRAY_BUFFER, a_rBuffer ? a_rBuffer.Get() : a_rBuffer.Make(gl::Kind::Buffer));
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(a_aData.size() * sizeof(T)), a_aData.data(),
                 a_bDynamic ? GL_STREAM_DRAW : GL_STATIC_DRAW);
    return true;
}

void Enable(u32 a_ui32Attribute, bool a_bOn)
{
    if (a_bOn)
        glEnableVertexAttribArray(a_ui32Attribute);
    else
        glDisableVertexAttribArray(a_ui32Attribute);
}

void UploadIndices(const Mesh& a_rMesh, MeshGl& a_rGl)
{
    std::size_t total = 0;
    for (const Mesh::Part& rPart : a_rMesh.m_aParts)
        total += rPart.m_aIndices.size();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER,
                 a_rGl.m_Indices ? a_rGl.m_Indices.Get() : a_rGl.m_Indices.Make(gl::Kind::Buffer));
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

} // namespace

MeshGl& MeshGl::Prepare(Mesh& a_rMesh)
{
    if (!a_rMesh.m_pGl)
        a_rMesh.m_pGl = std::make_unique<MeshGl>();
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
    auto upload = [&](Mesh::Array a_eArray, gl::Name& a_rBuffer, const auto& a_aData, u32 a_ui32Attribute,
                      i32 a_i32Size, GLenum a_eType)
    {
        if (!(changed & a_eArray))
            return false;
        bool any = UploadArray(a_rBuffer, a_aData, count, rGl.m_ui8Dynamic & a_eArray);
        Enable(a_ui32Attribute, any);
        if (any)
            glVertexAttribPointer(a_ui32Attribute, a_i32Size, a_eType, a_eType == GL_UNSIGNED_BYTE, 0, nullptr);
        return any;
    };
    upload(Mesh::k_Positions, rGl.m_Positions, a_rMesh.m_aPositions, shading::k_Position, 3, GL_FLOAT);
    upload(Mesh::k_Normals, rGl.m_Normals, a_rMesh.m_aNormals, shading::k_Normal, 3, GL_FLOAT);
    upload(Mesh::k_Uvs, rGl.m_Uvs, a_rMesh.m_aUvs, shading::k_Uv, 2, GL_FLOAT);
    if (changed & Mesh::k_Colours)
        rGl.m_bColours =
            upload(Mesh::k_Colours, rGl.m_Colours, a_rMesh.m_aColours, shading::k_Colour, 4, GL_UNSIGNED_BYTE);
    if (changed & Mesh::k_Structure)
    {
        static const std::vector<Skin::Vertex> k_aNone;
        const Skin* pSkin = a_rMesh.m_pSkin && IsSound(*a_rMesh.m_pSkin) ? a_rMesh.m_pSkin.get() : nullptr;
        rGl.m_bSkin = UploadArray(rGl.m_Skin, pSkin ? pSkin->m_aVertices : k_aNone, count, false);
        Enable(shading::k_Bones, rGl.m_bSkin);
        Enable(shading::k_Weights, rGl.m_bSkin);
        if (rGl.m_bSkin)
        {
            constexpr GLsizei k_iStride = sizeof(Skin::Vertex);
            glVertexAttribIPointer(shading::k_Bones, 4, GL_UNSIGNED_BYTE, k_iStride,
                                   gl::Offset(offsetof(Skin::Vertex, m_aui8Bones)));
            glVertexAttribPointer(shading::k_Weights, 4, GL_FLOAT, GL_FALSE, k_iStride,
                                  gl::Offset(offsetof(Skin::Vertex, m_afWeights)));
        }
        UploadIndices(a_rMesh, rGl);
    }
    return rGl;
}

u32 MeshGl::SetObject(const Mesh& a_rMesh, shading::ObjectValues& a_rObject) const
{
    bool prelit = m_bColours && (a_rMesh.m_ui32Flags & Mesh::k_Prelit);
    bool lit = a_rMesh.m_ui32Flags & Mesh::k_Lit;
    f32 base = lit ? 0.0f : 1.0f;
    a_rObject[4].y = prelit ? 1.0f : 0.0f;
    a_rObject[5] = {base, base, base, 1.0f};
    return lit ? u32(shading::k_Lit) : 0;
}

void MeshGl::DrawPart(u32 a_ui32Part, const Mesh& a_rMesh, u32 a_ui32Instances) const
{
    // An input without an array has the value that was set last, by whatever was drawn before.
    if (!m_Normals)
        glVertexAttrib3f(shading::k_Normal, 0.0f, 0.0f, 0.0f);
    if (!m_Uvs)
        glVertexAttrib2f(shading::k_Uv, 0.0f, 0.0f);
    const Part& rPart = m_aParts[a_ui32Part];
    GLenum mode = a_rMesh.m_bStrip ? GL_TRIANGLE_STRIP : GL_TRIANGLES;
    if (a_ui32Instances)
        glDrawElementsInstanced(mode, GLsizei(rPart.m_ui32Count), GL_UNSIGNED_SHORT, gl::Offset(rPart.m_ui32Offset),
                                GLsizei(a_ui32Instances));
    else
        glDrawElements(mode, GLsizei(rPart.m_ui32Count), GL_UNSIGNED_SHORT, gl::Offset(rPart.m_ui32Offset));
}

} // namespace gfx
