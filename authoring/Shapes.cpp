#include "authoring/Shapes.h"

ShapeBuilder::ShapeBuilder(gfx::Ref<gfx::Texture> a_pTexture) : m_pMesh(gfx::Mesh::Create())
{
    m_pMesh->m_ui32Flags = gfx::Mesh::k_Prelit | gfx::Mesh::k_ModulateColour;
    m_pMesh->m_aParts.resize(1);
    m_pMesh->m_aParts[0].m_pMaterial = gfx::Material::Create();
    m_pMesh->m_aParts[0].m_pMaterial->m_pTexture = std::move(a_pTexture);
}

void ShapeBuilder::AddFace(std::span<const CKVector3> a_avCorners, std::span<const CKVector2> a_avUvs)
{
    CKVector3 vNormal = CrossVector3(a_avCorners[1] - a_avCorners[0], a_avCorners[2] - a_avCorners[0]);
    NormalizeVector3(vNormal);
    const u16 first = u16(m_pMesh->m_aPositions.size());
    for (std::size_t i = 0; i < a_avCorners.size(); ++i)
    {
        AddVertex(a_avCorners[i], vNormal, a_avUvs[i]);
        if (i >= 2)
            for (std::size_t corner : {std::size_t(0), i - 1, i})
                m_pMesh->m_aParts[0].m_aIndices.push_back(u16(first + corner));
    }
}

void ShapeBuilder::AddQuad(const std::array<CKVector3, 4>& a_avCorners, CKVector2 a_vTimes)
{
    const CKVector2 avUvs[] = {{0, 0}, {0, a_vTimes.y}, a_vTimes, {a_vTimes.x, 0}};
    AddFace(a_avCorners, avUvs);
}

void ShapeBuilder::AddPicture(const CKVector3& a_vCentre, f32 a_fWidth, f32 a_fHeight)
{
    const f32 x = a_fWidth * 0.5f;
    const f32 y = a_fHeight * 0.5f;
    AddQuad({a_vCentre + CKVector3{x, y, 0}, a_vCentre + CKVector3{x, -y, 0}, a_vCentre + CKVector3{-x, -y, 0},
             a_vCentre + CKVector3{-x, y, 0}});
}

void ShapeBuilder::AddBlock(const CKVector3& a_vLow, const CKVector3& a_vHigh, f32 a_fTextureSize, bool a_bTop)
{
    const CKVector3 &a = a_vLow, &b = a_vHigh;
    const CKVector3 vTimes = (b - a) * (1.0f / a_fTextureSize);
    const std::array<CKVector2, 4> avGround = {{{a.x, a.z}, {b.x, a.z}, {b.x, b.z}, {a.x, b.z}}};
    for (std::size_t i = 0; i < 4; ++i)
    {
        const CKVector2 &vLeft = avGround[(i + 1) % 4], &vRight = avGround[i]; // from outside
        AddQuad(
            {{{vLeft.x, b.y, vLeft.y}, {vLeft.x, a.y, vLeft.y}, {vRight.x, a.y, vRight.y}, {vRight.x, b.y, vRight.y}}},
            {i % 2 == 0 ? vTimes.x : vTimes.z, vTimes.y});
    }
    if (a_bTop)
        AddQuad({{{a.x, b.y, a.z}, {a.x, b.y, b.z}, {b.x, b.y, b.z}, {b.x, b.y, a.z}}}, {vTimes.x, vTimes.z});
}

void ShapeBuilder::AddBall(const CKVector3& a_vCentre, f32 a_fRadius, u32 a_ui32Rings)
{
    const f32 step = k_fPi / f32(a_ui32Rings);
    const u32 columns = 2 * a_ui32Rings + 1;
    for (u32 ring = 0; ring <= a_ui32Rings; ++ring)
        for (u32 column = 0; column < columns; ++column)
        {
            const f32 down = step * f32(ring);
            const f32 around = step * f32(column);
            const CKVector3 vNormal = {std::sin(down) * std::sin(around), std::cos(down),
                                       std::sin(down) * std::cos(around)};
            const u32 last = u32(m_pMesh->m_aPositions.size());
            AddVertex(a_vCentre + vNormal * a_fRadius, vNormal, {around / k_fTwoPi, down / k_fPi});
            if (ring > 0 && column > 0)
                for (u32 back : {columns + 1, 1u, 0u, columns + 1, 0u, columns})
                    m_pMesh->m_aParts[0].m_aIndices.push_back(u16(last - back));
        }
}

void ShapeBuilder::AddVertex(const CKVector3& a_vPosition, const CKVector3& a_vNormal, const CKVector2& a_vUv)
{
    const u8 grey = u8(255.0f * (0.55f + 0.45f * std::max(0.0f, DotVector3(a_vNormal, k_vToSun))));
    m_pMesh->m_aPositions.push_back(a_vPosition);
    m_pMesh->m_aNormals.push_back(a_vNormal);
    m_pMesh->m_aUvs.push_back(a_vUv);
    m_pMesh->m_aColours.push_back({grey, grey, grey, 255});
}
