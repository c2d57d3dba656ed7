#include "sample/props/Plants.h"

#include <span>

namespace
{
constexpr Finish k_Bark = {Stuff::Thatch, Rgb(0x94745C)};

// A core that casts the shadow, and sprays of leaves that lie close around it and are lit as if they were its surface.
// They bend over it: whatever stood off would look like a blade from its side.
void AddFoliage(Model& a_rPlant, const Tint& a_rLeaves, const CKVector3& a_vCentre, const CKVector3& a_vRadii,
                u32 a_ui32Sprays, Dice& a_rDice, u32 a_ui32Sides = 7)
{
    constexpr f32 k_fOutwards = 5.0f, k_fBend = 0.7f, k_fAmongBoughs = -0.3f;
    a_rPlant.AddEgg({Stuff::Foliage, a_rLeaves}, a_vCentre, a_vRadii * 0.9f, a_ui32Sides);
    const f32 size = std::min(a_vRadii.x * 0.58f, 0.9f);
    for (u32 i = 0; i < a_ui32Sprays; ++i)
    {
        const f32 height = 1.0f - 1.85f * (f32(i) + 0.5f) / f32(a_ui32Sprays);
        const CKVector3 vOut = GetBearing(137.5f * f32(i)) * std::sqrt(1.0f - height * height) + k_vUpwards * height;
        const CKVector3 vSlope = GetUnit({vOut.x / a_vRadii.x, vOut.y / a_vRadii.y, vOut.z / a_vRadii.z});
        const CKVector3 vFacing = GetUnit(vSlope * k_fOutwards + a_rDice.RollDirection());
        const CKVector3 vRight = GetUnit(CrossVector3(vFacing, a_rDice.RollDirection()));
        const Finish leaves = {Stuff::Leaves, a_rLeaves * a_rDice.Roll(0.92f, 1.12f)};
        if (DotVector3(vOut, FlattenXZ(a_vCentre)) < k_fAmongBoughs)
            continue;
        a_rPlant.AddCard(leaves, a_vCentre + Filter(vOut, a_vRadii) * 0.92f, vRight * size,
                         CrossVector3(vFacing, vRight) * size, vFacing);
        const std::span aCorners = std::span(a_rPlant.m_Parts[leaves.m_eStuff].m_aVertices).last(4);
        for (Model::Vertex& r : aCorners.subspan(1, 2)) // on either side of its diagonal
            r.m_vPoint = r.m_vPoint - vFacing * (k_fBend * size);
        for (Model::Vertex& r : aCorners)
            r.m_vNormal = GetUnit(GetUnit(r.m_vPoint - a_vCentre) + k_vUpwards * 0.3f);
    }
}

void AddTrunk(Model& a_rTree, f32 a_fRadius, f32 a_fHeight)
{
    a_rTree.AddTurned(k_Bark, {},
                      {{a_fRadius * 2.2f, -0.7f},
                       {a_fRadius * 1.15f, 0.4f},
                       {a_fRadius, a_fHeight * 0.5f},
                       {a_fRadius * 0.7f, a_fHeight}},
                      6);
    a_rTree.AddSolidPost({}, a_fRadius * 1.3f, a_fHeight);
}
} // namespace

Model MakeOak(const Tint& a_rLeaves, Dice& a_rDice, bool a_bOfWoods)
{
    constexpr u32 k_ui32Boughs = 4;
    const u32 sides = a_bOfWoods ? 4 : 7;
    Model oak;
    AddTrunk(oak, 0.3f, 4.6f);
    AddFoliage(oak, a_rLeaves * 1.06f, {0, 6.3f, 0}, {2.0f, 1.7f, 2.0f}, 22, a_rDice, sides);
    for (u32 i = 0; i < k_ui32Boughs; ++i)
    {
        const CKVector3 vOut = GetBearing(360.0f * f32(i) / k_ui32Boughs + a_rDice.Spread(25.0f)) * 1.8f;
        const CKVector3 vEnd = vOut + k_vUpwards * a_rDice.Roll(4.2f, 5.4f);
        oak.AddRound(k_Bark, 4, 1,
                     [&](f32 a_fAround, f32 a_fUp) {
                         return MixVector3({0, 2.2f, 0}, vEnd, a_fUp) + GetBearing(360.0f * a_fAround) * 0.17f;
                     });
        const f32 radius = a_rDice.Roll(1.3f, 1.75f);
        AddFoliage(oak, a_rLeaves * a_rDice.Roll(0.9f, 1.05f), vEnd, {radius, radius * 0.8f, radius}, 18, a_rDice,
                   sides);
    }
    return oak;
}

Model MakePoplar(Dice& a_rDice)
{
    const Tint leaves = MixVector3(Rgb(0x5C9840), Rgb(0x9CB440), a_rDice.Roll());
    Model poplar;
    AddTrunk(poplar, 0.18f, 3.0f);
    AddFoliage(poplar, leaves, {0, 4.3f, 0}, {1.2f, 2.6f, 1.2f}, 30, a_rDice);
    AddFoliage(poplar, leaves * 1.05f, {0, 7.0f, 0}, {0.8f, 2.1f, 0.8f}, 22, a_rDice);
    return poplar;
}

Model MakeFir(Dice& a_rDice)
{
    constexpr u32 k_ui32Tiers = 5, k_ui32Twigs = 6;
    const Tint needles = MixVector3(Rgb(0x387850), Rgb(0x589048), a_rDice.Roll());
    Model fir;
    AddTrunk(fir, 0.2f, 2.4f);
    for (u32 i = 0; i < k_ui32Tiers; ++i)
    {
        const f32 foot = 1.7f + 1.25f * f32(i), radius = 2.2f - 0.37f * f32(i), turn = a_rDice.Roll(0, 60.0f);
        const auto droop = [&](f32 a_fAround, f32 a_fUp)
        {
            const f32 twig = std::cos(k_fTwoPi * k_ui32Twigs * a_fAround) * std::max(1.0f - 2.0f * a_fUp, 0.0f);
            return GetBearing(turn + 360.0f * a_fAround) *
                       (radius * std::pow(1.0f - a_fUp, 1.25f) * (1.0f + 0.16f * twig)) +
                   k_vUpwards * (foot + 2.4f * a_fUp - 0.22f * twig);
        };
        fir.AddRound({Stuff::Foliage, needles * (0.95f + 0.05f * f32(i))}, 2 * k_ui32Twigs, 2, droop);
    }
    return fir;
}

Model MakeFarTree(Dice& a_rDice)
{
    Model tree;
    if (a_rDice.OneIn(3))
        tree.AddTurned({{}, Rgb(0x306848)}, {}, {{2.3f, 0}, {1.2f, 4.0f}, {0, 9.5f}}, 5);
    else
        tree.AddEgg({Stuff::Foliage, a_rDice.Pick(k_aSummerLeaves) * 0.9f}, {0, 2.6f, 0}, {3.4f, 3.4f, 3.4f}, 5);
    return tree;
}

Model MakeBush(const Tint& a_rLeaves, Dice& a_rDice, bool a_bOfWoods)
{
    Model bush;
    AddFoliage(bush, a_rLeaves, {0, 0.4f, 0}, {0.95f, 0.75f, 0.95f}, 13, a_rDice, a_bOfWoods ? 5 : 7);
    bush.AddSolidPost({}, 0.75f, 0.8f);
    return bush;
}

Model MakeTuft(const Finish& a_rFinish, f32 a_fWidth, f32 a_fHeight)
{
    constexpr f32 k_fSunk = 0.04f;
    const CKVector3 vUp = k_vUpwards * (a_fHeight * 0.5f);
    Model tuft;
    for (f32 heading : {0.0f, 90.0f})
        tuft.AddCard(a_rFinish, vUp - k_vUpwards * k_fSunk, GetBearing(heading) * (a_fWidth * 0.5f), vUp, k_vUpwards);
    for (Model::Vertex& rVertex : tuft.m_Parts[a_rFinish.m_eStuff].m_aVertices)
        rVertex.m_Tint *= rVertex.m_vPoint.y > 0.0f ? 1.15f : 0.85f;
    return tuft;
}

Model MakeBoulder(Dice& a_rDice)
{
    constexpr u32 k_ui32Sides = 7;
    constexpr Model::Ring k_aOutline[] = {{0.0f, 1.15f}, {0.6f, 1.0f}, {0.95f, 0.4f}, {1.05f, -0.4f}, {1.1f, -1.9f}};
    std::array<std::array<CKVector3, k_ui32Sides>, std::size(k_aOutline)> aavCorners;
    for (std::size_t ring = 0; ring < aavCorners.size(); ++ring)
        for (u32 side = 0; side < k_ui32Sides; ++side)
        {
            const auto [radius, height] = k_aOutline[ring];
            aavCorners[ring][side] = GetBearing(360.0f * (f32(side) + 0.5f * f32(ring)) / k_ui32Sides) * radius +
                                     k_vUpwards * height + a_rDice.RollDirection() * (0.17f * radius);
        }
    const Finish rock = {Stuff::Rock, MixVector3(Rgb(0xB0B4B8), Rgb(0xCCC4B0), a_rDice.Roll())};
    Model boulder;
    for (std::size_t ring = 1; ring < aavCorners.size(); ++ring)
        for (u32 side = 0; side < k_ui32Sides; ++side)
        {
            const auto &avHigh = aavCorners[ring - 1], &avLow = aavCorners[ring];
            const u32 next = (side + 1) % k_ui32Sides;
            boulder.AddTriangle(rock, {avHigh[next], avLow[side], avLow[next]});
            if (ring > 1)
                boulder.AddTriangle(rock, {avLow[side], avHigh[next], avHigh[side]});
        }
    for (Model::Vertex& rVertex : boulder.m_Parts[rock.m_eStuff].m_aVertices) // moss
        if (rVertex.m_vNormal.y > 0.8f)
            rVertex.m_Tint = MixVector3(rVertex.m_Tint, Rgb(0x90B050), 0.55f);
    boulder.AddSolidPost({}, 1.0f, 0.95f);
    return boulder;
}
