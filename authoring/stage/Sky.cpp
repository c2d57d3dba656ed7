#include "authoring/stage/Sky.h"

#include "authoring/World.h"
#include "authoring/stage/Daylight.h"
#include "engine/CKLevel.h"
#include "render/CBackgroundManager.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGBkgRootNode.h"
#include "render/CSGRootNode.h"

namespace
{
constexpr f32 k_fRadius = 3000.0f;
constexpr f32 k_fPaintedHeight = 56.0f; // degrees; above it the sky is plain

CKVector3 GetDirection(f32 a_fHeading, f32 a_fElevation)
{
    const CKVector3 v = GetBearing(a_fElevation);
    return GetBearing(a_fHeading) * v.z + k_vUpwards * v.x;
}

Tint GetAir(const Hour& a_rHour, f32 a_fHeading, f32 a_fElevation)
{
    const f32 sunward = std::max(DotVector3(GetDirection(a_fHeading, a_fElevation), a_rHour.m_vToSun), 0.0f);
    Tint air = MixVector3(Rgb(0x9CC8E8), Rgb(0x4884D4), Ease(6.0f, 44.0f, a_fElevation));
    air = MixVector3(air, a_rHour.m_Haze, Ease(19.0f + 14.0f * sunward * sunward, 1.0f, a_fElevation));
    const f32 glow = std::pow(sunward, 9.0f) * Ease(k_fPaintedHeight, 30.0f, a_fElevation);
    return MixVector3(MixVector3(air, Rgb(0xFFE4A8), 0.8f * glow), Rgb(0xFFFCE8), std::pow(glow, 14.0f));
}

// A heap of puffs on a flat base. Everything is in degrees.
class Cloud
{
public:
    Cloud(Dice& a_rDice, f32 a_fHeading, f32 a_fBase, f32 a_fHalfWidth)
        : m_fHeading(a_fHeading), m_fBase(a_fBase), m_fHalfWidth(a_fHalfWidth)
    {
        for (CKVector3& rvPuff : m_avPuffs)
        {
            const f32 side = a_rDice.Spread(0.85f), bulk = 1.0f - std::abs(side);
            rvPuff.z = a_fHalfWidth * (0.08f + 0.16f * bulk * a_rDice.Roll());
            rvPuff.x = side * a_fHalfWidth;
            rvPuff.y = a_fHalfWidth * 0.42f * bulk * bulk * a_rDice.Roll() + 0.2f * rvPuff.z;
        }
    }

    Tint Cover(const Hour& a_rHour, const Tint& a_rAir, f32 a_fHeading, f32 a_fElevation) const
    {
        const f32 x = std::fmod(a_fHeading - m_fHeading + 540.0f, 360.0f) - 180.0f, y = a_fElevation - m_fBase;
        if (std::abs(x) > 1.15f * m_fHalfWidth || y < -1.0f || y > 0.75f * m_fHalfWidth)
            return a_rAir;
        const f32 depth = GetDepth(x, y);
        if (depth <= 0.0f)
            return a_rAir;
        const f32 step = 0.07f * m_fHalfWidth;
        const f32 toSun = DotVector3(GetBearing(a_fHeading + 90.0f), a_rHour.m_vToSun);
        const f32 lit = (depth - GetDepth(x + step * toSun, y + step * 0.8f)) / step;
        const Tint cloud =
            MixVector3(Rgb(0xC8B8D0), Rgb(0xFFF4DC), Ease(-0.5f, 1.5f, lit * 0.7f + 4.0f * y / m_fHalfWidth));
        const f32 base = Ease(-0.5f, 0.7f, y + 0.5f * GetSwell(x * 0.3f + m_fHeading, y * 2.0f, 2));
        return MixVector3(a_rAir, cloud, Ease(0.0f, 0.5f, depth) * base * Ease(-2.0f, 16.0f, a_fElevation) * 0.95f);
    }

private:
    f32 GetDepth(f32 a_fX, f32 a_fY) const
    {
        f32 depth = -m_fHalfWidth;
        for (const CKVector3& vPuff : m_avPuffs)
            depth = std::max(depth, vPuff.z - LengthVector3({(a_fX - vPuff.x) * 0.8f, a_fY - vPuff.y, 0}));
        return depth + 0.6f * GetSwell(a_fX * 0.6f + m_fHeading, a_fY * 0.8f, 3);
    }

    f32 m_fHeading, m_fBase, m_fHalfWidth;
    std::array<CKVector3, 22> m_avPuffs; // z is the radius
};

gfx::Image PaintPanorama(const Hour& a_rHour, i32 a_i32PixelsPerDegree)
{
    constexpr f32 k_fClearOfSun = 0.95f;
    constexpr u32 k_ui32Clouds = 26;
    Dice dice(5);
    std::vector<Cloud> aClouds;
    for (u32 i = 0; i < k_ui32Clouds; ++i) // the far and low ones first
    {
        const f32 heading = std::fmod(137.5f * f32(i), 360.0f), base = 7.0f + 0.032f * f32(i * i);
        if (DotVector3(GetDirection(heading, base), a_rHour.m_vToSun) < k_fClearOfSun)
            aClouds.emplace_back(dice, heading, base, dice.Roll(7.0f, 16.0f));
    }
    const f32 pixel = 1.0f / f32(a_i32PixelsPerDegree);
    gfx::Image image(360 * a_i32PixelsPerDegree, i32(k_fPaintedHeight) * a_i32PixelsPerDegree);
    for (i32 y = 0; y < image.m_i32Height; ++y)
        for (i32 x = 0; x < image.m_i32Width; ++x)
        {
            const f32 heading = f32(x) * pixel, elevation = k_fPaintedHeight - f32(y) * pixel;
            Tint tint = GetAir(a_rHour, heading, elevation);
            for (const Cloud& rCloud : aClouds)
                tint = rCloud.Cover(a_rHour, tint, heading, elevation);
            image.At(x, y) = ToColour(tint);
        }
    return image;
}

Model::Part MakeDome()
{
    constexpr f32 k_fStep = 7.5f;
    const auto getVertex = [](u32 a_ui32Column, u32 a_ui32Row) -> Model::Vertex
    {
        const f32 heading = 360.0f - k_fStep * f32(a_ui32Column), elevation = 90.0f - k_fStep * f32(a_ui32Row);
        const CKVector2 vUv = {heading / 360.0f, std::clamp(1.0f - elevation / k_fPaintedHeight, 0.01f, 0.99f)};
        return {GetDirection(heading, elevation) * k_fRadius, {}, vUv, {1, 1, 1}};
    };
    return Model::Part::MakeLattice(48, 14, getVertex);
}

constexpr u32 k_ui32RangeParts = 6;

// A part of what runs all round the horizon. Its peaks reach so many degrees, its foot is lost in the haze.
Model::Part MakeRange(const Hour& a_rHour, f32 a_fDistance, f32 a_fPeaks, const Tint& a_rRock, u32 a_ui32Part)
{
    constexpr u32 k_ui32Columns = 300, k_ui32Rows = 5, k_ui32PartColumns = k_ui32Columns / k_ui32RangeParts;
    const auto getCrest = [=](f32 a_fHeading, f32 a_fSlant)
    {
        const CKVector3 v = GetBearing(a_fHeading + a_fSlant) * 3.2f;
        const f32 ridged = 1.0f - 1.5f * std::abs(GetSwell(v.x + a_fDistance, v.z, 5));
        return a_fPeaks * (0.25f + 0.55f * ridged + 0.3f * GetSwell(v.x * 0.6f, v.z * 0.6f + a_fDistance));
    };
    const auto getVertex = [&](u32 a_ui32Column, u32 a_ui32Row) -> Model::Vertex
    {
        const u32 column = a_ui32Part * k_ui32PartColumns + a_ui32Column;
        const f32 heading = 360.0f * (1.0f - f32(column) / k_ui32Columns), down = f32(a_ui32Row) / k_ui32Rows;
        const f32 elevation = getCrest(heading, 0.0f) * (1.0f - down);
        const f32 slant = 5.0f * down * (a_ui32Row % 2 ? 1.0f : 0.4f);
        const f32 fall = getCrest(heading - 0.8f, slant) - getCrest(heading + 0.8f, slant);
        const f32 lit = Ease(-0.1f, 0.5f, fall * DotVector3(GetBearing(heading + 90.0f), a_rHour.m_vToSun));
        const f32 glare = 0.5f * Ease(0.5f, 1.0f, DotVector3(GetBearing(heading), a_rHour.m_vToSun));
        const Tint rock = MixVector3(a_rRock, Rgb(0xF4D8C0), 0.4f * lit);
        const f32 haze = std::lerp(Ease(0.85f * a_fPeaks, 0.0f, elevation), 1.0f, glare);
        return {GetDirection(heading, elevation) * a_fDistance, {}, {}, MixVector3(rock, a_rHour.m_Haze, haze)};
    };
    return Model::Part::MakeLattice(k_ui32PartColumns, k_ui32Rows, getVertex);
}

// The sun has gone down: its last light is all round the horizon, and the first stars are out.
Model::Part MakeEveningDome(const Hour& a_rHour)
{
    constexpr f32 k_fBefore = 0.97f, k_fStep = 7.5f;
    const auto getVertex = [&](u32 a_ui32Column, u32 a_ui32Row) -> Model::Vertex
    {
        const f32 heading = 360.0f - k_fStep * f32(a_ui32Column), elevation = 90.0f - k_fStep * f32(a_ui32Row);
        const f32 sunward = 0.5f + 0.5f * DotVector3(GetBearing(heading), GetUnit(FlattenXZ(a_rHour.m_vToSun)));
        const Tint low = MixVector3(Rgb(0xD890B8), Rgb(0xFF9848), sunward * sunward);
        Tint air = MixVector3(MixVector3(low, Rgb(0xD090C0), 0.6f - 0.4f * sunward), Rgb(0x7880C8),
                              Ease(4.0f, 38.0f, elevation));
        air = MixVector3(air, Rgb(0x485098), Ease(30.0f, 75.0f, elevation));
        return {GetDirection(heading, elevation) * (k_fBefore * k_fRadius), {}, {}, air};
    };
    return Model::Part::MakeLattice(48, 14, getVertex);
}

Model::Part MakeStars()
{
    constexpr f32 k_fBefore = 0.95f;
    constexpr u32 k_ui32Stars = 130;
    Dice dice(17);
    Model::Part stars;
    for (u32 i = 0; i < k_ui32Stars; ++i)
    {
        const f32 heading = dice.Roll(0.0f, 360.0f), elevation = 16.0f + 70.0f * std::pow(dice.Roll(), 1.4f);
        const f32 size = dice.Roll(0.08f, 0.2f);
        const Tint light = MixVector3(Rgb(0xC8D0FF), Rgb(0xFFF4D8), dice.Roll());
        const auto getVertex = [&](u32 a_ui32Column, u32 a_ui32Row) -> Model::Vertex
        {
            const f32 aside = (0.5f - f32(a_ui32Column)) * size / std::cos(elevation * k_fDegreesToRadians);
            return {GetDirection(heading + aside, elevation + (0.5f - f32(a_ui32Row)) * size) * (k_fBefore * k_fRadius),
                    {},
                    {},
                    light};
        };
        stars.Append(Model::Part::MakeLattice(1, 1, getVertex));
    }
    return stars;
}
} // namespace

CNode* AddEveningSky(SampleLevel& a_rLevel, const Hour& a_rHour)
{
    auto* pRoot = a_rLevel.m_Scenery.New<CSGBkgRootNode>();
    a_rLevel.m_pSceneRoot->AddChild(*pRoot);
    pRoot->SetHidden(true);
    for (const auto& pMesh : {MakeStars().MakeMesh(nullptr), MakeEveningDome(a_rHour).MakeMesh(nullptr)})
        a_rLevel.m_Scenery.AddGeometry(*pRoot, pMesh)->SetPass(CGeometry::Pass::Background);
    return pRoot;
}

CNode* AddSky(SampleLevel& a_rLevel, const Hour& a_rHour, i32 a_i32PixelsPerDegree)
{
    Scenery& rScenery = a_rLevel.m_Scenery;
    auto* pRoot = rScenery.New<CSGBkgRootNode>();
    a_rLevel.m_pSceneRoot->AddChild(*pRoot);
    const auto add = [&](const Model::Part& a_rPart, const gfx::Ref<gfx::Texture>& a_pTexture)
    { rScenery.AddGeometry(*pRoot, a_rPart.MakeMesh(a_pTexture))->SetPass(CGeometry::Pass::Background); };
    add(MakeDome(), a_rLevel.AddTexture("bkg_sky", PaintPanorama(a_rHour, a_i32PixelsPerDegree)));
    for (u32 i = 0; i < k_ui32RangeParts; ++i)
    {
        Model::Part ranges = MakeRange(a_rHour, 0.6f * k_fRadius, 8.5f, Rgb(0x8C9CB8), i);
        ranges.Append(MakeRange(a_rHour, 0.8f * k_fRadius, 13.0f, Rgb(0xA4ACD0), i));
        add(ranges, nullptr);
    }

    CRenderer& rRenderer = *a_rLevel.m_pGraphic->m_pRenderer;
    rRenderer.AddUpdateManager(*rRenderer.m_pBackgroundManager);
    rRenderer.m_pBackgroundManager->m_aRecords.assign(
        a_rLevel.m_pLevel->m_apSectors.size(),
        {.m_pNode = pRoot, .m_fFarDistance = k_fRadius, .m_ui32Flags = CKBackgroundRecord::k_WorldFog});
    return pRoot;
}
