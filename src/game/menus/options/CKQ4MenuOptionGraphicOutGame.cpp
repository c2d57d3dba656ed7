#include "game/menus/options/CKQ4MenuOptionGraphicOutGame.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "render/CKGraphic.h"
#include "ui/CManager2d.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"

static const CKClassDescriptor<CKQ4MenuOptionGraphicOutGame> s_Descriptor;

CKQ4MenuOptionGraphicOutGame::CKQ4MenuOptionGraphicOutGame(u8 a_ui8Screen) : CKClass({.m_ui8Screen = a_ui8Screen}) {}

// A window has the size that it has.
void CKQ4MenuOptionGraphicOutGame::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Enter)
        return;
    for (const Widget eWidget : {k_DisplayMode, k_TryMode})
        if (CKInterfaceWidgetBase* pWidget = GetWidget(eWidget))
            pWidget->SetDisabled(!Pages().m_pGraphic->IsFullScreen());
}

void CKQ4MenuOptionGraphicOutGame::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget == k_Aspect && a_ui8State == CKInterfaceButtonDouble::k_Pressed)
        FollowAspect();
    else if (a_ui8Widget == k_Back && a_ui8State == CKInterfaceButton::k_Pressed)
        CKQ4GameManager::Get()->RequestScreen(Screen::k_OptionOutGamePC);
    else if (a_ui8Widget == k_TryMode && a_ui8State == CKInterfaceButton::k_Pressed)
        TryDisplayMode();
}

// To a display mode of the shape that has been chosen.
void CKQ4MenuOptionGraphicOutGame::FollowAspect() const
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const std::optional<i32> mode = CKOptionsEditor::FindDisplayMode(false, 0, rGame.m_Options.m_Edited.m_i32Aspect);
    auto* pModes = CastTo<CKInterfaceButtonDouble>(GetWidget(k_DisplayMode));
    if (!mode || !pModes)
        return;
    rGame.m_i32EditedDisplayMode = *mode;
    pModes->ShowCurrentValue();
}

static void TakeMode(CKGameOptions& a_rOptions, i32 a_i32Mode)
{
    Pages().m_pGraphic->GetVideoModeInfo(a_i32Mode, a_rOptions.m_i32ScreenWidth, a_rOptions.m_i32ScreenHeight,
                                         a_rOptions.m_i32ScreenDepth);
}

void CKQ4MenuOptionGraphicOutGame::TryDisplayMode() const
{
    using Box = CFlashMessageBox2d;
    constexpr f32 k_fTimeToAnswer = 10.0f;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    CKGameOptions& rEdited = rGame.m_Options.m_Edited;
    const i32 i32Before = Pages().m_pGraphic->GetCurrentVideoModeIndex();
    if (rGame.m_i32EditedDisplayMode < 0 || rGame.m_i32EditedDisplayMode == i32Before)
        return;
    TakeMode(rEdited, rGame.m_i32EditedDisplayMode);
    rGame.m_Options.Preview();
    const bool bChanged = Pages().m_pGraphic->GetCurrentVideoModeIndex() != i32Before;
    if (bChanged &&
        Pages().m_pManager2d->m_pMessageBox->ShowLocMessage(rGame.GetText(GameText::AskKeepPicture), Box::k_YesNo,
                                                            Box::k_No, nullptr, k_fTimeToAnswer) != Box::k_Yes)
    {
        TakeMode(rEdited, i32Before);
        rGame.m_Options.Preview();
    }
    TakeAspectOfMode();
    ShowOption(k_DisplayMode);
}

void CKQ4MenuOptionGraphicOutGame::TakeAspectOfMode() const
{
    CKGameOptions& rEdited = Pages().m_pGameManager->m_Options.m_Edited;
    rEdited.m_i32Aspect = CKOptionsEditor::GetAspectIndex(rEdited.m_i32ScreenWidth, rEdited.m_i32ScreenHeight);
    ShowOption(k_Aspect);
}

void CKQ4MenuOptionGraphicOutGame::ShowOption(Widget a_eSelector) const
{
    if (auto* pSelector = CastTo<CKInterfaceButtonDouble>(GetWidget(a_eSelector)))
        pSelector->ShowOption();
}
