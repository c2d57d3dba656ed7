#include "authoring/stage/Lake.h"

#include "authoring/Pictures.h"
#include "authoring/World.h"
#include "authoring/stage/Horizon.h"
#include "authoring/stage/Model.h"
#include "render/CSGRootNode.h"

#include <array>

namespace
{
constexpr i32 k_i32Size = 256;
constexpr f32 k_fRippleSize = 11.0f; // of their texture

// Long across the view from the shore, from 0 to 1.
f32 GetRipple(i32 x, i32 y)
{
    const i32 swayed = (y * 4 + i32(40.0f * GetNoise(x, y, 32, k_i32Size))) % k_i32Size;
    return 0.6f * GetNoise(x, swayed, 32, k_i32Size) + 0.4f * GetNoise(x, y * 3 % k_i32Size, 8, k_i32Size);
}

// On average, no column is darker than another one: from high above it would be a stripe to the far shore.
template <class Function>
gfx::Image PaintEvenly(Function a_GetShade)
{
    std::array<f32, k_i32Size> afColumns = {};
    f32 sum = 0.0f;
    for (i32 x = 0; x < k_i32Size; ++x)
    {
        for (i32 y = 0; y < k_i32Size; ++y)
            afColumns[std::size_t(x)] += a_GetShade(x, y);
        sum += afColumns[std::size_t(x)];
    }
    const f32 mean = sum / f32(k_i32Size);
    return Paint(k_i32Size, [&](i32 x, i32 y)
                 { return Shade({}, a_GetShade(x, y) * mean / std::max(afColumns[std::size_t(x)], 0.1f * mean)); });
}

class Water
{
public:
    Water(const Land& a_rLand, const Place& a_rShore, const CKVector3& a_vToSun)
        : m_rLand(a_rLand), m_Shore(a_rShore), m_vSunward(GetUnit(FlattenXZ(a_vToSun)))
    {
    }

    static constexpr u32 k_ui32Parts = 4; // from the left to the right

    // Finest near the shore. The function gives each point of it a colour, and is told how deep it is there.
    Model::Part MakeSurface(u32 a_ui32Part, void (Water::*a_pColour)(Model::Vertex&, f32) const) const;
    void AddWater(Model::Vertex& a_rVertex, f32 a_fDepth) const;
    void AddGlitter(Model::Vertex& a_rVertex, f32 a_fDepth) const;

private:
    bool IsBuried(const CKVector3& a_vCorner, const CKVector3& a_vOpposite) const;
    f32 GetSunwardness(const CKVector3& a_vPoint) const; // 1 on the line from the shore to the sun

    const Land& m_rLand;
    const Place m_Shore;
    const CKVector3 m_vSunward;
};

Model::Part Water::MakeSurface(u32 a_ui32Part, void (Water::*a_pColour)(Model::Vertex&, f32) const) const
{
    constexpr u32 k_ui32Columns = 56, k_ui32Rows = 40, k_ui32PartColumns = k_ui32Columns / k_ui32Parts;
    const auto getVertex = [&](u32 a_ui32Column, u32 a_ui32Row)
    {
        const f32 across = f32(a_ui32Part * k_ui32PartColumns + a_ui32Column) - k_ui32Columns / 2, out = f32(a_ui32Row);
        const f32 x = across * (1.4f + 0.1f * std::abs(across)), z = 8.0f + out * (0.7f + 0.11f * out);
        Model::Vertex vertex = {
            m_Shore.ToWorld({x, Land::k_fWaterLevel, z}), k_vUpwards, {x / k_fRippleSize, z / k_fRippleSize}, {}};
        (this->*a_pColour)(vertex, Land::k_fWaterLevel - m_rLand.GetHeight(vertex.m_vPoint));
        return vertex;
    };
    Model::Part part = Model::Part::MakeLattice(k_ui32PartColumns, k_ui32Rows, getVertex);
    std::vector<u32> aui32Seen;
    for (auto quad = part.m_aui32Indices.begin(); quad != part.m_aui32Indices.end(); quad += 6)
        if (!IsBuried(part.m_aVertices[quad[0]].m_vPoint, part.m_aVertices[quad[2]].m_vPoint))
            aui32Seen.insert(aui32Seen.end(), quad, quad + 6);
    part.m_aui32Indices = std::move(aui32Seen);
    return part;
}

bool Water::IsBuried(const CKVector3& a_vCorner, const CKVector3& a_vOpposite) const
{
    constexpr u32 k_ui32Steps = 8;
    constexpr f32 k_fCover = 0.3f;
    const CKVector3 vDiagonal = a_vOpposite - a_vCorner;
    const CKVector3 vAcross = m_Shore.GetMatrix().right * DotVector3(vDiagonal, m_Shore.GetMatrix().right);
    for (u32 i = 0; i <= k_ui32Steps; ++i)
        for (u32 j = 0; j <= k_ui32Steps; ++j)
            if (m_rLand.GetHeight(a_vCorner + vAcross * (f32(i) / k_ui32Steps) +
                                  (vDiagonal - vAcross) * (f32(j) / k_ui32Steps)) < Land::k_fWaterLevel + k_fCover)
                return false;
    return true;
}

f32 Water::GetSunwardness(const CKVector3& a_vPoint) const
{
    return std::max(DotVector3(GetUnit(a_vPoint - m_Shore.At(-14, 2).m_vPoint), m_vSunward), 0.0f);
}

void Water::AddWater(Model::Vertex& a_rVertex, f32 a_fDepth) const
{
    const f32 far = Ease(10.0f, 130.0f, DistanceXZ(a_rVertex.m_vPoint, m_Shore.m_vPoint));
    Tint tint = MixVector3(Rgb(0x78D8C8), Rgb(0x3890BC), Ease(0.2f, 2.6f, a_fDepth));
    tint = MixVector3(tint, Rgb(0xA8CCE4), far); // it mirrors more and more of the sky
    a_rVertex.m_Tint =
        MixVector3(tint, Rgb(0xFFE0A8), 0.75f * far * std::pow(GetSunwardness(a_rVertex.m_vPoint), 14.0f));
    a_rVertex.m_fAlpha = 0.35f + 0.65f * Ease(-0.1f, 1.6f, a_fDepth);
}

void Water::AddGlitter(Model::Vertex& a_rVertex, f32 a_fDepth) const
{
    const f32 strength = 0.22f + 0.78f * std::pow(GetSunwardness(a_rVertex.m_vPoint), 16.0f);
    a_rVertex.m_Tint = Rgb(0xFFE8B0) * (strength * Ease(0.0f, 0.6f, a_fDepth));
}

// Its texture lies on it twice, and the two drift through each other.
CGeometry* AddSurface(SampleLevel& a_rLevel, CSGBranch& a_rParent, const Model::Part& a_rSurface,
                      const gfx::Ref<gfx::Texture>& a_pTexture)
{
    const gfx::Ref<gfx::Mesh> pMesh = a_rSurface.MakeMesh(a_pTexture);
    pMesh->m_aParts[0].m_pMaterial->m_pTexture2 = a_pTexture;
    Scenery& rScenery = a_rLevel.m_Scenery;
    CGeometry* pGeometry = rScenery.AddGeometry(*rScenery.AddNode(a_rParent, {}), pMesh);
    CMaterial& rMaterial = *rScenery.AddMaterial(*pGeometry);
    rMaterial.SetKind(CMaterial::Kind::DualUvTransform);
    rMaterial.m_ui32Flags |= CMaterial::k_Animated | CMaterial::k_Alpha | CMaterial::k_Blending;
    // One to the shore and one along it, each through more cells than anybody can see. The clock tells the cell, so
    // parts of the lake that were out of the picture go on where their neighbours are.
    constexpr u16 k_ui16Cells = 4096;
    constexpr f32 k_afPeriods[] = {33.0f, 110.0f}; // seconds
    constexpr f32 k_afScales[] = {1.0f, 0.37f};
    for (u32 i = 0; i < CMaterial::k_ui32LayerCount; ++i)
    {
        CTextureLayer& rLayer = rMaterial.m_aLayers[i];
        rMaterial.SetLayerMode(i, CTextureLayer::Mode::Sheet, 0);
        (i == 0 ? rLayer.m_ui16Rows : rLayer.m_ui16Columns) = k_ui16Cells;
        rLayer.m_fPeriod = k_afPeriods[i];
        rLayer.m_fCellScale = k_afScales[i];
    }
    pGeometry->ComputeRenderList();
    return pGeometry;
}
} // namespace

void AddLake(SampleLevel& a_rLevel, const Land& a_rLand, const Place& a_rShore, const CKVector3& a_vToSun)
{
    const Water water(a_rLand, a_rShore, a_vToSun);
    const auto getRipples = [](i32 x, i32 y) { return 0.84f + 0.2f * GetRipple(x, y); };
    const auto getGlitter = [](i32 x, i32 y) { return Ease(0.48f, 0.66f, GetRipple(x, y)); };
    const auto pRipples = a_rLevel.AddTexture("ripples", PaintEvenly(getRipples));
    const auto pGlitters = a_rLevel.AddTexture("glitter", PaintEvenly(getGlitter));
    Horizon horizon(a_rLevel, a_rLand);
    for (u32 i = 0; i < Water::k_ui32Parts; ++i)
    {
        const Model::Part surface = water.MakeSurface(i, &Water::AddWater);
        if (surface.m_aui32Indices.empty())
            continue;
        Skyline skyline;
        for (const u32 index : surface.m_aui32Indices)
            skyline.Add(surface.m_aVertices[index].m_vPoint);
        CSGBranch& rParent = horizon.AddNode(skyline);
        AddSurface(a_rLevel, rParent, surface, pRipples)->SetFixedSortKey(1);
        CGeometry* pGlitter = AddSurface(a_rLevel, rParent, water.MakeSurface(i, &Water::AddGlitter), pGlitters);
        pGlitter->SetDrawMode(CDrawMode::Additive);
        pGlitter->SetFlags(CGeometry::k_Fog, false);
        pGlitter->SetFixedSortKey(0);
    }
}
