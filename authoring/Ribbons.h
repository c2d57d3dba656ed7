#pragma once

// Strips for the players of trails and arcs, who bend them.

#include "platform/gfx/Mesh.h"

#include <span>

enum class RibbonOrder : u8 // of a ribbon's vertices
{
    PairByPair, // arcs
    EdgeByEdge, // trails
};

// Several ribbons in one mesh, each with so many pairs of vertices. They are seen from both sides; u runs along them.
inline gfx::Ref<gfx::Mesh> MakeRibbons(std::span<const u32> a_aui32Pairs, RibbonOrder a_eOrder)
{
    gfx::Ref<gfx::Mesh> pMesh = gfx::Mesh::Create();
    pMesh->m_ui32Flags = gfx::Mesh::k_Prelit | gfx::Mesh::k_ModulateColour;
    pMesh->m_bStrip = true;
    gfx::Mesh::Part& rPart = pMesh->m_aParts.emplace_back();
    rPart.m_pMaterial = gfx::Material::Create();
    std::vector<u16>& raIndices = rPart.m_aIndices;
    for (u32 pairs : a_aui32Pairs)
    {
        const u32 first = u32(pMesh->m_aPositions.size());
        const auto getVertex = [&](u32 a_ui32Pair, u32 a_ui32Edge)
        {
            return first + (a_eOrder == RibbonOrder::EdgeByEdge ? a_ui32Edge * pairs + a_ui32Pair
                                                                : 2 * a_ui32Pair + a_ui32Edge);
        };
        pMesh->m_aPositions.resize(first + 2 * pairs);
        pMesh->m_aColours.resize(first + 2 * pairs);
        pMesh->m_aUvs.resize(first + 2 * pairs);
        for (u32 side : {0u, 1u})
        {
            if (!raIndices.empty()) // two triangles without a surface lead on
                raIndices.insert(raIndices.end(), {raIndices.back(), u16(getVertex(0, side))});
            for (u32 pair = 0; pair < pairs; ++pair)
                for (u32 edge : {side, 1 - side})
                {
                    pMesh->m_aUvs[getVertex(pair, edge)] = {f32(pair) / f32(pairs - 1), f32(edge)};
                    raIndices.push_back(u16(getVertex(pair, edge)));
                }
        }
    }
    return pMesh;
}

// In a colour that fades along them.
inline gfx::Ref<gfx::Mesh> MakeFadingRibbons(std::span<const u32> a_aui32Pairs, RibbonOrder a_eOrder, CKColour a_Colour)
{
    gfx::Ref<gfx::Mesh> pMesh = MakeRibbons(a_aui32Pairs, a_eOrder);
    for (std::size_t i = 0; i < pMesh->m_aColours.size(); ++i)
    {
        pMesh->m_aColours[i] = a_Colour;
        pMesh->m_aColours[i].a = u8(f32(a_Colour.a) * (1.0f - pMesh->m_aUvs[i].x));
    }
    return pMesh;
}
