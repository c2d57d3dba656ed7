#include "authoring/stage/Daylight.h"

Daylight::ShadowMap::ShadowMap(const CKVector3& a_vToLight, f32 a_fReach, f32 a_fPixelSize)
    : m_vToLight(GetUnit(a_vToLight))
    , m_fPixelSize(a_fPixelSize)
    , m_i32Size(i32(2.0f * a_fReach / a_fPixelSize))
    , m_vRight(GetUnit(CrossVector3(k_vUpwards, m_vToLight)))
    , m_vUp(CrossVector3(m_vToLight, m_vRight))
    , m_afNearness(std::size_t(m_i32Size) * m_i32Size, -CKBox::k_fLargest)
{
}

CKVector3 Daylight::ShadowMap::Project(const CKVector3& a_vPoint) const
{
    const f32 middle = f32(m_i32Size) * 0.5f;
    return {DotVector3(a_vPoint, m_vRight) / m_fPixelSize + middle, DotVector3(a_vPoint, m_vUp) / m_fPixelSize + middle,
            DotVector3(a_vPoint, m_vToLight)};
}

void Daylight::ShadowMap::Add(const Model::Part& a_rPart)
{
    const auto getCorner = [&](std::size_t a_Index)
    { return Project(a_rPart.m_aVertices[a_rPart.m_aui32Indices[a_Index]].m_vPoint); };
    for (std::size_t i = 0; i < a_rPart.m_aui32Indices.size(); i += 3)
        AddTriangle(getCorner(i), getCorner(i + 1), getCorner(i + 2));
}

void Daylight::ShadowMap::AddTriangle(const CKVector3& a, const CKVector3& b, const CKVector3& c)
{
    const CKVector3 ab = b - a, ac = c - a;
    const f32 area = ab.x * ac.y - ab.y * ac.x;
    if (area <= 0.0f) // it looks away
        return;
    const auto [left, right] = std::minmax({a.x, b.x, c.x});
    const auto [top, bottom] = std::minmax({a.y, b.y, c.y});
    for (i32 row = std::max(i32(std::ceil(top)), 0); row <= std::min(i32(bottom), m_i32Size - 1); ++row)
        for (i32 column = std::max(i32(std::ceil(left)), 0); column <= std::min(i32(right), m_i32Size - 1); ++column)
        {
            const f32 x = f32(column) - a.x, y = f32(row) - a.y;
            const f32 toB = (x * ac.y - y * ac.x) / area, toC = (y * ab.x - x * ab.y) / area;
            f32& rfNearness = m_afNearness[row * m_i32Size + column];
            if (toB >= 0.0f && toC >= 0.0f && toB + toC <= 1.0f)
                rfNearness = std::max(rfNearness, a.z + toB * ab.z + toC * ac.z);
        }
}

f32 Daylight::ShadowMap::GetLitShare(const CKVector3& a_vPoint, f32 a_fShiftX, f32 a_fShiftY) const
{
    const CKVector3 v = Project(a_vPoint) + CKVector3{a_fShiftX, a_fShiftY, 2.0f * m_fPixelSize};
    const i32 column = i32(v.x), row = i32(v.y);
    if (std::min(column, row) < 1 || std::max(column, row) >= m_i32Size - 1)
        return 1.0f;
    const f32 across = v.x - f32(column), down = v.y - f32(row);
    const auto getRow = [&](const f32* a_pLeft)
    { return f32(a_pLeft[0] < v.z) * (1.0f - across) + f32(a_pLeft[1] < v.z) * across; };
    const f32* pCorner = &m_afNearness[row * m_i32Size + column];
    return getRow(pCorner) * (1.0f - down) + getRow(pCorner + m_i32Size) * down;
}

void Daylight::PrepareShadows(f32 a_fReach)
{
    constexpr u32 k_ui32SkyParts = 10;
    m_SunOnThings.emplace(m_Hour.m_vToSun, a_fReach, 0.1f);
    m_SunOnLand.emplace(m_Hour.m_vToSun + k_vUpwards * 1.1f, a_fReach, 0.5f);
    for (u32 i = 0; i < k_ui32SkyParts; ++i)
        m_aSkyParts.emplace_back(GetBearing(360.0f * f32(i) / k_ui32SkyParts) + k_vUpwards * (i % 2 ? 0.7f : 2.0f),
                                 a_fReach, 0.3f);
}

void Daylight::AddShadowOf(const Model::Part& a_rPart)
{
    m_SunOnThings->Add(a_rPart);
    for (ShadowMap& rMap : m_aSkyParts)
        rMap.Add(a_rPart);
}

void Daylight::AddShadowOfLand(const Model::Part& a_rLand)
{
    m_SunOnLand->Add(a_rLand);
}

f32 Daylight::GetSunShare(const CKVector3& a_vPoint, const CKVector3& a_vNormal) const
{
    constexpr CKVector2 k_avShifts[] = {{1.2f, 0.25f}, {-0.4f, 0.7f}, {-1.2f, -0.25f}, {0.4f, -0.7f}};
    if (!m_SunOnThings)
        return 1.0f;
    f32 sum = 0.0f;
    for (const CKVector2& vShift : k_avShifts)
        sum += m_SunOnThings->GetLitShare(a_vPoint + a_vNormal * 0.14f, vShift.x, vShift.y);
    return sum / f32(std::size(k_avShifts)) * m_SunOnLand->GetLitShare(a_vPoint + a_vNormal * 0.5f);
}

f32 Daylight::GetSkyShare(const CKVector3& a_vPoint, const CKVector3& a_vNormal) const
{
    f32 open = 0.3f, all = open; // what has no sky before it gets half-way decent light all the same
    for (const ShadowMap& rMap : m_aSkyParts)
        if (const f32 weight = DotVector3(a_vNormal, rMap.m_vToLight); weight > 0.0f)
        {
            open += weight * rMap.GetLitShare(a_vPoint + a_vNormal * 0.25f);
            all += weight;
        }
    return open / all;
}

Tint Daylight::GetLight(const CKVector3& a_vPoint, const CKVector3& a_vNormal) const
{
    constexpr Tint k_FromGround = {0.82f, 0.7f, 0.6f};
    constexpr f32 k_fDeepestShade = 0.62f;
    const Tint around = MixVector3(k_FromGround, m_Hour.m_Sky, 0.55f + 0.45f * a_vNormal.y);
    const Tint light = around * std::lerp(k_fDeepestShade, 1.0f, GetSkyShare(a_vPoint, a_vNormal));
    // The sun reaches a little around things, and the root makes more of a low one than it deserves.
    const f32 facing = 0.15f + 0.85f * DotVector3(a_vNormal, m_Hour.m_vToSun);
    return facing > 0.0f ? light + m_Hour.m_Sun * (std::sqrt(facing) * GetSunShare(a_vPoint, a_vNormal)) : light;
}

// What is too bright for the picture is dimmed as a whole. Cut off, white in the sun would turn lemon.
Tint Daylight::Illuminate(const Tint& a_rTint, const CKVector3& a_vPoint, const CKVector3& a_vNormal) const
{
    const Tint lit = Filter(a_rTint, GetLight(a_vPoint, a_vNormal));
    return lit * (1.0f / std::lerp(1.0f, std::max({lit.x, lit.y, lit.z, 1.0f}), 0.7f));
}

void Daylight::Illuminate(Model::Part& a_rPart, const CKMatrix& a_rToWorld) const
{
    for (Model::Vertex& r : a_rPart.m_aVertices)
        r.m_Tint =
            Illuminate(r.m_Tint, TransformPoint(a_rToWorld, r.m_vPoint), TransformVector(a_rToWorld, r.m_vNormal));
}
