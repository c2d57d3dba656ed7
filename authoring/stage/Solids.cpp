#include "authoring/stage/Solids.h"

#include "authoring/PathMap.h"
#include "authoring/World.h"
#include "world/CCollisionMeshBase.h"

namespace
{
constexpr f32 k_fFooting = 1.0f; // of walls, below the ground

u16 AddVertex(CCollisionMeshBase& a_rMesh, const CKVector3& a_vPoint)
{
    a_rMesh.m_aVertices.push_back(a_vPoint);
    return u16(a_rMesh.m_aVertices.size() - 1);
}

// Across a triangle of the land, where the leeway runs out. The camera looks over it.
void AddBorder(CCollisionMeshBase& a_rMesh, const Land& a_rLand, const CCollisionMeshBase::Triangle& a_aCorners)
{
    constexpr f32 k_fHeight = k_fFooting + 0.85f;
    std::optional<CKVector3> vLeaving, vEntering;
    for (std::size_t i = 0; i < 3; ++i)
    {
        const CKVector3 a = a_rMesh.m_aVertices[a_aCorners[i]], b = a_rMesh.m_aVertices[a_aCorners[(i + 1) % 3]];
        const f32 from = a_rLand.GetLeeway(a), to = a_rLand.GetLeeway(b);
        if ((from > 0.0f) != (to > 0.0f))
            (from > 0.0f ? vLeaving : vEntering) = MixVector3(a, b, from / (from - to)) - k_vUpwards * k_fFooting;
    }
    if (vLeaving && DistanceXZ(*vLeaving, *vEntering) > 0.01f)
        a_rMesh.m_aEdges.push_back(
            {AddVertex(a_rMesh, *vLeaving), AddVertex(a_rMesh, *vEntering), k_fHeight, k_fHeight});
}

// Walls, and inside them a steep mound for rays to hit.
void AddSolid(CCollisionMeshBase& a_rMesh, const Model::Solid& a_rSolid)
{
    const std::size_t first = a_rMesh.m_aVertices.size(), count = a_rSolid.m_avOutline.size();
    CKVector3 vMiddle;
    for (const CKVector3& vCorner : a_rSolid.m_avOutline)
        vMiddle += vCorner * (1.0f / f32(count));
    for (const CKVector3& vCorner : a_rSolid.m_avOutline)
    {
        AddVertex(a_rMesh, vCorner - k_vUpwards * k_fFooting);
        AddVertex(a_rMesh, MixVector3(vCorner, vMiddle, 0.1f) + k_vUpwards * a_rSolid.m_fHeight);
    }
    const auto getFoot = [&](std::size_t a_Corner) { return u16(first + 2 * (a_Corner % count)); };
    const auto getTop = [&](std::size_t a_Corner) { return u16(getFoot(a_Corner) + 1); };
    const f32 height = k_fFooting + a_rSolid.m_fHeight;
    for (std::size_t i = 0; i < count; ++i)
    {
        a_rMesh.m_aEdges.push_back({getFoot(i + 1), getFoot(i), height, height});
        a_rMesh.m_aTriangles.push_back({getTop(i), getFoot(i), getFoot(i + 1)});
        a_rMesh.m_aTriangles.push_back({getTop(i), getFoot(i + 1), getTop(i + 1)});
        if (i >= 2)
            a_rMesh.m_aTriangles.push_back({getTop(0), getTop(i - 1), getTop(i)});
    }
}
} // namespace

void AddCollision(SampleLevel& a_rLevel, const Land& a_rLand, const Ground& a_rGround,
                  std::span<const Model::Solid> a_aSolids)
{
    CKSector& rAlways = *a_rLevel.m_pLevel->GetSector(0);
    const u32 first = u32(Land::ToLattice(-Land::k_fFineReach));
    const Model::Part tile = a_rGround.MakeTile(first, first, Land::k_ui32Cells - 2 * first);
    CCollisionMeshBase& rLand = *a_rLevel.NewGround(rAlways);
    for (const Model::Vertex& rVertex : tile.m_aVertices)
        AddVertex(rLand, rVertex.m_vPoint);
    for (auto it = tile.m_aui32Indices.begin(); it != tile.m_aui32Indices.end(); it += 3)
        AddBorder(rLand, a_rLand, rLand.m_aTriangles.emplace_back(std::array{u16(it[0]), u16(it[1]), u16(it[2])}));
    rLand.BuildIndex();

    CCollisionMeshBase& rThings = *a_rLevel.NewGround(rAlways);
    for (const Model::Solid& rSolid : a_aSolids)
        AddSolid(rThings, rSolid);
    rThings.BuildIndex();
}

void AddWalkways(SampleLevel& a_rLevel, const CKBox& a_rBox, std::span<const Model::Solid> a_aSolids)
{
    constexpr f32 k_fElbowRoom = 0.6f;
    PathMap map(a_rLevel);
    map.AddArea(a_rBox.minimum, a_rBox.maximum);
    map.CloseWhere(
        [&](const CKVector3& a_vCell) {
            return std::ranges::any_of(a_aSolids,
                                       [&](const Model::Solid& r) { return r.Contains(a_vCell, k_fElbowRoom); });
        });
}
