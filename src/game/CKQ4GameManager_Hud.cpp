// The adventure's score and gauges, and the display that shows them.

#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"

u8 CKQ4GameManager::GetHealth(u8) const
{
    return GetCurrentPlayer()->m_ui8Health;
}

u8 CKQ4GameManager::GetHealthMaximum(u8) const
{
    return GetCurrentPlayer()->m_ui8HealthMax;
}

void CKQ4GameManager::LoseHealth(u8, u8, bool) {}

void CKQ4GameManager::AddHealth(u8) {}

u32 CKQ4GameManager::GetMoney() const
{
    return GetCurrentPlayer()->m_ui32Money;
}

bool CKQ4GameManager::SpendMoney(u32, const CKVector3&)
{
    return false;
}

bool CKQ4GameManager::AddMoney(u32, u8)
{
    return false;
}

void CKQ4GameManager::AddEnemyTally(u32) {}

void CKQ4GameManager::OnBonusCollected(const CKBeaconRef&, const CKVector3*, u8, u8) {}

void CKQ4GameManager::OnEnemyKnockedOut(u8, const CKVector3&) {}

void CKQ4GameManager::SetEnemyCount(u32) {}

void CKQ4GameManager::SetPlayerHoldingFlag(u8, bool) {}

f32 CKQ4GameManager::GetPlayerGauge(u8) const
{
    return 0.0f;
}

void CKQ4GameManager::ShowSpecialGauge(u8) {}

void CKQ4GameManager::HideSpecialGauge(u8) {}

void CKQ4GameManager::SetSpecialGaugeValue(u8, f32) {}

void CKQ4GameManager::ApplyFightGaugeUpgrade() {}

void CKQ4GameManager::RaiseSpecialGaugeLevel() {}

void CKQ4GameManager::ShowPotionDisplay() {}

void CKQ4GameManager::HidePotionDisplay() {}

void CKQ4GameManager::IncrementStock() {}

void CKQ4GameManager::DecrementStock() {}

void CKQ4GameManager::ShowLeftPanelBriefly() {}

void CKQ4GameManager::ShowRightPanelBriefly() {}

void CKQ4GameManager::ShowCoinBurst(u32, CKVector2) {}

void CKQ4GameManager::ShowInteractionPrompt(const CKLocText*, u32, u32) {}

void CKQ4GameManager::HideInteractionPrompt() {}

u32 CKQ4GameManager::GetPriceDisplay() const
{
    return 0;
}
