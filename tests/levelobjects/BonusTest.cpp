#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "levelobjects/CKBonusConfigTypeBase.h"
#include "levelobjects/CKBonusData.h"
#include "levelobjects/CKSrvBonus.h"
#include "tests/levelobjects/BonusMeadow.h"

#include <map>

namespace
{
class Thrower : public CKClass<Thrower, CKSrvBonusBase, 1, 1001>
{
public:
    void SpawnBonus(u32, const CKVector3& a_vStart, const CKVector3& a_vLaunch, bool a_bPlaySound) override
    {
        m_avLandings.push_back(a_vStart + CKVector3{a_vLaunch.x, 0, a_vLaunch.z});
        m_ui32Sounds += a_bPlaySound;
    }
    void SpawnBonusFlying(u32, const CKVector3&, const CKVector3&, CKHeroAccess&, bool) override {}
    std::vector<CKVector3> m_avLandings;
    u32 m_ui32Sounds = 0;
};
} // namespace

// Around the origin, by the direction in which they land, and how far from it.
TEST(BonusTest, LayoutsSpreadThem)
{
    CKBonusConfigTypeStar star;
    star.m_fSpread = 0.0f;
    star.m_fFirstRadius = 1.0f;
    star.m_fSecondRadius = 3.0f;
    CKBonusConfigTypeCone cone;
    cone.m_fAngle = 90.0f;
    cone.m_fNearRadius = cone.m_fFarRadius = 1.0f;
    struct Case
    {
        u32 m_ui32Layout;
        u8 m_ui8Arms;
        u32 m_ui32Count;
        std::vector<std::pair<i32, i32>> m_aExpected; // degrees from the throw's direction, metres
    };
    EngineBox engine;
    for (const Case& c : {Case{0, 3, 6, {{240, 1}, {240, 3}, {120, 1}, {120, 3}, {0, 1}, {0, 3}}},
                          {0, 4, 2, {{270, 1}, {180, 1}}},
                          {0, 6, 0, {}},
                          {1, 0, 3, {{15, 1}, {-15, 1}, {-45, 1}}}})
    {
        Thrower thrower;
        thrower.m_apLayouts = {&star, &cone};
        star.m_ui8Arms = c.m_ui8Arms;
        CKBonusData data;
        data.m_aEntries = {{1, c.m_ui32Count, c.m_ui32Count, c.m_ui32Layout}};
        thrower.SpawnBonuses(data, {5, 0, 5}, {0, 0, 2}, {10, 0, 0});
        ASSERT_EQ(thrower.m_avLandings.size(), c.m_aExpected.size());
        EXPECT_EQ(thrower.m_ui32Sounds, std::min(c.m_ui32Count, 1u));
        for (std::size_t i = 0; i < c.m_aExpected.size(); ++i)
        {
            const f32 angle = (90.0f + f32(c.m_aExpected[i].first)) * k_fPi / 180.0f;
            const CKVector3 vExpected =
                CKVector3{10, 0, 0} + CKVector3{std::cos(angle), 0, std::sin(angle)} * f32(c.m_aExpected[i].second);
            EXPECT_LT(DistanceVector3(thrower.m_avLandings[i], vExpected), 0.01f) << c.m_ui32Layout << ' ' << i;
        }
    }
}

TEST(BonusTest, CountsAndDelaysAreAsOrdered)
{
    EngineBox engine;
    Thrower thrower;
    CKBonusConfigTypeStar star;
    thrower.m_apLayouts = {&star};
    CKTimer timer;
    timer.m_i32Mode = CKTimer::k_Running;
    const auto throwSome = [&](std::vector<CKBonusData::Entry> a_aEntries, f32 a_fDelay, u8 a_ui8Flags = 0)
    {
        CKBonusData data;
        data.m_aEntries = std::move(a_aEntries);
        data.m_fDelay = a_fDelay;
        data.m_ui8Flags = a_ui8Flags;
        thrower.m_avLandings.clear();
        thrower.SpawnBonusesAt(data, {}, {0, 0, 1});
        return thrower.m_avLandings.size();
    };
    const auto waitFor = [&](f32 a_fSeconds)
    {
        timer.m_afFrameTime[CKTimer::k_GameTime] = a_fSeconds;
        thrower.Update(timer);
        return thrower.m_avLandings.size();
    };
    std::map<std::size_t, u32> counts;
    for (u32 i = 0; i < 200; ++i)
        ++counts[throwSome({{1, 2, 5, 0}}, 0.0f)];
    EXPECT_EQ(counts.size(), 3u);
    EXPECT_TRUE(counts.contains(2) && counts.contains(4));

    for (const u8 ui8Flags : {u8(0), u8(CKBonusData::k_RandomOrder)})
    {
        EXPECT_EQ(throwSome({{1, 3, 3, 0}}, 0.2f, ui8Flags), 0u);
        EXPECT_EQ(waitFor(0.05f), 1u);
        EXPECT_EQ(waitFor(0.1f), 1u);
        EXPECT_EQ(waitFor(0.1f), 2u);
        EXPECT_EQ(waitFor(0.2f), 3u);
    }
    EXPECT_EQ(throwSome({{1, 1, 1, 0}, {1, 2, 2, 7}, {1, 1, 1, 0}}, 0.2f), 0u);
    EXPECT_EQ(waitFor(1.0f), 1u) << "a layout that doesn't exist ends it";
    throwSome({{1, 3, 3, 0}}, 0.2f);
    thrower.OnLevelStop();
    EXPECT_EQ(waitFor(2.0f), 0u);
}

// Out of somebody who is beaten, and on to a hero who walks: the same way at every frame rate.
TEST(BonusTest, FlightsDontDependOnTheFrameRate)
{
    struct Flight
    {
        CKVector3 m_vLanding;
        f32 m_fHighest = 0.0f;
        f32 m_fCaught = 0.0f; // seconds
    };
    std::vector<Flight> aFlights;
    for (const f64 rate : {15.0, 30.0, 60.0, 144.0})
    {
        BonusMeadow meadow;
        meadow.m_pPool->m_pData->m_fLifetime = 12.0f;
        meadow.Start();
        Flight& rFlight = aFlights.emplace_back();
        Pages().m_pSrvBonusBase->SpawnBonus(1, {8, 0, 8}, {1.5f, 4.5f, 0}, false);
        const CKHkBasicBonus& rBonus = *meadow.GetVisible().at(0);
        for (f64 time = 0.0; time < 1.5; time += 1.0 / rate)
        {
            meadow.StepFrame(1.0 / rate);
            rFlight.m_fHighest = std::max(rFlight.m_fHighest, rBonus.GetPlace().y);
        }
        rFlight.m_vLanding = rBonus.GetPlace();
        EXPECT_GT(rBonus.GetPlace().y, 0.4f);

        constexpr f32 k_fRun = 4.0f;
        meadow.m_pPool->TakeBonus({8, 0, 8}, false)->FlyTo({0, 3, 0}, meadow.GetHero());
        while (meadow.GetVisible().size() > 1 && rFlight.m_fCaught < 5.0f)
        {
            meadow.GetHero().PlaceAt({4.0f - k_fRun * rFlight.m_fCaught, 0, 8}, {-1, 0, 0});
            meadow.StepFrame(1.0 / rate);
            rFlight.m_fCaught += Pages().m_pClock->GetTimer().FrameTime(); // at high rates the engine waits
        }
        EXPECT_EQ(meadow.GetMoney(), 1u);
    }
    for (const Flight& rFlight : aFlights)
    {
        EXPECT_NEAR(rFlight.m_vLanding.x, 9.5f, 0.02f);
        EXPECT_NEAR(rFlight.m_fHighest, aFlights.back().m_fHighest, 0.08f);
        EXPECT_NEAR(rFlight.m_fCaught, aFlights.back().m_fCaught, 0.08f);
        EXPECT_LT(rFlight.m_fCaught, 1.1f);
    }
}

TEST(BonusTest, BeaconsInSightHaveOneUntilItIsTaken)
{
    BonusMeadow meadow(6);
    meadow.m_pPool->m_fMaxDistance = 30.0f;
    std::vector<BeaconPlace> aPlaces;
    for (f32 x = -4.0f; x < 5.0f; x += 1.0f)
        aPlaces.push_back({{x, 0, 4}});
    const std::vector<CKBeaconRef> aBeacons = meadow.PutAt(aPlaces);
    meadow.Start();
    meadow.StepFrame();
    EXPECT_EQ(meadow.GetVisible().size(), 6u) << "no more than there are";
    EXPECT_EQ(meadow.m_pPool->TakeBonus({}, false), nullptr);

    meadow.GetHero().PlaceAt({0, 0, 4}, {0, 0, 1});
    meadow.Play(1.0);
    EXPECT_EQ(meadow.GetMoney(), 3u) << "the two beside it as well";
    CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
    const auto countTaken = [&]
    { return std::ranges::count_if(aBeacons, [&](const CKBeaconRef& r) { return rBeacons.GetState(r) == 1; }); };
    EXPECT_EQ(countTaken(), 3);

    struct Case
    {
        u16 m_ui16Message;
        u32 m_ui32Value;
        std::size_t m_Visible;
        i64 m_i64Taken;
    };
    for (const Case& c : {Case{CKGrpBonusPool::k_MsgTakeAway, 0, 0, 9},
                          {CKGrpBonusPool::k_MsgPutBack, 0, 6, 0},
                          {CKGrpBonusPool::k_MsgDisable, 1, 0, 0},
                          {CKGrpBonusPool::k_MsgDisable, 0, 6, 0}})
    {
        meadow.GetHero().PlaceAt({0, 0, -4}, {0, 0, 1});
        meadow.m_pPool->HandleMessage(c.m_ui16Message, c.m_ui32Value);
        meadow.StepFrame();
        EXPECT_EQ(meadow.GetVisible().size(), c.m_Visible) << c.m_ui16Message;
        EXPECT_EQ(countTaken(), c.m_i64Taken) << c.m_ui16Message;
    }
}

// What is on its way to a hero counts, also when the level begins anew meanwhile.
TEST(BonusTest, ARestartRecallsThem)
{
    BonusMeadow meadow;
    meadow.m_pPool->m_pData->m_fLifetime = 2.0f;
    meadow.Start();
    meadow.m_pPool->TakeBonus({8, 0, 8}, false)->FlyTo({}, meadow.GetHero());
    meadow.m_pPool->TakeBonus({8, 0, 8}, false);
    meadow.Play(0.1);
    EXPECT_EQ(meadow.GetMoney(), 0u);
    meadow.Loop().OnLevelRestart();
    EXPECT_EQ(meadow.GetMoney(), 1u);
    EXPECT_TRUE(meadow.GetVisible().empty());

    meadow.m_pPool->TakeBonus({8, 0, 8}, false);
    SendMessage(*CKQ4GameManager::Get()->m_pBonusGroup, CKGrpBonus::k_MsgFreeze);
    meadow.Play(3.0);
    EXPECT_EQ(meadow.GetVisible().size(), 1u) << "it doesn't grow old";
    SendMessage(*CKQ4GameManager::Get()->m_pBonusGroup, CKGrpBonus::k_MsgUnfreeze);
    meadow.Play(2.5);
    EXPECT_TRUE(meadow.GetVisible().empty());
}

// The second hero finds the fizz, and the first one drinks it.
TEST(BonusTest, FizzFliesOnToTheFirstHero)
{
    BonusMeadow meadow(2, CKQ4GameManager::k_Potion);
    meadow.Start();
    EXPECT_EQ(meadow.m_pPool->RedirectCollector(meadow.GetHero(0)), nullptr);
    EXPECT_EQ(meadow.m_pPool->RedirectCollector(meadow.GetHero(1)), &meadow.GetHero(0));
    CKHkBasicBonus& rFizz = *meadow.m_pPool->TakeBonus({8, 0, 8}, false);
    rFizz.FlyTo({}, meadow.GetHero(1));
    bool bFliesOn = false;
    for (u32 i = 0; i < 200 && !rFizz.IsHidden(); ++i)
    {
        meadow.StepFrame();
        bFliesOn |= rFizz.m_pCollector == &meadow.GetHero(0);
    }
    EXPECT_TRUE(bFliesOn && rFizz.IsHidden());
}
