#include "authoring/stage/Batch.h"

#include "core/CKShapes.h"

#include <algorithm>
#include <map>

// A box for each solid, and one for all that none stands for: roofs, awnings, merlons.
static void AddBoxes(Batch::Obstacle& a_rObstacle, const Model& a_rModel)
{
    constexpr CKVector3 k_vNear = {0.3f, 0.3f, 0.3f};
    std::vector<CKBox>& raBoxes = a_rObstacle.m_aBoxes;
    const auto grow = [&](CKBox& a_rBox, const CKVector3& a_v)
    {
        const CKVector3 v = a_rObstacle.ToBoxes(a_v);
        GrowBoxByPoints(a_rBox, &v, 1);
    };
    const auto growPost = [&](CKBox& a_rPost) // only its foot is solid
    {
        CKBox column = {a_rPost.maximum + k_vNear, a_rPost.minimum - k_vNear};
        column.maximum.y = CKBox::k_fLargest;
        for (const auto& [eStuff, rPart] : a_rModel.m_Parts)
            for (const Model::Vertex& r : rPart.m_aVertices)
                if (const CKVector3 v = a_rObstacle.ToBoxes(r.m_vPoint); IsPointInBox(column, v))
                    a_rPost.maximum.y = std::max(a_rPost.maximum.y, v.y);
    };
    constexpr f32 k_fPost = 0.5f;
    CKBox all, rest;
    const f32 top = a_rModel.GetBounds().maximum.y; // a solid may be higher, so that nobody jumps over it
    for (const Model::Solid& rSolid : a_rModel.m_aSolids)
    {
        CKBox box;
        for (const CKVector3& v : rSolid.m_avOutline)
            for (const f32 up : {0.0f, rSolid.m_fHeight})
                grow(box, v + k_vUpwards * up);
        box.maximum.y = std::max(std::min(box.maximum.y, top), box.minimum.y);
        if (box.maximum.x - box.minimum.x < k_fPost && box.maximum.z - box.minimum.z < k_fPost)
            growPost(box);
        raBoxes.push_back(box);
    }
    const auto getFoot = [](const CKBox& a_r) { return a_r.minimum.y; };
    const f32 foot =
        raBoxes.empty() ? std::numeric_limits<f32>::lowest() : getFoot(std::ranges::min(raBoxes, {}, getFoot));
    const auto isCovered = [&](const CKVector3& a_v)
    {
        const CKVector3 v = a_rObstacle.ToBoxes(a_v);
        return std::ranges::any_of(raBoxes,
                                   [&](const CKBox& a_r) {
                                       return IsPointInBox({a_r.maximum + k_vNear, a_r.minimum - k_vNear}, v);
                                   });
    };
    for (const auto& [eStuff, rPart] : a_rModel.m_Parts)
        for (const Model::Vertex& r : rPart.m_aVertices)
            if (r.m_vPoint.y > foot && !isCovered(r.m_vPoint))
                grow(rest, r.m_vPoint);
    if (rest.minimum.x <= rest.maximum.x)
        raBoxes.push_back(rest);
    for (const CKBox& r : raBoxes)
        for (const CKVector3& v : {r.minimum, r.maximum})
            GrowBoxByPoints(all, &v, 1);
    raBoxes.insert(raBoxes.begin(), all);
}

// Half its width, up to a man's height: what hangs above him doesn't count.
static f32 FindReach(const Model& a_rModel)
{
    constexpr f32 k_fMan = 2.0f;
    const f32 top = a_rModel.GetBounds().minimum.y + k_fMan;
    CKBox bounds;
    for (const auto& [eStuff, rPart] : a_rModel.m_Parts)
        for (const Model::Vertex& r : rPart.m_aVertices)
            if (r.m_vPoint.y < top)
                GrowBoxByPoints(bounds, &r.m_vPoint, 1);
    return 0.5f * std::max(bounds.maximum.x - bounds.minimum.x, bounds.maximum.z - bounds.minimum.z);
}

// What is low or narrow stays before whoever wants to use it, and of larger things a veil does.
std::optional<Batch::Obstacle> Batch::FindObstacle(const Model& a_rModel)
{
    constexpr f32 k_fLow = 1.2f, k_fNarrow = 0.42f, k_fSmall = 0.8f, k_fThing = 0.65f;
    const std::vector<Model::Solid>& raSolids = a_rModel.m_aSolids;
    const auto isPlatform = [](const Model::Solid& a_r) { return !a_r.m_afTops.empty(); };
    const auto isPlant = [](const auto& a_r) { return a_r.first == Stuff::Foliage || IsCutOut(a_r.first); };
    const auto isWall = [](const auto& a_r) { return IsMasonry(a_r.first) || a_r.first == Stuff::Plaster; };
    const bool bTold = !raSolids.empty() && std::ranges::all_of(raSolids, &Model::Solid::m_bGivesWay);
    if (a_rModel.m_Parts.empty() ||
        (!bTold && (a_rModel.m_bIsBuilding || std::ranges::any_of(a_rModel.m_Parts, isPlant))))
        return std::nullopt;
    const auto getSide = [](const Model::Solid& a_r) { return a_r.m_avOutline[1] - a_r.m_avOutline[0]; };
    const auto getWidth = [&](const Model::Solid& a_r) { return LengthVector3(getSide(a_r)); };
    Obstacle obstacle;
    if (!raSolids.empty())
        obstacle.m_fHeading = HeadingAngleFromZ(getSide(std::ranges::max(raSolids, {}, getWidth))); // not a pole's
    AddBoxes(obstacle, a_rModel);
    const f32 height = obstacle.m_aBoxes.front().maximum.y - obstacle.m_aBoxes.front().minimum.y;
    const f32 reach = FindReach(a_rModel);
    if (raSolids.empty() && reach > k_fNarrow && (reach > k_fSmall || height > k_fLow))
        return std::nullopt; // a string of lanterns, the leaf of a door
    const bool bPlatform = std::ranges::any_of(raSolids, isPlatform);
    const bool bLow = height < k_fLow && !raSolids.empty() && !bPlatform; // a deck may hang above him
    obstacle.m_bSlight = (reach < k_fNarrow && !bTold) || bLow;
    if (!a_rModel.m_bIsBuilding && std::ranges::none_of(a_rModel.m_Parts, isWall))
        obstacle.m_fThins = k_fThing;
    // A tower stays, as flags or sails hang from it.
    constexpr f32 k_fTower = 8.0f;
    obstacle.m_bStays = bPlatform || a_rModel.m_bHoldsCrowd || (a_rModel.m_bIsBuilding && height > k_fTower);
    return obstacle;
}

// Those above each other are one: the top of a fir would hang in the air.
static std::vector<Batch::Obstacle> JoinTiers(std::span<const Batch::Obstacle> a_aCrowns)
{
    constexpr f32 k_fSameTrunk = 0.3f;
    const auto getMiddle = [](const CKBox& a_r) { return (a_r.minimum + a_r.maximum) * 0.5f; };
    std::vector<Batch::Obstacle> aJoined;
    for (const Batch::Obstacle& r : a_aCrowns)
    {
        const CKBox& rBox = r.m_aBoxes.front();
        if (aJoined.empty() ||
            !IsWithinDistanceXZ(getMiddle(aJoined.back().m_aBoxes.front()), getMiddle(rBox), k_fSameTrunk))
            aJoined.push_back(r);
        else
            for (const CKVector3& v : {rBox.minimum, rBox.maximum})
                GrowBoxByPoints(aJoined.back().m_aBoxes.front(), &v, 1);
    }
    return aJoined;
}

// Each has a core with vertices of its own, and leaves around it.
std::vector<Batch::Obstacle> Batch::FindCrowns(const Model& a_rModel)
{
    constexpr std::size_t k_BoxCorners = 4;
    const auto isOfPlant = [](const auto& a_r)
    { return a_r.first == Stuff::Foliage || a_r.first == Stuff::Leaves || a_r.first == Stuff::Thatch; };
    const auto isBox = [](const Model::Solid& a_r) { return a_r.m_avOutline.size() == k_BoxCorners; };
    const auto cores = a_rModel.m_Parts.find(Stuff::Foliage);
    if (cores == a_rModel.m_Parts.end() || !std::ranges::all_of(a_rModel.m_Parts, isOfPlant) ||
        std::ranges::any_of(a_rModel.m_aSolids, isBox))
        return {};
    std::vector<Obstacle> aCrowns;
    const Model::Part& rCores = cores->second;
    u32 end = 0;
    for (std::size_t i = 0; i < rCores.m_aui32Indices.size(); i += 3)
    {
        const auto aui32Corners = std::span(rCores.m_aui32Indices).subspan(i, 3);
        if (std::ranges::min(aui32Corners) >= end)
        {
            aCrowns.emplace_back().m_aBoxes.resize(1);
            aCrowns.back().m_bCrown = true;
        }
        for (const u32 corner : aui32Corners)
            GrowBoxByPoints(aCrowns.back().m_aBoxes.front(), &rCores.m_aVertices[corner].m_vPoint, 1);
        end = std::max(end, std::ranges::max(aui32Corners) + 1);
    }
    return JoinTiers(aCrowns);
}

static std::size_t FindNearestCrown(const std::vector<Batch::Obstacle>& a_raCrowns, const CKVector3& a_vPoint)
{
    const auto getDistance = [&](const Batch::Obstacle& a_r) // in its own radii
    {
        const CKBox& rBox = a_r.m_aBoxes.front();
        const CKVector3 vHalf = (rBox.maximum - rBox.minimum) * 0.5f, v = a_vPoint - rBox.minimum - vHalf;
        return LengthVector3({v.x / vHalf.x, v.y / vHalf.y, v.z / vHalf.z});
    };
    return std::size_t(std::ranges::min_element(a_raCrowns, {}, getDistance) - a_raCrowns.begin());
}

void Batch::Append(const Model::Part& a_rPart, const std::optional<Obstacle>& a_rObstacle, bool a_bLeavesFoot)
{
    constexpr f32 k_fSamePlace = 0.001f;
    const std::size_t first = m_aui32Indices.size();
    Part::Append(a_rPart);
    const auto isSame = [&](u32 a, u32 b)
    { return IsWithinDistance(m_aVertices[a].m_vPoint, m_aVertices[b].m_vPoint, k_fSamePlace); };
    auto end = m_aui32Indices.begin() + std::ptrdiff_t(first);
    for (auto it = end; it != m_aui32Indices.end(); it += 3) // a mesh lacks what is no triangle: it mustn't count
        if (!isSame(it[0], it[1]) && !isSame(it[1], it[2]) && !isSame(it[2], it[0]))
            end = std::copy_n(it, 3, end);
    m_aui32Indices.erase(end, m_aui32Indices.end());
    if (!a_rObstacle)
        return;
    Obstacle& rObstacle = m_aObstacles.emplace_back(*a_rObstacle);
    rObstacle.m_ui32First = u32(first);
    rObstacle.m_ui32Count = u32(m_aui32Indices.size() - first);
    rObstacle.m_bLeavesFoot = a_bLeavesFoot;
}

void Batch::AppendCrowns(const Model::Part& a_rPart, const std::vector<Obstacle>& a_raCrowns)
{
    constexpr std::size_t k_SprayCorners = 6; // so none is torn
    struct Crown
    {
        Model::Part m_Part;
        std::map<u32, u32> m_Places; // of its vertices
    };
    std::vector<Crown> aCrowns(a_raCrowns.size());
    const std::span aui32Indices = a_rPart.m_aui32Indices;
    for (std::size_t i = 0; i < aui32Indices.size(); i += k_SprayCorners)
    {
        const auto aui32Spray = aui32Indices.subspan(i, std::min(k_SprayCorners, aui32Indices.size() - i));
        CKVector3 vMiddle = {};
        for (const u32 corner : aui32Spray)
            vMiddle += a_rPart.m_aVertices[corner].m_vPoint * (1.0f / f32(aui32Spray.size()));
        auto& [part, places] = aCrowns[FindNearestCrown(a_raCrowns, vMiddle)];
        for (const u32 corner : aui32Spray)
        {
            const auto [it, bNew] = places.try_emplace(corner, u32(part.m_aVertices.size()));
            if (bNew)
                part.m_aVertices.push_back(a_rPart.m_aVertices[corner]);
            part.m_aui32Indices.push_back(it->second);
        }
    }
    for (std::size_t i = 0; i < aCrowns.size(); ++i)
        if (!aCrowns[i].m_Part.m_aui32Indices.empty())
            Append(aCrowns[i].m_Part, a_raCrowns[i], false);
}
