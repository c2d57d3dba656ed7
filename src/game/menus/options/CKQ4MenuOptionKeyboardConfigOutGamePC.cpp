#include "game/menus/options/CKQ4MenuOptionKeyboardConfigOutGamePC.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "input/CKInput.h"
#include "ui/CManager2d.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

static const CKClassDescriptor<CKQ4MenuOptionKeyboardConfigOutGamePC> s_Descriptor;

CKQ4MenuOptionKeyboardConfigOutGamePC::CKQ4MenuOptionKeyboardConfigOutGamePC()
    : CKClass({.m_ui8Screen = Screen::k_OptionKeyboardConfigOutGamePC, .m_ui32BoundObjects = CKKeyTable::k_ui8Rows})
{
}

void CKQ4MenuOptionKeyboardConfigOutGamePC::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pTexts);
}

void CKQ4MenuOptionKeyboardConfigOutGamePC::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Update)
        m_ui8Captured = k_ui8NoWidget;
    if (a_ePhase == CKStatePhase::Enter)
        ShowPage(0);
    else if (m_ui8Captured != k_ui8NoWidget)
        Capture();
    else if (a_ePhase == CKStatePhase::Update && !m_Focus.IsLocked() &&
             CKMenuFocus::IsActionDown(CKQ4GameManager::Get()->GetMenuDriver(), MenuAction::k_Back))
        CKQ4GameManager::Get()->RequestScreen(Screen::k_OptionControlsOutGamePC);
}

void CKQ4MenuOptionKeyboardConfigOutGamePC::ShowPage(u8 a_ui8Page)
{
    m_ui8Page = a_ui8Page;
    for (u8 row = 0; row < CKKeyTable::k_ui8Rows; ++row)
    {
        constexpr u32 k_ui32Pressed = 1;
        for (const auto& [eFirst, ui32Player] : {std::pair{k_FirstPlayer, 0u}, std::pair{k_SecondPlayer, 1u}})
            ShowKey(u8(eFirst + row), CKKeyTable::GetKey(a_ui8Page, row, ui32Player, k_ui32Pressed));
        if (CText2d* pName = GetBoundObject<CText2d>(row); pName && m_pTexts)
            pName->SetLocText(m_pTexts->GetText(CKKeyTable::GetName(a_ui8Page, row)));
    }
    for (const auto& [eButton, bShown] : {std::pair{k_FirstPage, a_ui8Page == 0}, {k_SecondPage, a_ui8Page == 1}})
        if (CKInterfaceWidgetBase* pButton = GetWidget(eButton))
            pButton->SetDisabled(bShown);
}

// Without a key, there is no button.
void CKQ4MenuOptionKeyboardConfigOutGamePC::ShowKey(u8 a_ui8Button, std::u16string_view a_sKey) const
{
    auto* pButton = CastTo<CKInterfaceButton>(GetWidget(a_ui8Button));
    if (!pButton)
        return;
    if (CTextPart2d* pCaption = pButton->m_pTextWidget ? pButton->m_pTextWidget->GetText() : nullptr)
        pCaption->SetString(a_sKey);
    pButton->SetFlag(CKInterfaceWidgetBase::k_Skipped, a_sKey.empty());
    a_sKey.empty() ? pButton->Hide() : pButton->Show();
}

void CKQ4MenuOptionKeyboardConfigOutGamePC::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget < k_Back)
        BeginCapture(a_ui8Widget);
    else if (a_ui8Widget == k_Back)
        CKQ4GameManager::Get()->RequestScreen(Screen::k_OptionControlsOutGamePC);
    else
        ShowPage(a_ui8Widget == k_SecondPage ? 1 : 0);
}

void CKQ4MenuOptionKeyboardConfigOutGamePC::BeginCapture(u8 a_ui8Button)
{
    m_ui8Captured = a_ui8Button;
    m_ui32Flags |= k_Deaf;
    ShowKey(a_ui8Button, u"?");
}

void CKQ4MenuOptionKeyboardConfigOutGamePC::Capture()
{
    using Box = CFlashMessageBox2d;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    CKInput& rInput = *Pages().m_pInput;
    const u32 ui32Player = m_ui8Captured / CKKeyTable::k_ui8Rows;
    const std::optional<u8> action = CKKeyTable::GetAction(m_ui8Page, m_ui8Captured % CKKeyTable::k_ui8Rows);
    CKInputControl* pControl = action ? &CKKeyTable::GetControl(*action, ui32Player) : nullptr;
    const CKInput::RebindResult eResult =
        pControl ? rInput.CaptureRebind(ui32Player == 1, {&pControl, 1}) : CKInput::k_KeyTaken;
    if (eResult != CKInput::k_Waiting)
        EndCapture();
    else if (rInput.GetControl(MenuAction::k_Back, rGame.GetMenuDriver()).IsDown())
    {
        rInput.ClearInputStates(); // or it would leave the page as well
        EndCapture();
    }
    if (eResult == CKInput::k_KeyTaken)
        rGame.m_SavedGames.RequestOptionSave(true);
    if (eResult == CKInput::k_KeyRefused && m_pTexts)
        Pages().m_pManager2d->m_pMessageBox->ShowLocMessage(m_pTexts->GetText(k_KeyIsTaken), Box::k_OneButton,
                                                            Box::k_Ok);
}

void CKQ4MenuOptionKeyboardConfigOutGamePC::EndCapture()
{
    m_ui8Captured = k_ui8NoWidget;
    m_ui32Flags &= ~k_Deaf;
    ShowPage(m_ui8Page);
}
