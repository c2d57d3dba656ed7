// The first ramp of the toll road: barrels roll down it in two tracks, along a lane with bays to step aside.

#include "authoring/Guides.h"
#include "authoring/Scripts.h"
#include "levelobjects/CKHkRollingBarrel.h"
#include "levelobjects/CKRollingBarrelPool.h"
#include "levelobjects/guides/CKHkTrackerManager.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Layout.h"
#include "sample/props/Ledges.h"
#include "sample/props/RollingBarrels.h"
#include "sample/props/Ruins.h"
#include "script/speech/CKSekens.h"

namespace
{
constexpr f32 k_fFoot = 13.0f, k_fTop = 27.0f;         // x of the lane
constexpr f32 k_fLaneIn = -32.3f, k_fLaneOut = -37.6f; // z of its fences
constexpr f32 k_fBay = 1.9f, k_fBayWidth = 3.0f;
constexpr f32 k_afBays[] = {15.5f, 20.5f, 24.5f}; // x where they begin: two path cells lie between the fences

void PutLane(Stage& a_rStage)
{
    std::vector<CKVector3> avOuter = {{k_fFoot, 0, k_fLaneOut}};
    for (const f32 x : k_afBays)
        for (const auto& [along, out] :
             {std::pair(0.0f, 0.0f), {0.0f, k_fBay}, {k_fBayWidth, k_fBay}, {k_fBayWidth, 0.0f}})
            avOuter.push_back({x + along, 0, k_fLaneOut - out});
    PutFence(a_rStage, avOuter);
    const CKVector3 avInner[] = {{k_fFoot + 4.0f, 0, k_fLaneIn}, {k_fTop, 0, k_fLaneIn}};
    PutFence(a_rStage, avInner);
}

// Straw behind a striped sill: here it is safe. On the plain one across the lane's foot barrels burst.
void PutSills(Stage& a_rStage)
{
    constexpr f32 k_fAlong = 0.5f * k_fBayWidth, k_fOut = k_fLaneOut - 0.5f * k_fBay, k_fSunk = 0.02f;
    Model sills;
    const auto getEnd = [&](f32 a_fX, f32 a_fZ) {
        return a_rStage.m_Land.Drop(CKVector3{a_fX, 0, a_fZ}) - k_vUpwards * k_fSunk;
    };
    sills.AddBeam(k_Timber, getEnd(k_fFoot, k_fLaneOut), getEnd(k_fFoot, k_fLaneIn), 0.13f);
    for (const f32 x : k_afBays)
    {
        AddStripes(sills, getEnd(x, k_fLaneOut), getEnd(x + k_fBayWidth, k_fLaneOut));
        a_rStage.m_Ground.AddPatch({.m_Place = {{x + k_fAlong, 0, k_fOut}},
                                    .m_vSize = {k_fBayWidth, k_fBay},
                                    .m_Tint = Rgb(0xE8D088),
                                    .m_fRounding = 0.3f});
    }
    a_rStage.Put(std::move(sills));
}

// Beside the lane, so that nobody walks up behind its fences. Whoever waits in a bay has one behind him.
void PutWalls(Stage& a_rStage)
{
    constexpr f32 k_fWall = 3.2f;
    Dice dice(133);
    for (const auto& [x, from, to] :
         {std::tuple(k_fFoot, k_fLaneOut, 0.4f - Hill::k_fOuter), {k_fFoot + 4.0f, k_fLaneIn, 0.5f - Hill::k_fInner}})
        a_rStage.Put(GiveWay(MakeRampart(a_rStage.m_Land.Drop(CKVector3{x, 0, from}),
                                         a_rStage.m_Land.Drop(CKVector3{x, 0, to}), k_fWall, dice)));
}

// While somebody is on his way, his friends wait in the bays beside him, so far in that there is room before them.
CKHkTrackerManager& LetFriendsWait(Workshop& a_rShop)
{
    constexpr f32 k_fFromFence = 0.8f, k_fUpTheLane = 45.0f;
    TrackedZone zone = {.m_Box = {{k_fTop, 14.0f, k_fLaneIn}, {k_fFoot, 0, k_fLaneOut - k_fBay}}};
    for (const f32 bay : k_afBays)
        zone.m_aPlaces.push_back(a_rShop.m_Stage.m_Land.Drop(
            Place{{bay + 0.5f * k_fBayWidth, 0, k_fLaneOut - k_fBay + k_fFromFence}, k_fUpTheLane}));
    CKHkTrackerManager& rWaiting = AddTracker(a_rShop.m_rLevel, zone, {});
    for (CKTrackerSituation& rSituation : rWaiting.m_aSituations)
        rSituation.m_aRules = {{.m_ui32Kind = CKTrackerRule::k_FromPlayer}};
    return rWaiting;
}

// From the chute straight down the lane to its foot: whoever steps aside there isn't followed.
std::vector<CKVector3> FindTrack(const Land& a_rLand, const CKVector3& a_vChute, f32 a_fZ)
{
    constexpr f32 k_fDrop = 1.0f, k_fBack = 1.4f, k_fStep = 2.0f, k_fToSill = 0.5f;
    std::vector<CKVector3> avTrack = {a_rLand.Drop(a_vChute + CKVector3{k_fBack, 0, 0}) + k_vUpwards * k_fDrop,
                                      a_rLand.Drop(a_vChute)};
    for (f32 x = k_fTop - k_fStep; x > k_fFoot + 2.0f; x -= k_fStep)
        avTrack.push_back(a_rLand.Drop(CKVector3{x, 0, a_fZ}));
    avTrack.push_back(a_rLand.Drop(CKVector3{k_fFoot + k_fToSill, 0, a_fZ}));
    return avTrack;
}
} // namespace

std::vector<CKVector3> GetBarrelBays(const Land& a_rLand)
{
    std::vector<CKVector3> avPlaces;
    for (const f32 x : {16.3f, 17.0f, 17.7f, 21.5f, 22.5f, 25.3f, 26.0f, 26.7f})
        avPlaces.push_back(a_rLand.Drop(CKVector3{x, 0, k_fLaneOut - 0.5f * k_fBay}));
    return avPlaces;
}

BarrelRamp AddBarrelRamp(Workshop& a_rShop, CKTriggerDomain& a_rWhile)
{
    constexpr f32 k_fPeriod = 6.0f; // who has been hit gets up before the next one comes
    Stage& rStage = a_rShop.m_Stage;
    PutLane(rStage);
    PutSills(rStage);
    PutWalls(rStage);

    Scripts scripts(a_rShop.m_rLevel);
    const auto addZone = [&](f32 a_fFrom, f32 a_fTo) -> CKDetectorEvent& {
        return scripts.AddZone(CKBox{{a_fTo, 14.0f, -Hill::k_fInner}, {a_fFrom, 0, -Hill::k_fOuter}});
    };
    CKDetectorEvent& rRamp = addZone(3.0f, k_fTop + 2.0f);
    // Below the lane: whoever fights at its top has them behind him.
    AddHillHint(a_rShop, a_rWhile, addZone(3.0f, k_fFoot).m_EnteredEvents,
                {k_Pell,
                 {u"Barrels! Let them pass: step aside\\non the left, into the gaps in the fence.",
                  u"Des tonneaux ! Laissons-les passer :\\nà gauche, dans les creux de la clôture."}},
                40.0f);
    CKRollingBarrelPool& rBarrels = AddRollingBarrels(a_rShop, 6);
    // The chutes stand beside the road: friends need two metres to get past.
    constexpr f32 k_fChutes = k_fTop + 1.6f;
    // The first one comes down the road itself, towards whoever just runs on.
    std::vector<CKHkRollingBarrel*> apTracks;
    const std::tuple<f32, f32, std::vector<f32>> aTracks[] = {{-32.6f, -33.9f, {3.4f}}, {-34.2f, -35.9f, {0.4f}}};
    for (const auto& [chute, z, afTimes] : aTracks)
    {
        const CKVector3 vChute = {k_fChutes, 0, chute};
        rStage.Put(MakeBarrelChute(), Place{vChute, -90.0f});
        CKHkRollingBarrel& rTrack =
            AddBarrelTrack(a_rShop.m_rLevel, rBarrels, FindTrack(rStage.m_Land, vChute, z), afTimes, k_fPeriod);
        apTracks.push_back(&rTrack);
        rTrack.m_fMaxSpeed = 5.0f;
        scripts.AddTrigger(a_rWhile).When(rRamp.m_EnteredEvents).Send(rTrack, CKHkRollingBarrel::k_MsgStartLaunching);
        // Of two, one may still wait in a bay when the other one is up.
        scripts.AddTrigger(a_rWhile).When(rRamp.m_ExitedEvents).Send(rTrack, CKHkRollingBarrel::k_MsgStopLaunching);
    }
    return {LetFriendsWait(a_rShop), rRamp, apTracks};
}
