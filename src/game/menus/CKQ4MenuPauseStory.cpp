#include "game/menus/CKQ4MenuPauseStory.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "ui/widgets/CKInterfaceButton.h"

static const CKClassDescriptor<CKQ4MenuPauseStory> s_Descriptor;

CKQ4MenuPauseStory::CKQ4MenuPauseStory() : CKClass({.m_ui8Screen = Screen::k_PauseStory}) {}

u8 CKQ4MenuPauseStory::GetDefaultFocus(u32) const
{
    return CKQ4GameManager::Get()->GetPlayerCount() > 1 ? k_TwoPlayers : k_Alone;
}

void CKQ4MenuPauseStory::Update(CKStatePhase a_ePhase, u8)
{
    if (CKInterfaceWidgetBase* pTwoPlayers = GetWidget(k_TwoPlayers); pTwoPlayers && a_ePhase == CKStatePhase::Update)
        pTwoPlayers->SetDisabled(false);
}

// Most buttons act when their press is over.
void CKQ4MenuPauseStory::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8State != CKInterfaceButton::k_Pressed)
        return;
    if (a_ePhase == k_AfterRequest && a_ui8Widget == k_Options)
        CKQ4GameManager::Get()->RequestScreen(Screen::k_OptionOutGamePC);
    else if (a_ePhase == k_BeforeRequest)
        OnPressed(a_ui8Widget);
}

void CKQ4MenuPauseStory::OnPressed(u8 a_ui8Button)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (a_ui8Button == k_Alone || a_ui8Button == k_TwoPlayers)
        rGame.SetPlayerCount(a_ui8Button == k_TwoPlayers ? 2 : 1);
    if (a_ui8Button == k_Alone || a_ui8Button == k_TwoPlayers || a_ui8Button == k_Continue)
        rGame.RequestPhase(CKQ4GameManager::k_Play);
    else if (a_ui8Button == k_StartAgain && rGame.Confirm(GameText::AskRestart))
        rGame.RestartLevel();
    else if (a_ui8Button == k_Leave && rGame.Confirm(GameText::AskLeave))
        rGame.ReturnToStartLevel();
}
