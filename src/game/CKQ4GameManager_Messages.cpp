// What scripts tell the game, and ask of it.

#include "core/CKBits.h"
#include "core/CKFileManager.h"
#include "core/CKMessage.h"
#include "core/CKSaveDevice.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "events/CKCallbackDescriptor.h"
#include "game/CKGameMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameInterfaceHola.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "script/cinematics/CKCinematicScene.h"

#include <algorithm>

i32 CKQ4GameManager::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgSceneOver)
        m_EventWay.EndScene(a_rPayload.GetObject());
    const u32 ui32Value = a_rPayload.GetValue().m_ui32;
    const i32 i32Own =
        ChangeProfile(a_ui16Message, u8(ui32Value)) || ChangeGame(a_ui16Message, ui32Value) ? k_Handled : k_NotHandled;
    return CombineMessageResults(Super::HandleMessage(a_ui16Message, a_rPayload), i32Own);
}

// What the player has reached. A number that names nothing changes nothing.
bool CKQ4GameManager::ChangeProfile(u16 a_ui16Message, u8 a_ui8Value)
{
    CKQ4Player& rPlayer = *GetCurrentPlayer();
    const auto setBit = [](u16& a_rui16Bits, u32 a_ui32Bit, u32 a_ui32Count)
    {
        if (a_ui32Bit < a_ui32Count)
            SetBitInWord(a_rui16Bits, a_ui32Bit, true);
    };
    constexpr u32 k_ui32MoveCount = 9;
    const auto offer = [&](u32 a_ui32Move) { setBit(rPlayer.m_ui16MovesOffered, a_ui32Move, k_ui32MoveCount); };
    const auto teach = [&](u32 a_ui32Move)
    {
        offer(a_ui32Move);
        setBit(rPlayer.m_ui16MovesLearned, a_ui32Move, k_ui32MoveCount);
    };
    switch (a_ui16Message)
    {
    case k_MsgSetStoryProgress:
        rPlayer.m_ui8StoryProgress = a_ui8Value;
        return true;
    case k_MsgUnlockEvent:
        Unlock(rPlayer.m_ui16EventsUnlocked, a_ui8Value, k_ui32EventCount);
        return true;
    case k_MsgOpenSeriesEvent:
        setBit(rPlayer.m_ui16SeriesEventsOpen, a_ui8Value, k_ui32EventCount);
        return true;
    case k_MsgUnlockCharacter:
        Unlock(rPlayer.m_ui16CharactersUnlocked, a_ui8Value, CKHudRules::k_CharacterCount);
        return true;
    case k_MsgTeachFirstMove:
        teach(0);
        return true;
    case k_MsgOfferMove1:
    case k_MsgOfferMove2:
    case k_MsgOfferMove3:
    case k_MsgOfferMove4:
    case k_MsgOfferMove5:
        offer(1 + a_ui16Message - k_MsgOfferMove1);
        return true;
    case k_MsgOfferMove6:
        offer(6);
        return true;
    case k_MsgOfferMove7:
    case k_MsgOfferMove8:
        offer(7 + a_ui16Message - k_MsgOfferMove7);
        return true;
    case k_MsgSellMove6:
        teach(6);
        SpendMoney(rPlayer.m_ui32Money, {});
        return true;
    case k_MsgSetHealth:
        rPlayer.m_ui8Health = std::min(a_ui8Value, rPlayer.m_ui8HealthMax);
        return true;
    default:
        return false;
    }
}

// For all games, and so it's saved apart from them.
void CKQ4GameManager::Unlock(u16& a_rui16Bits, u32 a_ui32Bit, u32 a_ui32Count)
{
    if (a_ui32Bit >= a_ui32Count || (a_rui16Bits >> a_ui32Bit & 1) != 0)
        return;
    SetBitInWord(a_rui16Bits, a_ui32Bit, true);
    if (Pages().m_pFileManager->m_pSaveDevice->HasFile())
        m_SavedGames.RequestOptionSave(true);
}

bool CKQ4GameManager::ChangeGame(u16 a_ui16Message, u32 a_ui32Value)
{
    switch (a_ui16Message)
    {
    case k_MsgLoseHealth:
        LoseHealth(u8(a_ui32Value), 0, false);
        return true;
    case k_MsgShowSeries:
        m_EventWay.OpenList();
        return true;
    case k_MsgShowShop:
        OpenInPause(Screen::k_Shop);
        return true;
    case k_MsgBeginEvent:
        m_EventWay.Begin();
        return true;
    case k_MsgWinnerShown:
        m_EventWay.EndAttempt();
        return true;
    case k_MsgStartCrowdWave:
        if (auto* pCrowd = GetHud<CKQ4InGameInterfaceHola>(Display::k_Hola))
            pCrowd->StartWave(a_ui32Value);
        return true;
    case k_MsgEndPotion:
        if (m_pPotionGroup)
            m_pPotionGroup->OnLevelStop();
        return true;
    case k_MsgLeaveLevel:
        ReturnToStartLevel();
        return true;
    case k_MsgSetDifficulty:
        m_EventWay.SetDifficulty(u8(a_ui32Value));
        return true;
    case k_MsgChooseHero:
        m_EventWay.AskForHero();
        return true;
    default:
        return false;
    }
}

// --- Questions

bool CKQ4GameManager::IsPotionReady() const
{
    return m_pPotionGroup && m_pPotionGroup->IsActive();
}

bool CKQ4GameManager::IsInEventMode() const
{
    const CKGrpQ4Hero* pHeroes = GetHeroGroup();
    return pHeroes && pHeroes->IsEventMode();
}

template <auto Bits>
bool CKQ4GameManager::HasProfileBit(u32 a_ui32Bit) const
{
    return a_ui32Bit < 16 && (GetCurrentPlayer()->*Bits >> a_ui32Bit & 1) != 0;
}

i32 CKQ4GameManager::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    using Game = CKQ4GameManager;
    constexpr u32 k_ui32First = 1200;
    constexpr void (CKCallbackDescriptor::*k_apBind[])() = {
        &CKCallbackDescriptor::SetBoolCallback<&Game::IsPotionReady>,
        &CKCallbackDescriptor::SetBoolCallback<&Game::HasProfileBit<&CKQ4Player::m_ui16EventsDone>>,
        &CKCallbackDescriptor::SetIntCallback<&Game::GetCharacterForScript<0>>,
        &CKCallbackDescriptor::SetIntCallback<&Game::GetCharacterForScript<1>>,
        &CKCallbackDescriptor::SetBoolCallback<&Game::IsEventGame>,
        &CKCallbackDescriptor::SetBoolCallback<&Game::IsStoryGame>,
        &CKCallbackDescriptor::SetBoolCallback<&Game::IsFreeGame>,
        &CKCallbackDescriptor::SetBoolCallback<&Game::HasProfileBit<&CKQ4Player::m_ui16EventsUnlocked>>,
        &CKCallbackDescriptor::SetBoolCallback<&Game::HasProfileBit<&CKQ4Player::m_ui16CharactersUnlocked>>,
        &CKCallbackDescriptor::SetBoolCallback<&Game::HasProfileBit<&CKQ4Player::m_ui16MovesLearned>>,
    };
    const u32 ui32Value = a_rDescriptor.m_ui32Number - k_ui32First;
    if (a_ui32Kind != 0 || ui32Value >= std::size(k_apBind))
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    (a_rDescriptor.*k_apBind[ui32Value])();
    return 0;
}
