#include "sample/props/Hedges.h"

#include "sample/props/Plants.h"

namespace
{
constexpr Tint k_Box = Rgb(0x4C8C3C); // the plant

// Half of its section, from the foot up and to the middle of its top.
constexpr CKVector2 k_avSection[] = {{0.36f, -0.4f}, {0.42f, 0.5f}, {0.4f, 2.55f}, {0.3f, 2.92f}, {0.0f, 3.0f}};

// Nobody clips quite straight.
f32 GetBulge(const CKVector3& a_vPoint)
{
    return 0.09f * GetSwell(a_vPoint.x * 0.9f + a_vPoint.y * 0.5f, a_vPoint.z * 0.9f - a_vPoint.y * 0.4f, 2);
}

void AddSpray(Model& a_rModel, const Tint& a_rLeaves, const CKVector3& a_vPoint, const CKVector3& a_vOut, f32 a_fSize,
              Dice& a_rDice)
{
    const CKVector3 vFacing = GetUnit(a_vOut + a_rDice.RollDirection() * 0.7f);
    const CKVector3 vRight = GetUnit(CrossVector3(vFacing, a_rDice.RollDirection()));
    a_rModel.AddCard({Stuff::Leaves, a_rLeaves * a_rDice.Roll(0.95f, 1.2f)}, a_vPoint, vRight * a_fSize,
                     CrossVector3(vFacing, vRight) * a_fSize, GetUnit(a_vOut + k_vUpwards * 0.4f));
}
} // namespace

Model MakeHedge(const CKVector3& a_vFrom, const CKVector3& a_vTo, Dice& a_rDice)
{
    constexpr f32 k_fStep = 1.1f, k_fSpraysPerMetre = 2.2f;
    constexpr u32 k_ui32Top = std::size(k_avSection) - 1;
    const f32 length = DistanceXZ(a_vFrom, a_vTo);
    const u32 steps = u32(length / k_fStep) + 1;
    const CKVector3 vSide = GetUnit(CrossVector3(k_vUpwards, FlattenXZ(a_vTo - a_vFrom)));
    const auto getVertex = [&](u32 a_ui32Column, u32 a_ui32Row) -> Model::Vertex
    {
        // From one foot over the top to the other.
        const bool bBeyond = a_ui32Row > k_ui32Top;
        const CKVector2& v = k_avSection[bBeyond ? 2 * k_ui32Top - a_ui32Row : a_ui32Row];
        const CKVector3 vOut = vSide * (bBeyond ? -1.0f : 1.0f);
        const f32 along = f32(a_ui32Column) / f32(steps);
        const CKVector3 vClipped = MixVector3(a_vFrom, a_vTo, along) + vOut * v.x + k_vUpwards * v.y;
        const CKVector3 vNormal = GetUnit(vOut * v.x + k_vUpwards * (v.y > 2.8f ? 0.4f : 0.05f));
        return {vClipped + vNormal * GetBulge(vClipped),
                vNormal,
                {along * length / GetTextureSize(Stuff::Foliage), f32(a_ui32Row) * 0.45f},
                k_Box * (0.8f + 0.25f * v.y / k_fHedgeHeight)};
    };
    Model hedge;
    hedge.m_Parts[Stuff::Foliage].Append(Model::Part::MakeLattice(steps, 2 * k_ui32Top, getVertex));
    for (f32 i = 0.5f; i < length * k_fSpraysPerMetre; ++i)
    {
        const f32 along = i / (length * k_fSpraysPerMetre), side = a_rDice.OneIn(2) ? 1.0f : -1.0f;
        const f32 height = a_rDice.OneIn(2) ? 2.9f : a_rDice.Roll(0.2f, 2.8f);
        const CKVector3 vOut = height > 2.8f ? k_vUpwards + vSide * side : vSide * side;
        AddSpray(hedge, k_Box * 1.12f, MixVector3(a_vFrom, a_vTo, along) + vSide * (side * 0.34f) + k_vUpwards * height,
                 GetUnit(vOut), 0.36f, a_rDice);
    }
    Model outline;
    outline.AddSolidBox({}, {k_fHedgeWidth, k_fHedgeHeight, length});
    hedge.Add(outline, Place{(a_vFrom + a_vTo) * 0.5f}.Facing(a_vTo));
    return hedge;
}

Model MakeRoseArch(f32 a_fPassage, const Tint& a_rRoses, Dice& a_rDice)
{
    constexpr f32 k_fSpring = 2.1f; // where the posts end and the bow begins
    constexpr u32 k_ui32Beams = 7;
    const f32 half = 0.5f * a_fPassage;
    const auto getBow = [&](f32 a_fShare) // from one post over to the other
    {
        const CKVector3 v = GetBearing(90.0f - 180.0f * a_fShare);
        return CKVector3{v.x * half, k_fSpring + v.z * 1.25f, 0};
    };
    Model arch;
    for (f32 z : {-0.45f, 0.45f})
    {
        for (f32 side : {1.0f, -1.0f})
            arch.AddBeam(k_Planks, {side * half, -0.4f, z}, {side * half, k_fSpring + 0.05f, z}, 0.13f);
        for (u32 i = 0; i < k_ui32Beams; ++i)
            arch.AddBeam(k_Planks, getBow(f32(i) / k_ui32Beams) + CKVector3{0, 0, z},
                         getBow(f32(i + 1) / k_ui32Beams) + CKVector3{0, 0, z}, 0.11f);
    }
    for (u32 i = 0; i <= k_ui32Beams; ++i)
        arch.AddBeam(k_Planks, getBow(f32(i) / k_ui32Beams) - CKVector3{0, 0, 0.6f},
                     getBow(f32(i) / k_ui32Beams) + CKVector3{0, 0, 0.6f}, 0.07f);
    for (u32 i = 0; i < 80; ++i) // leaves, and roses among them
    {
        const f32 share = a_rDice.Roll(-0.35f, 1.35f);
        const CKVector3 vPost = {share < 0.5f ? half : -half, 2.2f - 1.7f * std::max(-share, share - 1.0f) / 0.35f, 0};
        const CKVector3 vPoint = (share < 0.0f || share > 1.0f ? vPost : getBow(share)) +
                                 CKVector3{a_rDice.Spread(0.12f), a_rDice.Spread(0.12f), a_rDice.Spread(0.5f)};
        const CKVector3 vOut = GetUnit(vPoint - CKVector3{0, 1.6f, 0});
        if (i % 3 == 0)
            arch.AddEgg({Stuff::Foliage, a_rRoses * a_rDice.Roll(0.95f, 1.15f)}, vPoint + vOut * 0.2f,
                        CKVector3{1, 1, 1} * a_rDice.Roll(0.1f, 0.16f), 6);
        else
            AddSpray(arch, Rgb(0x68A048), vPoint, vOut, 0.34f, a_rDice);
    }
    for (f32 side : {1.0f, -1.0f})
        arch.AddSolidBox({side * half, 0, 0}, {0.2f, k_fSpring, 1.1f});
    return arch;
}

Model MakeRoseWall(const CKVector3& a_vFrom, const CKVector3& a_vTo, Dice& a_rDice)
{
    constexpr f32 k_fFoundation = 1.0f, k_fWall = 0.85f, k_fRail = 2.1f, k_fThickness = 0.36f, k_fField = 1.9f;
    constexpr Tint k_Roses = Rgb(0xE86078), k_Leaves = Rgb(0x68A048);
    const f32 length = DistanceXZ(a_vFrom, a_vTo), half = 0.5f * length - 0.08f, fields = std::ceil(length / k_fField);
    Model wall;
    wall.AddBox(k_Masonry, {0, -k_fFoundation, 0}, {length, k_fFoundation + k_fWall, k_fThickness});
    wall.AddBox({Stuff::Stone, k_Masonry.m_Tint * 1.1f}, {0, k_fWall, 0}, {length, 0.1f, k_fThickness + 0.14f});
    for (f32 i = 0.0f; i <= fields; ++i)
    {
        const f32 x = std::lerp(-half, half, i / fields);
        wall.AddBeam(k_Planks, {x, k_fWall, 0}, {x, k_fRail + 0.12f, 0}, 0.1f);
    }
    for (const f32 height : {1.5f, k_fRail})
        wall.AddBeam(k_Planks, {-half, height, 0}, {half, height, 0}, 0.07f);
    for (f32 x = -half; x < half; x += 0.2f)
    {
        const CKVector3 vOut = {0, 0, a_rDice.OneIn(2) ? 1.0f : -1.0f};
        const CKVector3 vPoint = CKVector3{x, a_rDice.Roll(1.2f, k_fRail), 0} + vOut * 0.08f;
        AddSpray(wall, k_Leaves, vPoint, vOut, 0.34f, a_rDice);
        if (a_rDice.OneIn(3))
            wall.AddEgg({Stuff::Foliage, k_Roses * a_rDice.Roll(0.95f, 1.15f)}, vPoint + vOut * 0.2f,
                        CKVector3{1, 1, 1} * a_rDice.Roll(0.08f, 0.13f), 6);
    }
    wall.AddSolidBox({}, {length, k_fRail + 0.3f, k_fThickness + 0.1f});
    Model placed;
    placed.Add(wall, Place{(a_vFrom + a_vTo) * 0.5f}.Facing(a_vTo).At(0, 0, 90.0f));
    return placed;
}
