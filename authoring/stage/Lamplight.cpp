#include "authoring/stage/Lamplight.h"

#include "authoring/Ease.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr Tint k_Candle = {1.0f, 0.72f, 0.34f};
constexpr f32 k_fDim = 0.07f; // it ends where less would be seen
} // namespace

static Model::Vertex Mix(const Model::Vertex& a_rFrom, const Model::Vertex& a_rTo, f32 a_fShare)
{
    Model::Vertex vertex = a_rFrom;
    vertex.m_vPoint = MixVector3(a_rFrom.m_vPoint, a_rTo.m_vPoint, a_fShare);
    vertex.m_vNormal = MixVector3(a_rFrom.m_vNormal, a_rTo.m_vNormal, a_fShare);
    return vertex;
}

void Lamplight::Add(const Batch& a_rBatch, bool a_bShines)
{
    std::size_t next = 0;
    for (const Batch::Obstacle& r : a_rBatch.m_aObstacles)
    {
        Add(a_rBatch, next, r.m_ui32First, a_bShines);
        next = r.m_ui32First + r.m_ui32Count;
        m_aObstacles.push_back(r);
        m_Obstacle = m_aObstacles.size();
        Add(a_rBatch, r.m_ui32First, next, a_bShines);
        m_Obstacle = 0;
    }
    Add(a_rBatch, next, a_rBatch.m_aui32Indices.size(), a_bShines);
}

void Lamplight::Add(const Model::Part& a_rPart, std::size_t a_From, std::size_t a_To, bool a_bShines)
{
    for (std::size_t i = a_From; i < a_To; i += 3)
    {
        Triangle triangle;
        for (std::size_t corner = 0; corner < 3; ++corner)
            triangle[corner] = a_rPart.m_aVertices[a_rPart.m_aui32Indices[i + corner]];
        if (a_bShines)
        {
            for (Model::Vertex& rVertex : triangle)
                rVertex.m_Tint = k_Candle;
            Emit(triangle);
        }
        else if (const std::vector<u32> aui32Lamps = FindLamps(triangle); !aui32Lamps.empty())
            Light(triangle, aui32Lamps);
    }
}

// It is drawn with fewer triangles, and stones lie on it.
void Lamplight::AddLand(Model::Part a_Land)
{
    constexpr f32 k_fHigher = 0.016f;
    for (Model::Vertex& rVertex : a_Land.m_aVertices)
        rVertex.m_vPoint.y += k_fHigher;
    Add(a_Land, false);
}

std::vector<u32> Lamplight::FindLamps(const Triangle& a_rTriangle) const
{
    const CKVector3 vMiddle =
        (a_rTriangle[0].m_vPoint + a_rTriangle[1].m_vPoint + a_rTriangle[2].m_vPoint) * (1.0f / 3.0f);
    f32 radius = 0.0f;
    for (const Model::Vertex& rVertex : a_rTriangle)
        radius = std::max(radius, DistanceVector3(rVertex.m_vPoint, vMiddle));
    std::vector<u32> aui32Lamps;
    for (u32 i = 0; i < m_raLamps.size(); ++i)
        if (IsWithinDistance(m_raLamps[i].centre, vMiddle, GetReach(m_raLamps[i]) + radius))
            aui32Lamps.push_back(i);
    return aui32Lamps;
}

// Triangles are halved until the light along their sides is even. So neighbours look the same where they meet.
void Lamplight::Light(const Triangle& a_rTriangle, const std::vector<u32>& a_raui32Lamps)
{
    std::size_t longest = 0;
    f32 length = 0.0f;
    bool bUneven = false;
    for (std::size_t i = 0; i < 3; ++i)
    {
        const Model::Vertex &a = a_rTriangle[i], &b = a_rTriangle[(i + 1) % 3];
        bUneven = bUneven || IsUneven(a, b, a_raui32Lamps);
        if (const f32 side = DistanceVector3(a.m_vPoint, b.m_vPoint); side > length)
        {
            length = side;
            longest = i;
        }
    }
    if (bUneven)
    {
        const std::vector<u32> aui32Lamps = FindLamps(a_rTriangle);
        if (aui32Lamps.empty())
            return;
        const Model::Vertex &a = a_rTriangle[longest], &b = a_rTriangle[(longest + 1) % 3],
                            &c = a_rTriangle[(longest + 2) % 3];
        const Model::Vertex middle = Mix(a, b, 0.5f);
        Light({a, middle, c}, aui32Lamps);
        Light({middle, b, c}, aui32Lamps);
        return;
    }
    Triangle lit = a_rTriangle;
    f32 brightest = 0.0f;
    for (Model::Vertex& rVertex : lit)
    {
        const f32 light = GetLight(rVertex, a_raui32Lamps);
        brightest = std::max(brightest, light);
        rVertex.m_Tint = k_Candle * light;
    }
    if (brightest > 0.0f)
        Emit(lit);
}

bool Lamplight::IsUneven(const Model::Vertex& a_rFrom, const Model::Vertex& a_rTo,
                         const std::vector<u32>& a_raui32Lamps) const
{
    constexpr f32 k_fShortest = 0.5f, k_fLongest = 2.6f; // metres
    constexpr f32 k_fSeen = 0.07f;
    const f32 length = DistanceVector3(a_rFrom.m_vPoint, a_rTo.m_vPoint);
    if (length < k_fShortest || length > k_fLongest)
        return length > k_fLongest;
    const f32 from = GetLight(a_rFrom, a_raui32Lamps), to = GetLight(a_rTo, a_raui32Lamps);
    return std::ranges::any_of(std::array{0.25f, 0.5f, 0.75f},
                               [&](f32 a_fShare)
                               {
                                   const f32 light = GetLight(Mix(a_rFrom, a_rTo, a_fShare), a_raui32Lamps);
                                   return std::abs(light - std::lerp(from, to, a_fShare)) > k_fSeen;
                               });
}

f32 Lamplight::GetLight(const Model::Vertex& a_rVertex, const std::vector<u32>& a_raui32Lamps) const
{
    constexpr f32 k_fWrap = 0.25f; // it comes round corners a little
    f32 light = 0.0f;
    for (const u32 lamp : a_raui32Lamps)
    {
        const CKSphere& rLamp = m_raLamps[lamp];
        CKVector3 vToLamp = rLamp.centre - a_rVertex.m_vPoint;
        const f32 share = NormalizeVector3(vToLamp) / GetReach(rLamp);
        if (share >= 1.0f)
            continue;
        const f32 facing = (DotVector3(vToLamp, a_rVertex.m_vNormal) + k_fWrap) / (1.0f + k_fWrap);
        const f32 near = 1.0f - share * share;
        light += std::max(facing, 0.0f) * near * near * std::min(0.85f * rLamp.radius, 1.2f);
    }
    return std::max(1.0f - k_fDim - std::exp(-1.3f * light), 0.0f);
}

void Lamplight::Emit(Triangle a_Triangle)
{
    constexpr f32 k_fLift = 0.004f; // less than between the parts of a door
    constexpr f32 k_fSquare = 24.0f, k_fMillimetres = 1000.0f;
    constexpr std::size_t k_MostVertices = 65000;
    const CKVector3& vFirst = a_Triangle[0].m_vPoint;
    Square& rSquare =
        m_Squares[{i32(std::floor(vFirst.x / k_fSquare)), i32(std::floor(vFirst.z / k_fSquare)), i32(m_Obstacle)}];
    if (rSquare.m_Part.m_aVertices.size() > k_MostVertices)
        return;
    for (Model::Vertex& rVertex : a_Triangle)
    {
        rVertex.m_vPoint += rVertex.m_vNormal * k_fLift;
        const CKVector3 vPoint = rVertex.m_vPoint * k_fMillimetres, vTint = rVertex.m_Tint * 255.0f;
        const auto [it, bNew] = rSquare.m_Vertices.try_emplace(
            {i32(vPoint.x), i32(vPoint.y), i32(vPoint.z), i32(vTint.x)}, u32(rSquare.m_Part.m_aVertices.size()));
        if (bNew)
            rSquare.m_Part.m_aVertices.push_back(rVertex);
        rSquare.m_Part.m_aui32Indices.push_back(it->second);
    }
}

std::vector<Batch> Lamplight::GetBatches() const
{
    constexpr std::size_t k_MostVertices = 65536;
    std::vector<Batch> aBatches;
    std::array<i32, 2> aiPlace = {};
    for (const auto& [key, rSquare] : m_Squares)
    {
        const auto& [x, z, obstacle] = key;
        const std::size_t vertices = rSquare.m_Part.m_aVertices.size();
        if (aBatches.empty() || std::exchange(aiPlace, {x, z}) != std::array{x, z} ||
            aBatches.back().m_aVertices.size() + vertices > k_MostVertices)
            aBatches.emplace_back();
        aBatches.back().Append(rSquare.m_Part,
                               obstacle ? std::optional(m_aObstacles[std::size_t(obstacle) - 1]) : std::nullopt, false);
    }
    return aBatches;
}
