// Between and beyond the valleys: a castle on the hill, a gorge, woods, rocks and flowers.

#include "render/CSGRootNode.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Buildings.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Particles.h"
#include "sample/props/Plants.h"
#include "sample/props/Rocks.h"

namespace
{
// Evenly over a ring around the hill.
Place RollPlace(Dice& a_rDice, f32 a_fInner, f32 a_fOuter)
{
    const f32 heading = a_rDice.Roll(0.0f, 360.0f);
    const f32 radius = std::sqrt(a_rDice.Roll(a_fInner * a_fInner, a_fOuter * a_fOuter));
    return {GetBearing(heading) * radius, a_rDice.Roll(0.0f, 360.0f)};
}

// A few of a kind are enough: no one sees that they come again.
template <class Function>
std::vector<Model> MakeSome(u32 a_ui32Count, Function a_Make)
{
    std::vector<Model> aModels;
    while (aModels.size() < a_ui32Count)
        aModels.push_back(a_Make());
    return aModels;
}

// The banks of a pass are covered with what the function makes, each about a metre in radius. So near to the
// clearing that they would hide the fight, they only have a share of their size, or are missing. Answers them, in
// their places.
template <class Function>
std::vector<Model> CoverBanks(Stage& a_rStage, Valley a_eBefore, u32 a_ui32Tries, f32 a_fSize, Dice& a_rDice,
                              Function a_Make, f32 a_fFromClearing = 0.0f, f32 a_fShareThere = 0.0f)
{
    const Land& rLand = a_rStage.m_Land;
    std::vector<Model> aPlaced;
    for (u32 i = 0; i < a_ui32Tries; ++i)
    {
        const f32 along = GetRoad().GetPass(a_eBefore) + a_rDice.Spread(30.0f),
                  size = a_fSize * a_rDice.Roll(0.7f, 1.3f);
        const f32 aside = (i % 2 ? 1.0f : -1.0f) * (2.7f + size + a_rDice.Roll(0.0f, 4.5f));
        const Place place = GetRoad().Beside(along, aside).At(0, 0, a_rDice.Spread(180.0f));
        const bool bAtClearing = IsWithinDistanceXZ(place.m_vPoint, GetClearing().m_vPoint, a_fFromClearing);
        const f32 share = bAtClearing ? a_fShareThere : 1.0f;
        if (rLand.GetNormal(place.m_vPoint).y < 0.85f && rLand.GetRoadDistance(place.m_vPoint) > 2.6f + size &&
            a_rStage.IsFree(place.m_vPoint, 0.3f * size) && share > 0.0f)
        {
            aPlaced.emplace_back().Add(a_Make(), rLand.Drop(place).GetMatrix(share * size));
            a_rStage.Put(aPlaced.back());
        }
    }
    return aPlaced;
}

// Its foot reaches so deep that it nowhere hangs over a steep bank.
Model MakeCrag(f32 a_fHeight, Dice& a_rDice)
{
    constexpr f32 k_fDeeper = 2.2f, k_fWider = 0.12f, k_fFoot = 1.5f;
    Model boulder = MakeBoulder(a_rDice);
    for (Model::Vertex& rVertex : boulder.m_Parts[Stuff::Rock].m_aVertices)
    {
        const f32 depth = std::max(-rVertex.m_vPoint.y, 0.0f);
        rVertex.m_vPoint.x *= 1.0f + k_fWider * depth;
        rVertex.m_vPoint.z *= 1.0f + k_fWider * depth;
        rVertex.m_vPoint.y -= (k_fDeeper - 1.0f) * std::max(depth - 0.5f, 0.0f);
    }
    DeepenSolids(boulder, k_fFoot);
    CKMatrix stretch;
    ScaleMatrixAxesXYZ(stretch, 1.0f, a_fHeight, 1.0f);
    Model crag;
    crag.Add(boulder, stretch);
    return crag;
}

// Crags, and firs that hold on between them.
void AddGorge(Stage& a_rStage, Dice& a_rDice)
{
    CoverBanks(a_rStage, k_Fields, 330, 1.6f, a_rDice,
               [&] { return GiveWay(MakeCrag(a_rDice.Roll(1.4f, 2.2f), a_rDice)); });
    CoverBanks(a_rStage, k_Fields, 150, 0.55f, a_rDice, [&] { return MakeFir(a_rDice); });
}

// Whoever runs beside the road is led into a pass by rocks, and not into the corner before the hill. That is filled,
// with smooth sides: he would be caught between two rocks.
void LeadIntoPass(Stage& a_rStage, const Place& a_rMouth, std::initializer_list<CKVector2> a_avCorner, Dice& a_rDice,
                  bool a_bGivesWay = false)
{
    constexpr f32 k_fGap = 1.6f, k_fHeight = 5.0f;
    constexpr std::size_t k_Seen = 3; // of its sides
    const Place mouth = a_rStage.m_Land.Drop(a_rMouth);
    Model::Solid corner = {.m_avOutline = {}, .m_fHeight = k_fHeight, .m_bGivesWay = true};
    for (const CKVector2& v : a_avCorner)
        corner.m_avOutline.push_back(mouth.At(v.x, v.y).m_vPoint);
    for (std::size_t i = 0; i < k_Seen; ++i)
    {
        const CKVector3 &vFrom = corner.m_avOutline[i], &vTo = corner.m_avOutline[i + 1];
        const Place side = Place{vFrom}.Facing(vTo);
        for (f32 along = 0.5f * k_fGap; along < DistanceXZ(vFrom, vTo); along += k_fGap)
        {
            const f32 size = a_rDice.Roll(0.85f, 1.2f);
            const Place place = side.At(size, along, a_rDice.Spread(180.0f));
            if (a_rStage.m_Land.GetLeeway(place.m_vPoint) < -1.0f)
                continue;
            Model crag = MakeCrag(a_rDice.Roll(1.1f, 1.6f), a_rDice);
            a_rStage.Put(a_bGivesWay ? GiveWay(std::move(crag)) : crag, place, size);
        }
    }
    Model filling;
    filling.m_aSolids.push_back(std::move(corner));
    a_rStage.Put(std::move(filling));
}

// On the road's other side there is a fence, or the valley's border leads in by itself.
void LeadIntoPasses(Stage& a_rStage, Dice& a_rDice)
{
    const Road& rRoad = GetRoad();
    const f32 gorge = rRoad.GetPass(k_Fields), hollowWay = rRoad.GetPass(k_Village);
    const f32 avenue = rRoad.GetPass(k_Lakeside);
    LeadIntoPass(a_rStage, rRoad.At(gorge + 40.5f), // from the lake
                 {{3.2f, -2.0f}, {3.5f, 0.0f}, {7.8f, 6.4f}, {17.0f, 7.0f}, {17.0f, -2.0f}}, a_rDice, true);
    LeadIntoPass(a_rStage, rRoad.At(gorge - 38.0f), // from the fields, past the farm
                 {{17.0f, -4.5f}, {7.6f, -5.0f}, {3.5f, 0.5f}, {3.2f, 2.5f}, {17.0f, 2.5f}}, a_rDice);
    LeadIntoPass(a_rStage, rRoad.At(hollowWay + 38.0f), // and back
                 {{3.2f, -2.5f}, {3.5f, -0.5f}, {7.4f, 5.0f}, {17.0f, 4.5f}, {17.0f, -2.5f}}, a_rDice);
    LeadIntoPass(a_rStage, rRoad.At(avenue - 38.0f), // home from the lake, past the lark's box
                 {{17.0f, -4.0f}, {7.4f, -4.4f}, {3.4f, 0.2f}, {3.0f, 2.8f}, {17.0f, 4.5f}}, a_rDice);
}

// Trodden grass among rocks, as high as a man.
void AddClearing(Stage& a_rStage, Dice& a_rDice)
{
    constexpr f32 k_fTrodden = 9.5f;
    a_rStage.m_Ground.AddPatch({.m_Place = GetClearing(),
                                .m_vSize = {k_fTrodden, k_fTrodden},
                                .m_Tint = Rgb(0xC4B070),
                                .m_fRounding = 0.5f * k_fTrodden});
    for (u32 i = 0; i < k_ui32Hides; ++i)
        a_rStage.Put(GiveWay(MakeCrag(1.75f, a_rDice)), GetHide(i).At(0, 1.5f, 90.0f * f32(i)), 1.15f);
}

// Low bushes, where a bank is too steep to walk on and doesn't look it yet.
void LineRoad(Stage& a_rStage, f32 a_fFrom, f32 a_fTo, Dice& a_rDice)
{
    constexpr f32 k_fGap = 1.3f, k_fSize = 0.55f, k_fBeyond = 0.7f, k_fWidest = 7.0f;
    for (f32 along = a_fFrom; along < a_fTo; along += k_fGap)
        for (const f32 side : {-1.0f, 1.0f})
        {
            f32 aside = Road::k_fHalfWidth;
            while (aside < k_fWidest &&
                   a_rStage.m_Land.GetLeeway(GetRoad().Beside(along, side * aside).m_vPoint) > -k_fBeyond)
                aside += 0.1f;
            const Place place = GetRoad().Beside(along + a_rDice.Spread(0.4f), side * aside);
            const f32 size = k_fSize * a_rDice.Roll(0.8f, 1.3f);
            if (aside < k_fWidest && a_rStage.IsFree(place.m_vPoint, 0.5f * size))
                a_rStage.Put(MakeBush(a_rDice.Pick(k_aSummerLeaves), a_rDice), place, size);
        }
}

// The lowest point at which it comes out of the ground.
CKVector3 FindFoot(const Land& a_rLand, const Model::Part& a_rRock)
{
    CKVector3 vFoot = k_vUpwards * 1000.0f;
    const auto getPoint = [&](std::size_t a_Corner)
    { return a_rRock.m_aVertices[a_rRock.m_aui32Indices[a_Corner]].m_vPoint; };
    for (std::size_t i = 0; i < a_rRock.m_aui32Indices.size(); ++i)
    {
        const CKVector3 vFrom = getPoint(i), vTo = getPoint(i % 3 == 2 ? i - 2 : i + 1);
        const f32 from = vFrom.y - a_rLand.GetHeight(vFrom), to = vTo.y - a_rLand.GetHeight(vTo);
        if ((from > 0.0f) != (to > 0.0f))
            if (const CKVector3 v = MixVector3(vFrom, vTo, from / (from - to)); v.y < vFoot.y)
                vFoot = v;
    }
    return vFoot;
}

// Where a rock sinks into a steep bank, its lower end would seem to hang in the air.
void CoverFeet(Stage& a_rStage, const std::vector<Model>& a_raRocks, Dice& a_rDice)
{
    for (const Model& rRock : a_raRocks)
    {
        const Place foot = {FindFoot(a_rStage.m_Land, rRock.m_Parts.at(Stuff::Rock)), a_rDice.Spread(180.0f)};
        const f32 size = a_rDice.Roll(0.7f, 1.0f);
        if (a_rStage.m_Land.GetLeeway(foot.m_vPoint) < -size) // nobody walks there
            a_rStage.Put(MakeBush(a_rDice.Pick(k_aSummerLeaves), a_rDice), foot, size);
    }
}

// Lupins below a bridge of ropes. Answers its crags.
std::vector<Model> AddHollowWay(Stage& a_rStage, Dice& a_rDice)
{
    const Land& rLand = a_rStage.m_Land;
    const f32 pass = GetRoad().GetPass(k_Village);
    const auto findBank = [&](f32 a_fSide)
    {
        constexpr f32 k_fClearance = 6.0f, k_fFarthest = 12.0f;
        const auto getPoint = [&](f32 a_fAside) { return rLand.Drop(GetRopeBridge().At(a_fAside, 0).m_vPoint); };
        f32 aside = 0.0f;
        while (aside < k_fFarthest && getPoint(a_fSide * aside).y < getPoint(0.0f).y + k_fClearance)
            aside += 0.1f;
        return getPoint(a_fSide * aside);
    };
    a_rStage.Put(MakeRopeBridge(findBank(1.0f), findBank(-1.0f)));
    AddClearing(a_rStage, a_rDice);
    std::vector<Model> aCrags =
        CoverBanks(a_rStage, k_Village, 36, 1.5f, a_rDice, [&] { return GiveWay(MakeCrag(1.6f, a_rDice)); });
    CoverBanks(
        a_rStage, k_Village, 22, 0.62f, a_rDice, [&] { return MakeOak(a_rDice.OneIn(2) ? k_Amber : k_Lemon, a_rDice); },
        14.0f);
    CoverBanks(
        a_rStage, k_Village, 130, 1.2f, a_rDice, [&] { return MakeBush(a_rDice.Pick(k_aSummerLeaves), a_rDice); },
        10.0f, 0.55f);
    LineRoad(a_rStage, pass - 6.0f, pass + 26.0f, a_rDice);
    for (f32 along = -26.0f; along < 22.0f; along += 0.2f)
    {
        const f32 aside = std::copysign(a_rDice.Roll(2.0f, 4.2f), a_rDice.Spread(1.0f));
        const Place place = GetRoad().Beside(pass + along, aside).At(0, 0, a_rDice.Spread(90.0f));
        const f32 leeway = rLand.GetLeeway(place.m_vPoint);
        // Not in the clearing, and not where they would hide that nobody gets on.
        if (GetSwell(along / 4.0f, aside) > -0.1f && leeway > 0.2f && leeway < 1.3f)
            a_rStage.Put(MakeTuft({Stuff::Lupins}, 1.0f, 0.95f), place, a_rDice.Roll(0.7f, 1.3f));
    }
    return aCrags;
}

// Blossom and lanterns over the way home.
void AddAvenue(Workshop& a_rShop, Dice& a_rDice)
{
    Stage& rStage = a_rShop.m_Stage;
    const Road& rRoad = GetRoad();
    std::optional<CKVector3> vBefore;
    f32 side = 1.0f;
    for (f32 along = -27.0f; along < 26.0f; along += 5.2f, side = -side)
    {
        const Model tree = MakeOak(MixVector3(k_Blossom, Rgb(0xFFECE8), a_rDice.Roll()), a_rDice);
        const Place foot = rStage.Put(tree, rRoad.Beside(rRoad.GetPass(k_Lakeside) + along, side * 4.0f), 0.9f);
        const CKVector3 vFork = foot.ToWorld({0, 3.7f, 0});
        if (vBefore)
            rStage.Put(MakeLanternString(*vBefore, vFork));
        vBefore = vFork;
    }
    constexpr Tint k_aShrubs[] = {Rgb(0xF080A8),      k_Blossom,          Rgb(0xFFF4E8),
                                  k_aSummerLeaves[0], k_aSummerLeaves[1], k_aSummerLeaves[3]};
    CoverBanks(rStage, k_Lakeside, 230, 1.15f, a_rDice,
               [&] { return MakeBush(a_rDice.Pick(k_aShrubs), a_rDice, true); });
    for (f32 along : {-16.0f, 0.0f, 16.0f})
        AddPetals(rStage.m_rLevel, *rStage.m_rLevel.m_pSceneRoot,
                  rStage.m_Land.Drop(rRoad.At(rRoad.GetPass(k_Lakeside) + along)).ToWorld({0, 3.5f, 0}), 14.0f);
    const CKVector3 vCrown = rStage.m_Land.Drop(rRoad.At(rRoad.GetPass(k_Lakeside))).ToWorld({0, 6, 0});
    a_rShop.m_Sounds.AddBird(vCrown);
}

void AddWoods(Stage& a_rStage, Dice& a_rDice)
{
    const Land& rLand = a_rStage.m_Land;
    const auto aOaks =
        MakeSome(9, [&] { return MakeOak(a_rDice.OneIn(8) ? k_Amber : a_rDice.Pick(k_aSummerLeaves), a_rDice, true); });
    const auto aFirs = MakeSome(4, [&] { return MakeFir(a_rDice); });
    const CKVector3 vClearing = GetValley(k_Village).At(-45, -1).m_vPoint; // lets the sun into the village
    for (u32 i = 0; i < 720; ++i)
    {
        const Place place = RollPlace(a_rDice, 13.0f, Land::k_fFineReach);
        const CKVector3& v = place.m_vPoint;
        const bool bFir = rLand.GetHeight(v) + a_rDice.Spread(3.0f) > 13.0f;
        const bool bWooded = GetSwell(v.x / 19.0f, v.z / 19.0f) > -0.12f && !IsWithinDistanceXZ(v, vClearing, 19.0f);
        const bool bAside = rLand.GetLeeway(v) < 2.0f && rLand.GetRoadDistance(v) > 6.0f;
        if (bWooded && bAside && rLand.GetNormal(v).y > 0.65f && a_rStage.IsFree(v, 3.0f))
            a_rStage.Put(bFir ? aFirs[i % aFirs.size()] : aOaks[i % aOaks.size()], place, a_rDice.Roll(0.7f, 1.15f));
    }
    for (u32 i = 0; i < 1950; ++i)
    {
        const Place place = RollPlace(a_rDice, Land::k_fFineReach, i % 2 ? 170.0f : 290.0f);
        const CKVector3& v = place.m_vPoint;
        if (GetSwell(v.x / 33.0f, v.z / 33.0f, 2) > 0.2f && rLand.GetHeight(v) > Land::k_fWaterLevel + 1.0f)
            a_rStage.Put(MakeFarTree(a_rDice), place, a_rDice.Roll(0.7f, 1.3f));
    }
}

// Bushes and boulders show where the walking ends. On a steep slope a boulder would seem to hang in the air.
void AddUndergrowth(Stage& a_rStage, Dice& a_rDice)
{
    constexpr f32 k_fSteep = 0.82f, k_fHollowWay = 34.0f;
    const auto aBushes = MakeSome(6, [&] { return MakeBush(a_rDice.Pick(k_aSummerLeaves), a_rDice, true); });
    for (u32 i = 0; i < 3200; ++i)
    {
        Dice dice(i); // what changes in one place moves nothing in the others
        const Place place = RollPlace(dice, 8.0f, Land::k_fFineReach - 8.0f);
        const f32 leeway = a_rStage.m_Land.GetLeeway(place.m_vPoint), size = dice.Roll(0.7f, 1.5f);
        const bool bOnBorder = leeway < 0.3f && leeway > -1.8f;
        if (!(bOnBorder || (leeway < 0.0f && dice.OneIn(22))) || !a_rStage.IsFree(place.m_vPoint, size * 1.1f))
            continue;
        const bool bBoulder = dice.OneIn(bOnBorder ? 4 : 2);
        Model boulder = bBoulder ? MakeBoulder(dice) : Model();
        if (IsWithinDistanceXZ(place.m_vPoint, GetClearing().m_vPoint, k_fHollowWay)) // drawn in one go with its crags
            boulder = GiveWay(std::move(boulder));
        const bool bRolls = a_rStage.m_Land.GetNormal(place.m_vPoint).y < k_fSteep;
        a_rStage.Put(bBoulder && !bRolls ? boulder : aBushes[i % aBushes.size()], place, size);
    }
}

// Wherever the border runs through open grass, low bushes close the gap: nobody runs against nothing.
void CloseBorder(Stage& a_rStage, Dice& a_rDice)
{
    constexpr f32 k_fStep = 0.5f, k_fGap = 1.05f, k_fFromRoad = 18.0f, k_fNear = 0.35f, k_fFar = 1.0f;
    for (f32 x = -Land::k_fFineReach; x < Land::k_fFineReach; x += k_fStep)
        for (f32 z = -Land::k_fFineReach; z < Land::k_fFineReach; z += k_fStep)
        {
            const CKVector3 v = {x + a_rDice.Spread(0.2f), 0, z + a_rDice.Spread(0.2f)};
            const f32 leeway = a_rStage.m_Land.GetLeeway(v);
            if (leeway > -k_fNear || leeway < -k_fFar || a_rStage.m_Land.GetRoadDistance(v) > k_fFromRoad ||
                !a_rStage.IsFree(v, k_fGap))
                continue;
            a_rStage.Put(MakeBush(a_rDice.Pick(k_aSummerLeaves), a_rDice), Place{v, a_rDice.Spread(180.0f)},
                         a_rDice.Roll(0.5f, 0.75f));
        }
}

// Thickest beside the road, where they are seen.
void AddFlowers(Stage& a_rStage)
{
    const Road& rRoad = GetRoad();
    constexpr f32 k_fGap = 0.08f;
    for (u32 i = 0; f32(i) * k_fGap < rRoad.GetLength(); ++i)
    {
        Dice dice(i);
        const f32 aside =
            std::copysign(Road::k_fHalfWidth + 0.1f + 13.0f * std::pow(dice.Roll(), 2.5f), dice.Spread(1.0f));
        const Place place = rRoad.Beside(f32(i) * k_fGap, aside).At(0, 0, dice.Spread(90.0f));
        const CKVector3& v = place.m_vPoint;
        if (!a_rStage.IsFree(v, 0.1f) || a_rStage.m_Land.GetNormal(v).y < 0.75f)
            continue;
        const f32 bed = GetSwell(v.x / 4.0f, v.z / 4.0f);
        const bool bBlooms = std::abs(bed) > 0.3f && dice.OneIn(2);
        const Finish finish = bBlooms ? Finish{bed > 0.0f ? Stuff::Daisies : Stuff::Poppies}
                                      : Finish{Stuff::Grass, a_rStage.m_Ground.GetMeadow(v)};
        a_rStage.Put(MakeTuft(finish, 0.75f, 0.5f), place, dice.Roll(0.7f, 1.3f));
    }
}
} // namespace

Place GetRopeBridge()
{
    return GetRoad().At(GetRoad().GetPass(k_Village) - 3.0f);
}

Place GetHide(u32 a_ui32Number)
{
    constexpr f32 k_afTurns[k_ui32Hides] = {-47.0f, 52.0f, -98.0f, 102.0f};
    return GetClearing().Around(k_afTurns[a_ui32Number], k_fClearingRadius + 0.4f);
}

void AddWilds(Workshop& a_rShop)
{
    Stage& rStage = a_rShop.m_Stage;
    // Each part has its own, so that a change of one leaves the others as they are.
    Dice gorge(14), hollowWay(3063262458u), avenue(4049819539u), woods(3385968048u), undergrowth(1307635599u),
        passes(3612675509u), feet(15), border(16);
    rStage.Put(MakeCastle(), Place(), 1.5f);
    AddGorge(rStage, gorge);
    const std::vector<Model> aCrags = AddHollowWay(rStage, hollowWay);
    AddAvenue(a_rShop, avenue);
    AddWoods(rStage, woods);
    AddUndergrowth(rStage, undergrowth);
    CloseBorder(rStage, border);
    AddFlowers(rStage);
    LeadIntoPasses(rStage, passes);
    CoverFeet(rStage, aCrags, feet);
}
