#include "sample/levels/hill/Hill.h"
#include "sample/props/Plants.h"

namespace
{
f32 GetFromMiddle(const CKVector3& a_vPoint)
{
    return std::max(std::abs(a_vPoint.x), std::abs(a_vPoint.z));
}

// Rocks and bushes below the castle, thickest where the walking ends. On the steep slope, rocks would look stuck on.
void AddSlopes(Stage& a_rStage, Dice& a_rDice)
{
    constexpr f32 k_fSteep = 0.8f;
    std::vector<Model> aBushes, aBoulders;
    while (aBushes.size() < 5)
    {
        aBushes.push_back(MakeBush(a_rDice.Pick(k_aSummerLeaves), a_rDice, true));
        aBoulders.push_back(MakeBoulder(a_rDice));
    }
    for (u32 i = 0; i < 1500; ++i)
    {
        const Place place = {{a_rDice.Spread(60.0f), 0, a_rDice.Spread(60.0f)}, a_rDice.Spread(180.0f)};
        const f32 leeway = a_rStage.m_Land.GetLeeway(place.m_vPoint), size = a_rDice.Roll(0.6f, 1.4f);
        const bool bInside = GetFromMiddle(place.m_vPoint) < Hill::k_fInner + Hill::k_fMargin;
        const bool bOnBorder = bInside && leeway < -0.2f && leeway > -2.0f;
        if ((bOnBorder || (leeway < -2.0f && a_rDice.OneIn(bInside ? 4 : 9))) &&
            a_rStage.IsFree(place.m_vPoint, size * 1.1f))
        {
            const bool bRock = a_rDice.OneIn(2) && (bOnBorder || !bInside);
            const bool bSteep = a_rStage.m_Land.GetNormal(place.m_vPoint).y < k_fSteep;
            a_rStage.Put((bRock && !bSteep ? aBoulders : aBushes)[i % aBushes.size()], place, size);
        }
    }
}

// Low down, so that they hide nothing of what lies beyond.
void AddWoods(Stage& a_rStage, Dice& a_rDice)
{
    constexpr f32 k_fFoot = 60.0f;
    const Land& rLand = a_rStage.m_Land;
    std::vector<Model> aOaks;
    while (aOaks.size() < 7)
        aOaks.push_back(MakeOak(a_rDice.OneIn(7) ? k_Amber : a_rDice.Pick(k_aSummerLeaves), a_rDice, true));
    for (u32 i = 0; i < 420; ++i)
    {
        const Place place = {{a_rDice.Spread(92.0f), 0, a_rDice.Spread(92.0f)}, a_rDice.Spread(180.0f)};
        const CKVector3& v = place.m_vPoint;
        if (GetFromMiddle(v) > k_fFoot && GetSwell(v.x / 17.0f, v.z / 17.0f) > 0.0f &&
            rLand.GetHeight(v) > Land::k_fWaterLevel + 0.8f && a_rStage.IsFree(v, 3.5f))
            a_rStage.Put(aOaks[i % aOaks.size()], place, a_rDice.Roll(0.6f, 0.95f));
    }
    for (u32 i = 0; i < 1300; ++i)
    {
        const Place place =
            Place{{}, a_rDice.Roll(0.0f, 360.0f)}.At(0, a_rDice.Roll(98.0f, 280.0f), a_rDice.Spread(180.0f));
        const CKVector3& v = place.m_vPoint;
        if (GetSwell(v.x / 33.0f, v.z / 33.0f, 2) > 0.15f && rLand.GetHeight(v) > Land::k_fWaterLevel + 1.0f)
            a_rStage.Put(MakeFarTree(a_rDice), place, a_rDice.Roll(0.7f, 1.3f));
    }
}

void AddFlowers(Stage& a_rStage, Dice& a_rDice)
{
    for (f32 along = 0.0f; along < GetHillWayLength() - 12.0f; along += 0.3f)
    {
        const f32 aside = std::copysign(1.7f + 5.0f * std::pow(a_rDice.Roll(), 1.7f), a_rDice.Spread(1.0f));
        const Place place = GetHillWay(along).At(aside, 0, a_rDice.Spread(90.0f));
        const CKVector3& v = place.m_vPoint;
        const bool bOnStraw = v.z > Hill::k_fPlanksZ - 2.5f && v.x < Hill::k_fGapFrom && v.x > Hill::k_fGapTo;
        if (bOnStraw || !a_rStage.IsFree(v, 0.1f) || a_rStage.m_Land.GetNormal(v).y < 0.75f)
            continue;
        const f32 bed = GetSwell(v.x / 4.0f, v.z / 4.0f);
        const bool bBlooms = std::abs(bed) > 0.3f && a_rDice.OneIn(2);
        const Finish finish = bBlooms ? Finish{bed > 0.0f ? Stuff::Daisies : Stuff::Lupins}
                                      : Finish{Stuff::Grass, a_rStage.m_Ground.GetMeadow(v)};
        a_rStage.Put(MakeTuft(finish, 0.75f, 0.5f), place, a_rDice.Roll(0.7f, 1.3f));
    }
}
} // namespace

void AddHillPlants(Workshop& a_rShop)
{
    Dice dice(105);
    AddSlopes(a_rShop.m_Stage, dice);
    AddWoods(a_rShop.m_Stage, dice);
    AddFlowers(a_rShop.m_Stage, dice);
}
