// Pieces of a road round the castle hill. Six of them are there at a time, and none comes back soon.

#include "authoring/GivingWay.h"
#include "authoring/stage/Lamplight.h"
#include "fx/nodes/CGlowNodeFx.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Workshop.h"
#include "sample/levels/trials/Ride.h"
#include "sample/props/Buildings.h"
#include "sample/props/Chaff.h"
#include "sample/props/Furniture.h"
#include "sample/props/HayBales.h"
#include "sample/props/Hedges.h"
#include "sample/props/Plants.h"
#include "sample/props/Rocks.h"
#include "sample/props/Ruins.h"
#include "sample/props/Signs.h"
#include "showcase/CShowLamplight.h"

#include <cmath>

namespace
{
using Race = CKHkVarnithGameChar;

constexpr f32 k_fHalf = 0.5f * Race::k_fPieceLength;

class Piece
{
public:
    explicit Piece(u32 a_ui32Number) : m_ui32Number(a_ui32Number), m_Dice(300 + a_ui32Number) { AddGround(); }

    // The ground is the same at both ends of every piece.
    f32 GetHeight(f32 a_fX, f32 a_fZ) const
    {
        const f32 out = std::abs(a_fX), inner = 1.0f - a_fZ * a_fZ / (k_fHalf * k_fHalf);
        const f32 swell = GetSwell(a_fX / 9.0f, a_fZ / 9.0f + 7.0f * f32(m_ui32Number), 2) * inner;
        return -0.12f * Ease(7.0f, 7.6f, out) + 1.4f * Ease(9.0f, 18.0f, out) + 5.0f * Ease(18.0f, 46.0f, out) +
               swell * Ease(8.5f, 16.0f, out);
    }
    Place Put(const Model& a_rModel, f32 a_fX, f32 a_fZ, f32 a_fTurn = 0.0f, f32 a_fScale = 1.0f)
    {
        const Place place = {{a_fX, GetHeight(a_fX, a_fZ), a_fZ}, a_fTurn};
        m_Model.Add(a_rModel, place.GetMatrix(a_fScale));
        return place;
    }
    // Beside the track, with its arm over it.
    void PutLamp(f32 a_fSide, f32 a_fZ)
    {
        const CKVector3 vHook = Put(MakeLampPost(), a_fSide * 8.4f, a_fZ, -90.0f * a_fSide).ToWorld(k_vLampHook);
        m_Model.Add(MakeLantern(k_Candlelight), Place{vHook});
        m_avLamps.push_back(vHook - k_vUpwards * 0.35f);
    }
    void PutFences()
    {
        constexpr f32 k_fField = 3.0f;
        for (const f32 x : {-7.9f, 7.9f})
            for (f32 z = -k_fHalf; z < k_fHalf - 0.1f; z += k_fField)
                m_Model.Add(MakeFence({x, GetHeight(x, z), z}, {x, GetHeight(x, z + k_fField), z + k_fField}), Place());
    }
    void PutLanternsAcross(f32 a_fZ)
    {
        constexpr f32 k_fX = 8.8f, k_fTie = 9.4f; // nobody sees the view through them
        for (const f32 side : {-1.0f, 1.0f})
            Put(MakeFlagpole(k_fTie + 0.5f, m_Dice.Pick(k_aFeastColours)), side * k_fX, a_fZ);
        m_Model.Add(MakeLanternString({k_fX, k_fTie, a_fZ}, {0, k_fTie - 0.2f, a_fZ}), Place());
        m_Model.Add(MakeLanternString({0, k_fTie - 0.2f, a_fZ}, {-k_fX, k_fTie, a_fZ}), Place());
    }
    template <class Function>
    void Plant(u32 a_ui32Count, f32 a_fFrom, f32 a_fTo, Function a_Make)
    {
        for (u32 i = 0; i < a_ui32Count; ++i)
        {
            const f32 side = i % 2 ? 1.0f : -1.0f;
            Put(a_Make(m_Dice), side * m_Dice.Roll(a_fFrom, a_fTo), m_Dice.Spread(k_fHalf - 1.0f),
                m_Dice.Spread(180.0f), m_Dice.Roll(0.8f, 1.25f));
        }
    }

    CNode* Build(Workshop& a_rShop);

private:
    void AddGround();

    const u32 m_ui32Number;

public:
    Dice m_Dice;
    Model m_Model;

private:
    std::vector<CKVector3> m_avLamps;
};

// Pale where wheels have gone, and dark grass beside it.
void Piece::AddGround()
{
    constexpr std::array<f32, 25> k_afLines = {46,   34,     26,   20,   16,    12.5f, 10.0f, 8.6f,  7.4f,
                                               6.8f, 5.0f,   3.6f, 0.0f, -3.6f, -5.0f, -6.8f, -7.4f, -8.6f,
                                               -10,  -12.5f, -16,  -20,  -26,   -34,   -46};
    constexpr u32 k_ui32Rows = 10;
    constexpr f32 k_fTexture = Race::k_fPieceLength / 7.0f;
    const auto getVertex = [&](u32 a_ui32Column, u32 a_ui32Row) -> Model::Vertex
    {
        const f32 x = k_afLines[a_ui32Column], z = k_fHalf - Race::k_fPieceLength * f32(a_ui32Row) / f32(k_ui32Rows);
        const CKVector3 vNormal = GetUnit(
            {GetHeight(x - 0.5f, z) - GetHeight(x + 0.5f, z), 1.0f, GetHeight(x, z - 0.5f) - GetHeight(x, z + 0.5f)});
        const f32 out = std::abs(x), inner = 1.0f - z * z / (k_fHalf * k_fHalf);
        const f32 rut = out < 6.9f ? std::abs(std::cos(out * 0.87f)) : 0.0f;
        const Tint road = MixVector3(Rgb(0xC8AC80), Rgb(0xF4E4C0), rut);
        const Tint grass = MixVector3(Rgb(0x7CA850), Rgb(0xA0B85C), 0.5f + 0.5f * GetSwell(x / 5.0f, z / 5.0f) * inner);
        return {{x, GetHeight(x, z), z},
                vNormal,
                {x / k_fTexture, z / k_fTexture},
                MixVector3(road, grass, Ease(6.9f, 7.5f, out))};
    };
    m_Model.m_Parts[Stuff::Soil].Append(Model::Part::MakeLattice(u32(k_afLines.size() - 1), k_ui32Rows, getVertex));
}

// One node, which all moves with: what is drawn, what the lamps light, and their halos.
CNode* Piece::Build(Workshop& a_rShop)
{
    constexpr CKColour k_Glow = {255, 196, 104, 255};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CNode* pNode = rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, k_vRideStart);
    Lamplight light(m_Model.m_aLamps);
    for (const auto& [eStuff, rPart] : m_Model.m_Parts)
        if (!IsCutOut(eStuff))
            light.Add(rPart, eStuff == Stuff::Glow);
    Model::Part lit;
    for (const Model::Part& rPart : light.GetBatches())
        lit.Append(rPart);
    CNode* pDrawn = a_rShop.m_Stage.AddMovable(m_Model, *pNode, {});
    if (!lit.m_aVertices.empty())
    {
        CGeometry* pLight =
            rLevel.m_Scenery.AddGeometry<CShowLamplight>(*rLevel.m_Scenery.AddNode(*pNode, {}), lit.MakeMesh(nullptr));
        CShowLamplight::Prepare(*pLight);
    }
    if (!m_avLamps.empty())
        AddNightGlow(rLevel, *pNode, m_avLamps, k_Glow, 1.7f);
    pDrawn->SetPosition({});
    return pNode;
}

// --- What there is beside the track

void FillFields(Piece& r)
{
    r.PutFences();
    r.PutLamp(1.0f, -6.0f);
    r.PutLamp(-1.0f, 8.0f);
    for (const auto& [x, z] : {CKVector2{13.0f, 3.0f}, {-12.5f, -7.0f}, {-17.0f, 4.0f}, {20.0f, -9.0f}})
        r.Put(MakeHaystack(), x, z);
    r.Plant(7, 28.0f, 44.0f, MakeFarTree);
}

void FillWoods(Piece& r)
{
    r.PutLamp(-1.0f, 0.0f);
    r.Plant(9, 11.5f, 22.0f, MakeFir);
    r.Plant(10, 24.0f, 44.0f, MakeFarTree);
}

void FillVillage(Piece& r)
{
    r.Put(MakeHouse({.m_bSmokes = false}, r.m_Dice), 14.5f, -5.0f, -90.0f);
    r.Put(MakeHouse({.m_ui32Storeys = 1}, r.m_Dice), -14.0f, 6.0f, 90.0f);
    r.Put(MakeStall(k_Red, r.m_Dice), -10.5f, -6.0f, 90.0f);
    r.Put(MakeBarrel(), 9.8f, 3.0f);
    r.Put(MakeCrates(), 10.2f, 7.0f, 20.0f);
    r.PutLanternsAcross(-2.0f);
    r.PutLamp(1.0f, 10.0f);
    r.Plant(6, 30.0f, 44.0f, MakeFarTree);
}

void FillRuins(Piece& r)
{
    for (const f32 side : {-1.0f, 1.0f})
    {
        r.Put(MakeWatchtower(7.0f, r.m_Dice), side * 12.5f, 0.0f);
        const f32 x = side * 11.5f;
        r.m_Model.Add(MakeRampart({x, 0.4f, -12.0f}, {x, 0.4f, -3.0f}, k_fRampartHeight, r.m_Dice), Place());
        r.PutLamp(side, 5.0f * side);
    }
    r.PutLanternsAcross(0.0f);
    r.Plant(8, 24.0f, 44.0f, MakeFarTree);
}

void FillMill(Piece& r)
{
    r.PutFences();
    r.Put(MakeWindmill(), 19.0f, 3.0f, -110.0f);
    r.PutLamp(-1.0f, -9.0f);
    r.PutLamp(1.0f, 3.0f);
    r.Plant(4, 12.0f, 20.0f, [](Dice& a_rDice) { return MakeBush(k_aSummerLeaves[1], a_rDice, true); });
    r.Plant(7, 28.0f, 44.0f, MakeFarTree);
}

void FillCamp(Piece& r)
{
    r.Put(MakeTent(k_Blue), 13.5f, 5.0f, -80.0f);
    r.Put(MakeTent(k_Yellow), -13.5f, -4.0f, 80.0f);
    r.PutLanternsAcross(8.0f);
    r.PutLamp(-1.0f, 3.0f);
    r.Put(MakeCart(), -11.0f, 8.0f, 40.0f);
    r.Plant(4, 16.0f, 24.0f, MakePoplar);
    r.Plant(6, 28.0f, 44.0f, MakeFarTree);
}

// Both sides of a road through the rocks.
void FillGorge(Piece& r)
{
    for (const f32 side : {-1.0f, 1.0f})
        for (const auto& [z, height] : {CKVector2{-9.5f, 7.0f}, {0.0f, 10.0f}, {9.5f, 6.0f}})
            r.m_Model.Add(MakeCrag({}, {8.0f, height + r.m_Dice.Spread(1.5f), 9.0f}, r.m_Dice),
                          Place{{side * 14.0f, -0.5f, z}, r.m_Dice.Spread(12.0f)});
    r.PutLamp(1.0f, -8.0f);
    r.PutLamp(-1.0f, 6.0f);
    r.Plant(5, 22.0f, 30.0f, MakeFir);
}

void FillAvenue(Piece& r)
{
    for (const f32 side : {-1.0f, 1.0f})
        for (f32 z = -12.0f; z < 13.0f; z += 6.0f)
            r.Put(MakePoplar(r.m_Dice), side * 10.6f, z, r.m_Dice.Spread(180.0f), r.m_Dice.Roll(0.85f, 1.0f));
    r.PutLamp(1.0f, 3.0f);
    r.PutLamp(-1.0f, -9.0f);
    r.Plant(6, 28.0f, 44.0f, MakeFarTree);
}

void FillGate(Piece& r)
{
    constexpr f32 k_fScale = 2.2f; // the view passes through it, too
    r.Put(MakeGatehouse((2.0f * Race::k_fHalfTrack + 3.0f) / k_fScale, r.m_Dice), 0, 2.0f, 0, k_fScale);
    for (const f32 side : {-1.0f, 1.0f})
        r.m_Model.Add(MakeRampart({side * 13.8f, 0.6f, 2.0f}, {side * 30.0f, 3.5f, 2.0f}, k_fRampartHeight, r.m_Dice),
                      Place());
    r.PutLamp(1.0f, -7.0f);
    r.PutLamp(-1.0f, -7.0f);
    r.Plant(6, 26.0f, 44.0f, MakeFarTree);
}

void FillCorn(Piece& r)
{
    r.PutFences();
    for (const auto& [x, z, tint] :
         {std::tuple{11.5f, -4.0f, k_Red}, {-12.0f, 5.0f, k_Blue}, {17.0f, 7.0f, k_Yellow}, {-18.0f, -8.0f, k_Red}})
        r.Put(MakeStrawMan(tint), x, z, x > 0.0f ? -110.0f : 110.0f, 1.3f);
    for (u32 i = 0; i < 70; ++i)
        r.Put(MakeTuft({Stuff::Wheat, Rgb(0xF0C464)}, 1.8f, 1.5f), (i % 2 ? 1.0f : -1.0f) * r.m_Dice.Roll(9.5f, 25.0f),
              r.m_Dice.Spread(13.5f), r.m_Dice.Spread(90.0f));
    r.PutLamp(1.0f, 8.0f);
    r.PutLamp(-1.0f, -5.0f);
    r.Plant(6, 30.0f, 44.0f, MakeFarTree);
}

void FillChapel(Piece& r)
{
    r.Put(MakeChapelRuin({8.0f, 11.0f}, r.m_Dice), -16.0f, 1.0f, 90.0f);
    r.Put(MakeBellTower(), 17.0f, -3.0f, -90.0f);
    r.PutLamp(1.0f, 6.0f);
    r.PutLamp(-1.0f, -8.0f);
    r.Plant(4, 12.0f, 14.0f, [](Dice& a_rDice) { return MakeBush(k_aSummerLeaves[0], a_rDice, true); });
    r.Plant(6, 28.0f, 44.0f, MakeFarTree);
}

void FillFeast(Piece& r)
{
    for (const f32 side : {-1.0f, 1.0f})
    {
        r.Put(MakeStall(side > 0.0f ? k_Blue : k_Yellow, r.m_Dice), side * 10.8f, -4.0f * side, -90.0f * side);
        r.Put(MakeTent(side > 0.0f ? k_Red : k_Green), side * 14.0f, 5.0f * side, -70.0f * side, 1.2f);
        r.Put(MakeBench(), side * 10.4f, 10.0f * side, 90.0f);
    }
    r.Put(MakeBalloon(), 24.0f, 8.0f);
    r.PutLanternsAcross(-7.0f);
    r.PutLanternsAcross(7.0f);
    r.Plant(6, 28.0f, 44.0f, MakeFarTree);
}

// --- What lies on it

Model Flatten(const Model& a_rWhole, f32 a_fHeight)
{
    Model flat;
    CKMatrix press;
    ScaleMatrixAxesXYZ(press, 1.25f, a_fHeight, 1.2f);
    flat.Add(a_rWhole, press);
    return flat;
}

Model MakeBaleHeap()
{
    Model heap;
    for (const f32 x : {-0.95f, 0.0f, 0.95f})
        heap.Add(MakeBale(1.0f), Place{{x, 0, 0.1f * x}, 8.0f * x});
    heap.Add(MakeBale(1.0f), Place{{0.1f, 1.0f, 0}, 20.0f});
    return heap;
}

Model MakeLogs()
{
    Model logs;
    for (const auto& [y, z] : {CKVector2{0.3f, -0.35f}, {0.3f, 0.35f}, {0.85f, 0.0f}})
    {
        logs.AddBeam(k_Timber, {-1.35f, y, z}, {1.35f, y, z}, 0.58f);
        for (const f32 side : {-1.0f, 1.0f})
            logs.AddBeam({Stuff::Wood, Rgb(0xF0D0A0)}, {side * 1.35f, y, z}, {side * 1.38f, y, z}, 0.46f);
    }
    return logs;
}

// Boards with stripes, as wherever something is in the way.
Model MakeBarrierOfBoards()
{
    Model boards;
    for (const f32 x : {-1.15f, 1.15f})
        boards.AddBeam(k_Timber, {x, 0, 0}, {x, 1.5f, 0}, 0.16f);
    for (const f32 y : {0.55f, 1.15f})
        for (u32 i = 0; i < 6; ++i)
            boards.AddBox({Stuff::Plain, i % 2 ? k_Red : k_Linen.m_Tint}, {-1.1f + 0.44f * f32(i), y, -0.1f},
                          {0.44f, 0.34f, 0.07f});
    return boards;
}

Model MakeBarrels()
{
    Model barrels;
    for (const f32 x : {-0.85f, 0.05f, 0.9f})
        barrels.Add(MakeBarrel(), Place{{x, 0, 0.15f * x}});
    return barrels;
}

Model MakePumpkins()
{
    Model pumpkins;
    for (const auto& [x, y, z, size] : {std::tuple{-0.8f, 0.42f, 0.0f, 0.55f},
                                        {0.25f, 0.5f, 0.1f, 0.65f},
                                        {1.1f, 0.36f, -0.1f, 0.45f},
                                        {-0.2f, 1.15f, 0.0f, 0.42f}})
    {
        pumpkins.AddEgg({Stuff::Plain, Rgb(0xF88820)}, {x, y, z}, {size, 0.78f * size, size}, 10);
        pumpkins.AddBeam({Stuff::Wood, Rgb(0x6C8C3C)}, {x, y + 0.7f * size, z}, {x + 0.06f, y + size, z}, 0.09f);
    }
    return pumpkins;
}

// Tied with a ribbon: something good is in it.
Model MakeParcel()
{
    Model parcel;
    parcel.AddTurned({Stuff::Plain, Rgb(0xF8F0D8)}, {},
                     {{0.62f, 0.0f}, {0.8f, 0.35f}, {0.66f, 0.85f}, {0.24f, 1.1f}, {0.42f, 1.35f}, {0.0f, 1.3f}}, 12);
    parcel.AddTurned({Stuff::Plain, k_Green}, {}, {{0.27f, 1.02f}, {0.33f, 1.1f}, {0.27f, 1.18f}}, 12);
    for (const f32 side : {-1.0f, 1.0f})
        parcel.AddEgg({Stuff::Plain, k_Green}, {side * 0.42f, 1.12f, -0.15f}, {0.2f, 0.12f, 0.07f}, 7);
    return parcel;
}

// Straw that somebody has lost; one rides over it.
Model MakeStrawOnRoad(Dice& a_rDice)
{
    Model straw;
    for (u32 i = 0; i < 26; ++i)
    {
        const CKVector3 vMiddle = {a_rDice.Spread(1.8f), 0.03f, a_rDice.Spread(1.6f)};
        straw.AddBeam(k_Straw, vMiddle, vMiddle + GetBearing(a_rDice.Roll(0, 360)) * 0.5f, 0.05f);
    }
    return straw;
}

void AddObject(Workshop& a_rShop, Race& a_rRace, Model a_Whole, Race::Use a_eUse)
{
    constexpr CKColour k_Danger = {255, 70, 30, 255}, k_Gift = {90, 255, 150, 255};
    a_Whole.m_aSolids.clear();
    const f32 height = a_Whole.GetBounds().maximum.y;
    CKHkCrumblyZone& rObject = AddCrumblingZone(
        a_rShop.m_Stage, Place{k_vRideStart + CKVector3{0, 0, 180.0f}},
        {.m_Whole = a_Whole, .m_Crumbled = a_eUse == Race::k_Obstacle ? Flatten(a_Whole, 0.2f) : Model()});
    rObject.m_aTargetVolumes.clear();
    rObject.m_ui32Flags &=
        ~(CKHkCrumblyZone::k_CrumbleSounds | CKHkCrumblyZone::k_RearmMakesDust | CKHkCrumblyZone::k_AimedDust);
    rObject.m_ui32Options &= ~CKHkCrumblyZone::k_BlocksPaths;
    rObject.m_ui32State |= CKHkCrumblyZone::k_WholeOnReturn;
    rObject.m_ui16RaceUse = a_eUse;
    a_rRace.m_apObjects.push_back(&rObject);
    if (a_eUse == Race::k_Scenery)
        return;
    const CKVector3 vLamp = {0, height + 0.35f, -0.3f};
    AddNightGlow(a_rShop.m_rLevel, *rObject.m_pIntactNode, {&vLamp, 1}, a_eUse == Race::k_Item ? k_Gift : k_Danger,
                 2.6f);
}
} // namespace

void AddRideTrack(Workshop& a_rShop, Race& a_rRace)
{
    constexpr u32 k_ui32Variants = 2; // of each
    constexpr void (*k_apFill[])(Piece&) = {FillFields, FillWoods,  FillVillage, FillMill, FillRuins,  FillCamp,
                                            FillGorge,  FillAvenue, FillGate,    FillCorn, FillChapel, FillFeast};
    static_assert(std::size(k_apFill) == k_ui32Variants * Race::k_PieceCount);
    for (u32 i = 0; i < std::size(k_apFill); ++i)
    {
        Piece piece(i);
        k_apFill[i](piece);
        Race::Slot& rSlot = a_rRace.m_aSlots[i % Race::k_PieceCount];
        rSlot.m_apNodes.push_back(piece.Build(a_rShop));
        rSlot.m_apMeshes.push_back(nullptr);
    }
    a_rRace.m_ui32LoopStart = 0;
    a_rRace.m_ui32LoopEnd = 60; // as many as pass in a race
    a_rRace.m_aui32Sequence.resize(a_rRace.m_ui32LoopEnd + Race::k_PieceCount);
    Dice dice(88);
    std::vector<u32>& raui32Sequence = a_rRace.m_aui32Sequence;
    for (std::size_t i = 0; i < raui32Sequence.size(); ++i) // all have been there before one comes again
        raui32Sequence[i] = i / Race::k_PieceCount % 2 ? 1 - raui32Sequence[i - Race::k_PieceCount] : dice.OneIn(2);
    for (const Model& rModel : {MakeBaleHeap(), MakeLogs(), MakeBarrierOfBoards(), MakeBarrels(), MakePumpkins(),
                                MakeBarrierOfBoards(), MakeBaleHeap()})
        AddObject(a_rShop, a_rRace, rModel, Race::k_Obstacle);
    for (u32 i = 0; i < 2; ++i)
        AddObject(a_rShop, a_rRace, MakeParcel(), Race::k_Item);
    AddObject(a_rShop, a_rRace, MakeStrawOnRoad(dice), Race::k_Scenery);
}
