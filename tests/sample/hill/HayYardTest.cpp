// The hay yard, with its bales and levers.

#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "mechanisms/CKHkDoor.h"
#include "render/CNode.h"
#include "sample/props/HayBales.h"
#include "showcase/CKHkShowHint.h"
#include "showcase/CShowObstacles.h"
#include "tests/sample/hill/HillStation.h"
#include "tests/support/Speaking.h"

namespace
{
class HillHayYard : public HillStation
{
protected:
    void SetUp() override
    {
        Build(
            [](Workshop& a_rShop)
            {
                HayBales bales(a_rShop);
                AddHayYard(a_rShop, bales);
            });
    }
};
} // namespace

TEST_F(HillHayYard, FromABaleOneReachesTheLeverThatOpensTheHayYard)
{
    constexpr f32 k_fLedge = Hill::k_fYards + 3.7f, k_fInAHurry = 0.1f;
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

TEST_F(HillHayYard, WhoeverStandsBesideABaleReadsWhereToTakeHoldOfItUntilItHasMoved)
{
    const CKHkPushStack& rBale = FindBale({34.5f, 0, -17.5f});
    const auto getClaim = [&](const CKVector3& a_vFrom, const CKVector3& a_vLook) -> const CKBaseObject*
    {
        Begin(rBale.GetFoot() + a_vFrom, a_vLook);
        Go({}, 0.4f);
        return CKQ4GameManager::Get()->GetHeroClaim(0).m_pObject;
    };
    const CKVector3 vBeside = {-0.9f, 0, 0.9f}, vBefore = {-0.9f, 0, 0}, vOn = {1, 0, 0};
    EXPECT_TRUE(IsA<CKHkShowHint>(getClaim(vBeside, vOn)));
    EXPECT_EQ(getClaim(vBefore, vOn), &rBale);
    Push(rBale, vOn, 1);
    EXPECT_FALSE(IsA<CKHkShowHint>(getClaim(vBeside, vOn)));
}

TEST_F(HillHayYard, WhoeverWalksOnOverTheLoftsEdgeHangsThereAndLetsGo)
{
    constexpr CKVector3 k_vOff = {-1, 0, 0};
    Begin({42.0f, Hill::k_fYards + 3.7f, -17.4f}, k_vOff);
    Go(k_vOff, 2.5f);
    EXPECT_TRUE(GetHero().IsClimbing());
    TapKey(Key::E);
    Go({}, 1.0f);
    EXPECT_NEAR(GetPlace().y, Hill::k_fYards, 0.1f);
}

TEST_F(HillHayYard, AFriendHelpsTheTallBaleUpToTheSecondLever)
{
    constexpr f32 k_fStep = Hill::k_fYards + 1.0f, k_fTower = Hill::k_fYards + 5.7f;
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

TEST_F(HillHayYard, AFriendLeftInTheFirstYardComesToLiftFromAnySide)
{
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

TEST_F(HillHayYard, TwoPlayersWhoHoldTheTallBaleLiftItFromAnySide)
{
    const CKHkPushStack& rBale = FindBale({33.5f, 0, -12.5f});
    Push(rBale, {1, 0, 0}, 5);
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Go(k_vStay, 0.3f);
    const CKVector3 vFoot = rBale.GetFoot();
    // Whoever presses while the other one still reaches for it has to press once more.
    const std::tuple<CKVector3, CKVector3, f32> aPlaces[] = {{{-0.85f, 0, -0.3f}, {-0.1f, 0, -0.95f}, 0.0f},
                                                             {{-0.85f, 0, 0.3f}, {-0.1f, 0, 0.95f}, 0.2f},
                                                             {{0, 0, -0.85f}, {-0.95f, 0, 0}, 0.8f},
                                                             {{-0.85f, 0, 0}, {-1.2f, 0, -1.2f}, 0.8f}};
    for (const auto& [vFirst, vSecond, later] : aPlaces)
    {
        GetHero(0).PlaceAt(vFoot + vFirst, GetUnit(-vFirst));
        GetHero(1).PlaceAt(vFoot + vSecond, {1, 0, 0});
        Go(k_vStay, 0.3f);
        PressKey(Key::F);
        Go(k_vStay, later);
        PressKey(Key::RightShift);
        if (later < 0.5f)
        {
            Go(k_vStay, 0.8f);
            ReleaseKey(Key::RightShift);
            Go(k_vStay, 0.2f);
            PressKey(Key::RightShift);
        }
        Go(k_vStay, 2.5f);
        EXPECT_EQ(rBale.GetState(), CKHkPushStack::k_TeamPush) << vSecond.x << ", " << vSecond.z;
        ReleaseKey(Key::F);
        ReleaseKey(Key::RightShift);
        Go({-1, 0, 0}, 0.5f);
        Go(k_vStay, 1.0f); // it falls back
        EXPECT_FALSE(GetHero(0).GetOwner() || GetHero(1).GetOwner());
    }
}

// Nor does it hide anybody.
TEST_F(HillHayYard, TheTallBaleStaysInSightOfWhoeverUsesIt)
{
    CKQ4GameManager::Get()->SetPlayerCount(2);
    CKHkPushStack& rBale = FindBale({33.5f, 0, -12.5f});
    auto& rShown = static_cast<CShowObstacles&>(*rBale.m_pNode->m_pFirstGeometry);
    constexpr f32 k_fStair = 2.0f, k_fStep = 1.0f;
    const std::tuple<CKVector3, CKVector3, CKVector3, bool> aPlaces[] = {
        {{39.5f, k_fStep, -12.5f}, {39.5f, k_fStair, -11.7f}, {37.0f, 0, -10.6f}, true}, // about to jump onto it
        {{38.5f, 0, -12.5f}, {37.65f, 0, -12.5f}, {38.5f, 0, -11.65f}, true},            // they lift it
        {{35.5f, 0, -12.5f}, {36.4f, 0, -12.4f}, {37.0f, 0, -10.6f}, false}};
    for (const auto& [vBale, vFirst, vSecond, bStays] : aPlaces)
    {
        rBale.m_v3HomePosition = vBale + k_vWorldUp * Hill::k_fYards;
        SendMessage(rBale, CKHkPushStack::k_MsgGoHome);
        GetHero(1).PlaceAt(vSecond + k_vWorldUp * Hill::k_fYards, {0, 0, -1});
        Begin(vFirst + k_vWorldUp * Hill::k_fYards, {0, 0, -1});
        Go(k_vStay, 2.0f);
        EXPECT_EQ(rShown.GetPieces().front().IsWhole(), bStays) << vBale.x;
    }
}

TEST_F(HillHayYard, TheTallBaleIsNamedOnceTheViewShowsIt)
{
    constexpr CKVector3 k_vAhead = {0, 0, 1};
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

TEST_F(HillHayYard, NoFriendGetsOverAClosedDoor)
{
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

TEST_F(HillHayYard, WhoHasLostHisFriendComesBackOnTheSameSideOfTheDoor)
{
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Begin({37.0f, Hill::k_fYards, -12.0f}, {1, 0, 0});
    Go({}, 4.0f);
    const f32 z = GetHero(1).GetPosition().z;
    EXPECT_TRUE(z > -14.5f && z < -8.5f) << z;
}
