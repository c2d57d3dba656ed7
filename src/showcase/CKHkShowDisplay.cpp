#include "showcase/CKHkShowDisplay.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "game/CKGameMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowDisplay> s_Descriptor;

constexpr u32 k_ui32PromptPrice = 5;

// With the player's number, and that of his hero.
template <class Function>
static void ForEachPlayer(Function a_Function)
{
    const CKGrpQ4Hero* pHeroes = CKQ4GameManager::Get()->GetHeroGroup();
    if (!pHeroes)
        return a_Function(0u, u8(0));
    u32 player = 0;
    for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
        a_Function(player++, pHero->GetHeroIndex());
}

void CKHkShowDisplay::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_eDeed, m_pPrompt, m_pSwitched);
    if (m_eDeed >= k_DeedCount)
        m_eDeed = k_Hearts;
}

i32 CKHkShowDisplay::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pRequest || !m_pPrompt)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = const_cast<CKLocText*>(m_pPrompt->GetText(0));
    pRequest->m_ui32Value = k_ui32PromptPrice;
    return 1;
}

void CKHkShowDisplay::Begin()
{
    constexpr u32 k_ui32Wounds = 3; // then they heal
    constexpr u32 k_ui32Price = 15;
    constexpr u32 k_ui32Shots = 4;
    constexpr u32 k_ui32Waves = 5;
    constexpr u16 k_ui16AllMoves = 0x1FF;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const u32 round = m_ui32Round++;
    switch (m_eDeed)
    {
    case k_Hearts:
        return round % (2 * k_ui32Wounds) < k_ui32Wounds ? rGame.LoseHealth(2, 0, true) : rGame.AddHealth(2);
    case k_Spending:
        rGame.SpendMoney(k_ui32Price, m_Plate.centre);
        return;
    case k_Holding:
        return ForEachPlayer([&](u32, u8 a_ui8Hero) { rGame.SetPlayerHoldingFlag(a_ui8Hero, true); });
    case k_AllMoves:
        rGame.GetCurrentPlayer()->m_ui16MovesLearned |= k_ui16AllMoves;
        return;
    case k_Hanging:
        m_fTimeLeft = rGame.m_fSpecialCapacity;
        return;
    case k_Fight:
        rGame.SetEnemyCount(rGame.m_ui32EnemyCount > 0 ? rGame.m_ui32EnemyCount - 1 : 12);
        return ForEachPlayer([&](u32, u8 a_ui8Hero) { rGame.OnEnemyKnockedOut(a_ui8Hero, m_Plate.centre); });
    case k_Stock:
        return round % (2 * k_ui32Shots) < k_ui32Shots ? rGame.IncrementStock() : rGame.DecrementStock();
    case k_Crowd:
        SendMessage(rGame, k_MsgStartCrowdWave, round % k_ui32Waves);
        return;
    case k_Switch:
        return Switch(k_MsgSwitchOn);
    default:
        return;
    }
}

void CKHkShowDisplay::Switch(u16 a_ui16Message)
{
    if (m_pSwitched)
        SendMessage(*m_pSwitched, a_ui16Message);
}

void CKHkShowDisplay::Continue(const CKTimer& a_rTimer)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (m_eDeed == k_Hanging)
    {
        m_fTimeLeft = std::max(m_fTimeLeft - a_rTimer.FrameTime(), 0.0f);
        rGame.ShowSpecialGauge(0);
        rGame.SetSpecialGaugeValue(0, m_fTimeLeft);
    }
    else if (m_eDeed == k_Prompt && rGame.GetHeroGroup())
        ForEachPlayer([&](u32 a_ui32Player, u8)
                      { rGame.ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, a_ui32Player); });
    else if (m_eDeed == k_Prompt && m_pPrompt) // where nobody can be claimed
        rGame.ShowInteractionPrompt(m_pPrompt->GetText(0), k_ui32PromptPrice, 0);
    else if (m_eDeed == k_Switch && m_pPrompt && rGame.GetHeroGroup())
    {
        const u32 reader = rGame.GetHeroGroup()->GetControlledHeroes().size() > 1;
        rGame.ShowInteractionPrompt(m_pPrompt->GetText(reader), 0, reader);
        rGame.HideInteractionPrompt(1 - reader);
    }
}

void CKHkShowDisplay::End()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (m_eDeed == k_Holding)
        for (const u8 hero : {0, 1}) // players may have changed places
            rGame.SetPlayerHoldingFlag(hero, false);
    else if (m_eDeed == k_Hanging)
        rGame.HideSpecialGauge(0);
    else if (m_eDeed == k_Prompt || m_eDeed == k_Switch)
        for (const u32 player : {0, 1})
            rGame.HideInteractionPrompt(player);
    else if (m_eDeed == k_Fight)
        rGame.SetEnemyCount(0);
    if (m_eDeed == k_Switch)
        Switch(k_MsgSwitchOff);
}
