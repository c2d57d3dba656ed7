#include "game/menus/options/CKQ4MenuOptionOutGame.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "input/CKInput.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"

#include <algorithm>
#include <ranges>

static const CKClassDescriptor<CKQ4MenuOptionOutGame> s_Descriptor;

CKQ4MenuOptionOutGame::CKQ4MenuOptionOutGame(u8 a_ui8Screen) : CKClass({.m_ui8Screen = a_ui8Screen}) {}

static bool IsPageOfOptions(u8 a_ui8Screen)
{
    constexpr u8 k_aui8Pages[] = {Screen::k_OptionScreenOutGame,          Screen::k_OptionGraphicOutGame,
                                  Screen::k_OptionGraphicOutGamePC,       Screen::k_OptionSoundOutGame,
                                  Screen::k_OptionControlsOutGamePC,      Screen::k_OptionKeyboardConfigOutGamePC,
                                  Screen::k_OptionRecapitulationOutGamePC};
    return std::ranges::find(k_aui8Pages, a_ui8Screen) != std::end(k_aui8Pages);
}

void CKQ4MenuOptionOutGame::Update(CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase != CKStatePhase::Enter || IsPageOfOptions(a_ui8Other))
        return;
    m_ui8CameFrom = a_ui8Other;
    BeginEditing();
    ShowOptions();
}

void CKQ4MenuOptionOutGame::BeginEditing()
{
    Pages().m_pGameManager->m_Options.BeginEditing();
    m_aKeys = Pages().m_pInput->GetOwnKeys();
}

void CKQ4MenuOptionOutGame::ShowOptions() const
{
    for (CKInterfaceWidgetBase* pWidget : m_Widgets | std::views::reverse)
        if (auto* pSelector = CastTo<CKInterfaceButtonDouble>(pWidget))
            pSelector->ShowOption();
}

void CKQ4MenuOptionOutGame::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    switch (a_ui8Widget)
    {
    case k_Picture:
        CloseAndGoTo(Screen::k_OptionGraphicOutGamePC);
        break;
    case k_Defaults:
        rGame.m_Options.ResetEdited();
        ShowOptions();
        break;
    case k_Keep:
        rGame.m_Options.Commit();
        rGame.m_SavedGames.RequestOptionSave();
        BeginEditing();
        break;
    case k_Back:
        Pages().m_pInput->SetOwnKeys(m_aKeys);
        rGame.m_Options.Cancel();
        CloseAndGoTo(m_ui8CameFrom);
        break;
    default:
        break;
    }
}
