#include "authoring/stage/Ground.h"

#include "authoring/World.h"
#include "authoring/stage/Horizon.h"
#include "authoring/stage/Relief.h"
#include "render/CSGRootNode.h"

#include <thread>

namespace
{
template <class Function>
gfx::Image PaintOnAllCores(i32 a_i32Size, Function a_GetPixel)
{
    const i32 cores = std::max(i32(std::thread::hardware_concurrency()), 1);
    gfx::Image image(a_i32Size, a_i32Size);
    const auto paintRows = [&](i32 a_i32First)
    {
        for (i32 y = a_i32First; y < a_i32Size; y += cores)
            for (i32 x = 0; x < a_i32Size; ++x)
                image.At(x, y) = a_GetPixel(x, y);
    };
    std::vector<std::jthread> aPainters;
    for (i32 i = 0; i < cores; ++i)
        aPainters.emplace_back(paintRows, i);
    aPainters.clear(); // waits for them
    return image;
}

void AddTile(SampleLevel& a_rLevel, CSGBranch& a_rParent, const Model::Part& a_rTile,
             const gfx::Ref<gfx::Texture>& a_pMap, Stuff a_eDetail)
{
    const gfx::Ref<gfx::Mesh> pMesh = a_rTile.MakeMesh(a_pMap);
    pMesh->m_aParts[0].m_pMaterial->m_pTexture2 = GetTexture(a_eDetail);
    Scenery& rScenery = a_rLevel.m_Scenery;
    CMaterial& rMaterial = *rScenery.AddMaterial(*rScenery.AddGeometry(*rScenery.AddNode(a_rParent, {}), pMesh));
    rMaterial.SetKind(CMaterial::Kind::DualUvTransform);
    rMaterial.m_ui32Flags |= CMaterial::k_Animated | (a_eDetail == Stuff::Cobbles ? u32(CMaterial::k_Alpha) : 0);
    rMaterial.SetLayerMode(1, CTextureLayer::Mode::Sheet); // of one picture: all that it does is scale
    rMaterial.m_aLayers[1].m_fCellScale = Land::k_ui32Cells * Land::k_fCellSize / GetTextureSize(a_eDetail);
}

// Halves the triangles of a relief until each is half a cell, without changing their planes.
void SplitIntoCells(Model::Part& a_rTile)
{
    constexpr u32 k_ui32Lines = Relief::k_ui32TileCells + 1;
    std::vector<u32> aui32Open = std::exchange(a_rTile.m_aui32Indices, {});
    for (std::size_t i = 0; i < aui32Open.size(); i += 3)
    {
        const u32 a = aui32Open[i], b = aui32Open[i + 1], c = aui32Open[i + 2]; // opposite the longest side
        if ((a % k_ui32Lines + b % k_ui32Lines) % 2 == 1)
        {
            a_rTile.m_aui32Indices.insert(a_rTile.m_aui32Indices.end(), {a, b, c});
            continue;
        }
        const u32 middle = (a + b) / 2;
        std::vector<Model::Vertex>& raVertices = a_rTile.m_aVertices;
        raVertices[middle].m_vPoint = (raVertices[a].m_vPoint + raVertices[b].m_vPoint) * 0.5f;
        aui32Open.insert(aui32Open.end(), {c, a, middle, b, c, middle});
    }
}

// Far away, farmland makes a quilt of the hills.
Tint AddQuilt(const Tint& a_rMeadow, const CKVector3& a_vPoint)
{
    constexpr Tint k_aCrops[] = {Rgb(0xD8BC58), Rgb(0x6C9C44), Rgb(0x9CB850), Rgb(0x588C48), Rgb(0xB8C060)};
    const f32 share = Ease(90.0f, 110.0f, LengthVector3(a_vPoint));
    if (share == 0.0f)
        return a_rMeadow;
    const f32 bend = 9.0f * GetSwell(a_vPoint.x / 50.0f, a_vPoint.z / 50.0f);
    const i32 strip = i32((a_vPoint.x + a_vPoint.z * 0.4f + bend + 1000.0f) / 34.0f);
    const i32 plot = i32((a_vPoint.z - a_vPoint.x * 0.4f + bend + 1000.0f + f32(strip) * 13.0f) / 27.0f);
    return MixVector3(a_rMeadow, Dice(u32(strip * 100 + plot)).Pick(k_aCrops), 0.85f * share);
}
} // namespace

f32 Ground::LaidPatch::GetDistance(const CKVector3& a_vPoint) const
{
    const CKVector3 v = InverseTransformPoint(m_Matrix, a_vPoint);
    const f32 x = std::abs(v.x) - m_vSize.x * 0.5f + m_fRounding, z = std::abs(v.z) - m_vSize.y * 0.5f + m_fRounding;
    return (x > 0.0f && z > 0.0f ? std::sqrt(x * x + z * z) : std::max(x, z)) - m_fRounding;
}

bool Ground::IsBare(const CKVector3& a_vPoint, f32 a_fMargin) const
{
    return m_rLand.GetRoadDistance(a_vPoint) > Land::k_fRoadHalfWidth + a_fMargin &&
           std::ranges::all_of(m_aPatches, [&](const LaidPatch& r) { return r.GetDistance(a_vPoint) > a_fMargin; });
}

Tint Ground::GetMeadow(const CKVector3& a_vPoint) const
{
    const f32 dryness = GetSwell(a_vPoint.x / 11.0f, a_vPoint.z / 11.0f, 4);
    return MixVector3(Rgb(0x5E9A3E), Rgb(0xA4BE4A), Ease(-0.55f, 0.6f, dryness));
}

Tint Ground::GetWilderness(const CKVector3& a_vPoint, const CKVector3& a_vNormal) const
{
    const f32 rough = GetSwell(a_vPoint.x * 0.6f, a_vPoint.z * 0.6f, 2);
    const f32 aboveWater = a_vPoint.y - Land::k_fWaterLevel;
    Tint tint = AddQuilt(GetMeadow(a_vPoint), a_vPoint);
    tint = MixVector3(tint, Rgb(0x588C48), 0.7f * Ease(0.75f, 0.4f, a_vNormal.y + 0.25f * rough)); // banks are lush
    tint = MixVector3(tint, Rgb(0xE8D4A0), Ease(0.55f, 0.35f, aboveWater + 0.12f * rough));
    return MixVector3(tint, Rgb(0x68A090), Ease(0.1f, -0.9f, aboveWater));
}

Tint Ground::AddWorks(Tint a_Tint, const CKVector3& a_vPoint) const
{
    if (LengthVector3(a_vPoint) > Land::k_fFineReach)
        return a_Tint;
    const f32 fray = GetSwell(a_vPoint.x * 1.3f, a_vPoint.z * 1.3f, 2);
    const f32 fromMiddle = m_rLand.GetRoadDistance(a_vPoint);
    const Tint dirt =
        MixVector3(Rgb(0xC4A474), Rgb(0xE0C494), Ease(0.5f, 0.0f, std::abs(fromMiddle - 0.7f) + fray * 0.2f));
    a_Tint = MixVector3(a_Tint, Rgb(0xB4BC58), 0.5f * Ease(1.6f, 0.0f, fromMiddle - Land::k_fRoadHalfWidth + fray));
    a_Tint = MixVector3(a_Tint, dirt, Ease(0.2f, -0.2f, fromMiddle - Land::k_fRoadHalfWidth + 0.35f * fray));
    for (const LaidPatch& rPatch : m_aPatches)
        if (const f32 distance = rPatch.GetDistance(a_vPoint) + 0.35f * fray; distance < 0.25f)
        {
            f32 light = 1.0f + 0.07f * GetSwell(a_vPoint.x * 0.4f, a_vPoint.z * 0.4f, 2);
            if (rPatch.m_fFurrows > 0.0f)
                light -=
                    0.14f * std::cos(k_fTwoPi * InverseTransformPoint(rPatch.m_Matrix, a_vPoint).x / rPatch.m_fFurrows);
            a_Tint = MixVector3(a_Tint, rPatch.m_Tint * light, Ease(0.25f, -0.25f, distance));
        }
    return a_Tint;
}

Tint Ground::GetTint(const CKVector3& a_vPoint) const
{
    return AddWorks(GetWilderness(a_vPoint, m_rLand.GetNormal(a_vPoint)), a_vPoint);
}

Model::Part Ground::MakeTile(u32 a_ui32Column, u32 a_ui32Row, u32 a_ui32Cells) const
{
    const auto getVertex = [&](u32 a_ui32Across, u32 a_ui32Down) -> Model::Vertex
    {
        const u32 column = a_ui32Column + a_ui32Across, row = a_ui32Row + a_ui32Down;
        const CKVector2 vUv = {f32(column) / Land::k_ui32Cells, f32(row) / Land::k_ui32Cells};
        return {m_rLand.GetPoint(column, row), k_vUpwards, vUv, {1, 1, 1}};
    };
    return Model::Part::MakeLattice(a_ui32Cells, a_ui32Cells, getVertex);
}

// Those cells of the tile that are paved, on the triangles that it is drawn with. They lie so little higher that no
// light shows the edges of single stones.
Model::Part Ground::MakePavement(Model::Part a_Tile) const
{
    constexpr f32 k_fNoStones = 0.78f; // an alpha that none of them survives
    constexpr f32 k_fHigher = 0.002f;
    SplitIntoCells(a_Tile);
    for (Model::Vertex& rVertex : a_Tile.m_aVertices)
    {
        rVertex.m_vPoint.y += k_fHigher;
        rVertex.m_fAlpha = k_fNoStones;
        for (const LaidPatch& rPatch : m_aPatches)
            if (rPatch.m_bPaved)
                rVertex.m_fAlpha =
                    std::max(rVertex.m_fAlpha,
                             std::lerp(k_fNoStones, 1.0f, Ease(0.6f, -1.2f, rPatch.GetDistance(rVertex.m_vPoint))));
    }
    const std::vector<u32> aui32All = std::exchange(a_Tile.m_aui32Indices, {});
    for (auto it = aui32All.begin(); it != aui32All.end(); it += 3)
        if (std::any_of(it, it + 3, [&](u32 i) { return a_Tile.m_aVertices[i].m_fAlpha > k_fNoStones; }))
            a_Tile.m_aui32Indices.insert(a_Tile.m_aui32Indices.end(), it, it + 3);
    return a_Tile;
}

void Ground::Build(SampleLevel& a_rLevel, const Daylight& a_rLight, u32 a_ui32PixelsPerCell, Horizon& a_rHorizon) const
{
    const auto getPixel = [&](i32 x, i32 y)
    {
        const auto toWorld = [&](i32 a_i32) { return Land::ToWorld((f32(a_i32) + 0.5f) / f32(a_ui32PixelsPerCell)); };
        const CKVector3 vPoint = m_rLand.Drop(CKVector3{toWorld(x), 0, toWorld(y)});
        return ToColour(a_rLight.Illuminate(GetTint(vPoint), vPoint, m_rLand.GetNormal(vPoint)));
    };
    const auto pMap =
        a_rLevel.AddTexture("land", PaintOnAllCores(i32(Land::k_ui32Cells * a_ui32PixelsPerCell), getPixel));
    constexpr u32 k_ui32TileCells = Relief::k_ui32TileCells;
    const Relief relief(m_rLand);
    for (u32 row = 0; row < Land::k_ui32Cells; row += k_ui32TileCells)
        for (u32 column = 0; column < Land::k_ui32Cells; column += k_ui32TileCells)
        {
            Model::Part tile = MakeTile(column, row, k_ui32TileCells);
            Skyline skyline;
            for (const Model::Vertex& rVertex : tile.m_aVertices)
                skyline.Add(rVertex.m_vPoint);
            CSGBranch& rParent = a_rHorizon.AddNode(skyline);
            tile.m_aui32Indices = relief.ListCorners(column, row);
            if (const Model::Part pavement = MakePavement(tile); !pavement.m_aui32Indices.empty())
                AddTile(a_rLevel, rParent, pavement, pMap, Stuff::Cobbles);
            AddTile(a_rLevel, rParent, tile, pMap, Stuff::Soil);
        }
}
