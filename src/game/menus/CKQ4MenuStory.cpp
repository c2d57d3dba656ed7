#include "game/menus/CKQ4MenuStory.h"

#include "core/CKClass.h"
#include "engine/CKGameStructureBase.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/progress/CKQ4Player.h"
#include "ui/widgets/CKInterfaceButton.h"

static const CKClassDescriptor<CKQ4MenuStory> s_Descriptor;

CKQ4MenuStory::CKQ4MenuStory() : CKClass({.m_ui8Screen = Screen::k_Story}) {}

// The adventure is what was saved or loaded last, whatever has been played since.
void CKQ4MenuStory::Update(CKStatePhase a_ePhase, u8)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (a_ePhase == CKStatePhase::Enter)
    {
        rGame.GetCurrentPlayer()->CopyFrom(*rGame.GetCopyPlayer());
        rGame.m_pGameStructure->RestorePlayerState(*rGame.GetCurrentPlayer());
    }
    CKInterfaceWidgetBase* pTwoPlayers = GetWidget(k_TwoPlayers);
    if (a_ePhase == CKStatePhase::Update && pTwoPlayers)
        pTwoPlayers->SetDisabled(false);
}

void CKQ4MenuStory::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (a_ui8Widget == k_Alone || a_ui8Widget == k_TwoPlayers)
        rGame.SetPlayerCount(a_ui8Widget == k_TwoPlayers ? 2 : 1);
    if (a_ui8Widget == k_TwoPlayers)
        rGame.GoToCurrentTarget();
    else if (a_ui8Widget == k_Options)
        rGame.RequestScreen(Screen::k_OptionOutGamePC);
    else if ((a_ui8Widget == k_Leave || a_ui8Widget == k_AlsoLeave) && rGame.Confirm(GameText::AskLeave))
        CloseAndGoTo(Screen::k_Main_PC);
}
