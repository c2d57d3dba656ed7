#include "sample/levels/grounds/Grounds.h"

#include "authoring/Motions.h"
#include "levelobjects/CKHkSavePoint.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/Levels.h"
#include "sample/levels/SaveLamp.h"
#include "sample/levels/grounds/Court.h"
#include "sample/levels/grounds/EffectsGarden.h"
#include "sample/props/Buildings.h"
#include "sample/props/Furniture.h"
#include "sample/props/Hedges.h"
#include "sample/props/Layout.h"
#include "sample/props/Plants.h"

namespace
{
void AddFieldsOfPlay(Workshop& a_rShop, const Place& a_rMiddle)
{
    AddBallField(a_rShop, a_rMiddle);
    AddBaleField(a_rShop, a_rMiddle);
}

// Seen from the start, whose z leads away from the player. Lanes of 3 m run between the rows, and a gap in the hedge
// leads from them into each corner.
//
//      A climbing yard     B ring          C effects garden
//      D court of mechanisms      START      E cell field
//      F range       G slope     H orchard   J stage   K companions
constexpr f32 k_fRowFront = 12.5f, k_fRowBack = 32.0f, k_fMiddleRow = 8.5f, k_fSide = 48.0f, k_fCourt = 12.0f;
const Corner k_aCorners[] = {
    {'A', {{37, 0, 22}, 180}, {22, 19}, AddClimbingYard},
    {'B', {{15, 0, 22}, 180}, {22, 19}, AddFightingRing},
    {'C', {{-22, 0, 22}, 180}, {52, 19}, AddEffectsGarden},
    {'D', {{30, 0, 0}, 270}, {17, 36}, AddCourt},
    {'E', {{-30, 0, 0}, 90}, {17, 36}, AddFieldsOfPlay},
    {'F', {{33, 0, -22}, 0}, {30, 19}, AddRange},
    {'G', {{6, 0, -22}, 0}, {24, 19}, AddSlope},
    {'H', {{-13, 0, -22}, 0}, {14, 19}, AddOrchard},
    {'J', {{-27, 0, -22}, 0}, {14, 19}, AddStage},
    {'K', {{-41, 0, -22}, 0}, {14, 19}, AddCompanionsGreen},
};
constexpr f32 k_fGap = 3.0f;
constexpr Tint k_aRoses[] = {Rgb(0xE84C5C), Rgb(0xF8D060), Rgb(0xF4A0B8), Rgb(0xF8C0D0), Rgb(0xF08848)};

class Green
{
public:
    explicit Green(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void AddHedges();
    void AddLawns();
    void AddStart();
    void AddMill();
    void AddTrees();
    void AddFlowers();

private:
    void PutHedge(const CKVector3& a_vFrom, const CKVector3& a_vTo);
    void PutHedgeWithGap(const CKVector3& a_vFrom, const CKVector3& a_vTo, const CKVector3& a_vGap);

    Workshop& m_rShop;
    Stage& m_rStage = m_rShop.m_Stage;
    Dice m_Dice{61};
};

void Green::PutHedge(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    constexpr f32 k_fPiece = 4.0f;
    const Land& rLand = m_rStage.m_Land;
    const f32 pieces = std::ceil(DistanceXZ(a_vFrom, a_vTo) / k_fPiece);
    for (f32 i = 0.0f; i < pieces; ++i)
        m_rStage.Put(MakeHedge(rLand.Drop(MixVector3(a_vFrom, a_vTo, i / pieces)),
                               rLand.Drop(MixVector3(a_vFrom, a_vTo, (i + 1.0f) / pieces)), m_Dice));
}

void Green::PutHedgeWithGap(const CKVector3& a_vFrom, const CKVector3& a_vTo, const CKVector3& a_vGap)
{
    const CKVector3 vHalf = GetUnit(a_vTo - a_vFrom) * (0.5f * k_fGap);
    PutHedge(a_vFrom, a_vGap - vHalf);
    PutHedge(a_vGap + vHalf, a_vTo);
    m_rStage.Put(MakeRoseArch(k_fGap, m_Dice.Pick(k_aRoses), m_Dice),
                 Place{a_vGap}.Facing(a_vGap + CrossVector3(vHalf, k_vUpwards)));
}

// Each corner has its way in, and a hedge on its left; the outer hedge goes round them all.
void Green::AddHedges()
{
    const CKVector3 avOuter[] = {
        {k_fSide, 0, k_fRowBack}, {-k_fSide, 0, k_fRowBack}, {-k_fSide, 0, -k_fRowBack}, {k_fSide, 0, -k_fRowBack}};
    for (u32 i = 0; i < 4; ++i)
        PutHedge(avOuter[i], avOuter[(i + 1) % 4]);
    for (const Corner& rCorner : k_aCorners)
    {
        const Place& rMiddle = rCorner.m_Middle;
        const bool bOfMiddleRow = rMiddle.m_vPoint.z == 0.0f;
        if (bOfMiddleRow) // its long sides too
            for (f32 z : {k_fMiddleRow, -k_fMiddleRow})
                PutHedge({std::copysign(k_fCourt, rMiddle.m_vPoint.x), 0, z},
                         {std::copysign(k_fSide, rMiddle.m_vPoint.x), 0, z});
        const f32 x = 0.5f * rCorner.m_vSize.x;
        const f32 front =
            bOfMiddleRow ? std::abs(rMiddle.m_vPoint.x) - k_fCourt : std::abs(rMiddle.m_vPoint.z) - k_fRowFront;
        const f32 back = bOfMiddleRow ? 0.0f : std::abs(rMiddle.m_vPoint.z) - k_fRowBack;
        PutHedgeWithGap(rMiddle.At(-x, front).m_vPoint, rMiddle.At(x, front).m_vPoint, rMiddle.At(0, front).m_vPoint);
        if (const CKVector3 vSide = rMiddle.At(x, 0).m_vPoint; !bOfMiddleRow && std::abs(vSide.x) < k_fSide)
            PutHedge(rMiddle.At(x, front).m_vPoint, rMiddle.At(x, back).m_vPoint);
    }
}

// Mown in stripes, and a path that leads in.
void Green::AddLawns()
{
    for (const Corner& rCorner : k_aCorners)
    {
        m_rStage.m_Ground.AddPatch({.m_Place = rCorner.m_Middle,
                                    .m_vSize = rCorner.m_vSize - CKVector2{1.4f, 1.4f},
                                    .m_Tint = Rgb(0x8CC04C),
                                    .m_fRounding = 1.0f,
                                    .m_fFurrows = 3.0f});
        if (rCorner.m_pAdd)
            rCorner.m_pAdd(m_rShop, m_rStage.m_Land.Drop(rCorner.m_Middle));
    }
    for (f32 z : {10.5f, -10.5f})
        PutFootpath(m_rStage, {k_fSide - 2.0f, 0, z}, {2.0f - k_fSide, 0, z});
    PutFootpath(m_rStage, {0, 0, 10.5f}, {0, 0, -10.5f});
    PutFootpath(m_rStage, {k_fCourt + 2.0f, 0, 0}, {-k_fCourt - 2.0f, 0, 0});
}

// A paved round under bunting, with benches for those who wait.
void Green::AddStart()
{
    constexpr f32 k_fLamp = 135.0f;
    const Place start = m_rStage.m_Land.Drop(Place());
    m_rStage.m_Ground.AddPatch(
        {.m_Place = start, .m_vSize = {9, 9}, .m_Tint = Rgb(0xC4BCB0), .m_fRounding = 4.5f, .m_bPaved = true});
    std::vector<CKVector3> avTies;
    for (f32 turn : {45.0f, 135.0f, 225.0f, 315.0f})
    {
        const Place foot = start.Around(turn, 8.4f);
        avTies.push_back(m_rStage.Put(MakeFlagpole(5.4f, k_aFeastColours[avTies.size()]), foot).ToWorld({0, 4.7f, 0}));
        if (turn != k_fLamp)
            m_rStage.Put(MakeBench(), foot.At(turn < 90.0f || turn > 270.0f ? -1.9f : 1.9f, 0.2f));
    }
    const CKHkSavePoint& rLamp = AddSaveLamp(m_rShop, start.Around(k_fLamp, 7.6f).At(2.4f, 0),
                                             {"green lamp", 2, {u"The practice green", u"Le pré d'essai"}, 0.0f});
    static_cast<CKQ4GameSpawnPoint*>(rLamp.m_pSpawnPoint)->m_bMarkedStart = false; // saved games count the others
}

void Green::AddMill()
{
    const Place mill = m_rStage.Put(MakeWindmill(), k_MillOfGreen);
    CNode* pSails = m_rStage.AddMovable(MakeSails(), *m_rShop.m_rLevel.m_pSceneRoot,
                                        {mill.ToWorld(k_vWindmillHub), mill.m_fHeading});
    Spin(m_rShop.m_rLevel, *pSails, 32.0f);
}

// Behind the hedge, so that only their crowns are seen.
void Green::AddTrees()
{
    constexpr f32 k_fNearest = 5.0f;
    for (u32 i = 0; i < 800; ++i)
    {
        const bool bNear = i < 170;
        const Place place = Place{{}, m_Dice.Roll(0.0f, 360.0f)}.At(0, m_Dice.Roll(bNear ? 40.0f : 85.0f, 250.0f),
                                                                    m_Dice.Spread(180.0f));
        const CKVector3& v = place.m_vPoint;
        const bool bWooded = GetSwell(v.x / 24.0f, v.z / 24.0f) > (bNear ? 0.0f : 0.1f);
        if (m_rStage.m_Land.GetLeeway(v) > -k_fNearest || !bWooded ||
            IsWithinDistanceXZ(v, k_MillOfGreen.m_vPoint, 13.0f))
            continue;
        if (!bNear || LengthVector3(v) > Land::k_fFineReach)
            m_rStage.Put(MakeFarTree(m_Dice), place, m_Dice.Roll(0.7f, 1.3f));
        else if (m_rStage.IsFree(v, 3.0f))
            m_rStage.Put(m_Dice.OneIn(5) ? MakePoplar(m_Dice) : MakeOak(m_Dice.Pick(k_aSummerLeaves), m_Dice, true),
                         place, m_Dice.Roll(0.8f, 1.15f));
    }
}

// At the foot of the hedges along the lanes.
void Green::AddFlowers()
{
    constexpr Stuff k_aeFlowers[] = {Stuff::Lupins, Stuff::Poppies, Stuff::Daisies, Stuff::Grass, Stuff::Grass};
    for (f32 x = 1.0f - k_fSide; x < k_fSide; x += 0.55f)
        for (f32 z : {k_fRowFront - 0.65f, 0.65f - k_fRowFront})
        {
            const Stuff eStuff =
                GetSwell(x / 4.0f, z) > -0.1f ? k_aeFlowers[u32(std::abs(x) / 5.0f + 9.0f) % 5] : Stuff::Grass;
            const Place place = {{x, 0, z + m_Dice.Spread(0.15f)}, m_Dice.Spread(90.0f)};
            const Tint tint = eStuff == Stuff::Grass ? m_rStage.m_Ground.GetMeadow(place.m_vPoint) : Tint{1, 1, 1};
            if (m_rStage.IsFree(place.m_vPoint, 0.05f))
                m_rStage.Put(MakeTuft({eStuff, tint}, 0.8f, 0.7f), place, m_Dice.Roll(0.7f, 1.2f));
        }
}
} // namespace

void FillProvingGrounds(World& a_rWorld, SampleLevel& a_rLevel)
{
    Workshop shop(a_rWorld, a_rLevel, MakeGreen());
    a_rWorld.AddStart(a_rLevel, 0, "proving grounds")->m_pTitle =
        a_rWorld.AddText({u"The practice green", u"Le pré d'essai"});
    shop.AddHeroes({{0, 0, -3.0f}});
    AddBonuses(shop);
    Green green(shop);
    green.AddHedges();
    green.AddLawns();
    green.AddStart();
    green.AddMill();
    green.AddTrees();
    green.AddFlowers();
    shop.Finish();
    shop.m_Sounds.AddMusic(ComposeWaltz(), {{}, 500.0f}); // everywhere
}
