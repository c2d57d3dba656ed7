// Walls, floor and beams, and how light falls on them.

#include "sample/levels/loft/Loft.h"

#include "sample/props/Furniture.h"

namespace loft
{
namespace
{
constexpr f32 k_fLeft = -3.7f, k_fRight = 3.9f, k_fBack = -2.3f, k_fFront = 4.4f, k_fCeiling = 4.25f;
constexpr Finish k_Wall = {Stuff::Stone, Rgb(0xC8B49C)};
constexpr Finish k_Jamb = {Stuff::Plaster, Rgb(0xE8D0A4)};
constexpr Finish k_Floor = {Stuff::Wood, Rgb(0xB48454)};
constexpr Finish k_Beam = {Stuff::Wood, Rgb(0x8C6040)};

CKVector3 GetRim(f32 a_fTurn, f32 a_fRadius, f32 a_fZ)
{
    const f32 radians = a_fTurn * k_fDegreesToRadians;
    return {k_vDial.x + std::sin(radians) * a_fRadius, k_vDial.y + std::cos(radians) * a_fRadius, a_fZ};
}

// Around the dial's hole, and on beyond the other walls.
void AddBackWall(Model& a_rRoom)
{
    constexpr u32 k_ui32Columns = 48, k_ui32Rows = 6;
    constexpr f32 k_fReach = 5.6f;
    const auto getVertex = [](u32 a_ui32Column, u32 a_ui32Row) -> Model::Vertex
    {
        const f32 out = 1.0f - f32(a_ui32Row) / k_ui32Rows;
        const CKVector3 vPoint =
            GetRim(360.0f * f32(a_ui32Column) / k_ui32Columns, k_fDialRadius + out * out * k_fReach, k_fBack);
        return {vPoint, {0, 0, 1}, {vPoint.x / 2.0f, -vPoint.y / 2.0f}, k_Wall.m_Tint};
    };
    a_rRoom.m_Parts[k_Wall.m_eStuff].Append(Model::Part::MakeLattice(k_ui32Columns, k_ui32Rows, getVertex));
    for (f32 turn = 0.0f; turn < 360.0f; turn += 7.5f)
        AddFacing(a_rRoom, k_Jamb,
                  {GetRim(turn, k_fDialRadius, k_fBack), GetRim(turn, k_fDialRadius, k_vDial.z - 0.02f),
                   GetRim(turn + 7.5f, k_fDialRadius, k_vDial.z - 0.02f), GetRim(turn + 7.5f, k_fDialRadius, k_fBack)},
                  k_vDial + CKVector3{0, 0, 0.2f});
    // A ring of cut stones, a little proud of the wall.
    constexpr f32 k_fStone = 15.0f, k_fJoint = 0.7f, k_fProud = 0.09f;
    for (f32 turn = 0.0f; turn < 360.0f; turn += k_fStone)
    {
        const f32 from = turn + k_fJoint, to = turn + k_fStone - k_fJoint;
        const f32 inner = k_fDialRadius + 0.01f, outer = k_fDialRadius + 0.3f, front = k_fBack + k_fProud;
        AddFacing(a_rRoom, k_Jamb,
                  {GetRim(from, outer, front), GetRim(from, inner, front), GetRim(to, inner, front),
                   GetRim(to, outer, front)},
                  k_vEye);
        for (f32 radius : {inner, outer})
            AddFacing(a_rRoom, k_Jamb,
                      {GetRim(from, radius, front), GetRim(from, radius, k_fBack), GetRim(to, radius, k_fBack),
                       GetRim(to, radius, front)},
                      radius == inner ? k_vDial : GetRim((from + to) * 0.5f, 9.0f, front));
    }
}

void AddBoards(Model& a_rRoom, Dice& a_rDice)
{
    constexpr f32 k_fBoard = 0.36f;
    for (f32 x = k_fLeft; x < k_fRight; x += k_fBoard)
        for (f32 z = k_fBack - a_rDice.Roll(0.0f, 0.8f); z < k_fFront;)
        {
            const f32 length = a_rDice.Roll(1.0f, 1.7f);
            Finish board = k_Floor;
            board.m_Tint = board.m_Tint * a_rDice.Roll(0.86f, 1.08f);
            a_rRoom.AddBox(board, {x + k_fBoard * 0.5f, -0.1f, z + length * 0.5f},
                           {k_fBoard - 0.015f, 0.1f, length - 0.015f});
            z += length;
        }
}

void AddBeams(Model& a_rRoom)
{
    AddFacing(a_rRoom, k_Beam,
              {CKVector3{k_fLeft, k_fCeiling, k_fBack},
               {k_fLeft, k_fCeiling, k_fFront},
               {k_fRight, k_fCeiling, k_fFront},
               {k_fRight, k_fCeiling, k_fBack}},
              {});
    for (f32 z : {-1.7f, -0.3f, 1.1f, 2.5f})
        a_rRoom.AddBeam(k_Beam, {k_fLeft, k_fCeiling - 0.16f, z}, {k_fRight, k_fCeiling - 0.16f, z}, 0.3f);
    for (f32 x : {k_fLeft + 0.15f, k_fRight - 0.15f})
    {
        a_rRoom.AddBeam(k_Beam, {x, 0, -1.7f}, {x, k_fCeiling, -1.7f}, 0.32f);
        const f32 inwards = x < 0.0f ? 1.0f : -1.0f;
        a_rRoom.AddBeam(k_Beam, {x, k_fCeiling - 1.25f, -1.7f}, {x + 1.0f * inwards, k_fCeiling - 0.25f, -1.7f}, 0.22f);
    }
}

// The bell that waits for its hammer, on a yoke.
void AddBell(Model& a_rRoom)
{
    constexpr Finish k_Bronze = {Stuff::Plain, Rgb(0xECB860)};
    constexpr CKVector3 k_vCrown = {2.12f, 2.95f, 0.35f};
    a_rRoom.AddTurned(k_Bronze, k_vCrown - k_vUpwards * 1.05f,
                      {{0.6f, -0.02f},
                       {0.64f, 0.03f},
                       {0.57f, 0.12f},
                       {0.46f, 0.3f},
                       {0.39f, 0.55f},
                       {0.35f, 0.78f},
                       {0.26f, 0.93f},
                       {0.1f, 1.0f},
                       {0.0f, 1.02f}},
                      20);
    a_rRoom.AddTurned({Stuff::Plain, Rgb(0xFFDC90)}, k_vCrown - k_vUpwards * 0.8f,
                      {{0.45f, 0.0f}, {0.475f, 0.03f}, {0.44f, 0.07f}}, 20);
    a_rRoom.AddBeam(k_Beam, {k_vCrown.x - 0.65f, k_vCrown.y + 0.1f, k_vCrown.z},
                    {k_vCrown.x + 1.3f, k_vCrown.y + 0.1f, k_vCrown.z}, 0.24f);
    for (f32 side : {-0.5f, 1.1f})
        a_rRoom.AddBeam(k_Iron, {k_vCrown.x + side, k_vCrown.y + 0.2f, k_vCrown.z},
                        {k_vCrown.x + side, k_fCeiling, k_vCrown.z}, 0.07f);
}

void AddPlinth(Model& a_rRoom)
{
    constexpr f32 h = k_fPlinthHeight;
    a_rRoom.AddTurned(k_Planks, k_vPlinth,
                      {{0.3f, 0}, {0.3f, 0.1f}, {0.22f, 0.2f}, {0.2f, h - 0.3f}, {0.34f, h - 0.14f}, {0.36f, h - 0.1f}},
                      14);
    a_rRoom.AddTurned(k_Gold, k_vPlinth, {{0.365f, h - 0.1f}, {0.365f, h - 0.05f}}, 14);
    a_rRoom.AddTurned(k_Planks, k_vPlinth, {{0.36f, h - 0.05f}, {0.34f, h}, {0, h}}, 14);
}
} // namespace

void AddFacing(Model& a_rModel, const Finish& a_rFinish, const std::array<CKVector3, 4>& a_avCorners,
               const CKVector3& a_vTowards)
{
    const auto& [a, b, c, d] = a_avCorners;
    if (DotVector3(CrossVector3(c - a, d - b), a_vTowards - a) > 0.0f)
        a_rModel.AddQuad(a_rFinish, a_avCorners);
    else
        a_rModel.AddQuad(a_rFinish, {d, c, b, a});
}

static Tint GetGlow(const CKVector3& a_vPoint, const CKVector3& a_vNormal)
{
    constexpr Tint k_Gold = {1.0f, 0.7f, 0.36f};
    const CKVector3 vToDial = k_vDial + CKVector3{0, 0, 0.1f} - a_vPoint;
    const f32 distance = std::max(LengthVector3(vToDial), 0.2f);
    const f32 facing = std::max(0.2f + 0.8f * DotVector3(vToDial, a_vNormal) / distance, 0.0f);
    const f32 spread = 0.25f + 0.75f * std::clamp(-vToDial.z / distance, 0.0f, 1.0f);
    return k_Gold * (4.2f * facing * spread / (distance * distance + 2.0f));
}

// 1 in the middle of the beam.
static f32 GetBeam(const CKVector3& a_vPoint)
{
    const f32 along = (a_vPoint.z - k_vDial.z) / k_vSunbeam.z;
    const CKVector3 vAtDial = a_vPoint - k_vSunbeam * along;
    return along > 0.0f ? Ease(k_fDialRadius + 0.2f, k_fDialRadius - 0.35f, DistanceVector3(vAtDial, k_vDial)) : 0.0f;
}

Tint GetLight(const CKVector3& a_vPoint, const CKVector3& a_vNormal)
{
    constexpr Tint k_Dusk = {0.5f, 0.43f, 0.5f}, k_FromFront = {0.34f, 0.28f, 0.24f}, k_Sun = {0.95f, 0.66f, 0.3f};
    const f32 corner = 0.72f + 0.28f * Ease(0.0f, 1.4f, std::min(a_vPoint.x - k_fLeft, k_fRight - a_vPoint.x));
    const Tint dusk = k_Dusk * (0.82f + 0.18f * a_vNormal.y) + k_FromFront * std::max(a_vNormal.z, 0.0f);
    const f32 sun = std::max(-DotVector3(a_vNormal, k_vSunbeam), 0.0f) * GetBeam(a_vPoint);
    return dusk * corner + GetGlow(a_vPoint, a_vNormal) + k_Sun * sun;
}

void Illuminate(Model& a_rModel, const CKMatrix& a_rToWorld)
{
    for (auto& [eStuff, rPart] : a_rModel.m_Parts)
        for (Model::Vertex& r : rPart.m_aVertices)
        {
            const Tint lit = Filter(
                r.m_Tint, GetLight(TransformPoint(a_rToWorld, r.m_vPoint), TransformVector(a_rToWorld, r.m_vNormal)));
            r.m_Tint = lit * (1.0f / std::max({lit.x, lit.y, lit.z, 1.0f}));
        }
}

Model MakeRoom(Dice& a_rDice)
{
    Model room;
    AddBackWall(room);
    for (f32 x : {k_fLeft, k_fRight})
        AddFacing(room, k_Wall,
                  {CKVector3{x, k_fCeiling, k_fBack}, {x, 0, k_fBack}, {x, 0, k_fFront}, {x, k_fCeiling, k_fFront}},
                  k_vEye);
    AddBoards(room, a_rDice);
    AddBeams(room);
    AddBell(room);
    AddPlinth(room);
    room.Add(MakeBarrel(), Place{{3.1f, 0, -1.3f}, 20});
    room.Add(MakeCrates(), Place{{-2.9f, 0, -1.2f}, 200});
    return room;
}

} // namespace loft
