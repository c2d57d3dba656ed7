// The adventure's score, and the displays that show it. Without a display the values change all the same.

#include "core/CKYellowPages.h"
#include "engine/CLocManager.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "game/hud/CKQ4InGameInterfaceLeft.h"
#include "game/hud/CKQ4InGameInterfaceRight.h"
#include "game/progress/CKQ4GameLevel.h"
#include "game/progress/CKQ4GameStructure.h"
#include "game/progress/CKQ4Player.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"

#include <algorithm>

namespace
{
// Values that texts can name, by their places in the game's list.
constexpr u32 k_ui32PriceValue = 1;
constexpr u32 k_ui32PromptValue = 4;

std::u16string GetShare(u32 a_ui32Count, u32 a_ui32Of)
{
    const std::string sShare = std::to_string(a_ui32Count) + "/" + std::to_string(a_ui32Of);
    return {sShare.begin(), sShare.end()};
}

void ShowRaise(CKQ4GameManager& a_rGame, GameText a_eRaised, u32 a_ui32Level, u32 a_ui32Maximum)
{
    if (a_ui32Level >= a_ui32Maximum)
        a_rGame.ShowNotice(a_eRaised + 1);
    else
        a_rGame.ShowNotice(a_eRaised, GetShare(a_ui32Level, a_ui32Maximum));
}
} // namespace

void CKQ4GameManager::KeepPanelsShown()
{
    m_fPanelShowTime = m_HudRules.m_fPanelShowDuration;
}

void CKQ4GameManager::ShowNotice(GameText a_eText, std::u16string_view a_sDetail)
{
    if (auto* pCentre = GetHud<CKQ4InGameInterfaceCenter>(Display::k_Centre))
        pCentre->ShowNotice(GetText(a_eText), a_sDetail);
}

void CKQ4GameManager::ResetScore()
{
    m_fPanelShowTime = m_fCoinMultiplierTime = m_fStockShowLeft = 0.0f;
    m_ui32CoinMultiplier = m_ui32EnemyCount = 0;
    m_ui8StockCount = 0;
    m_ContestClock = {};
    m_eUnseenMessage = ContestMessage::None;
    m_aFights.fill({.m_fGauge = GetFightGaugeMaximum()});
    DrawGaugeRooms();
    for (u32 i = 0; i < m_aFights.size(); ++i)
        DrawFightGauge(i);
    RefillSpecialCapacity();
    SetSpecialGaugeValue(0, m_fSpecialCapacity);
}

void CKQ4GameManager::UpdateScore(f32 a_fSeconds)
{
    for (u32 i = static_cast<u32>(m_aFights.size()); i-- > 0;)
        UpdateFightGauge(i, a_fSeconds);
    UpdatePotion();
    UpdateCoinMultiplier(a_fSeconds);
    for (u32 i = static_cast<u32>(m_aFights.size()); i-- > 0;)
        UpdateCombo(i, a_fSeconds);
    UpdateStock(a_fSeconds);
    UpdateContest(a_fSeconds);
    m_fPanelShowTime = std::max(m_fPanelShowTime - a_fSeconds, 0.0f);
}

// --- Health

u8 CKQ4GameManager::GetHealth(u8) const
{
    return GetCurrentPlayer()->m_ui8Health;
}

u8 CKQ4GameManager::GetHealthMaximum(u8) const
{
    return GetCurrentPlayer()->m_ui8HealthMax;
}

// All heroes share it.
void CKQ4GameManager::LoseHealth(u8 a_ui8Amount, u8, bool a_bShow)
{
    u8& rui8Health = GetCurrentPlayer()->m_ui8Health;
    rui8Health -= std::min(rui8Health, a_ui8Amount);
    if (!a_bShow)
        return;
    KeepPanelsShown();
    if (auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left))
        pLeft->ShowHealth(true, false);
}

void CKQ4GameManager::AddHealth(u8 a_ui8Amount)
{
    CKQ4Player& rPlayer = *GetCurrentPlayer();
    KeepPanelsShown();
    rPlayer.m_ui8Health = u8(std::min<u32>(rPlayer.m_ui8Health + a_ui8Amount, rPlayer.m_ui8HealthMax));
    m_Contests.m_aGameEventLists[CKContestData::k_HealthGained].Send(this);
    if (auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left))
        pLeft->ShowHealth(false, true);
}

void CKQ4GameManager::RaiseHealthMaximum()
{
    constexpr u8 k_ui8Least = CKQ4Player::k_ui8LeastHealth;
    constexpr u8 k_ui8Most = CKQ4Player::k_ui8MostHealth;
    CKQ4Player& rPlayer = *GetCurrentPlayer();
    KeepPanelsShown();
    rPlayer.m_ui8HealthMax = std::min<u8>(rPlayer.m_ui8HealthMax + 1, k_ui8Most);
    ShowRaise(*this, GameText::HealthRaised, rPlayer.m_ui8HealthMax - k_ui8Least, k_ui8Most - k_ui8Least);
    rPlayer.RefillHealth();
    if (auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left))
        pLeft->ShowHealth(false, true);
}

void CKQ4GameManager::ShowLeftPanelBriefly()
{
    constexpr f32 k_fBriefly = 0.5f;
    m_fPanelShowTime = k_fBriefly;
    if (auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left))
        pLeft->ShowHealth(false, false);
}

// --- Money

u32 CKQ4GameManager::GetMoney() const
{
    return GetCurrentPlayer()->m_ui32Money;
}

bool CKQ4GameManager::SpendMoney(u32 a_ui32Amount, std::optional<CKVector3> a_vWhere)
{
    u32& rui32Money = GetCurrentPlayer()->m_ui32Money;
    auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right);
    if (rui32Money < a_ui32Amount)
    {
        KeepPanelsShown();
        if (pRight)
            pRight->ShowMoney();
        return false;
    }
    rui32Money -= a_ui32Amount;
    if (pRight)
        pRight->ShowSpending(a_ui32Amount, a_vWhere);
    return true;
}

bool CKQ4GameManager::AddMoney(u32 a_ui32Amount, u8)
{
    CKQ4Player& rPlayer = *GetCurrentPlayer();
    rPlayer.m_ui32Money += a_ui32Amount;
    rPlayer.m_ui32CoinsCollected += a_ui32Amount;
    auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right);
    if (pRight)
        pRight->AnnounceMoney();
    return pRight;
}

void CKQ4GameManager::AddCoins(u32 a_ui32Count)
{
    CKQ4Player& rPlayer = *GetCurrentPlayer();
    const u32 ui32Coins = a_ui32Count * std::max(m_ui32CoinMultiplier, 1u);
    KeepPanelsShown();
    rPlayer.m_ui32Money += ui32Coins;
    rPlayer.m_ui32CoinsCollected += ui32Coins;
    if (auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right))
        pRight->ShowMoney();
}

void CKQ4GameManager::AddCoinMultiplier(u32 a_ui32Count)
{
    m_fCoinMultiplierTime = m_HudRules.m_fCoinMultiplierDuration;
    m_ui32CoinMultiplier += a_ui32Count;
    if (auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right))
        pRight->ShowMultiplier();
}

void CKQ4GameManager::UpdateCoinMultiplier(f32 a_fSeconds)
{
    if (m_ui32CoinMultiplier == 0)
        return;
    m_fCoinMultiplierTime -= a_fSeconds;
    if (m_fCoinMultiplierTime > 0.0f)
        return;
    m_fCoinMultiplierTime = 0.0f;
    m_ui32CoinMultiplier = 0;
    KeepPanelsShown();
    if (auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right))
        pRight->HideMultiplier();
}

void CKQ4GameManager::ShowRightPanelBriefly()
{
    constexpr f32 k_fBriefly = 0.5f;
    m_fPanelShowTime = k_fBriefly;
    if (auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right))
        pRight->ShowMoney();
}

void CKQ4GameManager::ShowCoinBurst(u32 a_ui32Amount, CKVector2 a_vFrom)
{
    if (auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right))
        pRight->LaunchCoins(a_ui32Amount, a_vFrom);
}

// --- What is collected

void CKQ4GameManager::OnBonusCollected(const CKBeaconRef& a_rBeacon, const CKVector3*, u8, u8 a_ui8Kind)
{
    constexpr u32 k_ui32Purse = 10;
    constexpr u32 k_ui32Clover = 3;
    constexpr u32 k_ui32GoldClover = 10;
    auto* pLevel = CastTo<CKQ4GameLevel>(m_pGameStructure->GetCurrentLevel());
    const auto markPickup = [&](const auto CKQ4GameLevel::*a_paPickups)
    {
        if (pLevel)
            pLevel->CollectPickup(pLevel->*a_paPickups, a_rBeacon);
    };
    switch (a_ui8Kind)
    {
    case k_Coin:
        return AddCoins(1);
    case k_TenCoins:
        return AddCoins(k_ui32Purse);
    case k_Triple:
        return AddCoinMultiplier(k_ui32Clover);
    case k_Tenfold:
        return AddCoinMultiplier(k_ui32GoldClover);
    case k_HealthPoint:
        return AddHealth(1);
    case k_Potion:
        if (m_pPotionGroup)
            m_pPotionGroup->StartEffect();
        return;
    case k_HealthMaximum:
        markPickup(&CKQ4GameLevel::m_HealthMaxPickups);
        return RaiseHealthMaximum();
    case k_GaugeUpgrade:
        markPickup(&CKQ4GameLevel::m_GaugeUpgradePickups);
        return StartFightGaugeUpgrade();
    case k_SpecialItem:
        markPickup(&CKQ4GameLevel::m_SpecialItemPickups);
        return CollectSpecialItem();
    default:
        return;
    }
}

void CKQ4GameManager::ShowRaisedFightGauge()
{
    DrawGaugeRooms();
    ShowRaise(*this, GameText::GaugeRaised, GetCurrentPlayer()->GetFightGaugeLevel(), m_HudRules.m_ui8GaugeMaxLevel);
}

void CKQ4GameManager::CollectSpecialItem()
{
    m_Contests.m_aGameEventLists[CKContestData::k_SpecialItem].Send(this);
    KeepPanelsShown();
    if (auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left))
        pLeft->ShowSpecialItem();
    else
        RaiseSpecialGaugeLevel();
}

void CKQ4GameManager::RaiseSpecialGaugeLevel()
{
    u8& rui8Level = GetCurrentPlayer()->m_ui8SpecialGaugeLevel;
    const u8 ui8Most = m_HudRules.m_ui8SpecialMaxLevel;
    rui8Level = static_cast<u8>(std::min<u32>(rui8Level + 1u, ui8Most));
    RefillSpecialCapacity();
    SetSpecialGaugeValue(0, m_fSpecialCapacity);
    ShowRaise(*this, GameText::SpecialRaised, rui8Level, ui8Most);
}

// --- The special gauge, the potion and the stock. Their owners know the values.

void CKQ4GameManager::RefillSpecialCapacity()
{
    m_fSpecialCapacity = m_HudRules.GetSpecialMaximum(GetCurrentPlayer()->GetSpecialGaugeLevel());
    const f32 full = m_HudRules.GetSpecialFullScale();
    auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left);
    if (pLeft && full > 0.0f)
        pLeft->m_Special.SetRoom(m_fSpecialCapacity / full);
}

// The second player's has no bar of its own: the one of his fights shows it meanwhile.
void CKQ4GameManager::ShowSpecialGauge(u8 a_ui8Hero)
{
    const u32 ui32Player = GetPlayerOfHero(a_ui8Hero);
    auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left);
    auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right);
    if (m_fSpecialCapacity <= 0.0f)
        return;
    if (pLeft && ui32Player == 0)
        pLeft->ShowSpecialGauge();
    else if (pRight && ui32Player == 1 && IsDriven(1))
        pRight->LendGauge(true);
}

void CKQ4GameManager::HideSpecialGauge(u8 a_ui8Hero)
{
    const u32 ui32Player = GetPlayerOfHero(a_ui8Hero);
    auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left);
    auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right);
    if (pLeft && ui32Player == 0)
        pLeft->HideSpecialGauge();
    if (!pRight || ui32Player != 1 || !pRight->IsGaugeLent())
        return;
    pRight->LendGauge(false);
    DrawGaugeRooms();
    DrawFightGauge(1);
}

void CKQ4GameManager::SetSpecialGaugeValue(u8 a_ui8Hero, f32 a_fValue)
{
    const u32 ui32Player = GetPlayerOfHero(a_ui8Hero);
    const f32 full = m_HudRules.GetSpecialFullScale();
    const bool bLow = a_fValue <= m_HudRules.m_fSpecialLowThreshold;
    auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left);
    auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right);
    if (full <= 0.0f)
        return;
    if (pLeft && ui32Player == 0)
        pLeft->m_Special.SetFill(a_fValue / full, bLow);
    if (!pRight || ui32Player != 1 || !pRight->IsGaugeLent())
        return;
    pRight->m_Gauge.SetRoom(m_fSpecialCapacity / full);
    pRight->m_Gauge.SetFill(a_fValue / full, bLow);
}

void CKQ4GameManager::ShowPotionDisplay()
{
    if (auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left); pLeft && m_pPotionGroup)
        pLeft->ShowPotion();
}

void CKQ4GameManager::HidePotionDisplay()
{
    if (auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left); pLeft && m_pPotionGroup)
        pLeft->HidePotion();
}

void CKQ4GameManager::UpdatePotion()
{
    if (auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left);
        pLeft && m_pPotionGroup && m_pPotionGroup->IsActive())
        pLeft->SetPotion(1.0f - m_pPotionGroup->GetRatio());
}

void CKQ4GameManager::IncrementStock()
{
    auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left);
    m_fStockShowLeft = m_HudRules.m_fStockShowDuration;
    if (m_ui8StockCount < m_HudRules.m_ui8StockMax)
    {
        ++m_ui8StockCount;
        if (pLeft)
            pLeft->PulseStock(false);
    }
    if (pLeft)
        pLeft->ShowStock(m_ui8StockCount);
}

void CKQ4GameManager::DecrementStock()
{
    m_fStockShowLeft = m_HudRules.m_fStockShowDuration;
    m_ui8StockCount -= std::min<u8>(m_ui8StockCount, 1);
    auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left);
    if (!pLeft)
        return;
    pLeft->PulseStock(m_ui8StockCount > 0);
    if (m_ui8StockCount > 0)
        pLeft->ShowStock(m_ui8StockCount);
    else
        pLeft->HideStock();
}

// What isn't used in time is lost.
void CKQ4GameManager::UpdateStock(f32 a_fSeconds)
{
    if (m_ui8StockCount == 0)
        return;
    m_fStockShowLeft -= a_fSeconds;
    if (m_fStockShowLeft > 0.0f)
        return;
    m_ui8StockCount = 0;
    if (auto* pLeft = GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left))
        pLeft->HideStock();
}

// --- Enemies and prompts

void CKQ4GameManager::AddEnemyTally(u32 a_ui32Count)
{
    GetCurrentPlayer()->m_ui32EnemyTally += a_ui32Count;
}

void CKQ4GameManager::SetEnemyCount(u32 a_ui32Count)
{
    if (std::exchange(m_ui32EnemyCount, a_ui32Count) == a_ui32Count)
        return;
    if (auto* pCentre = GetHud<CKQ4InGameInterfaceCenter>(Display::k_Centre))
        pCentre->ShowEnemyCount();
}

void CKQ4GameManager::ShowInteractionPrompt(const CKLocText* a_pPrompt, u32 a_ui32Value, u32 a_ui32Side)
{
    if (!a_pPrompt)
        return;
    if (auto* pCentre = GetHud<CKQ4InGameInterfaceCenter>(Display::k_Centre))
        pCentre->ShowPrompt(a_ui32Side, *a_pPrompt);
    Pages().m_pLocManager->SetValue(m_ai32TextValueSlots[k_ui32PromptValue], static_cast<i32>(a_ui32Value));
}

void CKQ4GameManager::HideInteractionPrompt(u32 a_ui32Side)
{
    if (auto* pCentre = GetHud<CKQ4InGameInterfaceCenter>(Display::k_Centre))
        pCentre->HidePrompt(a_ui32Side);
}

u32 CKQ4GameManager::GetPriceDisplay() const
{
    return static_cast<u32>(Pages().m_pLocManager->GetValue(m_ai32TextValueSlots[k_ui32PriceValue]));
}
