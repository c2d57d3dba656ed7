#include "ui/widgets/CKGaugeShape.h"

#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CNode.h"

#include <algorithm>

namespace
{
CGeometry* GetGeometry(const CNode* a_pNode, bool a_bSecond)
{
    CGeometry* pFirst = a_pNode ? a_pNode->m_pFirstGeometry : nullptr;
    return a_bSecond && pFirst ? pFirst->m_pNextGeometry : pFirst;
}

// Null when it has fewer vertices.
gfx::Mesh* GetMesh(const CNode* a_pNode, bool a_bSecond, std::size_t a_Vertices)
{
    const CGeometry* pGeometry = GetGeometry(a_pNode, a_bSecond);
    gfx::Mesh* pMesh = pGeometry ? pGeometry->GetRenderGeometry() : nullptr;
    if (!pMesh || std::min(pMesh->m_aPositions.size(), pMesh->m_aUvs.size()) < a_Vertices)
        return nullptr;
    return pMesh;
}

void SetQuadUvs(gfx::Mesh& a_rMesh, const gfx::UvRect& a_rRect)
{
    std::ranges::copy(gfx::GetCorners(a_rRect), a_rMesh.m_aUvs.begin());
    a_rMesh.MarkChanged(gfx::Mesh::k_Uvs);
}
} // namespace

gfx::UvRect CKSheetCell::GetRect() const
{
    const u32 columns = std::max<u32>(m_ui8Columns, 1);
    const f32 width = 1.0f / f32(columns);
    const f32 height = 1.0f / f32(std::max<u32>(m_ui8Rows, 1));
    const f32 left = f32(m_ui8Cell % columns) * width;
    const f32 top = f32(m_ui8Cell / columns) * height;
    return {left, top, left + width, top + height};
}

void SetRadialGaugeFill(CNode* a_pNode, f32 a_fFill, const CKSheetCell& a_rCell)
{
    gfx::Mesh* pMesh = GetMesh(a_pNode, false, 3);
    if (!pMesh)
        return;
    const gfx::UvRect rect = a_rCell.GetRect();
    const auto getUv = [&](f32 a_fX, f32 a_fY)
    {
        return CKVector2{std::lerp(rect.left, rect.right, 0.5f + 0.5f * a_fX),
                         std::lerp(rect.top, rect.bottom, 0.5f - 0.5f * a_fY)};
    };
    const std::size_t last = std::min(pMesh->m_aPositions.size(), pMesh->m_aUvs.size()) - 1;
    pMesh->m_aUvs[0] = getUv(0.0f, 0.0f);
    for (std::size_t i = 1; i <= last; ++i)
    {
        const f32 angle = k_fTwoPi * (1.0f - a_fFill * f32(last - i) / f32(last - 1));
        const f32 x = std::sin(angle);
        const f32 y = std::cos(angle);
        pMesh->m_aPositions[i] = pMesh->m_aPositions[0] + CKVector3{x, y, 0.0f};
        pMesh->m_aUvs[i] = getUv(x, y);
    }
    pMesh->MarkChanged(gfx::Mesh::k_Positions | gfx::Mesh::k_Uvs);
}

void SetBarGaugeFill(CNode* a_pNode, const CKBarGauge& a_rBar, f32 a_fFill, const CKSheetCell& a_rCell, bool a_bSecond)
{
    gfx::Mesh* pMesh = GetMesh(a_pNode, a_bSecond, 4);
    if (!pMesh)
        return;
    std::vector<CKVector3>& rav = pMesh->m_aPositions;
    if (a_rBar.m_bToRight)
    {
        rav[3].x = (1.0f - a_fFill) * a_rBar.m_fWidth - (a_rBar.m_fWidth + a_rBar.m_fSlant);
        rav[0].x = rav[3].x + a_rBar.m_fSlant;
    }
    else
    {
        rav[2].x = a_fFill * a_rBar.m_fWidth;
        rav[1].x = rav[2].x + a_rBar.m_fSlant;
    }
    SetQuadUvs(*pMesh, a_rCell.GetRect());
    pMesh->MarkChanged(gfx::Mesh::k_Positions);
}

void SetQuadAtlasCell(CNode* a_pNode, const CKSheetCell& a_rCell)
{
    if (gfx::Mesh* pMesh = GetMesh(a_pNode, true, 4))
        SetQuadUvs(*pMesh, a_rCell.GetRect());
}

void SetChildMaterialTextures(CNode* a_pNode, gfx::Ref<gfx::Texture> a_pFirst, gfx::Ref<gfx::Texture> a_pSecond)
{
    const gfx::Ref<gfx::Texture> apTextures[] = {std::move(a_pFirst), std::move(a_pSecond)};
    for (const bool second : {false, true})
    {
        CGeometry* pGeometry = GetGeometry(a_pNode, second);
        if (!pGeometry || !pGeometry->m_pMaterial)
            continue;
        pGeometry->m_pMaterial->SetTexture(apTextures[second]);
        pGeometry->m_pMaterial->m_ui32Flags |= CMaterial::k_Alpha | CMaterial::k_Blending;
        pGeometry->ComputeRenderList();
    }
}
