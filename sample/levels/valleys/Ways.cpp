// Where the road and its turnings lead, told to the view.

#include "authoring/Cameras.h"
#include "authoring/Curves.h"
#include "camera/CKCameraTaskWay.h"
#include "game/progress/CKQ4GameModule.h"
#include "render/CKSpline4.h"
#include "sample/levels/hill/HillSignposts.h"
#include "sample/levels/valleys/Mill.h"
#include "sample/levels/valleys/StageWagon.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Valleys.h"

#include <span>

static CKCameraTaskWay& AddWayTo(CKGameModule& a_rTask, SampleLevel& a_rLevel, std::span<const CKVector3> a_avPoints,
                                 f32 a_fHalfWidth = 2.0f)
{
    CKSpline4 curve;
    MakeCurveThrough(curve, a_avPoints);
    CKCameraTaskWay& rWay = *AddCameraTaskWay(a_rLevel, curve, a_fHalfWidth);
    rWay.m_pTask = &a_rTask;
    return rWay;
}

// Up to the second one of these metres, without it.
static void FollowRoad(std::vector<Place>& a_raWay, f32 a_fFrom, f32 a_fTo)
{
    constexpr f32 k_fGap = 6.0f;
    for (f32 metre = a_fFrom; metre < a_fTo - 0.5f * k_fGap; metre += k_fGap)
        a_raWay.push_back(GetRoad().At(metre));
}

// To each piece of the hammer in its turn: whoever only runs ahead would pass by the first two, and turn back after the
// second one.
static void AddWaysToPieces(SampleLevel& a_rLevel)
{
    const Road& rRoad = GetRoad();
    const Place yard = GetMillYard(), straw = GetMill().At(-7.3f, 9), gully = Gully::GetPlace();
    const f32 mill = rRoad.FindAlong(k_Fields, 0), gorge = rRoad.Find(gully.m_vPoint).m_fAlong;
    std::vector<Place> aWays[] = {
        {rRoad.At(mill - 5), rRoad.At(mill), yard.At(-15, -6.5f), yard.At(-11.5f, -2), yard.At(-8, 0), yard},
        {straw, yard.At(-8, 0), yard.At(-2.5f, -3), yard.At(5.5f, -8), yard.At(8, -11), rRoad.At(gorge - 11),
         gully.At(-4.5f, 1.5f), gully.At(-2, 6.5f), gully.At(-1.5f, 15)},
        {gully.At(0, 14), gully.At(0, 6)}};
    FollowRoad(aWays[2], gorge + 2, rRoad.FindAlong(k_Lakeside, 30.0f)); // the stage
    constexpr f32 k_afHalfWidths[] = {2.0f, 2.0f, 4.0f}; // also of those who come out along the gully's walls
    CKGameModule* pBefore = nullptr;
    for (u32 i = 0; i < std::size(aWays); ++i)
    {
        std::vector<CKVector3> avPoints;
        for (const Place& rPlace : aWays[i])
            avPoints.push_back(rPlace.m_vPoint);
        CKCameraTaskWay& rWay =
            AddWayTo(GetStoryTask(a_rLevel, StoryTask(k_HammerHead + i)), a_rLevel, avPoints, k_afHalfWidths[i]);
        if (pBefore)
            rWay.m_apTasksBefore = {pBefore};
        pBefore = rWay.m_pTask;
    }
}

// From the stage by the lake, for whoever has fetched the ribbon first: the road would lead him on to the village.
static void AddWaysBackFromLake(SampleLevel& a_rLevel)
{
    constexpr f32 k_fGap = 6.0f;
    const Road& rRoad = GetRoad();
    const Place yard = GetMillYard(), gully = Gully::GetPlace();
    const f32 gorge = rRoad.Find(gully.m_vPoint).m_fAlong;
    const auto addWay = [&](StoryTask a_eTask, f32 a_fTurning, std::initializer_list<Place> a_aEnd)
    {
        std::vector<CKVector3> avPoints = {GetLakeStage().At(0, 5.3f).m_vPoint,
                                           rRoad.Beside(rRoad.FindAlong(k_Lakeside, 15.0f), 1.3f).m_vPoint};
        for (f32 metre = rRoad.FindAlong(k_Lakeside, 9.0f); metre > a_fTurning + 0.5f * k_fGap; metre -= k_fGap)
            avPoints.push_back(rRoad.At(metre).m_vPoint);
        for (const Place& rPlace : a_aEnd)
            avPoints.push_back(rPlace.m_vPoint);
        CKCameraTaskWay& rWay = AddWayTo(GetStoryTask(a_rLevel, a_eTask), a_rLevel, avPoints);
        rWay.m_apTasksBefore = {&GetStoryTask(a_rLevel, k_HammerRibbon)};
        if (a_eTask == k_HammerShaft)
            rWay.m_apTasksBefore.push_back(&GetStoryTask(a_rLevel, k_HammerHead));
    };
    addWay(k_HammerHead, gorge - 11.0f, {yard.At(8, -11), yard.At(5.5f, -8), yard.At(-2.5f, -3), yard});
    addWay(k_HammerShaft, gorge + 4.0f, {gully.At(4.0f, 1.5f), gully.At(-1, 6.5f), gully.At(-1.5f, 15)});
}

// On that side of the fountain from where one sees the tower all the while. Whoever keeps to the houses on the other
// side is led round it, and not on into the lane. The last way begins before the stage by the lake.
static void AddWaysToBell(SampleLevel& a_rLevel)
{
    const Road& rRoad = GetRoad();
    const Place square = GetSquare(), door = GetBellTower().At(0, 3.5f);
    const auto along = [&](f32 a_fX) { return rRoad.At(rRoad.FindAlong(k_Village, a_fX)); };
    std::vector<Place> aWays[] = {
        {along(-22.0f), along(-16.0f), along(-10.0f), square.Around(-90, 5.0f), square.Around(-35, 5.0f),
         square.Around(15, 5.0f), door},
        {along(-7.0f), along(-3.0f), square.Around(165, 4.2f), square.Around(120, 4.2f), square.Around(75, 4.2f), door},
        {GetLakeStage().At(0, 5.3f), rRoad.Beside(rRoad.FindAlong(k_Lakeside, 25.0f), 1.3f)}};
    const f32 village = rRoad.GetLength() + rRoad.FindAlong(k_Village, -22.0f);
    FollowRoad(aWays[2], rRoad.FindAlong(k_Lakeside, 30.0f), village);
    aWays[2].insert(aWays[2].end(), aWays[0].begin(), aWays[0].end());
    for (const std::vector<Place>& raWay : aWays)
    {
        std::vector<CKVector3> avPoints;
        for (const Place& rPlace : raWay)
            avPoints.push_back(rPlace.m_vPoint);
        CKCameraTaskWay& rWay = AddWayTo(GetStoryTask(a_rLevel, k_EveningBell), a_rLevel, avPoints);
        for (const StoryTask ePiece : {k_HammerHead, k_HammerShaft, k_HammerRibbon})
            rWay.m_apTasksBefore.push_back(&GetStoryTask(a_rLevel, ePiece));
    }
}

// From either side, to the plate below the lantern.
static void AddWaysToHill(SampleLevel& a_rLevel)
{
    const Road& rRoad = GetRoad();
    const Place plate = GetPlateToHill();
    const f32 here = rRoad.Find(plate.m_vPoint).m_fAlong;
    for (const f32 side : {-1.0f, 1.0f})
    {
        const CKVector3 avPoints[] = {rRoad.At(here + side * 12).m_vPoint, rRoad.At(here + side * 7).m_vPoint,
                                      rRoad.Beside(here + side * 3, -2.0f).m_vPoint, plate.m_vPoint};
        AddWayTo(GetWayToHill(a_rLevel), a_rLevel, avPoints);
    }
}

void AddWays(Workshop& a_rShop)
{
    CKSpline4 road;
    MakeCurve(road, GetRoad().m_avControlPoints, 1024);
    AddCameraWay(a_rShop.m_rLevel, road, 3.0f, true);

    const Place mill = GetMill(), yard = GetMillYard(), gully = Gully::GetPlace(), tower = GetBellTower();
    const CKVector3 vTurning = GetRoad().At(GetRoad().FindAlong(k_Fields, 8)).m_vPoint;
    const std::vector<CKVector3> aavTurnings[] = {
        {vTurning, mill.At(0, 9).m_vPoint, GetGranaryGate().At(0, 3).m_vPoint},
        {vTurning, mill.At(-0.6f, 14).m_vPoint, yard.At(-0.5f * k_fMillYardSize, 0).m_vPoint, yard.m_vPoint},
        {gully.m_vPoint, gully.At(0, Gully::k_fHollow).m_vPoint, gully.At(0, Gully::k_fEnd).m_vPoint},
        {GetSquare().At(0, -5.5f).m_vPoint, tower.At(0, 2).m_vPoint}};
    for (const std::vector<CKVector3>& ravTurning : aavTurnings)
    {
        CKSpline4 turning;
        MakeCurveThrough(turning, ravTurning);
        AddCameraWay(a_rShop.m_rLevel, turning, 2.0f);
    }
    AddWaysToPieces(a_rShop.m_rLevel);
    AddWaysBackFromLake(a_rShop.m_rLevel);
    AddWaysToBell(a_rShop.m_rLevel);
    AddWaysToHill(a_rShop.m_rLevel);
}
