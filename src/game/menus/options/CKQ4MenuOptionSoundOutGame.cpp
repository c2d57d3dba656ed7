#include "game/menus/options/CKQ4MenuOptionSoundOutGame.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "ui/widgets/CKInterfaceButton.h"

static const CKClassDescriptor<CKQ4MenuOptionSoundOutGame> s_Descriptor;

CKQ4MenuOptionSoundOutGame::CKQ4MenuOptionSoundOutGame() : CKClass({.m_ui8Screen = Screen::k_OptionSoundOutGame}) {}

void CKQ4MenuOptionSoundOutGame::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8Widget == k_Back && a_ui8State == CKInterfaceButton::k_Pressed && a_ePhase == k_AfterRequest)
        CKQ4GameManager::Get()->RequestScreen(Screen::k_OptionOutGamePC);
}
