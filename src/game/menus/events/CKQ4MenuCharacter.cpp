#include "game/menus/events/CKQ4MenuCharacter.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/manager/StoryTurns.h"
#include "ui/widgets/CKInterfaceButton.h"

static const CKClassDescriptor<CKQ4MenuCharacter> s_Descriptor;

CKQ4MenuCharacter::CKQ4MenuCharacter() : CKClass({.m_ui8Screen = Screen::k_Character}) {}

void CKQ4MenuCharacter::Update(CKStatePhase a_ePhase, u8)
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (a_ePhase == CKStatePhase::Enter && rGame.GetPlayerCount() > 1)
        rGame.Tell(GameText::TakeTurns);
}

// Of friends, whose turn it is.
u8 CKQ4MenuCharacter::GetDefaultFocus(u32) const
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    return rGame.HasSecondPlayer() && rGame.m_EventWay.GetHero(0) != StoryTurns::k_ui8Joss ? k_Orla : k_Joss;
}

// Any other button keeps who has taken part before.
void CKQ4MenuCharacter::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    constexpr i32 k_i32ProvingGrounds = 6;
    constexpr u8 k_ui8OrlaInApron = 4;
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const u8 ui8Orla = rGame.GetCurrentLevelNumber() == k_i32ProvingGrounds ? k_ui8OrlaInApron : StoryTurns::k_ui8Orla;
    CloseAndGoTo(rGame.m_EventWay.ChooseHero(a_ui8Widget == k_Joss   ? StoryTurns::k_ui8Joss
                                             : a_ui8Widget == k_Orla ? ui8Orla
                                                                     : rGame.m_EventWay.GetHero(0)));
}
