#include "sample/props/Ruins.h"

namespace
{
constexpr f32 k_fThickness = 1.1f;
constexpr f32 k_fFoundation = 6.0f; // deep enough for a slope
constexpr Finish k_Capstone = {Stuff::Stone, Rgb(0xE0D4BC)};
constexpr Finish k_Slit = {Stuff::Plain, Rgb(0x40384C)};

// Along x on both sides of the origin. Every third one or so has fallen.
void AddBattlements(Model& a_rWall, f32 a_fLength, f32 a_fHeight, Dice& a_rDice)
{
    constexpr f32 k_fPitch = 1.5f;
    const f32 count = std::max(std::round(a_fLength / k_fPitch), 1.0f), pitch = a_fLength / count;
    for (f32 i = 0.5f; i < count; ++i)
        if (!a_rDice.OneIn(3))
            a_rWall.AddBox(k_Masonry, {i * pitch - 0.5f * a_fLength, a_fHeight, 0},
                           {0.58f * pitch, a_rDice.Roll(0.35f, 0.8f), k_fThickness});
}
} // namespace

Model MakeRampart(const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fHeight, Dice& a_rDice)
{
    constexpr f32 k_fPiece = 4.5f, k_fOverlap = 0.3f; // with what it ends at
    const f32 length = DistanceXZ(a_vFrom, a_vTo) + k_fOverlap, pieces = std::ceil(length / k_fPiece);
    const f32 piece = length / pieces;
    Model rampart;
    for (f32 i = 0.5f; i < pieces; ++i)
    {
        const f32 height = a_fHeight - (a_rDice.OneIn(4) ? a_rDice.Roll(0.5f, 0.2f * a_fHeight + 0.5f) : 0.0f);
        Model wall;
        wall.AddBox(k_Masonry, {0, -k_fFoundation, 0}, {piece, k_fFoundation + height, k_fThickness});
        wall.AddBox(k_Capstone, {0, height - 0.35f, 0}, {piece, 0.22f, k_fThickness + 0.24f});
        AddBattlements(wall, piece, height, a_rDice);
        wall.AddSolidBox({}, {piece, height, k_fThickness + 0.2f});
        const f32 along = (i * piece - 0.5f * k_fOverlap) / (length - k_fOverlap);
        rampart.Add(wall, Place{MixVector3(a_vFrom, a_vTo, along)}.Facing(a_vTo).At(0, 0, 90.0f));
    }
    rampart.m_bIsBuilding = true;
    return rampart;
}

Model MakeWatchtower(f32 a_fHeight, Dice& a_rDice)
{
    constexpr f32 k_fRadius = 2.1f;
    Model tower;
    tower.AddTurned(k_Masonry, {},
                    {{k_fRadius * 1.2f, -k_fFoundation},
                     {k_fRadius, 1.0f},
                     {k_fRadius * 0.94f, a_fHeight - 1.4f},
                     {k_fRadius * 1.15f, a_fHeight - 0.9f},
                     {k_fRadius * 1.15f, a_fHeight},
                     {0, a_fHeight}},
                    12);
    for (f32 turn = 0.0f; turn < 360.0f; turn += 45.0f)
        if (!a_rDice.OneIn(3))
        {
            Model merlon;
            merlon.AddBox(k_Masonry, {0, a_fHeight, 0}, {0.95f, a_rDice.Roll(0.5f, 1.0f), 0.5f});
            tower.Add(merlon, Place().Around(turn, k_fRadius * 0.98f));
        }
    tower.AddSolidPost({}, k_fRadius * 1.1f, a_fHeight);
    tower.m_bIsBuilding = true;
    return tower;
}

Model MakeKeep(Dice& a_rDice)
{
    constexpr f32 k_fHalf = 0.5f * k_fKeepSize;
    Model keep, side;
    keep.AddBox(k_Masonry, {0, -k_fFoundation, 0}, {k_fKeepSize, k_fFoundation + k_fKeepHeight, k_fKeepSize});
    keep.AddPlatform({}, {k_fKeepSize + 0.5f, k_fKeepHeight, k_fKeepSize + 0.5f});
    keep.AddSolidPost({0, k_fKeepHeight, 0}, 1.1f, 3.0f);
    for (const f32 height : {3.6f, 7.2f, k_fKeepHeight - 0.3f})
        keep.AddBox(k_Capstone, {0, height, 0}, {k_fKeepSize + 0.3f, 0.28f, k_fKeepSize + 0.3f});
    for (const f32 x : {-1.7f, 1.7f})
        side.AddBox(k_Slit, {x, 4.9f, 0}, {0.34f, 1.2f, 0.06f});
    side.AddBox(k_Slit, {0, 8.4f, 0}, {0.34f, 1.2f, 0.06f});
    side.AddBox(k_Masonry, {k_fHalf - 0.1f, -k_fFoundation, -0.1f}, {1.0f, k_fFoundation + 5.4f, 1.0f});
    AddBattlements(side, k_fKeepSize - 1.0f, k_fKeepHeight, a_rDice);
    for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
        keep.Add(side, Place{{}, turn}.At(0, k_fHalf));
    constexpr f32 k_fParapet = 0.55f, k_fTooHigh = 3.2f, k_fWall = 0.36f; // nobody falls down, or jumps
    for (const f32 edge : {-k_fHalf - 0.05f, k_fHalf + 0.05f})
    {
        for (const CKVector3& vSize :
             {CKVector3{k_fWall, k_fParapet, k_fKeepSize + 0.4f}, {k_fKeepSize + 0.4f, k_fParapet, k_fWall}})
        {
            const CKVector3 vFoot = {vSize.x == k_fWall ? edge : 0.0f, k_fKeepHeight, vSize.x == k_fWall ? 0.0f : edge};
            keep.AddBox(k_Masonry, vFoot, vSize);
            keep.AddSolidBox(vFoot, {vSize.x, k_fTooHigh, vSize.z});
            keep.m_aSolids.back().m_bGivesWay = true;
        }
    }

    keep.AddBox(k_Capstone, {0, -0.2f, k_fHalf}, {2.3f, 3.0f, 0.3f});
    keep.AddBox(k_Timber, {0, -0.2f, k_fHalf + 0.08f}, {1.6f, 2.6f, 0.3f});
    for (const f32 height : {0.5f, 1.8f})
        keep.AddBox(k_Iron, {0, height, k_fHalf + 0.1f}, {1.6f, 0.14f, 0.3f});

    const CKVector3 vRoof = {0, k_fKeepHeight, 0};
    keep.AddTurned(k_Masonry, vRoof, {{1.0f, 0}, {0.85f, 1.3f}, {1.1f, 1.5f}, {0, 1.5f}}, 10);
    const CKVector3 vBasket = vRoof + k_vUpwards * 1.5f;
    for (f32 turn = 0.0f; turn < 360.0f; turn += 45.0f)
        keep.AddBeam(k_Iron, vBasket + GetBearing(turn) * 0.6f, vBasket + GetBearing(turn) * 1.25f + k_vUpwards * 1.5f,
                     0.1f);
    keep.AddTurned(k_Iron, vBasket, {{1.02f, 0.75f}, {1.1f, 0.9f}}, 12);
    for (const f32 turn : {20.0f, 80.0f, 140.0f}) // logs, still cold
        keep.AddBeam(k_Timber, vBasket + GetBearing(turn) * 0.95f + k_vUpwards * 0.4f,
                     vBasket - GetBearing(turn) * 0.95f + k_vUpwards * (0.7f + 0.003f * turn), 0.26f);
    keep.m_bIsBuilding = true;
    return keep;
}

Model MakeChapelRuin(const CKVector2& a_vSize, Dice& a_rDice)
{
    constexpr f32 k_fHeight = 4.2f;
    const f32 x = 0.5f * a_vSize.x, z = 0.5f * a_vSize.y;
    Model chapel = MakeRampart({-x, 0, -z}, {x, 0, -z}, k_fHeight + 1.6f, a_rDice);
    for (const f32 side : {-1.0f, 1.0f})
    {
        chapel.Add(MakeRampart({side * x, 0, -z}, {side * x, 0, z}, k_fHeight, a_rDice), Place());
        for (const f32 along : {-0.25f, 0.25f}) // windows, seen from both sides
            chapel.AddBox(k_Slit, {side * x, 1.5f, along * a_vSize.y}, {k_fThickness + 0.06f, 1.7f, 0.6f});
    }
    chapel.AddBox(k_Slit, {0, 2.0f, -z}, {1.1f, 2.2f, k_fThickness + 0.06f});
    const f32 altar = 1.3f - z; // up to the wall, or somebody is caught behind it
    chapel.AddBox(k_Masonry, {0, -0.4f, altar}, {1.9f, 1.3f, 1.3f});
    chapel.AddSolidBox({0, 0, altar}, {1.9f, 0.9f, 1.3f});
    chapel.m_bIsBuilding = true;
    return chapel;
}
