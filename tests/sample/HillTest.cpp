// The castle hill: what its views cost, the ways there and back, and friends who cross the bridge.

#include "sample/levels/hill/Hill.h"
#include "camera/CKCamera.h"
#include "camera/CKSrvCamera.h"
#include "core/CKMessage.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkEnemyBase.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKLocText.h"
#include "game/progress/CKQ4GameState.h"
#include "game/progress/CKQ4Player.h"
#include "levelobjects/CKHkRollingBarrel.h"
#include "levelobjects/CKHkSavePoint.h"
#include "levelobjects/CKHkTelepher.h"
#include "levelobjects/CKHkTelepherTowed.h"
#include "mechanisms/CKHkButterflyBridge.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "mechanisms/CKHkLightReceptacle.h"
#include "platform/gfx/Camera.h"
#include "render/CGeometry.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CViewManager.h"
#include "sample/levels/hill/HillSignposts.h"
#include "sample/levels/valleys/ValleyLand.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"
#include "showcase/CShowLantern.h"
#include "tests/sample/ViewCost.h"
#include "tests/support/Speaking.h"
#include "world/CKSrvBeacon.h"

#include <csignal>
#include <sys/resource.h>

namespace
{
constexpr i32 k_i32Valleys = 1, k_i32Hill = 10;

class Hilltop : public ViewCostBase
{
protected:
    Hilltop() : ViewCostBase("HillTest", k_i32Hill, GetLieOfHill) {}

    static void PutLeader(const CKVector3& a_vPoint, const CKVector3& a_vWay = {0, 0, 1})
    {
        CKQ4GameManager::Get()->GetHeroGroup()->GetHero(0)->PlaceAt(a_vPoint, a_vWay);
    }
    template <class T>
    static T& Get()
    {
        return static_cast<T&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level).front());
    }
    static i64 CountShutDoors()
    {
        return std::ranges::count_if(
            Pages().m_pLoadingManager->GetObjectsOfFile(CKHkDoor::k_FullClassId, CKLevelFile::Level),
            [](const CKBaseObject* a_pDoor) { return static_cast<const CKHkDoor*>(a_pDoor)->IsClosed(); });
    }
    static CKGameModule& GetTask(std::string_view a_sName)
    {
        const auto& rapLevels = CKQ4GameManager::Get()->m_pGameStructure->m_Levels;
        const CKGameLevel& rHill = **std::ranges::find(rapLevels, k_i32Hill, &CKGameLevel::m_i32LevelNumber);
        return **std::ranges::find(rHill.m_Modules, a_sName, &CKGameModule::m_sName);
    }
    // The first one in the heroes' level; answers whether that had been done before.
    static bool TakePenny()
    {
        CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
        std::optional<CKBeaconRef> first;
        for (const u32 sector : {u32(std::max(Pages().m_pLevel->m_i32CurrentSector.load(), 0)), 0u})
            rBeacons.ForBeaconsInSector(CKQ4GameManager::k_Coin, sector,
                                        [&](const CKBeaconRef& a_rPenny) { first = first.value_or(a_rPenny); });
        const bool bTaken = rBeacons.GetState(first.value()) & 1;
        rBeacons.SetState(*first, 1);
        return bTaken;
    }
    // Answers the level where that leads.
    i32 StepOn(const Place& a_rPlate, const Land& a_rLand, i32 a_i32Target)
    {
        Pages().m_pManager2d->m_pMessageBox = &m_Box; // a level brings its own
        PutLeader(a_rLand.Drop(a_rPlate.At(0, 2.5f)).m_vPoint);
        Wait(4);
        PutLeader(a_rLand.Drop(a_rPlate).m_vPoint);
        for (u32 i = 0; i < 200 && CKQ4GameManager::Get()->GetCurrentLevelNumber() != a_i32Target; ++i)
            Wait(1);
        Wait(16);
        return CKQ4GameManager::Get()->GetCurrentLevelNumber();
    }
};
} // namespace

// With all that stands ready on it.
TEST_F(Hilltop, IsCheapInAllDirections)
{
    constexpr u32 k_ui32MostDraws = 300, k_ui32MostTriangles = 132'000; // most of it by the chapel
    StopScripts();
    for (f32 along = 4.0f; along < GetHillWayLength(); along += 16.0f)
        for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
            ExpectCheap(GetHillWay(along).At(0, 0, turn), k_ui32MostDraws, k_ui32MostTriangles);
}

TEST_F(Hilltop, JossLightsTheFootOfASlopeToo)
{
    constexpr f32 k_fFootOfRamp = 49.0f, k_fBrighter = 1.15f;
    StopScripts();
    const Place foot = GetHillWay(k_fFootOfRamp);
    Look(foot);
    const gfx::Image lit = m_Engine->GetPicture();
    Get<CShowLantern>().m_pBearer = nullptr;
    m_Engine->StepFrame();
    const gfx::Image unlit = m_Engine->GetPicture();
    const CKMatrix view = Pages().m_pViewManager->m_pMainCamera->GetView();
    u32 ui32Lit = 0, ui32Unlit = 0;
    for (f32 x = -1.2f; x <= 1.2f; x += 0.4f)
        for (const f32 z : {1.4f, 1.8f}) // up the slope
        {
            const CKVector3 vSeen = TransformPoint(view, m_Land.Drop(foot.At(x, z)).m_vPoint);
            const i32 column = i32(vSeen.x / vSeen.z * f32(lit.m_i32Width));
            const i32 row = i32(vSeen.y / vSeen.z * f32(lit.m_i32Height));
            ui32Lit += lit.At(column, row).r;
            ui32Unlit += unlit.At(column, row).r;
        }
    EXPECT_GT(f32(ui32Lit), k_fBrighter * f32(ui32Unlit));
}

TEST_F(Hilltop, ThreeWonTrialsOpenTheWayThere)
{
    const Land valleys(GetLieOfValleys);
    constexpr u32 k_ui32Words = 200; // frames, until they speak of it
    bool bBack = false;
    for (const auto& [ui16Won, i32Level, sWords] :
         {std::tuple{0b111, k_i32Hill, u"To the castle hill"}, {0b11, k_i32Valleys, u"Two trials are won"}})
    {
        CKQ4GameManager::Get()->GetCurrentPlayer()->m_ui16EventsDone = u16(ui16Won);
        EXPECT_EQ(TakePenny(), bBack);
        EXPECT_EQ(StepOn(GetPlateHome(), m_Land, k_i32Valleys), k_i32Valleys);
        EXPECT_EQ(TakePenny(), std::exchange(bBack, true)) << "what was picked up stays picked up";
        for (u32 i = 0; i < k_ui32Words && !Pages().m_pSrvSekensor->GetSpeaking(); ++i)
            Wait(1);
        EXPECT_TRUE(IsSaid(sWords));
        EXPECT_EQ(StepOn(GetPlateToHill(), valleys, k_i32Hill), i32Level);
    }
}

TEST_F(Hilltop, WhoeverHasBegunThereGetsBackUpAndNobodyLeavesWhoRunsAcrossTheRing)
{
    const auto& rapStates = CKQ4GameManager::Get()->m_pGameStructure->m_GameStates;
    const auto chapter =
        std::ranges::find_if(rapStates, [](const CKGameState* a_pState)
                             { return a_pState->m_pSpawnPoint && a_pState->m_pSpawnPoint->m_sName == "castle hill"; });
    ASSERT_NE(chapter, rapStates.end());
    static_cast<const CKQ4GameState&>(**chapter).MergeProgressIntoProfile();
    PutLeader(m_Land.Drop(GetPlateHome()).m_vPoint);
    Wait(16);
    PutLeader(m_Land.Drop(GetPlateHome().At(0, 4.0f)).m_vPoint);
    Wait(48);
    EXPECT_EQ(CKQ4GameManager::Get()->GetCurrentLevelNumber(), k_i32Hill);
    EXPECT_EQ(StepOn(GetPlateHome(), m_Land, k_i32Valleys), k_i32Valleys);
    EXPECT_EQ(StepOn(GetPlateToHill(), Land(GetLieOfValleys), k_i32Hill), k_i32Hill);
}

TEST_F(Hilltop, TheLastTrialWaitsForTheBeacon)
{
    constexpr i32 k_i32Ride = 11;
    EXPECT_EQ(StepOn(GetPlateToRide(), m_Land, k_i32Hill), k_i32Hill);
    GetTask("castle hill").SetDone(true);
    EXPECT_EQ(StepOn(GetPlateToRide(), m_Land, k_i32Ride), k_i32Ride);
}

TEST_F(Hilltop, OnceTheCourtIsWonJossRidesUpAndLightsTheBeacon)
{
    constexpr f32 k_fRoof = Hill::k_fCourt + 10.0f;
    const auto& rBasket = Get<CKHkTelepher>();
    CKVector3 vStation;
    rBasket.m_pBoardingPoint->GetWorldPosition(vStation);
    const CKHeroAccess& rJoss = *CKQ4GameManager::Get()->GetHeroGroup()->GetHero(0);
    EXPECT_TRUE(rBasket.IsDoing(CKHkTelepher::k_Nothing));
    SendMessage(GetTask("castle hill court"), CKGameModule::k_SetDone, true);
    Wait(8);
    PutLeader(vStation);
    for (u32 i = 0; i < 400 && (rJoss.GetOwner() || rJoss.GetPosition().y < k_fRoof); ++i)
        Wait(1);
    ASSERT_GT(rJoss.GetPosition().y, k_fRoof);
    Wait(16);
    TapKey(platform::Key::F);
    for (u32 i = 0; i < 400 && !GetTask("castle hill").IsDone(); ++i)
        Wait(1);
    EXPECT_TRUE(GetTask("castle hill").IsDone());
    EXPECT_LT(rJoss.GetPosition().y, k_fRoof);
    EXPECT_FALSE(rJoss.GetOwner());
}

TEST_F(Hilltop, FriendsCrossTheBridge)
{
    constexpr f32 k_fBefore = 181.0f, k_fBehind = 203.0f, k_fNear = 7.0f, k_fLongestStep = 1.5f;
    PutHeroes(GetHillWay(k_fBefore));
    SendMessage(*Pages().m_pLoadingManager->GetObjectsOfFile(CKHkButterflyBridge::k_FullClassId, CKLevelFile::Level)[0],
                CKHkBridgeBase::k_MsgExtend);
    Wait(400);
    PutLeader(m_Land.Drop(GetHillWay(k_fBehind)).m_vPoint);
    const CKHeroAccess& rFriend = *CKQ4GameManager::Get()->GetHeroGroup()->GetHero(1);
    CKVector3 vBefore = rFriend.GetPosition();
    const CKVector3 vGoal = m_Land.Drop(GetHillWay(k_fBehind)).m_vPoint;
    for (u32 i = 0; i < 300 && DistanceXZ(vBefore, vGoal) > k_fNear; ++i)
    {
        Wait(1);
        const CKVector3 vNow = rFriend.GetPosition();
        ASSERT_LT(DistanceVector3(vBefore, vNow), k_fLongestStep) << "carried after him from " << vBefore.x;
        ASSERT_GT(vNow.y, Hill::k_fChapel - 1.5f) << "fallen at " << vNow.x << ", " << vNow.z;
        vBefore = vNow;
    }
    EXPECT_LE(DistanceXZ(vBefore, vGoal), k_fNear);
}

// Nothing else stands in its pen.
TEST_F(Hilltop, TheSheepIsDrivenOntoThePlateThatOpensTheHutch)
{
    const i64 i64Shut = CountShutDoors();
    for (const CKVector3& vFrom : {CKVector3{41.4f, Hill::k_fYards, -23.3f}, {42.6f, Hill::k_fYards, -25.4f}})
    {
        PutLeader(vFrom);
        Wait(150);
    }
    EXPECT_EQ(CountShutDoors(), i64Shut - 1);
}

TEST_F(Hilltop, WhoeverIsKnockedOutBeginsWhereHeHasLastComeBy)
{
    for (const auto& [along, szStart] : {std::pair(126.0f, "hill store"), {257.0f, "hill court"}})
    {
        PutLeader(m_Land.Drop(GetHillWay(along - 5.0f)).m_vPoint);
        Wait(4);
        PutLeader(m_Land.Drop(GetHillWay(along)).m_vPoint);
        Wait(4);
        EXPECT_EQ(CKQ4GameManager::Get()->GetCurrentSpawnPoint()->m_sName, szStart);
    }
    CKQ4GameManager::Get()->RestartLevel();
    Wait(8);
    EXPECT_LT(
        DistanceXZ(CKQ4GameManager::Get()->GetHeroGroup()->GetHero(0)->GetPosition(), GetHillWay(257.0f).m_vPoint),
        1.0f);
}

// They stand round their fire, and the net beyond is gone for good when they are beaten.
TEST_F(Hilltop, AFightIsWonOnceForAll)
{
    constexpr f32 k_fBeforeCamp = 66.0f;
    const CKGameModule& rCamp = GetTask("castle hill camp");
    PutLeader(m_Land.Drop(GetHillWay(k_fBeforeCamp)).m_vPoint);
    Wait(16);
    const auto getEnemies = [] { return CKGrpQ4Enemy::Get()->GetActiveEnemies(); };
    EXPECT_EQ(getEnemies().size(), 3u);
    EXPECT_FALSE(CKGrpQ4Enemy::Get()->IsZoneAlert()) << "nobody has seen him yet";
    PutLeader(m_Land.Drop(GetHillWay(k_fBeforeCamp + 6.0f)).m_vPoint);
    for (u32 i = 0; i < 400 && !rCamp.IsDone(); ++i)
    {
        Wait(1);
        for (CKHkEnemyBase* pEnemy : getEnemies())
            pEnemy->m_ui32Flags |= CKHkEnemyBase::k_Released | CKHkEnemyBase::k_OutOfPlay;
    }
    EXPECT_TRUE(rCamp.IsDone());
    CKQ4GameManager::Get()->RestartLevel();
    Wait(16);
    PutLeader(m_Land.Drop(GetHillWay(k_fBeforeCamp)).m_vPoint);
    Wait(16);
    EXPECT_TRUE(getEnemies().empty());
}

// Wherever he stands when it is won, and whichever way he looks.
TEST_F(Hilltop, AfterTheFightAtTheFireAheadLeadsOnUpTheRoad)
{
    constexpr f32 k_fBeforeFire = 72.0f, k_fGateway = 85.0f;              // to which he comes, or to the wall beside it
    constexpr u32 k_ui32Longest = 400, k_ui32Glance = 64, k_ui32Way = 80; // frames
    CKGameModule& rCamp = GetTask("castle hill camp");
    CKHeroAccess& rLeader = *CKQ4GameManager::Get()->GetHeroGroup()->GetHero(0);
    for (const CKVector3& v : {CKVector3{41.0f, 0, -41.0f}, {30.0f, 0, -40.0f}, {31.0f, 0, -31.0f}})
    {
        rCamp.SetDone(false);
        CKQ4GameManager::Get()->RestartLevel();
        Wait(8);
        PutLeader(m_Land.Drop(GetHillWay(k_fBeforeFire)).m_vPoint);
        Wait(8);
        for (u32 i = 0; i < k_ui32Longest && !rCamp.IsDone(); ++i)
        {
            rLeader.PlaceAt(m_Land.Drop(Place{v}).m_vPoint, {1, 0, 0});
            for (CKHkEnemyBase* pEnemy : CKGrpQ4Enemy::Get()->GetActiveEnemies())
                pEnemy->m_ui32Flags |= CKHkEnemyBase::k_Released | CKHkEnemyBase::k_OutOfPlay;
            Wait(1);
        }
        Wait(k_ui32Glance);
        PressKey(platform::Key::W);
        Wait(k_ui32Way);
        ReleaseKey(platform::Key::W);
        EXPECT_GT(rLeader.GetPosition().z, GetHillWay(k_fGateway).m_vPoint.z) << v.x << ", " << v.z;
    }
}

TEST_F(Hilltop, WhoeverHasBeenShownTheBasketStillSeesItThoughHeFacesAway)
{
    constexpr CKVector3 k_vBehindGateway = {21.0f, 0, 36.0f}, k_vBack = {1, 0, 0};
    constexpr u32 k_ui32Glance = 96; // frames
    SendMessage(GetTask("castle hill store"), CKGameModule::k_SetDone, true);
    PutLeader(m_Land.Drop(k_vBehindGateway), k_vBack);
    Wait(k_ui32Glance);
    const CKVector3 vBasket = Get<CKHkTelepherTowed>().m_pNode->GetWorldPosition();
    EXPECT_EQ(Pages().m_pSrvCamera->TestSphereInFrustum({vBasket, 0.5f}), CKSrvCamera::k_Inside);
}

TEST_F(Hilltop, WhoeverHasBeenInTheHayYardIsNoLongerToldTheWay)
{
    constexpr f32 k_fFire = 76.0f, k_fYard = 95.0f;
    constexpr u32 k_ui32Words = 40; // frames
    SendMessage(GetTask("castle hill camp"), CKGameModule::k_SetDone, true);
    for (const bool bHasBeenThere : {false, true})
    {
        CKQ4GameManager::Get()->RestartLevel();
        Wait(8);
        PutLeader(m_Land.Drop(GetHillWay(k_fFire)).m_vPoint);
        Wait(k_ui32Words);
        EXPECT_EQ(IsSaid(u"On we go"), !bHasBeenThere);
        PutLeader(m_Land.Drop(GetHillWay(k_fYard)).m_vPoint);
        Wait(8);
    }
}

TEST_F(Hilltop, WhoeverFightsAboveTheBarrelsNoLongerHearsOfThem)
{
    constexpr u32 k_ui32Words = 60; // frames
    SendMessage(GetTask("castle hill cart"), CKGameModule::k_SetDone, true);
    for (const auto& [vPlace, bTells] : {std::pair{CKVector3{28.0f, 0, -41.0f}, false}, {{5.0f, 0, -35.0f}, true}})
    {
        PutLeader(m_Land.Drop(vPlace), {1, 0, 0});
        bool bTold = false;
        for (u32 i = 0; i < k_ui32Words; ++i, bTold |= IsSaid(u"Barrels!"))
            Wait(1);
        EXPECT_EQ(bTold, bTells) << vPlace.x;
    }
}

TEST_F(Hilltop, BarrelsRestWhileSomebodyFightsAboveThem)
{
    constexpr u32 k_ui32LastRollsOut = 120; // frames
    constexpr CKVector3 k_vFire = {35.0f, 0, -33.0f}, k_vLane = {14.0f, 0, -35.0f}, k_vBelow = {5.0f, 0, -35.0f};
    const auto getRolling = []
    {
        std::size_t rolling = 0;
        for (CKBaseObject* p :
             Pages().m_pLoadingManager->GetObjectsOfFile(CKHkRollingBarrel::k_FullClassId, CKLevelFile::Level))
            rolling += static_cast<CKHkRollingBarrel*>(p)->GetRollingCount();
        return rolling;
    };
    CKQ4GameManager::Get()->SetPlayerCount(2);
    CKHeroAccess& rSecond = *CKQ4GameManager::Get()->GetHeroGroup()->GetHero(1);
    for (const auto& [vLeader, vFriend, bFights] : {std::tuple(GetBarrelBays(m_Land)[0], k_vLane, false),
                                                    {k_vFire, k_vLane, true},
                                                    {k_vBelow, k_vBelow, false}}) // they have fled
    {
        PutLeader(m_Land.Drop(vLeader));
        rSecond.PlaceAt(m_Land.Drop(vFriend), {1, 0, 0});
        Wait(k_ui32LastRollsOut);
        EXPECT_EQ(CKGrpQ4Enemy::Get()->IsZoneAlert(), bFights) << vLeader.x;
        EXPECT_EQ(getRolling() == 0, bFights) << vLeader.x;
    }
}

// He looks away from the keep, where the next wave comes from.
TEST_F(Hilltop, WhoeverIsAnnouncedInTheCourtStaysInSight)
{
    constexpr u32 k_ui32Longest = 200; // frames
    const CKVector3 vHere = m_Land.Drop(Place{{0, 0, -9.0f}}).m_vPoint;
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    for (const bool bIsShown : {true, false})
    {
        u32 ui32Frames = 0;
        while (ui32Frames++ < k_ui32Longest && (CastTo<CKCamera>(rCamera.m_pCurrentCamera) != nullptr) != bIsShown)
        {
            CKQ4GameManager::Get()->GetHeroGroup()->GetHero(0)->PlaceAt(vHere, {0, 0, -1});
            for (CKHkEnemyBase* pEnemy : CKGrpQ4Enemy::Get()->GetActiveEnemies())
                if (bIsShown) // the first ones are beaten
                    pEnemy->m_ui32Flags |= CKHkEnemyBase::k_Released | CKHkEnemyBase::k_OutOfPlay;
            Wait(1);
        }
        ASSERT_LT(ui32Frames, k_ui32Longest);
    }
    Wait(8);
    EXPECT_GT(rCamera.m_vAt.z, 0.5f);
}

// Both get up again, whatever becomes of the saved game.
TEST_F(Hilltop, ASaveThatFailsAtALampHoldsNobody)
{
    constexpr f32 k_fBeforeLamp = 45.5f, k_fLongest = 20.0f;
    struct RefusingBox : AgreeingBox
    {
        Answer ShowLocMessage(const CKLocText*, Type, Answer, Condition, f32) override { return k_No; }
    } refusing;
    struct Case
    {
        const char* m_szWhat;
        CFlashMessageBox2d* m_pAnswers;
        rlim_t m_Room;
        bool m_bSaved;
    };
    CKHkSavePoint* pLamp = nullptr;
    for (CKBaseObject* p :
         Pages().m_pLoadingManager->GetObjectsOfFile(CKHkSavePoint::k_FullClassId, CKLevelFile::Level))
        if (auto* pNext = static_cast<CKHkSavePoint*>(p); pNext->m_pSpawnPoint->m_sName == "hill gate bench")
            pLamp = pNext;
    ASSERT_TRUE(pLamp);
    SlotTaker player;
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const auto pHandler = signal(SIGXFSZ, SIG_IGN);
    for (const Case& rCase : {Case{"refused", &refusing, limit.rlim_cur, false},
                              {"a full disk", &m_Box, 5000, false},
                              {"as it should be", &m_Box, limit.rlim_cur, true}})
    {
        SCOPED_TRACE(rCase.m_szWhat);
        PutHeroes(GetHillWay(k_fBeforeLamp));
        Wait(24);
        Pages().m_pManager2d->m_pMessageBox = rCase.m_pAnswers;
        CKVector3 vSeat;
        pLamp->m_apSeats[0]->GetWorldPosition(vSeat);
        PutLeader(vSeat);
        const rlimit room = {rCase.m_Room, limit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &room);
        using Phase = CKHkSavePoint::Phase;
        f32 time = 0.0f;
        bool bSat = false;
        for (; time < k_fLongest && !(bSat && pLamp->GetPhase() == Phase::Waiting); time += 1.0f / 16.0f)
        {
            Wait(1);
            bSat = bSat || pLamp->GetPhase() == Phase::Leaving;
        }
        setrlimit(RLIMIT_FSIZE, &limit);
        EXPECT_LT(time, k_fLongest);
        for (const u32 i : {0u, 1u, 2u})
            EXPECT_FALSE(CKQ4GameManager::Get()->GetHeroGroup()->GetHero(i)->GetOwner()) << i;
        const std::filesystem::recursive_directory_iterator files(m_Engine->m_Documents.m_Path);
        EXPECT_EQ(
            std::ranges::any_of(files, [](const auto& r) { return r.is_regular_file() && r.file_size() > 20'000; }),
            rCase.m_bSaved);
    }
    signal(SIGXFSZ, pHandler);
}

// Whoever comes back, and whoever goes on with a saved game, finds doors, target and lock as he has left them.
TEST_F(Hilltop, WhatLightAndBallsHaveOpenedStaysOpen)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const i64 shut = CountShutDoors();
    Get<CKHkLightReceptacle>().m_OnEvents.Send(nullptr);
    Get<CKHkEnemyTarget>().m_evDestroyed.Send(nullptr);
    Wait(48);
    EXPECT_EQ(CountShutDoors(), shut - 2);
    const auto comeBack = [&](const char* a_szWhen)
    {
        SCOPED_TRACE(a_szWhen);
        rGame.RequestLevel(k_i32Hill);
        Wait(16);
        EXPECT_EQ(CountShutDoors(), shut - 2);
        EXPECT_TRUE(Get<CKHkLightReceptacle>().IsLit());
        EXPECT_TRUE(Get<CKHkEnemyTarget>().IsBeaten());
    };
    rGame.RequestLevel(k_i32Valleys);
    Wait(16);
    comeBack("after a walk");
    EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Save, 0), CKSaveResult::Done);
    rGame.BeginNewGame();
    EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 0), CKSaveResult::Done);
    comeBack("in a saved game");
}
