#include "game/menus/options/CKQ4MenuOptionScreenOutGame.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "input/CKInput.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CKInterfaceButton.h"

#include <cstdlib>

static const CKClassDescriptor<CKQ4MenuOptionScreenOutGame> s_Descriptor;

CKQ4MenuOptionScreenOutGame::CKQ4MenuOptionScreenOutGame()
    : CKClass({.m_ui8Screen = Screen::k_OptionScreenOutGame, .m_ui32OutMessages = k_OutCount})
{
}

void CKQ4MenuOptionScreenOutGame::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        ShowShift();
    else if (a_ePhase == CKStatePhase::Update)
        MovePicture();
}

void CKQ4MenuOptionScreenOutGame::MovePicture() const
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    CKOptionsEditor& rOptions = rGame.m_Options;
    const auto getStep = [ui32Player = rGame.GetMenuDriver()](MenuAction::Id a_eLess, MenuAction::Id a_eMore)
    {
        const CKInput& rInput = *Pages().m_pInput;
        return i32(rInput.GetControl(a_eMore, ui32Player).IsDown()) -
               i32(rInput.GetControl(a_eLess, ui32Player).IsDown());
    };
    const i32 i32X = getStep(MenuAction::k_Left, MenuAction::k_Right);
    const i32 i32Y = getStep(MenuAction::k_Up, MenuAction::k_Down);
    if (i32X != 0)
        rOptions.ShiftDisplayX(i32X);
    if (i32Y != 0)
        rOptions.ShiftDisplayY(i32Y);
    if (i32X != 0 || i32Y != 0)
        ShowShift();
}

// Upwards counts as more.
void CKQ4MenuOptionScreenOutGame::ShowShift() const
{
    const auto write = [this](u32 a_ui32Text, const char* a_szAxis, i32 a_i32Shift, bool a_bMinus)
    {
        if (CKFlashText* pText = GetText(a_ui32Text))
            pText->SetTextA(std::string(a_szAxis) + (a_bMinus ? " : -" : " : +") +
                            std::to_string(std::abs(a_i32Shift)));
    };
    const CKGameOptions& rEdited = Pages().m_pGameManager->m_Options.m_Edited;
    write(k_ShiftX, "X", rEdited.m_i32ScreenShiftX, rEdited.m_i32ScreenShiftX < 0);
    write(k_ShiftY, "Y", rEdited.m_i32ScreenShiftY, rEdited.m_i32ScreenShiftY > 0);
}

void CKQ4MenuOptionScreenOutGame::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8Widget == k_Back && a_ui8State == CKInterfaceButton::k_Pressed && a_ePhase == k_AfterRequest)
        CKQ4GameManager::Get()->RequestScreen(Screen::k_OptionGraphicOutGamePC);
}
