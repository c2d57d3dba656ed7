#include "platform/gfx/Skinning.h"

#include <algorithm>

namespace gfx
{

using shading::Vec4;

std::span<const Vec4> GetSkinVectors(const Skin& a_rSkin, const Hierarchy& a_rHierarchy)
{
    static thread_local std::vector<Vec4> s_aVectors; // keeps its room; films are painted by several threads at once
    s_aVectors.clear();
    AppendSkinVectors(a_rSkin, &a_rHierarchy, s_aVectors);
    return s_aVectors;
}

void AppendSkinVectors(const Skin& a_rSkin, const Hierarchy* a_pHierarchy, std::vector<Vec4>& a_raVectors)
{
    static const CKMatrix k_Identity;
    std::size_t first = a_raVectors.size();
    a_raVectors.resize(first + 3 * a_rSkin.m_aInverseBind.size());
    Vec4* pOut = a_raVectors.data() + first;
    for (u32 i = 0; i < a_rSkin.m_aInverseBind.size(); ++i, pOut += 3)
    {
        CKMatrix matrix;
        if (a_pHierarchy)
            MultiplyMatrices(matrix, a_rSkin.m_aInverseBind[i],
                             i < a_pHierarchy->m_aMatrices.size() ? a_pHierarchy->m_aMatrices[i] : k_Identity);
        shading::StoreTransform(matrix, pOut);
    }
}

void PlaceSkinned(const Skin::Vertex& a_rVertex, std::span<const Vec4> a_aVectors, CKVector3& a_rvPosition,
                  CKVector3& a_rvNormal)
{
    Vec4 aRows[3];
    for (u32 i = 0; i < a_rVertex.m_aui8Bones.size(); ++i)
    {
        f32 weight = a_rVertex.m_afWeights[i];
        std::size_t first = 3 * std::size_t(a_rVertex.m_aui8Bones[i]);
        if (weight == 0.0f || first + 3 > a_aVectors.size())
            continue;
        for (u32 row = 0; row < 3; ++row)
        {
            const Vec4& rFrom = a_aVectors[first + row];
            aRows[row].x += weight * rFrom.x;
            aRows[row].y += weight * rFrom.y;
            aRows[row].z += weight * rFrom.z;
            aRows[row].w += weight * rFrom.w;
        }
    }
    auto apply = [&aRows](const CKVector3& a_v, f32 a_fW)
    {
        auto dot = [&](const Vec4& a_r) { return a_r.x * a_v.x + a_r.y * a_v.y + a_r.z * a_v.z + a_r.w * a_fW; };
        return CKVector3{dot(aRows[0]), dot(aRows[1]), dot(aRows[2])};
    };
    a_rvPosition = apply(a_rvPosition, 1.0f);
    a_rvNormal = apply(a_rvNormal, 0.0f);
}

} // namespace gfx
