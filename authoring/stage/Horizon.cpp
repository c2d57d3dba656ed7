#include "authoring/stage/Horizon.h"

#include "authoring/World.h"
#include "render/CMultiGeometryBasic.h"
#include "render/CSGRootNode.h"
#include "render/CZoneNode.h"

#include <algorithm>

namespace
{
constexpr f32 k_fSkylineStep = 5.0f;
constexpr f32 k_fSwing = 6.0f;     // how far an eye is from whom it follows
constexpr f32 k_fEyeHeight = 6.0f; // the most, in play
constexpr f32 k_fMargin = 0.5f;    // of the points that are seen
constexpr f32 k_fStorey = 4.0f;
constexpr f32 k_fFar = 10000.0f;
} // namespace

void Skyline::Add(const CKVector3& a_vPoint)
{
    const auto getSquare = [](f32 a_fMetres) { return i32(std::floor(a_fMetres / k_fSkylineStep)); };
    CKVector3& rvHighest =
        m_Highest.try_emplace({getSquare(a_vPoint.x), getSquare(a_vPoint.z)}, a_vPoint).first->second;
    if (rvHighest.y < a_vPoint.y)
        rvHighest = a_vPoint;
}

std::vector<CKVector3> Skyline::GetPoints() const
{
    std::vector<CKVector3> avPoints;
    for (const auto& [square, vPoint] : m_Highest)
        avPoints.push_back(vPoint + k_vUpwards * k_fMargin);
    std::ranges::sort(avPoints, std::greater(), &CKVector3::y);
    return avPoints;
}

Horizon::Horizon(SampleLevel& a_rLevel, const Land& a_rLand)
    : m_rLevel(a_rLevel), m_rLand(a_rLand), m_pRoot(a_rLevel.m_Scenery.AddNode(*a_rLevel.m_pSceneRoot, {}))
{
    constexpr f32 k_fEdge = k_fCellSize * k_ui32Cells / 2;
    const auto getLine = [](u32 a_ui32Eye) { return f32(a_ui32Eye) * k_fCellSize / k_ui32EyeSteps - k_fEdge; };
    for (u32 row = 0; row < k_ui32Eyes; ++row)
        for (u32 column = 0; column < k_ui32Eyes; ++column)
        {
            const CKVector3 vPlace = {getLine(column), 0, getLine(row)};
            m_avEyes.push_back({vPlace.x, FindHighestEye(vPlace), vPlace.z});
        }
    for (std::size_t cell = 0; cell < m_afCeilings.size(); ++cell)
    {
        m_afCeilings[cell] = -k_fFar;
        AnyEye(cell,
               [&](const CKVector3& a_vEye)
               {
                   m_afCeilings[cell] = std::max(m_afCeilings[cell], std::ceil(a_vEye.y / k_fStorey) * k_fStorey);
                   return false;
               });
    }

    for (const CKBox& rBox : {CKBox{{k_fFar, k_fFar, k_fFar}, {k_fEdge, -k_fFar, -k_fFar}},
                              CKBox{{-k_fEdge, k_fFar, k_fFar}, {-k_fFar, -k_fFar, -k_fFar}},
                              CKBox{{k_fEdge, k_fFar, k_fFar}, {-k_fEdge, -k_fFar, k_fEdge}},
                              CKBox{{k_fEdge, k_fFar, -k_fEdge}, {-k_fEdge, -k_fFar, -k_fFar}}})
        m_apElsewhere.push_back(GetBox(rBox));
    std::vector<f32> afFloors(m_afCeilings.begin(), m_afCeilings.end());
    std::ranges::sort(afFloors);
    afFloors.erase(std::ranges::unique(afFloors).begin(), afFloors.end());
    for (const f32 floor : afFloors)
    {
        Picks picks;
        std::ranges::transform(
            m_afCeilings, picks.begin(),
            [=](f32 a_fCeiling) {
                return a_fCeiling > floor ? Pick::No : a_fCeiling == floor ? Pick::Yes : Pick::Perhaps;
            });
        AddBoxes(picks, floor, m_apElsewhere);
    }
}

// Over the edge, it is no higher above whom it follows.
f32 Horizon::FindHighestEye(const CKVector3& a_vPlace) const
{
    constexpr f32 k_fLowest = 1.5f; // above the ground
    const f32 ground = m_rLand.GetHeight(a_vPlace);
    f32 highest = -k_fFar;
    for (const f32 x : {0.0f, -k_fSwing, k_fSwing})
        for (const f32 z : {0.0f, -k_fSwing, k_fSwing})
            if (const CKVector3 vHero = a_vPlace + CKVector3{x, 0, z}; m_rLand.GetLeeway(vHero) > 0.0f)
                if (const f32 eye = m_rLand.GetHeight(vHero) + k_fEyeHeight; eye > ground) // or a cliff is in between
                    highest = std::max({highest, eye, ground + k_fLowest});
    return highest;
}

template <class Function>
bool Horizon::AnyEye(std::size_t a_Cell, Function a_Test) const
{
    const std::size_t first = (a_Cell / k_ui32Cells * k_ui32Eyes + a_Cell % k_ui32Cells) * k_ui32EyeSteps;
    for (u32 row = 0; row <= k_ui32EyeSteps; ++row)
        for (u32 column = 0; column <= k_ui32EyeSteps; ++column)
        {
            const CKVector3& rvEye = m_avEyes[first + row * k_ui32Eyes + column];
            if (rvEye.y > -k_fFar && a_Test(rvEye))
                return true;
        }
    return false;
}

void Horizon::AddBoxes(Picks a_Picks, f32 a_fFloor, Boxes& a_rapBoxes)
{
    const auto at = [&](u32 a_ui32Column, u32 a_ui32Row) -> Pick&
    { return a_Picks[a_ui32Row * k_ui32Cells + a_ui32Column]; };
    const auto getLine = [](u32 a_ui32Cell) { return (f32(a_ui32Cell) - k_ui32Cells * 0.5f) * k_fCellSize; };
    for (u32 top = 0; top < k_ui32Cells; ++top)
        for (u32 left = 0; left < k_ui32Cells; ++left)
        {
            if (at(left, top) != Pick::Yes)
                continue;
            u32 right = left + 1, bottom = top + 1;
            while (right < k_ui32Cells && at(right, top) != Pick::No)
                ++right;
            const auto isFree = [&](u32 a_ui32Row)
            {
                for (u32 column = left; column < right; ++column)
                    if (at(column, a_ui32Row) == Pick::No)
                        return false;
                return true;
            };
            while (bottom < k_ui32Cells && isFree(bottom))
                ++bottom;
            for (u32 row = top; row < bottom; ++row)
                for (u32 column = left; column < right; ++column)
                    at(column, row) = Pick::Perhaps;
            a_rapBoxes.push_back(
                GetBox({{getLine(right), k_fFar, getLine(bottom)}, {getLine(left), a_fFloor, getLine(top)}}));
        }
}

CMultiGeometryBasic* Horizon::GetBox(const CKBox& a_rBox)
{
    const auto isSame = [&](const CMultiGeometryBasic* a_pBox)
    { return a_pBox->m_Box.maximum == a_rBox.maximum && a_pBox->m_Box.minimum == a_rBox.minimum; };
    const auto found = std::ranges::find_if(m_apAllBoxes, isSame);
    if (found != m_apAllBoxes.end())
        return *found;
    auto* pBox = m_rLevel.New<CMultiGeometryBasic>();
    pBox->m_ui8ShapeVariant = CMultiGeometryBasic::k_Box;
    pBox->m_Box = a_rBox;
    return m_apAllBoxes.emplace_back(pBox);
}

CSGBranch& Horizon::AddNode(const Skyline& a_rSkyline, CSGBranch& a_rParent)
{
    const std::vector<CKVector3> avPoints = a_rSkyline.GetPoints();
    const auto sees = [&](const CKVector3& a_vEye)
    { return std::ranges::any_of(avPoints, [&](const CKVector3& a_v) { return m_rLand.IsInSight(a_vEye, a_v); }); };
    Picks picks;
    for (std::size_t cell = 0; cell < picks.size(); ++cell)
        picks[cell] = m_afCeilings[cell] == -k_fFar ? Pick::Perhaps : AnyEye(cell, sees) ? Pick::Yes : Pick::No;
    if (std::ranges::count(picks, Pick::No) == 0)
        return a_rParent;

    auto* pNode = m_rLevel.m_Scenery.New<CZoneNode>();
    AddBoxes(picks, -k_fFar, pNode->m_ZoneVolumes);
    pNode->m_ZoneVolumes.insert(pNode->m_ZoneVolumes.end(), m_apElsewhere.begin(), m_apElsewhere.end());
    a_rParent.AddChild(*pNode);
    return *pNode;
}
