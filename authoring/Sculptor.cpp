#include "authoring/Sculptor.h"

#include <algorithm>

Sculptor::Sculptor(f32 a_fDetail) : m_pMesh(gfx::Mesh::Create()), m_fDetail(a_fDetail)
{
    m_pMesh->m_ui32Flags = gfx::Mesh::k_Lit;
    GetIndices({}); // the first material takes its geometry's colour, which is white
}

void Sculptor::MoveWith(Bones a_Bones)
{
    m_Bones = std::move(a_Bones);
    if (!m_pMesh->m_pSkin)
        m_pMesh->m_pSkin = std::make_unique<gfx::Skin>();
}

void Sculptor::MoveWith(u8 a_ui8Bone)
{
    MoveWith([a_ui8Bone](const CKVector3&) { return Share({}, a_ui8Bone, 1.0f); });
}

void Sculptor::AddShape(CKColour a_Colour, const Outline& a_rOutline, const Bend& a_rBend, u32 a_ui32Sides)
{
    const u32 sides = CountSides(a_ui32Sides);
    gfx::Mesh& rMesh = *m_pMesh;
    const std::size_t first = rMesh.m_aPositions.size();
    std::vector<u16> aCorners; // ring by ring; all of a closed one are the same vertex
    for (const Ring& rRing : a_rOutline)
        for (u32 side = 0; side < sides; ++side)
        {
            const f32 angle = k_fTwoPi * f32(side) / f32(sides);
            if (side == 0 || rRing.m_fRadius > 0.0f)
                rMesh.m_aPositions.push_back(
                    a_rBend({std::sin(angle) * rRing.m_fRadius, rRing.m_fHeight, std::cos(angle) * rRing.m_fRadius}));
            aCorners.push_back(u16(rMesh.m_aPositions.size() - 1));
        }

    rMesh.m_aNormals.resize(rMesh.m_aPositions.size());
    std::vector<u16>& raIndices = GetIndices(a_Colour);
    for (std::size_t i = 0; i + sides < aCorners.size(); ++i)
    {
        const std::size_t next = i - i % sides + (i + 1) % sides;
        AddTriangle(raIndices, {aCorners[i], aCorners[i + sides], aCorners[next + sides]});
        AddTriangle(raIndices, {aCorners[i], aCorners[next + sides], aCorners[next]});
    }

    for (std::size_t i = first; i < rMesh.m_aPositions.size(); ++i)
    {
        NormalizeVector3(rMesh.m_aNormals[i]);
        if (m_Bones)
            rMesh.m_pSkin->m_aVertices.push_back(m_Bones(rMesh.m_aPositions[i]));
    }
}

void Sculptor::AddBall(CKColour a_Colour, const Bend& a_rBend, u32 a_ui32Sides)
{
    const u32 bands = CountSides(a_ui32Sides) * 2 / 3;
    Outline outline;
    for (u32 i = 0; i <= bands; ++i)
    {
        const f32 angle = k_fPi * f32(i) / f32(bands);
        outline.push_back({std::cos(angle), i == bands ? 0.0f : std::sin(angle)});
    }
    AddShape(a_Colour, outline, a_rBend, a_ui32Sides);
}

void Sculptor::AddColumn(CKColour a_Colour, const Outline& a_rOutline, const CKVector3& a_vPlace, f32 a_fDepth,
                         u32 a_ui32Sides)
{
    const auto place = [&](const CKVector3& v) { return a_vPlace + CKVector3{v.x, v.y, v.z * a_fDepth}; };
    AddShape(a_Colour, a_rOutline, place, a_ui32Sides);
}

void Sculptor::AddEgg(CKColour a_Colour, const CKVector3& a_vCentre, const CKVector3& a_vRadii, u32 a_ui32Sides)
{
    const auto place = [&](const CKVector3& v) {
        return a_vCentre + CKVector3{v.x * a_vRadii.x, v.y * a_vRadii.y, v.z * a_vRadii.z};
    };
    AddBall(a_Colour, place, a_ui32Sides);
}

void Sculptor::AddHandle(CKColour a_Colour, f32 a_fHalfWidth, f32 a_fHeight, f32 a_fThickness)
{
    constexpr u32 k_ui32Steps = 8;
    Outline rod; // its heights are angles
    for (u32 i = 0; i <= k_ui32Steps; ++i)
        rod.push_back({k_fPi * f32(k_ui32Steps - i) / k_ui32Steps, a_fThickness});
    const auto arch = [&](const CKVector3& v) {
        return CKVector3{v.x, (a_fHeight + v.z) * std::sin(v.y) - a_fHeight, (a_fHalfWidth + v.z) * std::cos(v.y)};
    };
    AddShape(a_Colour, rod, arch, 5);
}

u32 Sculptor::CountSides(u32 a_ui32Wanted) const
{
    return std::max(4u, u32(f32(a_ui32Wanted) * m_fDetail));
}

// Of the part that has this colour.
std::vector<u16>& Sculptor::GetIndices(CKColour a_Colour)
{
    for (gfx::Mesh::Part& rPart : m_pMesh->m_aParts)
        if (rPart.m_pMaterial->m_Colour == a_Colour)
            return rPart.m_aIndices;
    gfx::Mesh::Part& rPart = m_pMesh->m_aParts.emplace_back();
    rPart.m_pMaterial = gfx::Material::Create();
    rPart.m_pMaterial->m_Colour = a_Colour;
    return rPart.m_aIndices;
}

// Its corners' normals lean its way, the more the larger it is.
void Sculptor::AddTriangle(std::vector<u16>& a_raIndices, const std::array<u16, 3>& a_aui16Corners)
{
    const auto [a, b, c] = a_aui16Corners;
    if (b == c || c == a)
        return;
    const std::vector<CKVector3>& ravPoints = m_pMesh->m_aPositions;
    const CKVector3 vNormal = CrossVector3(ravPoints[b] - ravPoints[a], ravPoints[c] - ravPoints[a]);
    for (u16 corner : a_aui16Corners)
    {
        a_raIndices.push_back(corner);
        m_pMesh->m_aNormals[corner] += vNormal;
    }
}

gfx::Skin::Vertex Share(gfx::Skin::Vertex a_Vertex, u8 a_ui8Bone, f32 a_fShare)
{
    auto& rafWeights = a_Vertex.m_afWeights;
    for (f32& rfWeight : rafWeights)
        rfWeight *= 1.0f - a_fShare;
    const std::size_t slot = std::ranges::min_element(rafWeights) - rafWeights.begin();
    rafWeights[slot] += a_fShare;
    a_Vertex.m_aui8Bones[slot] = a_ui8Bone;
    return a_Vertex;
}
