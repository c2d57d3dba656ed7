// Lamps where the game is saved, and what heroes activate by being somewhere.

#include "authoring/Offers.h"
#include "authoring/SavePoints.h"
#include "core/CKStateRecord.h"
#include "engine/CKMessages.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "levelobjects/CKHkSavePoint.h"
#include "levelobjects/CKSavePointCpnt.h"
#include "tests/mechanisms/Rides.h"

namespace
{
using platform::Key;
using Phase = CKHkSavePoint::Phase;
using Lamp = CKHkSavePoint::Lamp;

constexpr CKVector2 k_vHalfSize = {1.3f, 0.8f};

// Joss steps onto the platform, and Orla comes.
class Rest : public Ride
{
public:
    void Build(MecaMeadow& a_rBox) override
    {
        auto& rLamp = a_rBox.Add<CKHkSavePoint>({});
        AddSeats(a_rBox.m_Draft, rLamp, k_vHalfSize, 0.1f);
        auto& rFloor = a_rBox.AddTop(*rLamp.m_pNode, 1.0f, 0.1f);
        for (CKVector3& rvCorner : rFloor.m_aVertices)
            rvCorner = {2.0f * k_vHalfSize.x * rvCorner.x, rvCorner.y, 2.0f * k_vHalfSize.y * rvCorner.z};
        rFloor.BuildIndex();
        rLamp.m_pPlatform = &rFloor;
        rLamp.m_pCpnt = a_rBox.m_Draft.New<CKSavePointCpnt>();
        rLamp.m_pCpnt->m_fBlockMinX = rLamp.m_pCpnt->m_fBlockMinZ = -0.5f;
        rLamp.m_pCpnt->m_fBlockMaxX = rLamp.m_pCpnt->m_fBlockMaxZ = 0.5f;
        gfx::Clip sits;
        sits.m_fDuration = 0.8f;
        sits.m_aTracks = {{{}}};
        for (const u32 i : {0u, 1u})
        {
            a_rBox.GiveClips(i);
            rLamp.m_apSitAnims[i] = AddDictionary(a_rBox.m_Draft, {sits});
        }
        for (CKEventList* pEvents : {&rLamp.m_GatherEvents, &rLamp.m_LeaveEvents})
            a_rBox.Count(*pEvents);
    }
    void Begin() override
    {
        CKQ4GameManager::Get()->SetFlag(CKQ4GameManager::k_StoryGame, m_bStory);
        m_pBox->GetHero().PlaceAt({0.2f, 0.1f, 0.4f}, {0, 0, 1});
        m_pBox->GetHero(1).PlaceAt({-2.0f, 0, 4.0f}, {0, 0, -1});
    }
    void LetKeysGo() override // or one player would wait for the other
    {
        CKQ4GameManager::Get()->SetPlayerCount(1);
        m_pBox->Hold({Key::W}, 0.2);
    }
    bool IsAt(Moment a_eMoment) override
    {
        const CKHkSavePoint& rLamp = GetNow();
        switch (a_eMoment)
        {
        case Moment::WalkingThere:
            return rLamp.GetPhase() == Phase::Gathering && m_pBox->GetHero(1).GetOwner();
        case Moment::Seated:
            return rLamp.GetPhase() == Phase::Gathering && m_pBox->GetHero().IsAnimationOwnerDriven();
        case Moment::UnderWay:
            return rLamp.GetPhase() == Phase::Saving;
        default:
            return rLamp.GetPhase() == Phase::Leaving;
        }
    }
    bool IsOver() override { return GetNow().GetPhase() == Phase::Waiting && !m_pBox->GetHero().GetOwner(); }
    CKHkSavePoint& GetNow() { return m_pBox->Get<CKHkSavePoint>(); }

    bool m_bStory = true; // with all that the lamp can do
};

class SavePoint : public testing::Test
{
protected:
    void Open(bool a_bStory)
    {
        m_Rest.m_pBox = &m_Box;
        m_Rest.Build(m_Box);
        m_Box.Open();
        m_Rest.m_bStory = a_bStory;
        CKQ4GameManager::Get()->SetFlag(CKQ4GameManager::k_StoryGame, a_bStory);
        m_Box.GetHero().PlaceAt({0, 0, 9.0f}, {0, 0, -1}); // he has begun on the platform
        m_Box.Wait(2.0f);
        m_i32Before = m_Box.CountEvents(0);
    }
    CKHkSavePoint& GetLamp() { return m_Rest.GetNow(); }
    template <class Condition>
    bool WaitFor(Condition a_IsTrue, f32 a_fLongest = 12.0f)
    {
        for (f32 time = 0.0f; !a_IsTrue() && time < a_fLongest; time += 0.05f)
            m_Box.Wait(0.05f);
        return a_IsTrue();
    }

    MecaMeadow m_Box;
    Rest m_Rest;
    i32 m_i32Before = 0;
};
} // namespace

TEST(SavePointRide, GivesHeroesBack)
{
    Rest rest;
    EndRideAtEveryMoment(rest);
}

TEST_F(SavePoint, InAStoryTheLampOpensIsLitAndOpensAgainOnce)
{
    Open(true);
    EXPECT_EQ(GetLamp().GetLamp(), Lamp::Closed);
    m_Box.GetHero().PlaceAt({0, 0, 3.0f}, {0, 0, -1});
    EXPECT_TRUE(WaitFor([&] { return GetLamp().GetLamp() == Lamp::Open; }));
    EXPECT_EQ(GetLamp().GetPhase(), Phase::Waiting);
    m_Rest.Begin();
    EXPECT_TRUE(WaitFor([&] { return GetLamp().IsSeated(0) && GetLamp().IsSeated(1); }));
    EXPECT_TRUE(WaitFor([&] { return m_Rest.IsOver(); }));
    EXPECT_FALSE(m_Box.GetHero(1).GetOwner());
    m_Box.Wait(3.0f);
    EXPECT_EQ(GetLamp().GetPhase(), Phase::Waiting);
    EXPECT_EQ(m_Box.CountEvents(0), m_i32Before + 1) << "it saves again by itself";
    EXPECT_EQ(m_Box.CountEvents(1), 1);
}

TEST_F(SavePoint, WhoeverSteersIsFreeAtOnce)
{
    Open(false);
    m_Rest.Begin();
    ASSERT_TRUE(WaitFor([&] { return m_Box.GetHero().IsAnimationOwnerDriven(); }));
    PressKey(Key::W);
    m_Box.Wait(0.1f);
    EXPECT_FALSE(m_Box.GetHero().GetOwner());
    m_Box.Wait(1.0f);
    ReleaseKey(Key::W);
    EXPECT_TRUE(WaitFor([&] { return GetLamp().GetPhase() == Phase::Waiting; }, 2.0f));
    EXPECT_FALSE(m_Box.GetHero(1).GetOwner());
}

TEST_F(SavePoint, AFriendWhoFindsNoWayIsPutOnHisSeat)
{
    Open(false);
    m_Rest.Begin();
    m_Box.GetHero(1).PlaceAt({0, 0, 60.0f}, {0, 0, -1}); // there is nothing
    EXPECT_TRUE(WaitFor([&] { return GetLamp().IsSeated(1); }));
}

TEST_F(SavePoint, AFriendWhoTakesTooLongIsPutOnHisSeat)
{
    Open(false);
    GetLamp().m_fWalkTimeLimit = 0.3f;
    m_Rest.Begin();
    m_Box.GetHero(1).PlaceAt({-14.0f, 0, -14.0f}, {0, 0, 1});
    EXPECT_TRUE(WaitFor([&] { return GetLamp().IsSeated(1); }, 2.5f));
}

TEST_F(SavePoint, NobodyWaitsForAFriendWhoIsHeld)
{
    Open(true);
    m_Rest.Begin();
    Pages().m_pCoreManager->SetObjectHeld(m_Box.GetGroup(), &m_Box.GetHero(1), true);
    EXPECT_TRUE(WaitFor([&] { return GetLamp().GetPhase() == Phase::Leaving; }, 14.0f));
    EXPECT_FALSE(GetLamp().IsSeated(1));
    EXPECT_TRUE(WaitFor([&] { return m_Rest.IsOver(); }));
}

TEST_F(SavePoint, TwoPlayersSitDownTogether)
{
    Open(false);
    CKQ4GameManager::Get()->SetPlayerCount(2);
    m_Box.Wait(0.5f);
    m_Box.GetHero(1).PlaceAt({-4.0f, 0, 4.0f}, {0, 0, 1});
    m_Box.GetHero().PlaceAt({0.2f, 0.1f, 0.4f}, {0, 0, 1});
    m_Box.Wait(3.0f);
    EXPECT_FALSE(m_Box.GetHero(1).GetOwner()) << "nobody drags the second player there";
    EXPECT_FALSE(m_Box.GetHero().IsAnimationOwnerDriven());
    m_Box.GetHero(1).PlaceAt({-0.4f, 0.1f, 0.4f}, {0, 0, 1});
    EXPECT_TRUE(WaitFor([&] { return GetLamp().IsSeated(0) && GetLamp().IsSeated(1); }));
    EXPECT_TRUE(WaitFor([&] { return m_Rest.IsOver(); }));
}

// --- What waits for heroes

TEST(HeroActivator, CountsWhoIsThere)
{
    using Activator = CKHkHeroActivator;
    using enum Activator::Who;
    using enum Activator::Compare;
    struct Case
    {
        const char* m_szWhat;
        u8 m_ui8Count;
        Activator::Who m_eWho;
        Activator::Compare m_eCompare;
        u32 m_ui32Mask;
        std::array<bool, 4> m_abMet; // by nobody, the leader, a friend, and both
    };
    const Case aCases[] = {{"two with a player", 2, Driven, AtLeast, 3, {false, false, false, true}},
                           {"no player", 1, Undriven, AtLeast, 3, {false, false, true, false}},
                           {"whoever it is", 1, Anybody, Exactly, 3, {false, true, true, false}},
                           {"nobody", 0, Anybody, AtMost, 3, {true, false, false, false}},
                           {"the leader", 1, Leader, AtLeast, 3, {false, true, false, true}},
                           {"a friend only", 1, Driven, AtLeast, 2, {false, false, false, false}},
                           {"no such rule", 0, Anybody, Activator::Compare(9), 3, {false, false, false, false}}};
    MecaMeadow box;
    for (const Case& rCase : aCases)
    {
        auto& rActivator = box.Add<Activator>({});
        rActivator.m_pDetector = &Scripts(box.m_Draft).AddZone(CKSphere{{0, 0, 0}, 2.0f});
        rActivator.m_ui8Count = rCase.m_ui8Count;
        rActivator.m_eWho = rCase.m_eWho;
        rActivator.m_eCompare = rCase.m_eCompare;
        rActivator.m_ui32HeroMask = rCase.m_ui32Mask;
    }
    box.Open();
    box.Loop().Notify(0);
    box.LeaveFriends();
    for (u32 who = 0; who < 4; ++who)
    {
        for (const u32 i : {0u, 1u})
            box.GetHero(i).PlaceAt({f32(i), 0, who >> i & 1 ? 0.0f : 8.0f}, {0, 0, 1});
        box.GetHero(2).PlaceAt({6, 0, 8}, {0, 0, 1});
        box.Wait(0.1f);
        for (u32 i = 0; i < std::size(aCases); ++i)
            EXPECT_EQ((box.Get<Activator>(u32(std::size(aCases)) - 1 - i).m_ui32Flags & Activator::k_AreThere) != 0,
                      aCases[i].m_abMet[who])
                << aCases[i].m_szWhat << ", " << who;
    }
}

TEST(HeroActivator, EachOfTwoPlayersWhoStandThereMayTakeIt)
{
    MecaMeadow box;
    box.Count(AddOffer(box.m_Draft, {{0, 0, 0}, 2.0f}, nullptr).m_ActivateEvents);
    for (const u32 i : {0u, 1u})
        box.GiveClips(i);
    box.Open();
    box.Loop().Notify(0);
    CKQ4GameManager::Get()->SetPlayerCount(2);
    for (const u32 i : {0u, 1u})
        box.GetHero(i).PlaceAt({f32(i) - 0.5f, 0, 1.0f}, {0, 0, -1});
    i32 count = 0;
    for (const Key eKey : {Key::F, Key::RightShift})
    {
        box.Wait(0.5f);
        TapKey(eKey);
        box.Wait(0.2f);
        EXPECT_EQ(box.CountEvents(0), ++count);
    }
}

TEST(HeroActivator, WhoeverRunsFromOneToTheNextTakesThat)
{
    MecaMeadow box;
    for (const f32 z : {0.0f, 4.0f})
        box.Count(AddOffer(box.m_Draft, {{0, 0, z}, 1.5f}, nullptr).m_ActivateEvents);
    for (const u32 i : {0u, 1u})
        box.GiveClips(i);
    box.Open();
    box.Loop().Notify(0);
    box.LeaveFriends();
    for (const u32 next : {1u, 0u, 1u})
    {
        const i32 i32Before = box.CountEvents(next), i32Other = box.CountEvents(1 - next);
        box.GetHero().PlaceAt({0, 0, next == 0 ? 4.0f : 0.0f}, {0, 0, 1});
        box.Wait(0.6f);
        box.GetHero().PlaceAt({0, 0, next == 0 ? 0.0f : 4.0f}, {0, 0, 1});
        box.Wait(0.15f);
        TapKey(Key::F);
        box.Wait(0.7f);
        EXPECT_EQ(box.CountEvents(next), i32Before + 1) << next;
        EXPECT_EQ(box.CountEvents(1 - next), i32Other) << next;
    }
}

TEST(HeroActivator, ActsOnceWhenItsOfferIsTaken)
{
    MecaMeadow box;
    auto& rOffer = AddOffer(box.m_Draft, {{0, 0, 0}, 2.0f}, nullptr);
    rOffer.m_ui32Flags |= CKHkHeroActivator::k_Once | CKHkHeroActivator::k_WatchesWhenOn;
    for (CKEventList* pEvents : {&rOffer.m_EnterEvents, &rOffer.m_LeaveEvents, &rOffer.m_ActivateEvents})
        box.Count(*pEvents);
    for (const u32 i : {0u, 1u})
        box.GiveClips(i);
    box.Open();
    box.Loop().Notify(0);
    CKHkHeroActivator& rNow = box.Get<CKHkHeroActivator>();
    const auto press = [&]
    {
        TapKey(Key::F);
        box.Wait(0.5f);
    };
    box.GetHero().PlaceAt({0, 0, 6.0f}, {0, 0, -1});
    box.Wait(0.5f);
    press();
    EXPECT_EQ(box.CountEvents(2), 0);
    box.GetHero().PlaceAt({0, 0, 1.0f}, {0, 0, -1});
    box.Wait(0.5f);
    EXPECT_EQ(box.CountEvents(0), 1);
    press();
    EXPECT_EQ(box.CountEvents(2), 1);
    EXPECT_EQ(box.GetHero().GetAct(), HeroAct::Idle) << "the same press was a blow as well";
    EXPECT_FALSE(rNow.IsWatching());
    press();
    EXPECT_EQ(box.CountEvents(2), 1);
    rNow.ApplyState({1, 1}); // as the game's progress may
    box.Wait(0.2f);
    press();
    EXPECT_EQ(box.CountEvents(2), 2);
}
