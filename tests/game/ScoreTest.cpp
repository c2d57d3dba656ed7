// What the adventure counts, without any display.

#include "core/CKClass.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLocText.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/hud/CKQ4InGameInterfaceLeft.h"
#include "game/progress/CKQ4Player.h"
#include "tests/support/EngineBox.h"
#include "world/CKBeaconRef.h"

#include <gtest/gtest.h>

namespace
{
CKHudRules MakeRules()
{
    CKHudRules rules;
    rules.m_fCoinMultiplierDuration = 2.0f;
    rules.m_fComboWindow = 1.0f;
    rules.m_fPanelShowDuration = 1.0f;
    rules.m_ui8StockMax = 2;
    rules.m_fStockShowDuration = 1.0f;
    rules.m_fGaugeFastFillLimit = 10.0f;
    rules.m_fGaugeBase = 20.0f;
    rules.m_fGaugeStep = 5.0f;
    rules.m_ui8GaugeMaxLevel = 3;
    rules.m_fGaugeFastFillRate = 8.0f;
    rules.m_fGaugeSlowFillRate = 2.0f;
    rules.m_fKnockOutGain = 0.5f;
    rules.m_fSpecialBase = 10.0f;
    rules.m_fSpecialStep = 5.0f;
    rules.m_ui8SpecialMaxLevel = 3;
    return rules;
}

class Score : public testing::Test
{
protected:
    Score()
    {
        Game().m_HudRules = MakeRules();
        m_Engine.Loop().OnLevelStart();
        m_Engine.StepFrame();
    }
    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    static CKQ4Player& Player() { return *Game().GetCurrentPlayer(); }
    void Wait(f32 a_fSeconds, f64 a_fFrame = EngineBox::k_fFrameTime)
    {
        for (f64 time = 0.0; time < a_fSeconds; time += a_fFrame)
            m_Engine.StepFrame(a_fFrame);
    }
    static void Collect(CKQ4GameManager::BonusKind a_eKind)
    {
        Game().OnBonusCollected(CKBeaconRef(), nullptr, 0, a_eKind);
    }

    EngineBox m_Engine{CKQ4GameManager::k_FullClassId};
};
} // namespace

TEST(Hearts, ShowHealthInQuarters)
{
    struct Case
    {
        u32 m_ui32Health;
        u32 m_ui32Maximum;
        std::array<CKHeart, 5> m_aHearts;
    };
    const Case k_aCases[] = {
        {0, 12, {{{0, 4, 1, false}, {0, 4, 1, false}, {0, 4, 1, false}, {0, 0, 1, false}, {0, 0, 1, false}}}},
        {7, 12, {{{4, 4, 0, false}, {3, 4, 1, true}, {0, 4, 2, false}, {0, 0, 2, false}, {0, 0, 2, false}}}},
        {14, 14, {{{4, 4, 0, false}, {4, 4, 0, false}, {4, 4, 0, false}, {2, 2, 1, true}, {0, 0, 2, false}}}},
    };
    for (const Case& rCase : k_aCases)
        for (u32 i = 0; i < rCase.m_aHearts.size(); ++i)
            EXPECT_EQ(CKHeart::Get(i, rCase.m_ui32Health, rCase.m_ui32Maximum), rCase.m_aHearts[i])
                << rCase.m_ui32Health << " of " << rCase.m_ui32Maximum << ", heart " << i;
}

TEST(HudRules, GaugesGrowWithTheirLevelAndRefillFastAtFirst)
{
    const CKHudRules rules = MakeRules();
    for (const auto& [ui8Level, fMaximum] :
         std::initializer_list<std::pair<u8, f32>>{{0, 10}, {1, 15}, {2, 20}, {3, 30}})
        EXPECT_EQ(rules.GetSpecialMaximum(ui8Level), fMaximum) << int(ui8Level);
    f32 gauge = 4.0f;
    EXPECT_TRUE(rules.RefillGauge(gauge, rules.GetGaugeMaximum(2), 1.0f));
    EXPECT_EQ(gauge, 10.0f) << "not beyond the limit";
    EXPECT_TRUE(rules.RefillGauge(gauge, rules.GetGaugeMaximum(2), 5.0f));
    EXPECT_EQ(gauge, 20.0f);
    EXPECT_TRUE(rules.RefillGauge(gauge, rules.GetGaugeMaximum(2), 50.0f));
    EXPECT_EQ(gauge, 30.0f);
    EXPECT_FALSE(rules.RefillGauge(gauge, rules.GetGaugeMaximum(2), 1.0f));
}

TEST_F(Score, BonusesCountWithoutDisplays)
{
    Collect(CKQ4GameManager::k_TenCoins);
    Collect(CKQ4GameManager::k_Triple);
    Collect(CKQ4GameManager::k_Coin);
    EXPECT_EQ(Game().GetMoney(), 13u);
    Wait(2.1f);
    Collect(CKQ4GameManager::k_Coin);
    EXPECT_EQ(Game().GetMoney(), 14u) << "the multiplier is over";
    EXPECT_EQ(Player().m_ui32CoinsCollected, 14u);
    EXPECT_FALSE(Game().SpendMoney(15, {}));
    EXPECT_TRUE(Game().SpendMoney(14, {}));
    EXPECT_EQ(Game().GetMoney(), 0u);

    Game().LoseHealth(200, 0, true);
    EXPECT_EQ(Game().GetHealth(), 0);
    Collect(CKQ4GameManager::k_HealthPoint);
    EXPECT_EQ(Game().GetHealth(), 1);
    Collect(CKQ4GameManager::k_HealthMaximum);
    EXPECT_EQ(Game().GetHealth(), 13);
    Collect(CKQ4GameManager::k_GaugeUpgrade);
    EXPECT_EQ(Player().m_ui8FightGaugeLevel, 1) << "nothing has to pop up first";
    for (u32 i = 0; i < 5; ++i)
        Collect(CKQ4GameManager::k_SpecialItem);
    EXPECT_EQ(Player().m_ui8SpecialGaugeLevel, 3);
    EXPECT_EQ(Game().m_fSpecialCapacity, 30.0f);
}

TEST_F(Score, AHeldEnemyDrainsTheGaugeAndCombosFillIt)
{
    Game().SetPlayerHoldingFlag(0, true);
    Wait(4.0f);
    EXPECT_NEAR(Game().GetPlayerGauge(0), 16.0f, 0.1f);
    Game().OnEnemyKnockedOut(0, {});
    EXPECT_NEAR(Game().GetPlayerGauge(0), 16.0f, 0.1f);
    Game().SetPlayerHoldingFlag(0, false);
    Game().OnEnemyKnockedOut(0, {});
    Game().OnEnemyKnockedOut(0, {});
    EXPECT_NEAR(Game().GetPlayerGauge(0), 17.5f, 0.1f) << "by those before in the same combo";
    EXPECT_EQ(Game().m_aFights[0].m_ui32Combo, 3u);
    Wait(1.1f);
    EXPECT_EQ(Game().m_aFights[0].m_ui32Combo, 0u);
    EXPECT_EQ(Player().m_ui32BestCombo, 3u);
    Game().OnEnemyKnockedOut(200, {}); // nobody's
}

TEST_F(Score, TheStockIsLostWhenItIsntUsed)
{
    for (u32 i = 0; i < 3; ++i)
        Game().IncrementStock();
    EXPECT_EQ(Game().m_ui8StockCount, 2);
    Game().DecrementStock();
    EXPECT_EQ(Game().m_ui8StockCount, 1);
    Wait(1.1f);
    EXPECT_EQ(Game().m_ui8StockCount, 0);
    Game().DecrementStock();
    EXPECT_EQ(Game().m_ui8StockCount, 0);
}

TEST_F(Score, CombosAndTheStockLastAsLongAtEveryFrameRate)
{
    for (const f64 rate : {15.0, 30.0, 100.0})
    {
        Game().OnEnemyKnockedOut(0, {});
        Game().IncrementStock();
        Wait(0.85f, 1.0 / rate);
        EXPECT_EQ(Game().m_aFights[0].m_ui32Combo, 1u) << rate;
        EXPECT_EQ(Game().m_ui8StockCount, 1) << rate;
        Wait(0.3f, 1.0 / rate);
        EXPECT_EQ(Game().m_aFights[0].m_ui32Combo, 0u) << rate;
        EXPECT_EQ(Game().m_ui8StockCount, 0) << rate;
    }
}

TEST_F(Score, NobodyMindsThatThereAreNoDisplays)
{
    CKQ4GameManager& r = Game();
    r.SetEnemyCount(3);
    EXPECT_EQ(r.m_ui32EnemyCount, 3u);
    EXPECT_FALSE(r.AddMoney(5, 1));
    r.ShowNotice(GameText::SpecialRaised, u"1/2");
    r.ShowSpecialGauge(0);
    r.SetSpecialGaugeValue(0, 1.0f);
    r.HideSpecialGauge(0);
    r.ShowPotionDisplay();
    r.HidePotionDisplay();
    r.ShowLeftPanelBriefly();
    r.ShowRightPanelBriefly();
    r.ShowCoinBurst(5, {0.5f, 0.5f});
    const CKLocText prompt;
    r.ShowInteractionPrompt(nullptr, 1, 0);
    r.ShowInteractionPrompt(&prompt, 1, 0);
    r.HideInteractionPrompt(1);
    r.AddEnemyTally(2);
    EXPECT_EQ(Player().m_ui32EnemyTally, 2u);
    r.ShowEventWinner(1);
    EXPECT_EQ(r.m_EventWay.GetWinner(), 1);
    r.HideEventMessage();
    r.StartEventTimer(5.0f);
    r.StartEventStopwatch();
    EXPECT_EQ(r.StopEventTimer(), 0.0f);
    r.HideEventTimer();
    EXPECT_EQ(r.GetEventTimer(), 0.0f);
    for (u32 i = 0; i < 5; ++i)
    {
        r.ShowPlayerGauges(i, 0.5f, 1.0f);
        r.SetPlayerGauges(i, 0.5f, 1.0f);
        r.HidePlayerGauges(i);
        r.ShowPlayerScore(i, true);
        r.SetPlayerScore(i, 5, true);
        r.SetPlayerScoreText(i, u"5", true);
        r.HidePlayerScore(i);
        r.ShowPlayerMultiplier(i, 2);
        r.HidePlayerMultiplier(i);
        r.SetNoteSequence(i, {});
        r.SetNoteProgress(i, 1);
        r.EndNoteSequence(i);
        r.HideNoteSequence(i);
        EXPECT_FALSE(r.IsNoteSequenceEnded(i));
    }
}
