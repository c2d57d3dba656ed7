#include "authoring/stage/Solids.h"

#include "authoring/PathMap.h"
#include "authoring/World.h"
#include "engine/CKHkBase.h"
#include "render/CKOBB.h"
#include "render/CNode.h"
#include "world/CDynamicGround.h"
#include "world/CKMeshKluster.h"
#include "world/CKVolumeMask.h"

#include <map>

namespace
{
constexpr f32 k_fFooting = 1.0f; // of walls, below the ground

u16 AddVertex(CCollisionMeshBase& a_rMesh, const CKVector3& a_vPoint)
{
    a_rMesh.m_aVertices.push_back(a_vPoint);
    return u16(a_rMesh.m_aVertices.size() - 1);
}

// Across a triangle of the land, where the leeway runs out.
void AddBorder(CCollisionMeshBase& a_rFence, const Land& a_rLand, const std::array<CKVector3, 3>& a_avCorners)
{
    constexpr f32 k_fHeight = k_fFooting + 11.0f; // nobody jumps over it, not even from a rock beside it
    std::optional<CKVector3> vLeaving, vEntering;
    for (std::size_t i = 0; i < 3; ++i)
    {
        const CKVector3 &a = a_avCorners[i], &b = a_avCorners[(i + 1) % 3];
        const f32 from = a_rLand.GetLeeway(a), to = a_rLand.GetLeeway(b);
        if ((from > 0.0f) != (to > 0.0f))
            (from > 0.0f ? vLeaving : vEntering) = MixVector3(a, b, from / (from - to)) - k_vUpwards * k_fFooting;
    }
    if (vLeaving && DistanceXZ(*vLeaving, *vEntering) > 0.01f)
        a_rFence.m_aEdges.push_back(
            {AddVertex(a_rFence, *vLeaving), AddVertex(a_rFence, *vEntering), k_fHeight, k_fHeight});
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

bool IsSlender(const Model::Solid& a_rSolid)
{
    constexpr f32 k_fMostAcross = 1.1f;
    const auto isNear = [&](const CKVector3& a_vCorner)
    { return IsWithinDistanceXZ(a_vCorner, a_rSolid.m_avOutline.front(), k_fMostAcross); };
    return std::ranges::all_of(a_rSolid.m_avOutline, isNear);
}

// Where two tops meet, no wall parts them.
void AddHangingWall(CCollisionMeshBase& a_rMesh, const CCollisionMeshBase::Edge& a_rEdge)
{
    const auto isBetweenSame = [&](const CCollisionMeshBase::Edge& r)
    {
        return DistanceVector3(a_rMesh.m_aVertices[r.m_ui16A], a_rMesh.m_aVertices[a_rEdge.m_ui16B]) < 0.001f &&
               DistanceVector3(a_rMesh.m_aVertices[r.m_ui16B], a_rMesh.m_aVertices[a_rEdge.m_ui16A]) < 0.001f;
    };
    if (std::erase_if(a_rMesh.m_aEdges, isBetweenSame) == 0)
        a_rMesh.m_aEdges.push_back(a_rEdge);
}

void Seal(CCollisionMeshBase& a_rMesh, bool a_bGivesWay)
{
    if (a_bGivesWay)
        a_rMesh.m_ui16Flags |= CCollisionMeshBase::k_GivesWay;
    a_rMesh.BuildIndex();
}

// Ground with walls that hang from it.
void AddPlatform(CCollisionMeshBase& a_rMesh, const Model::Solid& a_rSolid)
{
    const std::size_t first = a_rMesh.m_aVertices.size(), count = a_rSolid.m_avOutline.size();
    const auto getTop = [&](std::size_t a_Corner) { return u16(first + a_Corner % count); };
    const auto getExtent = [&](std::size_t a_Corner) { return -k_fFooting - a_rSolid.m_afTops[a_Corner % count]; };
    for (std::size_t i = 0; i < count; ++i)
        AddVertex(a_rMesh, a_rSolid.m_avOutline[i] + k_vUpwards * a_rSolid.m_afTops[i]);
    for (std::size_t i = 0; i < count; ++i)
    {
        AddHangingWall(a_rMesh, {getTop(i + 1), getTop(i), getExtent(i + 1), getExtent(i)});
        if (i >= 2)
            a_rMesh.m_aTriangles.push_back({getTop(0), getTop(i - 1), getTop(i)});
    }
}

// The middle of a top, a hair above it and without walls.
void AddInnerTop(CCollisionMeshBase& a_rMesh, const Model::Solid& a_rSolid)
{
    constexpr f32 k_fAbove = 0.004f;
    const std::size_t first = a_rMesh.m_aVertices.size(), count = a_rSolid.m_avOutline.size();
    for (std::size_t i = 0; i < count; ++i)
    {
        const auto getWay = [&](std::size_t a_Other)
        { return GetUnit(FlattenXZ(a_rSolid.m_avOutline[a_Other % count] - a_rSolid.m_avOutline[i])); };
        const CKVector3 vCorner = a_rSolid.m_avOutline[i] + k_vUpwards * (a_rSolid.m_afTops[i] + k_fAbove);
        AddVertex(a_rMesh, vCorner + (getWay(i + 1) + getWay(i + count - 1)) * a_rSolid.m_fPlainBorder);
        if (i >= 2)
            a_rMesh.m_aTriangles.push_back({u16(first), u16(first + i - 1), u16(first + i)});
    }
}

// A surface is a matter of a whole mesh, and so is giving way.
void AddPlatforms(SampleLevel& a_rLevel, CKSector& a_rSector, std::span<const Model::Solid> a_aSolids)
{
    constexpr f32 k_fBounce = 12.0f;
    std::map<std::pair<u16, bool>, CCollisionMeshBase*> meshes;
    const auto getMesh = [&](u16 a_ui16Surface, bool a_bGivesWay) -> CCollisionMeshBase&
    {
        CCollisionMeshBase*& rpMesh = meshes[{a_ui16Surface, a_bGivesWay}];
        if (!rpMesh)
            rpMesh = a_rLevel.NewGround(a_rSector);
        rpMesh->m_ui16StateFlags = a_ui16Surface;
        if (a_ui16Surface & CCollisionMeshBase::k_Bouncing)
            rpMesh->m_fSurfaceHeight = k_fBounce;
        return *rpMesh;
    };
    for (const Model::Solid& rSolid : a_aSolids)
    {
        if (rSolid.m_afTops.empty())
            continue;
        const bool bBordered = rSolid.m_ui16Surface != 0 && rSolid.m_fPlainBorder > 0.0f;
        AddPlatform(getMesh(bBordered ? 0 : rSolid.m_ui16Surface, rSolid.m_bGivesWay), rSolid);
        if (bBordered)
            AddInnerTop(getMesh(rSolid.m_ui16Surface, rSolid.m_bGivesWay), rSolid);
    }
    for (const auto& [kind, pMesh] : meshes)
        Seal(*pMesh, kind.second);
}
} // namespace

CDynamicGround* AddMovingPlatform(SampleLevel& a_rLevel, CNode& a_rNode, const Model::Solid& a_rPlatform)
{
    auto* pGround = a_rLevel.New<CDynamicGround>();
    a_rLevel.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(pGround);
    AddPlatform(*pGround, a_rPlatform);
    for (CCollisionMeshBase::Edge& rEdge : pGround->m_aEdges)
        rEdge.m_fExtentA = rEdge.m_fExtentB = -a_rPlatform.m_fHeight; // it has no footing
    Seal(*pGround, a_rPlatform.m_bGivesWay);
    pGround->Follow(&a_rNode);
    return pGround;
}

// It comes and goes with the node.
CDynamicGround* AddStep(SampleLevel& a_rLevel, CNode& a_rNode, const CKVector2& a_vHalfSize, f32 a_fTop)
{
    auto* pTop = a_rLevel.New<CDynamicGround>();
    const auto& [x, z] = a_vHalfSize;
    pTop->m_aVertices = {{-x, a_fTop, -z}, {-x, a_fTop, z}, {x, a_fTop, z}, {x, a_fTop, -z}};
    pTop->m_aTriangles = {{0, 1, 2}, {0, 2, 3}};
    pTop->BuildIndex();
    pTop->Follow(&a_rNode);
    const i32 sector = std::max(a_rNode.GetSectorNumber(), 0);
    a_rLevel.m_pLevel->GetSector(sector)->m_pMeshKlusters->m_apMeshes.push_back(pTop);
    return pTop;
}

CCollisionMeshBase* AddBarrier(SampleLevel& a_rLevel, const Model::Solid& a_rSolid)
{
    CCollisionMeshBase* pBarrier = a_rLevel.NewGround(*a_rLevel.m_pLevel->GetSector(0));
    AddSolid(*pBarrier, a_rSolid);
    Seal(*pBarrier, a_rSolid.m_bGivesWay);
    return pBarrier;
}

CCollisionMeshBase* AddFloor(SampleLevel& a_rLevel, const Model::Solid& a_rPlatform)
{
    CCollisionMeshBase* pFloor = a_rLevel.NewGround(*a_rLevel.m_pLevel->GetSector(0));
    AddPlatform(*pFloor, a_rPlatform);
    for (CCollisionMeshBase::Edge& rEdge : pFloor->m_aEdges)
        rEdge.m_fExtentA = rEdge.m_fExtentB = -a_rPlatform.m_fHeight; // it has no footing
    pFloor->m_ui16StateFlags = a_rPlatform.m_ui16Surface;
    Seal(*pFloor, a_rPlatform.m_bGivesWay);
    return pFloor;
}

CKOBB& AddBodyVolume(SampleLevel& a_rLevel, CKHkBase& a_rOwner, const CKBox& a_rBox, f32 a_fMargin)
{
    auto& rVolume = *a_rLevel.New<CKOBB>();
    rVolume.m_vHalfExtents = (a_rBox.maximum - a_rBox.minimum) * 0.5f + CKVector3{a_fMargin, a_fMargin, a_fMargin};
    rVolume.m_fRadius = LengthVector3(rVolume.m_vHalfExtents);
    rVolume.SetPosition(MixVector3(a_rBox.minimum, a_rBox.maximum, 0.5f));
    rVolume.m_ui8VolumeKind = VolumeKind::k_Thing;
    rVolume.m_pOwner = &a_rOwner;
    a_rOwner.m_pNode->AddChild(rVolume);
    return rVolume;
}

// The land under water where one can wade is a mesh of its own. The other triangles of the tile stay.
static void AddBed(SampleLevel& a_rLevel, const Land& a_rLand, CCollisionMeshBase& a_rTile)
{
    constexpr f32 k_fSkin = 0.03f; // ripples are seen on the water
    const auto isBed = [&](const CCollisionMeshBase::Triangle& a_rCorners)
    {
        const auto getCorner = [&](u16 a_ui16Corner) { return a_rTile.m_aVertices[a_ui16Corner]; };
        return std::ranges::any_of(
                   a_rCorners, [](f32 a_fHeight) { return a_fHeight < Land::k_fWaterLevel; },
                   [&](u16 i) { return getCorner(i).y; }) &&
               std::ranges::any_of(a_rCorners, [&](u16 i) { return a_rLand.GetLeeway(getCorner(i)) > 0.0f; });
    };
    const auto [itBed, itEnd] = std::ranges::stable_partition(a_rTile.m_aTriangles, std::not_fn(isBed));
    if (itBed == itEnd)
        return;
    CCollisionMeshBase& rBed = *a_rLevel.NewGround(*a_rLevel.m_pLevel->GetSector(0));
    rBed.m_ui16Flags |= CCollisionMeshBase::k_Water;
    rBed.m_fSurfaceHeight = Land::k_fWaterLevel + k_fSkin;
    for (auto it = itBed; it != itEnd; ++it)
    {
        CCollisionMeshBase::Triangle& rCorners = rBed.m_aTriangles.emplace_back();
        std::ranges::transform(*it, rCorners.begin(), [&](u16 i) { return AddVertex(rBed, a_rTile.m_aVertices[i]); });
    }
    a_rTile.m_aTriangles.erase(itBed, itEnd);
    rBed.BuildIndex();
}

void AddCollision(SampleLevel& a_rLevel, const Land& a_rLand, const Ground& a_rGround,
                  std::span<const Model::Solid> a_aSolids)
{
    CKSector& rAlways = *a_rLevel.m_pLevel->GetSector(0);
    const u32 first = u32(Land::ToLattice(-Land::k_fFineReach));
    const Model::Part tile = a_rGround.MakeTile(first, first, Land::k_ui32Cells - 2 * first);
    CCollisionMeshBase& rLand = *a_rLevel.NewGround(rAlways);
    for (const Model::Vertex& rVertex : tile.m_aVertices)
        AddVertex(rLand, rVertex.m_vPoint);
    CCollisionMeshBase& rFence = *a_rLevel.NewGround(rAlways);
    rFence.m_ui16Flags = CCollisionMeshBase::k_Fence;
    for (auto it = tile.m_aui32Indices.begin(); it != tile.m_aui32Indices.end(); it += 3)
    {
        rLand.m_aTriangles.push_back({u16(it[0]), u16(it[1]), u16(it[2])});
        AddBorder(rFence, a_rLand, {rLand.m_aVertices[it[0]], rLand.m_aVertices[it[1]], rLand.m_aVertices[it[2]]});
    }
    AddBed(a_rLevel, a_rLand, rLand);
    rLand.BuildIndex();
    rFence.BuildIndex();

    CCollisionMeshBase& rThings = *a_rLevel.NewGround(rAlways);
    CCollisionMeshBase& rSlender = *a_rLevel.NewGround(rAlways);
    rSlender.m_ui16Flags |= CCollisionMeshBase::k_Slender;
    CCollisionMeshBase& rGivesWay = *a_rLevel.NewGround(rAlways);
    rGivesWay.m_ui16Flags |= CCollisionMeshBase::k_GivesWay;
    for (const Model::Solid& rSolid : a_aSolids)
        if (rSolid.m_afTops.empty())
            AddSolid(IsSlender(rSolid) ? rSlender : rSolid.m_bGivesWay ? rGivesWay : rThings, rSolid);
    for (CCollisionMeshBase* pMesh : {&rThings, &rSlender, &rGivesWay})
        pMesh->BuildIndex();
    AddPlatforms(a_rLevel, rAlways, a_aSolids);
}

constexpr f32 k_fTwoJumps = 2.45f; // so high they lead

// Nobody jumps onto a platform, or off it, through a wall beside it.
void EndJumpsAtWalls(CKBox& a_rJumps, const CKBox& a_rTop, std::span<const Model::Solid> a_aSolids)
{
    constexpr f32 k_fStep = 0.25f;
    for (f32 CKVector3::*pAxis : {&CKVector3::x, &CKVector3::z})
        for (CKVector3 CKBox::*pEnd : {&CKBox::minimum, &CKBox::maximum})
        {
            f32 CKVector3::*pAcross = pAxis == &CKVector3::x ? &CKVector3::z : &CKVector3::x;
            const f32 from = a_rTop.*pEnd.*pAxis, way = a_rJumps.*pEnd.*pAxis - from;
            const auto isWalled = [&](f32 a_fAt)
            {
                return std::ranges::all_of(
                    std::array{0.1f, 0.5f, 0.9f},
                    [&](f32 a_fShare)
                    {
                        CKVector3 vPoint;
                        vPoint.*pAxis = a_fAt;
                        vPoint.*pAcross = std::lerp(a_rTop.minimum.*pAcross, a_rTop.maximum.*pAcross, a_fShare);
                        return std::ranges::any_of(a_aSolids, [&](const Model::Solid& r)
                                                   { return r.m_fHeight > k_fTwoJumps && r.Contains(vPoint, 0.0f); });
                    });
            };
            for (f32 gone = k_fStep; gone < std::abs(way); gone += k_fStep)
                if (const f32 at = from + std::copysign(gone, way); isWalled(at))
                {
                    a_rJumps.*pEnd.*pAxis = at;
                    break;
                }
        }
}

// What a jump leads onto has paths of its own. Up to the highest ones it takes a second jump in the air.
void AddPlatformPaths(PathMap& a_rMap, u16 a_ui16Land, std::span<const Model::Solid> a_aSolids)
{
    constexpr f32 k_fLowest = 0.3f, k_fOneJump = 1.3f, k_fRoomForThree = 2.0f;
    constexpr f32 k_fHeadroom = 3.0f, k_fRunUp = 2.0f, k_fEdge = 0.15f;
    for (const Model::Solid& rSolid : a_aSolids)
    {
        if (rSolid.m_afTops.empty() || (rSolid.m_ui16Surface & ~CCollisionMeshBase::k_MarkedLedge) != 0 ||
            std::ranges::min(rSolid.m_afTops) <= k_fLowest)
            continue;
        CKBox top;
        GrowBoxByPoints(top, rSolid.m_avOutline.data(), u32(rSolid.m_avOutline.size()));
        const CKVector3 vSize = top.maximum - top.minimum;
        const f32 height = std::ranges::max(rSolid.m_afTops);
        if (height > k_fTwoJumps || (height > k_fOneJump && std::min(vSize.x, vSize.z) < k_fRoomForThree))
            continue;
        const CKVector3 vUp = k_vUpwards * rSolid.m_afTops.front();
        const u16 node = a_rMap.AddArea(top.minimum + vUp, top.maximum + vUp + k_vUpwards * k_fHeadroom);
        a_rMap.CloseWhereIn(node, [&](const CKVector3& a_vCell) { return !rSolid.Contains(a_vCell, -k_fEdge); });
        CKPFGraphTransition& rJumps = *a_rMap.Join(
            a_ui16Land, node, height > k_fOneJump ? CKPFPassability::k_DoubleJump : CKPFPassability::k_Jump, k_fRunUp);
        EndJumpsAtWalls(rJumps.m_Box, top, a_aSolids);
    }
}

void AddWalkways(SampleLevel& a_rLevel, const Land& a_rLand, std::span<const Model::Solid> a_aSolids)
{
    constexpr f32 k_fElbowRoom = 0.85f, k_fHeadroom = 10.0f, k_fStep = 0.3f, k_fSteepest = 0.67f;
    constexpr f32 k_fLargestSolid = 16.0f;
    const auto isOpen = [&](const CKVector3& a_vPoint)
    { return a_rLand.GetLeeway(a_vPoint) > k_fElbowRoom && a_rLand.GetNormal(a_vPoint).y > k_fSteepest; };
    CKBox open;
    for (f32 x = 0.5f - std::floor(Land::k_fFineReach); x < Land::k_fFineReach; ++x)
        for (f32 z = 0.5f - std::floor(Land::k_fFineReach); z < Land::k_fFineReach; ++z)
            if (const CKVector3 vPoint = a_rLand.Drop(CKVector3{x, 0, z}); isOpen(vPoint))
                GrowBoxByPoints(open, &vPoint, 1);

    PathMap map(a_rLevel);
    const u16 land = map.AddArea(open.minimum, open.maximum + k_vUpwards * k_fHeadroom);
    const auto isInTheWay = [&](const CKVector3& a_vCell)
    {
        const f32 ground = a_rLand.GetHeight(a_vCell);
        const auto isIn = [&](const Model::Solid& r)
        {
            // Whoever is put on his path stands on the highest floor there, so no path leads below one.
            const bool bFloor = !r.m_afTops.empty(), bOverhead = IsOverhead(r, ground);
            const bool bStep = bFloor && std::ranges::max(r.m_afTops) <= k_fStep && r.m_ui16Surface == 0;
            return (bOverhead ? bFloor : !bStep) && IsWithinDistanceXZ(r.m_avOutline[0], a_vCell, k_fLargestSolid) &&
                   r.Contains(a_vCell, k_fElbowRoom);
        };
        return !isOpen(a_vCell) || std::ranges::any_of(a_aSolids, isIn);
    };
    constexpr std::size_t k_FewestCells = 8;
    map.CloseWhere(isInTheWay);
    map.CloseIslands(land, k_FewestCells);
    AddPlatformPaths(map, land, a_aSolids);
}
