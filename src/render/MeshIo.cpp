#include "render/MeshIo.h"

#include "render/MaterialIo.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

template <>
inline constexpr bool k_bPlainInFile<gfx::Skin::Vertex> = true;
static_assert(sizeof(gfx::Skin::Vertex) == 20);

namespace
{
template <class T>
bool AreNumbers(const std::vector<T>& a_aVectors)
{
    static_assert(sizeof(T) % sizeof(f32) == 0);
    const f32* pFirst = reinterpret_cast<const f32*>(a_aVectors.data());
    return std::all_of(pFirst, pFirst + a_aVectors.size() * (sizeof(T) / sizeof(f32)),
                       [](f32 a_f) { return std::isfinite(a_f); });
}

bool IsSound(const gfx::Skin& a_rSkin, std::size_t a_VertexCount)
{
    for (const gfx::Skin::Vertex& rVertex : a_rSkin.m_aVertices)
        for (std::size_t i = 0; i < rVertex.m_aui8Bones.size(); ++i)
            if (rVertex.m_aui8Bones[i] >= a_rSkin.m_aInverseBind.size() || !std::isfinite(rVertex.m_afWeights[i]))
                return false;
    return a_rSkin.m_aVertices.size() == a_VertexCount;
}

// Null for a mesh that can be drawn.
const char* FindFault(const gfx::Mesh& a_rMesh)
{
    std::size_t count = a_rMesh.m_aPositions.size();
    auto fits = [count](const auto& a_aArray) { return a_aArray.empty() || a_aArray.size() == count; };
    if (!fits(a_rMesh.m_aNormals) || !fits(a_rMesh.m_aUvs) || !fits(a_rMesh.m_aColours))
        return "its arrays differ in length";
    if (!AreNumbers(a_rMesh.m_aPositions) || !AreNumbers(a_rMesh.m_aNormals) || !AreNumbers(a_rMesh.m_aUvs))
        return "a vertex is not a number";
    for (const gfx::Mesh::Part& rPart : a_rMesh.m_aParts)
    {
        if (!rPart.m_aIndices.empty() && *std::max_element(rPart.m_aIndices.begin(), rPart.m_aIndices.end()) >= count)
            return "a triangle refers to a vertex that it lacks";
    }
    if (a_rMesh.m_pSkin && !IsSound(*a_rMesh.m_pSkin, count))
        return "its skin doesn't fit its vertices or bones";
    return nullptr;
}

void Refuse(CKBodyIo& a_rIo, gfx::Ref<gfx::Mesh>& a_rpMesh, u32 a_ui32Position, const char* a_szFault)
{
    const gfx::Texture* pTexture = nullptr;
    for (const gfx::Mesh::Part& rPart : a_rpMesh->m_aParts)
        pTexture = pTexture ? pTexture : rPart.m_pMaterial->m_pTexture.Get();
    std::fprintf(stderr, "mesh with the texture \"%s\" at byte %u of its file: %s\n",
                 pTexture ? pTexture->GetName() : "", a_ui32Position, a_szFault);
    a_rIo.MarkDamaged("holds a damaged mesh, which isn't shown");
    a_rpMesh = nullptr;
}
} // namespace

void TransferBody(CKBodyIo& a_rIo, gfx::Ref<gfx::Mesh>& a_rpMesh)
{
    u32 position = a_rIo.Tell();
    if (a_rIo.IsReading() || !a_rpMesh)
        a_rpMesh = gfx::Mesh::Create();
    gfx::Mesh& rMesh = *a_rpMesh;
    a_rIo.Fields(rMesh.m_ui32Flags, rMesh.m_bStrip);
    a_rIo.Counted<u32>(rMesh.m_aPositions);
    a_rIo.Counted<u32>(rMesh.m_aNormals);
    a_rIo.Counted<u32>(rMesh.m_aUvs);
    a_rIo.Counted<u32>(rMesh.m_aColours);
    a_rIo.CountedRecords<u16>(rMesh.m_aParts,
                              [](CKBodyIo& r, gfx::Mesh::Part& a_rPart)
                              {
                                  r.Fields(a_rPart.m_pMaterial);
                                  r.Counted<u32>(a_rPart.m_aIndices);
                              });
    bool skinned = rMesh.m_pSkin != nullptr;
    a_rIo.Fields(skinned);
    if (skinned)
    {
        if (a_rIo.IsReading())
            rMesh.m_pSkin = std::make_unique<gfx::Skin>();
        a_rIo.Counted<u16>(rMesh.m_pSkin->m_aInverseBind);
        a_rIo.Counted<u32>(rMesh.m_pSkin->m_aVertices);
    }
    if (!a_rIo.IsReading())
        return;
    if (const char* szFault = FindFault(rMesh))
        Refuse(a_rIo, a_rpMesh, position, szFault);
    else
        rMesh.MarkChanged();
}
