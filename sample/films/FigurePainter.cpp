#include "sample/films/FigurePainter.h"

#include "authoring/Pictures.h"
#include "platform/gfx/Skinning.h"

#include <algorithm>
#include <cmath>

// An evening sky over hills.
FigurePainter::FigurePainter()
{
    constexpr CKColour k_High = {104, 96, 168}, k_Low = {252, 178, 112}, k_Hill = {126, 110, 138},
                       k_Near = {112, 158, 84};
    const auto mix = [](CKColour a_A, CKColour a_B, f32 a_fB)
    {
        const auto part = [=](u8 a, u8 b) { return u8(std::lerp(f32(a), f32(b), a_fB)); };
        return CKColour{part(a_A.r, a_B.r), part(a_A.g, a_B.g), part(a_A.b, a_B.b), 255};
    };
    const f32 height = f32(m_Green.m_i32Height);
    for (i32 y = 0; y < m_Green.m_i32Height; ++y)
        for (i32 x = 0; x < m_Green.m_i32Width; ++x)
        {
            const f32 v = f32(y) / height;
            const f32 u = f32(x) / f32(m_Green.m_i32Width);
            CKColour colour = mix(k_High, k_Low, Ease(0.0f, 0.62f, v));
            if (v > 0.5f - 0.05f * std::sin(u * 7.0f + 0.6f) - 0.025f * std::sin(u * 17.0f))
                colour = mix(k_Hill, k_Low, Ease(0.66f, 0.4f, v) * 0.4f);
            if (v > 0.63f + 0.012f * std::sin(u * 9.0f + 2.0f))
                colour = Shade(k_Near, 0.8f + 0.35f * Ease(0.6f, 1.0f, v) + 0.06f * GetNoise(x, y, 8, 1024));
            m_Green.At(x, y) = colour;
        }
    m_Picture = m_Green;
}

// From his right and a little from above; he looks to the right, and half towards the viewer.
CKVector3 FigurePainter::Project(const CKVector3& a_vPoint)
{
    constexpr f32 k_fAcross = 0.42f, k_fAlong = 0.9075f, k_fFromAbove = 0.2f, k_fScale = 72.0f * k_i32Fine;
    const f32 distance = a_vPoint.x * k_fAlong - a_vPoint.z * k_fAcross;
    const f32 right = a_vPoint.x * k_fAcross + a_vPoint.z * k_fAlong;
    return {f32(k_i32Width * k_i32Fine) * 0.46f + right * k_fScale,
            f32(k_i32Height * k_i32Fine) * 0.87f - (a_vPoint.y + distance * k_fFromAbove) * k_fScale, distance};
}

void FigurePainter::AddTriangle(const std::array<CKVector3, 3>& a_avCorners, const CKVector3& a_vNormal,
                                CKColour a_Colour)
{
    constexpr CKVector3 k_vToSun = {-0.42f, 0.72f, 0.55f};
    Triangle triangle = {.m_avCorners = {}, .m_fDistance = 0.0f, .m_Colour = a_Colour};
    for (u32 i = 0; i < 3; ++i)
    {
        const CKVector3 v = Project(a_avCorners[i]);
        triangle.m_avCorners[i] = {v.x, v.y};
        triangle.m_fDistance += v.z;
    }
    const auto& [a, b, c] = triangle.m_avCorners;
    if ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x) >= 0.0f) // its back is seen
        return;
    const f32 light = std::max(DotVector3(a_vNormal, k_vToSun), 0.0f);
    triangle.m_Colour = Shade(a_Colour, 0.62f + 0.5f * light);
    triangle.m_Colour.a = 255;
    m_aTriangles.push_back(triangle);
}

void FigurePainter::Add(const gfx::Mesh& a_rMesh,
                        const std::function<void(u32 a_ui32Vertex, CKVector3&, CKVector3&)>& a_rPlace)
{
    std::vector<CKVector3> avPoints = a_rMesh.m_aPositions;
    std::vector<CKVector3> avNormals = a_rMesh.m_aNormals;
    for (u32 i = 0; i < avPoints.size(); ++i)
        a_rPlace(i, avPoints[i], avNormals[i]);
    for (const gfx::Mesh::Part& rPart : a_rMesh.m_aParts)
        for (std::size_t i = 0; i + 2 < rPart.m_aIndices.size(); i += 3)
        {
            const u16 a = rPart.m_aIndices[i], b = rPart.m_aIndices[i + 1], c = rPart.m_aIndices[i + 2];
            const CKVector3 vNormal = (avNormals[a] + avNormals[b] + avNormals[c]) * (1.0f / 3.0f);
            AddTriangle({avPoints[a], avPoints[b], avPoints[c]}, vNormal, rPart.m_pMaterial->m_Colour);
        }
}

void FigurePainter::Add(const gfx::Mesh& a_rMesh, const CKMatrix& a_rPlace)
{
    Add(a_rMesh,
        [&](u32, CKVector3& a_rvPoint, CKVector3& a_rvNormal)
        {
            a_rvPoint = TransformPoint(a_rPlace, a_rvPoint);
            a_rvNormal = TransformVector(a_rPlace, a_rvNormal);
        });
}

void FigurePainter::AddFigure(const gfx::Mesh& a_rBody, const gfx::Hierarchy& a_rPose, const Place& a_rPlace)
{
    const auto vectors = gfx::GetSkinVectors(*a_rBody.m_pSkin, a_rPose);
    Add(a_rBody,
        [&](u32 a_ui32Vertex, CKVector3& a_rvPoint, CKVector3& a_rvNormal)
        {
            gfx::PlaceSkinned(a_rBody.m_pSkin->m_aVertices[a_ui32Vertex], vectors, a_rvPoint, a_rvNormal);
            a_rPlace(a_rvPoint, a_rvNormal);
        });
}

// The two sides and the top that are seen.
void FigurePainter::DrawBlock(const CKVector3& a_vLow, const CKVector3& a_vHigh, CKColour a_Sides, CKColour a_Top)
{
    const auto addQuad = [&](const std::array<CKVector3, 4>& v, const CKVector3& a_vNormal, CKColour a_Colour)
    {
        for (const auto& [a, b, c] : {std::array{v[0], v[1], v[2]}, std::array{v[0], v[2], v[3]}})
        {
            AddTriangle({a, b, c}, a_vNormal, a_Colour);
            AddTriangle({a, c, b}, a_vNormal, a_Colour);
        }
    };
    const CKVector3 &l = a_vLow, &h = a_vHigh;
    addQuad({{{l.x, l.y, l.z}, {l.x, h.y, l.z}, {l.x, h.y, h.z}, {l.x, l.y, h.z}}}, {-1, 0, 0}, a_Sides);
    addQuad({{{l.x, l.y, h.z}, {l.x, h.y, h.z}, {h.x, h.y, h.z}, {h.x, l.y, h.z}}}, {0, 0, 1}, a_Sides);
    addQuad({{{l.x, h.y, l.z}, {h.x, h.y, l.z}, {h.x, h.y, h.z}, {l.x, h.y, h.z}}}, {0, 1, 0}, a_Top);
    std::ranges::for_each(m_aTriangles, [this](const Triangle& a_rTriangle) { Fill(a_rTriangle); });
    m_aTriangles.clear();
}

void FigurePainter::AddShadow(f32 a_fAhead, f32 a_fGround, f32 a_fHeight)
{
    const CKVector3 vMiddle = Project({0, a_fGround, a_fAhead});
    const f32 radius = 0.42f / (1.0f + 0.6f * std::max(a_fHeight, 0.0f)) * 72.0f * k_i32Fine;
    for (i32 y = std::max(i32(vMiddle.y - radius), 0); y < std::min(i32(vMiddle.y + radius), m_Picture.m_i32Height);
         ++y)
        for (i32 x = std::max(i32(vMiddle.x - radius), 0); x < std::min(i32(vMiddle.x + radius), m_Picture.m_i32Width);
             ++x)
        {
            const f32 away = std::hypot(f32(x) - vMiddle.x, (f32(y) - vMiddle.y) * 3.2f) / radius;
            CKColour& r = m_Picture.At(x, y);
            r = Shade(r, 1.0f - 0.42f * Ease(1.0f, 0.5f, away));
            r.a = 255;
        }
}

void FigurePainter::Fill(const Triangle& a_rTriangle)
{
    const auto& [a, b, c] = a_rTriangle.m_avCorners;
    const auto getSide = [](CKVector2 a_vFrom, CKVector2 a_vTo, f32 a_fX, f32 a_fY)
    { return (a_vTo.x - a_vFrom.x) * (a_fY - a_vFrom.y) - (a_vTo.y - a_vFrom.y) * (a_fX - a_vFrom.x); };
    const i32 left = std::max(i32(std::min({a.x, b.x, c.x})), 0);
    const i32 right = std::min(i32(std::max({a.x, b.x, c.x})) + 1, m_Picture.m_i32Width - 1);
    const i32 top = std::max(i32(std::min({a.y, b.y, c.y})), 0);
    const i32 bottom = std::min(i32(std::max({a.y, b.y, c.y})) + 1, m_Picture.m_i32Height - 1);
    constexpr f32 k_fSlack = 0.6f; // no gaps between neighbours
    for (i32 y = top; y <= bottom; ++y)
        for (i32 x = left; x <= right; ++x)
            if (getSide(a, b, f32(x), f32(y)) <= k_fSlack && getSide(b, c, f32(x), f32(y)) <= k_fSlack &&
                getSide(c, a, f32(x), f32(y)) <= k_fSlack)
                m_Picture.At(x, y) = a_rTriangle.m_Colour;
}

// In front of everything so far. From 0 to 1, from the top left; the size counts in heights.
void FigurePainter::DrawIcon(const gfx::Image& a_rIcon, CKVector2 a_vMiddle, f32 a_fSize)
{
    for (const Triangle& rTriangle : SortTriangles())
        Fill(rTriangle);
    m_aTriangles.clear();
    const f32 size = a_fSize * f32(m_Picture.m_i32Height);
    const i32 left = i32(a_vMiddle.x * f32(m_Picture.m_i32Width) - 0.5f * size);
    const i32 top = i32(a_vMiddle.y * f32(m_Picture.m_i32Height) - 0.5f * size);
    for (i32 y = 0; y < i32(size); ++y)
        for (i32 x = 0; x < i32(size); ++x)
        {
            const CKColour icon =
                a_rIcon.At(i32(f32(x) / size * f32(a_rIcon.m_i32Width)), i32(f32(y) / size * f32(a_rIcon.m_i32Height)));
            CKColour& r = m_Picture.At(std::clamp(left + x, 0, m_Picture.m_i32Width - 1),
                                       std::clamp(top + y, 0, m_Picture.m_i32Height - 1));
            const f32 alpha = f32(icon.a) / 255.0f;
            r = {u8(std::lerp(f32(r.r), f32(icon.r), alpha)), u8(std::lerp(f32(r.g), f32(icon.g), alpha)),
                 u8(std::lerp(f32(r.b), f32(icon.b), alpha)), 255};
        }
}

std::span<const FigurePainter::Triangle> FigurePainter::SortTriangles()
{
    std::ranges::sort(m_aTriangles, std::greater(), &Triangle::m_fDistance);
    return m_aTriangles;
}

void FigurePainter::Finish(gfx::Image& a_rPicture)
{
    for (const Triangle& rTriangle : SortTriangles())
        Fill(rTriangle);
    m_aTriangles.clear();
    for (i32 y = 0; y < k_i32Height; ++y)
        for (i32 x = 0; x < k_i32Width; ++x)
        {
            u32 aui32Sum[3] = {};
            for (i32 i = 0; i < k_i32Fine * k_i32Fine; ++i)
            {
                const CKColour& r = m_Picture.At(x * k_i32Fine + i % k_i32Fine, y * k_i32Fine + i / k_i32Fine);
                aui32Sum[0] += r.r;
                aui32Sum[1] += r.g;
                aui32Sum[2] += r.b;
            }
            constexpr u32 k_ui32Count = k_i32Fine * k_i32Fine;
            a_rPicture.At(x, y) = {u8(aui32Sum[0] / k_ui32Count), u8(aui32Sum[1] / k_ui32Count),
                                   u8(aui32Sum[2] / k_ui32Count), 255};
        }
    m_Picture = m_Green;
}
