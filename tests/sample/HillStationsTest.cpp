// What bars the way round the castle hill, as a player gets past it.

#include "authoring/Scripts.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/CKHkQ4StepPlatformAirlock.h"
#include "levelobjects/CKHkRollingBarrel.h"
#include "levelobjects/CKHkSavePoint.h"
#include "levelobjects/guides/CKHkTrackerManager.h"
#include "mechanisms/CKHkBar.h"
#include "mechanisms/CKHkButterflyBridge.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "mechanisms/CKHkFixedMirror.h"
#include "mechanisms/CKHkHeroBall.h"
#include "mechanisms/CKHkHeroBallSpawner.h"
#include "mechanisms/CKHkLightRay.h"
#include "mechanisms/CKHkLightReceptacle.h"
#include "mechanisms/CKHkOrientableMirror.h"
#include "mechanisms/CKHkPlatform.h"
#include "mechanisms/push/CKHkPushObstacle.h"
#include "mechanisms/push/CKHkPushStackType1.h"
#include "mechanisms/push/CKHkPushStackType2.h"
#include "render/CSGHotSpot.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/HayBales.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "tests/sample/BalePusher.h"
#include "tests/sample/LonePlace.h"
#include "tests/support/Hands.h"
#include "tests/support/Speaking.h"
#include "tests/support/TowingHands.h"
#include "world/CKSrvCollision.h"

namespace
{
constexpr CKVector3 k_vStay = {};

class HillStation : public BalePusher
{
protected:
    void Build(void (*a_pAdd)(Workshop& a_rShop))
    {
        WriteLonePlace(m_Data.m_Path, {Land(GetLieOfHill)},
                       [=](Workshop& a_rShop)
                       {
                           a_rShop.AddHeroes(GetHillWay(2.0f));
                           a_pAdd(a_rShop);
                           a_rShop.Finish();
                       });
        Start();
        m_fGround = 0.0f; // the world's own heights
        m_bDraws = true;
    }
    const CKHkPushObstacle& BuildWagonCut()
    {
        Build(
            [](Workshop& a_rShop)
            {
                HayBales bales(a_rShop);
                AddWagonCut(a_rShop, bales);
            });
        return Get<CKHkPushObstacle>();
    }
    const CKHkTelepherTowed& BuildBasket()
    {
        Build(
            [](Workshop& a_rShop)
            {
                AddGap(a_rShop);
                AddGapCar(a_rShop);
            });
        return Get<CKHkTelepherTowed>();
    }
    u32 BuildChapelLight() // Answers the mirror before the door
    {
        WriteLonePlace(m_Data.m_Path, {Land(GetLieOfHill)},
                       [](Workshop& a_rShop)
                       {
                           AddFallingLedges(a_rShop);
                           HayBales bales(a_rShop);
                           AddChapelLight(a_rShop.m_rWorld, a_rShop, bales);
                           a_rShop.AddHeroes(GetHillWay(226.0f));
                           a_rShop.Finish();
                       });
        Start();
        m_fGround = 0.0f;
        m_bDraws = true;
        u32 first = 0;
        Go(k_vStay, 1.5f);
        while (!Get<CKHkOrientableMirror>(first).IsLit())
            ++first;
        return first;
    }
    CKVector3 BringTwoToBasket(const CKHkTelepherTowed& a_rCar) // Joss stands before it. Answers its rope's handle
    {
        constexpr CKVector3 k_vOn = {-1, 0, 0};
        CKQ4GameManager::Get()->SetPlayerCount(2);
        Go(k_vStay, 0.3f);
        CKVector3 vStation, vHandle;
        a_rCar.m_pBoardingPoint->GetWorldPosition(vStation);
        a_rCar.m_pPullPoint->GetWorldPosition(vHandle);
        Begin(vStation - k_vOn * 5.0f, k_vOn);
        Go(k_vStay, 6.0f); // they are shown the basket
        Begin(vStation - k_vOn * 1.5f, k_vOn);
        return vHandle;
    }
    void PullJossUp(f32 a_fX) // in the basket, as far as there
    {
        constexpr CKVector3 k_vOn = {-1, 0, 0};
        const CKHkTelepherTowed& rCar = BuildBasket();
        CKVector3 vStation;
        rCar.m_pBoardingPoint->GetWorldPosition(vStation);
        GetHero(1).PlaceAt(vStation + CKVector3{1.0f, 0, -2.0f}, k_vOn);
        Begin(vStation + k_vOn, k_vOn); // on the wrong side of the gate, as whoever comes back from the gap
        TowingHands hands;
        for (f32 time = 0.0f; time < 40.0f && GetHero(0).GetPosition().x > a_fX; time += m_fFrame)
        {
            hands.Pull(rCar, k_vOn);
            Go(k_vStay, m_fFrame);
        }
        hands.LetGo();
    }
};
} // namespace

TEST_F(HillStation, TheWagonStaysWhereItWasPushed)
{
    constexpr CKVector3 k_vAhead = {1, 0, 0};
    const CKHkPushObstacle& rWagon = BuildWagonCut();
    const CKVector3 vStart = rWagon.m_pNode->GetWorldPosition();
    Begin(vStart + CKVector3{-2.3f, 0, 1.0f}, k_vAhead);
    GetHero(1).PlaceAt(vStart + CKVector3{-2.6f, 0, -1.2f}, k_vAhead);
    PressKey(Key::F);
    Go(k_vStay, 2.0f);
    Go(k_vAhead, 7.0f);
    EXPECT_EQ(rWagon.GetCellX(), 5);
    ReleaseKey(Key::F);
    Go(k_vStay, 0.5f);
    Go({0.2f, 0, 1}, 1.0f); // and now there is room to get past it
    Go(k_vAhead, 1.5f);
    EXPECT_GT(GetPlace().x, rWagon.m_pNode->GetWorldPosition().x + 1.0f);
    CKQ4GameManager::Get()->RestartLevel();
    Go(k_vStay, 1.0f);
    EXPECT_EQ(rWagon.GetCellX(), 5);
    EXPECT_NEAR(rWagon.m_pNode->GetWorldPosition().x, vStart.x + 5.0f, 0.01f);
}

TEST_F(HillStation, TwoPlayersWithPadsPushTheWagonOut)
{
    constexpr CKVector3 k_vAhead = {1, 0, 0};
    const CKHkPushObstacle& rWagon = BuildWagonCut();
    std::array<VirtualPad, 2> aPads;
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Go(k_vStay, 0.3f);
    const CKVector3 vStart = rWagon.m_pNode->GetWorldPosition();
    Begin(vStart + CKVector3{-2.3f, 0, 1.0f}, k_vAhead);
    GetHero(1).PlaceAt(vStart + CKVector3{-2.6f, 0, -1.2f}, k_vAhead);
    for (VirtualPad& rPad : aPads)
        rPad.Press(platform::PadButton::West);
    Go(k_vStay, 2.0f);
    for (const i32 cells : {0, 5}) // one of them, and both
    {
        aPads[cells > 0].Move(platform::PadAxis::LeftY, -1.0f);
        Go(k_vStay, cells > 0 ? 7.0f : 1.5f);
        EXPECT_EQ(rWagon.GetCellX(), cells);
    }
    EXPECT_FALSE(GetHero(0).GetOwner() || GetHero(1).GetOwner()) << "it needs no more";
}

TEST_F(HillStation, WhoStillHoldsTheWagonWhenTheOtherLetsGoNeedntPressAgain)
{
    constexpr CKVector3 k_vAhead = {1, 0, 0};
    const CKHkPushObstacle& rWagon = BuildWagonCut();
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Go(k_vStay, 0.3f);
    const CKVector3 vStart = rWagon.m_pNode->GetWorldPosition();
    Begin(vStart + CKVector3{-2.3f, 0, 1.0f}, k_vAhead);
    GetHero(1).PlaceAt(vStart + CKVector3{-2.6f, 0, -1.2f}, k_vAhead);
    PressKey(Key::RightShift);
    PressKey(Key::F);
    Go(k_vStay, 2.0f);
    ReleaseKey(Key::F);
    Go(k_vStay, 0.5f);
    EXPECT_FALSE(GetHero(0).GetOwner());
    EXPECT_EQ(GetHero(1).GetOwner(), &rWagon);
    PressKey(Key::F);
    Go(k_vStay, 1.0f);
    EXPECT_EQ(GetHero(0).GetOwner(), &rWagon);
    ReleaseKey(Key::F);
    ReleaseKey(Key::RightShift);
    Go(k_vStay, 0.5f);
    EXPECT_FALSE(GetHero(0).GetOwner() || GetHero(1).GetOwner());
}

TEST_F(HillStation, WhoHangsOnTheRopeLetsTheOtherOneThroughTheGate)
{
    Build(AddTollGate);
    const auto& rRope = Get<CKHkBar>();
    const auto& rGate = Get<CKHkDoor>();
    Begin(rRope.m_pNode->GetWorldPosition(), {1, 0, 0});
    GetHero(1).PlaceAt(GetHillWay(36.0f).m_vPoint + k_vUpwards * Hill::k_fFoot, {1, 0, 0}); // or he would let go
    PressKey(Key::Space);
    Go(k_vStay, 0.2f);
    ReleaseKey(Key::Space);
    Go(k_vStay, 0.9f);
    ASSERT_EQ(rRope.GetHangingHeroIndex(), 0);
    EXPECT_TRUE(GetHero(0).IsControlled());
    Go(k_vStay, 9.0f);
    TapKey(Key::Tab);
    Go(k_vStay, 0.5f);
    EXPECT_TRUE(GetHero(1).IsControlled());
    EXPECT_FALSE(rGate.IsClosed());
    GetHero(1).PlaceAt(GetHillWay(41.0f).m_vPoint + k_vUpwards * Hill::k_fFoot, {1, 0, 0});
    Go({1, 0, 0}, 1.5f);
    Go(k_vStay, 6.0f);
    EXPECT_GT(GetHero(1).GetPosition().x, rGate.m_pNode->GetWorldPosition().x);
    EXPECT_EQ(rRope.GetHangingHeroIndex(), -1);
    EXPECT_FALSE(GetHero(0).GetOwner());
    EXPECT_TRUE(rGate.IsOpenWanted());
    CKQ4GameManager::Get()->RestartLevel();
    Go(k_vStay, 1.0f);
    EXPECT_FALSE(rGate.IsClosed());
}

TEST_F(HillStation, WhereverTheRopesKeyShowsAJumpIsEnough)
{
    constexpr f32 k_fTap = 0.08f, k_fLong = 0.6f;
    Build(AddTollGate);
    auto& rRope = Get<CKHkBar>();
    const CKVector3 vBelow = rRope.m_pNode->GetWorldPosition();
    for (const auto& [vAside, seconds] :
         {std::pair(CKVector3{-1.9f, 0, 0}, k_fTap), {{0, 0, 1.9f}, k_fTap}, {{1.0f, 0, 0}, k_fLong}})
    {
        CKGrpHeroBase::Get()->SwitchControl(1, 0);
        GetHero(1).PlaceAt(vBelow + CKVector3{3.5f, 0, 1.0f}, {1, 0, 0}); // or he would let go
        Begin(vBelow + vAside, {1, 0, 0});
        PressKey(Key::Space);
        Go(k_vStay, seconds);
        ReleaseKey(Key::Space);
        Go(k_vStay, 0.8f);
        EXPECT_EQ(rRope.GetHangingHeroIndex(), 0) << vAside.x << ", " << vAside.z;
        SendMessage(rRope, CKHkBar::k_MsgLetGo);
        Go(k_vStay, 1.5f);
    }
}

TEST_F(HillStation, FriendsFollowPastTheBarrels)
{
    constexpr f32 k_fNear = 4.0f;
    Build([](Workshop& a_rShop) { AddBarrelRamp(a_rShop, Scripts(a_rShop.m_rLevel).AddDomain()); });
    Begin(Land(GetLieOfHill).Drop(GetHillWay(64.0f)).m_vPoint, {1, 0, 0});
    GetHero(1).PlaceAt(GetHero().GetPosition() - CKVector3{1.5f, 0, 0}, {1, 0, 0});
    GetHero(1).SetFollowerHold(false);
    GetHero().PlaceAt({34.0f, Hill::k_fYards, -Hill::k_fWay}, {1, 0, 0});
    Go(k_vStay, 4.0f);
    EXPECT_LT(DistanceXZ(GetHero(1).GetPosition(), GetHero().GetPosition()), k_fNear);
}

TEST_F(HillStation, BarrelsRollOnWhileOneOfTwoStillWaitsInABay)
{
    Build([](Workshop& a_rShop) { AddBarrelRamp(a_rShop, Scripts(a_rShop.m_rLevel).AddDomain()); });
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Go(k_vStay, 0.3f);
    const CKVector3 vAbove = {34.0f, Hill::k_fYards, -Hill::k_fWay}, vBay = GetBarrelBays(Land(GetLieOfHill))[6];
    for (const bool bWaits : {true, false})
    {
        Begin(bWaits ? vBay : vAbove, {1, 0, 0});
        GetHero(1).PlaceAt(vAbove + CKVector3{1.5f, 0, 0}, {1, 0, 0});
        Go(k_vStay, 10.0f);
        EXPECT_EQ(Get<CKHkRollingBarrel>().GetRollingCount() + Get<CKHkRollingBarrel>(1).GetRollingCount() > 0, bWaits);
    }
}

TEST_F(HillStation, NoBarrelFollowsWhoeverStepsAsideAtTheLanesFoot)
{
    Build([](Workshop& a_rShop) { AddBarrelRamp(a_rShop, Scripts(a_rShop.m_rLevel).AddDomain()); });
    const u8 ui8Before = CKQ4GameManager::Get()->GetHealth();
    for (const CKVector3& v : {CKVector3{13.0f, 0, -32.6f}, {12.3f, 0, -34.9f}})
    {
        Begin(Land(GetLieOfHill).Drop(v), {1, 0, 0});
        Go(k_vStay, 10.0f);
        EXPECT_EQ(CKQ4GameManager::Get()->GetHealth(), ui8Before) << v.x;
    }
}

TEST_F(HillStation, FromABaleOneReachesTheLeverThatOpensTheHayYard)
{
    constexpr f32 k_fLedge = Hill::k_fYards + 3.7f, k_fInAHurry = 0.1f;
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddHayYard(a_rShop, bales);
        });
    Begin({38.6f, Hill::k_fYards, -16.5f}, {1, 0, 0});
    TapKey(Key::Space);
    Go({}, k_fInAHurry);
    TapKey(Key::Space);
    Go({1, 0, 0}, 2.0f);
    EXPECT_NEAR(GetPlace().y, Hill::k_fYards, 0.1f) << "without a bale";
    const CKHkPushStack& rBale = FindBale({34.5f, 0, -17.5f});
    Push(rBale, {1, 0, 0}, 5);
    for (const f32 pause : {k_fInAHurry, 0.35f})
    {
        Begin(rBale.GetFoot() + k_vWorldUp, {1, 0, 0});
        TapKey(Key::Space);
        Go({}, pause);
        TapKey(Key::Space);
        Go({1, 0, 0}, 0.8f);
        Go({}, 0.1f);
        TapKey(Key::Space); // up from the edge
        Go({}, 1.5f);
        EXPECT_NEAR(GetPlace().y, k_fLedge, 0.1f) << pause;
    }
    Begin({42.0f, k_fLedge, -17.1f}, {0, 0, 1});
    Go({}, 1.0f);
    TapKey(Key::F);
    Go({}, 4.0f);
    EXPECT_NE(Get<CKHkDoor>(0).IsClosed(), Get<CKHkDoor>(1).IsClosed());
    for (const f32 aside : {-1.35f, 1.35f}) // of the doorway's middle
    {
        Begin({Hill::k_fWay + aside, Hill::k_fYards, -16.5f}, {0, 0, 1});
        Go({0, 0, 1}, 1.5f);
        EXPECT_GT(GetPlace().z, -14.0f) << "no jamb catches whoever runs in, " << aside;
    }
}

TEST_F(HillStation, WhoeverWalksOnOverTheLoftsEdgeHangsThereAndLetsGo)
{
    constexpr CKVector3 k_vOff = {-1, 0, 0};
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddHayYard(a_rShop, bales);
        });
    Begin({42.0f, Hill::k_fYards + 3.7f, -17.4f}, k_vOff);
    Go(k_vOff, 2.5f);
    EXPECT_TRUE(GetHero().IsClimbing());
    TapKey(Key::E);
    Go({}, 1.0f);
    EXPECT_NEAR(GetPlace().y, Hill::k_fYards, 0.1f);
}

TEST_F(HillStation, AFriendHelpsTheTallBaleUpToTheSecondLever)
{
    constexpr f32 k_fStep = Hill::k_fYards + 1.0f, k_fTower = Hill::k_fYards + 5.7f;
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddHayYard(a_rShop, bales);
        });
    CKHkPushStack& rBale = FindBale({33.5f, 0, -12.5f});
    Push(rBale, {1, 0, 0}, 5);
    Begin(rBale.GetFoot() - CKVector3{0.9f, 0, 0}, {1, 0, 0});
    GetHero(1).PlaceAt(rBale.GetFoot() - CKVector3{2.0f, 0, 1.0f}, {1, 0, 0});
    PressKey(Key::F);
    Go({}, 0.8f);
    CKPromptRequest request;
    SendRecord(rBale, k_MsgGetPrompt, request);
    EXPECT_EQ(request.m_pPrompt, rBale.m_pPromptSet->GetText(CKHkPushStack::k_LiftPrompt));
    for (const f32 later : {4.0f, 1.0f}) // he calls his friend, who comes, and they lift it
    {
        ReleaseKey(Key::F);
        Go({}, 0.2f);
        PressKey(Key::F);
        Go({}, later);
    }
    ReleaseKey(Key::F);
    Go({}, 1.0f);
    EXPECT_NEAR(rBale.GetFoot().y, k_fStep, 0.02f);
    Begin(rBale.GetFoot() + k_vWorldUp * 2.0f, {1, 0, 0});
    TapKey(Key::Space);
    Go({}, 0.25f);
    TapKey(Key::Space);
    Go({1, 0, 0}, 2.0f);
    TapKey(Key::Space); // up from the edge
    Go({}, 1.5f);
    EXPECT_NEAR(GetPlace().y, k_fTower, 0.1f);
}

TEST_F(HillStation, TheSheepIsPushedOntoThePlateThatOpensTheHutch)
{
    constexpr CKVector3 k_vToFence = {-1, 0, 0}, k_vToPlate = {0, 0, -1};
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddSheepPen(a_rShop, bales);
        });
    const auto& rBale = Get<CKHkPushStackType1>();
    Begin(rBale.GetFoot() - k_vToFence * 2.0f, k_vToFence);
    Go(k_vStay, 2.0f);
    ASSERT_TRUE(rBale.IsCornered());
    Begin(rBale.GetFoot() - k_vToPlate * 0.9f, k_vToPlate);
    PressKey(Key::F);
    Go(k_vStay, 0.8f);
    Go(k_vToPlate, 0.5f);
    Go(k_vStay, 2.5f);
    ReleaseKey(Key::F);
    EXPECT_TRUE(Get<CKHkDoor>().IsOpenWanted());
}

TEST_F(HillStation, AFriendLeftInTheFirstYardComesToLiftFromAnySide)
{
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddHayYard(a_rShop, bales);
        });
    for (std::size_t door = 0; door < 2; ++door)
        if (auto& rDoor = Get<CKHkDoor>(door); rDoor.m_pNode->GetWorldPosition().z < -14.0f)
            SendMessage(rDoor, CKHkDoor::k_MsgOpenNow);
    const CKHkPushStack& rBale = FindBale({33.5f, 0, -12.5f});
    Push(rBale, {1, 0, 0}, 5);
    for (const CKVector3& vWay : {CKVector3{1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
    {
        GetHero(1).PlaceAt({36.2f, Hill::k_fYards, -17.0f}, {0, 0, 1});
        Begin(rBale.GetFoot() - vWay * 0.9f, vWay);
        PressKey(Key::F);
        Go({}, 0.8f);
        ReleaseKey(Key::F);
        Go({}, 0.12f);
        PressKey(Key::F); // he calls her
        for (u32 i = 0; i < 50 && rBale.GetState() != CKHkPushStack::k_TeamPush; ++i)
            Go({}, 0.1f);
        EXPECT_EQ(rBale.GetState(), CKHkPushStack::k_TeamPush) << vWay.x << ", " << vWay.z;
        ReleaseKey(Key::F);
        Go(vWay * -1.0f, 1.0f);
    }
}

TEST_F(HillStation, TwoPlayersWhoHoldTheTallBaleLiftItFromAnySide)
{
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddHayYard(a_rShop, bales);
        });
    const CKHkPushStack& rBale = FindBale({33.5f, 0, -12.5f});
    Push(rBale, {1, 0, 0}, 5);
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Go(k_vStay, 0.3f);
    const CKVector3 vFoot = rBale.GetFoot();
    const std::pair<CKVector3, CKVector3> aPlaces[] = {{{-0.85f, 0, -0.3f}, {-0.1f, 0, -0.95f}},
                                                       {{-0.85f, 0, 0.3f}, {-0.1f, 0, 0.95f}},
                                                       {{0, 0, -0.85f}, {-0.95f, 0, 0}},
                                                       {{-0.85f, 0, 0}, {-1.2f, 0, -1.2f}}};
    for (const auto& [vFirst, vSecond] : aPlaces)
    {
        GetHero(0).PlaceAt(vFoot + vFirst, GetUnit(-vFirst));
        GetHero(1).PlaceAt(vFoot + vSecond, {1, 0, 0});
        Go(k_vStay, 0.3f);
        PressKey(Key::F);
        Go(k_vStay, 0.8f);
        PressKey(Key::RightShift);
        Go(k_vStay, 2.5f);
        EXPECT_EQ(rBale.GetState(), CKHkPushStack::k_TeamPush) << vSecond.x << ", " << vSecond.z;
        ReleaseKey(Key::F);
        ReleaseKey(Key::RightShift);
        Go({-1, 0, 0}, 0.5f);
        EXPECT_FALSE(GetHero(0).GetOwner() || GetHero(1).GetOwner());
    }
}

TEST_F(HillStation, TheTallBaleIsNamedOnceTheViewShowsIt)
{
    constexpr CKVector3 k_vAhead = {0, 0, 1};
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddHayYard(a_rShop, bales);
        });
    CKQ4GameManager::Get()->SetPlayerCount(2);
    const auto hears = [&]
    {
        const CKLocText* pLine = Pages().m_pSrvSekensor->GetCurrentLineText();
        return pLine && std::u16string_view(pLine->GetText()).starts_with(u"Higher still!");
    };
    GetHero(1).PlaceAt({36.0f, Hill::k_fYards, -9.1f}, k_vAhead);
    Begin({36.0f, Hill::k_fYards, -17.0f}, k_vAhead);
    Go({}, 1.0f);
    EXPECT_FALSE(hears());
    Begin({35.0f, Hill::k_fYards, -12.0f}, k_vAhead);
    for (f32 time = 0.0f; time < 10.0f && !hears(); time += 0.1f)
        Go({}, 0.1f);
    EXPECT_TRUE(hears());
}

TEST_F(HillStation, NoFriendGetsOverAClosedDoor)
{
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddHayYard(a_rShop, bales);
        });
    for (const auto& [vLeader, vFriend, wall] :
         {std::tuple(CKVector3{41.0f, Hill::k_fYards + 3.7f, -15.6f}, CKVector3{36.0f, Hill::k_fYards, -17.0f}, -14.5f),
          {{41.0f, Hill::k_fYards + 5.7f, -9.6f}, {36.0f, Hill::k_fYards, -11.5f}, -8.5f}})
    {
        GetHero(1).PlaceAt(vFriend, {1, 0, 0});
        GetHero(1).SetFollowerHold(false);
        Begin(vLeader, {0, 0, 1});
        Go({}, 12.0f);
        EXPECT_LT(GetHero(1).GetPosition().z, wall);
    }
}

TEST_F(HillStation, WhoHasLostHisFriendComesBackOnTheSameSideOfTheDoor)
{
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddHayYard(a_rShop, bales);
        });
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Begin({37.0f, Hill::k_fYards, -12.0f}, {1, 0, 0});
    Go({}, 4.0f);
    const f32 z = GetHero(1).GetPosition().z;
    EXPECT_TRUE(z > -14.5f && z < -8.5f) << z;
}

TEST_F(HillStation, WhoeverFacesTheTargetHitsItAndNoFriend)
{
    struct Case
    {
        f32 m_fAway, m_fAside;
    };
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddHillBallYard(a_rShop.m_rWorld, a_rShop, bales);
        });
    SendMessage(Get<CKHkTrackerManager>(), k_MsgSwitchOff); // which keeps friends out of the way
    auto& rTarget = Get<CKHkEnemyTarget>();
    auto& rBall = Get<CKHkHeroBall>();
    const CKVector3 vFoot = FlattenXZ(rTarget.m_pNode->GetWorldPosition()) + k_vWorldUp * Hill::k_fYards;
    const CKVector3 vFront = CrossVector3(rTarget.m_pNode->GetWorldMatrix().right, k_vWorldUp);
    const CKVector3 vAside = CrossVector3(k_vWorldUp, vFront);
    for (const auto& [away, aside] : {Case{1.8f, 0.0f}, {2.5f, -0.6f}, {2.5f, 0.6f}, {4.0f, 0.6f}, {8.0f, -0.4f}})
    {
        SendMessage(rTarget, k_MsgSetDamage, i32(0));
        const CKVector3 vPlace = vFoot + vFront * away;
        const CKVector3 vWay = GetUnit(vAside * aside - vFront);
        Begin(vPlace, vWay);
        GetHero(1).PlaceAt(vPlace + vWay * std::max(0.65f * away, 1.7f), vFront);
        const CKVector3 vAtFoot = vPlace + vWay * 0.95f + k_vWorldUp * 0.45f;
        rBall.Respawn(&vAtFoot);
        Go({}, 0.5f);
        CKAimRequest aim = {.m_ui8Index = 0, .m_vPoint = {}, .m_pAsker = &rBall};
        SendRecord(rTarget, k_MsgGetAimPoint, aim);
        EXPECT_LT(DistanceVector3(aim.m_vPoint, rTarget.m_pNode->GetWorldPosition()), 0.1f) << "there the sign lies";
        TapKey(Key::F);
        Go({}, 1.5f);
        CKDamageRequest damage;
        SendRecord(rTarget, k_MsgGetDamage, damage);
        EXPECT_EQ(damage.m_ui32Damage, 1u) << away << ", " << aside;
    }
}

TEST_F(HillStation, TheHungryPumpkinLetsNobodyThroughTheDoor)
{
    constexpr f32 k_fX = 34.5f, k_fDoor = 3.6f;
    constexpr CKVector3 k_vAhead = {0, 0, 1};
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddHillBallYard(a_rShop.m_rWorld, a_rShop, bales);
        });
    const auto& rPumpkin = Get<CKHkPushStackType2>();
    ASSERT_TRUE(rPumpkin.IsOpen());
    const auto isOfferedAt = [&](f32 a_fX)
    {
        Begin({a_fX, Hill::k_fYards, k_fDoor - 1.0f}, k_vAhead);
        Go(k_vAhead, 0.6f);
        return CKQ4GameManager::Get()->GetHeroClaim(0).m_pObject == &rPumpkin;
    };
    EXPECT_FALSE(isOfferedAt(k_fX)) << "through the closed door";
    SendMessage(Get<CKHkDoor>(), CKHkDoor::k_MsgOpenNow);
    for (const f32 x : {k_fX, k_fX - 0.6f})
    {
        Begin({x, Hill::k_fYards, k_fDoor - 1.5f}, k_vAhead);
        TapKey(Key::Space);
        Go(k_vAhead, 0.25f);
        TapKey(Key::Space);
        Go(k_vAhead, 2.0f);
        EXPECT_LT(GetPlace().z, k_fDoor + 0.8f) << x;
    }
    Begin({k_fX - 2.0f, Hill::k_fYards, -2.5f}, k_vAhead);
    const CKVector3 vBeforeIt = {k_fX, Hill::k_fYards + 0.45f, k_fDoor - 1.2f};
    const CKVector3 vAtFoot = {k_fX - 2.0f, Hill::k_fYards + 0.45f, -1.5f};
    auto& rBall = Get<CKHkHeroBall>();
    rBall.Respawn(&vBeforeIt);
    Go({}, 1.0f);
    EXPECT_FALSE(rPumpkin.IsEating()) << "nobody has fed it";
    rBall.Respawn(&vAtFoot);
    Go({}, 0.5f);
    EXPECT_TRUE(rBall.m_ui32Flags & CKHkHeroBall::k_Aimed);
    TapKey(Key::F);
    for (u32 i = 0; i < 60 && rPumpkin.IsOpen(); ++i)
        Go({}, 0.1f);
    EXPECT_FALSE(rPumpkin.IsOpen()) << "a kick feeds it";
    for (const f32 x : {-0.4f, 0.0f, 0.4f})
        EXPECT_TRUE(isOfferedAt(k_fX + x)) << x;
    for (const CKHkHeroBall* pBall : Get<CKHkHeroBallSpawner>().m_pCpnt->m_ppBalls)
        EXPECT_FALSE(pBall->IsInPlay()) << "nobody needs them any more";

    // Once it is out of the door, there is room beside it.
    Begin({k_fX, Hill::k_fYards, k_fDoor - 0.5f}, k_vAhead);
    Go(k_vAhead, 0.3f);
    PressKey(Key::F);
    Go({}, 0.8f);
    ASSERT_TRUE(rPumpkin.IsHeld());
    Go(k_vAhead, 4.0f);
    ReleaseKey(Key::F);
    Go({}, 0.5f);
    Go({1, 0, 0}, 0.5f);
    Go(k_vAhead, 1.0f);
    EXPECT_GT(GetPlace().z, rPumpkin.GetFoot().z + 1.0f);

    // Then nothing stops whoever runs through the door, also beside its middle.
    for (const f32 way : {1.0f, -1.0f})
        for (const f32 x : {-0.9f, -0.5f, 0.5f, 0.9f})
        {
            Begin({k_fX + x, Hill::k_fYards, k_fDoor + (way > 0.0f ? -1.5f : 2.4f)}, k_vAhead * way);
            Go(k_vAhead * way, 2.0f);
            EXPECT_GT((GetPlace().z - k_fDoor) * way, 0.5f) << x << " going " << way;
        }
}

TEST_F(HillStation, OneBallIsEnoughForASlowPairToGetThePumpkinOutOfTheDoor)
{
    constexpr CKVector3 k_vAhead = {0, 0, 1};
    Build(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            AddHillBallYard(a_rShop.m_rWorld, a_rShop, bales);
        });
    const auto& rPumpkin = Get<CKHkPushStackType2>();
    const CKVector3 vHome = rPumpkin.GetFoot();
    SendMessage(Get<CKHkEnemyTarget>(), k_MsgSwitchOff);
    SendMessage(Get<CKHkDoor>(), CKHkDoor::k_MsgOpenNow);
    CKQ4GameManager::Get()->SetPlayerCount(2);
    auto& rBall = Get<CKHkHeroBall>();
    for (const CKVector3& vFrom : {CKVector3{1.5f, 0, -3.5f}, {-2.0f, 0, -3.5f}, {-3.5f, 0, -5.5f}})
    {
        CKVector3 vWay = -vFrom;
        NormalizeVector3(vWay);
        Begin(vHome + vFrom - vWay, vWay);
        const CKVector3 vBall = vHome + vFrom + k_vWorldUp * 0.45f;
        rBall.Respawn(&vBall);
        Go({}, 0.5f);
        EXPECT_TRUE(rBall.m_ui32Flags & CKHkHeroBall::k_Aimed) << vFrom.x << ", " << vFrom.z;
    }
    TapKey(Key::F);
    Go({}, 5.0f);
    ASSERT_FALSE(rPumpkin.IsOpen());

    // In turn, a cell each, with a long rest.
    for (u32 cell = 0; cell < 2; ++cell)
    {
        const Key eHold = cell % 2 == 0 ? Key::F : Key::RightShift;
        GetHero((cell + 1) % 2).PlaceAt(vHome - k_vAhead * 4.0f, k_vAhead);
        GetHero(cell % 2).PlaceAt(rPumpkin.GetFoot() - k_vAhead * 0.9f, k_vAhead);
        Go({}, cell == 1 ? 13.0f : 1.0f);
        PressKey(eHold);
        Go({}, 0.8f);
        ASSERT_TRUE(rPumpkin.IsHeld()) << cell;
        if (cell % 2 == 0)
            Go(k_vAhead, 0.4f);
        else
        {
            PressKey(Key::Up);
            Go({}, 0.4f);
            ReleaseKey(Key::Up);
        }
        ReleaseKey(eHold);
        Go({}, 2.5f);
    }
    Begin(vHome - k_vAhead * 1.5f, k_vAhead);
    Go(k_vAhead, 0.5f);
    Go(GetUnit({1, 0, 1}), 2.0f);
    EXPECT_GT(GetPlace().z, vHome.z + 2.5f);
    EXPECT_FALSE(rPumpkin.IsOpen());

    // It is hungry again when they begin anew, and out of the way.
    for (const auto& pLevel : CKQ4GameManager::Get()->m_pGameStructure->m_Levels)
        for (const auto& pTask : pLevel->m_Modules)
            if (pTask->m_sName == "castle hill pumpkin")
                pTask->SetDone(true);
    CKQ4GameManager::Get()->RestartLevel();
    Go({}, 1.0f);
    EXPECT_GT(DistanceXZ(rPumpkin.GetFoot(), vHome), 2.5f);
}

TEST_F(HillStation, ThePlanksHoldWhoeverRuns)
{
    constexpr f32 k_fOnTop = Hill::k_fChapel + 3.2f, k_fZ = 41.4f;
    constexpr CKVector3 k_vOn = {-1, 0, 0};
    Build(AddGap);
    Begin({-0.5f, k_fOnTop, k_fZ}, k_vOn);
    Go(k_vOn, 1.0f);
    Go(k_vStay, 2.0f);
    EXPECT_LT(GetPlace().y, Hill::k_fChapel);
    const auto& rBridge = Get<CKHkButterflyBridge>();
    EXPECT_EQ(rBridge.GetState(), CKHkBridgeBase::k_Retracted);
    Go(k_vStay, 6.0f);
    for (u32 plank = 0; plank < 3; ++plank)
        EXPECT_TRUE(Get<CKHkCrumblyZone>(plank).IsWhole()) << plank;
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Go(k_vStay, 0.3f);
    GetHero(1).PlaceAt({-6.0f, Hill::k_fChapel - Hill::k_fGapDepth, 40.0f}, k_vOn);
    Begin({-0.5f, k_fOnTop, k_fZ}, k_vOn);
    Go(k_vOn, 1.9f);
    EXPECT_NEAR(GetPlace().y, k_fOnTop, 0.2f);
    Go(k_vStay, 7.0f);
    EXPECT_TRUE(rBridge.IsExtended());
    EXPECT_NEAR(GetHero(1).GetPosition().y, Hill::k_fChapel, 0.1f) << "who has fallen is lifted";
    for (const f32 x : {-3.5f, -6.5f, -9.8f})
    {
        Begin({x, k_fOnTop, 39.2f}, {0, 0, -1});
        Go({0, 0, -1}, 1.2f);
        EXPECT_NEAR(GetPlace().y, Hill::k_fChapel, 0.1f) << "beside the bridge nobody falls, " << x;
        EXPECT_LT(GetPlace().z, 37.0f) << x;
    }

    // Whoever falls from now on gets up on the far side as well.
    Begin({-5.5f, Hill::k_fChapel - Hill::k_fGapDepth, 31.2f}, k_vOn);
    Go(k_vOn, 2.0f);
    EXPECT_NEAR(GetPlace().y, Hill::k_fChapel, 0.4f) << GetPlace().x;

    // His friend's player stays behind, farther away than one picture shows.
    GetHero(1).PlaceAt({8.0f, Hill::k_fChapel, Hill::k_fWay}, k_vOn);
    Begin({-0.5f, k_fOnTop, k_fZ}, k_vOn);
    Go(k_vOn, 1.9f);
    EXPECT_NEAR(GetPlace().y, k_fOnTop, 0.2f);
    EXPECT_TRUE(GetHero(1).IsControlled());
}

TEST_F(HillStation, WhoeverHasFallenIntoTheGapGetsOut)
{
    constexpr CKVector3 k_vBack = {1, 0, 0};
    Build(
        [](Workshop& a_rShop)
        {
            AddGap(a_rShop);
            AddWalledUpVault(a_rShop);
        });
    const f32 floor = Hill::k_fChapel - Hill::k_fGapDepth;
    for (const f32 z : {38.7f, 33.8f, 41.4f})
    {
        Begin({-5.5f, floor, z}, k_vBack);
        Go(k_vBack, 1.5f);
        const CKVector3 vCorner = GetPlace();
        Go(k_vBack * -1.0f, 1.0f);
        EXPECT_LT(GetPlace().x, vCorner.x - 2.0f)
            << "caught at " << vCorner.x << ", " << vCorner.y << ", " << vCorner.z;
    }
    Go({0, 0, -1}, 2.5f); // along the wall
    Go(k_vBack, 2.5f);
    EXPECT_GT(GetPlace().y, Hill::k_fChapel - 1.0f) << GetPlace().x << ", " << GetPlace().z;

    // A cracked wall gives way to blows, and there is something behind it.
    Begin({-6.0f, floor, Hill::k_fWay}, k_vBack);
    for (u32 blow = 0; blow < 6; ++blow)
    {
        TapKey(Key::F);
        Go(k_vStay, 0.5f);
    }
    Go(k_vBack, 1.0f);
    EXPECT_GT(GetPlace().x, -4.2f);
    for (u32 jump = 0; jump < 4; ++jump)
    {
        TapKey(Key::Space);
        Go({1, 0, -1}, 0.4f);
    }
    Go(k_vBack * -1.0f, 1.0f);
    EXPECT_LT(GetPlace().x, -5.0f) << "he has jumped into the bank";
}

TEST_F(HillStation, OrlaPullsJossUpToThePlanks)
{
    PullJossUp(1.2f);
    Go(k_vStay, 4.0f);
    EXPECT_NEAR(GetHero(0).GetPosition().y, Hill::k_fPlanks, 0.1f);
    EXPECT_TRUE(GetHero(1).IsFollowerHolding()) << "she doesn't wait at the brink";
    EXPECT_TRUE(GetHero(0).IsControlled());
    EXPECT_FALSE(GetHero(0).GetOwner());
}

// And "ahead" is uphill all the time, whoever gets in, comes back for the rope or pulls.
TEST_F(HillStation, TwoPlayersWithTheBasketStayInOnePicture)
{
    constexpr CKVector3 k_vOn = {-1, 0, 0};
    const CKHkTelepherTowed& rCar = BuildBasket();
    const CKSrvCamera& rView = *Pages().m_pSrvCamera;
    std::array<VirtualPad, 2> aPads;
    const CKVector3 vHandle = BringTwoToBasket(rCar);
    GetHero(1).PlaceAt(vHandle + k_vOn * 7.0f + k_vUpwards, k_vOn);
    f32 unseen = 0.0f, leastAhead = 1.0f;
    const auto watch = [&](f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += m_fFrame)
        {
            Go(k_vStay, m_fFrame);
            leastAhead = std::min(leastAhead, DotVector3(GetUnit(FlattenXZ(rView.m_vAt)), k_vOn));
            for (const u32 slot : {0u, 1u})
                if (rView.TestSphereInFrustum({GetHero(slot).GetPosition() + k_vUpwards, 0.1f},
                                              CKSrvCamera::k_TopPlane) == CKSrvCamera::k_Outside)
                    unseen += m_fFrame;
        }
    };
    watch(4.0f);
    EXPECT_EQ(rCar.GetRider(), &GetHero(0));
    GetHero(1).PlaceAt(vHandle - k_vUpwards * rCar.m_fHandleHeight, k_vOn);
    aPads[1].Press(platform::PadButton::West);
    aPads[1].Move(platform::PadAxis::LeftY, -1.0f);
    watch(12.0f);
    EXPECT_NEAR(GetHero(0).GetPosition().y, Hill::k_fPlanks, 0.1f);
    EXPECT_LT(unseen, 0.5f);
    EXPECT_GT(leastAhead, 0.8f);
}

TEST_F(HillStation, WhoeverRunsOnBelowTheBasketStaysOnTheBrink)
{
    BuildBasket();
    Begin({3.0f, Hill::k_fChapel, Hill::k_fWay}, {-1, 0, 0});
    Go(k_vStay, 6.0f); // the view turns to the basket and back
    const f32 ground = GetPlace().y;
    for (const f32 z : {36.0f, 37.8f, 38.6f, 39.2f})
        for (const f32 aside : {-0.1f, 0.0f, 0.3f})
        {
            Begin({3.0f, Hill::k_fChapel, z}, {-1, 0, aside});
            Go({-1, 0, aside}, 2.0f);
            EXPECT_LT(GetPlace().x, 2.0f);
            EXPECT_GT(GetPlace().y, ground - 0.2f)
                << z << ", " << aside << ": " << GetPlace().x << ", " << GetPlace().z;
        }
}

TEST_F(HillStation, JossGetsOutAtTheTopAlthoughOrlaRunsOnIntoTheGap)
{
    PullJossUp(7.0f);
    GetHero(1).PlaceAt({-5.0f, Hill::k_fChapel - Hill::k_fGapDepth, Hill::k_fWay}, {-1, 0, 0});
    Go(k_vStay, 6.0f);
    EXPECT_NEAR(GetHero(0).GetPosition().y, Hill::k_fPlanks, 0.1f) << GetHero(0).GetPosition().x;
    EXPECT_FALSE(GetHero(0).GetOwner());
}

// Two mirrors that stand right lead the light of the lamp to the lock. The way stays open, and the lock lit.
TEST_F(HillStation, TheLampOfTheChapelOpensTheWay)
{
    const u32 first = BuildChapelLight();
    const auto& rLock = Get<CKHkLightReceptacle>();
    const auto& rDoor = Get<CKHkDoor>();
    const auto turn = [](CKHkOrientableMirror& a_rMirror, f32 a_fPan, f32 a_fTilt)
    {
        a_rMirror.m_fEnabledPan = a_fPan;
        a_rMirror.m_fEnabledTilt = a_fTilt;
        a_rMirror.SetEnabled(true);
    };
    turn(Get<CKHkOrientableMirror>(first), 52.8f, 0.0f);
    Go(k_vStay, 3.0f);
    EXPECT_FALSE(Get<CKHkFixedMirror>().IsLit()) << "a stone stands in the light";
    Push(FindBale({-38.5f, 0, 12.5f}), {-1, 0, 0}, 2);
    const CKVector3 vFixed = Get<CKHkFixedMirror>().GetAimSpot();
    turn(Get<CKHkOrientableMirror>(first), 57.8f, 0.0f);
    Go(k_vStay, 1.0f);
    EXPECT_LT(DistanceVector3(Get<CKHkOrientableMirror>(first).m_pRay->m_v3BeamEnd, vFixed), 1.2f)
        << "light that misses it lands next to it";
    EXPECT_FALSE(Get<CKHkFixedMirror>().IsLit());
    turn(Get<CKHkOrientableMirror>(first), 52.8f, 0.0f);
    Go(k_vStay, 3.0f);
    EXPECT_TRUE(Get<CKHkFixedMirror>().IsLit());
    EXPECT_FALSE(rLock.IsLit());
    turn(Get<CKHkOrientableMirror>(1 - first), 19.1f, 12.0f);
    Go(k_vStay, 4.0f);
    EXPECT_TRUE(rLock.IsLit());
    EXPECT_TRUE(rDoor.IsOpenWanted());
    CKQ4GameManager::Get()->RestartLevel();
    Go(k_vStay, 0.2f);
    EXPECT_TRUE(rLock.IsLit());
    EXPECT_FALSE(rDoor.IsClosed());
}

TEST_F(HillStation, FriendsKeepOffTheStepOfAMirror)
{
    const CKMatrix mirror = Get<CKHkOrientableMirror>(BuildChapelLight()).m_pNode->GetWorldMatrix();
    GetHero(1).PlaceAt(TransformPoint(mirror, {0, 0, -6}), mirror.at);
    Begin(TransformPoint(mirror, {0, 0, -5}), mirror.at);
    GetHero(1).SetFollowerHold(false);
    for (const CKVector3& vTo : {CKVector3{1, 0, -3}, {-1, 0, -3}, {-2, 0, -1.5f}, {1.5f, 0, -2}})
    {
        for (u32 i = 0; i < 14; ++i)
        {
            CKVector3 vWay = FlattenXZ(TransformPoint(mirror, vTo) - GetPlace());
            Go(NormalizeVector3(vWay) > 0.4f ? vWay : k_vStay, 0.1f);
        }
        Go(k_vStay, 1.5f);
        const CKVector3 vOrla = InverseTransformPoint(mirror, GetHero(1).GetPosition());
        EXPECT_FALSE(std::abs(vOrla.x) < 0.6f && vOrla.z < 0.0f && vOrla.z > -2.2f) << vOrla.x << ", " << vOrla.z;
    }
}

// He looks for the next hold above it, and doesn't climb into the wall behind.
TEST_F(HillStation, NobodyStandsOnAShelfThatFalls)
{
    constexpr f32 k_fWall = 10.8f;
    Build(AddFallingLedges);
    Begin({-31.3f, Hill::k_fChapel, k_fWall + 0.7f}, {0, 0, -1});
    for (const f32 seconds : {0.5f, 2.0f})
    {
        PressKey(Key::Space);
        Go(k_vStay, 0.15f);
        ReleaseKey(Key::Space);
        Go(k_vStay, seconds);
    }
    EXPECT_GT(GetPlace().z, k_fWall);
}

TEST_F(HillStation, WhoHangsFromTheFallingShelfHopsOnWithTwoPresses)
{
    Build(AddFallingLedges);
    for (const f32 pause : {0.1f, 0.2f, 0.4f})
    {
        Begin({-31.3f, Hill::k_fChapel, 11.5f}, {0, 0, -1});
        PressKey(Key::Space);
        Go(k_vStay, 0.15f);
        ReleaseKey(Key::Space);
        Go(k_vStay, 0.6f);
        for (u32 i = 0; i < 2; ++i)
        {
            TapKey(Key::Space);
            Go(k_vStay, pause);
        }
        Go(k_vStay, 1.0f);
        TapKey(Key::Space); // up from the edge
        Go(k_vStay, 1.5f);
        EXPECT_NEAR(GetPlace().y, Hill::k_fChapel + k_fHillLedge, 0.1f) << pause;
    }
}

// However fast.
TEST_F(HillStation, WhoeverDivesOnTheLiftHasHisFriendWithHim)
{
    struct Dive
    {
        f32 m_fRate; // frames a second
        f32 m_fTap;
    };
    Build([](Workshop& a_rShop) { AddHillLift(a_rShop.m_rWorld, a_rShop); });
    m_bDraws = false;
    auto& rLift = Get<CKHkQ4StepPlatformAirlock>();
    for (const u32 i : {1u, 2u})
        GetHero(i).SetFollowerHold(false);
    for (const auto& [rate, tap] : {Dive{60.0f, 0.2f}, {144.0f, 0.4f}, {15.0f, 0.2f}})
    {
        SetFrameRate(60.0f);
        SendMessage(rLift, CKHkQ4StepPlatformAirlock::k_MsgSinkB);
        Go(k_vStay, 4.0f);
        const CKVector3 vPan = rLift.m_apNodes[0]->GetWorldPosition() + k_vWorldUp * 0.1f;
        Begin(vPan + CKVector3{0.9f, 0, 0.9f}, {0, 0, 1});
        GetHero(1).PlaceAt(vPan, {0, 0, 1});
        for (u32 i = 0; i < 200 && rLift.IsLit(); ++i)
            Go(k_vStay, 0.1f);
        for (u32 i = 0; i < 200 && !rLift.IsLit(); ++i)
            Go(k_vStay, 0.1f);
        SetFrameRate(rate);
        for (const Key eKey : {Key::Space, Key::Space, Key::R})
        {
            PressKey(eKey);
            Go(k_vStay, 0.07f);
            ReleaseKey(eKey);
            Go(k_vStay, tap);
        }
        Go(k_vStay, 1.0f);
        EXPECT_EQ(rLift.GetStepOfA(), 1) << rate << " frames a second, a tap every " << tap;
    }
}

TEST_F(HillStation, WhoeverStandsBeforeTheLiftOrOnItsEdgeIsntSeenFromAbove)
{
    constexpr f32 k_fSteep = 0.7f; // of the way that the view looks
    constexpr CKVector3 k_vAhead = {1, 0, 0}, k_vGround = {0, -2.4f, 0};
    Build([](Workshop& a_rShop) { AddHillLift(a_rShop.m_rWorld, a_rShop); });
    const CKVector3 vPan = Get<CKHkQ4StepPlatformAirlock>().m_apNodes[0]->GetWorldPosition() + k_vWorldUp * 0.1f;
    CKQ4GameManager::Get()->SetPlayerCount(2);
    SetFrameRate(15.0f);
    Go(k_vStay, 0.3f);
    for (const CKVector3& vPlace : {k_vGround + k_vAhead * 2.5f, k_vAhead * 1.7f})
    {
        GetHero(1).PlaceAt(vPan + k_vGround + k_vAhead * 5.5f, k_vAhead);
        Begin(vPan + vPlace, k_vAhead);
        Go(k_vStay, 1.5f);
        EXPECT_GT(Pages().m_pSrvCamera->m_vAt.y, -k_fSteep) << vPlace.y;
    }
}

TEST_F(HillStation, WhoeverRunsOnStaysOnTheLift)
{
    constexpr f32 k_fHigh = 2.4f, k_fRunUp = 4.0f;
    Build([](Workshop& a_rShop) { AddHillLift(a_rShop.m_rWorld, a_rShop); });
    m_bDraws = false;
    const CKVector3 vPan = Get<CKHkQ4StepPlatformAirlock>().m_apNodes[0]->GetWorldPosition() + k_vWorldUp * 0.1f;
    for (const f32 rate : {15.0f, 60.0f})
        for (const CKVector3& vWay : {CKVector3{0, 0, -1}, CKVector3{-1, 0, 0}})
            for (const bool bUpThere : {false, true})
            {
                SetFrameRate(rate);
                Begin(bUpThere ? vPan : vPan - k_vWorldUp * k_fHigh - vWay * k_fRunUp, vWay);
                for (const f32 time : {0.3f, 1.5f})
                {
                    TapKey(Key::Space);
                    Go(vWay, time);
                }
                EXPECT_NEAR(GetPlace().y, vPan.y, 0.1f) << vWay.x << " at " << rate << (bUpThere ? ", from there" : "");
            }

    // Straight from the gate one comes to the corner with the rails, and is led to where they leave it open.
    constexpr CKVector3 k_vToCorner = {-1, 0, 0};
    Begin({-34.2f, Hill::k_fChapel + 0.1f, Hill::k_fRampZ}, k_vToCorner);
    for (const f32 time : {0.8f, 0.3f, 1.0f, 0.3f, 1.0f})
    {
        Go(k_vToCorner, time);
        TapKey(Key::Space);
    }
    EXPECT_GT(GetPlace().y, vPan.y - 0.1f) << GetPlace().x << ", " << GetPlace().z;
}

TEST_F(HillStation, WhoeverRunsToTheCourtsGateGetsPastTheApples)
{
    constexpr f32 k_fChest = -5.0f;
    Build(
        [](Workshop& a_rShop)
        {
            AddCastle(a_rShop);
            AddHillLift(a_rShop.m_rWorld, a_rShop);
            AddHillBonuses(a_rShop);
            AddHillFinds(a_rShop);
        });
    m_bDraws = false;
    const Land land(GetLieOfHill);
    for (const auto& [vFrom, turn] :
         {std::pair(CKVector3{-34.5f, 0, -2.0f}, 135.0f), {{-35.2f, 0, 0}, 135.0f}, {{-33.0f, 0, -8.0f}, 45.0f}})
    {
        Begin(land.Drop(vFrom), GetBearing(turn));
        Go(GetBearing(turn), 4.0f);
        EXPECT_GT((k_fChest - GetPlace().z) * (vFrom.z - k_fChest), 1.0f) << vFrom.x << ", " << vFrom.z;
    }
}

TEST_F(HillStation, WhoeverFindsHoneyOrRestsHearsWhatForOnce)
{
    constexpr CKVector3 k_vHoney = {30.2f, 0, -12.6f};
    Build(
        [](Workshop& a_rShop)
        {
            AddHillLamps(a_rShop);
            AddHillBonuses(a_rShop);
        });
    const Land land(GetLieOfHill);
    CKVector3 vSeat;
    Get<CKHkSavePoint>().m_apSeats[0]->GetWorldPosition(vSeat);
    for (const auto& [vPlace, sWords] :
         {std::pair(land.Drop(k_vHoney), u"More honey"), {vSeat + k_vWorldUp * 0.1f, u"A rest!"}})
        for (const bool bFirst : {true, false})
        {
            Begin(land.Drop(GetHillWay(20.0f)).m_vPoint, {0, 0, 1});
            Go(k_vStay, 4.0f); // until all has been said
            Begin(vPlace, {0, 0, 1});
            bool bSaid = false;
            for (u32 i = 0; i < 40; ++i, bSaid |= IsSaid(sWords))
                Go(k_vStay, 0.1f);
            EXPECT_EQ(bSaid, bFirst) << vPlace.x;
        }
}
