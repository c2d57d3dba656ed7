#include "game/menus/CKQ4MenuChapter.h"

#include "core/CKClass.h"
#include "engine/CKGameStructureBase.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameState.h"
#include "ui/widgets/CKInterfaceButton.h"

#include <algorithm>
#include <ranges>

static const CKClassDescriptor<CKQ4MenuChapter> s_Descriptor;

CKQ4MenuChapter::CKQ4MenuChapter() : CKClass({.m_ui8Screen = Screen::k_Chapter}) {}

void CKQ4MenuChapter::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Enter)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.m_EventWay.SetHeroes(0, 1);
    rGame.BeginNewGame();
    rGame.SetPlayerCount(1);
}

// The button itself has chosen the place already.
void CKQ4MenuChapter::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    const auto* pButton = CastTo<CKInterfaceButton>(GetWidget(a_ui8Widget));
    if (!pButton || a_ui8Widget == k_Back || a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const auto& rapTargets = pButton->m_aStates[CKInterfaceButton::k_Pressed].m_apTargets;
    const auto beginsThere = [&](const CKGameState* a_pState)
    { return a_pState->IsResident() && a_pState->m_pSpawnPoint == rapTargets.front(); };
    auto aLastFirst = rGame.m_pGameStructure->m_GameStates | std::views::reverse;
    const auto state = rapTargets.empty() ? aLastFirst.end() : std::ranges::find_if(aLastFirst, beginsThere);
    if (state == aLastFirst.end())
        return;
    (*state)->RestoreStates();
    if (const auto* pState = CastTo<CKQ4GameState>(*state))
        pState->MergeProgressIntoProfile();
    rGame.GoToCurrentTarget();
}
