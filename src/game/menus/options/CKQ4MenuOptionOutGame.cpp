#include "game/menus/options/CKQ4MenuOptionOutGame.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "input/CKInput.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"
#include "ui/widgets/CTextPart2d.h"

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
    if (a_ePhase != CKStatePhase::Enter)
        return;
    if (!IsPageOfOptions(a_ui8Other))
    {
        Pages().m_pGameManager->m_Options.BeginEditing();
        m_KeysBefore.reset();
        ShowOptions();
    }
    else if (Pages().m_pInput->GetOwnKeys() != m_DefaultKeys)
        m_KeysBefore.reset(); // a key that was taken since stays
    WriteBackCaption();
}

// As far as it would be saved.
bool CKQ4MenuOptionOutGame::IsChanged() const
{
    const CKOptionsEditor& rOptions = Pages().m_pGameManager->m_Options;
    const auto write = [](CKGameOptions a_Options)
    {
        std::vector<u8> aBytes;
        CKBodyIo io = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Options);
        a_Options.TransferBody(io);
        return aBytes;
    };
    return write(rOptions.m_Edited) != write(rOptions.m_Current) ||
           (m_KeysBefore && *m_KeysBefore != Pages().m_pInput->GetOwnKeys());
}

// Whoever leaves by this button drops what he has changed, and reads so.
void CKQ4MenuOptionOutGame::WriteBackCaption() const
{
    auto* pButton = CastTo<CKInterfaceButton>(GetWidget(k_Back));
    CTextPart2d* pCaption = pButton && pButton->m_pTextWidget ? pButton->m_pTextWidget->GetText() : nullptr;
    const CKLocTextAccessor* pCaptions = pButton ? pButton->m_aStates[CKInterfaceButton::k_Idle].m_pText : nullptr;
    if (!pCaption || !pCaptions || pCaptions->m_apTexts.size() < 2)
        return;
    pButton->m_bKeepCaption = true;
    pCaption->SetLocText(pCaptions->GetText(IsChanged() ? 1 : 0));
}

void CKQ4MenuOptionOutGame::ShowOptions() const
{
    for (CKInterfaceWidgetBase* pWidget : m_Widgets | std::views::reverse)
        if (auto* pSelector = CastTo<CKInterfaceButtonDouble>(pWidget))
            pSelector->ShowOption();
}

// The keys that were in force before the defaults, which may have been saved since.
void CKQ4MenuOptionOutGame::TakeKeysBack()
{
    if (m_KeysBefore && *m_KeysBefore != Pages().m_pInput->GetOwnKeys())
    {
        Pages().m_pInput->SetOwnKeys(*m_KeysBefore);
        Pages().m_pGameManager->m_SavedGames.RequestOptionSave(true);
    }
    m_KeysBefore.reset();
}

static u8 GetPageBefore()
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (rGame.GetPhase() == CKQ4GameManager::k_FrontEnd)
        return rGame.IsStoryGame() ? Screen::k_Story : Screen::k_Main_PC;
    return rGame.IsInEventMode() ? Screen::k_PauseVarnith : Screen::k_PauseStory;
}

void CKQ4MenuOptionOutGame::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget != k_Back)
        WriteBackCaption();
    if (a_ui8State != CKInterfaceButton::k_Pressed)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    switch (a_ui8Widget)
    {
    case k_Picture:
        rGame.RequestScreen(Screen::k_OptionGraphicOutGamePC);
        break;
    case k_Defaults:
        if (!m_KeysBefore)
            m_KeysBefore = Pages().m_pInput->GetOwnKeys();
        rGame.m_Options.ResetEdited();
        m_DefaultKeys = Pages().m_pInput->GetOwnKeys();
        ShowOptions();
        break;
    case k_Keep:
        rGame.m_Options.Commit();
        rGame.m_SavedGames.RequestOptionSave();
        rGame.m_Options.BeginEditing();
        m_KeysBefore.reset();
        break;
    case k_Back:
        TakeKeysBack();
        rGame.m_Options.Cancel();
        CloseAndGoTo(GetPageBefore());
        break;
    default:
        break;
    }
}
