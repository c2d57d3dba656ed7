// The hammer's shaft: on a rock at the end of a gully, where the ground trembles.

#include "authoring/Cameras.h"
#include "authoring/Projectiles.h"
#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CFogBoxNodeFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "input/CKVibrationData.h"
#include "levelobjects/CKHkScrapShower.h"
#include "levelobjects/CKScrapShowerCpnt.h"
#include "levelobjects/projectiles/CKProjectileTypeBallisticPFX.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Blasts.h"
#include "sample/props/Furniture.h"
#include "sample/props/Hammer.h"
#include "sample/props/Layout.h"
#include "sample/props/Plants.h"
#include "sample/props/Rocks.h"
#include "sample/props/Weather.h"
#include "sample/sound/Noises.h"
#include "showcase/CKHkShowTreasure.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>

namespace
{
constexpr Tint k_Mossy = Rgb(0xACD060);
constexpr Tint k_Sandstone = Rgb(0xFFDCA8);
constexpr f32 k_fIntoWall = 1.2f; // slabs end inside the gully's walls
constexpr f32 k_fWall = Gully::k_fHalfWidth + k_fIntoWall;
constexpr f32 k_fFreeEdge = 0.15f; // less than hands reach in: the edge is caught, and lets go whoever runs down

// The sun hardly gets here: grey rock would look like night.
Model Warm(Model a_Rock, f32 a_fShare)
{
    for (Model::Vertex& rVertex : a_Rock.m_Parts[Stuff::Rock].m_aVertices)
        rVertex.m_Tint = MixVector3(rVertex.m_Tint, k_Sandstone, a_fShare);
    return a_Rock;
}

// Models lie in the gully's place; heights are the world's.
class GullyMaker
{
public:
    explicit GullyMaker(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void AddGround();
    void AddSlabs();
    void AddWalls();
    void AddPlants();
    void AddStones();
    void AddFlags();
    void AddMist();
    void AddRockfall();
    void AddApples();
    void AddShaft();

private:
    struct Area
    {
        CKVector2 m_vFrom; // the lowest x and z
        CKVector2 m_vTo;
    };
    using DistanceFromLand = std::function<f32(f32 a_fX, f32 a_fZ)>;

    void AddSlab(const Area& a_rArea, f32 a_fFoot, f32 a_fTop, u16 a_ui16Surface,
                 const DistanceFromLand& a_rGetDistance);
    void Strew(const Model& a_rModel, f32 a_fX, f32 a_fZ, f32 a_fScale);
    void AddFace(const CKVector2& a_vLeft, const CKVector2& a_vRight, f32 a_fFoot, f32 a_fTop,
                 RockEdge a_eEdge = RockEdge::Broken);
    void Put(const Model& a_rModel)
    {
        Model placed;
        placed.Add(a_rModel, m_Gully);
        m_rStage.Put(std::move(placed));
    }

    Workshop& m_rShop;
    Stage& m_rStage = m_rShop.m_Stage;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    const Place m_Gully = Gully::GetPlace();
    Dice m_Dice{37};
    std::vector<CKHkScrapShower*> m_apShowers;
};

// Covered with turf like the land's, into which it sinks where they meet.
void GullyMaker::AddSlab(const Area& a_rArea, f32 a_fFoot, f32 a_fTop, u16 a_ui16Surface,
                         const DistanceFromLand& a_rGetDistance)
{
    constexpr f32 k_fCell = 0.8f, k_fSlope = 0.9f, k_fDeepest = Gully::k_fLip + 0.06f;
    const auto& [vFrom, vTo] = a_rArea;
    const u32 columns = u32((vTo.x - vFrom.x) / k_fCell) + 1, rows = u32((vTo.y - vFrom.y) / k_fCell) + 1;
    const auto getVertex = [&](u32 a_ui32Column, u32 a_ui32Row) -> Model::Vertex
    {
        const f32 x = std::lerp(vTo.x, vFrom.x, f32(a_ui32Column) / f32(columns));
        const f32 z = std::lerp(vTo.y, vFrom.y, f32(a_ui32Row) / f32(rows));
        const f32 drop = k_fDeepest * Ease(k_fSlope, 0.0f, a_rGetDistance(x, z)), size = GetTextureSize(Stuff::Soil);
        return {{x, a_fTop - drop, z},
                k_vUpwards,
                {x / size, z / size},
                m_rStage.m_Ground.GetTint(m_Gully.ToWorld({x, 0, z}))};
    };
    Model slab;
    slab.m_Parts[Stuff::Soil] = Model::Part::MakeLattice(columns, rows, getVertex);
    slab.AddPlatform({0.5f * (vFrom.x + vTo.x), a_fFoot, 0.5f * (vFrom.y + vTo.y)},
                     {vTo.x - vFrom.x, a_fTop - a_fFoot, vTo.y - vFrom.y}, a_ui16Surface);
    slab.m_aSolids.back().m_fPlainBorder = k_fFreeEdge;
    Put(slab);
}

void GullyMaker::AddFace(const CKVector2& a_vLeft, const CKVector2& a_vRight, f32 a_fFoot, f32 a_fTop, RockEdge a_eEdge)
{
    constexpr f32 k_fFooting = 0.4f;
    Model face;
    AddRockFace(face, {a_vLeft.x, a_fTop, a_vLeft.y}, {a_vRight.x, a_fTop, a_vRight.y}, a_fTop - a_fFoot + k_fFooting,
                a_eEdge, k_Mossy, m_Dice);
    Put(Warm(std::move(face), 0.5f));
}

void GullyMaker::AddSlabs()
{
    using G = Gully;
    constexpr f32 k_fClimbed = 4.5f; // beside it, stones are in the way
    f32 foot = G::k_fBottom, top = G::k_fRoad + G::k_fLip;
    for (const f32 edge : {G::k_fLowerTerrace, G::k_fTerrace, G::k_fUpperTerrace})
    {
        const Area area = {{-k_fWall, edge}, {k_fWall, edge + G::k_fSlab}};
        AddSlab(area, foot, top, CCollisionMeshBase::k_MarkedLedge, [&](f32, f32 a_fZ) { return area.m_vTo.y - a_fZ; });
        AddFace({k_fWall, edge}, {k_fClimbed, edge}, foot, top);
        AddFace({k_fClimbed, edge}, {-k_fClimbed, edge}, foot, top, RockEdge::Marked);
        AddFace({-k_fClimbed, edge}, {-k_fWall, edge}, foot, top);
        foot = top - G::k_fLip;
        top += G::k_fStep;
    }
}

// Crags all round, in two rows. They stand on steep banks: their solids reach as far down as one sees them.
void GullyMaker::AddWalls()
{
    constexpr f32 k_fSpacing = 2.3f, k_fFoot = 1.5f;
    const auto addCrag = [&](f32 a_fX, f32 a_fZ, const CKVector2& a_vOut, u32 a_ui32Row)
    {
        const f32 size = m_Dice.Roll(1.3f, 1.8f), out = 0.9f * size + 1.9f * f32(a_ui32Row);
        CKMatrix stretch;
        ScaleMatrixAxesXYZ(stretch, 1.0f, m_Dice.Roll(1.3f, 2.3f), 1.0f);
        Model boulder = Warm(MakeBoulder(m_Dice), 0.8f), crag;
        DeepenSolids(boulder, k_fFoot);
        crag.Add(boulder, stretch);
        m_rStage.Put(GiveWay(std::move(crag)),
                     m_Gully.At(a_fX + out * a_vOut.x, a_fZ + out * a_vOut.y, m_Dice.Spread(180.0f)), size);
    };
    for (u32 row = 0; row < 2; ++row)
    {
        for (const f32 side : {-1.0f, 1.0f}) // whoever comes from the fields looks in
            for (f32 z = side < 0.0f ? 8.1f : 3.5f; z < Gully::k_fEnd + 2.0f; z += k_fSpacing)
                addCrag(side * Gully::GetHalfWidth(side, z), z + m_Dice.Spread(0.5f), {side, 0.0f}, row);
        for (f32 x = -0.8f * Gully::k_fHalfWidth; x < Gully::k_fHalfWidth; x += k_fSpacing)
            addCrag(x, Gully::k_fEnd + 0.8f, {0.0f, 1.0f}, row);
    }
}

void GullyMaker::AddGround()
{
    constexpr Tint k_Trodden = Rgb(0xECCC9C);
    constexpr f32 k_fPath = 1.5f;
    constexpr CKVector2 k_avPath[] = {{-2.6f, 6.5f},  {-2.0f, 17.0f}, {3.4f, 22.0f}, {2.6f, 24.0f},
                                      {-3.4f, 28.8f}, {-2.6f, 31.0f}, {3.4f, 35.3f}, {3.4f, 37.5f}};
    const f32 width = 2.0f * Gully::k_fHalfWidth + 1.5f;
    Ground& rGround = m_rStage.m_Ground;
    rGround.AddPatch({m_Gully.At(0, 0.5f * Gully::k_fEnd + 1.5f), {width, Gully::k_fEnd}, k_Mossy, 3.0f});
    rGround.AddPatch({m_Gully.At(-6.0f, 4.5f), {8.0f, 5.0f}, k_Mossy, 2.0f});
    rGround.AddPatch({m_Gully.At(-5.0f, 4.0f, 50.0f), {2.6f, 10.0f}, k_Trodden, 1.2f}); // the way forks
    rGround.AddPatch({m_Gully.At(-11.5f, 4.5f), {6.0f, 6.0f}, k_Mossy, 2.0f});          // no rock hides the gully
    for (std::size_t i = 1; i < std::size(k_avPath); ++i)                               // from plate to plate
    {
        const CKVector3 vFrom = m_Gully.At(k_avPath[i - 1].x, k_avPath[i - 1].y).m_vPoint;
        const CKVector3 vTo = m_Gully.At(k_avPath[i].x, k_avPath[i].y).m_vPoint;
        rGround.AddPatch({.m_Place = Place{MixVector3(vFrom, vTo, 0.5f)}.Facing(vTo),
                          .m_vSize = {k_fPath, DistanceVector3(vFrom, vTo) + k_fPath},
                          .m_Tint = k_Trodden,
                          .m_fRounding = 0.5f * k_fPath});
    }
    m_rStage.Put(MakeSignpost(), m_Gully.At(2.1f, 0.7f, -90.0f));
}

// Onto the land, or onto what has been put there, but not onto plates. Nobody stumbles over what is small; on what is
// large one can stand, or whoever jumped there would be caught inside.
void GullyMaker::Strew(const Model& a_rModel, f32 a_fX, f32 a_fZ, f32 a_fScale)
{
    constexpr f32 k_fFromPlate = 1.6f, k_fInTheWay = 0.5f;
    const auto isNear = [&](const CKVector3& a_vPlate) {
        return IsWithinDistanceXZ(a_vPlate, {a_fX, 0.0f, a_fZ}, k_fFromPlate);
    };
    if (std::ranges::any_of(Gully::k_avPlates, isNear))
        return;
    Place place = m_rStage.m_Land.Drop(m_Gully.At(a_fX, a_fZ, m_Dice.Spread(180.0f)));
    for (const Model::Solid& rSolid : m_rStage.m_aSolids)
        if (!rSolid.m_afTops.empty() && rSolid.Contains(place.m_vPoint, 0.0f))
            place.m_vPoint.y = std::max(place.m_vPoint.y, rSolid.m_avOutline.front().y + rSolid.m_afTops.front());
    Model placed;
    placed.Add(a_rModel, place.GetMatrix(a_fScale));
    if (a_fScale < k_fInTheWay)
        placed.m_aSolids.clear();
    for (Model::Solid& rSolid : placed.m_aSolids)
        rSolid.m_afTops.assign(rSolid.m_avOutline.size(), rSolid.m_fHeight);
    m_rStage.Put(std::move(placed));
}

// High ones along the walls, low ones everywhere.
void GullyMaker::AddPlants()
{
    constexpr Tint k_Buttercup = Rgb(0xFFE048); // in the shade, white would be grey
    const auto getGrass = [&](f32 a_fX, f32 a_fZ) {
        return Finish{Stuff::Grass, m_rStage.m_Ground.GetMeadow(m_Gully.At(a_fX, a_fZ).m_vPoint)};
    };
    for (u32 i = 0; i < 330; ++i)
    {
        const f32 z = m_Dice.Roll(5.0f, Gully::k_fEnd), side = i % 2 ? 1.0f : -1.0f;
        const f32 x = side * (Gully::GetHalfWidth(side, z) + 0.3f - 2.2f * m_Dice.Roll() * m_Dice.Roll());
        const Model tuft =
            m_Dice.OneIn(3) ? MakeTuft({Stuff::Lupins}, 0.9f, 0.8f) : MakeTuft(getGrass(x, z), 0.9f, 0.6f);
        Strew(tuft, x, z, m_Dice.Roll(0.7f, 1.3f));
    }
    for (u32 i = 0; i < 150; ++i)
    {
        const f32 x = m_Dice.Spread(Gully::k_fHalfWidth), z = m_Dice.Roll(6.0f, Gully::k_fEnd);
        if (const f32 bed = GetSwell(x / 2.5f, z / 2.5f); std::abs(bed) > 0.25f)
            Strew(MakeTuft(bed > 0.0f ? Finish{Stuff::Daisies, k_Buttercup} : getGrass(x, z), 0.7f, 0.4f), x, z,
                  m_Dice.Roll(0.6f, 1.1f));
    }
}

// Along the walls, and large ones at the ends of what is climbed.
void GullyMaker::AddStones()
{
    for (u32 i = 0; i < 40; ++i)
    {
        const f32 side = i % 2 ? 1.0f : -1.0f,
                  first = side < 0.0f ? Gully::k_fHollow : 0.0f; // or it hides who is there
        const f32 z = std::max(m_Dice.Roll(6.0f, Gully::k_fEnd), first);
        Strew(Warm(MakeBoulder(m_Dice), 0.8f), side * (Gully::GetHalfWidth(side, z) + m_Dice.Spread(0.2f)), z,
              m_Dice.Roll(0.15f, 0.45f));
    }
    for (const f32 edge : {Gully::k_fLowerTerrace, Gully::k_fTerrace, Gully::k_fUpperTerrace})
        for (const f32 side : {-1.0f, 1.0f})
            for (const auto& [z, size] : {std::pair{edge - 0.7f, 1.0f}, {edge + 0.5f, 0.55f}, {edge + 1.6f, 0.55f}})
                Strew(Warm(MakeBoulder(m_Dice), 0.8f), side * m_Dice.Roll(5.4f, 5.8f), z,
                      size * m_Dice.Roll(0.5f, 0.85f)); // nobody stands on the small ones: friends didn't get off again
}

// Colours for a place that the sun doesn't reach: over the way in and behind the shaft, where no view has them before
// it.
void GullyMaker::AddFlags()
{
    constexpr f32 k_fSlant = 0.8f;
    for (const auto& [z, height] :
         {std::pair{Gully::k_fBrink + 4.0f, Gully::k_fRoad + 7.5f}, {Gully::k_fEnd - 0.6f, Gully::k_fFloor + 6.6f}})
        m_rStage.Put(MakeBunting(m_Gully.ToWorld({-Gully::k_fHalfWidth, height + k_fSlant, z}),
                                 m_Gully.ToWorld({Gully::k_fHalfWidth, height, z + k_fSlant})));
}

// It floats so far from ground and rocks that none of them cuts it off.
void GullyMaker::AddMist()
{
    constexpr CKVector2 k_vPuff = {2.2f, 1.2f};
    constexpr f32 k_fAboveGround = 0.75f, k_fThickness = 0.5f;
    const CKVector3 vHalf = {Gully::k_fHalfWidth - 0.6f * k_vPuff.x, 0.1f,
                             0.5f * (Gully::k_fLowerTerrace - Gully::k_fHollow - 1.2f * k_vPuff.x)};
    const CKVector3 vHollow =
        m_Gully.ToWorld({0, Gully::k_fBottom + k_fAboveGround, 0.5f * (Gully::k_fHollow + Gully::k_fLowerTerrace)});
    CFogBoxNodeFx& rMist = *::AddMist(m_rLevel, m_rStage.GetRoot(vHollow), vHollow, vHalf);
    rMist.m_vSize = k_vPuff;
    rMist.m_aParticles.resize(16);
    for (CFogBoxNodeFx::Tone& rTone : rMist.m_aTones) // heroes are seen in it
        for (CKColour* pColour : {&rTone.m_ColourA, &rTone.m_ColourB})
            pColour->a = u8(k_fThickness * f32(pColour->a));
}

// They come down on the terrace where somebody is, and on none of the steep banks. Where one jumps onto the steps to
// the shaft, they only fall beside. With the shaft in hand, the ground is calm.
void GullyMaker::AddRockfall()
{
    constexpr u32 k_ui32Stones = 3;
    Dice dice(38);
    std::vector<CNode*> apStones;
    while (apStones.size() < k_ui32Stones)
    {
        Model stone;
        stone.Add(MakeBoulder(dice), Place{}.GetMatrix(0.45f));
        apStones.push_back(m_rStage.AddMovable(std::move(stone), *m_rLevel.m_pSceneRoot, m_Gully));
    }
    CKExplosionFxData* pCrash = AddCrash(m_rLevel, m_rShop.m_Sounds.AddBang());
    pCrash->m_fMaxRadius = 0.9f;
    auto& rCommon = *m_rLevel.New<CKScrapShowerCpnt>();
    rCommon.m_pProjectiles = NameProjectiles(m_rLevel, ::AddStones(m_rLevel, apStones, pCrash));
    rCommon.m_pQuake = MakeJolt(m_rLevel, 0.7f, 0.7f);
    rCommon.m_pVibration = m_rLevel.New<CKVibrationData>();
    rCommon.m_pVibration->m_ui8Pad = CKVibrationData::k_ui8AllPads;
    rCommon.m_pVibration->m_eMode = CKVibrationData::k_Timed;
    rCommon.m_pVibration->m_fDuration = 0.3f;
    rCommon.m_pVibration->m_ui8StrongMotor = 180;

    const auto makeZone = [&](f32 a_fFrom, f32 a_fTo)
    {
        return MakeBoxBetween(m_Gully.ToWorld({-Gully::k_fHalfWidth, 0, a_fFrom}),
                              m_Gully.ToWorld({Gully::k_fHalfWidth, 30.0f, a_fTo}));
    };
    const auto add =
        [&](const CKBox& a_rZone, const CKHkScrapShower::Delay& a_rDelay, const CKVector3& a_vMiddle, f32 a_fSpread)
    {
        auto& rShower = *m_rLevel.AddMeca<CKHkScrapShower>();
        auto* pShadow = m_rLevel.New<CKShadowCpnt>();
        pShadow->m_bAlways = true;
        pShadow->m_Colour.a = 240;
        rCommon.m_aShadows.push_back({pShadow});
        rShower.m_pComponent = &rCommon;
        rShower.m_pNode = m_rLevel.m_Scenery.AddNode(*m_rLevel.m_pSceneRoot, m_Gully.m_vPoint);
        rShower.m_pZone = &Scripts(m_rLevel).AddZone(a_rZone);
        rShower.m_pZone->m_ui32Flags |= CKDetectorBase::k_AskedByOwner;
        rShower.m_pSounds = m_rShop.m_Sounds.AddList({MakeWhoosh(2.0f, 240.0f)}, 4.0f, 30.0f);
        rShower.m_fDropHeight = 9.0f;
        rShower.m_fFallSpeed = 10.0f;
        rShower.m_fWarnTime = 2.4f;
        rShower.m_ShadowSize = {0.5f, 2.6f};
        rShower.m_aDelays = {a_rDelay};
        rShower.m_fLeadChance = 0.0f;
        rShower.m_ui32Flags |= CKHkScrapShower::k_AroundPoint;
        rShower.m_vFixedPoint = m_Gully.ToWorld(a_vMiddle + k_vUpwards * 0.3f);
        rShower.m_vFixedSpread = {a_fSpread, a_fSpread};
        m_apShowers.push_back(&rShower);
    };
    constexpr f32 k_fSteps = Gully::k_fUpperTerrace - 1.0f;
    add(makeZone(Gully::k_fLowerTerrace + 0.5f, Gully::k_fTerrace), {4.0f, 7.0f}, {0, Gully::k_fRoad, 20.6f}, 2.6f);
    add(makeZone(Gully::k_fTerrace, k_fSteps), {4.0f, 7.0f}, {0, Gully::k_fRoad + Gully::k_fStep, 27.3f}, 2.6f);
    add(makeZone(k_fSteps, Gully::k_fEnd), {5.0f, 9.0f}, {-3.0f, Gully::k_fFloor, Gully::k_fUpperTerrace + 3.4f}, 1.1f);
}

// Where no rock falls.
void GullyMaker::AddApples()
{
    const CKVector3 avPlaces[] = {
        m_Gully.ToWorld({4.4f, Gully::k_fFloor + Gully::k_fLip, Gully::k_fUpperTerrace + 1.3f}),
        m_Gully.ToWorld({3.5f, Gully::k_fFloor + Gully::k_fLip, Gully::k_fUpperTerrace + 1.3f})};
    PutBonuses(m_rStage, CKQ4GameManager::k_HealthPoint, avPlaces);
}

void GullyMaker::AddShaft()
{
    // From the last step to the gully's wall: nobody falls in between.
    constexpr f32 k_fLeft = -k_fWall, k_fRight = -0.7f;
    constexpr f32 k_fFront = Gully::k_fEnd - 2.2f, k_fBack = Gully::k_fEnd + k_fIntoWall;
    constexpr CKVector3 k_vShaft = {-2.4f, Gully::k_fFloor + Gully::k_fPerch + 1.0f, Gully::k_fEnd - 0.8f};
    AddSlab({{k_fLeft, k_fFront}, {k_fRight, k_fBack}}, Gully::k_fFloor, Gully::k_fFloor + Gully::k_fPerch, 0,
            [](f32, f32) { return 1.0f; });
    AddFace({k_fRight, k_fFront}, {k_fLeft, k_fFront}, Gully::k_fFloor, Gully::k_fFloor + Gully::k_fPerch);
    AddFace({k_fRight, k_fBack}, {k_fRight, k_fFront}, Gully::k_fFloor, Gully::k_fFloor + Gully::k_fPerch);
    CKHkShowTreasure& rShaft =
        AddPiece(m_rShop, k_HammerShaft, MakeHammerShaft(), {u"The hammer's shaft", u"Le manche du marteau"},
                 {m_Gully.ToWorld(k_vShaft), m_Gully.m_fHeading + 180.0f});
    constexpr u32 k_ui32Enabled = 1;
    constexpr f32 k_fCalm = 4.5f; // what is on its way comes down before somebody has the shaft and the view turns
    Scripts scripts(m_rLevel);
    CKDetectorEvent& rNear = scripts.AddZone(CKSphere{m_Gully.ToWorld(k_vShaft), k_fCalm});
    ScriptTrigger calms = scripts.AddTrigger(scripts.AddDomain());
    calms.When(rNear.m_EnteredEvents).When(rShaft.m_TakenEvents);
    ScriptTrigger goesOn =
        scripts.AddTrigger(scripts.AddDomain(*m_rLevel.m_pGameStructure, GetStoryTask(m_rLevel, k_HammerShaft)));
    goesOn.When(rNear.m_ExitedEvents).If(rNear, CKDetectorEvent::k_ui32IsOccupied, false);
    for (CKHkScrapShower* pShower : m_apShowers)
    {
        calms.Send(*pShower, k_MsgSwitchOff);
        goesOn.Send(*pShower, k_MsgSwitchOn);
        GetStoryTask(m_rLevel, k_HammerShaft).m_aChanges.push_back({pShower, k_ui32Enabled, 1, 0});
    }
}
} // namespace

void AddHammerShaft(Workshop& a_rShop)
{
    GullyMaker maker(a_rShop);
    maker.AddGround();
    maker.AddSlabs();
    maker.AddRockfall();
    maker.AddApples();
    maker.AddShaft();
    maker.AddWalls();
    maker.AddPlants();
    maker.AddStones();
    maker.AddFlags();
    maker.AddMist();
    const f32 gully = GetRoad().Find(Gully::GetPlace().m_vPoint).m_fAlong; // the way on is long and lonely
    PutPennyTrail(a_rShop.m_Stage, gully + 17.0f, gully + 38.0f, 3.5f);
}
