#include "sample/figures/FigurePaint.h"

#include "authoring/World.h"
#include "engine/CKSaveSeal.h"
#include "platform/gfx/Mesh.h"
#include "render/CAnimatedNode.h"

#include <cstdio>

void figure::PaintInOne(SampleLevel& a_rLevel, gfx::Mesh& a_rMesh, std::optional<CKColour> a_But)
{
    constexpr i32 k_i32Colours = 16;
    if (a_rMesh.m_aParts.size() < 2 || a_rMesh.m_aParts.size() > k_i32Colours)
        return;
    gfx::Image colours(k_i32Colours, 1);
    std::vector<u16> aui16All;
    std::vector<gfx::Mesh::Part> aParts;
    a_rMesh.m_aUvs.resize(a_rMesh.m_aPositions.size());
    for (i32 i = 0; i < i32(a_rMesh.m_aParts.size()); ++i)
    {
        gfx::Mesh::Part& rPart = a_rMesh.m_aParts[std::size_t(i)];
        if (rPart.m_pMaterial->m_Colour == a_But)
        {
            aParts.push_back(std::move(rPart));
            continue;
        }
        colours.At(i, 0) = rPart.m_pMaterial->m_Colour;
        for (const u16 ui16Corner : rPart.m_aIndices)
            a_rMesh.m_aUvs[ui16Corner] = {(f32(i) + 0.5f) / k_i32Colours, 0.5f};
        aui16All.insert(aui16All.end(), rPart.m_aIndices.begin(), rPart.m_aIndices.end());
    }

    char szName[16];
    const auto* pBytes = reinterpret_cast<const u8*>(colours.m_aPixels.data());
    std::snprintf(szName, sizeof(szName), "paint%08X",
                  GetChecksum({pBytes, colours.m_aPixels.size() * sizeof(CKColour)}));
    gfx::Mesh::Part& rWhole = aParts.emplace_back(gfx::Material::Create(), std::move(aui16All));
    rWhole.m_pMaterial->m_pTexture = a_rLevel.AddTexture(szName, colours);
    a_rMesh.m_aParts = std::move(aParts);
}

void figure::LetGiveWay(Scenery& a_rScenery, CNode& a_rNode)
{
    for (CGeometry* pGeometry = a_rNode.m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
    {
        if (!pGeometry->m_pMaterial)
            a_rScenery.AddMaterial(*pGeometry);
        pGeometry->m_pMaterial->m_ui32Flags |= CMaterial::k_GivesWay;
    }
    const auto* pFigure = CastTo<CAnimatedNode>(&a_rNode);
    for (CSGLeaf* pThing = pFigure ? pFigure->m_pFirstBoneChild : nullptr; pThing; pThing = pThing->m_pNextSibling)
        if (auto* pNode = CastTo<CNode>(pThing))
            LetGiveWay(a_rScenery, *pNode);
}
