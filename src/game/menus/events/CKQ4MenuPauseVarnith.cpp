#include "game/menus/events/CKQ4MenuPauseVarnith.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

static const CKClassDescriptor<CKQ4MenuPauseVarnith> s_Descriptor;

// Another one may be chosen, but for the last one.
static bool IsEventOfStory(const CKQ4GameManager& a_rGame)
{
    return !a_rGame.IsEventGame() && a_rGame.m_EventWay.HasEvent();
}

static bool IsLastOfStory(const CKEventWay& a_rWay)
{
    return a_rWay.IsOfStory() && !a_rWay.HasEvent();
}

CKQ4MenuPauseVarnith::CKQ4MenuPauseVarnith() : CKClass({.m_ui8Screen = Screen::k_PauseVarnith}) {}

void CKQ4MenuPauseVarnith::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_fDeafTime = 0.0f;
        if (IsLastOfStory(CKQ4GameManager::Get()->m_EventWay)) // whoever leaves it is back where he was
            CallLeaving(k_Leave);
        else if (IsEventOfStory(*CKQ4GameManager::Get())) // it isn't begun again: another one may be chosen
            CallLeaving(k_StartAgain);
    }
    if (m_fDeafTime <= 0.0f)
        return;
    m_fDeafTime -= GetFrameTime();
    if (m_fDeafTime <= 0.0f)
        m_ui32Flags &= ~k_Deaf;
}

// Most buttons act when their press is over.
void CKQ4MenuPauseVarnith::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8State != CKInterfaceButton::k_Pressed)
        return;
    if (a_ePhase == k_AfterRequest && a_ui8Widget == k_Options)
        CKQ4GameManager::Get()->RequestScreen(Screen::k_OptionOutGamePC);
    else if (a_ePhase == k_BeforeRequest)
        OnPressed(a_ui8Widget);
}

void CKQ4MenuPauseVarnith::CallLeaving(u8 a_ui8Button) const
{
    auto* pButton = CastTo<CKInterfaceButton>(GetWidget(a_ui8Button));
    CTextPart2d* pCaption = pButton && pButton->m_pTextWidget ? pButton->m_pTextWidget->GetText() : nullptr;
    if (!pCaption)
        return;
    pButton->m_bKeepCaption = true;
    pCaption->SetLocText(CKQ4GameManager::Get()->GetText(GameText::AskLeaveEvent));
}

void CKQ4MenuPauseVarnith::OnPressed(u8 a_ui8Button)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (a_ui8Button == k_Continue || a_ui8Button == k_AlsoContinue)
        rGame.RequestPhase(CKQ4GameManager::k_Play);
    else if (a_ui8Button == k_StartAgain)
        AskToStartAgain();
    else if (a_ui8Button == k_Leave && IsLastOfStory(rGame.m_EventWay))
    {
        if (rGame.Confirm(GameText::AskLeaveEvent))
            CloseAndGoTo(rGame.m_EventWay.LeaveList());
    }
    else if (a_ui8Button == k_Leave && rGame.Confirm(GameText::AskLeave))
        rGame.ReturnToStartLevel();
}

void CKQ4MenuPauseVarnith::AskToStartAgain()
{
    constexpr f32 k_fDeafAfterQuestion = 0.5f;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    m_ui32Flags |= k_Deaf;
    m_fDeafTime = k_fDeafAfterQuestion;
    const bool bOfStory = IsEventOfStory(rGame);
    if (!rGame.Confirm(bOfStory ? GameText::AskLeaveEvent : GameText::AskRestart))
        return;
    if (!bOfStory)
        return rGame.RestartLevel();
    rGame.m_EventWay.OpenList();
    CloseAndGoTo(Screen::k_Series);
}
