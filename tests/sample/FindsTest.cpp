// What lies and hangs beside the ways: everybody gets it who strikes or dives as he naturally would.

#include "core/CKUtils.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKLocText.h"
#include "levelobjects/CKHkBasicBonus.h"
#include "levelobjects/CKHkBonusDistributor.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "levelobjects/collectibles/CKGrpQ4BurriedBonus.h"
#include "levelobjects/collectibles/CKHkQ4BurriedBonus.h"
#include "sample/levels/AppleRack.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/BuriedSacks.h"
#include "sample/levels/LarkCages.h"
#include "script/speech/CKSrvSekensor.h"
#include "showcase/CKHkShowHint.h"
#include "tests/sample/Climber.h"
#include "tests/sample/LonePlace.h"
#include "tests/support/Hands.h"

namespace
{
constexpr Place k_Spot = {{0, 0, 6}};

class Finds : public Climber
{
protected:
    void Build(const std::function<void(Workshop& a_rShop, const Place& a_rSpot)>& a_rAdd)
    {
        const auto getLand = [](const CKVector3&) { return Land::Knot{5.0f, 1000.0f, 100.0f}; };
        WriteLonePlace(m_Data.m_Path, {Land(getLand)},
                       [&](Workshop& a_rShop)
                       {
                           a_rShop.AddHeroes({{0, 0, -6}});
                           a_rAdd(a_rShop, a_rShop.m_Stage.m_Land.Drop(k_Spot));
                           a_rShop.Finish();
                       });
        Start();
        m_bDraws = true;
    }
    void BuildHeapWithKeys()
    {
        Build(
            [](Workshop& a_rShop, const Place& a_rSpot)
            {
                AddBonuses(a_rShop);
                const BuriedSacks sacks(a_rShop);
                sacks.Put(a_rSpot, BuriedSacks::k_Pennies);
                sacks.ShowKeys(a_rSpot);
            });
    }
    void Strike(f32 a_fDistance, f32 a_fAngle) // past it by so much
    {
        m_bDraws = false;
        Begin(k_Spot.m_vPoint - CKVector3{0, 0, a_fDistance}, GetBearing(a_fAngle));
        m_bDraws = true;
        TapKey(Key::F);
        Go({}, 0.5f);
    }
    static bool IsSackUp()
    {
        return std::ranges::any_of(Get<CKGrpQ4BurriedBonus>().m_MemberPool.m_apItems,
                                   [](const auto* a_pSack) { return !a_pSack->m_pNode->IsHidden(); });
    }
};
} // namespace

TEST_F(Finds, ABlowFreesALarkAlsoFromAStepOffAndPastIt)
{
    Build(
        [](Workshop& a_rShop, const Place& a_rSpot)
        {
            LarkCages larks(a_rShop);
            larks.AddZone({.m_aCages = {larks.PutCrook(a_rSpot)},
                           .m_avFlight = LarkCages::FlyRound({a_rSpot.ToWorld({0, 4, 0})}, a_rSpot, 6.0f),
                           .m_ui32Look = 1});
        });
    const auto& rCages = Get<CKGrpQ4BirdCage>();
    for (const auto& [distance, angle] :
         {std::pair(1.2f, -50.0f), {1.2f, 50.0f}, {1.6f, -40.0f}, {1.6f, 40.0f}, {2.0f, 15.0f}})
    {
        CKQ4GameManager::Get()->RestartLevel();
        Go({}, 0.5f);
        ASSERT_EQ(rCages.CountBirds(0, false), 1u);
        Strike(distance, angle);
        EXPECT_EQ(rCages.CountBirds(0, false), 0u) << distance << " m, " << angle;
    }
}

// It comes up below their feet, or behind them.
TEST_F(Finds, ABlowOpensASackFromWhereOneHasDived)
{
    Build(
        [](Workshop& a_rShop, const Place& a_rSpot)
        {
            AddBonuses(a_rShop);
            BuriedSacks(a_rShop).Put(a_rSpot, BuriedSacks::k_Pennies);
        });
    CKQ4GameManager::Get()->SetPlayerCount(2);
    struct Keys
    {
        Key m_eJump, m_eDive, m_eStrike;
    };
    constexpr Keys k_aKeys[] = {{Key::Space, Key::R, Key::F}, {Key::RightControl, Key::L, Key::RightShift}};
    for (const u32 hero : {0u, 1u})
        for (const f32 past : {-0.8f, 0.0f, 0.2f, 0.8f})
        {
            CKQ4GameManager::Get()->RestartLevel();
            Go({}, 0.5f);
            GetHero(1 - hero).PlaceAt(k_Spot.m_vPoint + CKVector3{4, m_fGround, 0}, {0, 0, 1});
            GetHero(hero).PlaceAt(k_Spot.m_vPoint + CKVector3{0, m_fGround, past}, {0, 0, 1});
            Go({}, 0.3f);
            for (const Key eKey : {k_aKeys[hero].m_eJump, k_aKeys[hero].m_eJump, k_aKeys[hero].m_eDive})
            {
                TapKey(eKey);
                Go({}, 0.2f);
            }
            Go({}, 1.5f);
            ASSERT_TRUE(IsSackUp()) << hero << ", " << past;
            TapKey(k_aKeys[hero].m_eStrike);
            Go({}, 0.5f);
            EXPECT_FALSE(IsSackUp()) << hero << ", " << past;
        }
}

// She is shoved aside, and he comes down beside it.
TEST_F(Finds, AFriendOnTheHeapDoesntKeepItsPlayerFromDigging)
{
    BuildHeapWithKeys();
    const auto readsKeys = [] { return IsA<CKHkShowHint>(CKQ4GameManager::Get()->GetHeroClaim(0).m_pObject); };
    Begin(k_Spot.m_vPoint - CKVector3{0, 0, 1.8f}, {0, 0, 1});
    EXPECT_TRUE(readsKeys());
    GetHero(1).PlaceAt(k_Spot.m_vPoint + k_vUpwards * m_fGround, {1, 0, 0});
    Go({}, 0.3f);
    for (u32 jump = 0; jump < 2; ++jump)
    {
        TapKey(Key::Space);
        Go({0, 0, 1}, 0.2f);
    }
    EXPECT_FALSE(IsSackUp());
    EXPECT_TRUE(readsKeys());
    TapKey(Key::R);
    Go({}, 1.0f);
    EXPECT_TRUE(IsSackUp());
    EXPECT_FALSE(readsKeys());
}

TEST_F(Finds, WhoeverPressesTooEarlyOrTooLateForADiveHearsHowOneDigs)
{
    BuildHeapWithKeys();
    m_bDraws = false;
    const auto hears = []
    {
        const CKLocText* pLine = Pages().m_pSrvSekensor->GetCurrentLineText();
        return pLine && std::u16string_view(pLine->GetText()).starts_with(u"Only a dive");
    };
    struct Try
    {
        f32 m_fRate, m_fBetween, m_fLater;
        bool m_bMissed;
    };
    for (const auto& [rate, between, later, missed] : {Try{60.0f, 0.9f, 0.2f, true},
                                                       {144.0f, 0.2f, 0.9f, true},
                                                       {60.0f, 0.1f, 0.1f, false},
                                                       {8.0f, 0.2f, 0.2f, false}})
    {
        SetFrameRate(rate);
        Begin(k_Spot.m_vPoint - CKVector3{0, 0, 2.0f}, {0, 0, -1});
        TapKey(Key::Space);
        Go({}, between);
        TapKey(Key::Space);
        Go({}, later);
        TapKey(Key::R);
        Go({}, 0.3f);
        EXPECT_EQ(hears(), missed) << between << ", " << later;
        Go({}, 6.0f);
    }
}

TEST_F(Finds, APotReachesWhoeverRunsPastBeforeItLooksTiedToHim)
{
    Build(
        [](Workshop& a_rShop, const Place& a_rSpot)
        {
            AddBonuses(a_rShop);
            PutBonuses(a_rShop.m_Stage, CKQ4GameManager::k_Potion, std::array{a_rSpot.m_vPoint});
        });
    const auto& rapBonuses =
        Pages().m_pLoadingManager->GetObjectsOfFile(CKHkBasicBonus::k_FullClassId, CKLevelFile::Level);
    const auto flies = [&]
    {
        return std::ranges::any_of(rapBonuses,
                                   [](const auto* a_p)
                                   {
                                       const auto& rBonus = static_cast<const CKHkBasicBonus&>(*a_p);
                                       return rBonus.IsCollected() && !rBonus.IsHidden();
                                   });
    };
    Begin(k_Spot.m_vPoint + CKVector3{1, 0, -6}, {0, 0, 1});
    f32 flight = 0.0f;
    for (u32 i = 0; i < 120; ++i)
    {
        Go({0, 0, 1}, m_fFrame);
        flight += flies() ? m_fFrame : 0.0f;
    }
    EXPECT_GT(flight, 0.0f);
    EXPECT_LT(flight, 0.35f);
}

TEST_F(Finds, ABlowBuysAnAppleWhereverItsPriceIsRead)
{
    Build(
        [](Workshop& a_rShop, const Place& a_rSpot)
        {
            AddBonuses(a_rShop);
            AddAppleRack(a_rShop, {a_rSpot.m_vPoint, 180.0f});
        });
    auto& rRack = Get<CKHkBonusDistributor>();
    rRack.m_ui8Price = 0;
    for (const CKVector3& vFrom : {CKVector3{0, 0, -2.7f}, {0.9f, 0, -2.4f}, {-0.9f, 0, -2.4f}})
    {
        rRack.OnLevelRestart();
        const u32 before = rRack.GetRemaining();
        Begin(k_Spot.m_vPoint + vFrom, {0, 0, 1});
        TapKey(Key::F);
        Go({}, 0.5f);
        EXPECT_LT(rRack.GetRemaining(), before) << vFrom.x << ", " << vFrom.z;
    }
}
