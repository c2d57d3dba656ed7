// The toll road around the hill: fences and lamps, and yards where things are kept.

#include "levelobjects/CKHkSavePoint.h"
#include "sample/levels/SaveLamp.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Buildings.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "script/speech/CKSekens.h"

#include <optional>

namespace
{
constexpr f32 k_fFence = Hill::k_fOuter - 0.6f;
// Where one can rest, along the way. On level ground, or the step is too high.
constexpr f32 k_fGateBench = 48.3f, k_fYardBench = 119.6f, k_fCornerBench = 226.0f;

// Along the outer edges. The gap's floor has its own.
void AddFences(Stage& a_rStage)
{
    constexpr f32 k_fSide = 1.2f;
    const std::vector<CKVector3> aavFences[] = {
        {{-k_fFence, 0, -Hill::k_fInner}, {-k_fFence, 0, -k_fFence}, {Hill::k_fCutFrom, 0, -k_fFence}},
        {{Hill::k_fCutTo, 0, -k_fFence},
         {k_fFence, 0, -k_fFence},
         {k_fFence, 0, k_fFence},
         {Hill::k_fGapFrom + k_fSide, 0, k_fFence}},
        {{Hill::k_fGapTo - k_fSide, 0, k_fFence},
         {-k_fFence, 0, k_fFence},
         {-k_fFence, 0, Hill::k_fCliff - 0.4f},
         {Hill::k_fRampFrom, 0, Hill::k_fCliff - 0.4f},
         {-Hill::k_fCourtSize, 0, Hill::k_fRampZ - Hill::k_fRampHalfWidth - 0.3f}},
    };
    for (const std::vector<CKVector3>& ravFence : aavFences)
        PutFence(a_rStage, ravFence);
}

// So near to each other that one shows the way to the next. Before a bench they stand on the other side, out of its
// view, and so they do where a bale has to pass, at the sheep's pen. Balls need all the room of their yard, and the
// chapel's mirrors are seen from each other.
void AddLamps(Stage& a_rStage)
{
    constexpr f32 k_fFirst = 21.1f, k_fGap = 13.0f, k_fAside = 2.5f, k_fBeforeBench = 4.0f, k_fPen = 86.0f,
                  k_fBallYard = 112.0f, k_fMirrors = 242.0f;
    for (f32 along = k_fFirst; along < GetHillWayLength() - 10.0f; along += k_fGap)
    {
        const f32 side = std::ranges::any_of(std::array{k_fGateBench, k_fYardBench, k_fCornerBench, k_fPen},
                                             [=](f32 a_fPlace) { return std::abs(along - a_fPlace) < k_fBeforeBench; })
                             ? -1.0f
                             : 1.0f;
        const Place post = GetHillWay(along).At(side * k_fAside, 0, side * -90.0f);
        const bool bOverGap = post.m_vPoint.z > 0.0f && post.m_vPoint.x < Hill::k_fGapFrom + 1.0f &&
                              post.m_vPoint.x > Hill::k_fGapTo - 1.0f;
        if (bOverGap || std::ranges::any_of(std::array{k_fBallYard, k_fMirrors},
                                            [=](f32 a_fPlace) { return std::abs(along - a_fPlace) < k_fBeforeBench; }))
            continue;
        PutLamp(a_rStage, post);
    }
}

// Hay on the lower one, barrels and crates before the shed of the upper one.
void AddYards(Stage& a_rStage, Dice& a_rDice)
{
    // Where two fight, one of them is often behind it.
    a_rStage.Put(
        GiveWay(MakeHouse(
            {.m_fWidth = 6.5f, .m_fDepth = 4.6f, .m_ui32Storeys = 1, .m_bGableInFront = false, .m_bFlowers = false},
            a_rDice)),
        Place{{40.0f, 0, 40.0f}, 225.0f});
    // Where they fight one stands at the fence, so nobody gets caught behind it; the last one behind the rock, where
    // the view would turn away from the road.
    for (const CKVector3& v : {CKVector3{36.0f, 0, -42.3f}, {30.2f, 0, -27.2f}, {-31.2f, 0, -41.3f}})
        a_rStage.Put(MakeHaystack(), Place{v, a_rDice.Spread(180.0f)}, a_rDice.Roll(0.85f, 1.1f));
    a_rStage.Put(MakeCart(), Place{{31.0f, 0, -15.9f}, 80.0f});
    for (const CKVector3& v : {CKVector3{-17.5f, 0, -30.4f}, {41.0f, 0, 33.0f}})
        a_rStage.Put(MakeCrates(), Place{v, a_rDice.Spread(40.0f)});
    for (const CKVector3& v : {CKVector3{8.5f, 0, -30.2f},
                               {9.6f, 0, -30.8f},
                               {40.9f, 0, 31.2f},
                               {-16.0f, 0, 30.4f},
                               {-17.2f, 0, 30.3f},
                               {-41.0f, 0, -11.0f}})
        a_rStage.Put(MakeBarrel(), Place{v});
}
} // namespace

void AddTerraces(Workshop& a_rShop)
{
    Stage& rStage = a_rShop.m_Stage;
    Dice dice(101);
    AddFences(rStage);
    AddLamps(rStage);
    AddYards(rStage, dice);
    a_rShop.m_Sounds.AddBird(rStage.m_Land.Drop(CKVector3{-31.0f, 0, 10.0f}) + k_vUpwards * 5.0f);
}

// Out of the toll gate, so that whoever rests there sees what rolls down the road before he steps out.
static void AddViewFromTollGate(Workshop& a_rShop)
{
    constexpr f32 k_fEyeHeight = 3.2f;
    constexpr CKVector3 k_vLow = {5.0f, 0, -Hill::k_fOuter}, k_vHigh = {12.6f, 12.0f, -37.6f}; // beside the road
    const Land& rLand = a_rShop.m_Stage.m_Land;
    AddStraightView(a_rShop, rLand.Drop(CKVector3{5.0f, 0, -34.2f}) + k_vUpwards * k_fEyeHeight,
                    rLand.Drop(CKVector3{15.0f, 0, -39.5f}), {k_vHigh, k_vLow});
}

void AddHillLamps(Workshop& a_rShop)
{
    constexpr f32 k_fAside = 4.4f, k_fNear = 2.6f, k_fEyeHeight = 4.4f, k_fEyeAside = 2.5f, k_fBehind = 8.6f;
    struct Lamp
    {
        f32 m_fAlong;
        SaveLampStart m_Start;
        bool m_bLooksAhead = false; // along the way on, where one comes round a corner
    };
    const Lamp aLamps[] = {
        {k_fGateBench, {"hill gate bench", 2, {u"Behind the toll gate", u"Derrière le péage"}}},
        {k_fYardBench, {"hill yard bench", 3, {u"Above the hay yard", u"Au-dessus de la cour à foin"}, 180.0f}},
        {k_fCornerBench, {"hill corner bench", 4, {u"High above the lake", u"Au-dessus du lac"}}, true},
    };
    const Land& rLand = a_rShop.m_Stage.m_Land;
    CKSekens& rWords = *a_rShop.m_rLevel.m_Speech.Add({{{k_Joss,
                                                         {u"A rest! If we are knocked out now,\\nwe begin here again.",
                                                          u"Une pause ! Si on nous met à terre,\\non repart d'ici."}}}},
                                                      {.m_szOnce = "first rest"});
    Scripts scripts(a_rShop.m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    for (const Lamp& rLamp : aLamps)
    {
        const Place way = GetHillWay(rLamp.m_fAlong), spot = way.At(k_fAside, 0, -90.0f);
        scripts.AddTrigger(rDomain)
            .When(AddSaveLamp(a_rShop, spot, rLamp.m_Start).m_GatherEvents)
            .Send(rWords, CKSekens::k_MessagePlay);
        if (!rLamp.m_bLooksAhead)
            continue;
        const auto at = [&](f32 a_fAhead) { return rLand.Drop(way.At(k_fEyeAside, a_fAhead).m_vPoint); };
        CKBox box;
        SetBoxFromCentre(box, rLand.Drop(spot.m_vPoint), {k_fNear, 5.0f, k_fNear});
        AddStraightView(a_rShop, at(-k_fBehind) + k_vUpwards * k_fEyeHeight, at(k_fBehind), box);
    }
    CallFriendsToLamps(a_rShop);
    AddViewFromTollGate(a_rShop);
}
